// The fonts of the program as one: a chain of faces, each asked for what the ones before it lack.
//
//     FontPtr font = Font::load({latin_bytes, thai_bytes, symbol_bytes, emoji_bytes});
//     if (!font) ...                                   // not one of them was usable
//     float wide = measure(*font, "สวัสดี", 13.5f).x;
//
// A font has no size: a text is shaped once, kept for a while, and serves every size and scale.
// Main thread only, like everything that is drawn.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace engine {

class Font;
struct FontFaces;
struct ShapedText;
using FontPtr = std::shared_ptr<const Font>;

// Every line is as high as this, in parts of the font size, whatever it holds.
constexpr float LINE_UP = 1.07f;
constexpr float LINE_DOWN = 0.45f;
constexpr float LINE_HEIGHT = LINE_UP + LINE_DOWN;

class Font : public std::enable_shared_from_this<Font> {
public:
    // The files' bytes (TrueType, OpenType or WOFF2), most wanted face first; they are copied. Broken ones are
    // left out.
    static FontPtr load(std::initializer_list<std::string_view> files);
    static FontPtr load(std::span<const std::string_view> files);
    ~Font();

    // No other font gets this number, not even after this one is gone: for caches of glyphs.
    uint32_t id() const { return _id; }
    // Whether every sign of the text has a glyph.
    bool covers(std::string_view text) const;

    // One paragraph, without line breaks, ready to be laid out. For TextLayout.
    std::shared_ptr<const ShapedText> shape(std::string_view paragraph) const;
    // For the glyph rasterizer.
    const FontFaces& faces() const { return *_faces; }

private:
    explicit Font(std::unique_ptr<FontFaces> faces);

    uint32_t _id;
    std::unique_ptr<FontFaces> _faces;
};

// Width of the longest line and height of all, without wrapping. Cheap for a text that was seen before.
Vec2 measure(const Font& font, std::string_view text, float size);

// The words of Thai, one a line and sorted, before the first text is shaped: the packaged `fonts/thai_words.txt`.
// Without them lines end between syllables.
void set_thai_words(std::string_view list);

}  // namespace engine
