/*
 * Paints onto a canvas, reads the image back and compares pixels with values worked out by hand.
 * Tests hand their drawing commands to paint with a size in pixels and a scale; coordinates inside
 * the commands are in units, so a pixel position is units times scale. Colours mix here in stored
 * numbers, not in linear light, which makes half white over black plain 0.5. One test paints a
 * full page at several scales, mainly for a person to look at. Transforms and additive mode stay
 * in force until they are undone, so those calls come in pairs.
 */
#include "screen.h"

namespace engine {
namespace {

class CanvasTest : public ScreenTest {};

// All drawing calls on one page. There is nothing to compare it with but a critical eye.
void draw_page(Canvas& c, const FontPtr& font) {
    constexpr Color GOLD = "#f0c850"_color, INK = "#e9e9e9"_color, DARK = "#0e0e0e"_color;
    FlatBox panel{.fill = "#1b2132f4"_color,
                  .radius = 12,
                  .shadow = "#00000090"_color,
                  .shadow_size = 10,
                  .shadow_offset = {0, 4}};
    panel.set_border("#e9c46a6b"_color, 1);
    c.box(panel, {16, 12, 300, 200});

    const ColorStop header[] = {{0, "#262d42"_color}, {0.6f, "#171c2b"_color}, {1, "#121622"_color}};
    // One unit in from the panel's left, top and right, with radius 11 instead of 12, so the
    // corners run parallel to the border.
    c.gradient({17, 13, 298, 30}, header, 11);
    c.text(*font, 15, "ร้านค้าของฉัน ★ Shop", {0, 33}, {.color = GOLD, .bold = true, .shadow = {0, 1}}, TextAlign::CENTRE,
           332);

    const ColorStop button[] = {
        {0, "#666666"_color}, {0.5f, "#4a4a4a"_color}, {0.52f, "#3a3a3a"_color}, {1, "#2d2d2d"_color}};
    for (int i = 0; i < 3; ++i) {
        Rect r{28.f + 96.f * float(i), 52, 88, 34};
        c.gradient(r, button, 6);
        FlatBox border{.radius = 6};
        border.set_border(DARK, 1);
        c.box(border, r);
        c.line({r.x + 6, r.y + 1.5f}, {r.right() - 6, r.y + 1.5f}, "#7c7c7c"_color);
        const char* words[] = {"ตกลง", "ยกเลิก", "ซื้อ 1,250"};
        c.text(*font, 13, words[i], {r.x, r.y + 22}, {.color = INK, .outline = 2, .outline_color = {0, 0, 0, 0.9f}},
               TextAlign::CENTRE, r.w);
    }
    // Thai puts no spaces between words and stacks marks above and below letters, so this shows
    // line breaks as well as mark placement.
    TextLayout words(font, "ที่นี่มีน้ำใจ กตัญญู ปู่ย่าตายาย ผู้ใหญ่บ้านซื้อข้าวให้เด็กๆ ไว้กินกับปลาทู 🎁 ฟรีวันนี้!",
                     {.size = 12, .width = 276, .wrap = true});
    c.text(words, {28, 94}, {.color = INK, .shadow = {0, 1}});
    c.text(*font, 9, "ตัวเล็กมาก 9 units: ป้าย น้ำ ก็ ญี่ปุ่น AVATAR 0123456789", {28, 150}, {.color = "#b3b3b3"_color});
    c.text(*font, 13.5f, "ขอบหนา 3 หน่วย", {28, 172}, {.color = "#7ef0a8"_color, .outline = 3});
    c.text(*font, 13.5f, "ตัวหนา", {150, 172}, {.color = INK, .bold = true});
    c.text(*font, 13.5f, "ธรรมดา", {210, 172}, {.color = INK});

    FlatBox bar{.fill = "#10131c"_color, .radius = 4};
    bar.set_border("#3a4258"_color, 1);
    c.box(bar, {28, 184, 276, 16});
    c.gradient({29, 185, 180, 14}, "#c0392b"_color, "#ff6b5a"_color);
    c.text(*font, 10, "1,234 / 2,000", {28, 196}, {.color = INK, .outline = 1}, TextAlign::CENTRE, 276);

    // ---- round things
    FlatBox glowing{.fill = "#b88a35"_color, .radius = 9, .shadow = "#e9c46a80"_color, .shadow_size = 10};
    c.box(glowing, {340, 24, 70, 30});
    FlatBox side{.fill = "#ffffff14"_color, .border = GOLD, .border_left = 3, .radius = 4};
    c.box(side, {430, 24, 70, 30});
    FlatBox pill{.fill = "#23497a"_color, .radius = 99};
    pill.set_border("#6fd3ff"_color, 2);
    c.box(pill, {520, 24, 70, 30});
    c.disc({365, 95}, 24, "#3a4260"_color);
    c.ring({365, 95}, 24, "#c9a45a"_color, 2);
    // Angles are in radians from the right and, as y points down, grow clockwise. This one starts
    // at the top and sweeps 1.3 * PI, 65 percent of the circle.
    c.sector({365, 95}, 22, -PI / 2, PI * 0.8f, {0, 0, 0, 0.62f});
    // A gauge open at the bottom: the track covers 270 degrees from lower left to lower right. The
    // second arc shares its start and fills 0.95 of the 1.5 PI, about 63 percent.
    c.arc({430, 95}, 22, -PI * 1.25f, PI * 0.25f, "#333a55"_color, 6);
    c.arc({430, 95}, 22, -PI * 1.25f, -PI * 0.3f, "#7ef0a8"_color, 6);

    const Vec2 sword[] = {{8, 54}, {14, 56}, {34, 36}, {40, 42}, {44, 38}, {38, 32}, {52, 18},
                          {52, 8}, {42, 8},  {28, 22}, {22, 16}, {18, 20}, {24, 26}, {4, 46}};
    c.push(Placement2::moved({470, 66}));
    c.polygon(sword, "#fff5dc"_color);
    c.path(sword, "#3b2a12"_color, 1.5f, true);
    c.pop();
    const Vec2 corners[] = {{540, 70}, {590, 80}, {580, 120}, {545, 115}};
    const Color colors[] = {"#ff5050"_color, "#50ff50"_color, "#5050ff"_color, "#ffffff"_color};
    c.polygon(corners, colors);
    const Vec2 zigzag[] = {{340, 150}, {360, 135}, {380, 150}, {400, 135}, {420, 150}, {424, 135}, {440, 150}};
    c.path(zigzag, GOLD, 2);
    c.line({460, 135}, {500, 150}, INK);
    c.line({510, 135}, {510, 150}, INK);
    c.line({520, 142}, {590, 142}, INK);

    // ---- pictures
    static const TexturePtr ICON = [] {
        Image image(34, 34);
        for (int y = 0; y < 34; ++y) {
            for (int x = 0; x < 34; ++x) {
                image.set(x, y, (x / 4 + y / 4) % 2 ? "#6fd3ff"_color : "#14406a"_color);
            }
        }
        return make_texture(std::move(image));
    }();
    c.picture({ICON}, {340, 165, 34, 34});
    c.round_picture({ICON}, {384, 165, 34, 34});
    // The turn applies first and the move after it. As the picture spans -17 to 17, it turns about
    // its own middle, which lands on (445, 182).
    c.push(Placement2::moved({445, 182}) * Placement2::turned(0.4f));
    c.picture({ICON}, {-17, -17, 34, 34}, {1.3f, 1.3f, 1.3f, 1});
    c.text(*font, 12, "เอียง", {-12, 4}, {.color = {1, 1, 1, 1}, .outline = 2});
    c.pop();
    // The middles are 15 apart with radii of 16, so the discs overlap and show the sum of both
    // colours. Left on, the mode would add the frames below too.
    c.set_additive(true);
    c.disc({490, 182}, 16, "#803000"_color);
    c.disc({505, 182}, 16, "#005080"_color);
    c.set_additive(false);
    c.frame({530, 166, 30, 30}, GOLD);
    c.frame({566, 166, 30, 30}, GOLD, 3);
}

TEST_F(CanvasTest, draws_a_page_to_look_at) {
    for (float scale : {1.f, 1.7f, 2.5f}) {
        Image page = paint(
            {std::round(620 * scale), std::round(228 * scale)}, scale, [](Canvas& c) { draw_page(c, font()); },
            "#39443c"_color);
        keep(page, "canvas_" + std::to_string(int(scale * 10)));
        EXPECT_NE(color_at(page, int(100 * scale), int(60 * scale)), "#39443c"_color);
    }
}

constexpr Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, WHITE{1, 1, 1}, BLACK{0, 0, 0}, GREY{0.5f, 0.5f, 0.5f};

// A texture of plain fields, one pixel each, enlarged.
TexturePtr checks(std::initializer_list<Color> colors, int across, int size, TextureOptions options = {}) {
    Image image(across * size, int(colors.size()) / across * size);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            image.set(x, y, colors.begin()[y / size * across + x / size]);
        }
    }
    return make_texture(std::move(image), options);
}

// Whether a pixel has a colour, as close as eight bits come.
testing::AssertionResult is(const Image& image, int x, int y, Color wanted, float within = 2.f / 255) {
    Color c = color_at(image, x, y);
    bool same =
        std::abs(c.r - wanted.r) <= within && std::abs(c.g - wanted.g) <= within && std::abs(c.b - wanted.b) <= within;
    return (same ? testing::AssertionSuccess() : testing::AssertionFailure())
           << "(" << x << ", " << y << ") is " << testing::PrintToString(c);
}

TEST_F(CanvasTest, edges_fall_on_whole_pixels_and_neighbours_touch) {
    // Rows that are 7.4 pixels high, half transparent: a gap or an overlap would show.
    Image rows = paint({40, 40}, 1, [](Canvas& c) {
        for (int i = 0; i < 4; ++i) {
            // Edges at 2.6, 10, 17.4, 24.8 and 32.2 round to 3, 10, 17, 25 and 32, so heights vary
            // but each row ends where the next starts. A gap would be black and an overlap 0.75.
            c.fill({3.3f, 2.6f + 7.4f * float(i), 20.3f, 7.4f}, WHITE.faded(0.5f));
        }
    });
    for (int y = 0; y < 40; ++y) {
        EXPECT_TRUE(is(rows, 10, y, y >= 3 && y < 32 ? GREY : BLACK));
    }
    EXPECT_TRUE(is(rows, 2, 10, BLACK));
    EXPECT_TRUE(is(rows, 3, 10, GREY));
    EXPECT_TRUE(is(rows, 23, 10, GREY));
    EXPECT_TRUE(is(rows, 24, 10, BLACK));
    // Thin lines keep their width wherever they stand.
    Image lines = paint({60, 20}, 1.7f, [](Canvas& c) {
        for (int i = 0; i < 5; ++i) {
            c.line({2 + 5.3f * float(i), 1}, {2 + 5.3f * float(i), 9}, WHITE);
        }
    });
    int white = 0;
    for (int x = 0; x < 60; ++x) {
        EXPECT_TRUE(is(lines, x, 8, WHITE) || is(lines, x, 8, BLACK));
        white += is(lines, x, 8, WHITE) ? 1 : 0;
    }
    // Ten columns for five lines make two each. A line smeared over its neighbours would already
    // have failed the check for pure white or black.
    EXPECT_EQ(white, 10);
}

TEST_F(CanvasTest, boxes_have_round_corners_borders_and_glow) {
    FlatBox look{.fill = RED, .radius = 10, .shadow = BLUE, .shadow_size = 8};
    look.set_border(GREEN, 2);
    Image box = paint({60, 60}, 1, [&](Canvas& c) { c.box(look, {10, 10, 40, 40}); });
    EXPECT_TRUE(is(box, 30, 30, RED));
    EXPECT_TRUE(is(box, 12, 30, RED));
    EXPECT_TRUE(is(box, 11, 30, GREEN));
    EXPECT_TRUE(is(box, 10, 30, GREEN));
    EXPECT_TRUE(is(box, 30, 49, GREEN));
    // The glow fades outwards and is not seen through the corner's edge.
    float near = color_at(box, 8, 30).b, far = color_at(box, 4, 30).b;
    EXPECT_GT(near, 0.7f);
    EXPECT_GT(near, far + 0.2f);
    EXPECT_GT(far, 0.02f);
    EXPECT_TRUE(is(box, 0, 30, BLACK));
    EXPECT_LT(color_at(box, 11, 11).g, 0.1f);
    // Somewhere on the way to the middle the border passes, whole.
    float greenest = 0;
    for (int i = 10; i < 20; ++i) {
        greenest = std::max(greenest, color_at(box, i, i).g);
    }
    EXPECT_GT(greenest, 0.8f);

    Image glass = paint({60, 60}, 1, [&](Canvas& c) {
        // Half red over a blue glow would show some blue, so the checks for (0.5, 0, 0) prove that
        // the glow is left out under the box. Only the left side has a border.
        c.box(
            {.fill = RED.faded(0.5f), .border = WHITE, .border_left = 3, .radius = 8, .shadow = BLUE, .shadow_size = 8},
            {10, 10, 40, 40});
    });
    EXPECT_TRUE(is(glass, 30, 30, {0.5f, 0, 0}));  // no glow under it
    EXPECT_TRUE(is(glass, 12, 30, WHITE));
    EXPECT_TRUE(is(glass, 49, 30, {0.5f, 0, 0}));
    EXPECT_LT(color_at(glass, 49, 49).r, 0.1f);
}

TEST_F(CanvasTest, colours_mix_add_and_brighten) {
    Image image = paint(
        {60, 20}, 1,
        [](Canvas& c) {
            c.fill({0, 0, 10, 10}, RED.faded(0.25f));
            // The tint lifts red from 0.5 to 1 before blending: 0.5 * 0.5 + 1 * 0.5 = 0.75.
            c.picture({checks({GREY.faded(0.5f)}, 1, 8)}, {10, 0, 10, 10}, {2, 1, 1, 1});
            c.set_additive(true);
            c.fill({20, 0, 10, 10}, RED.faded(0.5f));
            c.set_additive(false);
            c.gradient({30, 0, 20, 10}, BLACK, WHITE);
            const ColorStop stops[] = {{0, RED}, {0.5f, BLUE}, {0.5f, GREEN}, {1, GREEN}};
            c.gradient({50, 0, 10, 20}, stops);
        },
        GREY);
    EXPECT_TRUE(is(image, 5, 5, {0.625f, 0.375f, 0.375f}));
    EXPECT_TRUE(is(image, 15, 5, {0.75f, 0.5f, 0.5f}));
    EXPECT_TRUE(is(image, 25, 5, {1, 0.5f, 0.5f}));
    EXPECT_TRUE(is(image, 40, 5, {0.525f, 0.525f, 0.525f}));
    EXPECT_TRUE(is(image, 55, 4, {0.55f, 0, 0.45f}));
    EXPECT_TRUE(is(image, 55, 12, GREEN));
}

// As pictures of 3D worlds have it, around a lamp for example.
TEST_F(CanvasTest, light_that_covers_nothing_is_added) {
    Image light(4, 4);
    light.pixels.assign(4 * 4 * 4, 0);
    for (size_t i = 0; i < light.pixels.size(); i += 4) {
        // Only red is set and alpha stays 0. Such a pixel hides nothing and adds 64 / 255, so 0.5
        // becomes 0.75; scaling it by alpha on the way would lose the light.
        light.pixels[i] = 64;
    }
    TexturePtr lamp = make_texture(std::move(light), TextureOptions::values());
    Image image = paint({20, 20}, 1, [&](Canvas& c) { c.picture({lamp}, {0, 0, 20, 20}); }, GREY);
    EXPECT_TRUE(is(image, 10, 10, {0.75f, 0.5f, 0.5f}));
}

TEST_F(CanvasTest, fills_any_outline) {
    Image image = paint({70, 30}, 1, [](Canvas& c) {
        // Hollow on the right, in both directions of turning.
        const Vec2 hollow[] = {{2, 2}, {28, 2}, {10, 15}, {28, 28}, {2, 28}};
        c.polygon(hollow, RED);
        const Vec2 other[] = {{32, 28}, {58, 28}, {40, 15}, {58, 2}, {32, 2}};
        c.polygon(other, GREEN);
    });
    // The second shape is the first one moved by 30 and listed the other way round. The last check
    // falls into the notch, which has to stay empty.
    for (auto [x, color] : {std::pair{0, RED}, {30, GREEN}}) {
        EXPECT_TRUE(is(image, x + 5, 15, color));
        EXPECT_TRUE(is(image, x + 20, 4, color));
        EXPECT_TRUE(is(image, x + 20, 25, color));
        EXPECT_TRUE(is(image, x + 20, 15, BLACK));
    }
    // Three quarters of a clock, and a closed line of the same colour all around without darker joints.
    image = paint({70, 30}, 1, [](Canvas& c) {
        c.sector({15, 15}, 12, -PI / 2, PI, RED);
        const Vec2 square[] = {{36, 4.5f}, {60, 4.5f}, {60, 25}, {36, 25}};
        c.path(square, WHITE.faded(0.5f), 3, true);
    });
    EXPECT_TRUE(is(image, 20, 10, RED));
    EXPECT_TRUE(is(image, 10, 20, RED));
    EXPECT_TRUE(is(image, 10, 10, BLACK));
    EXPECT_TRUE(is(image, 48, 4, GREY));
    EXPECT_TRUE(is(image, 48, 15, BLACK));
    // A corner where two sides meet: painted by both, it would be 0.75 instead of 0.5.
    EXPECT_TRUE(is(image, 60, 4, GREY));
}

TEST_F(CanvasTest, pictures_fit_and_show_only_their_region) {
    TexturePtr texture = checks({RED, GREEN, BLUE, WHITE}, 2, 10);
    Image image = paint({120, 40}, 1, [&](Canvas& c) {
        Picture green{texture, {10, 0, 10, 10}};
        c.picture(green, {0, 0, 30, 30});
        // The square texture fits as 20 by 20 in columns 50 to 69 and leaves both sides free.
        c.picture({texture}, {40, 0, 40, 20}, {}, PictureFit::CONTAIN);
        // Filling 20 by 10 keeps the full width and cuts 5 rows off top and bottom, so red and
        // white both still show.
        c.picture({texture}, {80, 0, 20, 10}, {}, PictureFit::COVER);
        c.round_picture(green, {100, 0, 20, 20});
    });
    // Enlarged, without a trace of its neighbours.
    for (int i = 0; i < 30; i += 29) {
        EXPECT_TRUE(is(image, i, 0, GREEN));
        EXPECT_TRUE(is(image, i, 29, GREEN));
    }
    EXPECT_TRUE(is(image, 48, 5, BLACK));
    EXPECT_TRUE(is(image, 52, 5, RED));
    EXPECT_TRUE(is(image, 68, 15, WHITE));
    EXPECT_TRUE(is(image, 72, 5, BLACK));
    EXPECT_TRUE(is(image, 82, 1, RED));
    EXPECT_TRUE(is(image, 98, 8, WHITE));
    EXPECT_TRUE(is(image, 110, 10, GREEN));
    EXPECT_TRUE(is(image, 101, 1, BLACK));
}

TEST_F(CanvasTest, what_was_made_for_its_size_stays_sharp) {
    // A chess board of single pixels, on broken coordinates and in a size that is not quite its own.
    std::vector<Color> fields;
    Image board(17, 17);
    for (int i = 0; i < 17 * 17; ++i) {
        // The odd width makes colours alternate from row to row too; with an even one, counting
        // through would give stripes.
        board.set(i % 17, i / 17, i % 2 ? WHITE : BLACK);
    }
    TexturePtr texture = make_texture(board);
    // The corner at (5.27, 7.48) pixels rounds to (5, 7) and 10 units are 17 pixels, so each field
    // must get a pixel of its own.
    Image image = paint({40, 40}, 1.7f, [&](Canvas& c) { c.picture({texture}, {3.1f, 4.4f, 10, 10}); }, GREY);
    for (int i = 0; i < 17 * 17; ++i) {
        ASSERT_TRUE(is(image, 5 + i % 17, 7 + i / 17, i % 2 ? WHITE : BLACK));
    }
}

// The first and last rows of a picture in which something is brighter than this.
std::pair<int, int> rows_with(const Image& image, float brightness) {
    int first = -1, last = -1;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            if (color_at(image, x, y).g >= brightness) {
                first = first < 0 ? y : first;
                last = y;
            }
        }
    }
    return {first, last};
}

TEST_F(CanvasTest, text_stands_on_its_baseline_at_any_scale) {
    for (float scale : {1.f, 1.7f, 2.5f, 12.f}) {
        SCOPED_TRACE(scale);
        Vec2 size{std::round(60 * scale), std::round(40 * scale)};
        auto draw = [&](std::string_view text, const TextPaint& paint_with) {
            return paint(size, scale, [&](Canvas& c) { c.text(*font(), 24, text, {5, 30}, paint_with); });
        };
        // A capital letter is 0.714 of the font size high.
        auto [top, bottom] = rows_with(draw("HE", {.color = WHITE}), 0.5f);
        // The baseline is the lower edge of the last row: at scale 1, y = 30 makes row 29 the last
        // one lit.
        EXPECT_EQ(bottom, int(std::round(30 * scale)) - 1);
        EXPECT_NEAR(top, (30 - 24 * 0.714f) * scale, 1);
        // Marks stand above the letter, and higher ones above these.
        int plain = rows_with(draw("ก", {.color = WHITE}), 0.5f).first;
        int vowel = rows_with(draw("กี", {.color = WHITE}), 0.5f).first;
        int tone = rows_with(draw("กี่", {.color = WHITE}), 0.5f).first;
        EXPECT_LT(vowel, plain - 2 * scale);
        EXPECT_LT(tone, vowel - 2 * scale);
        // An outline reaches just as far as it was told to.
        auto [outer_top, outer_bottom] =
            rows_with(draw("HE", {.color = BLUE, .outline = 3, .outline_color = WHITE}), 0.5f);
        EXPECT_NEAR(outer_top, top - 3 * scale, 1);
        EXPECT_NEAR(outer_bottom, bottom + 3 * scale, 1);
    }
}

TEST_F(CanvasTest, aligns_text_and_keeps_the_colours_of_its_parts) {
    Image image = paint({200, 60}, 1, [&](Canvas& c) {
        c.text(*font(), 20, "H", {0, 20}, {.color = WHITE}, TextAlign::RIGHT, 100);
        RichText rich = parse_markup("[color=#ff0000]█[/color]█");
        // A layout is placed by its top edge, a plain string by its baseline. The paint's green
        // applies only where the markup sets no colour.
        c.text(TextLayout(font(), rich, {.size = 20}), {100, 0}, {.color = GREEN});
        c.text(*font(), 20, "█", {0, 50}, {.color = BLACK, .shadow = {3, 0}, .shadow_color = BLUE});
        c.text(*font(), 20, "😀", {150, 50}, {.color = BLUE});
    });
    float right = 0, left = 0;
    for (int x = 0; x < 100; ++x) {
        (x < 80 ? left : right) += color_at(image, x, 13).g;
    }
    EXPECT_EQ(left, 0);
    EXPECT_GT(right, 2);
    float width = measure(*font(), "█", 20).x;
    EXPECT_TRUE(is(image, 100 + int(width / 2), 15, RED));
    EXPECT_TRUE(is(image, 100 + int(width * 1.5f), 15, GREEN));
    // Just past the block's own right edge, where only the shadow, moved by 3, can be.
    EXPECT_TRUE(is(image, int(width) + 1, 45, BLUE));
    // Little pictures have colours of their own.
    EXPECT_GT(color_at(image, 160, 44).r, 0.6f);
}

}  // namespace
}  // namespace engine
