/*
 * Dresses a character in a robe and a sword and checks what their grades and tables add: extra
 * material passes, sparks along bones and lightning on limbs. Surface tests go through robe(),
 * which applies PieceFx to a dressed character and returns the resulting material, whose
 * `next_pass` chain holds the additions. Spark and lightning tests go through wearer(), which adds
 * the gear to the model before an actor takes it, and then pass time. Tables are files in memory,
 * and a test writes its own before it dresses anybody.
 */
#include "models/gear/gear.h"

#include "engine/base/time.h"
#include "engine/render/space_arrays.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/scene_view.h"
#include "engine/scene/stage.h"
#include "models/actor.h"
#include "models/gear/aura.h"
#include "models/gear/glow_level.h"
#include "models/gear/part_chain.h"
#include "models/gear/piece_fx.h"
#include "models/gfx.h"
#include "wardrobe.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A robe with a picture, worn by somebody who stands in front of a camera.
class GearTest : public WardrobeTest {
protected:
    GearTest() {
        world.add<CameraNode>().look({0, 0, 100}, {});
        // Ties the item keys used in `look` to the parts "Robe" and "Sword", whose models are made
        // below.
        table("pc/itemwear", R"({"50,1": ["Robe"], "0,1": ["Sword"]})");
        for (const char* name : {"partlv", "partfx93", "partmt", "partchain", "parteff", "fx/itembe"}) {
            // The other tables start out empty, so a test sees only the effects it lists itself.
            // "partlv" is a list, the rest are objects.
            table(name, name == std::string("partlv") ? "[]" : "{}");
        }
        // Bones are given as name, index of the parent and place; -1 marks the root.
        model("parts/robe", {{"Bip01", -1, {}}, {"Bip01_Head", 0, Placement::moved({0, 8, 0})}});
        model("parts/sword", {{"Bip01", -1, {}}, {"Blade", 0, Placement::moved({0, 4, 0})}});
        look.puton[Slot::TOP] = {50, 1};
        look.puton[Slot::RIGHT_HAND] = {0, 1};
        picture("lvm_gold");
        picture("level_flow");
        picture("waves");
    }
    ~GearTest() override {
        world.free();
        Tree::main().end_frame();
    }

    static void picture(const std::string& name) {
        // These bytes are no real picture: the tests ask which texture is used, not what it shows.
        FilesInMemory::all()["data/fx/efftex/" + name + ".webp"] = "a picture";
    }
    // The material that the robe shows in the end, with a base texture of its own before.
    MaterialPtr robe(int grade, std::string_view material = "cloth", bool lite = false) {
        look.grade[size_t(Slot::TOP)] = grade;
        Own<Node3D> character = dress(look);
        MeshNode& mesh = *mesh_of(*character, "robe");
        auto own = std::make_shared<Material>(*mesh.shown_material(0));
        own->name = material;
        own->base_texture = make_texture(Image(1, 1));
        mesh.set_surface_material(0, own);
        mesh.set_tag("att", moves);
        changed = PieceFx::apply(*character, look, lite);
        return mesh.shown_material(0);
    }
    Actor& wearer(bool own) {
        auto& actor = world.add<Actor>(Actor::PC, 1);
        actor.own = own;
        Own<Node3D> character = dress(look);
        // `own` tells the gear whether the wearer is the player's own character, and must agree
        // with the actor's flag.
        add_gear(*character, look, {.fx = &fx, .own = own});
        actor.set_model(std::move(character));
        return actor;
    }
    static void pass(int frames, double seconds = 0.05) {
        for (int i = 0; i < frames; ++i) {
            step_clock(seconds);
            Tree::main().update(seconds);
            Tree::main().end_frame();
        }
    }
    // Needs a wearer whose model has a PartChain; first() finds none otherwise.
    static size_t sparks(const Actor& actor) { return actor.first<PartChain>()->count(); }

    Node3D& world = Tree::main().root().add<Node3D>();
    Fx& fx = world.add<Fx>();
    Look look{.cls = 1};
    int changed = 0;
    bool moves = false;  // the robe does so by itself
};

// ---- surfaces

TEST_F(GearTest, GradesHaveLevels) {
    // Levels rise in steps at first, so 1 and 2 share level 1, and then with each of the grades 9,
    // 10 and 11. From 15 on, 11 is the highest, and grades below 1 give 0.
    std::vector<int> levels;
    for (int grade : {-1, 0, 1, 2, 3, 6, 7, 9, 10, 11, 15, 20}) {
        levels.push_back(glow_level(grade));
    }
    EXPECT_THAT(levels, ElementsAre(0, 0, 1, 1, 2, 3, 4, 5, 6, 7, 11, 11));
}

TEST_F(GearTest, ListedPartsGlowWithTheirGrade) {
    table("partfx93", R"({"robe": {"lv": ["gold"]}})");
    // "partfx93" says how the robe would glow, but "partlv" decides whether it may. The list
    // written next counts from the following robe() on.
    EXPECT_FALSE(robe(12)->next_pass) << "not listed";
    table("partlv", R"(["robe"])");
    EXPECT_FALSE(robe(0)->next_pass);
    EXPECT_EQ(changed, 0);
    EXPECT_THAT(robe(6)->next_pass->features.names(), ElementsAre("GLOW"));
    // Level 4, reached at grade 7, adds the flowing light to the glow.
    EXPECT_THAT(robe(7)->next_pass->features.names(), testing::UnorderedElementsAre("GLOW", "FLOW"));
    EXPECT_EQ(changed, 1);
    EXPECT_EQ(robe(7, "cloth_1_glow")->next_pass, nullptr) << "a mask for the first material only";
    EXPECT_NE(robe(7, "cloth_00")->next_pass, nullptr);
}

TEST_F(GearTest, EqualPiecesShareTheirMaterials) {
    table("partfx93", R"({"robe": {"lv": ["gold"]}})");
    table("partlv", R"(["robe"])");
    look.grade.fill(8);
    auto shared = std::make_shared<Material>();
    shared->base_texture = make_texture(Image(1, 1));
    std::vector<MaterialPtr> shown;
    for (int i = 0; i < 2; ++i) {
        Own<Node3D> character = dress(look);
        MeshNode& mesh = *mesh_of(*character, "robe");
        mesh.set_surface_material(0, shared);
        PieceFx::apply(*character, look);
        shown.push_back(mesh.shown_material(0));
    }
    // The glow is put on a copy, so the material handed in stays as it was. The second character
    // gets the same copy, as its material and grade are equal.
    EXPECT_NE(shown[0], shared);
    EXPECT_EQ(shown[0], shown[1]);
}

// The light of the highest graphics tier must not stay on copies that nobody knows.
TEST_F(GearTest, WhatGlowsIsLitAndDarkenedLikeAllElse) {
    table("partfx93", R"({"robe": {"lv": ["gold"]}})");
    table("partlv", R"(["robe"])");
    look.grade.fill(8);
    auto own = std::make_shared<Material>();
    own->base_texture = make_texture(Image(1, 1));
    own->lit = false;
    auto shown = [&] {
        Own<Node3D> character = dress(look);
        mesh_of(*character, "robe")->set_surface_material(0, own);
        PieceFx::apply(*character, look);
        auto& actor = world.add<Actor>(Actor::PC, 1);
        actor.set_model(std::move(character));
        return mesh_of(*actor.model, "robe")->shown_material(0);
    };
    Gfx::set_char_lit(true);
    // Held on to past the switch below, to show that an existing copy follows it as well as a new
    // one.
    MaterialPtr glowing = shown();
    EXPECT_TRUE(glowing->next_pass && glowing->lit);
    Gfx::set_char_lit(false);
    EXPECT_FALSE(glowing->lit);
    EXPECT_FALSE(shown()->lit);
}

TEST_F(GearTest, PicturesAndNeonLieOverAPiece) {
    // The second entry spells the picture in capitals and with an ending, and it is still found.
    table("partmt", R"({"robe": [{"en": [0], "t1": "waves"}, {"t1": "WAVES.DDS", "blend": 1}]})");
    table("partfx93", R"({"robe": {"n": [{"flag": 8192, "m": [{"ty": 0}]}, {"flag": 2101248, "col": "80ff00ff"}]}})");
    MaterialPtr layers = robe(0)->next_pass;
    // Layers come first in the chain and neon after them.
    ASSERT_TRUE(layers && layers->next_pass);
    EXPECT_THAT(layers->features.names(), ElementsAre("LAYERS")) << "the second one, which is on for this material";
    EXPECT_THAT(layers->next_pass->features.names(), ElementsAre("BURNS"));
    // The first byte of "80ff00ff" does not appear in the result; the other three become red 1,
    // green 0 and blue 1.
    EXPECT_EQ(layers->next_pass->parameters.value("col"), (Vec4{1, 0, 1, 0}));
    EXPECT_FALSE(robe(0, "cloth", true)->next_pass->next_pass) << "no neon in the light form";

    // What the item brings counts more than its part.
    table("fx/itembe", R"({"be": {"50,1": 3}, "fx": {"3": {"mt": [{"en": [0], "t1": "waves"}]}}})");
    EXPECT_THAT(robe(0, "other")->next_pass->features.names(), testing::UnorderedElementsAre("LAYERS", "SOFT_LAYERS"));
}

// Wings, for example.
TEST_F(GearTest, WhatMovesByItselfMayHaveAnotherPicture) {
    table("partmt", R"({"robe": [{"mtex": ["waves"]}]})");
    // Asked for with the options of a surface, so that the comparison below meets the same shared
    // texture.
    TexturePtr waves = PieceFx::tex("waves", TextureOptions::surface());
    EXPECT_NE(robe(0)->base_texture, waves);
    moves = true;
    EXPECT_EQ(robe(0)->base_texture, waves);
}

// ---- sparks

constexpr std::string_view STARS = R"({"sword": {"c": [{"pts": [["blade", [0, 2, 0], 1], ["BIP01", [0, 0, 0], 0],
    ["nowhere", [0, 0, 0], 0.5]], "life": [0.4, 0.8], "size": [1, 1, 1], "pec": 10, "tx": "star", "k": "p", "cl": 0}]}})";

// The points name their bones in other letter case than the model does, and one names a bone that
// does not exist; the sparks run between the two that are found.
TEST_F(GearTest, SparksRunAlongTheBonesOfAPart) {
    table("partchain", std::string(STARS));
    Actor& actor = wearer(true);
    actor.set_position({50, 0, 0});
    pass(60);
    EXPECT_GT(sparks(actor), 3u);
    EXPECT_LE(sparks(actor), 15u);
    float lowest = 100, highest = 0;
    for (const auto& thing : Stage::main().space()->quads) {
        // As in the effects' tests, a quad is four corners, and its middle lies between the first
        // and the fourth.
        for (size_t i = 0; thing && i < thing->list.count; i += 4) {
            Vec3 middle = (thing->list.corners[i].position + thing->list.corners[i + 3].position) / 2;
            EXPECT_NEAR(middle.x, 50, 0.01);
            lowest = std::min(lowest, middle.y);
            highest = std::max(highest, middle.y);
        }
    }
    // From the hip up to two units above the blade's own bone.
    EXPECT_GE(lowest, 8.9f);
    EXPECT_LE(highest, 15.1f);
    EXPECT_GT(highest, lowest + 1);
}

TEST_F(GearTest, NoneAreLeftWhereNobodyIsSeen) {
    table("partchain", std::string(STARS));
    look.grade.fill(11);
    Actor& actor = wearer(false);
    // Two frames must be enough to clear what is there, without waiting for the sparks to live out
    // their time.
    auto rests = [&] {
        pass(2);
        return sparks(actor) == 0;
    };
    pass(20);
    EXPECT_FALSE(rests());
    actor.hide();
    EXPECT_TRUE(rests());
    actor.show();
    // One second is given to fill up again after each rest, so that the next check starts from a
    // chain that has sparks.
    pass(20);
    EXPECT_FALSE(rests());
    actor.kill();
    EXPECT_TRUE(rests());
    actor.revive();
    pass(20);
    EXPECT_FALSE(rests());
    actor.lod = 1;
    EXPECT_TRUE(rests()) << "too far away for details";
}

TEST_F(GearTest, ACopyInAWindowShinesByItself) {
    table("partchain", std::string(STARS));
    Actor& actor = wearer(true);
    auto& window = Tree::main().root().add<SceneView>();
    window.add<CameraNode>().look({0, 0, 50}, {});
    auto& copy = window.add(copy_of(*actor.model));
    // The first wearer is gone before time passes, so nothing counted below can be its doing.
    actor.free();
    pass(60);
    ASSERT_TRUE(copy.first<PartChain>());
    EXPECT_GT(copy.first<PartChain>()->count(), 3u);
    // The copy brings an Fx of its own, which draws in the window's space, while the one in the
    // world stays empty.
    EXPECT_GT(copy.first<Fx>()->quads(), 3u);
    EXPECT_EQ(fx.quads(), 0u) << "not in the world";
    window.free();
}

// ---- lightning

TEST_F(GearTest, HighGradesCrackleAlongTheirLimbs) {
    // A skeleton with a back and a left foot, but without hands. The last number before the place
    // is the parent, so the toe hangs in the foot.
    model("host_m", {{"Bip01_Spine", -1, Placement::moved({0, 9, 0})},
                     {"Bip01_Neck", 0, Placement::moved({0, 4, 0})},
                     {"Bip01_L_Foot", 0, {}},
                     {"Bip01_L_Toe0", 2, {}}});
    look.grade = {};
    look.grade[size_t(Slot::TOP)] = 10;
    look.grade[size_t(Slot::SHOES)] = 11;
    // Grade 10 is not enough for lightning, 11 is. With 12 the robe joins the shoes.
    EXPECT_THAT(Aura::wanted(look), ElementsAre(Slot::SHOES));
    look.grade[size_t(Slot::TOP)] = 12;
    Actor& actor = wearer(false);
    auto* aura = actor.first<Aura>();
    ASSERT_TRUE(aura);
    EXPECT_EQ(aura->limbs(), 2u) << "of those whose bones are there";
    pass(40);
    std::vector<size_t> flashes;
    for (const ParticleSource* source : aura->all<ParticleSource>()) {
        flashes.push_back(source->count());
    }
    EXPECT_THAT(flashes, ElementsAre(testing::Ge(8u), testing::Ge(24u)));
    // Gloves need bones that this skeleton lacks, so there is nothing to set up and setup() says
    // so.
    EXPECT_FALSE(make<Aura>()->setup(*dress({.cls = 1}), std::array{Slot::GLOVES}));
}

}  // namespace
}  // namespace velkor
