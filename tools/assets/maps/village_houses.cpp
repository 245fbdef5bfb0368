// The houses around the square, each with what its people work with.
#include "assets/kit/forms.h"
#include "assets/kit/solid.h"
#include "assets/maps/props.h"
#include "assets/maps/site.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

using namespace colors;

// A cottage whose front is at the origin.
void add_cottage(Site& site, const Cottage& form, Dice& dice) {
    // The cottage is centred on its own origin, so it goes back by half its depth: if it is 38
    // deep, its middle is at -19 and its front at 0.
    site.build(cottage(form, dice), Placement::moved({0, 0, -form.size.y / 2}));
    // This leaves 2.5 beyond the walls on each side.
    site.block({0, -form.size.y / 2}, form.size + Vec2{5, 5});
    site.lamp({form.door + 10.5f, 15, 5}, 26, 0.35f);
}

// A board that hangs from an arm, with a sign of the trade.
void add_sign(Site& site, Vec3 at, const Shape& emblem) {
    // The arm points out of the wall, with its first unit inside it. The board's faces look
    // sideways, so it is read by those who come along the front.
    Shape sign = beam({0, 0, -1}, {0, 0, 8}, 0.9f);
    Shape board = cylinder(3.4f, 0.8f, 12, 0.2f).turn({0, 0, 90}).move({0.4f, -4.5f, 4.5f}).paint(PAPER);
    sign.add(beam({0, -1.4f, 2.6f}, {0, 0, 2.6f}, 0.3f, INK)).add(beam({0, -1.4f, 6.4f}, {0, 0, 6.4f}, 0.3f, INK));
    sign.add(board.tone([](Vec3, Vec3) { return 0.6f; }));
    // Both faces get the emblem, 0.6 from the middle, which is outside the board's half thickness
    // of 0.4.
    for (float side : {-1.f, 1.f}) {
        sign.add(Shape(emblem).turn({0, side * 90, 0}).move({side * 0.6f, -4.5f, 4.5f}));
    }
    site.build(sign, Placement::moved(at));
}

Shape emblem(const std::vector<Vec2>& outline, Paint paint) {
    return plate(outline, 0.3f).paint(paint).tone([](Vec3, Vec3) { return 0.5f; });
}

// ---- the headman's hall

Shape pillar(float height) {
    // Pairs of radius and height. Foot and head have fixed heights, so a pillar must be taller
    // than 5.2 or its profile runs back on itself.
    Shape shape = lathe({{0, 0},
                         {2.6f, 0},
                         {2.6f, 1.6f},
                         {1.7f, 2.6f},
                         {1.5f, height - 2.6f},
                         {2.3f, height - 1},
                         {2.3f, height},
                         {0, height}},
                        8);
    return shape.paint(BRICK).tone([=](Vec3 at, Vec3) { return 0.2f + 0.7f * at.y / height; });
}

Shape flag() {
    Shape shape = beam({0, 0, 0}, {0, 46, 0}, 1);
    shape.add(ball(1.4f, 2).move({0, 46.6f, 0}).paint("#dfa63d"_color));
    Shape cloth;
    // A grid of 7 by 3 points. The cloth sinks by 0.12 of the way out, 2.4 at its end, and the
    // same sine that bends it also shades it, so folds and light agree.
    for (int x = 0; x <= 6; ++x) {
        for (int y = 0; y <= 2; ++y) {
            float out = float(x) * 3.4f;
            cloth.add_point({out, 44 - float(y) * 5.5f - 0.12f * out, 1.5f * std::sin(out * 0.35f)},
                            0.5f + 0.4f * std::sin(out * 0.35f));
        }
    }
    for (int x = 0; x < 6; ++x) {
        for (int y = 0; y < 2; ++y) {
            // Points are numbered column by column, three to each, so a + 3 is the neighbour in
            // the next column: x 2 and y 1 give 7, 8, 11 and 10.
            int a = x * 3 + y;
            cloth.add_face(a, a + 1, a + 4, a + 3).paint =
                y ? Paint("#b93f36"_color, "#ee7a52"_color) : Paint("#e0b050"_color, "#ffe0a0"_color);
        }
    }
    return shape.add(cloth.crease(180).thicken(0.15f));
}

void add_hall(Scenery& village, Dice& dice) {
    Site site(village, plan(0, 174), 0);
    Cottage ground{.size = {104, 58}, .wall = 32, .rise = 24, .overhang = 9, .front_windows = {-38, -22, 22, 38}};
    site.build(cottage(ground, dice), Placement::moved({0, 0, -29}));
    // The upper storey looks out of the lower roof.
    Cottage upper{.size = {60, 36}, .wall = 62, .rise = 25, .overhang = 9};
    Shape high = walls({60, 62, 36});
    // Made from the ground up and cut off below 34, a little above the lower walls of 32, where
    // the lower roof hides the edge.
    high.remove([](Vec3 middle, Vec3) { return middle.y < 34; });
    site.build(high.add(roof_on(upper, dice)), Placement::moved({0, 0, -29}));
    for (float x : {-20.f, -7.f, 7.f, 20.f}) {
        // The upper storey is 36 deep about -29, so -11 is its front wall.
        site.build(window(8, 8, TEAL), Placement::moved({x, 54, -11}));
    }
    // A porch on pillars, and wide stairs.
    Cottage porch{.size = {34, 18}, .wall = 28, .rise = 15, .overhang = 4, .gable_front = true};
    site.build(roof_on(porch, dice), Placement::moved({0, 0, 8}));
    for (float x : {-15.f, 15.f}) {
        site.build(pillar(28), Placement::moved({x, 0, 15}));
        site.build(lantern(3.4f), Placement::moved({x, 26, 19}));
        site.lamp({x, 16, 20}, 34, 0.45f);
    }
    // It is 3 thick about a middle of 1, so its top is at 2.5, the height given to the floor
    // below.
    site.build(box({38, 3, 19}, 0.5f).move({0, 1, 9}).paint(STONE).tone([](Vec3 at, Vec3 n) {
        return 0.4f + 0.3f * n.y + 0.1f * noise(at * 0.2f);
    }));
    site.build(stairs(30, 2), Placement::moved({0, -0.5f, 18}));
    site.put_solid(flag(), {-64, 6}, 2);
    for (float x : {-46.f, -30.f, 30.f, 46.f}) {
        site.put(flower_pot(dice), {x, 5}, dice.real(0, 360), 1.5f);
    }
    // The hall with 2.5 around it. The two narrow blocks after it hold the pillars and leave 26
    // free between them for the way to the door.
    site.block({0, -29}, {109, 63});
    for (float x : {-16.f, 16.f}) {
        site.block({x, 10}, {6, 20});
    }
    // Floors are set on the village and not on the site, so the place is worked out again and must
    // match the site's.
    village.floor(standing(village.land.place(plan(0, 174))), {0, 9}, {38, 19}, 2.5f);
    // The stairs are walked at one height, 1.2, about halfway to the porch.
    village.floor(standing(village.land.place(plan(0, 174))), {0, 21.5f}, {30, 6}, 1.2f);
}

// ---- trades

void add_smithy(Scenery& village, Dice& dice) {
    Site site(village, plan(140, 112), -90);
    Cottage form{.size = {40, 46},
                 .wall = 30,
                 .rise = 24,
                 .shutters = BRICK,
                 .gable_front = true,
                 .door = -4,
                 .front_windows = {}};
    // Done without add_cottage, which puts the house on the site's axis: here it stands 18 to the
    // left, so that the forge has room beside it.
    site.build(cottage(form, dice), Placement::moved({-18, 0, -23}));
    site.block({-18, -23}, {45, 51});
    // The open forge.
    Cottage shed{.size = {34, 36}, .wall = 23, .rise = 13, .overhang = 4, .finials = false};
    // Faces that look along x are the closed ends under the roof; without them the shed is open
    // there.
    site.build(roof_on(shed, dice).remove([](Vec3, Vec3 n) { return std::abs(n.x) > 0.98f; }),
               Placement::moved({20, 0, -18}));
    // The fourth corner, at the back beside the house, has no post.
    for (Vec2 post : {Vec2{35, -2}, {35, -34}, {5, -2}}) {
        site.build(beam({post.x, 0, post.y}, {post.x, 24, post.y}, 2.4f));
        site.block(post, {5, 5});
    }
    Shape hearth = box({16, 9, 11}, 0.8f).move({0, 4.5f, 0}).paint(STONE).tone([](Vec3 at, Vec3 n) {
        return 0.2f + 0.3f * n.y + 0.3f * noise(at * 0.3f);
    });
    Thing forge(hearth);
    // The embers are 1 thick about 9.2, so they rise 0.7 above the hearth's top at 9.
    forge.glow =
        box({10, 1, 6}, 0.3f).move({0, 9.2f, 0}).paint({"#e8502a"_color, "#ffc061"_color}).tone([](Vec3 at, Vec3) {
            return 0.5f + 0.5f * noise(at * 0.8f);
        });
    forge.add(chimney(42), Placement::moved({0, 6, -7}));
    site.build(forge, Placement::moved({22, 0, -27}));
    site.block({22, -28}, {20, 17});
    site.lamp({22, 13, -22}, 40, 0.8f);
    Shape anvil = box({3, 4, 3}, 0.4f).move({0, 2, 0}).paint(OLD_WOOD);
    anvil.add(plate({{-4.5f, 5.8f}, {-2, 4.4f}, {-1.6f, 4}, {2, 4}, {2.6f, 5}, {3.4f, 6.8f}, {-3, 6.8f}}, 2.6f, 0.3f)
                  .paint({"#4d4a58"_color, "#9c98a6"_color})
                  .tone([](Vec3 at, Vec3) { return at.y / 8; }));
    site.put_solid(anvil, {16, -9}, 4.5f, 20, 1.15f);
    site.put_solid(barrel(), {33, 4}, 4.5f);
    site.put_solid(log_pile(dice), {46, -16}, 8, 90);
    site.put(crate(6), {42, 2}, 20);
    add_sign(
        site, {-30, 27, 0},
        emblem(
            {{-0.5f, -2.4f}, {0.5f, -2.4f}, {0.5f, 0.4f}, {2, 0.4f}, {2, 2.2f}, {-2, 2.2f}, {-2, 0.4f}, {-0.5f, 0.4f}},
            INK));
}

void add_tailor(Scenery& village, Dice& dice) {
    Site site(village, plan(153, -40), -90);
    Cottage form{.size = {54, 42}, .shutters = {"#6d4468"_color, "#a9759a"_color}, .door = -10, .front_windows = {12}};
    add_cottage(site, form, dice);
    site.build(awning(26, 10, {"#b9657c"_color, "#e8a0a6"_color}, PAPER), Placement::moved({12, 26, 0}));
    Shape table = box({22, 1, 8}, 0.2f).move({0, 6, 0}).paint(WOOD);
    for (float x : {-9.f, 9.f}) {
        table.add(beam({x, 0, -3}, {x, 6, -3}, 1)).add(beam({x, 0, 3}, {x, 6, 3}, 1));
    }
    const Paint rolls[] = {{"#b9423a"_color, "#e87a5e"_color},
                           {"#d0952f"_color, "#ffd27c"_color},
                           {"#3f5182"_color, "#8299c8"_color},
                           {"#2f928b"_color, "#86cdbd"_color}};
    // Steps of 4.4 from -6.6 to 6.6 centre the rolls. At height 8 their radius of 1.5 brings them
    // down on the table's top at 6.5.
    for (int i = 0; i < 4; ++i) {
        table.add(cylinder(1.5f, 7, 8, 0.2f)
                      .turn({90, 0, 0})
                      .move({float(i) * 4.4f - 6.6f, 8, -3.5f})
                      .paint(rolls[i])
                      .tone([](Vec3 at, Vec3) { return at.y / 10; }));
    }
    site.put(table, {12, 7});
    // The table is long, so it gets a rectangle of its own, 1 wider than its top on each side.
    site.block({12, 7}, {24, 10});
    Shape line =
        washing_line(46, {"#bb4a3b"_color, "#dfa63d"_color, "#2f928b"_color, "#814c78"_color, "#fbf3e2"_color}, dice);
    site.put(line, {-4, -60}, 180);
    site.put(washing_line(40, {"#3f5182"_color, "#f07a4e"_color, "#fbf3e2"_color, "#93b65a"_color}, dice), {50, -20},
             90);
    add_sign(site, {-24, 25, 0},
             emblem({{-0.4f, -2.4f}, {0.4f, -2.4f}, {0.7f, 1.2f}, {1.6f, 2.3f}, {-1.6f, 2.3f}, {-0.7f, 1.2f}},
                    {"#814c78"_color}));
}

void add_herbalist(Scenery& village, Dice& dice) {
    Site site(village, plan(106, -161), 180);
    Cottage form{.size = {54, 40},
                 .rise = 27,
                 .tiles = TEAL_TILES,
                 .shutters = BRICK,
                 .gable_front = true,
                 .door = 4,
                 .front_windows = {-15}};
    add_cottage(site, form, dice);
    for (int i = 0; i < 5; ++i) {
        Shape herbs =
            cone(1.5f, 5, 6)
                .flip()
                .turn({180, 0, 0})
                .flip()
                .paint(dice.pick({Paint("#5b7d46"_color, "#a9bf6b"_color), Paint("#9a7bb0"_color, "#cdb3dc"_color)}));
        // The thread goes from 26 to 27.5 and so meets the pole at 27.4. Steps of 4.2 keep the
        // bundles between its ends.
        site.build(herbs.add(beam({0, 0, 0}, {0, 1.5f, 0}, 0.3f)), Placement::moved({-24 + float(i) * 4.2f, 26, 2.5f}));
    }
    site.build(beam({-26, 27.4f, 2.5f}, {-5, 27.4f, 2.5f}, 0.5f));
    for (int i = 0; i < 6; ++i) {
        // Two rows of three: the fifth jar, i 4, is in row 1 and column 1, at {23, 11}.
        int row = i / 3;
        Vec2 at{17 + float(i % 3) * 6, 5 + float(row) * 6};
        Paint clay = dice.pick({Paint("#9c5a3c"_color, "#d18a5c"_color), Paint("#557f7c"_color, "#93bdb0"_color),
                                Paint("#8b6b50"_color, "#c9a67c"_color)});
        site.put(jar(dice.real(5, 9), clay), at);
    }
    // One block for the six jars, whose middles lie within 17 to 29 and 5 to 11.
    site.block({23, 8}, {20, 14});
    for (int row = 0; row < 3; ++row) {
        Shape bed = box({16, 1.6f, 5}, 0.4f).move({0, 0.5f, 0}).paint({"#7c5940"_color, "#a57c55"_color});
        for (int i = 0; i < 5; ++i) {
            bed.add(ball(1.7f, 1)
                        .scale({1, 1.2f, 1})
                        .move({float(i) * 3 - 6, 2.2f, 0})
                        .paint({"#4c7c4a"_color, "#b2cf6c"_color})
                        .tone([](Vec3 at, Vec3) { return at.y / 4; }));
        }
        site.put(bed, {-42, -6 - float(row) * 9});
        // Beds are 9 apart and blocked 6 deep, which leaves 3 between two of them.
        site.block({-42, -6 - float(row) * 9}, {17, 6});
    }
    add_sign(
        site, {22, 25, 0},
        emblem({{0, -2.4f}, {1.5f, -0.8f}, {1.6f, 0.8f}, {0, 2.5f}, {-1.6f, 0.8f}, {-1.5f, -0.8f}}, {"#4c7c4a"_color}));
}

void add_kitchen(Scenery& village, Dice& dice) {
    Site site(village, plan(-62, -184), 180);
    Cottage form{.size = {62, 34}, .wall = 27, .rise = 20, .overhang = 7};
    // Open in front: only three walls.
    Shape house = walls({62, 27, 34}).remove([](Vec3 middle, Vec3 normal) {
        return normal.z > 0.9f && middle.z > 16.9f && middle.z < 17.1f && std::abs(middle.x) < 24;
    });
    house.add(roof_on(form, dice));
    house.add(box({66, 3, 38}, 0.6f).paint(STONE).tone([](Vec3, Vec3 n) { return 0.35f + 0.3f * n.y; }));
    // Flipped, so that its faces look inwards. The front then looks to -z and the ceiling down,
    // and those are the two that the next step takes away.
    Shape inside = box({58, 25, 30}).flip().move({0, 14.2f, 0}).paint({"#8a5a3c"_color, "#c99562"_color});
    inside.remove([](Vec3, Vec3 n) { return n.z < -0.9f || n.y < -0.9f; });
    // Comes before the tone, which is then worked out on the smaller faces.
    divide(inside, 8);
    Thing kitchen(house);
    kitchen.inside = inside.tone([](Vec3 at, Vec3) { return 0.3f + at.y / 50; });
    site.build(kitchen, Placement::moved({0, 0, -17}));
    // As wide as the opening behind it. The slab on top ends at 9.3, the height at which pot and
    // bowls are put.
    Shape counter =
        box({48, 8.5f, 5}, 0.5f).move({0, 4.2f, 0}).paint(WOOD).tone([](Vec3 at, Vec3) { return 0.2f + at.y / 14; });
    counter.add(box({51, 1, 7}, 0.3f).move({0, 8.8f, 0}).paint(BRICK).tone([](Vec3, Vec3) { return 0.7f; }));
    site.build(counter, Placement::moved({0, 0, -1}));
    Shape pot = lathe({{0, 0}, {3, 0}, {4.2f, 2}, {4.2f, 5.5f}, {4.6f, 6}, {3.8f, 6}, {3.6f, 5}, {0, 5}}, 12)
                    .paint({"#5b5560"_color, "#a9a3aa"_color});
    // The second paint covers only what lies in the drum, the flat surface at 5 inside the pot,
    // and has to follow the first.
    pot.tone([](Vec3 at, Vec3) { return at.y / 7; })
        .paint({"#d79a4f"_color, "#f0c27a"_color}, Solid::drum({0, 5, 0}, 3.7f, 0.4f));
    site.build(pot, Placement::moved({-13, 9.3f, -1}));
    for (int i = 0; i < 4; ++i) {
        site.build(lathe({{0, 0}, {0.8f, 0}, {1.7f, 1.5f}, {1.4f, 1.5f}, {0, 0.6f}}, 8)
                       .paint({"#5f9c98"_color, "#e6f0de"_color})
                       .tone([](Vec3 at, Vec3) { return at.y / 1.5f; }),
                   Placement::moved({float(i) * 6.5f - 3, 9.3f, 0.5f}));
        site.put(stool(), {float(i) * 11 - 16, 8});
    }
    site.build(awning(58, 15, BRICK, PAPER), Placement::moved({0, 25, 1}));
    // Posts at the awning's front edge, 15 out, where the lanterns hang too.
    for (float x : {-28.f, 28.f}) {
        site.build(beam({x, 0, 15}, {x, 18.2f, 15}, 1.2f));
    }
    for (int i = 0; i < 5; ++i) {
        site.build(lantern(2.1f, {"#d8412e"_color, "#ff9a62"_color}),
                   Placement::moved({float(i) * 12 - 24, 17.4f, 15}));
    }
    // One lamp lights the room behind the counter, the other the guests under the awning.
    site.lamp({0, 12, -4}, 46, 0.6f);
    site.lamp({0, 12, 12}, 40, 0.35f);
    // House and counter are one block up to z 4; the stools in front get their own.
    site.block({0, -16}, {67, 40});
    site.block({0, 7.5f}, {42, 7});
    site.put_solid(bench(18), {44, 12}, 6, 90);
    site.put_solid(barrel(), {-38, 2}, 4.5f);
    site.put(basket(dice, {"#c0632f"_color, "#f2a24e"_color}), {-39, 11});
    site.put(sack(), {38, -3});
}

void add_store(Scenery& village, Dice& dice) {
    Site site(village, plan(-171, 55), 90);
    Cottage form{
        .size = {60, 44}, .wall = 32, .rise = 22, .shutters = {"#4a3f48"_color, "#7c6e70"_color}, .front_windows = {}};
    add_cottage(site, form, dice);
    // Iron bands over the door.
    for (float y : {7.f, 17.f}) {
        // Set at x 0: if the door is moved in the form above, the bands must move too.
        site.build(box({13, 1.6f, 0.7f}, 0.15f).move({0, y, 1.4f}).paint({"#5b5560"_color, "#a39ca4"_color}));
    }
    const Vec2 barrels[] = {{-14, 6}, {-22, 5}, {-18, 12}, {16, 6}};
    for (Vec2 at : barrels) {
        site.put_solid(barrel(), at, 4.5f, dice.real(0, 360));
    }
    // Stands at 9 on top of the first two barrels, midway between -14 and -22. Those below already
    // block the way, so it is built without a block.
    site.build(barrel(), Placement::moved({-18, 9, 5.5f}));
    site.put_solid(crate(8), {25, 6}, 5.5f, 12);
    // Raised by 8, to stand on the crate before it.
    site.put(crate(6), {24.5f, 6}, 8, -14, 1);
    site.put_solid(cart(dice), {46, 16}, 11, 150);
    add_sign(site, {-28, 26, 0},
             emblem({{-0.5f, -2.5f},
                     {1.2f, -2.5f},
                     {1.2f, -1.7f},
                     {0.5f, -1.5f},
                     {0.5f, 0},
                     {1.5f, 0.6f},
                     {1.4f, 2},
                     {0, 2.6f},
                     {-1.4f, 2},
                     {-1.5f, 0.6f},
                     {-0.5f, 0}},
                    {"#dfa63d"_color}));
}

void add_post_office(Scenery& village, Dice& dice) {
    Site site(village, plan(-99, 174), 45);
    Cottage form{
        .size = {46, 36}, .wall = 30, .rise = 26, .shutters = BRICK, .gable_front = true, .front_windows = {-15, 15}};
    add_cottage(site, form, dice);
    // Where the kites that carry letters come home.
    Shape loft = box({11, 10, 11}, 0.5f).paint(PAPER).tone([](Vec3 at, Vec3) { return 0.6f + at.y / 20; });
    for (float turn : {0.f, 90.f, 180.f, 270.f}) {
        // The order counts: laid flat against the front first, then carried around the loft by the
        // last turn.
        loft.add(cylinder(2.2f, 0.5f, 10).turn({90, 0, 0}).move({0, 0, 5.2f}).paint(INK).turn({0, turn, 0}));
    }
    Roof cap{.length = 17, .span = 17, .rise = 8, .paint = TEAL_TILES, .tile = 4, .finials = false};
    // Raised by half the box's height, so the roof sits on its top; a span of 17 over 11 leaves 3
    // beyond each side.
    loft.add(cap.shape(dice).move({0, 5, 0}));
    site.build(loft, Placement::moved({0, 62, -18}));
    add_sign(site, {-21, 25, 0},
             emblem({{-2.5f, -1.6f}, {2.5f, -1.6f}, {2.5f, 1.6f}, {0, 0.1f}, {-2.5f, 1.6f}}, BRICK));
    site.put_solid(crate(6), {19, 6}, 4.5f, 10);
    site.put(sack(), {25, 4});
    site.put(sack(), {22, 11}, 50, 0.9f);
}

void add_homes(Scenery& village, Dice& dice) {
    Site west(village, plan(-161, -95), 90);
    add_cottage(west,
                {.size = {50, 38},
                 .rise = 26,
                 .shutters = {"#b07c2c"_color, "#eec169"_color},
                 .door = 8,
                 .front_windows = {-10}},
                dice);
    west.build(chimney(26), Placement::moved({-16, 34, -24}));
    west.put(washing_line(34, {"#fbf3e2"_color, "#bb4a3b"_color, "#3f5182"_color}, dice), {-44, -14}, 80);
    west.put(flower_pot(dice), {-20, 4}, 0, 1.4f);
    west.put(flower_pot(dice), {20, 4}, 0, 1.4f);
    Site south(village, plan(-20, -314), 180);
    add_cottage(south,
                {.size = {50, 38},
                 .rise = 26,
                 .tiles = THATCH,
                 .shutters = TEAL,
                 .door = -6,
                 .front_windows = {12},
                 .finials = false},
                dice);
    south.build(chimney(24), Placement::moved({15, 34, -14}));
    for (int i = 0; i < 9; ++i) {
        // Within 11 of {36, -14}, so no middle comes nearer than 25 to the axis, where the wall of
        // the house is.
        south.put(pumpkin(dice.real(1.8f, 3.4f)), Vec2{36, -14} + dice.in_circle(11), dice.real(0, 360));
    }
    south.put_solid(log_pile(dice), {-36, -12}, 8, 90);
}

}  // namespace

void add_houses(Scenery& village) {
    // The houses share one dice and draw from it in this order, so a draw added to one changes the
    // look of those after it.
    Dice dice("houses");
    add_hall(village, dice);
    add_smithy(village, dice);
    add_tailor(village, dice);
    add_herbalist(village, dice);
    add_kitchen(village, dice);
    add_store(village, dice);
    add_post_office(village, dice);
    add_homes(village, dice);
}

}  // namespace maps
