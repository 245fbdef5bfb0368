/*
 * Turns a paragraph into glyphs and signs with HarfBuzz and remembers the results. `shape_text`
 * finds the signs first, has `Writer` shape each run of one face and note where every sign begins,
 * and marks the possible breaks last, since these are written into the finished signs.
 * `ShapedTexts` keeps results in two halves: new and reused ones go to the young half, and when it
 * is full it replaces the old one.
 */
#include "engine/text/shaped_text.h"

#include "engine/text/breaks.h"
#include "engine/text/faces.h"
#include "engine/text/signs.h"

#include <hb.h>

namespace engine {

namespace {

// 2 MiB for each of the two halves.
constexpr size_t HALF_BYTES = 2 << 20;

// U+2007 is left out because it is a space that must not break, as is U+00A0, which isn't listed
// either.
bool is_blank(char32_t c) {
    return c == ' ' || c == 0x200B || c == 0x3000 || (c >= 0x2000 && c <= 0x200A && c != 0x2007);
}

// Writes the runs of a paragraph one behind the other.
class Writer {
public:
    Writer(const FontFaces& faces, const Signs& signs) : _faces(faces), _signs(signs) {
        _out.glyphs.reserve(signs.codes.size());
        // One more than there are signs: the last is an end mark, so each sign's width is the next
        // one's x less its own.
        _out.signs.resize(signs.begins.size() + 1);
    }

    ShapedText write() {
        uint32_t count = uint32_t(_signs.codes.size());
        for (uint32_t begin = 0, end = 0; begin < count; begin = end) {
            while (end < count && _signs.faces[end] == _signs.faces[begin]) {
                ++end;
            }
            write_run(begin, end);
        }
        // Signs at the end that got no glyph of their own still need a place.
        begin_signs_up_to(count);
        _out.signs.back() = {_pen, count, uint32_t(_out.glyphs.size())};
        return std::move(_out);
    }

private:
    void write_run(uint32_t begin, uint32_t end) {
        const Face& face = _faces.all[_signs.faces[begin]];
        shape(face, begin, end);
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(_faces.buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(_faces.buffer, &count);
        for (unsigned i = 0; i < count; ++i) {
            // Must come before the glyph is added and the pen moves, so that the sign starts at
            // its first glyph. It relies on clusters that never fall, which `shape` sees to with
            // its cluster level and direction.
            begin_signs_up_to(glyphs[i].cluster);
            // The sign begun last is the one this glyph belongs to. Blanks move the pen but leave
            // no glyph.
            if (!_out.signs[_next - 1].blank) {
                _out.glyphs.push_back({_pen + float(places[i].x_offset) * face.unit,
                                       float(places[i].y_offset) * face.unit, uint16_t(glyphs[i].codepoint),
                                       _signs.faces[begin], face.colored});
            }
            _pen += float(places[i].x_advance) * face.unit;
        }
    }

    void shape(const Face& face, uint32_t begin, uint32_t end) {
        static const hb_language_t THAI = hb_language_from_string("th", -1);
        hb_buffer_t* buffer = _faces.buffer;
        hb_buffer_clear_contents(buffer);
        // What belongs together is known already, and what some people put together would never end.
        hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
        hb_buffer_set_language(buffer, THAI);
        const uint32_t* codes = reinterpret_cast<const uint32_t*>(_signs.codes.data());
        // HarfBuzz gets the whole paragraph as context but shapes only this run. Clusters
        // therefore count from the start of the paragraph, like `begins`.
        hb_buffer_add_codepoints(buffer, codes, int(_signs.codes.size()), begin, int(end - begin));
        hb_buffer_guess_segment_properties(buffer);
        // Set after the guess, which could choose right to left for some scripts and so turn the
        // order of the clusters round.
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_shape(face.shaper, buffer, nullptr, 0);
    }

    // The pen has reached this code point: all signs up to it begin here at the latest.
    void begin_signs_up_to(uint32_t code_point) {
        // One step may begin several signs. If one glyph stands for signs 0 and 1, sign 1 begins
        // together with sign 2 behind it and has no width.
        while (_next < _signs.begins.size() && _signs.begins[_next] <= code_point) {
            uint32_t begin = _signs.begins[_next];
            _out.signs[_next] = {_pen, begin, uint32_t(_out.glyphs.size()), is_blank(_signs.codes[begin])};
            ++_next;
        }
    }

    const FontFaces& _faces;
    const Signs& _signs;
    ShapedText _out;
    size_t _next = 0;  // the first sign that hasn't begun
    float _pen = 0;
};

}  // namespace

ShapedText shape_text(const FontFaces& faces, std::string_view paragraph) {
    Signs signs = find_signs(faces, paragraph);
    ShapedText text = Writer(faces, signs).write();
    find_breaks(signs.codes, text.signs);
    return text;
}

ShapedTexts::Text ShapedTexts::find(std::string_view paragraph) {
    if (auto young = _young.find(paragraph); young != _young.end()) {
        return young->second;
    }
    auto old = _old.find(paragraph);
    if (old == _old.end()) {
        return nullptr;
    }
    // Taken out before `add`, which may replace the old half and leave `old` dangling. Adding it
    // again lets a text in use outlive the next change of halves.
    Text text = old->second;
    add(paragraph, text);
    return text;
}

void ShapedTexts::add(std::string_view paragraph, Text text) {
    size_t bytes =
        paragraph.size() + text->glyphs.size() * sizeof(ShapedGlyph) + text->signs.size() * sizeof(ShapedSign) + 200;
    if (bytes > HALF_BYTES / 8) {
        return;  // one giant would drive out everything else
    }
    if (_young_bytes + bytes > HALF_BYTES) {
        // Whatever was not asked for since the last change is dropped here. The `clear` is needed
        // because a moved-from map may still hold something.
        _old = std::move(_young);
        _young.clear();
        _young_bytes = 0;
    }
    _young.insert_or_assign(std::string(paragraph), std::move(text));
    _young_bytes += bytes;
}

}  // namespace engine
