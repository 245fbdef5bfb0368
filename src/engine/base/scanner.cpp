/*
 * The readers measure a prefix of `_rest` first and let `take_bytes` cut it off, so a failed
 * attempt leaves the position where it was.
 */
#include "engine/base/scanner.h"

namespace engine {

bool Scanner::at_word_end() const {
    size_t i = 0;
    char32_t next = at_end() ? U' ' : next_code_point(_rest, i);
    bool letter = (next | 32) >= 'a' && (next | 32) <= 'z';
    // Everything past ASCII counts as part of a word, Thai letters and broken bytes alike; the end
    // of the text reads as a blank.
    return !letter && !is_digit(next) && next != '_' && next < 0x80;
}

bool Scanner::take(std::string_view word) {
    bool found = sees(word);
    take_bytes(found ? word.size() : 0);
    return found;
}

bool Scanner::find(std::string_view word) {
    size_t place = _rest.find(word);
    if (place == NOWHERE) {
        return false;
    }
    take_bytes(place + word.size());
    return true;
}

void Scanner::skip_blanks() {
    take_while([](char32_t c) { return c == ' ' || (c >= '\t' && c <= '\r'); });
}

std::optional<int64_t> Scanner::take_number(size_t most_digits) {
    size_t sign = sees("-") ? 1 : 0;
    size_t end = sign;
    while (end < _rest.size() && end - sign < most_digits && is_digit(uint8_t(_rest[end]))) {
        ++end;
    }
    // A lone "-" is no number and stays unread; `most_digits` doesn't count the sign.
    if (end == sign) {
        return {};
    }
    return whole_number(take_bytes(end));
}

std::string_view Scanner::take_bytes(size_t count) {
    std::string_view taken = _rest.substr(0, count);
    _rest.remove_prefix(count);
    return taken;
}

}  // namespace engine
