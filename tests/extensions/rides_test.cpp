/*
 * Checks the boost of a vehicle and riding as two, with messages in place of a server. The fixture
 * seats the player on a vehicle and puts another player beside him; the tests then send messages,
 * let time pass and compare speed, toasts, the boost button and the commands that went out.
 * Reading those commands also clears them, so each check sees what came since the last.
 */
#include "engine/base/text.h"
#include "extensions/rides/boost.h"
#include "extensions/rides/ride_together.h"
#include "hud/hud_actions.h"
#include "on_the_green.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* WISH = R"({"c":"x42","op":"boost"})";

struct RidesTest : OnTheGreen {
    RidesTest() {
        take(R"({"t":"pc","gaea":8,"id":108,"cls":1,"name":"ฝน","pos":[9,0,9]})");
        wear({1, 1});
        world.actors.player->riding = true;
    }
    void wear(const Value& vehicle) { set(app.own_character.me, "puton", Record{{"13", vehicle}}); }
    std::vector<std::string> said() { return take_sent({"x42"}); }
    // What the player reads when he wants to be faster.
    std::string use() {
        app.hud_actions.open("BOOST");
        return toast();
    }
    static bool has_button() {
        // The button follows the state with a short delay, so time has to pass before looking.
        wait(0.15);
        auto* button = static_cast<Control*>(Ui::main().root().find("boost"));
        return button && button->visible_in_tree();
    }
};

TEST_F(RidesTest, a_booster_hastens_and_rests) {
    EXPECT_TRUE(has_button());
    EXPECT_EQ(use(), "พาหนะนี้ยังไม่ได้ติดตั้งบูสเตอร์ (ใช้การ์ดบูสเตอร์ก่อน)");
    take(R"({"t":"boostLearn","fb":1,"id":3})");
    // Without a booster the wish was turned down here and never went out.
    EXPECT_THAT(said(), IsEmpty());
    use();
    EXPECT_THAT(said(), ElementsAre(WISH));

    // Brings the speed up to date first, so that it can serve as the measure for the boost.
    world.movement.update_speed();
    float usual = player().run_v;
    take(R"({"t":"boostFb","fb":1})");
    EXPECT_FLOAT_EQ(player().run_v, usual * 1.5f);
    EXPECT_EQ(use(), "กำลังบูสต์อยู่");
    // The speed falls back by the game's own clock, before the message of the end comes.
    wait(6.2);
    EXPECT_FLOAT_EQ(player().run_v, usual);
    take(R"({"t":"boostEnd","fb":0})");
    wait(16.8);
    EXPECT_EQ(use(), "บูสต์คูลดาวน์อีก 4 วินาที");
    EXPECT_THAT(said(), IsEmpty());
    // With 1 instead of 0 the message ends the rest, so the next wish goes out at once, though
    // seconds were left.
    take(R"({"t":"boostEnd","fb":1})");
    use();
    EXPECT_THAT(said(), ElementsAre(WISH));
    take(R"({"t":"boostFb","fb":5})");
    EXPECT_EQ(app.part<Boost>().boost_id, 0);

    wear({703, 658});
    EXPECT_FALSE(has_button());
    EXPECT_EQ(use(), "บอร์ดใช้บูสต์ไม่ได้ (ใช้ได้เฉพาะมอเตอร์ไซค์/รถ)");
}

TEST_F(RidesTest, two_ride_together) {
    world.signals.pc_tapped(*world.actors.pcs.find(8));
    press("ชวนนั่งรถ");
    EXPECT_EQ(toast(), "ชวน ฝน นั่งรถ");
    // The first id tells who drives: with 8 there, further down, the player is a passenger and
    // loses the boost button.
    take(R"({"t":"rideActive","on":true,"ids":[0,7]})");
    EXPECT_TRUE(has_button()) << "the own character drives";

    take(R"({"t":"rideAsk","master":8})");
    wait(1);
    EXPECT_THAT(screen(), testing::HasSubstr("ฝน ชวนคุณนั่งรถด้วยกัน"));
    press("ตกลง");
    // Both commands are still there in order, as nothing has asked for them since the start.
    EXPECT_THAT(said(), ElementsAre(R"({"c":"x42","op":"rideInvite","id":8})",
                                    R"({"c":"x42","op":"rideAns","master":8,"ok":true})"));
    take(R"({"t":"rideActive","on":true,"ids":[8,7]})");
    EXPECT_EQ(toast(), "นั่งรถของ ฝน แล้ว");
    EXPECT_FALSE(has_button());
    take(R"({"t":"rideActive","on":false})");
    EXPECT_TRUE(has_button());
}

}  // namespace
}  // namespace velkor
