#include "engine/render/image.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

namespace engine {
namespace {

std::string read(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string sample(const char* name) { return read(std::filesystem::path(TEST_DATA "/render") / name); }

int difference(const Image& image, int x, int y, Color color) {
    int most = 0;
    for (int i = 0; i < 4; ++i) {
        int wanted = int(color.rgba8() >> (24 - 8 * i) & 255);
        most = std::max(most, std::abs(wanted - image.at(x, y)[i]));
    }
    return most;
}

TEST(Image, decodes_all_kinds_with_their_colours_and_opacity) {
    const struct {
        const char* name;
        Color left, right;
        int tolerance;
    } cases[] = {
        {"halves.webp", "#e02010ff"_color, "#1040f080"_color, 0},
        {"halves_lossy.webp", "#e02010ff"_color, "#1040f080"_color, 24},
        {"halves.jpg", "#e02010ff"_color, "#1040f0ff"_color, 12},
        {"palette.png", "#e02010ff"_color, "#1040f080"_color, 0},
        {"grey16.png", "#000000ff"_color, "#ffffffff"_color, 0},
        {"grey_clear.png", "#909090ff"_color, "#20202000"_color, 0},
        {"grey2_clear.png", "#aaaaaaff"_color, "#55555500"_color, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::optional<Image> image = decode_image(sample(c.name));
        ASSERT_TRUE(image);
        EXPECT_EQ(image->width, 16);
        EXPECT_EQ(image->height, 8);
        EXPECT_LE(difference(*image, 1, 1, c.left), c.tolerance);
        EXPECT_LE(difference(*image, 14, 6, c.right), c.tolerance);
    }
}

TEST(Image, refuses_what_is_broken_cut_off_or_far_too_large) {
    EXPECT_FALSE(decode_image(""));
    EXPECT_FALSE(decode_image("not a picture at all"));
    for (const char* name : {"halves.webp", "halves.jpg", "palette.png"}) {
        std::string bytes = sample(name);
        for (size_t length = 0; length + 12 < bytes.size(); length += 5) {
            EXPECT_FALSE(decode_image(std::string_view(bytes).substr(0, length))) << name << " " << length;
        }
    }
    // A few bytes that ask for gigabytes.
    std::string huge = sample("grey16.png");
    huge.replace(16, 8, std::string_view("\0\0\x7f\xff\0\0\x7f\xff", 8));
    EXPECT_FALSE(decode_image(huge));
}

// What the fuzzer once found: nothing here may crash, hang or take much memory.
TEST(Image, survives_hostile_files) {
    for (const auto& entry : std::filesystem::directory_iterator(TEST_DATA "/render/hostile")) {
        std::string bytes = read(entry.path());
        decode_image(bytes);
        draw_svg(bytes, 64, 64);
    }
}

TEST(Image, survives_png_unchanged) {
    Image image(3, 2);
    image.set(0, 0, "#01020304"_color);
    image.set(2, 1, "#ff8040ff"_color);
    image.set(7, 7, {});  // outside
    std::optional<Image> again = decode_image(encode_png(image));
    ASSERT_TRUE(again);
    EXPECT_EQ(again->width, 3);
    EXPECT_EQ(again->pixels, image.pixels);
}

TEST(Image, scales_without_the_colour_of_clear_pixels) {
    // A white dot on clear black.
    Image dot(4, 4);
    dot.set(1, 1, {1, 1, 1, 1});
    Image half = scaled(dot, 2, 2);
    EXPECT_EQ(half.at(0, 0)[0], 255);
    EXPECT_GT(half.at(0, 0)[3], 20);
    EXPECT_LT(half.at(0, 0)[3], 100);

    Image plain(5, 3);
    std::fill(plain.pixels.begin(), plain.pixels.end(), 200);
    for (auto [w, h] : {std::pair{2, 1}, {5, 3}, {17, 9}}) {
        Image other = scaled(plain, w, h);
        ASSERT_EQ(other.pixels.size(), size_t(w * h * 4));
        EXPECT_TRUE(std::ranges::all_of(other.pixels, [](int v) { return std::abs(v - 200) <= 1; }));
    }
}

std::string svg(const std::string& inside) {
    return R"(<svg xmlns="http://www.w3.org/2000/svg" width="48" height="48" viewBox="0 0 24 24">)" + inside + "</svg>";
}

TEST(Image, draws_svg_at_the_final_size) {
    std::string line =
        svg(R"(<path d="M4 12H20" stroke="#f0c850" stroke-width="4" stroke-linecap="round" fill="none"/>)");
    for (int size : {24, 48, 41}) {
        std::optional<Image> icon = draw_svg(line, size, size);
        ASSERT_TRUE(icon);
        EXPECT_EQ(icon->width, size);
        EXPECT_LE(difference(*icon, size / 2, size / 2, "#f0c850"_color), 2);
        // Round ends reach beyond the line.
        EXPECT_GT(icon->at(size * 3 / 24, size / 2)[3], 100);
        EXPECT_EQ(icon->at(size / 2, size / 5)[3], 0);
    }
    // Commas, blanks or nothing between the numbers: it is the same ring.
    const char* rings[] = {"<path d='M12 4a8 8 0 1 1 0 16a8 8 0 0 1 0-16z'/>",
                           "<path d='M12 4a8 8 0 110 16a8 8 0 010-16z'/>",
                           "<path d='M12,4A8,8,0,1112,20a8,8,0,010-16z'/>",
                           "<path transform='matrix(1,0,0,1,2,0)' d='M10 4a8 8 0 1 1 0 16a8 8 0 0 1 0-16z'/>"};
    std::optional<Image> first = draw_svg(svg(rings[0]), 24, 24);
    EXPECT_EQ(first->at(12, 12)[3], 255);
    for (const char* ring : rings) {
        EXPECT_EQ(draw_svg(svg(ring), 24, 24)->pixels, first->pixels) << ring;
    }
    EXPECT_FALSE(draw_svg("<svg", 10, 10));
    EXPECT_FALSE(draw_svg("", 10, 10));
    EXPECT_FALSE(draw_svg(line, 0, 10));
    EXPECT_FALSE(draw_svg(line, 1 << 20, 1 << 20));
}

TEST(Image, draws_gradients_whose_places_are_fractions) {
    std::string gradient =
        R"(" r="0.75"><stop offset="0" stop-color="#ffffff"/><stop offset="1" stop-color="#000000"/>)"
        R"x(</radialGradient></defs><circle cx="12" cy="12" r="11" fill="url(#g)"/>)x";
    for (const char* start :
         {R"(<defs><radialGradient id="g" cx="0.35" cy="0.3)", R"(<defs><radialGradient id="g" cx='35%' cy="30%)"}) {
        std::optional<Image> ball = draw_svg(svg(start + gradient), 64, 64);
        ASSERT_TRUE(ball);
        int bright = ball->at(23, 20)[0], middle = ball->at(40, 40)[0], dark = ball->at(50, 50)[0];
        EXPECT_GT(bright, 230);
        EXPECT_GT(bright, middle + 50);
        EXPECT_GT(middle, dark + 20);
    }
}

}  // namespace
}  // namespace engine
