#include "engine/base/workers.h"
#include "screen.h"

namespace engine {
namespace {

constexpr Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, WHITE{1, 1, 1}, BLACK{0, 0, 0};

Image filled(int width, int height, Color color) {
    Image image(width, height);
    for (int i = 0; i < width * height; ++i) {
        image.set(i % width, i / width, color);
    }
    return image;
}

class SheetTest : public ScreenTest {
protected:
    static constexpr Vec2 SIZE{100, 60};

    static Drawing drawn(const std::function<void(Canvas&)>& draw) {
        Drawing drawing;
        Canvas canvas(drawing, 1);
        draw(canvas);
        return drawing;
    }
    Image show(Color background = BLACK) { return ScreenTest::show(sheet, SIZE, background); }
    // What the card shows of the sheet as it is.
    Color pixel(int x, int y) { return color_at(show(), x, y); }

    SheetTest() { sheet.begin(SIZE); }

    Sheet sheet;
};

TEST_F(SheetTest, cuts_everything_at_its_clip) {
    Drawing all = drawn([&](Canvas& c) {
        c.fill({0, 0, 100, 20}, RED);
        c.box({.fill = GREEN, .radius = 5}, {0, 20, 100, 20});
        const Vec2 slanted[] = {{0, 40}, {100, 42}, {90, 60}, {0, 60}};
        c.polygon(slanted, BLUE);
        c.text(*font(), 20, "████████████", {0, 56}, {.color = WHITE});
    });
    int outer = sheet.clip({10, 5, 50, 50}, Sheet::NO_CLIP);
    int inner = sheet.clip({30.4f, 0, 100, 100}, outer);
    sheet.add(all, {}, {}, inner);
    Image image = show();
    for (int y = 0; y < 60; ++y) {
        for (int x = 0; x < 100; ++x) {
            bool inside = x >= 30 && x < 60 && y >= 5 && y < 55;
            ASSERT_EQ(color_at(image, x, y) != BLACK, inside) << x << " " << y;
        }
    }
    EXPECT_EQ(color_at(image, 31, 10), RED);
    EXPECT_EQ(color_at(image, 31, 30), GREEN);
}

TEST_F(SheetTest, a_moved_drawing_looks_the_same) {
    Drawing words = drawn([&](Canvas& c) {
        c.box({.fill = BLUE, .radius = 4}, {0, 0, 50, 20});
        c.text(*font(), 13, "กี่ซื้อ", {4, 15}, {.color = WHITE, .outline = 1});
    });
    sheet.add(words, Placement2::moved({10, 10}), {}, Sheet::NO_CLIP);
    Image here = show();
    sheet.begin(SIZE);
    sheet.add(words, Placement2::moved({25.3f, 19.8f}), {}, Sheet::NO_CLIP);
    Image there = show();
    for (int y = 0; y < 30; ++y) {
        for (int x = 0; x < 60; ++x) {
            ASSERT_EQ(color_at(here, 5 + x, 5 + y), color_at(there, 20 + x, 15 + y)) << x << " " << y;
        }
    }
}

TEST_F(SheetTest, tints_scales_and_turns_drawings) {
    Drawing box = drawn([](Canvas& c) { c.fill({-10, -10, 20, 20}, WHITE); });
    sheet.add(box, Placement2::moved({20, 20}) * Placement2::sized({1.5f, 0.5f}), {1, 0.5f, 0}, Sheet::NO_CLIP);
    sheet.add(box, Placement2::moved({70, 30}) * Placement2::turned(PI / 4), {1, 1, 1, 0.5f}, Sheet::NO_CLIP);
    Image image = show();
    EXPECT_EQ(color_at(image, 7, 20).rgba8() >> 24, 255u);
    EXPECT_NEAR(color_at(image, 20, 20).g, 0.5f, 0.01f);
    EXPECT_EQ(color_at(image, 20, 27), BLACK);
    EXPECT_NEAR(color_at(image, 70, 18).r, 0.5f, 0.01f);
    EXPECT_EQ(color_at(image, 62, 21), BLACK);
}

TEST_F(SheetTest, pictures_appear_when_they_are_loaded_or_changed) {
    std::string png = encode_png(filled(300, 300, RED));
    TexturePtr later = load_texture("later.png", [png] { return std::optional(png); });
    TexturePtr missing = load_texture("missing.png", [] { return std::optional<std::string>(); });
    TexturePtr made = make_texture(filled(8, 8, GREEN));
    sheet.add(drawn([&](Canvas& c) {
                  c.fill({0, 0, 100, 60}, BLUE);
                  c.picture({later}, {0, 0, 20, 20});
                  c.picture({missing}, {20, 0, 20, 20});
                  c.picture({made}, {40, 0, 20, 20});
              }),
              {}, {}, Sheet::NO_CLIP);
    EXPECT_EQ(pixel(10, 10), BLUE);
    EXPECT_EQ(pixel(50, 10), GREEN);
    finish_background_work();
    made->update(filled(4, 4, WHITE));
    Image image = show();
    EXPECT_EQ(color_at(image, 10, 10), RED);
    EXPECT_EQ(color_at(image, 30, 10), BLUE);
    EXPECT_EQ(color_at(image, 50, 10), WHITE);
}

TEST_F(SheetTest, draws_in_few_calls_and_in_order) {
    // Small pictures share a texture, large ones are bound eight at a time.
    std::vector<TexturePtr> small, large;
    for (int i = 0; i < 30; ++i) {
        small.push_back(make_texture(filled(34, 34, i % 2 ? RED : GREEN)));
        large.push_back(make_texture(filled(200, 2, i % 2 ? RED : GREEN)));
    }
    Drawing icons = drawn([&](Canvas& c) {
        for (const TexturePtr& icon : small) {
            c.picture({icon}, {0, 0, 20, 20});
            c.text(*font(), 12, "ก", {0, 12}, {});
        }
    });
    Drawing pictures = drawn([&](Canvas& c) {
        for (size_t i = 0; i < 12; ++i) {
            c.picture({large[i]}, {20, 0, 20, 20});
        }
    });
    sheet.add(icons, {}, {}, Sheet::NO_CLIP);
    EXPECT_EQ(pixel(18, 2), RED);
    EXPECT_EQ(sheet.draw_calls(), 1);
    sheet.begin(SIZE);
    sheet.add(icons, {}, {}, Sheet::NO_CLIP);
    sheet.add(pictures, {}, {}, Sheet::NO_CLIP);
    bool called = false;
    sheet.add([&] { called = true; });
    sheet.add(drawn([](Canvas& c) { c.fill({30, 0, 20, 20}, BLUE); }), {}, {}, Sheet::NO_CLIP);
    Image image = show();
    EXPECT_TRUE(called);
    EXPECT_EQ(color_at(image, 25, 5), RED);
    EXPECT_EQ(color_at(image, 35, 5), BLUE);
    EXPECT_EQ(sheet.draw_calls(), 4);
}

TEST_F(SheetTest, text_stays_right_when_the_atlas_overflows) {
    Drawing words = drawn([&](Canvas& c) { c.text(*font(), 21, "กี่ซื้อ Ag", {2, 40}, {.color = WHITE, .outline = 2}); });
    sheet.add(words, {}, {}, Sheet::NO_CLIP);
    Image before = show();
    // Thousands of large letters, some hundred in a frame.
    for (int frame = 0; frame < 24; ++frame) {
        Sheet flood;
        flood.begin({4000, 4000});
        flood.add(drawn([&](Canvas& c) {
                      for (int i = 0; i < 8; ++i) {
                          c.text(*font(), 60 + float(frame) * 2 + float(i) / 4, "ABCDEFGHIJKLMNOPQRSTUVWXYZ",
                                 {0, 200 + 300 * float(i)}, {});
                      }
                  }),
                  {}, {}, Sheet::NO_CLIP);
        flood.draw();
    }
    // The sheet was not touched since.
    EXPECT_EQ(show().pixels, before.pixels);
    // More in one frame than there is room for: something is missing, nothing is wrong.
    Sheet too_much;
    too_much.begin({9000, 9000});
    too_much.add(drawn([&](Canvas& c) {
                     for (int i = 0; i < 60; ++i) {
                         c.text(*font(), 100 + float(i), "ABCDEFGHIJKLMNOPQRSTUVWXYZ", {0, 200 + 100 * float(i)}, {});
                     }
                 }),
                 {}, {}, Sheet::NO_CLIP);
    too_much.draw();
    EXPECT_EQ(show().pixels, before.pixels);
}

TEST_F(SheetTest, survives_a_lost_context) {
    TexturePtr large = make_texture(filled(200, 200, RED));
    sheet.add(drawn([&](Canvas& c) {
                  c.picture({large}, {0, 0, 30, 30});
                  c.text(*font(), 21, "กี่ซื้อ 🎁", {30, 40}, {.color = WHITE});
              }),
              {}, {}, Sheet::NO_CLIP);
    Image before = show();
    window->lose_context();
    start_graphics();
    EXPECT_EQ(show().pixels, before.pixels);
}

constexpr const char* HALF = R"(
uniform vec4 share;
vec4 paint(vec2 place) {
    vec4 blurred = picture(place, 10.0);
    vec4 sharp = picture(place, 0.0);
    return place.x < share.x ? blurred : vec4(sharp.rgb, 1.0) * step(0.0, time) * step(area_size.x, 41.0);
}
)";

TEST_F(SheetTest, shows_a_picture_through_an_effect) {
    static const PictureEffect EFFECT("half", HALF);
    Image halves = filled(64, 64, RED);
    for (int i = 0; i < 64 * 32; ++i) {
        halves.set(i % 64, i / 64, BLUE);
    }
    TexturePtr texture = make_texture(halves, {.filter = Filter::MIPMAPS});
    sheet.add(drawn([&](Canvas& c) {
                  c.fill({0, 0, 100, 60}, WHITE);
                  c.picture(EFFECT, {texture}, {10, 10, 40, 40}, {{"share", {0.5f, 0, 0, 0}}});
                  c.fill({45, 10, 10, 10}, GREEN);
              }),
              {}, {}, sheet.clip({0, 0, 100, 40}, Sheet::NO_CLIP));
    Image image = show();
    Color blurred = color_at(image, 15, 15);
    EXPECT_NEAR(blurred.r, 0.5f, 0.03f);
    EXPECT_NEAR(blurred.b, 0.5f, 0.03f);
    EXPECT_EQ(color_at(image, 35, 15), BLUE);
    EXPECT_EQ(color_at(image, 35, 35), RED);
    EXPECT_EQ(color_at(image, 35, 45), BLACK);
    EXPECT_EQ(color_at(image, 5, 15), WHITE);
    EXPECT_EQ(color_at(image, 47, 15), GREEN);
}

// Upper and lower half of the picture, each from the place where it is seen, in colours of its own.
constexpr const char* SOFT_PART = R"(
vec4 soften(vec2 place) { return vec4(picture(place, 0.0).rgb, place.y); }
vec4 paint(vec2 place) {
    vec4 soft = softened(place);
    return place.x < 0.5 ? vec4(soft.rgb, 1.0) : vec4(0.0, soft.a, 0.0, 1.0);
}
)";

TEST_F(SheetTest, what_an_effect_softens_lies_where_it_belongs) {
    static const PictureEffect EFFECT("soft part", SOFT_PART);
    Image halves = filled(64, 64, RED);
    for (int i = 0; i < 64 * 32; ++i) {
        halves.set(i % 64, i / 64, BLUE);
    }
    TexturePtr texture = make_texture(halves, {.filter = Filter::MIPMAPS});
    sheet.add(drawn([&](Canvas& c) { c.picture(EFFECT, {texture}, {10, 10, 40, 40}); }), {}, {}, Sheet::NO_CLIP);
    Image image = show();
    EXPECT_EQ(color_at(image, 15, 15), BLUE) << "above";
    EXPECT_EQ(color_at(image, 15, 45), RED);
    EXPECT_NEAR(color_at(image, 45, 20).g, 0.26f, 0.02f) << "an eighth of the size, and smooth";
    EXPECT_EQ(color_at(image, 5, 5), BLACK);
}

}  // namespace
}  // namespace engine
