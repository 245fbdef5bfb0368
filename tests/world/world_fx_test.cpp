#include "models/effects/fx_files.h"
#include "world/effects/elements.h"

#include "green.h"
#include "world/actors.h"
#include "world/land_fx.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Names = std::vector<std::string>;

class WorldFxTest : public GreenTest {
protected:
    WorldFxTest() {
        fx_files() = {};
        for (const char* name :
             {"sk_normal", "sk_fire", "gd_blood", "power_shock08", "level_up", "move", "asn0004", "glow", "at_cast",
              "at_self", "at_target", "at_first", "on_target", "arrives", "world_gate"}) {
            effect(name, {.life = 1, .what = SpriteDef{}});
        }
        effect("flies", {.life = 0.5f, .moving = true, .what = SpriteDef{}});
        table("items", R"({"0,1": ["ดาบ", "", 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0],
                           "0,7": ["ธนู", "", 0, 0, 0, 0, 7, 0, 0, 0, 0, 0, 0, 0, 0],
                           "1,3": ["จันทร์", "", 0, 0, 5, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, "glow.egp"]})");
        table("itemopt", R"({"0,1": {"bl": [4, 10, 5]}})");
        table("fx/itembe", R"({"tbe": {"22,1": "asn0001.effskin_a"}})");
        table("skelmt", R"({"1,0": {"tb1": [1, ["on_target.egp", "sk_fire.egp"]], "sz1": [1, 0, ["x", ""]]}})");
        item_db().load_all();
        model("arrow", {});
        FilesInMemory::all()["data/fx/effmesh/d_asn0001_a.glb"] = FilesInMemory::all()["data/pc/arrow.glb"];
        world.wfx.prepare_blows(Worn::from(Record{{"6", {22, 1}}}));
        world.wfx.fx.play_sound = [this](const std::string& path, std::optional<Vec3>, float) {
            sounds.push_back(path);
        };
    }

    static void effect(const std::string& name, EffectPart part) {
        EffectFile file;
        file.add(std::move(part));
        FilesInMemory::all()["data/fx/eff/" + name + ".json"] = write_effect(file);
    }
    Actor& mob(int64_t gid = 7, double x = 20) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1}}, {"pos", {x, 0, 0}}, {"hp", 30}});
        return *world.actors.crows.find(gid);
    }
    Actor& pc(int64_t gaea, double x) {
        hear({{"t", "pc"}, {"gaea", gaea}, {"id", gaea}, {"cls", 1}, {"pos", {x, 0, 0}}});
        return *world.actors.pcs.find(gaea);
    }
    Names playing() const { return world.wfx.fx.names(); }
    void clear() {
        pass(5);
        ASSERT_THAT(playing(), IsEmpty());
    }

    std::vector<std::string> sounds;
};

TEST_F(WorldFxTest, BlowsAreSeenByThoseWhoWantTo) {
    mob();
    pc(5, 40).lod = 0;
    Value my_hit{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 5}};
    Value crush{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 5}, {"flag", 4}};
    Value miss{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 0}};
    Value others_hit{{"t", "dmg"}, {"gaea", 5}, {"tcrow", 2}, {"tid", 7}, {"dmg", 4}};
    Value hits_me{{"t", "cdmg"}, {"gid", 7}, {"tcrow", 0}, {"tid", 1}, {"dmg", 3}};
    struct {
        Value message;
        bool self, others;
        Names effects;
    } const table[] = {
        {my_hit, true, true, {"sk_normal"}},
        {crush, true, true, {"sk_normal", "power_shock08"}},
        {my_hit, false, true, {}},
        {miss, true, true, {}},
        {others_hit, false, true, {"sk_normal"}},
        {others_hit, true, false, {}},
        {hits_me, false, false, {"sk_normal"}},
        {{{"t", "levelupBrd"}, {"gaea", 5}}, true, true, {"level_up"}},
        {{{"t", "chp"}, {"gid", 7}, {"hp", 0}}, true, true, {"gd_blood"}},
    };
    for (const auto& row : table) {
        world.options.fx_self = row.self;
        world.options.fx_others = row.others;
        hear(row.message);
        EXPECT_EQ(playing(), row.effects) << value_text(row.message);
        clear();
    }
}

TEST_F(WorldFxTest, WhoIsOnFireBurnsUntilItIsOver) {
    constexpr int ON_FIRE = 4;
    effect("payne_fire_p", {.life = 1, .what = SpriteDef{}});
    mob();
    hear({{"t", "blow"}, {"blow", ON_FIRE}, {"crow", 2}, {"id", 7}, {"age", 3}});
    pass(2.5);
    EXPECT_THAT(playing(), SizeIs(1));
    clear();
}

TEST_F(WorldFxTest, TheWeaponDecidesWhatAHitLooksLike) {
    Actor& target = mob();
    Worn sword, bow;
    sword[Slot::RIGHT_HAND] = {0, 1};
    bow[Slot::RIGHT_HAND] = {0, 7};
    bow[Slot::LEFT_HAND] = {22, 1};
    world.wfx.hit(sword, &player(), target);
    EXPECT_THAT(playing(), ElementsAre("sk_fire"));
    clear();
    Worn behind;
    behind[Slot::LEFT_HAND] = {0, 1};
    world.wfx.hit(behind, &player(), target);
    EXPECT_THAT(playing(), ElementsAre("sk_normal")) << "nobody strikes with that hand";
    clear();
    auto arrows = [&] { return target.all<MeshNode>().size(); };
    size_t own = arrows();
    world.wfx.hit(bow, &player(), target);
    EXPECT_THAT(playing(), ElementsAre("asn0004"));
    pass(0.3);
    EXPECT_THAT(playing(), ElementsAre("asn0004", "sk_normal"));
    for (int i = 0; i < 8; ++i) {
        world.wfx.hit(bow, &player(), target);
    }
    pass(0.3);
    EXPECT_EQ(arrows(), own + 6) << "no hedgehogs";
    hear({{"t", "chp"}, {"gid", 7}, {"hp", 0}});
    EXPECT_EQ(arrows(), own) << "none hangs in the air above the fallen";

    Value x{{"tb1", {1, "on_target.egp"}}, {"sz1", {1, 0, "x"}}, {"sb", {0, "glow"}}};
    EXPECT_EQ(elmt_x("1,0", x, bow), x);
    EXPECT_EQ(elmt_x("1,0", x, sword), (Value{{"tb1", {1, "sk_fire.egp"}}, {"sb", {0, "glow"}}}));
    EXPECT_EQ(elmt_x("1,9", x, sword), x);
}

TEST_F(WorldFxTest, SkillsPlayAtTheirMoments) {
    Actor &first = mob(7, 20), &second = mob(8, 30);
    auto cast = [&](Value x, int64_t aim, std::vector<double> strikes) {
        world.wfx.skill({.script = SkillScript(x),
                         .caster = FxActor(&player()),
                         .targets = {FxActor(&first), FxActor(&second)},
                         .aim = aim,
                         .strikes = std::move(strikes)});
    };
    Value near{
        {"sb", {0, "at_cast"}}, {"sz1", {1, 0, "at_self"}}, {"tz1", {5, 0, "at_first"}}, {"tb1", {1, "on_target"}}};
    Value thrown{{"tg", {0, 1, 0, 0, "flies"}}, {"tz1", {2, 0, "arrives"}}, {"tb1", {1, "on_target"}}};
    Value only_first{{"tg", {0, 0, 0, 1, ""}}, {"tb1", {1, "on_target"}}};
    Value lost{{"tg", {0, 1, 0, 0, "nothing"}}, {"tb1", {2, "on_target"}}};
    struct {
        Value x;
        int64_t aim;
        std::vector<double> strikes;
        double seconds;
        Names effects;
    } const table[] = {
        {near, 1, {}, 0, {"at_cast"}},
        {near, 1, {}, 0.4, {"at_cast", "at_self", "at_first", "on_target", "at_first", "on_target"}},
        {near, 2, {0.1, 0.2}, 0.3, {"at_cast", "at_self", "at_first", "on_target", "at_self", "on_target"}},
        {near, 3, {0.1}, 0.3, {"at_cast", "at_self", "at_first"}},
        {thrown, 1, {0.1}, 0.3, {"flies", "flies"}},
        {thrown, 2, {0.1}, 0.8, {"arrives"}},
        {only_first, 1, {0.1}, 0.3, {"on_target"}},
        {lost, 2, {0.1}, 0.3, {"on_target"}},
        {{{"d", 9}, {"tb1", {1, "on_target"}}}, 2, {}, 1.25, {"on_target"}},
        {Record(), 1, {0.1}, 0.3, {}},
    };
    for (const auto& row : table) {
        cast(row.x, row.aim, row.strikes);
        pass(row.seconds);
        EXPECT_EQ(playing(), row.effects) << value_text(row.x) << " " << row.aim << " after " << row.seconds;
        clear();
    }
}

TEST_F(WorldFxTest, ASkinIsReadyBeforeItIsWornAndFallsOff) {
    table("fx/eff/charm.effskin_a", R"({"single": [{"egp": "glow.egp", "tr": "IMAGE01", "flag": 1}]})");
    Value x{{"sb", {0, "Skins\\Charm.effskin_a"}}};
    world.wfx.prepare_skill(x);
    FilesInMemory::all().erase("data/fx/eff/glow.json");
    world.wfx.skill({.script = SkillScript(x), .caster = FxActor(&player()), .targets = {}});
    pass(2);
    EXPECT_THAT(playing(), ElementsAre("glow"));
    pass(0.3);
    EXPECT_THAT(playing(), IsEmpty());
}

TEST_F(WorldFxTest, TheAnswerShowsTheSkillAtThoseWhomItWasSentFor) {
    Record learned{{"1,0", 0}};
    world.host.learned = [&]() -> const Record& { return learned; };
    world.targeting.set_target(&mob(7, 10));
    world.skills.use_skill("1,0");
    pass(0.2);
    EXPECT_THAT(playing(), IsEmpty()) << "the server hasn't agreed yet";
    hear({{"t", "skillfb"}, {"fb", 0}, {"skill", {1, 0}}});
    pass(0.9);
    EXPECT_THAT(playing(), ElementsAre("on_target"));
    clear();
    pc(5, 40).lod = 0;
    hear({{"t", "skillbrd"}, {"crow", 0}, {"id", 5}, {"skill", {1, 0}}, {"tars", {{2, 7}}}});
    pass(0.5);
    EXPECT_THAT(playing(), ElementsAre("on_target")) << "nobody waits for a clip that doesn't exist";
}

TEST_F(WorldFxTest, NothingIsLeftInTheAir) {
    Actor& target = mob();
    auto start = [&] {
        return world.wfx.play("glow", {.pos = [at = FxActor(&target)] { return at.pos(); }, .loop = true});
    };
    ASSERT_TRUE(start());
    target.unseen = true;
    pass(0.3);
    EXPECT_THAT(playing(), IsEmpty()) << "it would give away who hides";
    EXPECT_FALSE(start());
    target.unseen = false;
    pass(0.3);
    ASSERT_TRUE(start());
    hear({{"t", "out"}, {"ids", {{2, 7}}}});
    pass(0.1);
    EXPECT_THAT(playing(), IsEmpty());

    hear({{"t", "drop"}, {"gid", 1}, {"kind", "item"}, {"id", {1, 3}}, {"pos", {5, 0, 5}}});
    EXPECT_THAT(playing(), ElementsAre("glow"));
    hear({{"t", "out"}, {"ids", {{3, 1}}}});
    pass(0.1);
    EXPECT_THAT(playing(), IsEmpty());

    world.movement.send_to({30, 0, 0});
    world.movement.click_fx({30, 0, 0});
    EXPECT_THAT(playing(), ElementsAre("move"));
    world.movement.halt();
    EXPECT_THAT(playing(), IsEmpty());
}

TEST_F(WorldFxTest, ClipsAreHeardWhenTheyAreSeen) {
    table("fx/animsnd", R"({"swing": [[0, "whoosh"], [0.2, "thud"]]})");
    table("fx/animeff", R"({"swing": [["glow", "scene_root", 0, 960, 1920, 1]]})");
    Actor& other = pc(5, 40);
    Clip swing{.name = "Swing", .length = 1};
    world.wfx.anim_fx(other, swing);
    EXPECT_THAT(sounds, ElementsAre("data/fx/sfx/whoosh.mp3"));
    EXPECT_THAT(playing(), IsEmpty());
    pass(0.25);
    EXPECT_THAT(sounds, SizeIs(2));
    EXPECT_THAT(playing(), ElementsAre("glow"));
    other.unseen = true;
    world.wfx.anim_fx(other, swing);
    pass(0.3);
    EXPECT_THAT(sounds, SizeIs(2));
}

TEST_F(WorldFxTest, TheLandPlaysWhereThePlayerIs) {
    table("landeff", R"({"here": [["glow", 2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, 100, 5, 0]]})");
    world.tables.gates = {{{"id", 1}, {"flags", 2}, {"dests", {1}}, {"min", {290, 0, -10}}, {"max", {310, 9, 10}}},
                          {{"id", 2}, {"flags", 0}, {"dests", {1}}, {"min", {0, 0, 0}}, {"max", {9, 9, 9}}}};
    world.options.gq = 0;
    world.land_fx.begin("Here");
    pass(1.1);
    EXPECT_THAT(playing(), ElementsAre("glow"));
    player().set_position({100, 0, 0});
    world.wfx.fx.max_live = 0;
    pass(1.1);
    EXPECT_THAT(playing(), ElementsAre("glow")) << "there is no room";
    world.wfx.fx.max_live = 9;
    pass(1.1);
    EXPECT_THAT(playing(), ElementsAre("glow", "world_gate"));
    player().set_position({-400, 0, 0});
    pass(1.1);
    EXPECT_THAT(playing(), IsEmpty());
}

TEST_F(WorldFxTest, marks_tell_what_the_target_is) {
    for (const char* name : {"add_target_red", "target_arrow_red", "add_target_blue", "target_arrow_blue",
                             "add_target_green", "target_arrow_green"}) {
        effect(name, {.life = 1, .what = SpriteDef{}});
    }
    auto marks_of = [this](Actor* target) {
        world.targeting.set_target(target);
        pass(0.05);
        EXPECT_EQ(world.targeting.tgt_fx_on, !playing().empty()) << "else there is the plain ring";
        return playing();
    };
    hear({{"t", "crow"}, {"gid", 8}, {"cid", {8, 2}}, {"pos", {40, 0, 0}}, {"hp", 1}});
    Actor &wolf = mob(), &friendly = pc(5, 60), &villager = *world.actors.crows.find(8);
    EXPECT_THAT(marks_of(&wolf), ElementsAre("add_target_red", "target_arrow_red"));
    int played = world.wfx.fx.played();
    marks_of(&wolf);
    EXPECT_EQ(world.wfx.fx.played(), played) << "the same one again changes nothing";
    EXPECT_THAT(marks_of(&villager), ElementsAre("add_target_blue", "target_arrow_blue"));
    EXPECT_THAT(marks_of(&friendly), ElementsAre("add_target_green", "target_arrow_green"));
    world.targeting.pk_on = true;
    EXPECT_THAT(marks_of(&friendly), ElementsAre("add_target_red", "target_arrow_red"));
    EXPECT_THAT(marks_of(nullptr), IsEmpty());
}

TEST_F(WorldFxTest, special_things_shine_around_those_who_wear_them) {
    effect("halo", {.life = 1, .what = SpriteDef{}});
    effect("petals", {.life = 1, .what = SpriteDef{}});
    table("genfx", R"({"30,3": "halo.egp", "0,1": "petals.egp"})");
    auto wear = [this](const Value& puton) {
        set(me, "puton", puton);
        pass(0.6);
        return playing();
    };
    EXPECT_THAT(wear(Record{{"7", {30, 3}}, {"11", {0, 1}}}), ElementsAre("halo")) << "the second weapon is away";
    EXPECT_THAT(wear(Record{{"7", {30, 3}}, {"5", {0, 1}}}), ElementsAre("petals"));
    EXPECT_THAT(wear(Record{}), IsEmpty());

    pc(5, 10);
    hear({{"t", "pcputon"}, {"id", 5}, {"puton", Record{{"7", {30, 3}}}}});
    pass(0.6);
    EXPECT_THAT(playing(), ElementsAre("halo"));
    world.options.fx_others = false;
    pass(0.6);
    EXPECT_THAT(playing(), IsEmpty());
}

}  // namespace
}  // namespace velkor
