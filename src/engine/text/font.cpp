#include "engine/text/font.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/text/faces.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <hb-ot.h>

#include <utility>

namespace engine {

FontFaces::FontFaces() : buffer(hb_buffer_create()) {
    FT_Init_FreeType(&_library);
    hb_buffer_set_flags(buffer, hb_buffer_flags_t(HB_BUFFER_FLAG_DO_NOT_INSERT_DOTTED_CIRCLE |
                                                  HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES));
}

FontFaces::~FontFaces() {
    for (Face& face : all) {
        hb_font_destroy(face.shaper);
        FT_Done_Face(face.outlines);
    }
    FT_Done_FreeType(_library);
    hb_buffer_destroy(buffer);
}

bool FontFaces::add(std::string_view bytes) {
    if (all.size() == MOST) {
        return false;
    }
    Face face;
    face.bytes = bytes;
    const FT_Byte* start = reinterpret_cast<const FT_Byte*>(face.bytes.data());
    if (FT_New_Memory_Face(_library, start, FT_Long(face.bytes.size()), 0, &face.outlines) != 0) {
        return false;
    }
    face.colored = FT_HAS_COLOR(face.outlines) && face.outlines->num_fixed_sizes > 0;
    // Through FreeType, because it has unpacked the tables already; the measures are HarfBuzz's own.
    hb_face_t* tables = hb_ft_face_create_referenced(face.outlines);
    face.shaper = hb_font_create(tables);
    face.unit = 1 / float(hb_face_get_upem(tables));
    hb_ot_font_set_funcs(face.shaper);

    hb_set_t* codes = hb_set_create();
    hb_face_collect_unicodes(tables, codes);
    for (hb_codepoint_t c = HB_SET_VALUE_INVALID; hb_set_next(codes, &c) && c < 0x20000;) {
        if (c >= _having.size()) {
            _having.resize(c + 1);
        }
        _having[c] |= uint8_t(1 << all.size());
    }
    hb_set_destroy(codes);
    hb_face_destroy(tables);
    all.push_back(std::move(face));
    return true;
}

FontPtr Font::load(std::initializer_list<std::string_view> files) {
    return load(std::span<const std::string_view>(files.begin(), files.size()));
}

FontPtr Font::load(std::span<const std::string_view> files) {
    auto faces = std::make_unique<FontFaces>();
    for (std::string_view bytes : files) {
        if (!faces->add(bytes)) {
            log_warn("A font file is broken and left out");
        }
    }
    if (faces->all.empty()) {
        return nullptr;
    }
    return FontPtr(new Font(std::move(faces)));
}

Font::Font(std::unique_ptr<FontFaces> faces) : _faces(std::move(faces)) {
    static uint32_t last_id = 0;
    _id = ++last_id;
}

Font::~Font() = default;

bool Font::covers(std::string_view text) const {
    for (size_t i = 0; i < text.size();) {
        char32_t c = next_code_point(text, i);
        bool selector = c == 0x200D || (c >= 0xFE00 && c <= 0xFE0F);
        if (!selector && !_faces->having(c)) {
            return false;
        }
    }
    return true;
}

std::shared_ptr<const ShapedText> Font::shape(std::string_view paragraph) const {
    if (ShapedTexts::Text known = _faces->shaped.find(paragraph)) {
        return known;
    }
    auto text = std::make_shared<const ShapedText>(shape_text(*_faces, paragraph));
    _faces->shaped.add(paragraph, text);
    return text;
}

}  // namespace engine
