/*
 * Checks how PartFx plays the effects that a table lists for the parts a character wears. It reads
 * the tags of the part meshes, looks for an anchor bone in the skeleton and starts the effect in
 * the scene's Fx, whose names() show what is playing. The parts and bones have to be in place
 * before PartFx is added.
 */
#include "models/gear/part_fx.h"

#include "engine/scene/camera_node.h"
#include "models/effects/fx_files.h"
#include "wardrobe.h"

namespace velkor {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

class PartFxTest : public WardrobeTest {
protected:
    PartFxTest() {
        fx_files() = {};
        EffectFile glow;
        glow.add({.life = 1, .what = SpriteDef{}});
        FilesInMemory::all()["data/fx/eff/glow.json"] = write_effect(glow);
        // The second entry of a row names the anchor: a bone's name, or a pattern that ends in a
        // star. Keys are in lower case, while the tests write "Staff" and "Tip", so case must not
        // matter.
        table("parteff", R"({"staff": [["glow", "tip", 0, 2, 0, 0, 0, [0, 1, 0]], ["glow", "nowhere", 0, 0, 0, 1]],
                             "wings": [["glow", "vka*", 0, 0, 0, 1]]})");
        world.add<CameraNode>().look({0, 0, 100}, {});
    }

    // A part whose own bones begin with a prefix.
    void add_part(const char* name, std::string_view prefix) {
        auto& mesh = skeleton.add<MeshNode>();
        mesh.set_tag("part", Value(name));
        mesh.set_tag("att_pre", Value(prefix));
        mesh.set_position({0, 0, 50});
    }
    static void pass(int frames = 2) {
        for (int i = 0; i < frames; ++i) {
            Tree::main().update(1 / 60.);
            Tree::main().end_frame();
        }
    }

    Node3D& world = Tree::main().root().add<Node3D>();
    // Fx is a sibling of the actor and not below it, so it can still be asked after the model has
    // been hidden or freed.
    Fx& fx = world.add<Fx>();
    Node3D& actor = world.add<Node3D>();
    Node3D& model = actor.add<Node3D>();
    Skeleton& skeleton = model.add<Skeleton>();
};

TEST_F(PartFxTest, PlaysForAsLongAsThePieceIsSeen) {
    EXPECT_FALSE(PartFx::wanted(model));
    skeleton.add_bone("Tip", -1, Placement::moved({0, 10, 0}));
    add_part("Staff", "");
    ASSERT_TRUE(PartFx::wanted(model));
    model.add<PartFx>(&fx, model);
    pass();
    ASSERT_THAT(fx.names(), SizeIs(1)) << "one of the two has no place";

    actor.hide();
    // Checked before the next pass(): hiding has to end the effect at once, and showing has to
    // bring it back at once.
    EXPECT_THAT(fx.names(), IsEmpty());
    pass();
    actor.show();
    EXPECT_THAT(fx.names(), SizeIs(1));
    model.free();
    EXPECT_THAT(fx.names(), IsEmpty());
}

TEST_F(PartFxTest, FindsTheAnchorOfItsOwnPart) {
    skeleton.add_bone("a1_vkA_x", -1, Placement::moved({5, 0, 0}));
    skeleton.add_bone("a2_vk_att", -1, Placement::moved({7, 0, 0}));
    std::vector<float> places;
    // The sound is used as a probe, since its place tells where the effect was anchored.
    fx.play_sound = [&](const std::string&, std::optional<Vec3> place, float) { places.push_back(place->x); };
    table("fx/effsnd", R"({"glow": ["hum"]})");
    // No bone with the prefix a2_ matches vka*, and a1_vkA_x belongs to another part, so this one
    // must settle for a2_vk_att at x = 7. The prefix is in capitals, yet has to match.
    add_part("wings", "A2_");
    // No bone has this prefix, so the part's own position serves, with x = 0.
    add_part("wings", "a3_");
    model.add<PartFx>(&fx, model);
    pass();
    EXPECT_THAT(places, testing::ElementsAre(7, 0)) << "without one the part itself is where it plays";
}

}  // namespace
}  // namespace velkor
