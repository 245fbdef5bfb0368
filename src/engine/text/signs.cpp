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
// No language that we show needs more on one letter; a third would cover the line above.
constexpr int MOST_MARKS = 2;
// Two people who kiss, each with a colour of skin, are ten code points.
constexpr size_t MOST_JOINED = 10;

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

bool is_skin_tone(char32_t c) { return between(c, 0x1F3FB, 0x1F3FF); }

// Changes how its neighbours are shown, but has no picture of its own.
bool is_selector(char32_t c) {
    return between(c, 0x200C, 0x200D) || c == WORD_JOINER || between(c, 0xFE00, 0xFE0F) || between(c, 0xE0020, 0xE01EF);
}

// Control characters; the ones that would turn the writing direction around are none of a player's business.
bool is_control(char32_t c) {
    return c < 0x20 || between(c, 0x7F, 0x9F) || c == 0xAD || between(c, 0x200E, 0x200F) ||
           between(c, 0x2028, 0x202E) || between(c, 0x2061, 0x206F) || c == 0xFEFF;
}

// What a code point is to the one before it.
enum class Role : uint8_t { OWN_SIGN, MARK, PART, FLAG_LETTER };

Role role_of(char32_t c) {
    if (c < 0x300) {
        return Role::OWN_SIGN;
    }
    if (between(c, 0x0E00, 0x0E7F)) {
        bool mark = c == 0x0E31 || between(c, 0x0E34, 0x0E3A) || between(c, 0x0E47, 0x0E4E);
        return mark ? Role::MARK : c == SARA_AM ? Role::PART : Role::OWN_SIGN;
    }
    if (is_selector(c) || is_skin_tone(c)) {
        return Role::PART;
    }
    if (between(c, 0x1F1E6, 0x1F1FF)) {
        return Role::FLAG_LETTER;
    }
    hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    bool mark = kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
                kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK;
    return mark ? Role::MARK : Role::OWN_SIGN;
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
        Role role = role_of(c);
        uint32_t place = uint32_t(_out.codes.size());
        if (place == 0 || !belongs_to_last(c, role)) {
            _out.begins.push_back(place);
            _marks = 0;
            _has_am = false;
        }
        _has_am |= c == SARA_AM;
        _marks += role == Role::MARK;
        _out.codes.push_back(role == Role::MARK && _marks > MOST_MARKS ? WORD_JOINER : c);
        _last = role;
    }

private:
    bool belongs_to_last(char32_t c, Role role) const {
        if (role == Role::MARK || role == Role::PART) {
            return c != SARA_AM || !_has_am;
        }
        size_t length = _out.codes.size() - _out.begins.back();
        if (role == Role::FLAG_LETTER && _last == Role::FLAG_LETTER) {
            return length == 1;
        }
        bool joined = _last == Role::PART && _out.codes.back() == ZERO_WIDTH_JOINER && c >= 0x2190 && length > 1;
        return joined && length < MOST_JOINED;
    }

    Signs& _out;
    int _marks = 0;
    bool _has_am = false;  // it is as wide as a letter
    Role _last = Role::OWN_SIGN;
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
        bool any_picture = false;
        for (uint32_t i = begin; i < end; ++i) {
            any_picture |= (_faces.having(_signs.codes[i]) & _colored) != 0;
        }
        for (uint32_t i = begin; i < end; ++i) {
            choose_alone(i, i == begin && !any_picture);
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

    // What no face has shows as an empty box when the sign would vanish without it.
    void choose_alone(uint32_t i, bool needed) {
        uint8_t having = _faces.having(_signs.codes[i]);
        if (having) {
            _signs.faces[i] = lowest(having);
            return;
        }
        _signs.faces[i] = 0;
        if (!needed) {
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
