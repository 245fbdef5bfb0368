#include "world/pets.h"
#include "green.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/holsters.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class PetsTest : public GreenTest {
protected:
    PetsTest() {
        table("items", R"({"1,1": ["ผ้า", "", 0, 0, 6, 0, 0, 0, 9, 0, 0, 0, 0, 0, 0],
                           "1,2": ["กล่อง ?", "", 0, 0, 26, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0]})");
        item_db().load_all();
    }

    void call_out(Record more = {}) {
        Record pet{{"t", "petMe"}, {"guid", OWN}, {"petId", {64, 2}}, {"name", "บัว"}, {"full", 700}};
        for (const auto& [key, value] : more) {
            set(pet, key, value);
        }
        hear(pet);
    }
    void other(int64_t guid) {
        hear({{"t", "petAny"}, {"owner", 9}, {"guid", guid}, {"petId", {64, 2}}, {"pos", {20, 0, 0}}});
    }
    void drop(int64_t gid, std::string_view kind, Id id, double x) {
        hear({{"t", "drop"}, {"gid", gid}, {"kind", kind}, {"id", id.pair()}, {"amount", 5}, {"pos", {x, 0, 0}}});
    }
    Actor* pet(int64_t guid = OWN) const { return world.actors.pets.find(guid); }
    std::vector<std::string> pickups() { return commands("pickup", {"crow", "id", "pet"}); }

    static constexpr int64_t OWN = 51;
};

TEST_F(PetsTest, ComeAndGo) {
    call_out({{"guid", 4294967295}});
    call_out({{"petId", {65535, 0}}});
    call_out({{"petId", nullptr}});
    EXPECT_THAT(said, IsEmpty());
    call_out();
    EXPECT_THAT(said, ElementsAre("เรียก บัว ออกมาแล้ว"));
    ASSERT_TRUE(pet());
    EXPECT_EQ(pet()->label->text(), "บัว");

    hear({{"t", "petAny"}, {"owner", 1}, {"guid", OWN}, {"full", 3}, {"pos", {0, 0, 0}}});
    EXPECT_EQ(integer(world.pets.my_pet, "full"), 700);
    other(60);
    hear({{"t", "out"}, {"ids", {{5, OWN}, {5, 60}, {5, 60}, {5}}}});
    EXPECT_TRUE(pet());
    EXPECT_FALSE(pet(60));

    call_out({{"guid", 53}});
    EXPECT_FALSE(pet()) << "only one is out";
    hear({{"t", "petGone"}});
    EXPECT_TRUE(world.actors.pets.all().empty());
    EXPECT_TRUE(world.pets.my_pet.empty());
    hear({{"t", "petGone"}});
    hear({{"t", "petAny"}, {"owner", 1}, {"guid", OWN}, {"petId", {64, 2}}});
    EXPECT_EQ(pet()->label->text(), "ช้าง (ของคุณ)");
    hear({{"t", "petGone"}, {"guid", OWN}, {"moveMap", true}});
    EXPECT_THAT(said, SizeIs(3));
}

TEST_F(PetsTest, OnlyThoseOfOthersGoWhereTheServerSays) {
    call_out({{"pos", {10, 0, 0}}});
    other(60);
    for (int64_t guid : {OWN, int64_t(60), int64_t(99)}) {
        hear({{"t", "petGoto"}, {"guid", guid}, {"pos", {20, 0, 0}}, {"tar", {90, 0, 0}}, {"flag", 17}});
    }
    EXPECT_FALSE(pet()->moving());
    EXPECT_TRUE(pet(60)->moving());
    EXPECT_EQ(pet(60)->speed, 46);
    hear({{"t", "petStop"}, {"guid", 60}, {"pos", {21, 0, 0}}});
    EXPECT_FALSE(pet(60)->moving());
    hear({{"t", "petGoto"}, {"guid", 60}, {"pos", "here"}, {"tar", {1e300, {}, "x"}}});
    pass(0.1);
}

TEST_F(PetsTest, TheOwnOneStepsOutOfThePlayer) {
    call_out({{"pos", {0, 0, 0}}});
    pass(2);
    EXPECT_THAT(commands("petGoto", {"tar"}), ElementsAre("[7,0,12]"));
    EXPECT_EQ(pet()->position(), (Vec3{7, 0, -12}));
}

TEST_F(PetsTest, TheOwnOneLeavesTheFightToItsOwner) {
    player().face({20, 0, 0});
    call_out({{"pos", {20, 0, 0}}});
    pass(1);
    EXPECT_THAT(commands("petGoto", {"tar"}), IsEmpty()) << "in peace it may stand anywhere";
    world.holsters.set_own(false);
    pass(3);
    EXPECT_LT(pet()->position().x, -10);
    EXPECT_THAT(commands("petGoto", {"guid"}), SizeIs(1)) << "and there it stays";
}

TEST_F(PetsTest, TheOwnOneFollows) {
    call_out({{"pos", {300, 0, 0}}});
    pass(0.3);
    EXPECT_NEAR(flat(pet()->position(), player().position()), 10, 0.01);
    EXPECT_THAT(commands("petStop", {"guid", "flag"}), ElementsAre("51 4"));

    pet()->snap({50, 0, 0});
    pass(0.5);
    EXPECT_THAT(commands("petGoto", {"guid", "flag"}), ElementsAre("51 1", "51 1"));
    pass(10);
    EXPECT_THAT(commands("petStop", {"guid"}), SizeIs(1));
    EXPECT_LT(flat(pet()->position(), player().position()), 20);

    player().dead = true;
    pet()->snap({70, 0, 0});
    pass(0.3);
    EXPECT_THAT(commands("petGoto", {"flag"}), ElementsAre("17"));
}

TEST_F(PetsTest, TheOwnOneFetchesWhatItHasLearned) {
    call_out({{"pos", {10, 0, 0}}});
    drop(1, "item", {1, 1}, 15);
    drop(2, "money", {}, 100);
    drop(3, "money", {}, 111);
    pass(1);
    EXPECT_THAT(pickups(), IsEmpty());

    hear({{"t", "petFact"}, {"f", {{{"i", 2}, {"id", {26, 6}}}, {{"i", 1}, {"id", {26, 9}}}, "?"}}});
    pass(3);
    EXPECT_THAT(pickups(), ElementsAre("4 2 true"));
    pass(3);
    EXPECT_THAT(pickups(), IsEmpty());
    pass(5);
    EXPECT_THAT(pickups(), SizeIs(1)) << "it tries again, but not at once";
    hear({{"t", "out"}, {"ids", {{4, 2}}}});
    hear({{"t", "petFactOff"}});
    EXPECT_EQ(value_text(at(world.pets.my_pet, "act")), "[null,[26,9]]");
    hear({{"t", "petFactOff"}, {"slot", 1}});
    pass(5);
    EXPECT_THAT(pickups(), IsEmpty());

    hear({{"t", "petFact"}, {"f", {{{"i", 1}, {"id", {26, 9}}}}}});
    drop(4, "money", {}, 100);
    pass(0.5);
    EXPECT_TRUE(pet()->moving());
    hear({{"t", "petFactOff"}});
    hear({{"t", "petFactOff"}, {"slot", 1}});
    pass(5);
    EXPECT_THAT(pickups(), IsEmpty()) << "not even the one to which it was on its way";
}

TEST_F(PetsTest, WhatItsOwnerPutDownStaysThere) {
    call_out({{"pos", {10, 0, 0}}, {"act", {{26, 6}, {65535, 0}}}});
    world.drops.put_down({1, 1});
    drop(1, "item", {1, 1}, 15);
    pass(2);
    EXPECT_THAT(pickups(), IsEmpty());
    hear({{"t", "out"}, {"ids", {{3, 1}}}});
    drop(1, "item", {1, 1}, 15);
    pass(2);
    EXPECT_THAT(pickups(), IsEmpty()) << "also when it comes into view again";
    drop(2, "item", {1, 1}, 15);
    pass(2);
    EXPECT_THAT(pickups(), ElementsAre("3 2 true")) << "somebody else's";
}

TEST_F(PetsTest, SurprisesAreLeftWhenThePlayerWantsThat) {
    call_out({{"pos", {10, 0, 0}}, {"act", {{26, 6}, {26, 11}}}});
    drop(1, "item", {1, 2}, 12);
    world.host.qlock = [] { return true; };
    pass(1);
    world.host.qlock = [] { return false; };
    world.host.bot_q_ok = [](const Drop&) { return false; };
    pass(1);
    EXPECT_THAT(pickups(), IsEmpty());
    world.host.bot_q_ok = [](const Drop&) { return true; };
    pass(1);
    EXPECT_THAT(pickups(), ElementsAre("3 1 true"));
}

TEST_F(PetsTest, AnswersToFeeding) {
    call_out();
    said.clear();
    hear({{"t", "petFoodFb"}, {"fb", 1}, {"full", 755}});
    EXPECT_EQ(world.pets.pet_full, 755);
    world.pets.pet_feed_quiet = true;
    for (int answer : {0, 2, 3, 8}) {
        hear({{"t", "petFoodFb"}, {"fb", answer}});
    }
    EXPECT_THAT(said, SizeIs(4));
    EXPECT_EQ(said[0], "ให้อาหารแล้ว · อิ่ม 76%");
    EXPECT_EQ(said[3], "ให้อาหารไม่สำเร็จ (8)");
    EXPECT_EQ(world.pets.pet_full, 755);
}

class PetDressingTest : public PetsTest {
protected:
    PetDressingTest() {
        table("petpart", R"({"base": {"chang": {"1": ["bell", ["mesh"]], "7": ["body", ["*"]]}},
                             "sty": {"0": ["body", "spots"]},
                             "acc": {"143,1": ["scarf", 1], "143,2": ["flower", 2], "143,3": ["lost", 3]}})");
        const Bone body{"Bip01", -1, {}}, head{"Bip01_Head", 0, {}}, tip{"tip", 0, {}};
        save("crow/chang", {body, head});
        save("crow/puff", {body});
        save("petparts/scarf", {body, tip});
        save("petparts/flower", {body});
        save("petparts/spots", {body});
        call_out({{"type", 0}, {"style", 0}});
    }

    static void save(const std::string& name, std::vector<Bone> bones) {
        model("x", std::move(bones));
        FilesInMemory::all()["data/" + name + ".glb"] = FilesInMemory::all()["data/pc/x.glb"];
    }

    // What is seen: "-" for meshes of its own.
    std::vector<std::string> seen() {
        pass(0.5);
        std::vector<std::string> parts;
        for (const MeshNode* mesh : pet()->model->all<MeshNode>()) {
            if (mesh->visible()) {
                parts.emplace_back(text(mesh->tags(), "pet_part", "-"));
            }
        }
        return parts;
    }
    void accessory(std::string_view key, const Value& value, int suit = 9) {
        hear({{"t", "petAcc"}, {"guid", OWN}, {key, value}, {"suit", suit}});
    }
};

TEST_F(PetDressingTest, PartsComeOnTopOrInPlaceOfOthers) {
    EXPECT_THAT(seen(), ElementsAre("-"));
    accessory("item", {143, 2}, 10);
    EXPECT_THAT(seen(), ElementsAre("-", "flower"));
    accessory("item", {143, 1});
    EXPECT_THAT(seen(), ElementsAre("scarf", "flower"));
    EXPECT_GE(pet()->model->first<Skeleton>()->find_bone("tip"), 0);
    accessory("item", {65535, 0}, 10);
    EXPECT_THAT(seen(), ElementsAre("scarf"));
    accessory("puton", {nullptr, {143, 3}});
    EXPECT_THAT(seen(), ElementsAre("-")) << "a part without a file";
    EXPECT_EQ(value_text(at(world.pets.my_pet, "puton")), "[null,[143,3]]");

    hear({{"t", "petLook"}, {"guid", OWN}, {"style", 1}, {"name", "มะลิ"}});
    EXPECT_THAT(seen(), ElementsAre("spots"));
    hear({{"t", "petLook"}, {"guid", OWN}, {"style", 7}});
    EXPECT_THAT(seen(), ElementsAre("-"));
    EXPECT_EQ(pet()->label->text(), "มะลิ");
}

TEST_F(PetDressingTest, OnTheNextMapTheOwnOneIsThereAtOnce) {
    pass(0.5);
    const Record own = world.pets.my_pet;
    hear({{"t", "petGone"}, {"guid", OWN}, {"moveMap", true}});
    world.free();
    pass(0.1);
    World& next = Tree::main().root().add<World>(me);
    stand_on_green(next);
    next.on_event(own);
    EXPECT_TRUE(next.pets.own_pet()->model);
}

TEST_F(PetDressingTest, TheCoatIsPaintedAndNothingElse) {
    accessory("item", {143, 2}, 10);
    auto painted = [this] {
        seen();
        std::vector<bool> all;
        for (const MeshNode* mesh : pet()->model->all<MeshNode>()) {
            all.push_back(mesh->surface_material(0) != nullptr);
        }
        return all;
    };
    EXPECT_THAT(painted(), ElementsAre(false, false));
    hear({{"t", "petLook"}, {"guid", OWN}, {"color", 31744}});
    EXPECT_THAT(painted(), ElementsAre(true, false));
    const Color red = pet()->model->first<MeshNode>()->shown_material(0)->base_color;
    EXPECT_GT(red.r, 3 * red.g);
    hear({{"t", "petLook"}, {"guid", OWN}, {"color", -1}});
    EXPECT_THAT(painted(), ElementsAre(false, false));
}

TEST_F(PetDressingTest, ASkinIsAnotherFigure) {
    // Creature 0,1, half as large again, in use.
    const std::string skin =
        "00000100"
        "0000c03f"
        "00000000"
        "01"
        "0000000000000000000000";
    other(60);
    pet()->snap({8, 0, 3});
    accessory("item", {143, 1});
    for (int64_t guid : {OWN, int64_t(60)}) {
        hear({{"t", "petLook"}, {"guid", guid}, {"skin", skin}});
    }
    EXPECT_FALSE(pet(60)) << "its server sends it again";
    EXPECT_THAT(seen(), ElementsAre("-"));
    EXPECT_EQ(pet()->position(), (Vec3{8, 0, 3}));
    EXPECT_NEAR(length(pet()->model->placement().x), 1.5, 1e-4);

    EXPECT_FALSE(PetDressing::skin_of("0000010000"));
    EXPECT_FALSE(PetDressing::skin_of(std::string(skin).replace(24, 2, "00")));
    EXPECT_FALSE(PetDressing::skin_of(std::string(skin).replace(0, 4, "ffff")));
    EXPECT_EQ(PetDressing::skin_of(std::string(skin).replace(8, 8, "0000c07f"))->scale, 1) << "no number";
}

}  // namespace
}  // namespace velkor
