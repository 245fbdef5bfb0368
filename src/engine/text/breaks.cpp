#include "engine/text/breaks.h"

#include "engine/base/log.h"
#include "engine/text/font.h"
#include "engine/text/shaped_text.h"

#include <thai/thbrk.h>

#include <memory>
#include <optional>
#include <string>

namespace engine {

namespace {

enum class Kind : uint8_t { LETTER, DIGIT, THAI, PICTURE, BLANK, OPENING, CLOSING, HYPHEN, SIGN, GLUE };

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

bool is_thai_letter(char32_t c) { return between(c, 0x0E01, 0x0E3A) || between(c, 0x0E40, 0x0E4E); }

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

struct CloseWords {
    void operator()(ThBrk* words) const { th_brk_delete(words); }
};

// The word list, opened when the first Thai text comes by.
class ThaiWords {
public:
    void set_path(const std::string& path) {
        _path = path;
        _words.reset();
        _tried = false;
    }

    ThBrk* get() {
        if (!_tried) {
            _tried = true;
            _words.reset(th_brk_new(_path ? _path->c_str() : nullptr));
            if (!_words) {
                log_warn("No Thai word list: lines break between any two signs");
            }
        }
        return _words.get();
    }

private:
    std::optional<std::string> _path;
    std::unique_ptr<ThBrk, CloseWords> _words;
    bool _tried = false;
};

ThaiWords& thai_words() {
    static ThaiWords words;
    return words;
}

// Without a word list: a vowel stays with the consonant that it is spoken after.
bool may_part_thai(char32_t before, char32_t after) {
    return !between(before, 0x0E40, 0x0E44) && !has(U"ะาำๅๆฯ", after);
}

// The library needs much memory for long texts, so they are read in pieces. Only the breaks well before the end of a
// piece are trusted; the next piece begins at the last of them.
constexpr size_t PIECE = 400;
constexpr size_t LONGEST_WORD = 40;

// Marks breaks from the sign `first` on and returns where to go on.
size_t break_piece(ThBrk* words, std::u32string_view codes, std::vector<ShapedSign>& signs, size_t first, size_t last) {
    size_t end = std::min(last, first + PIECE);
    size_t trusted = end == last ? last : end - LONGEST_WORD;
    // The library reads the old one-byte code of Thai.
    uint32_t begin = signs[first].begin;
    std::string bytes;
    for (char32_t c : codes.substr(begin, signs[end].begin - begin)) {
        bytes += is_thai_letter(c) ? char(c - 0x0E00 + 0xA0) : ' ';
    }
    std::vector<int> places(bytes.size());
    int count =
        th_brk_find_breaks(words, reinterpret_cast<const thchar_t*>(bytes.c_str()), places.data(), places.size());
    size_t sign = first + 1;
    size_t last_break = first;
    for (int i = 0; i < count; ++i) {
        while (sign < trusted && signs[sign].begin - begin < uint32_t(places[size_t(i)])) {
            ++sign;
        }
        if (sign < trusted && signs[sign].begin - begin == uint32_t(places[size_t(i)])) {
            // "and so on" is one word, whatever the list says.
            signs[sign].breaks = !codes.substr(signs[sign].begin - 1).starts_with(U"ฯลฯ");
            last_break = sign;
        }
    }
    return end == last || last_break == first ? end : last_break;
}

// Finds the breaks within the Thai words from `first` up to `last`, numbers of signs.
void break_thai(std::u32string_view codes, std::vector<ShapedSign>& signs, size_t first, size_t last) {
    ThBrk* words = thai_words().get();
    while (words && first < last) {
        first = break_piece(words, codes, signs, first, last);
    }
    for (size_t i = first + 1; i < last; ++i) {
        signs[i].breaks = may_part_thai(codes[signs[i - 1].begin], codes[signs[i].begin]);
    }
}

}  // namespace

void set_thai_words(const std::string& path) { thai_words().set_path(path); }

void find_breaks(std::u32string_view codes, std::vector<ShapedSign>& signs) {
    size_t count = signs.size() - 1;
    size_t thai_begin = 0;  // of the Thai words that end at the present sign
    Kind before = Kind::GLUE;
    for (size_t i = 0; i <= count; ++i) {
        Kind kind = i == count ? Kind::GLUE : signs[i].blank ? Kind::BLANK : kind_of(codes[signs[i].begin]);
        if (before == Kind::THAI && kind != Kind::THAI) {
            break_thai(codes, signs, thai_begin, i);
        }
        if (before != Kind::THAI && kind == Kind::THAI) {
            thai_begin = i;
        }
        if (before == Kind::BLANK) {
            signs[i].breaks = kind != Kind::BLANK;
        } else if (kind != Kind::BLANK && (before != Kind::THAI || kind != Kind::THAI)) {
            signs[i].breaks = may_part(before, kind);
        }
        before = kind;
    }
}

}  // namespace engine
