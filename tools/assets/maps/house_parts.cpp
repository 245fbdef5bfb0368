/*
 * Makes the parts of houses and puts them together into a cottage. Each part is modelled, painted
 * and toned around its own origin, and placed by whoever uses it. A Thing keeps glowing surfaces,
 * such as panes and lantern bodies, apart from the matte ones, and the inside of a house apart
 * from both. Walls, roof and room of a cottage all follow from the same size, so they must be
 * changed together.
 */
#include "assets/maps/house_parts.h"

#include "assets/kit/forms.h"

namespace maps {

using namespace colors;

Shape toned(Shape shape, Paint paint, float low, float high) {
    Box box = shape.box();
    return shape.paint(paint).tone([=](Vec3 at, Vec3 normal) {
        // Runs from 0 at the foot of this shape to 1 at its top: the default tones give 0.55 at
        // half height, and 0.1 more where a face looks straight up. The lower bound of 0.1 keeps a
        // flat shape from dividing by zero.
        float share = (at.y - box.low.y) / std::max(0.1f, box.size().y);
        return mix(low, high, share) + 0.1f * normal.y + 0.08f * noise(at * 0.4f);
    });
}

Shape beam(Vec3 from, Vec3 to, float thick, Paint paint) {
    Vec3 way = to - from;
    Shape shape = box({thick, length(way), thick}, thick > 4.5f ? thick * 0.12f : 0);
    Placement turn = Placement::turned(Quat::between({0, 1, 0}, normalized(way)));
    // The box is made upright, turned from y to the beam's direction and set on the midpoint. The
    // tone comes after that, so the noise is read at the final place and beams differ from each
    // other.
    return shape.place(turn.at((from + to) / 2)).paint(paint).tone([](Vec3 p, Vec3) {
        return 0.4f + 0.2f * noise(p * 0.2f);
    });
}

Shape walls(Vec3 size, Paint paint) {
    Shape shape = box(size).move({0, size.y / 2, 0});
    shape.remove([&](Vec3 middle, Vec3 normal) { return std::abs(normal.y) > 0.9f && middle.y < 1; });
    // Tones belong to points, so the wall needs some in between; with corners alone the darkening
    // of the lowest 16 would stretch over its whole height.
    divide(shape, 11);
    shape.paint(paint).tone(
        [&](Vec3 at, Vec3) { return 0.25f + 0.75f * smooth_step(0, 16, at.y) + 0.12f * noise(at * 0.09f); });
    for (Vec2 corner : {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        Vec3 foot{corner.x * size.x / 2, 0, corner.y * size.z / 2};
        shape.add(beam(foot, foot + Vec3{0, size.y, 0}, 3));
    }
    for (float high : {1.2f, size.y - 1}) {
        // Each round lays one beam along x, on the front or back, and one along z, on a side:
        // eight in all.
        for (float side : {-1.f, 1.f}) {
            Vec3 x{size.x / 2, 0, 0}, z{0, 0, side * size.z / 2}, up{0, high, 0};
            shape.add(beam(z - x + up, z + x + up, 2.2f));
            Vec3 right{side * size.x / 2, 0, 0}, deep{0, 0, size.z / 2};
            shape.add(beam(right - deep + up, right + deep + up, 2.2f));
        }
    }
    return shape;
}

Thing window(float width, float height, Paint shutters, bool open) {
    Thing thing;
    float w = width / 2, h = height / 2;
    thing.glow = box({width, height, 0.3f}).move({0, 0, 0.2f}).paint({"#e88b3e"_color, "#ffe3a0"_color});
    // Brightest below: 1.05 at the lower edge, 0.55 in the middle, 0.05 at the upper edge.
    thing.glow.tone([&](Vec3 at, Vec3) { return 0.55f - at.y / height; });
    Shape& frame = thing.matte;
    for (float side : {-1.f, 1.f}) {
        frame.add(beam({side * w, -h - 0.6f, 0.3f}, {side * w, h + 0.6f, 0.3f}, 1.3f, WOOD));
        frame.add(beam({-w - 1, side * h, 0.4f}, {w + 1, side * h, 0.4f}, 1.3f, WOOD));
        Shape shutter = box({w, height, 0.6f}).paint(shutters).tone([](Vec3 p, Vec3) { return 0.45f + 0.03f * p.y; });
        for (int i = -2; i <= 2; ++i) {
            shutter.add(grid({w * 0.8f, 0.7f}, 1, 1)
                            .turn({90, 0, 0})
                            .move({0, float(i) * height / 6, 0.42f})
                            .paint(shutters)
                            .tone([](Vec3, Vec3) { return 0.85f; }));
        }
        // The inner edge is brought to the origin first, so that the turn swings the shutter about
        // its hinge. For a width of 9 each shutter is 4.5 wide and hinges at 5.1 from the middle.
        // Open, it stands 18 degrees off the wall; otherwise 160 degrees fold it back across the
        // pane.
        shutter.move({side * w / 2, 0, 0}).turn({0, open ? -side * 18.f : -side * 160.f, 0});
        frame.add(shutter.move({side * (w + 0.6f), 0, 0.9f}));
    }
    frame.add(beam({0, -h, 0.4f}, {0, h, 0.4f}, 0.7f, WOOD));
    frame.add(beam({-w, 0, 0.4f}, {w, 0, 0.4f}, 0.7f, WOOD));
    // A box of flowers below.
    Shape trough = box({width + 2, 2, 2.4f}).move({0, -h - 2, 1.6f}).paint(WOOD);
    return thing.add(trough);
}

Thing door(Paint paint) {
    constexpr float WIDE = 13, HIGH = 24;
    Thing thing;
    std::vector<Vec2> arch{{-WIDE / 2, 0},
                           {WIDE / 2, 0},
                           {WIDE / 2, HIGH * 0.75f},
                           {WIDE * 0.32f, HIGH * 0.92f},
                           {0, HIGH},
                           {-WIDE * 0.32f, HIGH * 0.92f},
                           {-WIDE / 2, HIGH * 0.75f}};
    Shape leaf = plate(arch, 1, 0.2f).paint(paint).tone([](Vec3 at, Vec3) { return 0.25f + at.y / 40; });
    for (float x : {-3.2f, 0.f, 3.2f}) {
        leaf.add(box({0.35f, HIGH * 0.8f, 0.3f}).move({x, HIGH * 0.42f, 0.55f}).paint(paint).tone([](Vec3, Vec3) {
            return 0.1f;
        }));
    }
    thing.matte = leaf.move({0, 0, 0.3f});
    // The frame is an open line, up one side, over the arch and down the other, beginning and
    // ending 0.5 below the foot of the leaf.
    std::vector<Vec3> line;
    for (Vec2 p : {Vec2{-WIDE / 2 - 0.7f, -0.5f},
                   {-WIDE / 2 - 0.7f, HIGH * 0.76f},
                   {-WIDE * 0.34f, HIGH * 0.95f},
                   {0, HIGH + 0.9f},
                   {WIDE * 0.34f, HIGH * 0.95f},
                   {WIDE / 2 + 0.7f, HIGH * 0.76f},
                   {WIDE / 2 + 0.7f, -0.5f}}) {
        line.push_back({p.x, p.y, 0.5f});
    }
    thing.matte.add(sweep({{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}, line, {0, 0, 1}).paint(OLD_WOOD).tone([](Vec3, Vec3) {
        return 0.7f;
    }));
    thing.matte.add(ball(0.7f, 1).move({WIDE * 0.32f, HIGH * 0.42f, 1.3f}).paint("#dfa63d"_color));
    return thing;
}

Shape stairs(float width, int steps) {
    Shape shape;
    for (int i = 0; i < steps; ++i) {
        // The first step is the highest and lies nearest the house: three steps have their tops at
        // 4.5, 3 and 1.5. Each box reaches down to y = -1, which hides gaps where the ground dips
        // a little.
        float high = 1.5f * float(steps - i), deep = 3.2f;
        shape.add(box({width + float(i) * 0.6f, high + 1, deep + 0.4f}, 0.3f)
                      .move({0, high / 2 - 0.5f, deep * (float(i) + 0.5f)}));
    }
    return shape.paint(STONE).tone(
        [](Vec3 at, Vec3 n) { return 0.35f + 0.45f * std::max(0.f, n.y) + 0.1f * noise(at * 0.3f); });
}

Shape chimney(float height) {
    Shape shape = box({7, height, 7}, 0.5f).move({0, height / 2, 0});
    shape.add(box({8.6f, 2.4f, 8.6f}, 0.5f).move({0, height, 0}));
    shape.add(box({5.5f, 2, 5.5f}, 0.3f).move({0, height + 1.6f, 0}).paint(INK));
    return shape.paint(STONE).tone([](Vec3 at, Vec3) { return 0.5f + 0.3f * noise(at * 0.25f); });
}

Thing lantern(float size, Paint paint) {
    Thing thing;
    std::vector<Vec2> outline{{0, -1.05f}, {0.6f, -0.92f}, {1, 0}, {0.6f, 0.92f}, {0, 1.05f}};
    for (Vec2& p : outline) {
        p = p * size;
    }
    thing.glow = lathe(outline, 8).move({0, -size * 1.5f, 0}).paint(paint);
    // The middle of the body hangs 1.5 sizes below the origin. The tone falls from 0.95 there to
    // 0.2 one size above or below it, as if lit from within.
    thing.glow.tone([&](Vec3 at, Vec3) { return 0.95f - 0.75f * std::abs(at.y + size * 1.5f) / size; });
    for (float end : {-0.5f, -2.5f}) {
        thing.matte.add(cylinder(size * 0.48f, size * 0.25f, 6).move({0, end * size - size * 0.12f, 0}).paint(BRICK));
    }
    thing.matte.add(box({0.25f, size * 0.6f, 0.25f}).move({0, -size * 0.2f, 0}).paint(INK));
    thing.matte.add(
        cone(size * 0.2f, size * 0.9f, 5).flip().turn({180, 0, 0}).flip().move({0, -size * 2.6f, 0}).paint(BRICK));
    return thing;
}

Thing hanging_lantern(float size, float rope) {
    Thing thing = lantern(size);
    thing.matte.add(tube({{0, 0, 0}, {0, rope, 0}}, {0.2f}, 3).paint("#3b2a30"_color));
    return thing;
}

Thing wall_lantern() {
    Thing thing(beam({0, 0, 0}, {0, 0.5f, 5}, 0.8f));
    return thing.add(beam({0, -3, 0.2f}, {0, 0, 3.5f}, 0.6f)).add(lantern(1.9f), Placement::moved({0, 0.2f, 4.6f}));
}

Shape awning(float width, float depth, Paint one, Paint other) {
    Shape shape;
    // Stripes are about 6 wide, but at least three: a width of 40 gives 6 of 6.67, and 15 gives 3
    // of 5.
    int stripes = std::max(3, int(width / 6));
    for (int i = 0; i < stripes; ++i) {
        float left = (float(i) / float(stripes) - 0.5f) * width, right = left + width / float(stripes),
              middle = (left + right) / 2;
        Shape stripe;
        // Adds left, middle and right in this order, the middle sagging by 0.25. The face indices
        // below count on exactly three points to a row.
        auto row = [&](float y, float z, float tone) {
            for (float x : {left, middle, right}) {
                stripe.add_point({x, y - (x == middle ? 0.25f : 0), z}, tone);
            }
        };
        row(0, 0, 0.5f);
        row(-depth * 0.28f, depth * 0.5f, 0.7f);
        row(-depth * 0.48f, depth, 0.9f);
        row(-depth * 0.48f - 2, depth + 0.2f, 0.4f);
        // Raising both outer points of the last row by 1 makes the hanging edge of each stripe
        // come to a point in its middle.
        stripe.points.back().at.y += 1;
        stripe.points[stripe.points.size() - 3].at.y += 1;
        for (int r = 0; r < 3; ++r) {
            for (int k = 0; k < 2; ++k) {
                int a = r * 3 + k;
                stripe.add_face(a, a + 3, a + 4, a + 1);
            }
        }
        shape.add(stripe.paint(i % 2 ? one : other));
    }
    return shape.thicken(0.3f);
}

// ---- whole houses

constexpr float FLOOR = 2.2f;

Shape bare_room(Vec2 size, Dice& dice, Paint floor) {
    constexpr float PLANK = 6.5f;
    // Flipped, the box shows its faces to the room. Being 1 smaller than the house, it stays half
    // a unit inside the outer walls. Lid and bottom go next, since the planks make the floor.
    Shape shape = box({size.x - 1, 9, size.y - 1}).flip().move({0, FLOOR + 4.5f, 0});
    shape.remove([](Vec3, Vec3 normal) { return std::abs(normal.y) > 0.9f; });
    shape.paint(PLASTER).tone([](Vec3 at, Vec3) { return 0.3f + 0.04f * at.y; });
    // Whole planks share the width evenly: 56 / 6.5 gives 8 planks, each 7 wide.
    int planks = int(size.x / PLANK);
    for (int i = 0; i < planks; ++i) {
        float wide = size.x / float(planks), tone = dice.real(0.35f, 0.75f);
        shape.add(grid({wide, size.y}, 1, 1)
                      .move({(float(i) + 0.5f) * wide - size.x / 2, FLOOR, 0})
                      .paint(floor)
                      .tone([=](Vec3, Vec3) { return tone; }));
    }
    return shape;
}

// The dice come by value, so what is thrown for the furniture does not change what the caller
// throws next.
Shape room(Vec2 size, Dice dice) {
    Shape shape = bare_room(size, dice, WOOD);
    auto flat = [&](Vec2 at, Vec2 wide, float above, Paint paint) {
        shape.add(
            grid(wide, 1, 1).move({at.x, FLOOR + above, at.y}).paint(paint).tone([](Vec3, Vec3) { return 0.6f; }));
    };
    const Paint red{"#a8443a"_color, "#d8715a"_color}, blue{"#3f5182"_color, "#8299c8"_color};
    // One throw decides both the side of the bed and which of rug and cloth is red. In a house of
    // 56 by 42 that is not turned, the table stands at x = -7.84 and the bed at 21.
    bool turned = dice.chance(0.5f);
    float side = turned ? -1 : 1;
    Paint rug = turned ? red : blue, cloth = turned ? blue : red;
    // A low table on a rug, with cushions around it.
    Vec2 middle{-side * size.x * 0.14f, size.y * 0.08f};
    // The border and the rug lie at different heights above the planks, because sheets in one
    // plane would flicker through each other.
    flat(middle, {size.x * 0.46f, size.y * 0.56f}, 0.1f, PAPER);
    flat(middle, {size.x * 0.42f, size.y * 0.48f}, 0.2f, rug);
    shape.add(toned(box({9, 1.6f, 6.5f}, 0.2f).move({middle.x, FLOOR + 1.2f, middle.y}), OLD_WOOD, 0.4f, 0.9f));
    for (float x : {-7.5f, 7.5f}) {
        shape.add(toned(cylinder(2.2f, 0.9f, 7).move({middle.x + x, FLOOR + 0.1f, middle.y}), cloth, 0.3f, 0.8f));
    }
    // A bed along the wall.
    Vec2 bed{side * (size.x / 2 - 7), -size.y * 0.1f};
    shape.add(toned(box({9, 1.4f, 18}, 0.3f).move({bed.x, FLOOR + 0.6f, bed.y}), PAPER, 0.4f, 0.8f));
    shape.add(toned(box({9.4f, 1.6f, 11}, 0.3f).move({bed.x, FLOOR + 0.7f, bed.y + 4}), cloth, 0.3f, 0.8f));
    return shape.add(toned(box({6, 1.2f, 3}, 0.4f).move({bed.x, FLOOR + 1.7f, bed.y - 6.5f}), PAPER, 0.6f, 1));
}

Shape roof_on(const Cottage& form, Dice& dice) {
    // The roof is built with its length along x. For a gable in front the two sides are swapped
    // here, and the finished roof is turned by 90 degrees at the end; one without the other would
    // not fit the walls.
    Vec2 size = form.gable_front ? Vec2{form.size.y, form.size.x} : form.size;
    Roof roof{.length = size.x + 2 * form.overhang,
              .span = size.y + 2 * form.overhang,
              .rise = form.rise,
              .paint = form.tiles,
              .finials = form.finials};
    // Asks how high the roof is above the line of the walls, at 42 / 58 = 0.72 for the default
    // form, and shifts it so that this height ends up 0.5 above their top.
    float low = form.wall - roof.at(0, size.y / roof.span, 1).y + 0.5f;
    Shape shape = roof.shape(dice);
    for (float end : {-1.f, 1.f}) {
        // A little behind the walls below, whose upper ends it covers.
        Shape wall = roof.gable(size.x - 0.5f, form.overhang);
        if (end > 0) {
            break;
        }
        // Only its ends are seen.
        wall.remove([&](Vec3, Vec3 normal) { return std::abs(normal.x) < 0.9f; });
        divide(wall, 16);
        wall.paint(PLASTER).tone([](Vec3, Vec3) { return 0.85f; });
        shape.add(wall);
    }
    shape.move({0, low, 0});
    return form.gable_front ? shape.turn({0, 90, 0}) : shape;
}

Thing cottage(const Cottage& form, Dice& dice) {
    Vec2 size = form.size;
    // The base reaches 2 beyond the walls, and its top is at y = 2, where the door stands. FLOOR
    // is 2.2, so the planks stay clear of that top.
    Thing house(box({size.x + 4, 5, size.y + 4}, 0.8f).move({0, -0.5f, 0}).paint(STONE).tone([](Vec3 at, Vec3 n) {
        return 0.35f + 0.3f * n.y + 0.2f * noise(at * 0.2f);
    }));
    house.matte.add(walls({size.x, form.wall, size.y}));
    house.matte.add(roof_on(form, dice));
    house.inside = room(size, dice);
    float front = size.y / 2;
    house.add(door(form.shutters), Placement::moved({form.door, 2, front}));
    house.add(stairs(15, 1), Placement::moved({form.door, 0, front + 2}));
    house.add(wall_lantern(), Placement::moved({form.door + 10.5f, 20, front}));
    for (float x : form.front_windows) {
        house.add(window(9, 10, form.shutters), Placement::moved({x, 16, front}));
    }
    for (float side : {-1.f, 1.f}) {
        // Windows look along +z and are turned here to face out of each side. Placement::turned is
        // given radians, while turn on a shape takes degrees.
        house.add(window(9, 10, form.shutters),
                  Placement::turned(Vec3{0, side * PI / 2, 0}).at({side * size.x / 2, 16, 0}));
    }
    house.add(window(9, 10, form.shutters), Placement::turned(Vec3{0, PI, 0}).at({0, 16, -front}));
    return house;
}

}  // namespace maps
