#include "hud/peace_mode.h"

#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "hud/phone.h"
#include "world/holsters.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char *CALM = R"({"c":"actState","act":4})", *FIGHTS = R"({"c":"actState","act":0})";
constexpr const char* GET_OFF = R"({"c":"vehicle","on":false})";

struct PeaceModeTest : OnTheGreen {
    PeaceModeTest() {
        wait(0.6);
        EXPECT_THAT(said(), ElementsAre(CALM)) << "on every new map";
    }

    std::vector<std::string> said() { return take_sent({"actState", "attack", "skill", "vehicle"}); }
    static std::string blow(int at) { return format(R"({"c":"attack","crow":2,"id":%d,"sel":0})", at); }
    void strike(int at) { net().send(*parse_json(blow(at))); }
    void add_wolf(int number) { take(format(R"({"t":"crow","gid":%d,"cid":[0,1],"pos":[9,0,9],"hp":5})", number)); }
    // The server's answer to the wish to get off.
    void answer(int code, bool rides) {
        take(format(R"({"t":"vehicleFb","fb":%d,"on":%s})", code, rides ? "true" : "false"));
    }
};

TEST_F(PeaceModeTest, weapons_are_out_before_the_first_blow_and_away_when_it_is_over) {
    strike(1);
    strike(1);
    EXPECT_THAT(said(), ElementsAre(FIGHTS, blow(1), blow(1)));
    EXPECT_FALSE(world.holsters.at_peace(player()));

    world.targeting.auto_attack = true;
    wait(25);
    EXPECT_THAT(said(), IsEmpty()) << "it still fights";
    world.targeting.auto_attack = false;
    wait(19);
    EXPECT_THAT(said(), IsEmpty());
    wait(2);
    EXPECT_THAT(said(), ElementsAre(CALM));
    EXPECT_TRUE(world.holsters.at_peace(player()));
    wait(30);
    EXPECT_THAT(said(), IsEmpty());

    app.phone->act("peace", nullptr);
    EXPECT_EQ(toast(), "โหมดต่อสู้");
    app.phone->act("peace", nullptr);
    EXPECT_EQ(toast(), "โหมดสงบ (เก็บอาวุธ)");
    EXPECT_THAT(said(), ElementsAre(FIGHTS, CALM));

    app.own_character.write({{"map", Value{2, 0}}});
    wait(0.6);
    EXPECT_THAT(said(), ElementsAre(CALM)) << "the server forgets it at a gate";
}

TEST_F(PeaceModeTest, a_blow_from_the_saddle_waits_for_the_feet) {
    add_wolf(1);
    add_wolf(2);
    answer(1, true);
    strike(1);
    wait(0.5);
    strike(2);
    EXPECT_THAT(said(), ElementsAre(GET_OFF, blow(1), blow(2))) << "asked once; the blows go nowhere";
    EXPECT_THAT(take_lines(), testing::Contains("ลงจากยานพาหนะเพื่อต่อสู้ (ขี่รถโจมตีไม่ได้เหมือนตัว PC)"));
    world.movement.steered();  // on the way to it
    answer(1, false);
    wait(0.1);
    EXPECT_THAT(said(), IsEmpty());
    wait(0.1);
    EXPECT_THAT(said(), ElementsAre(FIGHTS, blow(2)));
    answer(1, false);
    wait(1);
    EXPECT_THAT(said(), IsEmpty());
}

TEST_F(PeaceModeTest, a_blow_that_nobody_wants_any_more_is_forgotten) {
    auto strike_and_get_off = [&](auto meanwhile) {
        add_wolf(1);
        answer(1, true);
        strike(1);
        answer(0, true);  // not now
        meanwhile();
        said();
        answer(1, false);
        wait(1);
        return said();
    };
    EXPECT_THAT(strike_and_get_off([] { wait(9); }), ElementsAre(FIGHTS, blow(1)));
    EXPECT_THAT(strike_and_get_off([] { wait(11); }), IsEmpty());
    EXPECT_THAT(strike_and_get_off([this] { take(R"({"t":"out","ids":[[2,1]]})"); }), IsEmpty());
    EXPECT_THAT(strike_and_get_off([this] { app.own_character.replace(); }), testing::Not(testing::Contains(blow(1))));
}

}  // namespace
}  // namespace velkor
