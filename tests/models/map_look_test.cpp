// What one sees of a map.
#include "../engine/render/world.h"
#include "models/map_tags.h"

namespace velkor {
namespace {

using namespace engine;

class MapLookTest : public WorldTest {};

TEST_F(MapLookTest, OneSeesOneselfBehindAHouse) {
    constexpr Color RED{1, 0, 0};
    MaterialPtr wall = plain({});
    wall->family = MAP_FAMILY;
    wall->parameters.set("tint", Vec4{0, 0, 1, 1});
    // Seen from z = 95, the wall is 65 away and the hero 95, so the wall hides him.
    MeshInstance hero = quad(plain(RED), 40), house = quad(wall, 60, {0, 0, 30});
    view.camera = {.placement = Placement::moved({0, 0, 95})};
    EXPECT_GT(middle().b, 0.3f) << "pictures of maps show it whole";

    // The subject's distance is what starts the opening: the wall is nearer than 95 and gives way
    // around the middle.
    view.camera.subject = 95;
    expect_color(middle(), RED);
    Color at_the_feet = color_at(draw(), 32, 32 + 9);
    EXPECT_GT(at_the_feet.b, 0.3f) << "what is low stays";
    EXPECT_GT(color_at(draw(), 4, 28).b, 0.3f) << "and so does what is beside";

    constexpr float HEIGHT = 15, WIDE = 2;
    // The third number is 0.35 * 15 = 5.25 here. With it, points that stayed blue above give way
    // as well.
    house.set_numbers({HEIGHT, 0, 0.35f * HEIGHT});
    EXPECT_LT(color_at(draw(), 4, 28).b, 0.3f) << "but of a tree the whole crown goes";
    EXPECT_LT(color_at(draw(), 32, 32 + 9).b, 0.3f) << "and its trunk with it";
    house.set_numbers({2 * HEIGHT, WIDE, 0});
    expect_color(middle(), RED);  // a post in front of him goes

    constexpr float IS_HOUSE = -2;
    house.set_numbers({IS_HOUSE, 0, 0});
    EXPECT_LT(color_at(draw(), 4, 28).b, 0.3f) << "a house that gives way does so as a whole";
    house.set_numbers({IS_HOUSE, 1, 0});
    EXPECT_GT(color_at(draw(), 4, 28).b, 0.3f);

    house.set_numbers({IS_HOUSE, 0, 0});
    // The house now gives way as a whole, so blue in the middle can come just from the post, whose
    // quad still covers it from x = 10.
    MeshInstance post = quad(wall, 60, {10, 0, 30});
    post.set_numbers({2 * HEIGHT, WIDE, 0});
    EXPECT_GT(middle().b, 0.3f) << "one beside him stays, all of it";
}

}  // namespace
}  // namespace velkor
