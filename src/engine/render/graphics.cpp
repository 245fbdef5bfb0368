#include "engine/render/graphics.h"

#include "engine/render/card_texture.h"

namespace engine {

void start_graphics() { gl::Resident::lose_all(); }
void prepare_graphics() { upload_textures(); }
std::string graphics_card() { return gl::card().name; }

}  // namespace engine
