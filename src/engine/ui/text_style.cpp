#include "engine/ui/text_style.h"

namespace engine {
namespace {

struct Defaults {
    FontPtr font;
    float size = 16;
};

Defaults& defaults() {
    static Defaults values;
    return values;
}

}  // namespace

void set_default_font(FontPtr font, float size) { defaults() = {std::move(font), size}; }
const FontPtr& default_font() { return defaults().font; }
float default_font_size() { return defaults().size; }

}  // namespace engine
