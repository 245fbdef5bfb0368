/*
 * Shows a grid of small samples, each painted by its own function through the calls of a canvas.
 * build_drawing_page() pairs a title with a painter, add_sample() wraps both into a cell, and
 * Sample calls the painter whenever it is drawn. The painters keep no state between calls and use
 * fixed coordinates within AREA, so a change of its size means changing their numbers too.
 */
#include "showroom/drawing_page.h"

#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/text_style.h"

#include <array>
#include <cmath>
#include <functional>

namespace showroom {

using namespace engine;

namespace {

constexpr Color GOLD = "#f0c850"_color;
constexpr Color SEA = "#3f9fb8"_color;
constexpr Color ROSE = "#e0708a"_color;
constexpr Rect AREA{0, 0, 150, 78};

// One thing to see, with its name below.
class Sample : public Control {
public:
    using Paint = std::function<void(Canvas&)>;
    explicit Sample(Paint paint) : _paint(std::move(paint)) { set_least_size(AREA.size()); }

protected:
    // The backdrop comes first, as the painter draws over it.
    void draw(Canvas& canvas) override {
        canvas.box({.fill = Color{1, 1, 1, 0.05f}, .radius = 6}, AREA);
        _paint(canvas);
    }

private:
    Paint _paint;
};

// Goes round in ten steps of 36 degrees, beginning at the top because of the -PI / 2. Even points
// lie on the full radius and odd ones at 0.45 of it: for radius 28 that is 28 and 12.6.
std::array<Vec2, 10> star(Vec2 middle, float radius) {
    std::array<Vec2, 10> points;
    for (size_t i = 0; i < points.size(); ++i) {
        float angle = float(i) * TAU / 10 - PI / 2, r = i % 2 ? radius * 0.45f : radius;
        points[i] = middle + Vec2{std::cos(angle), std::sin(angle)} * r;
    }
    return points;
}

Picture checkered() {
    static const TexturePtr texture = [] {
        Image image(32, 32);
        for (int y = 0; y < 32; ++y) {
            for (int x = 0; x < 32; ++x) {
                // Squares of 8 points: (0, 0) has the sum 0 and is GOLD, (8, 0) has the sum 1 and
                // is SEA.
                image.set(x, y, (x / 8 + y / 8) % 2 ? SEA : GOLD);
            }
        }
        return make_texture(std::move(image));
    }();
    return {texture, {}};
}

void paint_boxes(Canvas& c) {
    FlatBox box{.fill = "#26324a"_color,
                .radius = 10,
                .shadow = Color{0, 0, 0, 0.6f},
                .shadow_size = 8,
                .shadow_offset = {0, 4}};
    box.set_border(GOLD, 1.5f);
    c.box(box, {12, 12, 58, 50});
    // A shadow in the box's own colour and without an offset looks like a glow. The radius of 25
    // is more than half of the 46, so no straight edge remains.
    FlatBox lamp{.fill = ROSE, .radius = 25, .shadow = ROSE.faded(0.8f), .shadow_size = 12};
    c.box(lamp, {88, 14, 46, 46});
}

void paint_lines(Canvas& c) {
    for (int i = 0; i < 4; ++i) {
        float width = std::array{1.f, 1.2f, 1.5f, 2.f}[size_t(i)];
        c.line({12, 14 + float(i) * 8}, {70, 22 + float(i) * 8}, SEA, width);
    }
    std::array zigzag{Vec2{84, 54}, Vec2{96, 18}, Vec2{108, 54}, Vec2{120, 18}, Vec2{136, 54}};
    c.path(zigzag, GOLD, 2, true);
    c.frame({12, 56, 58, 14}, ROSE);
}

void paint_rounds(Canvas& c) {
    c.disc({30, 39}, 20, SEA);
    c.ring({76, 39}, 18, GOLD, 3);
    c.arc({122, 39}, 18, -PI / 2, PI * 0.8f, ROSE, 6);
    c.sector({76, 39}, 12, -PI / 2, PI / 3, GOLD.faded(0.6f));
}

void paint_polygons(Canvas& c) {
    c.polygon(star({36, 40}, 28), GOLD);
    std::array corners{Vec2{80, 16}, Vec2{136, 10}, Vec2{142, 66}, Vec2{76, 60}};
    // Colours belong to the corners by index, so both arrays need the same length and order.
    std::array colors{SEA, ROSE, GOLD, SEA.darkened(0.6f)};
    c.polygon(corners, colors);
}

void paint_pictures(Canvas& c) {
    c.picture(checkered(), {10, 14, 48, 48});
    c.round_picture(checkered(), {66, 20, 36, 36});
    std::array corners{Vec2{112, 16}, Vec2{142, 24}, Vec2{136, 62}, Vec2{108, 54}};
    // Positions within the picture, from 0 to 1, in the order of the corners. The whole square is
    // thus pulled into the slanted shape.
    std::array places{Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}};
    c.polygon(corners, places, checkered(), Color{1.2f, 1, 1, 1});
}

void paint_text(Canvas& c) {
    // The x of 0 is the left end of the width in which the text is centred, here the whole area.
    c.text(*default_font(), 17, "ที่นี่ น้ำใจ", {0, 30}, {.color = GOLD, .outline = 3}, TextAlign::CENTRE, AREA.w);
    TextPaint soft{.color = Color{1, 1, 1, 0.95f}, .shadow = {0, 1}};
    // Thai letters with marks above and below them, and signs that a Thai font may lack.
    c.text(*default_font(), 12, "ปู่ กุ้ง ฏูฐู ญู่ ⚔ 🎁", {0, 58}, soft, TextAlign::CENTRE, AREA.w);
}

void paint_light(Canvas& c) {
    // The mode stays on until it is switched off, so without the last call later drawings would be
    // added too. Where the red and the green disc overlap, the sum is (0.9, 0.9, 0.2), a yellow.
    c.set_additive(true);
    c.disc({60, 32}, 20, Color{0.8f, 0.1f, 0.1f, 1});
    c.disc({88, 32}, 20, Color{0.1f, 0.8f, 0.1f, 1});
    c.disc({74, 52}, 20, Color{0.1f, 0.1f, 0.8f, 1});
    c.set_additive(false);
}

void paint_turned(Canvas& c) {
    for (int i = 0; i < 8; ++i) {
        // The turn acts on the points first and the move second, so the bars circle the point (75,
        // 39) in steps of 45 degrees, each beginning 12 away from it. Without the matching pop()
        // the placements would pile up.
        c.push(Placement2::moved({75, 39}) * Placement2::turned(float(i) * TAU / 8));
        c.gradient({12, -5, 24, 10}, SEA, SEA.with_alpha(0));
        c.pop();
    }
}

void add_sample(Control& grid, const char* title, Sample::Paint paint) {
    auto& cell = grid.add<Column>(4);
    cell.add<Sample>(std::move(paint));
    cell.add<Label>(title, 11.f).set_color("#b9c4d6"_color);
}

}  // namespace

void build_drawing_page(Control& into) {
    auto& middle = into.add<Centre>();
    middle.set_anchors(Anchors::fill());
    auto& grid = middle.add<Grid>(4, 14.f);
    add_sample(grid, "กล่อง ขอบมน เงา และแสงเรือง", paint_boxes);
    add_sample(grid, "เส้นและกรอบ", paint_lines);
    add_sample(grid, "วงกลม วงแหวน และส่วนโค้ง", paint_rounds);
    add_sample(grid, "รูปหลายเหลี่ยม", paint_polygons);
    add_sample(grid, "รูปภาพ", paint_pictures);
    add_sample(grid, "ตัวอักษร", paint_text);
    add_sample(grid, "สีที่บวกกัน", paint_light);
    add_sample(grid, "หมุนและไล่สี", paint_turned);
}

}  // namespace showroom
