#include "engine/text/breaks.h"

#include "engine/text/font.h"
#include "engine/text/shaped_text.h"
#include "engine/text/thai_words.h"

namespace engine {

namespace {

enum class Kind : uint8_t { LETTER, DIGIT, THAI, PICTURE, BLANK, OPENING, CLOSING, HYPHEN, SIGN, GLUE };

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

bool has(std::u32string_view list, char32_t c) { return list.find(c) != list.npos; }

Kind ascii_kind(char32_t c) {
    if (between(c, '0', '9')) {
        return Kind::DIGIT;
    }
    if (between(c | 32, 'a', 'z')) {
        return Kind::LETTER;
    }
    if (has(U"([{<", c)) {
        return Kind::OPENING;
    }
    if (has(U")]}>!,.:;?%/\"'", c)) {
        return Kind::CLOSING;
    }
    return c == '-' ? Kind::HYPHEN : Kind::SIGN;
}

Kind kind_of(char32_t c) {
    if (is_thai_letter(c)) {
        return Kind::THAI;
    }
    if (c < 0x80) {
        return ascii_kind(c);
    }
    if (has(U"\u00A0\u2007\u202F\u2060", c)) {
        return Kind::GLUE;
    }
    if (has(U"“‘«‹「『【〈《（［｛", c)) {
        return Kind::OPENING;
    }
    if (has(U"”’»›」』】〉》）］｝…‥、。，．！？：；ーっッゃゅょャュョ฿°℃‰", c)) {
        return Kind::CLOSING;
    }
    if (has(U"‐–—", c)) {
        return Kind::HYPHEN;
    }
    if (between(c, 0x0E50, 0x0E59)) {
        return Kind::DIGIT;
    }
    if (between(c, 0x2E80, 0xA4CF) || between(c, 0xF900, 0xFAFF) || between(c, 0xFF00, 0xFFEF) || c >= 0x1F000) {
        return Kind::PICTURE;
    }
    return between(c, 0x2000, 0x2BFF) ? Kind::SIGN : Kind::LETTER;
}

// Whether a line may end between two signs that are neither both Thai nor blank.
bool may_part(Kind before, Kind after) {
    if (before == Kind::OPENING || after == Kind::CLOSING || before == Kind::GLUE || after == Kind::GLUE) {
        return false;
    }
    if (before == Kind::PICTURE || after == Kind::PICTURE) {
        // The price stays with its coin.
        return before != Kind::DIGIT && after != Kind::DIGIT;
    }
    if (before == Kind::THAI) {
        return true;
    }
    if (after == Kind::THAI) {
        // A number stays with what it counts.
        return before == Kind::LETTER || before == Kind::CLOSING || before == Kind::HYPHEN;
    }
    return before == Kind::HYPHEN && after == Kind::LETTER;
}

// Empty until the program says where its list is.
ThaiWords& thai_words() {
    static ThaiWords words;
    return words;
}

// Marks where words begin, and within them syllables, from the sign `first` up to `last`.
void break_thai(std::u32string_view codes, std::vector<ShapedSign>& signs, size_t first, size_t last) {
    static const ThaiWords SYLLABLES;
    auto mark = [&](const ThaiWords& words, size_t begin, size_t end, bool ShapedSign::* as) {
        uint32_t start = signs[begin].begin;
        size_t sign = begin;
        for (uint32_t place : words.begins(codes.substr(start, signs[end].begin - start))) {
            while (signs[sign].begin < start + place) {
                ++sign;
            }
            signs[sign].*as = signs[sign].begin == start + place;
        }
    };
    mark(thai_words(), first, last, &ShapedSign::breaks);
    for (size_t begin = first, end = first + 1; begin < last; begin = end++) {
        while (end < last && !signs[end].breaks) {
            ++end;
        }
        mark(SYLLABLES, begin, end, &ShapedSign::syllable);
    }
}

// Months and titles are written with full stops: "ธ.ค.", "น.ส.".
bool is_within_initials(std::u32string_view codes, size_t letter) {
    constexpr size_t LONGEST = 3;
    size_t end = letter;
    while (end < codes.size() && end <= letter + LONGEST && is_thai_letter(codes[end])) {
        ++end;
    }
    return letter > 1 && codes[letter - 1] == '.' && is_thai_letter(codes[letter - 2]) && end <= letter + LONGEST &&
           end < codes.size() && codes[end] == '.';
}

}  // namespace

void set_thai_words(std::string_view list) { thai_words() = ThaiWords(list); }

void find_breaks(std::u32string_view codes, std::vector<ShapedSign>& signs) {
    size_t count = signs.size() - 1;
    size_t thai_begin = 0;  // of the Thai words that end at the present sign
    Kind before = Kind::GLUE;
    bool quotes = false;
    for (size_t i = 0; i <= count; ++i) {
        char32_t code = codes[signs[i].begin];
        Kind kind = i == count ? Kind::GLUE : signs[i].blank ? Kind::BLANK : kind_of(code);
        if (kind == Kind::CLOSING && (code == '"' || code == '\'')) {
            // The same sign opens and closes.
            bool is_free = before == Kind::GLUE || before == Kind::BLANK || before == Kind::OPENING;
            quotes = is_free || (!quotes && before == Kind::THAI);
            kind = quotes ? Kind::OPENING : Kind::CLOSING;
        }
        if (before == Kind::THAI && kind != Kind::THAI) {
            break_thai(codes, signs, thai_begin, i);
        }
        if (before != Kind::THAI && kind == Kind::THAI) {
            thai_begin = i;
        }
        if (before == Kind::BLANK) {
            signs[i].breaks = kind != Kind::BLANK;
        } else if (kind != Kind::BLANK && (before != Kind::THAI || kind != Kind::THAI)) {
            signs[i].breaks = may_part(before, kind) && !is_within_initials(codes, signs[i].begin);
        }
        before = kind;
    }
}

}  // namespace engine
