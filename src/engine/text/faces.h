// What stands behind a font: its faces, as the libraries know them, and the texts shaped with them.
// For the files of this room only.
#pragma once

#include "engine/text/shaped_text.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_buffer_t;
struct hb_font_t;

namespace engine {

struct Face {
    std::string bytes;  // both libraries read from them all the time
    FT_FaceRec_* outlines = nullptr;
    hb_font_t* shaper = nullptr;
    float unit = 0;        // in parts of the font size
    bool colored = false;  // bitmaps with colours of their own, in one size
};

struct FontFaces {
    static constexpr size_t MOST = 8;

    FontFaces();
    FontFaces(const FontFaces&) = delete;
    FontFaces& operator=(const FontFaces&) = delete;
    ~FontFaces();

    bool add(std::string_view bytes);
    // The faces that have a sign, one bit each, the first face lowest.
    uint8_t having(char32_t c) const { return c < _having.size() ? _having[c] : 0; }

    std::vector<Face> all;
    hb_buffer_t* buffer = nullptr;
    mutable ShapedTexts shaped;

private:
    FT_LibraryRec_* _library = nullptr;
    std::vector<uint8_t> _having;
};

}  // namespace engine
