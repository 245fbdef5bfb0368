#include "engine/base/scanner.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

int64_t percent_after_word(const std::string& s) {
    Scanner scan(s);
    while (scan.find("อิ่ม")) {
        scan.take_while([](char32_t c) { return !is_digit(c) && c != '%'; }, 24);
        auto percent = scan.take_number(3);
        scan.skip_blanks();
        if (percent && scan.take("%")) {
            return *percent;
        }
    }
    return -1;
}

TEST(Scanner, finds_a_number_behind_a_word) {
    EXPECT_EQ(percent_after_word("เพิ่มความอิ่ม 25 %"), 25);
    EXPECT_EQ(percent_after_word("อิ่ม แล้ว 5 ชิ้น อิ่มขึ้น 100%"), 100);
    EXPECT_EQ(percent_after_word("อิ่ม" + std::string(24, 'x') + "7%"), 7);
    EXPECT_EQ(percent_after_word("อิ่ม" + std::string(25, 'x') + "7%"), -1);
    EXPECT_EQ(percent_after_word("อิ่ม 1234%"), -1);
    EXPECT_EQ(percent_after_word("อิ่ม"), -1);
}

// A word, perhaps a whole number, and nothing else.
std::optional<int64_t> command(std::string_view s) {
    Scanner scan(s);
    if (!scan.take("/str") || !scan.at_word_end()) {
        return {};
    }
    scan.skip_blanks();
    int64_t amount = scan.take_number().value_or(1);
    scan.skip_blanks();
    return scan.at_end() ? std::optional(amount) : std::nullopt;
}

TEST(Scanner, tells_whole_words_apart) {
    EXPECT_EQ(command("/str"), 1);
    EXPECT_EQ(command("/str  -12 "), -12);
    for (const char* other : {"/strong", "/str5", "/strก", "/str 5x", "/str -", "str", ""}) {
        EXPECT_FALSE(command(other)) << other;
    }
}

}  // namespace
}  // namespace engine
