#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace engine {
namespace {

using Texts = std::vector<std::string>;

TEST(Text, counts_code_points_also_in_broken_texts) {
    struct Case {
        std::string_view s;
        size_t length;
        std::string_view first_two;
    };
    for (const Case& c :
         {Case{"", 0, ""}, Case{"ab", 2, "ab"}, Case{"น้ำ🎁x", 5, "น้"}, Case{"\xE0\xB8", 2, "\xE0\xB8"},
          Case{"\xC0\x80!", 3, "\xC0\x80"}, Case{"\xED\xA0\x80", 3, "\xED\xA0"}, Case{"\xF5ก", 2, "\xF5ก"}}) {
        EXPECT_EQ(text_length(c.s), c.length) << c.s;
        EXPECT_EQ(text_cut(c.s, 2), c.first_two);
        EXPECT_EQ(code_points(c.s).size(), c.length);
        EXPECT_TRUE(valid_utf8(repaired_utf8(c.s)));
        EXPECT_EQ(repaired_utf8(c.s) == c.s, valid_utf8(c.s));
    }
    EXPECT_EQ(text_part("สวัสดี", 2, 3), "ัสด");
    EXPECT_EQ(text_part("abc", 9, 3), "");
    EXPECT_EQ(byte_index("กขค", 2), 6u);
    EXPECT_EQ(byte_index("กขค", 99), 9u);
    EXPECT_EQ(code_point_index("กขค", 6), 2u);
    EXPECT_EQ(text_find("กขคข", "ข", 2), 3u);
    EXPECT_EQ(text_find("กขค", "x"), NOWHERE);
    EXPECT_EQ(from_code_points(U"ก\xD800🎁"), "ก\uFFFD🎁");
}

TEST(Text, searches_without_regard_to_case) {
    EXPECT_EQ(lower_case("ÀÉ× ΑΩ ЖЁ ก้า Z"), "àé× αω жё ก้า z");
    EXPECT_EQ(upper_case("àé÷ αω жё ก้า z"), "ÀÉ÷ ΑΩ ЖЁ ก้า Z");
    EXPECT_TRUE(same_letters("ETag", "etag"));
    EXPECT_TRUE(contains_letters("Big_FLOWER_01", "flower"));
    EXPECT_TRUE(contains_letters("ชิงธง", {"ctf", "ชิงธง"}));
    EXPECT_FALSE(contains_letters("fl", {"ctf", "flag"}));
}

TEST(Text, matches_patterns) {
    struct Case {
        const char *s, *pattern;
        bool fits;
    };
    for (const Case& c : {Case{"Bip01 R Hand", "Bip* Hand", true}, Case{"abcbc", "*bc", true}, Case{"น้ำ", "?้?", true},
                          Case{"", "*", true}, Case{"", "?", false}, Case{"abc", "ab", false}, Case{"ab", "abc", false},
                          Case{"Ab", "ab", false}, Case{"ab", "a*b*", true}, Case{"น", "???", false}}) {
        EXPECT_EQ(matches(c.s, c.pattern), c.fits) << c.s << " " << c.pattern;
    }
    EXPECT_FALSE(matches(std::string(20000, 'a'), "*a*a*a*a*a*a*a*a*b"));
}

TEST(Text, is_taken_apart_and_put_together) {
    EXPECT_EQ(split("a,,b,", ","), (Texts{"a", "", "b", ""}));
    EXPECT_EQ(split_filled(",a,,b,", ","), (Texts{"a", "b"}));
    EXPECT_EQ(split("", ","), (Texts{""}));
    EXPECT_EQ(split_filled("", ","), Texts{});
    EXPECT_EQ(split("a b", ""), (Texts{"a b"}));
    EXPECT_EQ(join(Texts{"a", "", "b"}, " · "), "a ·  · b");
    EXPECT_EQ(replaced("[b]x[b]", "[", "［"), "［b]x［b]");
    EXPECT_EQ(trimmed(" \t ก ข\r\n"), "ก ข");
    EXPECT_EQ(trimmed(" \n"), "");
}

TEST(Text, cuts_paths) {
    struct Case {
        const char *path, *name, *folder, *extension, *rest;
    };
    for (const Case& c :
         {Case{"ui/a.b/sword.small.png", "sword.small.png", "ui/a.b", "png", "ui/a.b/sword.small"},
          Case{"ui/a.b/sword", "sword", "ui/a.b", "", "ui/a.b/sword"}, Case{"x.js", "x.js", "", "js", "x"},
          Case{"a/.hidden", ".hidden", "a", "", "a/.hidden"}, Case{"", "", "", "", ""}}) {
        EXPECT_EQ(file_name(c.path), c.name);
        EXPECT_EQ(file_folder(c.path), c.folder);
        EXPECT_EQ(file_extension(c.path), c.extension);
        EXPECT_EQ(without_extension(c.path), c.rest);
    }
    EXPECT_EQ(file_name(R"(ui\a/b\sword.png)"), "sword.png");
}

TEST(Numbers, are_written_for_people) {
    EXPECT_EQ(with_commas(0), "0");
    EXPECT_EQ(with_commas(-999), "-999");
    EXPECT_EQ(with_commas(1000), "1,000");
    EXPECT_EQ(with_commas(-1234567), "-1,234,567");
    EXPECT_EQ(with_commas(INT64_MIN), "-9,223,372,036,854,775,808");
    struct Case {
        double n;
        const char* s;
    };
    for (const Case& c : {Case{7.5, "7.5"}, Case{10, "10"}, Case{0.126, "0.13"}, Case{9.999999, "10"},
                          Case{-0.001, "0"}, Case{-2.5, "-2.5"}, Case{100, "100"}, Case{1e300, "1e+300"}}) {
        EXPECT_EQ(short_number(c.n), c.s);
    }
    EXPECT_EQ(number_text(0.1f), "0.1");
    EXPECT_EQ(number_text(-0.0), "0");
}

TEST(Numbers, are_read_from_what_people_type) {
    struct Case {
        const char* s;
        int64_t n;
    };
    for (const Case& c : {Case{"1,234,567", 1234567}, Case{" -5 ", -5}, Case{"+5", 5}, Case{"12ab", 12}, Case{"", -1},
                          Case{"ab", -1}, Case{"-", -1}, Case{"--5", -1}, Case{"99999999999999999999999", INT64_MAX},
                          Case{"-99999999999999999999999", INT64_MIN}, Case{"9223372036854775808", INT64_MAX}}) {
        EXPECT_EQ(whole_number(c.s, -1), c.n) << c.s;
    }
    EXPECT_EQ(real_number(" 1,000.5"), 1000.5);
    EXPECT_EQ(real_number("1e999", 3), 3);
    EXPECT_EQ(real_number("nan", 3), 3);
    EXPECT_EQ(real_number("", 3), 3);
}

TEST(Colours, survive_their_texts) {
    EXPECT_EQ(color_digits(color_of("#FFe08a")), "ffe08a");
    EXPECT_EQ(color_of("#8a6a2a80"), "#8a6a2a80"_color);
    for (const char* broken : {"", "#", "#12345", "#12345g", "#1234567", "red", "#กข"}) {
        EXPECT_EQ(color_of(broken, {0, 0, 0, 0}), (Color{0, 0, 0, 0})) << broken;
    }
}

TEST(Format, prints_as_c_does) {
    EXPECT_EQ(format("%d/%d %02d:%02d", 5, 12, 7, 3), "5/12 07:03");
    EXPECT_EQ(format("%5d|%6d|%-7d|%03d|%+d|%+.2f%%", 42, -42, 42, -5, 7, 1.005), "   42|   -42|42     |-05|+7|+1.00%");
    EXPECT_EQ(format("%.0f %.1f %.4f %5.0f %f", 2.6, 2.25, -1.0, 3.2f, 0.5), "3 2.2 -1.0000     3 0.500000");
    EXPECT_EQ(format("%x %X %04x", 255, 255, 7), "ff FF 0007");
    EXPECT_EQ(format("%06x %05d", 0x00ff00, -42), "00ff00 -0042");
    EXPECT_EQ(format("[%-6s][%6s][%.2s]", "น้ำ", "abc", "กขค"), "[น้ำ   ][   abc][กข]");
    EXPECT_EQ(format("%s %s %s %s", 10.0, 7.25f, true, uint64_t(1) << 32), "10 7.25 true 4294967296");
    EXPECT_EQ(format("%s %s", Vec2{1600, 720.5f}, Vec3{1, 2, 3}), "(1600, 720.5) (1, 2, 3)");
    Value m = *parse_json(R"({"n": 3.0, "s": "ก", "l": [1, 2]})");
    EXPECT_EQ(format("%s %d %s %s %s", at(m, "n"), at(m, "n"), at(m, "s"), at(m, "l"), at(m, "x")), "3 3 ก [1,2] null");
}

TEST(Format, survives_wrong_arguments) {
    EXPECT_EQ(format("%d %s %d", "12", 5), "12 5 0");
    EXPECT_EQ(format("%d", "x", 1, 2), "0");
    EXPECT_EQ(format("%d", std::numeric_limits<double>::quiet_NaN()), "0");
    EXPECT_EQ(format("100%"), "100%");
    EXPECT_EQ(format("%s", static_cast<const char*>(nullptr)), "");
    EXPECT_LT(format("%999999999999d %.999999999f %-5", 1, 1.0).size(), 2000u);
    EXPECT_EQ(format("%.99f", 1e308).size(), 309u + 1 + 30);
    EXPECT_EQ(format("%.50s", std::string(60, 'x')).size(), 50u);
}

TEST(Format, fills_marks) {
    Texts arguments{"50%%", "ดาบ"};
    EXPECT_EQ(fill_marks("%2%: %1% %%", arguments), "ดาบ: 50%% %");
    EXPECT_EQ(fill_marks("%%2%% %3% %0% %", arguments), "%ดาบ% %3% %0% %");
}

}  // namespace
}  // namespace engine
