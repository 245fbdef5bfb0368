/*
 * Builds a signpost: a wooden pole with one pointed board for each destination, and on each board
 * a small model of what is met there. Boards are stacked downwards in the order given, each turned
 * towards its own target. The whole is put together around the origin, then set on the land in one
 * go and its spot blocked in the map's footing.
 */
#include "assets/maps/guideposts.h"

#include "assets/kit/forms.h"
#include "assets/kit/solid.h"
#include "assets/maps/house_parts.h"
#include "assets/maps/plants.h"
#include "assets/maps/trees.h"

namespace maps {
namespace {

using namespace colors;

// Some 5 high, standing on the origin.
Thing emblem(Emblem what, Dice& dice) {
    switch (what) {
        case Emblem::PUFF: {
            Shape puff = toned(ball(2.5f, 3).scale({1.1f, 0.95f, 1}), {"#cfc4bd"_color, "#fffdf6"_color}, 0.1f, 1);
            return puff.add(cone(1, 1.8f, 5).move({0, 2.1f, 0}).paint("#84b356"_color)).move({0, 2.3f, 0});
        }
        case Emblem::MUSHROOM:
            return mushroom(dice, 5, 9, {"#b8402f"_color, "#f4805a"_color}, PAPER);
        case Emblem::HELMET: {
            Shape helmet = lathe({{3.2f, 0.1f}, {2.6f, 0.6f}, {2.5f, 1.9f}, {1.5f, 3}, {0, 3.4f}}, 10);
            return toned(helmet, {"#5a6172"_color, "#c3ccd3"_color}, 0.2f, 1);
        }
        case Emblem::FEATHER: {
            Thing feathers;
            const Paint colors[] = {{"#b8402f"_color, "#f4805a"_color}, {"#c08a2c"_color, "#ffdc7c"_color}, TEAL};
            for (int i = 0; i < 3; ++i) {
                Shape one = plate({{0, 0}, {1.1f, 2.4f}, {0.3f, 6}, {-0.9f, 3}}, 0.4f, 0.1f).paint(colors[i]);
                feathers.matte.add(one.turn({0, 0, 24 - 24 * float(i)}));
            }
            return feathers;
        }
        case Emblem::LOTUS: {
            Shape lotus =
                toned(lathe({{0, 0}, {3.4f, 0.3f}, {3.6f, 0.7f}, {0, 0.8f}}, 10), {"#4c7c4a"_color, "#a3c263"_color});
            for (int i = 0; i < 6; ++i) {
                float angle = 60 * float(i);
                Shape petal = plate({{0, 0}, {0.9f, 1.7f}, {0, 3.4f}, {-0.9f, 1.7f}}, 0.3f);
                // Each petal leans outwards about its own foot before it is spun to its place in
                // the ring. The other way round, all six would lean in the same direction.
                lotus.add(petal.turn({-28, 0, 0})
                              .turn({0, angle, 0})
                              .move({0, 0.7f, 0})
                              .paint({"#d9668a"_color, "#ffc4d2"_color}));
            }
            return lotus;
        }
        case Emblem::TAIL: {
            Shape tail =
                tube(curve({{-2, 0, 0}, {1, 1, 0}, {1.4f, 3.4f, 0}, {-0.4f, 5.6f, 0}}, 7), {0.7f, 1.7f, 1.5f, 0}, 8);
            tail.crease(180).paint({"#c8592c"_color, "#ffa45c"_color});
            return tail.paint(PAPER, Solid::behind({0, 4, 0}, {0, -1, 0}));
        }
        case Emblem::LANTERN:
            return Thing().add(lantern(1.9f), Placement::moved({0, 5, 0}));
        case Emblem::STUMP:
            return Thing().add(stump(dice), Placement::sized({0.75f, 0.75f, 0.75f}));
    }
    return {};
}

}  // namespace

void add_guidepost(Scenery& map, Vec2 at, const std::vector<Board>& boards) {
    constexpr float FIRST = 8, APART = 8.6f;
    Dice dice("guidepost");
    // The pole grows with the boards: two give 8 + 17.2 - 3 = 22.2, so they hang at 18.2 and 9.6.
    // The lowest one is at 9.6 whatever their number.
    float top = FIRST + APART * float(boards.size()) - 3;
    Thing post(toned(lathe({{0, -1}, {1.5f, -1}, {1.1f, 3}, {0.9f, top}, {0, top + 1}}, 7), WOOD, 0.1f, 0.8f));
    for (size_t i = 0; i < boards.size(); ++i) {
        // The angle counts from z towards x, so a target straight along x gives 90, and taking 90
        // off leaves the board unturned.
        Vec2 way = normalized(boards[i].to - at);
        // Its tip looks along x.
        Placement here = standing({0, top - 4 - APART * float(i), 0}, degrees(std::atan2(way.x, way.y)) - 90);
        Shape board = plate({{-3, -1.7f}, {10, -1.7f}, {13, 0}, {10, 1.7f}, {-3, 1.7f}}, 0.9f, 0.15f);
        post.matte.add(toned(board.move({0, 0, 1}), PAPER, 0.3f, 0.9f), here);
        // Placed in the board's own frame, the emblem turns with it. Its foot at 1.6 sinks just
        // below the upper edge at 1.7.
        post.add(emblem(boards[i].emblem, dice), here * Placement::moved({6, 1.6f, 1}));
    }
    map.build(post, standing(map.land.place(at)));
    map.footing.block(at, 3);
}

}  // namespace maps
