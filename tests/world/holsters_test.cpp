#include "world/holsters.h"

#include "dressed_world.h"
#include "models/peace_mod.h"

namespace velkor {
namespace {

struct HolstersTest : DressedWorldTest {
    HolstersTest() {
        table("peacewpn", R"({"sword": [8, "grip"]})");
        table("mapflags", R"({"3_0": {"pz": 1}})");
        model("host_m", {{"grip", -1, {}}, {"side_slot", -1, {}}});
        model("parts/sword", {{"grip", -1, {}}});
        actors.make_player();
        base.events.take({{"t", "pc"}, {"gaea", 5}, {"act", 0}});
    }
    Actor& other() { return *actors.pcs.find(5); }

    void arm(Actor& actor) {
        Own<Node3D> character = dress({.cls = 1});
        while (models.add_part(*character, "sword", Slot::RIGHT_HAND).empty()) {
            finish_background_work();
        }
        actor.set_model(std::move(character));
        looks.remodelled(actor);
    }
    static bool is_put_away(Actor& actor) { return actor.model->first<PeaceMod>()->peace; }
};

TEST_F(HolstersTest, others_say_what_their_hands_hold) {
    Holsters holsters(base, actors, looks);
    arm(other());
    EXPECT_FALSE(is_put_away(other()));
    base.events.take({{"t", "movestate"}, {"gaea", 5}, {"act", 5}});
    EXPECT_TRUE(is_put_away(other()));
    base.events.take({{"t", "pc"}, {"gaea", 5}});
    arm(other());
    EXPECT_TRUE(is_put_away(other())) << "new clothes, and a message that says nothing of it";
    base.events.take({{"t", "movestate"}, {"gaea", 5}});
    EXPECT_FALSE(is_put_away(other()));

    arm(player());
    EXPECT_TRUE(is_put_away(player()));
    holsters.set_own(false);
    EXPECT_FALSE(is_put_away(player()));
}

TEST_F(HolstersTest, nobody_is_armed_where_nobody_fights) {
    set(me, "map", Value{3, 0});
    Holsters holsters(base, actors, looks);
    holsters.set_own(false);
    for (Actor* actor : {&player(), &other()}) {
        arm(*actor);
        EXPECT_TRUE(is_put_away(*actor));
    }
}

}  // namespace
}  // namespace velkor
