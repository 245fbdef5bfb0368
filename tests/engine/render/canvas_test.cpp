#include "screen.h"

namespace engine {
namespace {

class CanvasTest : public ScreenTest {};

// All drawing calls on one page. There is nothing to compare it with but a critical eye.
void draw_page(Canvas& c, const FontPtr& font) {
    constexpr Color GOLD = "#f0c850"_color, INK = "#e9e9e9"_color, DARK = "#0e0e0e"_color;
    FlatBox panel{.fill = "#1b2132f4"_color, .radius = 12, .shadow = "#00000090"_color, .shadow_size = 10,
                  .shadow_offset = {0, 4}};
    panel.set_border("#e9c46a6b"_color, 1);
    c.box(panel, {16, 12, 300, 200});

    const ColorStop header[] = {{0, "#262d42"_color}, {0.6f, "#171c2b"_color}, {1, "#121622"_color}};
    c.gradient({17, 13, 298, 30}, header, 11);
    c.text(*font, 15, "ร้านค้าของฉัน ★ Shop", {0, 33}, {.color = GOLD, .bold = true, .shadow = {0, 1}}, Align::CENTRE, 332);

    const ColorStop button[] = {{0, "#666666"_color}, {0.5f, "#4a4a4a"_color}, {0.52f, "#3a3a3a"_color}, {1, "#2d2d2d"_color}};
    for (int i = 0; i < 3; ++i) {
        Rect r{28.f + 96.f * float(i), 52, 88, 34};
        c.gradient(r, button, 6);
        FlatBox border{.radius = 6};
        border.set_border(DARK, 1);
        c.box(border, r);
        c.line({r.x + 6, r.y + 1.5f}, {r.right() - 6, r.y + 1.5f}, "#7c7c7c"_color);
        const char* words[] = {"ตกลง", "ยกเลิก", "ซื้อ 1,250"};
        c.text(*font, 13, words[i], {r.x, r.y + 22}, {.color = INK, .outline = 2, .outline_color = {0, 0, 0, 0.9f}},
               Align::CENTRE, r.w);
    }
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
    c.text(*font, 10, "1,234 / 2,000", {28, 196}, {.color = INK, .outline = 1}, Align::CENTRE, 276);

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
    c.sector({365, 95}, 22, -PI / 2, PI * 0.8f, {0, 0, 0, 0.62f});
    c.arc({430, 95}, 22, -PI * 1.25f, PI * 0.25f, "#333a55"_color, 6);
    c.arc({430, 95}, 22, -PI * 1.25f, -PI * 0.3f, "#7ef0a8"_color, 6);

    const Vec2 sword[] = {{8, 54}, {14, 56}, {34, 36}, {40, 42}, {44, 38}, {38, 32}, {52, 18},
                          {52, 8}, {42, 8}, {28, 22}, {22, 16}, {18, 20}, {24, 26}, {4, 46}};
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
    c.push(Placement2::moved({445, 182}) * Placement2::turned(0.4f));
    c.picture({ICON}, {-17, -17, 34, 34}, {1.3f, 1.3f, 1.3f, 1});
    c.text(*font, 12, "เอียง", {-12, 4}, {.color = {1, 1, 1, 1}, .outline = 2});
    c.pop();
    c.set_additive(true);
    c.disc({490, 182}, 16, "#803000"_color);
    c.disc({505, 182}, 16, "#005080"_color);
    c.set_additive(false);
    c.frame({530, 166, 30, 30}, GOLD);
    c.frame({566, 166, 30, 30}, GOLD, 3);
}

TEST_F(CanvasTest, draws_a_page_to_look_at) {
    for (float scale : {1.f, 1.7f, 2.5f}) {
        Image page = paint({std::round(620 * scale), std::round(228 * scale)}, scale,
                           [](Canvas& c) { draw_page(c, font()); }, "#39443c"_color);
        keep(page, "canvas_" + std::to_string(int(scale * 10)));
        EXPECT_NE(color_at(page, int(100 * scale), int(60 * scale)), "#39443c"_color);
    }
}

}  // namespace
}  // namespace engine
