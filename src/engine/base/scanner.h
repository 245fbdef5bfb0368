// Reads a text from left to right, where one would otherwise write a pattern. It only moves when it finds what it was
// asked for. The text must outlive it; give it a lower-case copy to read without regard to case.
//
//     // "อิ่ม", at most 24 other letters, then a number and "%"
//     Scanner scan(description);
//     while (scan.find("อิ่ม")) {
//         scan.take_while([](char32_t c) { return !is_digit(c) && c != '%'; }, 24);
//         auto percent = scan.take_number(3);
//         scan.skip_blanks();
//         if (percent && scan.take("%")) return *percent;
//     }
#pragma once

#include "engine/base/text.h"

#include <optional>

namespace engine {

class Scanner {
public:
    explicit Scanner(std::string_view text) : _rest(text) {}

    std::string_view rest() const { return _rest; }
    bool at_end() const { return _rest.empty(); }
    bool sees(std::string_view word) const { return _rest.starts_with(word); }
    // No letter or digit follows.
    bool at_word_end() const;

    bool take(std::string_view word);
    // Moves behind the next such word.
    bool find(std::string_view word);
    void skip_blanks();
    // Digits, with a minus sign in front if need be.
    std::optional<int64_t> take_number(size_t most_digits = 18);

    // As many code points as fit the condition, but no more than so many.
    template <class Fits>
    std::string_view take_while(Fits fits, size_t most = NOWHERE) {
        size_t end = 0;
        for (size_t next = 0; most > 0 && next < _rest.size() && fits(next_code_point(_rest, next)); --most) {
            end = next;
        }
        return take_bytes(end);
    }

private:
    std::string_view take_bytes(size_t count);

    std::string_view _rest;
};

}  // namespace engine
