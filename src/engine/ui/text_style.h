// How text looks on controls, and the font that they have when nobody gave them another.
#pragma once

#include "engine/render/canvas.h"
#include "engine/text/layout.h"

namespace engine {

struct TextStyle {
    FontPtr font;    // none: the default one
    float size = 0;  // 0: the default size
    TextPaint paint;

    bool operator==(const TextStyle&) const = default;
};

// For all controls that are laid out from now on. Set it before the first window is built.
void set_default_font(FontPtr font, float size);
const FontPtr& default_font();
float default_font_size();

inline const FontPtr& font_of(const TextStyle& style) { return style.font ? style.font : default_font(); }
inline float size_of(const TextStyle& style) { return style.size > 0 ? style.size : default_font_size(); }

}  // namespace engine
