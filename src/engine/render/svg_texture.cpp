/*
 * Returns a texture of the wanted size at once and draws the SVG in the background; the picture
 * replaces the clear one when done, or never if drawing fails.
 */
#include "engine/render/svg_texture.h"

#include "engine/base/workers.h"

namespace engine {

TexturePtr svg_texture(std::string svg, int width, int height) {
    TexturePtr texture = make_texture(Image(width, height));
    run_in_background([svg = std::move(svg), width, height] { return draw_svg(svg, width, height); },
                      [texture](std::optional<Image> image) {
                          if (image) {
                              texture->update(std::move(*image));
                          }
                      });
    return texture;
}

}  // namespace engine
