/*
 * Tests the practice world through its messages, and here and there through its objects. A test
 * lands one or more characters, sends commands as their clients would and waits for messages by
 * name; what it needs of a hero, a monster or a drop it sets directly in the world. Heroes are
 * looked up after landing. The order of waiting matters, since `last` is the message that was
 * heard last and the checks read from it. Most players are put at a far place where nobody else
 * interferes, and channel 4 is used where they are to fight.
 */
#include "gateway/world/world.h"
#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/world/drop.h"
#include "gateway/world/ground.h"
#include "gateway/world/ills.h"
#include "gateway/world/monster.h"
#include "gateway/world/surprise.h"
#include "in_world.h"

#include <gmock/gmock.h>

namespace gateway {
namespace {

using WorldTest = InWorld;

// The kind of target that stands beside a number in commands. Players have 0 there, so a number
// alone doesn't say who is meant.
constexpr int64_t MONSTER = 2;

TEST(Ground, has_its_north_where_messages_have_it) {
    // From the origin to the north, and then to the east.
    auto square = [](float x, float north) {
        // The corners are given with north as negative z, while the questions to the ground below
        // have it positive. That turn is what this test is about.
        float z = -north;
        return std::vector<Vec3>{{x, 0, z},      {x + 10, 0, z},      {x, 0, z - 10},
                                 {x + 10, 0, z}, {x + 10, 0, z - 10}, {x, 0, z - 10}};
    };
    std::vector<Vec3> corners;
    for (const auto& part : {square(0, 0), square(0, 10), square(10, 10)}) {
        corners.insert(corners.end(), part.begin(), part.end());
    }
    Ground ground(corners);
    EXPECT_EQ(ground.nearest({5, 0, 30}), (Vec3{5, 0, 20}));
    // The ground is an L: ten wide and twenty to the north, then ten more to the east in the upper
    // half. A straight line would cut across the missing quarter, so the way bends at the inner
    // corner 10, 10 and then reaches its end. The start isn't part of it.
    std::vector<Vec3> way = ground.path({9, 0, 1}, {19, 0, 11});
    ASSERT_EQ(way.size(), 2u);
    EXPECT_NEAR(distance(way[0], {10, 0, 10}), 0, 0.5);
}

TEST_F(WorldTest, players_see_each_other_come_walk_and_go) {
    land(caller, "lom", {-700, 0, 120});  // where nobody else goes
    Caller other(gateway);
    land(other, "fon", {-680, 0, 120});
    ASSERT_TRUE(caller.hears("pc"));
    EXPECT_EQ(text(caller.last, "name"), "สายฝน");
    int64_t gaea = integer(caller.last, "gaea");

    other.say({{"c", "move"}, {"from", {-680, 0, 120}}, {"to", {-640, 0, 120}}, {"run", true}});
    ASSERT_TRUE(caller.hears("goto"));
    EXPECT_EQ(write_json(caller.last),
              format(R"({"t":"goto","gaea":%d,"pos":[-680,0,120],"tar":[-640,0,120],"act":1})", gaea));
    // He is somewhere between -680 and -640 and claims to be at 900. The gateway answers with a
    // place of its own, which still has to be on the negative side.
    other.answer({{"c", "move"}, {"from", {900, 0, 0}}, {"to", {900, 0, 0}}}, "jump");
    EXPECT_LT(as_real(at(at(other.last, "pos"), size_t(0))), 0) << "nobody is that fast";

    other.say({{"c", "actState"}, {"act", 4}});
    ASSERT_TRUE(caller.hears("movestate"));
    // The line is cut without a farewell. The others hear "out" with the pair of kind and number,
    // 0 for a player.
    gateway.player("fon")->line.close(1000);
    ASSERT_TRUE(caller.hears("out"));
    EXPECT_EQ(write_json(at(at(caller.last, "ids"), size_t(0))), format("[0,%d]", gaea));
    land(other, "fon", {-680, 0, 120});
    ASSERT_TRUE(caller.hears("pc"));
    EXPECT_EQ(integer(caller.last, "act"), 4) << "who comes back doesn't say again that he is at peace";
}

TEST_F(WorldTest, a_monster_dies_leaves_something_and_comes_back) {
    land(caller, "lom", {520, 0, -60});
    Value foe = monster(caller);
    Value gid = at(foe, "gid");
    int64_t known = as_integer(at(character("lom")["exp"], size_t(0)));
    caller.say({{"c", "move"}, {"from", {520, 0, -60}}, {"to", at(foe, "pos")}, {"run", true}});
    // The blows go on beside the test. Player and target are parameters and not captures, because
    // parameters are kept with the coroutine, while the lambda itself is gone after this
    // statement.
    Life life;
    life.start([](Caller& player, Value target) -> Task<> {
        while (true) {
            co_await seconds(0.5);
            player.say({{"c", "attack"}, {"crow", MONSTER}, {"id", target}, {"sel", 0}});
        }
    }(caller, gid));
    ASSERT_TRUE(caller.hears("mydmg"));
    EXPECT_EQ(at(caller.last, "tid"), gid);
    ASSERT_TRUE(caller.hears("exp"));
    // The attack must stop here, or it would also wear down the monster that comes back under the
    // same number.
    life.cut();
    EXPECT_GT(integer(caller.last, "exp"), known);

    // Passes over other monsters until the same number appears again. It ends as well when nothing
    // more is heard, hence the check after it.
    while (caller.hears("crow") && at(caller.last, "gid") != gid) {
    }
    EXPECT_EQ(at(caller.last, "gid"), gid);
    EXPECT_GT(integer(caller.last, "hp"), 0);
}

TEST_F(WorldTest, boxes_surprise_whoever_picks_them_up) {
    constexpr int FAST_FEET = 1;
    pack("lom", {});
    land(caller, "lom", {-700, 0, 120});
    Hero& hero = *gateway.world().hero(text(character("lom"), "name"));
    // The box is laid right at his feet, so he can pick it up without walking.
    auto& box = hero.area->add<Drop>(hero.place, Record{{"id", {9, 1}}, {"n", 1}});
    ASSERT_TRUE(caller.hears("drop"));
    caller.answer({{"c", "pickup"}, {"crow", int(Thing::ITEM)}, {"id", box.number}}, "qfact");
    EXPECT_EQ(integer(caller.last, "type"), FAST_FEET);
    EXPECT_EQ(integer(caller.last, "gaea"), hero.number);
    // The bag was emptied at the start, so this shows that the box took effect at once and wasn't
    // put away.
    EXPECT_TRUE(list(character("lom"), "bag").empty());
}

TEST_F(WorldTest, a_new_surprise_ends_the_last_one) {
    land(caller, "lom", {-700, 0, 120});
    Hero& hero = *gateway.world().hero(text(character("lom"), "name"));
    const Value hard_fist{9, 3}, lucky{9, 6};
    open_surprise(hero, hard_fist);
    ASSERT_TRUE(caller.hears("qfact"));
    EXPECT_GT(hero.strong_until, now());
    // The end of the old effect is heard before the beginning of the new one. The hero's times
    // agree: the strength lies in the past, the luck in the future.
    open_surprise(hero, lucky);
    ASSERT_TRUE(caller.hears("qfactEnd"));
    EXPECT_TRUE(caller.hears("qfact"));
    EXPECT_LT(hero.strong_until, now());
    EXPECT_GT(hero.lucky_until, now());
}

TEST_F(WorldTest, who_is_stunned_stays_until_he_is_cured) {
    constexpr int STUNNED = 2;
    land(caller, "lom", {-700, 0, 120});
    Hero& hero = *gateway.world().hero(text(character("lom"), "name"));
    const Value stump{0, 8};
    auto& foe = hero.area->add<Monster>(stump, hero.place + Vec3{5, 0, 0});
    // Which ill he gets is left to chance, so it is tried until the stun has come.
    while (now() >= hero.stunned_until) {
        leave_ill(hero, foe, stump);  // or it pushes him
    }
    foe.hp = 0;  // or it does so again
    ASSERT_TRUE(caller.hears("blow"));
    EXPECT_EQ(integer(caller.last, "blow"), STUNNED);
    // Taken only now, since the pushes above may have moved him.
    const Vec3 here = hero.place;
    auto walk = [&] {
        caller.say({{"c", "move"}, {"from", triple(here)}, {"to", triple(here + Vec3{40, 0, 0})}, {"run", true}});
        wait(0.5);
    };
    walk();
    EXPECT_EQ(hero.place, here);
    // The same walk as before, so the cure alone makes the difference.
    cure(hero);
    ASSERT_TRUE(caller.hears("blowCure"));
    walk();
    EXPECT_GT(hero.place.x, here.x);
}

TEST_F(WorldTest, skills_cost_and_cool_down) {
    land(caller, "lom", {520, 0, -60});
    Value foe = monster(caller);
    // The target is named twice, once as the one aimed at and once in the list of those who are
    // hit.
    auto use = [&](int mid, const Value& at_whom) {
        return Value{{"c", "skill"},     {"mid", mid},     {"sid", 0},
                     {"tcrow", MONSTER}, {"tid", at_whom}, {"tars", List{{MONSTER, at_whom}}}};
    };
    caller.say({{"c", "move"}, {"from", {520, 0, -60}}, {"to", at(foe, "pos")}, {"run", true}});
    wait(1.5);
    // The refusals differ: 1 for a skill of another class, 2 for one used again too soon. 0 means
    // that it was accepted, which is what starts the wait for the next use.
    EXPECT_EQ(integer(caller.answer(use(30, at(foe, "gid")), "skillfb"), "fb"), 1) << "of another class";
    EXPECT_EQ(integer(caller.answer(use(4, at(foe, "gid")), "skillfb"), "fb"), 0);
    EXPECT_EQ(integer(caller.answer(use(4, at(foe, "gid")), "skillfb"), "fb"), 2);
    EXPECT_TRUE(caller.hears("skillfact"));
    Value wake{{"c", "skill"}, {"mid", 14}, {"sid", 9}, {"tars", List{{0, gaea_of(character("lom"))}}}};
    EXPECT_GT(integer(caller.answer(wake, "skillfb"), "fb"), 0) << "nobody is dead";
}

TEST_F(WorldTest, players_hit_each_other_only_where_fights_are_wanted) {
    // The same five blows are struck on both channels, and only on channel 4 may the other be
    // hurt. `other` is made anew in each round, so what he heard in the first doesn't count in the
    // second.
    for (int channel : {1, 4}) {
        Caller other(gateway);
        land(caller, "lom", {-700, 0, 120}, channel);
        land(other, "fon", {-695, 0, 120}, channel);
        for (int i = 0; i < 5; ++i) {
            caller.say({{"c", "attack"}, {"crow", 0}, {"id", gaea_of(character("fon"))}, {"sel", 0}});
            wait(0.5);
        }
        bool hit = std::ranges::any_of(other.heard, [](const Value& m) { return text(m, "t") == "dmg"; });
        EXPECT_EQ(hit, channel == 4);
    }
}

TEST_F(WorldTest, a_skill_that_falls_after_the_fight_neither_hurts_nor_heals) {
    Caller other(gateway);
    land(caller, "lom", {-700, 0, 120});
    land(other, "fon", {-695, 0, 120});
    int64_t foe = gaea_of(character("fon"));
    // The sides make them enemies while the skill is accepted. Then the fight may end before the
    // skill falls, and the second of waiting gives it time to do so. Messages are cleared first,
    // so that only this skill is counted.
    auto is_struck = [&](bool fight_goes_on) {
        Hero &one = *gateway.world().hero("ลมหนาว"), &another = *gateway.world().hero("สายฝน");
        one.side = 1;
        another.side = 2;
        other.heard.clear();
        caller.answer({{"c", "skill"}, {"mid", 4}, {"sid", 0}, {"tars", List{{0, foe}}}}, "skillfb");
        EXPECT_EQ(integer(caller.last, "fb"), 0);
        one.side = fight_goes_on ? 1 : 0;
        wait(1);
        // Without this the second use could be refused as too early, and the test would prove
        // nothing about the end of the fight.
        one.ready.clear();
        return !said(other, "skillfact").is_null();
    };
    EXPECT_TRUE(is_struck(true));
    EXPECT_FALSE(is_struck(false));
}

TEST_F(WorldTest, a_vehicle_takes_a_booster_and_a_guest) {
    Caller other(gateway);
    character("lom")["puton"] = Record{{"13", {1, 1}}};
    pack("lom", {{{"x", 0}, {"y", 0}, {"id", {200, 63}}, {"n", 1}}});
    land(caller, "lom", {-700, 0, 120});
    land(other, "fon", {-695, 0, 120});
    // The answers used here: 4 when he isn't driving, 5 when he drives but has no booster, 1 when
    // it works and 7 when it is asked for again at once.
    auto boost = [this] { return integer(caller.answer({{"c", "x42"}, {"op", "boost"}}, "boostFb"), "fb"); };
    EXPECT_EQ(boost(), 4) << "it stands";
    caller.answer({{"c", "vehicle"}, {"on", true}}, "vehicleFb");
    EXPECT_EQ(boost(), 5);
    const Hero& driver = *gateway.world().hero(text(character("lom"), "name"));
    caller.say({{"c", "move"}, {"from", {-700, 0, 120}}, {"to", {-500, 0, 120}}, {"run", true}});
    wait(2);
    // In two seconds he must get further than one and a half times what his feet would do.
    EXPECT_GT(driver.place.x, -700 + 2 * 1.5 * walking_speed(driver.class_bit(), true)) << "faster than on foot";
    // Back to where the guest is standing, before he is invited.
    caller.say({{"c", "move"}, {"from", triple(driver.place)}, {"to", {-700, 0, 120}}, {"run", true}});
    wait(3);
    caller.answer({{"c", "invUse"}, {"kind", "bikeboost"}, {"x", 0}, {"y", 0}}, "boostLearn");
    EXPECT_EQ(boost(), 1);
    EXPECT_EQ(boost(), 7);

    caller.say({{"c", "x42"}, {"op", "rideInvite"}, {"id", gaea_of(character("fon"))}});
    ASSERT_TRUE(other.hears("rideAsk"));
    Value driving = at(other.last, "master");
    other.say({{"c", "move"}, {"from", {-695, 0, 120}}, {"to", {-600, 0, 120}}, {"run", true}});
    other.answer({{"c", "x42"}, {"op", "rideAns"}, {"master", driving}, {"ok", true}}, "rideActive");
    EXPECT_TRUE(truth(other.last, "on"));
    const Hero& guest = *gateway.world().hero(text(character("fon"), "name"));
    // His client still reports its own steps after he sat down. That must not put him off the
    // vehicle.
    other.say({{"c", "move"}, {"from", triple(guest.place)}, {"to", triple(guest.place)}});
    wait(2);
    EXPECT_TRUE(said(other, "rideActive").is_null()) << "he sits, though he was walking when he agreed";
    // When the driver gets off, the guest has to get off too.
    caller.say({{"c", "vehicle"}, {"on", false}});
    ASSERT_TRUE(other.hears("rideActive"));
    EXPECT_FALSE(truth(other.last, "on"));
}

TEST_F(WorldTest, parts_move_between_bag_and_vehicle) {
    character("lom")["puton"] = Record{{"13", {1, 1}}};
    pack("lom", {{{"x", 0}, {"y", 0}, {"id", {704, 15}}, {"n", 1}}});
    land(caller, "lom", {-700, 0, 120});
    auto ask = [this](const char* op, int suit) {
        return answers(caller, {{"c", "x44"}, {"op", op}, {"suit", suit}, {"x", 0}, {"y", 0}});
    };
    // A part fits only its own place: the item numbered 15 is refused at 16 with 2 and taken at 15
    // with 1. The refusal brings no invdel, so the part is still in the bag for the next try.
    EXPECT_EQ(ask("vehSlotTo", 16), "x44");
    EXPECT_EQ(integer(said(caller, "x44"), "fb"), 2) << "a wheel is no exhaust";
    EXPECT_EQ(ask("vehSlotTo", 15), "invdel x44");
    EXPECT_EQ(integer(said(caller, "x44"), "fb"), 1);
    EXPECT_EQ(ask("vehSlotRm", 15), "invadd x44");
    EXPECT_EQ(ask("vehSlotRm", 15), "");
    // One part after all the moving: it was neither lost nor doubled.
    EXPECT_EQ(list(character("lom"), "bag").size(), 1u);
}

TEST_F(WorldTest, who_strikes_first_is_less_good_and_may_be_struck_back) {
    Caller other(gateway);
    land(caller, "lom", {-700, 0, 120}, 4);
    land(other, "fon", {-695, 0, 120}, 4);
    auto strike = [this](Caller& by, const char* whom) {
        by.say({{"c", "attack"}, {"crow", 0}, {"id", gaea_of(character(whom))}, {"sel", 0}});
    };
    // Different sides stand for a match or a war, 0 for both means that there is none.
    auto fight_for = [this](int64_t one, int64_t another) {
        gateway.world().hero("ลมหนาว")->side = one;
        gateway.world().hero("สายฝน")->side = another;
    };
    fight_for(1, 2);
    strike(caller, "fon");
    wait(0.6);
    EXPECT_EQ(integer(character("lom"), "bright"), 0) << "in a match or a war that is fair";
    fight_for(0, 0);
    strike(caller, "fon");
    ASSERT_TRUE(other.hears("pkAdd"));
    EXPECT_TRUE(same(at(other.last, "cha"), character("lom")["id"]));
    ASSERT_TRUE(caller.hears("bright"));
    EXPECT_EQ(integer(caller.last, "v"), -5);
    // First the one who was struck hits back, then the first goes on. A blow need not hurt at
    // once, so each has up to twenty tries, half a second apart.
    for (const auto& [by, whom, struck] : {std::tuple(&other, "lom", &caller), {&caller, "fon", &other}}) {
        auto is_hit = [](const Value& m) { return text(m, "t") == "dmg"; };
        for (int i = 0; i < 20 && std::ranges::none_of(struck->heard, is_hit); ++i) {
            strike(*by, whom);
            wait(0.5);
        }
        ASSERT_TRUE(struck->hears("dmg"));
    }
    EXPECT_EQ(integer(character("lom"), "bright"), -5) << "once for the whole quarrel";
    // Striking back cost nothing, and the later blows of the first player took nothing more from
    // him.
    EXPECT_EQ(integer(character("fon"), "bright"), 0);
}

TEST_F(WorldTest, two_players_join_in_a_party_and_part_in_a_duel) {
    Caller other(gateway);
    land(caller, "lom", {-700, 0, 120});
    land(other, "fon", {-695, 0, 120});
    int64_t me = gaea_of(character("lom")), friendly = gaea_of(character("fon"));
    caller.say({{"c", "partyInvite"}, {"cha", character("fon")["id"]}, {"opt", {1, 2, 1}}});
    ASSERT_TRUE(other.hears("partyInvite"));
    // The invitation goes back whole as it was heard, so nothing else may be waited for in
    // between.
    other.answer({{"c", "partyAnswer"}, {"ans", 0}, {"inv", other.last}}, "party");
    EXPECT_EQ(list(other.last, "members").size(), 2u);
    EXPECT_EQ(integer(other.last, "master"), me);
    ASSERT_TRUE(caller.hears("partyAdd"));
    // The lead passes to the guest, who may then send the founder away. One alone is no party, so
    // it is dissolved.
    caller.answer({{"c", "x45"}, {"op", "partyAuth"}, {"gaea", friendly}}, "partyMaster");
    other.answer({{"c", "partyLeave"}, {"gaea", me}}, "partyDissolve");

    caller.say({{"c", "confront"}, {"id", friendly}});
    ASSERT_TRUE(other.hears("conftAsk"));
    other.answer({{"c", "confrontAns"}, {"ok", true}}, "conftStart");
    EXPECT_EQ(integer(other.last, "tar"), me);
    other.answer({{"c", "confront"}, {"id", me}}, "conftFb");
    EXPECT_EQ(integer(other.last, "fb"), 7) << "one at a time";
    // Between the agreement and the fight there is a pause, and the blows begin only after it.
    ASSERT_TRUE(other.hears("conftFight"));
    Life life;
    life.start([](Caller& player, int64_t target) -> Task<> {
        while (true) {
            player.say({{"c", "attack"}, {"crow", 0}, {"id", target}, {"sel", 0}});
            co_await seconds(0.3);
        }
    }(caller, friendly));
    // The loser hears 2 as the reason, the winner 1.
    ASSERT_TRUE(other.hears("conftEnd"));
    EXPECT_EQ(integer(other.last, "why"), 2);
    ASSERT_TRUE(caller.hears("conftEnd"));
    EXPECT_EQ(integer(caller.last, "why"), 1);
    // The attacks still go on during this second. With the duel over, they must bring neither
    // death nor a quarrel.
    wait(1);
    for (std::string_view sequel : {"dead", "pkAdd"}) {
        EXPECT_TRUE(said(other, sequel).is_null()) << "the last blow fell when all was over: " << sequel;
    }
}

TEST_F(WorldTest, a_party_waits_a_while_for_who_was_lost) {
    Caller other(gateway), third(gateway);
    land(caller, "lom", {-700, 0, 120});
    land(other, "fon", {-695, 0, 120});
    land(third, "dao", {-690, 0, 120});
    for (Caller* guest : {&other, &third}) {
        caller.say(
            {{"c", "partyInvite"}, {"cha", character(guest == &other ? "fon" : "dao")["id"]}, {"opt", {1, 1, 1}}});
        ASSERT_TRUE(guest->hears("partyInvite"));
        guest->answer({{"c", "partyAnswer"}, {"ans", 0}, {"inv", guest->last}}, "party");
    }
    // He lands again without having left the party, and is told of it as it was.
    land(caller, "lom", {-700, 0, 120});
    ASSERT_TRUE(caller.hears("party")) << "he was back soon";
    other.heard.clear();
    gateway.player("lom")->line.close(1000);
    // Longer than the party waits. Then he is taken out, and the lead goes to the guest who joined
    // first.
    wait(35);
    EXPECT_EQ(integer(said(other, "partyDel"), "gaea"), gaea_of(character("lom")));
    EXPECT_EQ(integer(said(other, "partyMaster"), "master"), gaea_of(character("fon")));
    land(caller, "lom", {-700, 0, 120});
    EXPECT_TRUE(caller.hears("partyDissolve")) << "his client still shows it";
}

TEST_F(WorldTest, gates_lead_to_the_forest_and_back) {
    land(caller, "lom", {900, 0, 965});
    caller.answer({{"c", "gate"}, {"id", 1}, {"index", 0}}, "gateout");
    EXPECT_EQ(write_json(at(caller.last, "map")), "[2,0]");
    // The journey ends only when the client says that it has landed; the gate back is used after
    // that.
    caller.answer({{"c", "landin"}}, "mystate");
    // This try is made far from the gate. After four seconds of walking towards it the same
    // command leads back.
    caller.say({{"c", "gate"}, {"id", 2}, {"index", 0}});
    caller.say({{"c", "move"}, {"from", at(character("lom"), "pos")}, {"to", {0, 0, -880}}, {"run", true}});
    wait(4);
    caller.answer({{"c", "gate"}, {"id", 2}, {"index", 0}}, "gateout");
    EXPECT_EQ(write_json(at(caller.last, "map")), "[1,0]");
}

TEST_F(WorldTest, the_dead_come_back_where_the_map_begins) {
    // With one point of health left, the first blow that hurts is enough.
    character("dao")["hp"] = {1, 100};
    character("dao")["level"] = 1;
    land(caller, "dao", {780, 0, -120});
    ASSERT_TRUE(caller.hears("dead")) << "roosters have a temper";
    EXPECT_EQ(integer(caller.answer({{"c", "resurrect"}, {"type", 4}}, "resFb"), "result"), 2);
    Value risen = caller.answer({{"c", "resurrect"}, {"type", 1}}, "resurrect");
    EXPECT_EQ(write_json(at(risen, "pos")), "[0,0,-70]");

    Hero& hero = *gateway.world().hero(text(character("dao"), "name"));
    // Dead again, but moved by the world itself: the place given here counts, not the beginning of
    // the map.
    hero.hp = 0;
    gateway.world().send_to(hero, {2, 0}, {10, 0, 20});
    EXPECT_EQ(write_json(character("dao")["pos"]), "[10,0,20]") << "unless they are taken elsewhere";
}

}  // namespace
}  // namespace gateway
