#include "models/peace_mod.h"

#include "engine/scene/stage.h"
#include "wardrobe.h"

namespace velkor {
namespace {

class PeaceModTest : public WardrobeTest {
protected:
    PeaceModTest() {
        table("peacewpn",
              R"({"sword": [8, "grip"], "spear": [1, "grip"], "whip": [11, "grip"], "gloves": [0, "slot_rhand"],
                              "lost": [8, "nowhere"], "short": [8]})");
        table("ablpeace", R"({"wisp": [11, 0, 0, [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 2]],
                              "ghost": [11, 0, 0, [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0]]})");
        model("host_m", {{"slot_rhand", -1, Placement::moved({5, 0, 0})},
                         {"grip", 0, Placement::moved({0, 1, 0})},
                         {"slot_lhand", -1, Placement::moved({-5, 0, 0})},
                         {"side_slot", -1, Placement::moved({2, 3, 0})},
                         {"whip_slot", -1, Placement::moved({0, 4, 0})}});
        for (const char* part : {"sword", "spear", "whip", "gloves", "lost", "short", "plain"}) {
            model(std::string("parts/") + part, {{"grip", -1, {}}});
        }
        for (const char* part : {"wisp", "ghost"}) {
            model(std::string("parts/") + part, {{"vk_att", -1, {}}});
        }
    }

    Own<Node3D> armed(const std::string& part, Slot slot = Slot::RIGHT_HAND) {
        Own<Node3D> character = dress({.cls = 1});
        while (models.add_part(*character, part, slot).empty()) {
            finish_background_work();
        }
        return character;
    }
    // Where the weapon's bone is while it is put away.
    Vec3 put_away(const std::string& part, std::string_view bone) {
        Own<Node3D> character = armed(part);
        PeaceMod* holsters = PeaceMod::attach(*character);
        if (!holsters) {
            return {};
        }
        holsters->peace = true;
        auto& skeleton = *character->first<Skeleton>();
        return skeleton.pose(skeleton.find_bone(bone)).origin;
    }
};

TEST_F(PeaceModTest, WeaponsGoToTheirHolsters) {
    EXPECT_EQ(put_away("sword", "grip"), (Vec3{2, 3, 0}));
    EXPECT_EQ(put_away("spear", "grip"), (Vec3{-5, 0, 0}));  // this body has no place for it but the other hand
    EXPECT_EQ(put_away("wisp", "a1_vk_att"), (Vec3{0, 4, 2}));
    for (const char* part : {"whip", "gloves", "lost", "short", "plain", "ghost"}) {
        EXPECT_EQ(PeaceMod::attach(*armed(part)), nullptr) << part;
    }
    EXPECT_EQ(PeaceMod::attach(*armed("sword", Slot::BELT)), nullptr);
}

TEST_F(PeaceModTest, AnArmedHandIsPosedByItsClipsAgain) {
    Own<Node3D> made = armed("sword");
    auto& skeleton = *made->first<Skeleton>();
    PeaceMod* holsters = PeaceMod::attach(*made);
    Tree::main().root().add(std::move(made));
    int grip = skeleton.find_bone("grip");
    auto clip_lifts_it = [&] {
        skeleton.set_local_pose(grip, Placement::moved({0, 7, 0}));
        settle_scenes();
    };
    holsters->peace = true;
    clip_lifts_it();
    EXPECT_EQ(skeleton.pose(grip).origin, (Vec3{2, 3, 0}));
    holsters->peace = false;
    settle_scenes();
    EXPECT_EQ(skeleton.pose(grip).origin, (Vec3{5, 1, 0}));
    clip_lifts_it();
    EXPECT_EQ(skeleton.pose(grip).origin, (Vec3{5, 7, 0}));
}

}  // namespace
}  // namespace velkor
