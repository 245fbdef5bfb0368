#include "world/roofs.h"
#include "green.h"
#include "world/actors.h"
#include "world/targeting.h"

namespace velkor {
namespace {

class RoofsTest : public GreenTest {
protected:
    // A hall with a gable, its front at z = 0 and its back at -40; the camera looks from +z.
    void build(Vec3 at) {
        MeshArrays hall = box_shape({60, 30, 40});
        for (Vec3& corner : hall.positions) {
            corner += {0, 15, -20};
        }
        for (Vec3 corner : {Vec3{-30, 30, -20}, Vec3{30, 30, -20}, Vec3{0, 50, -20}}) {
            hall.indices.push_back(uint32_t(hall.positions.size()));
            hall.positions.push_back(corner);
            hall.normals.push_back({0, 1, 0});
            hall.uv.emplace_back();
        }
        auto& house = world.add<MeshNode>(make_mesh(hall));
        house.set_position(at);
        houses.emplace_back(&house);
        world.roofs.watch(houses);
    }
    // With its roof on, some time later.
    bool whole_for(Vec3 place) {
        player().set_position(place);
        pass(0.5);
        return world.roofs.left(0) == 1;
    }

    std::vector<Ref<MeshNode>> houses;
};

TEST_F(RoofsTest, AHouseGivesWayToWhoeverStandsBehindIt) {
    build({0, 0, 0});
    EXPECT_TRUE(whole_for({0, 0, 40})) << "before its door";
    EXPECT_FALSE(whole_for({0, 0, -50}));
    EXPECT_TRUE(whole_for({0, 0, -200})) << "one looks over it";
    EXPECT_FALSE(whole_for({45, 0, -50})) << "it hides the ground beside him";
    EXPECT_TRUE(whole_for({90, 0, -50}));

    hear({{"t", "crow"}, {"gid", 1}, {"cid", {0, 1}}, {"pos", {0, 0, 50}}});
    world.targeting.set_target(world.actors.crows.find(1));
    EXPECT_FALSE(whole_for({90, 0, -50})) << "there is somebody to fight";
}

}  // namespace
}  // namespace velkor
