#include "style/ui_kit.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

class ThemeTest : public testing::Test {
protected:
    ~ThemeTest() override { VkTheme::use("pc"); }
};

std::string digits(Color c) {
    char text[10];
    snprintf(text, sizeof text, "#%08x", c.rgba8());
    return text;
}

TEST_F(ThemeTest, ClassicColoursBecomeThoseOfTheTheme) {
    struct Case {
        const char* theme;
        Color from, to;
    };
    const Case cases[] = {
        {"pc", "#2c2c2c"_color, "#2c2c2c"_color},
        {"royal", "#b3b3b3"_color, "#b3b3b3"_color},      // light greys stay
        {"royal", "#2c2c2c80"_color, "#1c202d80"_color},  // dark ones turn to navy, as clear as they were
        {"royal", "#f0c850"_color, "#e9c46a"_color},      // accents
        {"royal", "#c8962c"_color, "#b88a35"_color},
        {"sapphire", "#f0c850"_color, "#6fd3ff"_color},
        {"royal", "#3a2a10"_color, "#493915"_color},  // what is selected
        {"royal", "#8a3a3a"_color, "#8a3a3a"_color},  // warnings are the same everywhere
        {"royal", "#2c2c2c00"_color, "#2c2c2c00"_color},
        {"no such theme", "#2c2c2c"_color, "#2c2c2c"_color},
    };
    for (const Case& c : cases) {
        VkTheme::use(c.theme);
        EXPECT_EQ(digits(VkTheme::map(c.from)), digits(c.to)) << c.theme << " " << digits(c.from);
    }
}

TEST_F(ThemeTest, OtherThemesAreRounder) {
    EXPECT_EQ(VkTheme::radius(BoxKind::BTN, 3), 3);
    EXPECT_EQ(UiKit::flat({}).radius, 2);
    VkTheme::use("sapphire");
    EXPECT_EQ(VkTheme::radius(BoxKind::BTN, 3), 10);
    EXPECT_EQ(VkTheme::radius(BoxKind::BG2, 3), 14);
    EXPECT_EQ(VkTheme::radius(BoxKind::BG2, 20), 20);
    EXPECT_EQ(VkTheme::radius(BoxKind::BG2, 0), 0);
    EXPECT_EQ(UiKit::flat({}).radius, 6);
    EXPECT_EQ(UiKit::GOLD, VkTheme::t().acc);
}

}  // namespace
}  // namespace velkor
