#include "core/party.h"
#include "../app/on_the_green.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/os/fake_device.h"
#include "engine/ui/text_field.h"
#include "hud/buff_row.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "items/item_db.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct PartyTest : OnTheGreen {
    void join(int master) {
        tell(format(R"({"t":"party","pid":3,"master":%d,"opt":[5,1,1],)"
                    R"("members":[{"gaea":7,"name":"น้ำผึ้ง"},{"gaea":8,"name":"หมอก"}]})",
                    master));
        take_lines();
    }
};

// ---- dice

struct DiceTest : PartyTest {
    DiceTest() { join(8); }
    void offer(int id, const char* item = "1,18") {
        tell(format(R"({"t":"x45","k":"tenderAdd","id":%d,"item":{"id":[%s],"n":1}})", id, item));
    }
};

TEST_F(DiceTest, one_rolls_or_passes_and_hears_who_got_it) {
    offer(1);
    std::string name(item_db().name_of({1, 18}));
    EXPECT_THAT(take_lines(), ElementsAre("[ปาร์ตี้] 🎲 " + name + " — ทอยเต๋าเพื่อลุ้นรับ"));
    offer(2);
    offer(3);
    EXPECT_THAT(screen(), HasSubstr("1/3 " + name)) << "there are more than he sees";
    EXPECT_FALSE(Hand::find("ทิ้ง")) << "only for who leads";
    press("สละ 1");
    EXPECT_THAT(take_sent({"x45"}), IsEmpty());
    press("ทอย 2");
    EXPECT_THAT(take_sent({"x45"}), ElementsAre(R"({"c":"x45","op":"tender","pid":3,"ids":[2]})"));
    tell(R"({"t":"x45","k":"tenderBid","ids":[2,9],"gaea":7})");
    tell(R"({"t":"x45","k":"tenderBid","ids":[2,3],"gaea":8})");
    EXPECT_THAT(screen(), HasSubstr(name + "  (1)\nทอย\nสละ")) << "the third one";

    take_lines();
    tell(R"({"t":"x45","k":"junk","id":3,"name":"หิน"})");
    EXPECT_THAT(screen(), HasSubstr(name + "  (0)\nสละแล้ว"));
    tell(R"({"t":"x45","k":"tenderFb","id":1,"owner":4294967295})");
    EXPECT_THAT(screen(), HasSubstr(name + "  (2)\nทอยแล้ว"));
    tell(R"({"t":"x45","k":"tenderFb","id":2,"dice":[[5,12],[7,87],[8,40]],"owner":7})");
    EXPECT_THAT(take_lines(), ElementsAre("[ปาร์ตี้] หัวหน้าทิ้ง หิน", "[ปาร์ตี้] 🎲 " + name + ": ไม่มีใครทอย",
                                          "[ปาร์ตี้] 🎲 " + name + " → น้ำผึ้ง ได้ไป (น้ำผึ้ง 87, หมอก 40, สมาชิก 12)"));
    EXPECT_EQ(toast(), "🎉 คุณได้ " + name + "!");
    EXPECT_FALSE(Hand::find("dice rolls"));
}

TEST_F(DiceTest, who_fights_on_rolls_later) {
    offer(1);
    wait(90);
    press("ทอย 1");
    EXPECT_THAT(take_sent({"x45"}), ElementsAre(R"({"c":"x45","op":"tender","pid":3,"ids":[1]})"));
}

TEST_F(DiceTest, who_leads_throws_things_away) {
    offer(1);
    join(7);
    press("ทอย");
    take_sent({"x45"});
    press("ทิ้ง");
    EXPECT_THAT(take_sent({"x45"}), ElementsAre(R"({"c":"x45","op":"junk","pid":3,"id":1})"));
    EXPECT_TRUE(Hand::find("ทอยแล้ว"));
}

TEST_F(DiceTest, rolls_end_with_the_party_and_the_line) {
    offer(1);
    net().ended();
    EXPECT_FALSE(Hand::find("dice rolls")) << "nobody tells who comes back how it ended";
    offer(2);
    tell(R"({"t":"partyDissolve"})");
    EXPECT_FALSE(Hand::find("dice rolls"));
}

TEST_F(PartyTest, one_that_is_gone_can_be_left) {
    join(8);
    app.party.leave();
    tell(R"({"t":"partyError","code":4})");
    EXPECT_TRUE(app.party.joined()) << "it was refused";
    net().ended();
    app.party.leave();
    tell(R"({"t":"partyError","code":4})");
    EXPECT_FALSE(app.party.joined()) << "it has ended meanwhile, and nobody told him";
}

TEST_F(DiceTest, the_box_moves_nobody_and_covers_only_what_can_wait) {
    FakeDevice device;
    device.phone = true;
    device.dots_per_inch = 320;  // of 360 units
    join(7);
    Phone& phone = *app.phone;
    for (Vec2 pixels : {Vec2{1520, 720}, Vec2{1280, 720}, Vec2{2048, 1536}}) {
        device.screen = pixels;
        Ui::main().resize(pixels);
        tell(R"({"t":"skillhold","crow":0,"id":7,"skill":[3,0],"lv":2,"slot":0})");
        tell(R"({"t":"gmEvent","ev":{"exp":{"r":1.5}}})");
        phone.quests.set_text("a\nb");
        pass(1.1);
        std::vector<Rect> before = phone.edge.boxes();
        auto expect_room = [&](const char* when) {
            pass(0.1);
            Rect box = static_cast<Control*>(Ui::main().root().find("dice rolls"))->screen_rect();
            std::vector<Rect> taken{phone.stick.screen_rect(), phone.status.screen_rect(),
                                    phone.first<BuffRow>()->screen_rect(),
                                    Rect{pixels.x / 2, 0.51f * pixels.y, 0, 0}.grown(35 * phone.k)};
            for (const HudPart* part :
                 std::initializer_list<const HudPart*>{&phone.top, &phone.wheel, &phone.toggles, &phone.minimap}) {
                for (const HudHit& hit : part->hits()) {
                    taken.push_back(hit.control->screen_rect());
                }
            }
            if (const Control* card = Hand::find("request")) {
                taken.push_back(card->screen_rect());
            }
            for (const Rect& other : taken) {
                EXPECT_FALSE(box.overlaps(other))
                    << when << ' ' << pixels.x << ": " << box.x << ' ' << box.y << ' ' << box.w << ' ' << box.h;
            }
            std::vector<Rect> boxes = phone.edge.boxes();
            boxes.pop_back();  // the dice
            EXPECT_EQ(boxes, before) << when << ' ' << pixels.x;
            return box;
        };
        offer(1);
        Rect box = expect_room("alone");
        app.notices.toast("ไม่มีเป้าหมายในระยะ");
        pass(0.1);
        EXPECT_FALSE(Hand::find("toast")->screen_rect().overlaps(box)) << pixels.x;
        offer(2);
        press("ทอย 1");
        expect_room("with another one");
        for (const char* button : {"ทอย 2", "ทิ้ง 2"}) {
            EXPECT_TRUE(box.contains(Hand::find(button)->screen_rect().centre())) << button;
        }
        take(R"({"t":"conftAsk","name":"หมอก"})");
        expect_room("with a question");
        app.winl.leave_world();
        tell(R"({"t":"x45","k":"junk","id":1})");
        tell(R"({"t":"x45","k":"junk","id":2})");
        EXPECT_EQ(phone.edge.boxes(), before);
    }
}

// ---- the search for company

struct PartyFinderTest : PartyTest {
    void feed(std::string_view lines) { tell(write_json({{"t", "feed"}, {"kind", "party"}, {"text", lines}})); }
    static TextField& field() { return *Ui::main().root().all<TextField>().back(); }
};

TEST_F(PartyFinderTest, shows_the_page_and_sends_what_was_pressed) {
    app.hud_actions.open("PARTYFIND");
    wait(0.05);
    EXPECT_THAT(take_sent({"feed"}), ElementsAre(R"({"c":"feed","kind":"party","p":0,"m":1})"));
    EXPECT_THAT(screen(), HasSubstr("กำลังโหลด…"));
    feed("S|w|a part of one");
    EXPECT_THAT(screen(), HasSubstr("กำลังโหลด…"));

    const char* page =
        "E|1\r\nS|g|มี 2 กลุ่ม|คืนนี้\nG|ทั้งหมด|all|1\nG||x\nW|y|ล่าไก่|ทุ่ง|เข้าร่วม|join 5|ดู|look 5\n"
        "W|b|ชมรมว่าว||ดู\nP|1/2||next\nI|4\nB|ประกาศ|post\nN|n1|ใหม่|มาก\nJ|55\nJ|x\nR|r|เร็วไป";
    feed(page);
    feed(page);
    EXPECT_THAT(take_lines(), ElementsAre("[ค้นหาปาร์ตี้] ใหม่|มาก", "[ค้นหาปาร์ตี้] ส่งคำเชิญเข้าปาร์ตี้แล้ว", "[ค้นหาปาร์ตี้] เร็วไป",
                                          "[ค้นหาปาร์ตี้] เร็วไป"));
    EXPECT_EQ(take_sent({"partyInvite"})[0], R"({"c":"partyInvite","cha":55,"opt":[1,1,1]})");
    EXPECT_THAT(
        screen(),
        HasSubstr("มี 2 กลุ่ม|คืนนี้\nทั้งหมด\nล่าไก่\nทุ่ง\nเข้าร่วม\nดู\nชมรมว่าว\n1/2\nถัดไป ›\nเร็วไป\nข้อความ / ชื่อปาร์ตี้\nประกาศ"));

    field().set_text("กab");
    field().changed("กab");
    feed(page);
    EXPECT_EQ(field().text(), "กab") << "nothing takes a typed word";
    take_sent({});
    press("เข้าร่วม");
    EXPECT_THAT(take_sent({"feed"}),
                ElementsAre(R"({"c":"feed","kind":"party","p":0,"m":1,"t":"join 5","v":"a16162"})"));
    EXPECT_TRUE(dynamic_cast<Button*>(Hand::find("ประกาศ"))->disabled()) << "until the next page";
    feed("E|1\nS|w|เงียบ");
    press("⟳ รีเฟรช");
    EXPECT_THAT(screen(), HasSubstr("ยังไม่มีประกาศหาปาร์ตี้"));
    EXPECT_THAT(take_sent({"feed"}), ElementsAre(R"({"c":"feed","kind":"party","p":0,"m":1})"));
}

TEST_F(PartyFinderTest, who_is_blocked_or_still_invited_is_not_invited_by_itself) {
    constexpr int CALM = 55, BLOCKED = 56;
    tell(R"({"t":"friends","list":[{"name":"ลม","db":55},{"name":"พายุ","db":56,"flag":-1}]})");
    join(7);
    take_sent({});
    auto invited = [this](int who) {
        feed(format("E|1\nW|y|ล่าไก่|ทุ่ง|ชวน|join 5\nJ|%d", who));
        return !take_sent({"partyInvite"}).empty();
    };
    EXPECT_TRUE(invited(CALM));
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ส่งคำเชิญเข้าปาร์ตี้แล้ว · ลม")));
    for (int who : {CALM, BLOCKED}) {
        EXPECT_FALSE(invited(who)) << who;
    }
    EXPECT_THAT(take_lines(), IsEmpty());
    wait(20);
    EXPECT_TRUE(invited(CALM)) << "he has missed the first one";

    app.hud_actions.open("PARTYFIND");
    wait(0.05);
    press("ชวน");
    EXPECT_TRUE(invited(BLOCKED)) << "the player wants it himself";
}

TEST_F(PartyFinderTest, one_sees_what_one_writes) {
    FakeDevice device;
    device.phone = true;
    device.dots_per_inch = 320;
    device.screen = {1280, 720};
    Ui::main().resize(device.screen);
    app.hud_actions.open("PARTYFIND");
    feed("E|1\nS|w|หนึ่ง\nG|ทั้งหมด|all|1\nW|y|ล่าไก่|ทุ่ง|เข้าร่วม|join 5\nI|9\nB|ประกาศ|post\nR|r|พิมพ์ก่อน");
    Ui::main().set_focus(&field());
    device.keyboard = 380;
    for (int i = 0; i < 3; ++i) {
        app.winl.tick();
        wait(0.02);
    }
    for (const char* what : {"party finder input", "ประกาศ", "พิมพ์ก่อน", "ปิด"}) {
        Rect rect = Hand::find(what)->screen_rect();
        EXPECT_GE(rect.y, 0) << what;
        EXPECT_LE(rect.bottom(), 340) << what;
    }
}

TEST_F(PartyFinderTest, knows_how_many_are_in_the_own_party) {
    app.hud_actions.open("PARTYFIND");
    feed("E|1\nW|y|ล่าไก่|ทุ่ง|เข้าร่วม|join 5");
    join(8);
    EXPECT_THAT(screen(), HasSubstr("ปาร์ตี้ 2 คน"));
    tell(R"({"t":"partyDissolve"})");
    EXPECT_THAT(screen(), HasSubstr("ปาร์ตี้ 1 คน"));
}

TEST_F(PartyFinderTest, asks_as_often_as_the_server_wants) {
    auto of_party = [this](double seconds) {
        sent.clear();
        wait(seconds);
        return std::ranges::count_if(sent, [](const Value& m) { return text(m, "kind") == "party"; });
    };
    EXPECT_EQ(of_party(25), 1);
    feed("E|1\nA|2");
    EXPECT_EQ(of_party(61), 5) << "after 20 seconds, then every ten";
    app.now.world = nullptr;
    EXPECT_EQ(of_party(60), 0) << "not outside the world";
}

}  // namespace
}  // namespace velkor
