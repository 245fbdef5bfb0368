/*
 * Decodes UTF-8 one code point at a time, so that lengths and indexes count code points while the
 * searches underneath run on bytes. `read_code_point` is the one strict decoder; `next_code_point`
 * wraps it and reads a broken byte as U+FFFD, and the loops for indexes, letter case and repair
 * are built on that. The functions share no state, only the constant table of capitals.
 */
#include "engine/base/text.h"

#include <algorithm>

namespace engine {
namespace {

constexpr char32_t BROKEN = 0xFFFD;

// Capital letters and how far behind them their small ones lie. Thai has none.
struct Capitals {
    char32_t first, last;
    char32_t shift;
};
// The Latin row is split around U+00D7, the multiplication sign, which has no small form. Capitals
// and small letters of a row take equally many bytes.
constexpr Capitals CAPITALS[] = {
    {U'A', U'Z', 32},     {0x00C0, 0x00D6, 32}, {0x00D8, 0x00DE, 32}, {0x0391, 0x03A1, 32},
    {0x03A3, 0x03A9, 32}, {0x0400, 0x040F, 80}, {0x0410, 0x042F, 32},
};

char32_t small_letter(char32_t c) {
    for (const Capitals& range : CAPITALS) {
        if (c >= range.first && c <= range.last) {
            return c + range.shift;
        }
    }
    return c;
}

char32_t capital_letter(char32_t c) {
    for (const Capitals& range : CAPITALS) {
        // Tests the shifted range: U+0451 lies between U+0450 and U+045F and goes back 80 to
        // U+0401. Small letters outside the rows, such as "ß", stay as they are.
        if (c >= range.first + range.shift && c <= range.last + range.shift) {
            return c - range.shift;
        }
    }
    return c;
}

template <class Change>
std::string changed(std::string_view s, Change change) {
    std::string out;
    // Too little only for broken text, where one bad byte grows to the three of U+FFFD.
    out.reserve(s.size());
    for (size_t i = 0; i < s.size();) {
        append_code_point(out, change(next_code_point(s, i)));
    }
    return out;
}

// How many bytes a first byte announces, and the smallest code point that may be written with as many.
struct Lead {
    int length;
    char32_t bits;
    char32_t smallest;
};

Lead read_lead(uint8_t byte) {
    if (byte < 0x80) {
        return {1, byte, 0};
    }
    // 0x80 to 0xBF can only continue a code point, and 0xC0 and 0xC1 could only begin an overlong
    // form of ASCII, so they all end at length 0.
    if (byte >= 0xC2 && byte < 0xE0) {
        return {2, byte & 0x1Fu, 0x80};
    }
    if (byte >= 0xE0 && byte < 0xF0) {
        return {3, byte & 0x0Fu, 0x800};
    }
    if (byte >= 0xF0 && byte < 0xF5) {
        return {4, byte & 0x07u, 0x10000};
    }
    return {0, 0, 0};
}

// The length of the code point at `byte`, 0 when it is broken.
int read_code_point(std::string_view s, size_t byte, char32_t& c) {
    Lead lead = read_lead(uint8_t(s[byte]));
    // A code point cut off by the end of the text is broken too; this also keeps the loop below
    // inside `s`.
    if (lead.length == 0 || s.size() - byte < size_t(lead.length)) {
        return 0;
    }
    c = lead.bits;
    for (int i = 1; i < lead.length; ++i) {
        uint8_t next = uint8_t(s[byte + size_t(i)]);
        if ((next & 0xC0) != 0x80) {
            return 0;
        }
        // Six more bits from each byte: E0 B8 AD starts with 0, becomes 0x38 and then 0xE2D.
        c = c << 6 | (next & 0x3Fu);
    }
    // Refuses overlong forms, such as E0 80 80 for 0, and surrogates.
    bool allowed = c >= lead.smallest && c <= 0x10FFFF && (c < 0xD800 || c > 0xDFFF);
    return allowed ? lead.length : 0;
}

std::vector<std::string> split_by(std::string_view s, std::string_view by, bool with_empty) {
    std::vector<std::string> parts;
    while (true) {
        // An empty separator leaves the text in one part. "a,,b" by "," gives "a", "", "b", or
        // just "a", "b" without the empty ones.
        size_t end = by.empty() ? NOWHERE : s.find(by);
        std::string_view part = s.substr(0, end);
        if (with_empty || !part.empty()) {
            parts.emplace_back(part);
        }
        if (end == NOWHERE) {
            return parts;
        }
        s.remove_prefix(end + by.size());
    }
}

// Where the extension's point stands; hidden files such as ".profile" have none.
size_t extension_point(std::string_view path) {
    // Without a slash this wraps around to 0. In "a.b/c" the name starts at 4, behind the point at
    // 1, so there is no extension.
    size_t name = path.rfind('/') + 1;
    size_t point = path.rfind('.');
    return point != NOWHERE && point > name ? point : NOWHERE;
}

}  // namespace

size_t text_length(std::string_view s) { return code_point_index(s, s.size()); }

std::string text_part(std::string_view s, size_t from, size_t count) {
    // `byte_index` stops at the end of the text, so a `from` too far gives an empty text and a
    // `count` too large gives the rest.
    s.remove_prefix(byte_index(s, from));
    return std::string(s.substr(0, byte_index(s, count)));
}

std::string text_cut(std::string_view s, size_t count) { return text_part(s, 0, count); }

size_t byte_index(std::string_view s, size_t code_point) {
    size_t byte = 0;
    for (; code_point > 0 && byte < s.size(); --code_point) {
        next_code_point(s, byte);
    }
    return byte;
}

size_t code_point_index(std::string_view s, size_t byte) {
    size_t count = 0;
    // A `byte` inside a code point counts that one as well: 1 in a three-byte letter gives 1.
    for (size_t i = 0; i < s.size() && i < byte; ++count) {
        next_code_point(s, i);
    }
    return count;
}

char32_t next_code_point(std::string_view s, size_t& byte) {
    char32_t c = 0;
    int length = read_code_point(s, byte, c);
    // Passes at least one byte, or the loops of the callers would hang on broken text. On entry
    // `byte` must be less than `s.size()`.
    byte += size_t(std::max(length, 1));
    return length > 0 ? c : BROKEN;
}

void append_code_point(std::string& s, char32_t c) {
    // Surrogates and numbers past the last code point have no valid UTF-8 form.
    if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) {
        c = BROKEN;
    }
    if (c < 0x80) {
        s += char(c);
    } else if (c < 0x800) {
        s += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
    } else if (c < 0x10000) {
        s += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    } else {
        s += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)),
              char(0x80 | (c & 0x3F))};
    }
}

std::u32string code_points(std::string_view s) {
    std::u32string out;
    out.reserve(s.size());
    for (size_t i = 0; i < s.size();) {
        out += next_code_point(s, i);
    }
    return out;
}

std::string from_code_points(std::u32string_view s) {
    std::string out;
    for (char32_t c : s) {
        append_code_point(out, c);
    }
    return out;
}

bool valid_utf8(std::string_view s) {
    char32_t c;
    for (size_t i = 0; i < s.size();) {
        // Asks for the length instead of comparing with U+FFFD, which may properly stand in a
        // valid text.
        int length = read_code_point(s, i, c);
        if (length == 0) {
            return false;
        }
        i += size_t(length);
    }
    return true;
}

std::string repaired_utf8(std::string_view s) {
    return changed(s, [](char32_t c) { return c; });
}

std::string lower_case(std::string_view s) { return changed(s, small_letter); }
std::string upper_case(std::string_view s) { return changed(s, capital_letter); }

std::string trimmed(std::string_view s) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    size_t first = std::min(s.find_first_not_of(blanks), s.size());
    size_t last = s.find_last_not_of(blanks);
    // With nothing but blanks `first` is the size and `last + 1` wraps to 0; the length is then
    // meaningless, but a `substr` from the end is empty anyway.
    return std::string(s.substr(first, last + 1 - first));
}

size_t text_find(std::string_view s, std::string_view part, size_t from) {
    size_t byte = s.find(part, byte_index(s, from));
    return byte == NOWHERE ? NOWHERE : code_point_index(s, byte);
}

bool contains(std::string_view s, std::string_view part) { return s.find(part) != NOWHERE; }
bool same_letters(std::string_view a, std::string_view b) { return lower_case(a) == lower_case(b); }

bool contains_letters(std::string_view s, std::string_view part) { return contains(lower_case(s), lower_case(part)); }

bool contains_letters(std::string_view s, std::initializer_list<std::string_view> any_of) {
    std::string letters = lower_case(s);
    return std::any_of(any_of.begin(), any_of.end(),
                       [&](std::string_view part) { return contains(letters, lower_case(part)); });
}

bool matches(std::string_view s, std::string_view pattern) {
    size_t i = 0, p = 0;
    // Behind the last "*": where the pattern goes on, and how much of the text the star has taken so far.
    size_t star = NOWHERE, taken = 0;
    // "abcbd" fits "a*bd": the star first takes nothing and "b" fits, but "d" meets "c". The star
    // then takes "b", then "bc", and from there "bd" fits to the end. Going back to the last star
    // is enough, as an earlier one could gain nothing by taking more.
    while (i < s.size()) {
        if (p < pattern.size() && pattern[p] == '*') {
            star = ++p;
            taken = i;
        } else if (p < pattern.size() && pattern[p] == '?') {
            ++p;
            next_code_point(s, i);
        } else if (p < pattern.size() && pattern[p] == s[i]) {
            ++p;
            ++i;
        } else if (star != NOWHERE) {
            // The star grows by a whole code point, so the next try doesn't start in the middle of
            // a letter.
            next_code_point(s, taken);
            p = star;
            i = taken;
        } else {
            return false;
        }
    }
    // Only stars may be left over, since they can stand for nothing.
    return pattern.find_first_not_of('*', p) == NOWHERE;
}

std::vector<std::string> split(std::string_view s, std::string_view by) { return split_by(s, by, true); }
std::vector<std::string> split_filled(std::string_view s, std::string_view by) { return split_by(s, by, false); }

std::string replaced(std::string_view s, std::string_view part, std::string_view with) {
    // Text that was put in isn't searched again: "aa" in "aaa" is replaced once and the last "a"
    // stays.
    return part.empty() ? std::string(s) : join(split(s, part), with);
}

std::string file_name(std::string_view path) { return std::string(path.substr(path.find_last_of("/\\") + 1)); }

std::string file_folder(std::string_view path) {
    size_t end = path.rfind('/');
    return std::string(path.substr(0, end == NOWHERE ? 0 : end));
}

std::string file_extension(std::string_view path) {
    size_t point = extension_point(path);
    return point == NOWHERE ? std::string() : std::string(path.substr(point + 1));
}

// Without an extension the whole path comes back; "x/a.tar.gz" loses only ".gz".
std::string without_extension(std::string_view path) { return std::string(path.substr(0, extension_point(path))); }

}  // namespace engine
