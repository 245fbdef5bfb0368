// Finds the words of Thai, which are written without blanks between them. For the files of this room only.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

class ThaiWords {
public:
    // One a line, sorted. Without any there are only syllables.
    ThaiWords() = default;
    explicit ThaiWords(std::string_view list);
    ThaiWords(ThaiWords&&) = default;
    ThaiWords& operator=(ThaiWords&&) = default;

    // The numbers of the letters with which words begin. What isn't known, such as names and what players make up, is
    // one word as far as its syllables go.
    std::vector<uint32_t> begins(std::u32string_view letters) const;

private:
    class Search;

    std::vector<char> _letters;  // of all words
    std::vector<std::string_view> _words;
};

bool is_thai_letter(char32_t c);

}  // namespace engine
