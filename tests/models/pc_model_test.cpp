/*
 * Follows a character from a service record to a node in the tree. Look::from reads the record,
 * part_list turns a look into named parts, and build joins the loaded parts on one skeleton.
 * Loading is in the background: build gives null and starts it, and ready tells when asking again
 * makes sense. Parts can also be added to a finished character. The tables and files are in
 * memory, and PcModel keeps what it has loaded.
 */
#include "wardrobe.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using PcModelTest = WardrobeTest;

Look wearing(std::initializer_list<std::pair<Slot, Id>> pieces, uint32_t cls = 1) {
    Look look{.cls = cls};
    for (const auto& [slot, item] : pieces) {
        look.puton[slot] = item;
    }
    return look;
}

// Writes a part as its slot, "+" for an extra one, "*" for a face, then its name. Hair and face
// belong to no slot and have -1, as in "-1*m_face00".
std::vector<std::string> names(const Look& look) {
    std::vector<std::string> out;
    for (const PcModel::Part& part : PcModel::part_list(look)) {
        out.push_back(std::to_string(int(part.slot)) + (part.extra ? "+" : "") + (part.face ? "*" : "") + part.name);
    }
    return out;
}

TEST_F(PcModelTest, ALookIsReadFromRecordsOfTheService) {
    // The record holds traps: slot 2 has a costume but no piece under it, and grade 99 is no slot.
    // Neither may have an effect.
    Look look = Look::from(*parse_json(R"({"cls": 4, "hair": 2, "face": 1, "hairColor": 1024,
        "puton": {"1": [50, 1], "5": [0, 1]}, "look": {"1": [51, 4], "2": [52, 1]}, "grade": {"1": 7, "99": 1}})"));
    EXPECT_EQ(look.cls, 4u);
    EXPECT_EQ(look.hc, 1024);
    EXPECT_EQ(look.puton[Slot::TOP], (Id{51, 4}));  // the costume over it
    EXPECT_EQ(look.puton[Slot::RIGHT_HAND], (Id{0, 1}));
    EXPECT_FALSE(look.puton[Slot::TROUSERS]);  // no costume over nothing
    EXPECT_EQ(look.grade[1], 7);
    // A value that is no record still gives a usable look, of class 1.
    EXPECT_EQ(Look::from(Value()).cls, 1u);
}

// A class is a bit mask and its index is the highest bit set: 524288 is 2^19 and gives 19, while 3
// has bits 0 and 1 and gives 1. Zero gives 0 as well.
TEST_F(PcModelTest, ClassesHaveAnIndexAndASex) {
    EXPECT_EQ(PcModel::class_index(0), 0);
    EXPECT_EQ(PcModel::class_index(524288), 19);
    EXPECT_EQ(PcModel::class_index(3), 1);
    table("pc/classanim", R"({"0": {"sex": "w"}, "5": {"sex": "x"}, "16": {}})");
    EXPECT_EQ(PcModel::sex_of(0), "w");
    // A row with an unknown sex or none counts as "m", as for 5 and 16; class 17 has no row and is
    // still "w".
    EXPECT_EQ(PcModel::sex_of(5), "m");
    EXPECT_EQ(PcModel::sex_of(16), "m");
    EXPECT_EQ(PcModel::sex_of(17), "w");
}

TEST_F(PcModelTest, WhatShowsDependsOnPiecesClassAndStyle) {
    EXPECT_THAT(names({.cls = 1}),
                ElementsAre("1m_bs_body", "2m_bs_leg", "3m_bs_hand", "4m_bs_foot", "-1m_hair00", "-1*m_face00"));
    // Only class 3 has a part for this one.
    table("pc/itemwear", R"({"50,1": ["", "", "", "only_three"], "60,1": "broken"})");
    table("pc/itemwearex", R"({"50,1": ["", "", "", "", "", "scarf"]})");
    Look look = wearing({{Slot::HAT, {50, 1}}, {Slot::TOP, {50, 1}}, {Slot::NECKLACE, {50, 1}}}, 1 << 5);
    // The top falls back to the bare body, while the hat has nothing to fall back to and shows
    // just its extra part. The necklace shows nothing, although it is the same item.
    EXPECT_THAT(names(look), ElementsAre("0+scarf", "1w_bs_body", "1+scarf", "2w_bs_leg", "3w_bs_hand", "4w_bs_foot",
                                         "-1w_hair00", "-1*w_face00"));
    look.cls = 1 << 3;
    EXPECT_THAT(names(look), testing::Contains("0only_three"));

    // Without a table, style numbers that are too high end at the last style: hair 11 becomes 08
    // and face 9 becomes 06.
    EXPECT_THAT(names({.cls = 1, .hair = 11, .face = 9}), testing::IsSupersetOf({"-1m_hair08", "-1*m_face06"}));
    // The first list has the faces, the second the hair. Face 2 is beyond the two faces there are
    // and becomes f0.
    table("pc/headhair", R"({"0": [["f0", "f1"], ["h0", "h1", "h2"]], "1": [[], ["h0"]]})");
    EXPECT_THAT(names({.cls = 1, .hair = 2, .face = 2}), testing::IsSupersetOf({"-1h2", "-1*f0"}));
    // The mask 2 means index 1, whose list of faces is empty, so there is no face at all.
    EXPECT_THAT(names({.cls = 2}), testing::Not(testing::Contains(testing::StartsWith("-1*"))));
}

TEST_F(PcModelTest, NothingIsBuiltBeforeAllOfItIsThere) {
    Look look{.cls = 1};
    EXPECT_EQ(models.build(look), nullptr);
    EXPECT_FALSE(models.ready(look));
    finish_background_work();
    EXPECT_TRUE(models.ready(look));
    EXPECT_NE(models.build(look), nullptr);

    // No body for women: ready, and nobody.
    EXPECT_EQ(dress({.cls = 4}), nullptr);
    // Ready although there is nothing to build; otherwise a caller waiting for this look would
    // wait forever.
    EXPECT_TRUE(models.ready({.cls = 4}));
}

TEST_F(PcModelTest, PartsBringTheBonesThatTheBodyLacks) {
    table("pc/itemwear", R"({"50,1": ["Cape"]})");
    // Bip01_Head is in the body's skeleton already, so the part's own copy of it and its offset of
    // 9 must be ignored. Cape_Root and Plume are new.
    model("parts/cape", {{"Cape_Root", -1, Placement::moved({1, 0, 0})},
                         {"Bip01_Head", 0, Placement::moved({9, 9, 9})},
                         {"Plume", 1, Placement::moved({0, 2, 0})}});
    Own<Node3D> character = dress(wearing({{Slot::HAT, {50, 1}}}));
    auto& skeleton = *character->first<Skeleton>();
    // The body's two bones, plus Cape_Root and Plume.
    EXPECT_EQ(skeleton.bone_count(), 4);
    EXPECT_EQ(skeleton.bone(skeleton.find_bone("Cape_Root")).parent, -1);
    EXPECT_EQ(skeleton.bone(skeleton.find_bone("Plume")).parent, skeleton.find_bone("Bip01_Head"));
    // Plume is 2 above the body's head, which is at 14, so 16. The part's own head would have
    // given other values in x and z as well.
    EXPECT_EQ(skeleton.pose(skeleton.find_bone("Plume")).origin, (Vec3{0, 16, 0}));

    MeshNode* cape = mesh_of(*character, "cape");
    ASSERT_TRUE(cape);
    EXPECT_EQ(cape->parent(), &skeleton);
    EXPECT_EQ(cape->skeleton(), &skeleton);
    EXPECT_EQ(integer(cape->tags(), "slot"), 0);
    EXPECT_FALSE(cape->tags().contains("att"));
}

TEST_F(PcModelTest, TheBodysOwnMeshShowsWithoutAFace) {
    EXPECT_THAT(part_names(*dress({.cls = 1})), testing::SizeIs(6));
    FilesInMemory::all().erase("data/pc/parts/m_face00.glb");
    // A new PcModel forgets the face that was loaded before; without this the erased file would
    // not be missed.
    models = PcModel();
    // The mesh without a name is the body's own, which shows when no face covers for it.
    EXPECT_THAT(part_names(*dress({.cls = 1})), testing::Contains(""));
}

TEST_F(PcModelTest, MissingPartsLeaveAGapUnlessTheirPackIsOnItsWay) {
    // Three kinds of absence: the robe's pack is known and can still come, "lost" has no pack, and
    // "broken" has a file that cannot be read.
    table("pc/itemwear", R"({"50,1": ["Robe"], "50,2": ["lost"], "50,3": ["broken"]})");
    table("pc/itemwearex", R"({"50,2": ["Scarf"]})");
    table("pc/partpack", R"({"robe": "pc7", "scarf": "pc8"})");
    FilesInMemory::all()["data/pc/parts/broken.glb"] = "no model";
    std::vector<std::string> wanted;
    models.want = [&](std::string_view pack) { wanted.emplace_back(pack); };

    Look look = wearing({{Slot::TOP, {50, 1}}, {Slot::TROUSERS, {50, 2}}, {Slot::GLOVES, {50, 3}}});
    Own<Node3D> character = dress(look);
    // The bare body stands in for the robe while that is on its way. Legs and hands are gaps,
    // since their pieces will not come.
    EXPECT_THAT(part_names(*character), ElementsAre("m_bs_body", "m_bs_foot", "m_hair00", "m_face00"));
    EXPECT_THAT(models.last_pending(), ElementsAre("robe", "scarf"));
    EXPECT_THAT(wanted, testing::IsSupersetOf({"pc7", "pc8"}));
}

TEST_F(PcModelTest, AHairColourIsMixedOnce) {
    auto material = [](const Node3D& character, std::string_view part) {
        return mesh_of(character, part)->shown_material(0);
    };
    // The colour has 5 bits for each channel, with red on top: 31 << 10 is full red, 1024 is red
    // 1/31, and 32767 is white.
    Own<Node3D> plain = dress({.cls = 1}), red = dress({.cls = 1, .hc = 31 << 10}),
                too = dress({.cls = 1, .hc = 31 << 10});
    EXPECT_EQ(material(*red, "m_hair00")->base_color, (Color{1, 0, 0}));
    // The same pointer, not just the same colour: characters with one hair colour share one
    // material. The face keeps the material of the undyed character.
    EXPECT_EQ(material(*red, "m_hair00"), material(*too, "m_hair00"));
    EXPECT_EQ(material(*red, "m_face00"), material(*plain, "m_face00"));
    EXPECT_EQ(material(*plain, "m_hair00")->base_color, (Color{0.5f, 0.4f, 0.3f}));
    EXPECT_EQ(PcModel::hair_color(32767), (Color{1, 1, 1}));
    EXPECT_EQ(PcModel::hair_color(1024), (Color{1 / 31.f, 0, 0}));
}

TEST_F(PcModelTest, TwoPairsOfWingsFlapByThemselves) {
    // Both pairs have bones of the same names. Each pair's own bones must get a prefix, a1_ or
    // a2_, or the two clips would move the same bone.
    std::vector<Bone> bones{{"Bip01", -1, {}}, {"vk_att", 0, {}}, {"vkA_tip", 1, {}}};
    model("parts/wings", bones, lift("vkA_tip", 3));
    model("parts/fins", bones, lift("vkA_tip", 5));
    table("pc/itemwear", R"({"60,1": ["wings"]})");
    Own<Node3D> made = dress(wearing({{Slot::BELT, {60, 1}}}));
    EXPECT_TRUE(made->first<AnimationPlayer>()->has("stay"));
    // An empty answer means that the part is still loading; the call has to be repeated.
    EXPECT_THAT(models.add_part(*made, "FINS", Slot::RIGHT_CHARM), IsEmpty());  // not there yet
    finish_background_work();
    EXPECT_THAT(models.add_part(*made, "FINS", Slot::RIGHT_CHARM), testing::SizeIs(1));

    MeshNode* wings = mesh_of(*made, "wings");
    EXPECT_EQ(text(wings->tags(), "att_pre"), "a1_");
    EXPECT_TRUE(truth(wings->tags(), "att"));
    // The skin's binds must be renamed along with the bones, or the mesh would look for a bone
    // that is not there.
    EXPECT_EQ(wings->skin()->binds[2].bone, "a1_vkA_tip");
    EXPECT_EQ(text(mesh_of(*made, "fins")->tags(), "att_pre"), "a2_");
    EXPECT_EQ(integer(made->tags(), "att_n"), 2);

    // Taken before the move: the tree takes over the node itself, so the reference stays good.
    auto& skeleton = *made->first<Skeleton>();
    Tree::main().root().add(std::move(made));
    Tree::main().update(0.1);
    EXPECT_EQ(skeleton.local_pose(skeleton.find_bone("a1_vkA_tip")).origin.y, 3);
    EXPECT_EQ(skeleton.local_pose(skeleton.find_bone("a2_vkA_tip")).origin.y, 5);
    // The body's own Bip01 is not doubled; the second pair hangs on it like the first.
    EXPECT_EQ(skeleton.bone(skeleton.find_bone("a2_vk_att")).parent, skeleton.find_bone("Bip01"));
}

TEST_F(PcModelTest, AWeaponThatWasModelledBackwardsIsTurnedUnlessItsClipDoesIt) {
    std::vector<Bone> bones{{"vk_att", -1, {}}, {"vkA_Bone001", 0, Placement::moved({0, 0, 2})}};
    // Has no clip of its own, so its blade bone has to be turned; the next one brings a clip and
    // must keep its rest pose.
    model("parts/w_mc_as_weapon_02", bones);
    model("parts/mc_as_weapon_02_1", bones, lift("vkA_Bone001", 0));
    Own<Node3D> made = dress({.cls = 1});
    for (const char* part : {"w_mc_as_weapon_02", "mc_as_weapon_02_1"}) {
        // Asks again until the part is loaded and put on. The order in the list decides the
        // prefixes: the first gets a1_, the second a2_.
        while (models.add_part(*made, part, Slot::RIGHT_HAND).empty()) {
            finish_background_work();
        }
    }
    auto& skeleton = *made->first<Skeleton>();
    const Placement& turned = skeleton.local_pose(skeleton.find_bone("a1_vkA_Bone001"));
    // Half a turn takes the z axis to (0, 0, -1), while the bone's origin stays at (0, 0, 2).
    EXPECT_LT(distance(turned.z, {0, 0, -1}), 1e-5f);
    EXPECT_EQ(turned.origin, (Vec3{0, 0, 2}));
    EXPECT_EQ(skeleton.bone(skeleton.find_bone("a2_vkA_Bone001")).rest, bones[1].rest);
}

}  // namespace
}  // namespace velkor
