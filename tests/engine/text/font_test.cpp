/*
 * Checks that fonts load, that listed signs have pictures, and that glyphs are drawn and placed as
 * expected. Text goes through font()->shape() to glyphs, and each glyph's face and number go to
 * rasterize(), which fills a GlyphBitmap or returns false. The sizes and outlines given to
 * rasterize() are in quarter pixels, so 160 draws at 40 pixels. The shared font() serves nearly
 * everywhere; the test of broken files loads its own.
 */
#include "engine/base/text.h"
#include "engine/text/rasterizer.h"
#include "engine/text/shaped_text.h"
#include "text_fixture.h"

#include <gmock/gmock.h>

#include <cstdlib>

using namespace engine;

namespace {

// All signs that the program's texts use.
constexpr std::string_view ONE_COLORED =
    "·×–—•…‹›−≈⋯「」＋［→↗↩↶↺⇄⇅⏱■▶▸◀◆◇○●★☆☐☑☰♪⚑⚔⚙⚠✂✉✍✎✏✓✔✕✖✗✥✦➜➤⟳⬆⬇🎖🏍🏳🏷👁🕊🖥🗄🗑🗝🗨🛠🛡";
constexpr std::string_view COLORED =
    "ℹ⏳⚡⛔✨❓❔➕⭐🌙🍖🎀🎁🎆🎉🎨🎯🎱🎲🎽🏅🏆🏦🏫🏯🏰🐾👑👕👗👥👾💀💎💧💬💰💿📅📍📖📘📜📢📦📬📱🔊🔋🔍🔎🔒🔓🔔🔗🔧🔨"
    "🕘🚀🚌🚏🚕🚩🚪🛒🤝🥫🧪"
    "🧭🧲🧴🧼🧽🪣";

// How many pixels of a sign can be seen.
int visible(const ShapedGlyph& g) {
    GlyphBitmap picture;
    // 80 is a size of 20 pixels. A glyph that can't be drawn counts as invisible, so the caller
    // needs no case of its own.
    if (!rasterize(*font(), g.face, g.glyph, 80, 0, picture)) {
        return 0;
    }
    int count = 0;
    // A coloured picture has four bytes per pixel with the opacity last, so counting starts at
    // byte 3 and goes on by 4. A plain one has a single byte of coverage per pixel.
    for (size_t i = picture.colored ? 3 : 0; i < picture.pixels.size(); i += picture.colored ? 4 : 1) {
        // Faint edges, up to 100 of 255, don't count.
        count += picture.pixels[i] > 100;
    }
    return count;
}

}  // namespace

TEST(Font, has_a_picture_for_every_listed_sign) {
    for (bool colored : {false, true}) {
        for (char32_t c : code_points(colored ? COLORED : ONE_COLORED)) {
            std::string sign = from_code_points({&c, 1});
            EXPECT_TRUE(font()->covers(sign)) << sign;
            std::shared_ptr<const ShapedText> text = font()->shape(sign);
            // This one must stop the test, because glyphs[0] is read right after it.
            ASSERT_EQ(text->glyphs.size(), 1u) << sign;
            // Glyph 0 is what a font shows for signs it lacks.
            EXPECT_NE(text->glyphs[0].glyph, 0) << sign;
            EXPECT_EQ(text->glyphs[0].colored, colored) << sign;
            EXPECT_GT(visible(text->glyphs[0]), 3) << sign;
            EXPECT_GT(text->width(), 0.1f) << sign;
        }
    }
    // One sign without a picture is enough for a no, even next to a Thai letter that has one.
    EXPECT_FALSE(font()->covers("ก漢"));
}

TEST(Font, leaves_out_broken_files) {
    std::string latin = font_file("latin.woff2");
    EXPECT_EQ(Font::load({}), nullptr);
    // When none of the files can be read, whether empty, nonsense or cut short, there is no font
    // at all. A single good one among them is enough, as the next load shows.
    EXPECT_EQ(Font::load({"", "not a font", std::string_view(latin).substr(0, 3000)}), nullptr);
    FontPtr rest = Font::load({"not a font", latin});
    ASSERT_TRUE(rest);
    EXPECT_TRUE(rest->covers("abc"));
    EXPECT_FALSE(rest->covers("ก"));
    EXPECT_NE(rest->id(), font()->id());

    // Damaged in the middle: whatever loads must still be usable.
    for (std::string name : {"latin.woff2", "thai.woff2", "emoji.ttf"}) {
        std::string bytes = font_file(name);
        for (uint32_t seed = 1; seed <= 20; ++seed) {
            std::string damaged = bytes;
            // A fixed seed for each round makes the same damage in every run, so a failure can be
            // repeated.
            uint32_t random = seed;
            for (int i = 0; i < 20; ++i) {
                random = random * 1664525 + 1013904223;
                // The seed also sets how far the damage reaches: seed 12 stays in the first 256
                // bytes, seed 11 goes up to 524288 or the end of the file. So some rounds hit
                // mostly the headers and others the data. The low bits of such a generator repeat
                // soon, hence the shifts.
                damaged[(random >> 8) % std::min<size_t>(damaged.size(), 1 << (8 + seed % 12))] = char(random >> 3);
            }
            // Being refused is as good as being loaded. Nothing is compared below; the calls only
            // have to come back.
            if (FontPtr odd = Font::load({damaged})) {
                GlyphBitmap picture;
                TextLayout text(odd, "aก่😀", {.size = 20});
                for (const PlacedGlyph& g : text.glyphs()) {
                    rasterize(*odd, g.face, g.glyph, 80, 4, picture);
                }
            }
        }
    }
}

TEST(Rasterizer, draws_letters_outlines_and_emoji) {
    // Returns a copy, so the glyph outlives the shaped text it comes from.
    auto glyph = [](std::string_view s) { return font()->shape(s)->glyphs.at(0); };
    GlyphBitmap plain, moved, wide, picture;
    ShapedGlyph o = glyph("o");
    ASSERT_TRUE(rasterize(*font(), o.face, o.glyph, 160, 0, plain));
    EXPECT_EQ(plain.pixels.size(), size_t(plain.width * plain.height));
    EXPECT_NEAR(plain.height, 23, 2);
    // y counts downwards from the baseline, so y + height is the lower edge. A round letter may
    // dip a little below the line.
    EXPECT_NEAR(plain.y + plain.height, 1, 1) << "stands on the baseline";
    // Takes places relative to the glyph's origin, so one place can be looked up in pictures of
    // different extent. It is for plain pictures, and the place must lie inside.
    auto at = [](const GlyphBitmap& b, int x, int y) { return b.pixels[size_t((y - b.y) * b.width + x - b.x)]; };
    int middle_x = plain.x + plain.width / 2;
    int middle_y = plain.y + plain.height / 2;
    EXPECT_EQ(at(plain, middle_x, middle_y), 0);

    // A thin outline leaves the hole open, a thick one fills it, without gaps anywhere.
    ASSERT_TRUE(rasterize(*font(), o.face, o.glyph, 160, 8, wide));
    // The outline of 8 is 2 pixels wide and counts on both sides, which makes 4.
    EXPECT_NEAR(wide.width, plain.width + 4, 1);
    EXPECT_EQ(at(wide, middle_x, middle_y), 0);
    ASSERT_TRUE(rasterize(*font(), o.face, o.glyph, 160, 80, wide));
    for (int y = plain.y; y < plain.y + plain.height; ++y) {
        for (int x = plain.x; x < plain.x + plain.width; ++x) {
            EXPECT_EQ(at(wide, x, y), 255) << x << " " << y;
        }
    }

    // The shift moves the weight to the right.
    auto centre = [](const GlyphBitmap& b) {
        double sum = 0, weight = 0;
        for (size_t i = 0; i < b.pixels.size(); ++i) {
            // The mean column, weighted by coverage. A picture without any ink would divide by
            // zero.
            sum += b.pixels[i] * double(b.x + int(i) % b.width);
            weight += b.pixels[i];
        }
        return sum / weight;
    };
    // The last argument is in quarter pixels too: 2 moves the letter by 0.5.
    ASSERT_TRUE(rasterize(*font(), o.face, o.glyph, 160, 0, moved, 2));
    EXPECT_NEAR(centre(moved), centre(plain) + 0.5, 0.05);

    ShapedGlyph gem = glyph("💎");
    ASSERT_TRUE(rasterize(*font(), gem.face, gem.glyph, 160, 0, picture));
    EXPECT_TRUE(picture.colored);
    EXPECT_NEAR(picture.width, 50, 2);
    const uint8_t* inside = &picture.pixels[size_t(picture.height / 2 * picture.width + picture.width / 2) * 4];
    EXPECT_EQ(inside[3], 255);
    EXPECT_GT(inside[2], inside[0]) << "it is blue";
    // Coloured pictures have no outline; asking for one is refused.
    EXPECT_FALSE(rasterize(*font(), gem.face, gem.glyph, 160, 8, picture));

    // Glyph 3 may be drawn or refused, but success must come with pixels.
    EXPECT_FALSE(rasterize(*font(), o.face, 3, 160, 0, picture) && picture.pixels.empty());
    // A face or glyph that doesn't exist, a size beyond reason and a size of zero are all answered
    // with false.
    EXPECT_FALSE(rasterize(*font(), 9, o.glyph, 160, 0, picture));
    EXPECT_FALSE(rasterize(*font(), o.face, 60000, 160, 0, picture));
    EXPECT_FALSE(rasterize(*font(), o.face, o.glyph, 1 << 20, 0, picture));
    EXPECT_FALSE(rasterize(*font(), o.face, o.glyph, 0, 0, picture));
}

TEST(Rasterizer, keeps_baselines_and_marks_on_whole_pixels) {
    PlacedGlyph letter{.x = 10.3f, .y = 12.6f};
    PlacedGlyph mark{.x = 10.3f, .y = 12.6f, .raised = 3.2f};
    PixelPlace a = pixel_place(letter, 10, {0.2f, 0.1f}, 2);
    // Across, 10.3 * 2 + 0.2 = 20.8 pixels or 83.2 quarters, which gives 83: pixel 20 and a shift
    // of 3.
    EXPECT_EQ(a.x * 4 + a.shift, 83);
    EXPECT_EQ(a.y, 25);
    // The baseline of 25.3 goes to 25. The mark is 3.2 * 2 = 6.4 pixels higher, at 18.9, and goes
    // to 19.
    EXPECT_EQ(pixel_place(mark, 10, {0.2f, 0.1f}, 2).y, 19);
    PixelPlace large = pixel_place(letter, 30, {0.2f, 0.1f}, 2);
    // Large letters get no shift, so 20.8 is rounded to the whole pixel 21.
    EXPECT_EQ(large.x, 21);
    EXPECT_EQ(large.shift, 0);
    // Left of zero the pixel is rounded down; cutting off the fraction of -0.3 would give 0.
    EXPECT_EQ(pixel_place({.x = -0.3f}, 10, {}, 1).x, -1);
}
