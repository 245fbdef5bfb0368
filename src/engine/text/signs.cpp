#include "engine/text/signs.h"

#include "engine/base/text.h"
#include "engine/text/faces.h"

#include <bit>

#include <hb.h>

namespace engine {

namespace {

constexpr char32_t ZERO_WIDTH_JOINER = 0x200D;
constexpr char32_t COLORED_FORM = 0xFE0F;
constexpr char32_t SARA_AM = 0x0E33;
// No language needs more on one letter; what some people pile up would cover the lines above.
constexpr int MOST_MARKS = 4;

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

bool is_skin_tone(char32_t c) { return between(c, 0x1F3FB, 0x1F3FF); }
bool is_flag_letter(char32_t c) { return between(c, 0x1F1E6, 0x1F1FF); }

// Changes how its neighbours are shown, but has no picture of its own.
bool is_selector(char32_t c) {
    return c == ZERO_WIDTH_JOINER || c == 0x200C || c == WORD_JOINER || between(c, 0xFE00, 0xFE0F) ||
           between(c, 0xE0020, 0xE01EF);
}

// Control characters; the ones that would turn the writing direction around are none of a player's business.
bool is_control(char32_t c) {
    return c < 0x20 || between(c, 0x7F, 0x9F) || c == 0xAD || c == 0x200E || c == 0x200F ||
           between(c, 0x2028, 0x202E) || between(c, 0x2061, 0x206F) || c == 0xFEFF;
}

bool is_mark(char32_t c) {
    if (c < 0x300) {
        return false;
    }
    if (between(c, 0x0E00, 0x0E7F)) {
        return c == 0x0E31 || between(c, 0x0E34, 0x0E3A) || between(c, 0x0E47, 0x0E4E);
    }
    hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    return kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK;
}

char32_t shown_as(char32_t c) {
    if (c == '\t') {
        return ' ';
    }
    return is_control(c) ? WORD_JOINER : c;
}

// Cuts the text into signs, one code point after the other.
class Cutter {
public:
    explicit Cutter(Signs& out) : _out(out) {}

    void add(char32_t c) {
        uint32_t place = uint32_t(_out.codes.size());
        bool mark = !is_selector(c) && is_mark(c);
        if (_out.begins.empty() || !belongs_to_last(c, mark)) {
            _out.begins.push_back(place);
            _marks = 0;
        }
        _marks += mark;
        _out.codes.push_back(_marks > MOST_MARKS && mark ? WORD_JOINER : c);
    }

private:
    bool belongs_to_last(char32_t c, bool mark) const {
        if (mark || c == SARA_AM || is_selector(c) || is_skin_tone(c)) {
            return true;
        }
        char32_t before = _out.codes.back();
        if (before == ZERO_WIDTH_JOINER) {
            return c >= 0x2190 && _out.codes.size() - _out.begins.back() > 1;
        }
        return is_flag_letter(c) && is_flag_letter(before) && _out.codes.size() - _out.begins.back() == 1;
    }

    Signs& _out;
    int _marks = 0;
};

uint8_t lowest(uint8_t faces) { return uint8_t(std::countr_zero(faces)); }

// Chooses the faces of one sign: one for all its parts where there is one.
class Chooser {
public:
    Chooser(const FontFaces& faces, Signs& signs) : _faces(faces), _signs(signs) {
        for (size_t i = 0; i < faces.all.size(); ++i) {
            _colored |= uint8_t(faces.all[i].colored << i);
        }
    }

    void choose(uint32_t begin, uint32_t end) {
        uint8_t common = end - begin == 1 ? _faces.having(_signs.codes[begin]) : common_faces(begin, end);
        if (_signs.codes[begin] == ' ' && begin > 0 && (common >> _signs.faces[begin - 1] & 1)) {
            // Blanks go with the word before them, which makes for fewer and longer runs.
            common = uint8_t(1 << _signs.faces[begin - 1]);
        }
        if (common) {
            std::fill(_signs.faces.begin() + begin, _signs.faces.begin() + end, lowest(common));
            return;
        }
        for (uint32_t i = begin; i < end; ++i) {
            choose_alone(i, i == begin);
        }
    }

private:
    uint8_t common_faces(uint32_t begin, uint32_t end) {
        uint8_t common = 0xFF;
        bool wants_color = false;
        for (uint32_t i = begin; i < end; ++i) {
            char32_t& c = _signs.codes[i];
            wants_color |= c == COLORED_FORM || is_skin_tone(c);
            if (is_skin_tone(c) && i > begin && !_faces.having(c)) {
                c = WORD_JOINER;
            }
            if (!is_selector(c)) {
                common &= _faces.having(c);
            }
        }
        if (common == 0xFF) {
            return 1;
        }
        return wants_color && (common & _colored) ? common & _colored : common;
    }

    void choose_alone(uint32_t i, bool first) {
        uint8_t having = _faces.having(_signs.codes[i]);
        if (having) {
            _signs.faces[i] = lowest(having);
            return;
        }
        _signs.faces[i] = first ? 0 : _signs.faces[i - 1];
        if (!first) {
            _signs.codes[i] = WORD_JOINER;
        }
    }

    const FontFaces& _faces;
    Signs& _signs;
    uint8_t _colored = 0;
};

}  // namespace

Signs find_signs(const FontFaces& faces, std::string_view text) {
    Signs out;
    out.codes.reserve(text.size());
    out.begins.reserve(text.size());
    Cutter cutter(out);
    for (size_t i = 0; i < text.size();) {
        cutter.add(shown_as(next_code_point(text, i)));
    }
    uint32_t count = uint32_t(out.codes.size());
    out.faces.resize(count);
    Chooser chooser(faces, out);
    for (size_t i = 0; i < out.begins.size(); ++i) {
        chooser.choose(out.begins[i], i + 1 < out.begins.size() ? out.begins[i + 1] : count);
    }
    return out;
}

}  // namespace engine
