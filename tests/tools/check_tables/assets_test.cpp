#include "check_tables/assets.h"

#include "engine/files/resources.h"
#include "engine/files/tables.h"
#include "engine/render/image.h"
#include "engine/scene/glb_writer.h"
#include "items/item_db.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tables_check {
namespace {

using namespace engine;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// A square of ground around a place of the scene.
ModelNode ground(ModelParts& parts, Vec3 middle, float size) {
    int mesh = parts.add(ModelMesh{make_mesh(plane_shape({size, size})), {-1}});
    return {.parent = 0, .placement = Placement::moved(middle), .mesh = mesh};
}

// The village without its pier, and with the guard on an island.
std::string walk_mesh() {
    ModelParts parts;
    parts.add(ModelNode{.name = "nav"});
    parts.add(ground(parts, {0, 0, 0}, 640));
    parts.add(ground(parts, {382, 0, -28}, 40));
    return write_glb(parts);
}

std::string monster_that_stands() {
    ModelParts parts;
    parts.add(ModelNode{.name = "puff"});
    auto clips = std::make_shared<ClipLibrary>();
    clips->add("stay", std::make_shared<Clip>(Clip{.name = "stay", .length = 1}));
    parts.add(ModelNode{.name = "AnimationPlayer", .parent = 0, .clips = clips});
    return write_glb(parts);
}

// Full but for the first cell.
std::string icons() {
    Image sheet(512, 140);
    std::ranges::fill(sheet.pixels, 255);
    for (int y = 0; y < 35; ++y) {
        std::fill_n(sheet.at(0, y), 35 * 4, uint8_t(0));
    }
    return encode_png(sheet);
}

TEST(Assets, MustHaveWhatTheTablesAskFor) {
    std::string folder = testing::TempDir() + "/check_tables_assets";
    Folder assets(folder);
    ASSERT_TRUE(assets.write("data/maps/village/nav.glb", walk_mesh()));
    ASSERT_TRUE(assets.write("data/crow/mob_puff.glb", monster_that_stands()));
    ASSERT_TRUE(assets.write("data/itemicon/gear.webp", icons()));
    resources().add_packaged(std::make_unique<PackagedFolder>("."));
    resources().add_packaged(std::make_unique<PackagedFolder>(folder));
    tables().forget();
    velkor::item_db().load_all();

    Problems problems;
    check_ground(problems);
    check_creatures(problems);
    check_icons(problems);
    EXPECT_THAT(problems.lines(),
                AllOf(Contains(HasSubstr("crowpos.json village 8,7: has no ground")),
                      Contains(HasSubstr("crowpos.json village 8,9: can't be reached")),
                      Contains(HasSubstr("gates.json village 1: has no ground")),
                      Not(Contains(HasSubstr("crowpos.json village 8,1:"))), Not(Contains(HasSubstr("spawn")))));
    EXPECT_THAT(problems.lines(), AllOf(Contains("data/crows.json 0,1: its model has no clip run"),
                                        Not(Contains(HasSubstr("clip stay")))));
    EXPECT_THAT(problems.lines(), AllOf(Contains(HasSubstr("items.json 0,0: its icon is empty")),
                                        Not(Contains(HasSubstr("items.json 0,1: its icon")))));
}

}  // namespace
}  // namespace tables_check
