/*
 * Hands server messages to the app and checks what the boxes over the field then say: damage
 * meter, bonus time, surprises, event rates, large words and war board. Apart from the banner
 * test, which calls its part directly, take() brings in a message as JSON, wait() lets time pass,
 * and then the screen, the chat lines or the commands sent are compared. take_lines() empties the
 * lines it returns, so a call whose result is dropped clears the way for the next check. Where a
 * box counts time, the waits are part of the reckoning and can't be changed alone.
 */
#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "engine/os/fake_device.h"
#include "hud/centre_banner.h"
#include "hud/damage_meter.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "windows/win_layer.h"
#include "world/movement.h"

namespace velkor {
namespace {

using testing::HasSubstr;

using BoxesTest = OnTheGreen;

TEST_F(BoxesTest, the_meter_counts_own_blows_fight_by_fight) {
    auto hit = [this](int who, int damage, int flag = 0) {
        take(format(R"({"t":"dmg","gaea":%d,"dmg":%d,"flag":%d,"tcrow":2,"tid":1})", who, damage, flag));
    };
    const DamageMeter& meter = app.part<DamageMeter>();
    // 7 is the player and 8 somebody else, so the 500 are left out, and a blow of 0 isn't counted
    // either. The fight has lasted no time yet but is reckoned as 1.0 second, hence 1,200 a
    // second; the last five seconds give 1200 / 5 = 240.
    hit(7, 1200, 2);
    hit(8, 500);
    hit(7, 0);
    EXPECT_THAT(meter.text(), HasSubstr("DPS  1,200\n5 วินาทีล่าสุด  240\nดาเมจรวม  1,200\nจำนวนครั้ง  1 · สูงสุด 1,200\n"
                                        "คริ/บดขยี้  1 · เวลา 1.0 วิ"));
    // A rest of 7.5 seconds still belongs to the same fight: 1200 + 300 = 1500, and over 7.5
    // seconds that makes 200. The first blow has left the window of five seconds, where 300 / 5 =
    // 60 remains.
    wait(7.5);
    hit(7, 300);
    EXPECT_THAT(meter.text(), HasSubstr("DPS  200\n5 วินาทีล่าสุด  60\nดาเมจรวม  1,500"));
    // 8.5 seconds end the fight, so the next blow starts again from 10 instead of making 1,510.
    // The pause that parts two fights lies between this wait and the one above.
    wait(8.5);
    EXPECT_THAT(meter.text(), HasSubstr("ดาเมจรวม  1,500")) << "it stays until the next fight";
    hit(7, 10);
    EXPECT_THAT(meter.text(), HasSubstr("ดาเมจรวม  10\n"));

    app.hud_actions.open("DPS");
    wait(0.05);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ดาเมจรวม  10\n"));
    auto* box = static_cast<Control*>(Ui::main().root().find("damage meter"));
    // An empty rect in the middle of the screen, widened by 30, stands for the character, whom the
    // box must not cover where it first opens.
    Rect character = Rect{Ui::main().root().size().x / 2, 0.5f * Ui::main().root().size().y, 0, 0}.grown(30);
    EXPECT_FALSE(box->screen_rect().overlaps(character));
    app.phone->edge.put(UpperEdge::METER, {200, 150});
    wait(0.1);
    EXPECT_EQ(box->position(), Vec2(200, 150)) << "it stays where one drags it";
    press("↺");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ดาเมจรวม  0\n"));
    press("✕");
    EXPECT_FALSE(meter.shown());
}

TEST_F(BoxesTest, bonus_time_counts_by_the_server) {
    auto say = [this](std::string_view what, std::string_view more) {
        take(format(R"({"t":"bonus","ev":"%s","on":true,"now":1000000,"play":3600,"bust":1800,"lv0":5,"lv1":20,)"
                    R"("exp":0.5,"item":0.25%s})",
                    what, more));
        wait(0.05);
        return Hand::screen_text();
    };
    take(R"({"t":"land"})");
    wait(1.3);
    EXPECT_THAT(take_sent({"sys"}), testing::ElementsAre(R"({"c":"sys","type":1130,"hex":"07000000","to":"a"})"));

    // 1000000 - 998800 = 1200 seconds have gone since the login, of 3600 to play: 2400 are left,
    // 40:00. With 996000 it is 4000, which is 400 into the 1800 of the bonus itself: 1400 are
    // left, 23:20.
    EXPECT_THAT(say("time", R"(,"login":998800)"), HasSubstr("⏳ โบนัสไทม์ใน 40:00"));
    EXPECT_THAT(say("time", R"(,"login":996000)"), HasSubstr("✨ โบนัสไทม์ทำงาน · 23:20"));
    EXPECT_THAT(say("stop", ""), HasSubstr("⏳ โบนัสไทม์ใน 1:00:00")) << "by the server's clock, without a login";
    take_lines();
    // This login is exactly 3600 seconds back, so all 1800 seconds of the bonus lie ahead, 30:00.
    // The rates come as fractions: 0.5 is +50%, 0.25 is +25%.
    EXPECT_THAT(say("start", R"(,"login":996400)"), HasSubstr("✨ BONUS TIME\nEXP +50% · ไอเทม +25%"));
    EXPECT_THAT(take_lines(), testing::ElementsAre("โบนัสไทม์! EXP +50% · ไอเทม +25% นาน 30:00"));

    // Level 30 lies above lv1, which is 20, so the message that gave 40:00 before now puts up no
    // countdown.
    app.own_character.write({{"level", 30}});
    EXPECT_THAT(say("time", R"(,"login":998800)"), testing::Not(HasSubstr("⏳ โบนัสไทม์ใน")));
    say("end", "");
    EXPECT_THAT(take_lines(), testing::ElementsAre("กิจกรรมโบนัสไทม์จบแล้ว"));
}

TEST_F(BoxesTest, a_surprise_hastens_for_as_long_as_it_says) {
    // Reckoned first, so that usual holds what update_speed() gives and the later comparisons
    // start from there.
    world.movement.update_speed();
    const float usual = player().run_v;
    // p1 is the gain in speed in percent: 50 makes 1.5 times the usual. It ends after the 3
    // seconds of time without any qfactEnd.
    take(R"({"t":"qfact","gaea":7,"type":2,"p1":50,"p2":20,"time":3})");
    EXPECT_THAT(take_lines(), testing::ElementsAre("[กล่อง Q] คลั่ง! เร็ว+โจมตีเร็ว (3 วินาที)"));
    EXPECT_FLOAT_EQ(player().run_v, usual * 1.5f);
    wait(3.2);
    EXPECT_FLOAT_EQ(player().run_v, usual);

    // This one would last 60 seconds, so the return to the usual speed below is the work of
    // qfactEnd. The start and end for 8 in between must leave the player's own effect alone.
    take(R"({"t":"qfact","gaea":7,"type":1,"p1":50,"time":60})");
    take(R"({"t":"qfact","gaea":8,"type":5})");
    take(R"({"t":"qfactEnd","gaea":8})");
    EXPECT_FLOAT_EQ(player().run_v, usual * 1.5f) << "what others do doesn't count";
    take(R"({"t":"qfactEnd","gaea":7})");
    EXPECT_FLOAT_EQ(player().run_v, usual);
    take_lines();
    take(R"({"t":"qfact","gaea":7,"type":99})");
    EXPECT_THAT(take_lines(), testing::ElementsAre("[กล่อง Q] ได้รับผล"));
}

TEST_F(BoxesTest, event_rates_tell_what_is_new) {
    // Without live nothing is announced. The next message repeats exp and adds item, so item alone
    // gets a line.
    take(R"({"t":"gmEvent","ev":{"exp":{"r":1.5}}})");
    EXPECT_THAT(take_lines(), testing::IsEmpty());
    take(R"({"t":"gmEvent","live":true,"ev":{"exp":{"r":1.5},"item":{"r":2.0}}})");
    EXPECT_THAT(take_lines(), testing::ElementsAre("🎉 อีเวนต์ ดรอปไอเทม x2 เริ่มแล้ว (ทั้งเซิร์ฟเวอร์)"));
    wait(0.05);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("✨ EXP x1.5\n🎁 ดรอปไอเทม x2"));
    // item is missing now, which ends it. The words of its start still stand on the screen, so
    // those of its end come up later, within the next five seconds.
    take(R"({"t":"gmEvent","live":true,"ev":{"exp":{"r":1.5}}})");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("🎁 อีเวนต์ ดรอปไอเทม x2 เริ่มแล้ว!"));
    wait(5);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("อีเวนต์ ดรอปไอเทม จบแล้ว"));
    take(R"({"t":"gmEvent","ev":null})");
    wait(0.05);
    EXPECT_FALSE(Hand::find("event rates"));
}

TEST_F(BoxesTest, large_words_wait_for_each_other_but_for_those_that_are_true_only_now) {
    auto& banner = app.part<CentreBanner>();
    banner.show("แผ่วเบา", "", {}, 2);
    banner.show("ตามมา", "", {}, 2);
    wait(0.5);
    EXPECT_THAT(screen(), testing::AllOf(HasSubstr("แผ่วเบา"), testing::Not(HasSubstr("ตามมา"))));
    std::string before = "แผ่วเบา";
    // show_now() takes the place of what stands there, so the counts follow at half a second
    // although each was given 2.
    for (const char* count : {"หนึ่ง", "สอง", "สู้!"}) {
        banner.show_now(count, "", {}, 2);
        wait(0.5);
        EXPECT_THAT(screen(), testing::AllOf(HasSubstr(count), testing::Not(HasSubstr(before))));
        before = count;
    }
    // The last count has 1.5 of its 2 seconds left. After 3 more the words that waited since the
    // beginning are up, with part of their own 2 seconds still to go; a much longer wait would
    // miss them.
    wait(3);
    EXPECT_THAT(screen(), testing::AllOf(HasSubstr("ตามมา"), testing::Not(HasSubstr("สู้!"))));
}

TEST_F(BoxesTest, the_war_board_opens_once_a_round) {
    auto feed = [this](std::string_view lines) {
        take(write_json({{"t", "feed"}, {"kind", "war"}, {"text", lines}}));
        wait(0.05);
    };
    // Among the good rows are some that must not show: a header with one cell too many, a T row
    // that is too short, and one with 9 where the others have 1. The F row waits behind the other
    // tab.
    feed("Z|live\nO|on\nK|7\nS|x|a|b\nH|1|#|ใคร|แต้ม|เกิน\nT|1|1|มะลิ|5 : 2|g\nT|1|2|สั้น\nT|9|1|ไกล|0\nF|0|3|ลมทอง|0 : 1");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("● กำลังรบ · a|b\n#\nใคร\nแต้ม\n1\nมะลิ\n5 : 2\nปิด"));
    EXPECT_THAT(take_sent({"feed"}), testing::ElementsAre(R"({"c":"feed","kind":"war","p":1})"));
    press("คลับ");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("3\nลมทอง\n0 : 1\nยังไม่มีการสังหารในรอบนี้"));
    press("ปิด");
    // K is the round. The board for 7 has been shown already, so the window stays shut; K|8
    // further down opens it by itself again.
    feed("Z|live\nO|on\nK|7");
    EXPECT_FALSE(app.winl.is_open());
    press("⚔ อันดับสงคราม");
    // X|off shuts the board even while its window is open, and takes the button away too. An empty
    // X brings it back.
    feed("X|off\nZ|live");
    EXPECT_TRUE(Hand::find("สกอร์บอร์ดสงครามปิดอยู่"));
    press("ปิด");
    EXPECT_FALSE(Hand::find("⚔ อันดับสงคราม"));
    feed("X|\nZ|live\nO|on\nK|8");
    EXPECT_TRUE(app.winl.is_open());
}

TEST_F(BoxesTest, the_way_to_the_war_board_leaves_the_field_free) {
    FakeDevice device;
    device.phone = true;
    device.dots_per_inch = 320;
    // Countdown, event rates and war feed are all there at once, and quests are added below, so
    // that the button has to find its place in a crowd.
    take(
        R"({"t":"bonus","ev":"time","on":true,"now":1000000,"play":3600,"bust":1800,"lv0":5,"lv1":20,"login":998800})");
    take(R"({"t":"gmEvent","ev":{"exp":{"r":1.5},"item":{"r":2.0}}})");
    take(R"({"t":"feed","kind":"war","text":"Z|live"})");
    for (Vec2 pixels : {Vec2{1280, 720}, Vec2{1600, 720}, Vec2{1366, 768}}) {
        device.screen = pixels;
        Ui::main().resize(pixels);
        // Once without a buff and once with one. The buff must be dropped again, or the next
        // screen size would begin with the one from the last.
        for (bool is_strong : {false, true}) {
            is_strong ? take(R"({"t":"skillhold","crow":0,"id":7,"skill":[3,0],"lv":2,"slot":0})")
                      : app.own_character.drop_all_buffs();
            app.phone->quests.set_text("a\nb");
            pass(1.1);
            Rect way = Hand::find("⚔ อันดับสงคราม")->screen_rect();
            // 0.3 of the height to each side: at 720 that is 216, a square of 432 in the middle.
            Rect field = Rect{pixels.x / 2, pixels.y / 2, 0, 0}.grown(0.3f * pixels.y);
            EXPECT_FALSE(way.overlaps(field)) << pixels.x << ": " << way.x << ' ' << way.y;
        }
    }
}

}  // namespace
}  // namespace velkor
