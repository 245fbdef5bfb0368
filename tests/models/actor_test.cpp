/*
 * Drives one Actor by hand and checks where it stands, how tall it counts as and which clip it
 * plays. The fixture hangs a MOB actor under the root of the global tree, and pass() advances the
 * clock, the movement and the animation in that order without updating the tree itself. Models are
 * stand-alone nodes with named clips, handed over through set_model(), after which the actor owns
 * them.
 */
#include "models/actor.h"

#include "engine/base/time.h"
#include "engine/tree/tree.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

class ActorTest : public testing::Test {
protected:
    // The tree is global, so it is emptied here; that also destroys the node behind `actor`.
    ~ActorTest() override { Tree::main().clear(); }

    // Each clip lasts a second.
    static Own<Node3D> model(std::initializer_list<const char*> clips) {
        // Clips named "att..." and "die" play once and the rest loop, so that strikes can run out
        // and a death can hold its end.
        auto library = std::make_shared<ClipLibrary>();
        for (std::string name : clips) {
            bool once = name.starts_with("att") || name == "die";
            library->add(name, std::make_shared<Clip>(Clip{.name = name, .length = 1, .loops = !once}));
        }
        auto model = make<Node3D>();
        model->add<AnimationPlayer>().set_library(library);
        return model;
    }
    void pass(double seconds) {
        step_clock(seconds);
        actor.step(seconds);
        actor.anim_tick(seconds);
    }

    Actor& actor = Tree::main().root().add<Actor>(Actor::MOB, 7);
};

TEST_F(ActorTest, AnOrderMovesItOnlyWhenItIsFarAway) {
    // The first argument is where the order says the actor is. At 59 units off it keeps its own
    // place, at 61 it jumps there. The remaining half unit to the target is too little to start a
    // walk.
    actor.move_to({59, 0, 0}, Vec3{100, 0, 0}, true);
    EXPECT_EQ(actor.position(), Vec3());
    actor.move_to({0, 0, 61}, Vec3{0, 0, 61.5f}, false);
    EXPECT_EQ(actor.position(), (Vec3{0, 0, 61}));
    EXPECT_FALSE(actor.moving());
}

TEST_F(ActorTest, WalksAtItsPaceAndLandsOnTheSpot) {
    actor.mv_rate = 0.5f;
    // After a second it is 6 of 10 units along x and 3 of 5 up, so the pace of 6 at rate 0.5 is
    // measured on the ground and the height follows in proportion.
    actor.move_to({}, Vec3{10, 5, 0}, false);
    pass(1);
    EXPECT_EQ(actor.position(), (Vec3{6, 3, 0}));
    EXPECT_NEAR(actor.placement().z.x, 1, 1e-6) << "it looks where it goes";
    pass(1);
    EXPECT_EQ(actor.position(), (Vec3{10, 5, 0}));
    EXPECT_FALSE(actor.moving());
    // 1.2 units would be enough for a walk, so it is the death that keeps it in place.
    actor.move_to({}, Vec3{11.2f, 5, 0}, false);
    actor.kill();
    pass(1);
    EXPECT_EQ(actor.position(), (Vec3{10, 5, 0}));
}

TEST_F(ActorTest, MonstersAreAsTallAsTheirModelStands) {
    struct {
        Actor::Kind kind;
        float model, height;
    } cases[] = {{Actor::MOB, 10, 20}, {Actor::MOB, 1, 6}, {Actor::MOB, 100, 60}, {Actor::PC, 10, 18}};
    // Monsters take model height times scale, held between 6 and 60: 10 * 2 = 20, 1 * 2 = 2
    // becomes 6, 100 * 2 = 200 becomes 60. A PC stays at 18. Standing at y = 50 shows that the
    // height is measured from the feet.
    for (const auto& one : cases) {
        Actor& grown = Tree::main().root().add<Actor>(one.kind, 8);
        grown.set_position({0, 50, 0});
        grown.set_label("ด้วง", nullptr, {});
        auto body = make<Node3D>();
        body->add<MeshNode>(make_mesh(box_shape({2, one.model, 2}))).set_position({0, one.model / 2, 0});
        grown.set_model(std::move(body), 2);
        EXPECT_FLOAT_EQ(grown.height, one.height) << one.kind << " " << one.model;
        EXPECT_FLOAT_EQ(grown.label->position().y, one.height + 6) << "its name moves along";
    }
}

TEST_F(ActorTest, PlaysWhatItDoes) {
    actor.set_model(model({"stay", "wolf_run", "walk", "att01", "die"}));
    EXPECT_EQ(actor.ap->current(), "stay");
    // Part of a name is enough to find a clip: "att" leads to "att01". `cur_anim` keeps the
    // request, marked with '#', while the player knows the clip itself.
    actor.play_once("att");
    EXPECT_EQ(actor.ap->current(), "att01");
    actor.play_state();
    EXPECT_EQ(actor.cur_anim, "#att") << "it strikes to the end";
    // Just longer than the one-second clip, so the strike is over and the state's own clip
    // returns.
    pass(1.1);
    EXPECT_EQ(actor.cur_anim, "stay");

    actor.play_once("att01");
    actor.move_to({}, Vec3{50, 0, 0}, true);
    EXPECT_EQ(actor.ap->current(), "wolf_run") << "walking goes before striking";
    EXPECT_EQ(actor.anim_len("wolf"), 1);

    actor.kill();
    // A model that arrives after the death must start in "die", not in "stay".
    actor.set_model(model({"stay", "die"}));
    EXPECT_EQ(actor.ap->current(), "die");
    pass(3);
    EXPECT_EQ(actor.cur_anim, "die");
    actor.revive();
    EXPECT_EQ(actor.cur_anim, "stay");
    actor.set_model(nullptr);
    actor.play_once("att01");
    EXPECT_FALSE(actor.model);
}

}  // namespace
}  // namespace velkor
