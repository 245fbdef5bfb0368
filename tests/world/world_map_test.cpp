#include "world/world_map.h"

#include "engine/tree/tree.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

class WorldMapTest : public testing::Test {
protected:
    WorldMapTest() { set_floors({0}); }
    ~WorldMapTest() override { Tree::main().clear(); }

    void set_floors(std::initializer_list<float> heights) {
        std::vector<Vec3> corners;
        for (float y : heights) {
            corners.insert(corners.end(), {{-500, y, -500}, {500, y, -500}, {0, y, 800}});
        }
        map.set_ground(std::make_shared<WalkMesh>(corners));
    }

    Record me;
    WorldBase& base = Tree::main().root().add<WorldBase>(me);
    WorldMap map{base};
};

TEST_F(WorldMapTest, PlacesOfTheServerAndOfTheScene) {
    map.yoff = 10;
    EXPECT_EQ(map.v2g({1.004f, 2, -3.006f}), (List{1.0, 12.0, 3.01}));
    EXPECT_EQ(map.scene_point(List{1, 12, 3}), (Vec3{1, 2, -3}));
    EXPECT_EQ(WorldMap::g2v("nowhere"), Vec3());
    EXPECT_EQ(WorldMap::g2v(List{1e300, nullptr}), (Vec3{1e6f, 0, 0}));
}

TEST_F(WorldMapTest, TheArrivalTellsHowFarTheGroundIsShifted) {
    struct {
        double height;
        float yoff;
    } const table[] = {{3.9, 0}, {4.5, 4.5f}, {79, 79}, {81, 0}, {-20, -20}};
    for (const auto& row : table) {
        map.yoff = 0;
        me["pos"] = List{5, row.height, 7};
        EXPECT_EQ(map.land(), (Vec3{5, 0, -7})) << row.height;
        EXPECT_NEAR(map.yoff, row.yoff, 1e-4) << row.height;
    }
    map.yoff = 0;
    set_floors({0, 30});
    me["pos"] = List{0, 1, 0};
    EXPECT_EQ(map.land().y, 30) << "the highest floor that can be meant";
    EXPECT_EQ(map.yoff, 0) << "but there is one where the server says";

    base.tables.move_ok = false;
    base.tables.map_info = {{"spawn", {9, 50, 0}}};
    EXPECT_EQ(map.land(), (Vec3{9, 30, 0}));
    EXPECT_EQ(map.yoff, 0);
    map.set_ground(nullptr);
    EXPECT_EQ(map.land(), (Vec3{9, 50, 0}));
}

TEST_F(WorldMapTest, NobodyIsPutWhereHeCouldNeverWalkBack) {
    EXPECT_EQ(map.standing_at(List{5, 3, -7}), (Vec3{5, 3, 7}));
    for (const Value& nowhere : {Value({1e300, -1e300, -700}), Value({-499, 5000, 499})}) {
        me["pos"] = nowhere;
        for (Vec3 place : {map.standing_at(nowhere), map.land()}) {
            EXPECT_TRUE(map.floor_near(place.x, place.z, place.y)) << place.x << " " << place.y << " " << place.z;
        }
    }
}

}  // namespace
}  // namespace velkor
