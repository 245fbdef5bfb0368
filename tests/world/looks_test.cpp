#include "dressed_world.h"

namespace velkor {
namespace {

class LooksTest : public DressedWorldTest {
protected:
    LooksTest() {
        actors.make_player();
        base.host.crow_pack = [](std::string_view path) { return path == "data/crow/wolf.glb" ? "crow_3" : ""; };
        base.host.fetch_lazy = [this](std::string pack) { return fetch(std::move(pack)); };
    }

    Task<bool> fetch(std::string pack) {
        fetched.push_back(std::move(pack));
        co_return co_await arrived;
    }
    Actor& monster(const std::string& file) {
        Actor& actor = actors.make_actor(Actor::MOB, 7);
        looks.assign_model(actor, "data/crow/" + file, 2, {1, 0, 0});
        pass_frames(2);
        return actor;
    }

    std::vector<std::string> fetched;
    Event<bool> arrived;
};

TEST_F(LooksTest, MonstersComeWithTheirPack) {
    Actor& first = monster("wolf.glb");
    monster("wolf.glb").free();
    EXPECT_EQ(monster("nobody.glb").model, nullptr);
    EXPECT_EQ(fetched, std::vector<std::string>{"crow_3"}) << "all of a kind wait together";
    arrived(false);
    pass_frames(2);
    EXPECT_FALSE(first.model);

    Actor& second = monster("wolf.glb");
    EXPECT_EQ(fetched.size(), 2u) << "later ones try again";
    std::vector<const Actor*> remodelled;
    looks.remodelled.connect([&](Actor& actor) { remodelled.push_back(&actor); });
    model("wolf", {{"Bip01", -1, {}}});
    auto wolf = FilesInMemory::all().extract("data/pc/wolf.glb");
    FilesInMemory::all()["data/crow/wolf.glb"] = wolf.mapped();
    arrive("data/crow/wolf.glb");
    arrived(true);
    pass_frames();
    ASSERT_TRUE(second.model);
    EXPECT_EQ(second.model->placement(), Placement::sized({2, 2, 2}));
    EXPECT_EQ(remodelled, std::vector<const Actor*>{&second});
}

TEST_F(LooksTest, APackMayLackWhatItShouldBring) {
    base.host.fetch_lazy = [](const std::string&) -> Task<bool> { co_return true; };
    base.host.crow_pack = [](std::string_view) { return "crow_3"; };
    Actor& first = monster("bear.glb");
    Actor& second = monster("bear.glb");
    pass_frames();
    EXPECT_FALSE(first.model);
    EXPECT_FALSE(second.model);
}

TEST_F(LooksTest, EqualLooksAreBuiltAgainOnlyAfterNewPartsCame) {
    pass_frames();
    Ref<Node3D> before = player().model;
    ASSERT_TRUE(before);
    looks.queue_look(player());
    pass_frames();
    EXPECT_TRUE(before);
    actors.refresh_looks();
    pass_frames();
    EXPECT_FALSE(before);
    EXPECT_TRUE(player().model);
}

TEST_F(LooksTest, WhatTheClothesOfOthersPlayCanBeSwitchedOff) {
    base.events.take({{"t", "pc"}, {"gaea", 2}, {"id", 70}, {"cls", 1}, {"pos", {0, 0, 0}}});
    Actor& other = *actors.pcs.find(2);
    pass_frames();
    for (bool on : {false, true}) {
        base.options.fx_others = on;
        looks.show_gear(player());
        looks.show_gear(other);
        EXPECT_TRUE(player().model->child("gear")->visible());
        EXPECT_EQ(other.model->child("gear")->visible(), on);
    }
}

}  // namespace
}  // namespace velkor
