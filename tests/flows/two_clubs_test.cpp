// Two players at one server, with one club or two: what one of them does reaches the other. The first one has the whole
// client and a finger, the second one says his lines.
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "gateway/world/world.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "play/clubs/club.h"
#include "play/clubs/club_marks.h"
#include "play/clubs/club_wars.h"
#include "rivals.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/skills.h"

namespace velkor {
namespace {

struct TwoPlayers : Rivals {
    TwoPlayers() : Rivals("สายฝน") { come(other, "fon"); }

    void come(gateway::Caller& player, const std::string& account) {
        Record& theirs = gateway.accounts.find(account)->characters.front();
        theirs["map"] = {1, 0};
        theirs["pos"] = {60, 0, -30};
        gateway.accounts.find(account)->pass2.reset();
        player.enter(account, "&ch=1");
        player.answer({{"c", "join"}, {"id", theirs["id"]}, {"pass2", ""}}, "me");
        player.answer({{"c", "landin"}}, "mystate");
    }

    // The next message with this kind or type that reaches the other one. What came before it is forgotten.
    Task<Value> other_hears(std::string_view kind) { return hears(other, kind); }
    static Task<Value> hears(gateway::Caller& player, std::string_view kind) {
        auto find = [&player, kind] {
            return std::ranges::find_if(
                player.heard, [kind](const Value& m) { return text(m, "k") == kind || text(m, "t") == kind; });
        };
        co_await until([&] { return find() != player.heard.end(); });
        auto found = find();
        if (found == player.heard.end()) {
            ADD_FAILURE() << "he never heard of " << kind;
            co_return nullptr;
        }
        Value message = *found;
        player.heard.erase(player.heard.begin(), found + 1);
        co_return message;
    }

    gateway::Caller other{gateway};
};

TEST_F(TwoPlayers, a_skill_wakes_a_fallen_friend) {
    character()["skills"].as_array().push_back({14, 9, 0});
    play([](TwoPlayers& t) -> Task<> {
        co_await t.enter();
        gateway::Hero& me = *t.gateway.world().hero(t.app->own_character.name());
        gateway::Hero& friendly = *t.gateway.world().hero("สายฝน");
        t.other.say({{"c", "partyInvite"}, {"cha", me.character["id"]}, {"opt", {1, 1, 1}}});
        co_await t.hand.press("ตกลง");
        co_await until([&t] { return t.app->party.joined(); });
        friendly.lose(friendly.hp, me);
        co_await until([&t] { return t.rival()->dead; });
        t.world().skills.use_skill("14,9");
        co_await t.other_hears("resurrect");
        co_await until([&t] { return !t.rival()->dead; });
    }(*this));
}

TEST_F(TwoPlayers, one_is_invited_into_the_others_club_and_removed_again) {
    play([](TwoPlayers& t) -> Task<> {
        co_await t.enter();
        const auto& club = t.app->part<Club>();
        net().send({{"c", "clubNew"}, {"npc", 1}, {"name", "ว่าวลม"}});
        co_await until([&] { return club.leads() && t.rival(); });
        co_await t.tap_on(t.rival());
        co_await t.hand.press("ชวนเข้าคลับ");
        EXPECT_EQ(text(co_await t.other_hears("clubAsk"), "club"), "ว่าวลม");
        t.other.say({{"c", "clubAnswer"}, {"ok", true}});
        t.app->hud_actions.open("MENU_GUILD_BUTTON");
        co_await t.hand.see("● สายฝน");
        auto is_he = [](const auto& member) { return text(member.second, "name") == "สายฝน"; };
        auto he = std::ranges::find_if(club.members, is_he);
        co_await t.hand.press(format("member %d เตะ", he->first));
        co_await t.hand.press("ยืนยัน");
        co_await t.other_hears("clubDel");
        co_await until([&] { return std::ranges::none_of(club.members, is_he); });
    }(*this));
}

TEST_F(TwoPlayers, whoever_is_pestered_walks_on_and_has_peace_after_a_no) {
    play([](TwoPlayers& t) -> Task<> {
        co_await t.enter();
        const WinLayer& winl = t.app->winl;
        auto pester = [&t, cha = t.character()["id"], here = t.app->own_character.gaea()](int times) {
            while (times-- > 0) {
                t.other.say({{"c", "partyInvite"}, {"cha", cha}, {"opt", {1, 1, 1}}});
                t.other.say({{"c", "x43"}, {"op", "gcInvite"}, {"db", cha}});
                t.other.say({{"c", "tradeReq"}, {"id", here}});
                t.other.say({{"c", "confront"}, {"id", here}});
                t.other.say({{"c", "friendAdd"}, {"name", "ลมหนาว"}});
            }
        };
        pester(30);
        co_await until([&] { return winl.asks(); });
        Vec3 before = t.world().actors.player->position();
        const WalkStick& stick = t.app->phone->stick;
        Finger thumb([](InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); });
        thumb.press(stick.centre_on_screen());
        thumb.move({-stick.radius_on_screen(), 0});  // where nothing stands in the way
        co_await seconds(1.5);
        thumb.lift();
        EXPECT_GT(flat(before, t.world().actors.player->position()), 20);

        co_await t.hand.press("ปฏิเสธ");
        co_await t.hand.press("ปฏิเสธ");
        EXPECT_FALSE(winl.asks()) << Hand::screen_text();
        pester(1);
        co_await seconds(1);
        EXPECT_FALSE(winl.asks()) << Hand::screen_text();
    }(*this));
}

struct TwoClubs : TwoPlayers {
    TwoClubs() {
        other.answer({{"c", "clubNew"}, {"npc", 1}, {"name", "สายรุ้ง"}}, "clubNewFb");
        EXPECT_EQ(integer(other.last, "fb"), 1);
    }
};

TEST_F(TwoClubs, talk_see_each_others_marks_fight_and_make_peace) {
    play([](TwoClubs& t) -> Task<> {
        co_await t.enter();
        const auto& club = t.app->part<Club>();
        const auto& wars = t.app->part<ClubWars>();
        net().send({{"c", "clubNew"}, {"npc", 1}, {"name", "ว่าวลม"}});
        co_await until([&] { return club.leads(); });

        t.app->hud_actions.open("MENU_GUILD_BUTTON");
        co_await t.hand.press("⚙ จัดการคลับ / สงคราม / พันธมิตร");
        co_await t.hand.press("⚙ จัดการ");
        co_await t.hand.press("preset หัวใจ");
        co_await t.hand.press("บันทึกโลโก้");
        co_await t.hand.see("ใช้โลโก้นี้เป็นโลโก้คลับ");
        co_await t.hand.press("บันทึกโลโก้");
        for (Value plate; integer(plate, "markVer") != 1;) {
            plate = co_await t.other_hears("pcClub");
            if (plate.is_null()) {
                co_return;
            }
        }
        t.other.say({{"c", "clubMark"}, {"id", club.id()}});
        Value mark = co_await t.other_hears("clubMark");
        const MarkPixels* drawn = t.app->part<ClubMarks>().mark_image(club.id());
        EXPECT_TRUE(drawn && read_mark(text(mark, "argb")) == *drawn) << "he sees what was drawn";
        t.app->winl.close();

        t.other.say({{"c", "chat"}, {"type", 2}, {"text", "สวยจัง มารบกันไหม"}});
        co_await t.hand.see("สายฝน: สวยจัง มารบกันไหม");
        co_await t.hand.press("💬 แชท");
        co_await t.hand.type("chat_line", "มาเลย");
        co_await t.hand.press("ส่ง");
        EXPECT_EQ(text(co_await t.other_hears("chat"), "text"), "มาเลย");
        co_await t.hand.press("✕");
        co_await t.tap_on(t.rival());
        co_await t.hand.press("ท้าดวลแบบคลับแบทเทิล");
        co_await t.hand.press("30 นาที");
        Value challenge = co_await t.other_hears("battleAsk");
        EXPECT_EQ(text(challenge, "club"), "ว่าวลม");
        t.other.say({{"c", "x43"}, {"op", "battleAns"}, {"db", at(challenge, "db")}, {"ok", true}, {"ally", 0}});
        co_await until([&] { return wars.battles.size() == 1; });
        co_await t.strike_until([&] { return wars.battles.front().kill == 1; });
        Value point = co_await t.other_hears("battlePt");
        EXPECT_FALSE(truth(point, "kill")) << "for him it is a loss";

        t.app->hud_actions.open("MENU_GUILD_BUTTON");
        co_await t.hand.press("⚙ จัดการคลับ / สงคราม / พันธมิตร");
        co_await t.hand.press("⚔ สงคราม 1");
        co_await t.hand.press("ขอสงบศึก");
        co_await t.hand.press("ส่งคำขอสงบศึก");
        Value peace = co_await t.other_hears("armAsk");
        t.other.say({{"c", "x43"},
                     {"op", "armAns"},
                     {"club", at(peace, "club")},
                     {"req", at(peace, "req")},
                     {"ok", true},
                     {"ally", 0}});
        co_await t.hand.see("ตอนนี้ไม่มีสงครามคลับ");
        co_await t.other_hears("battleOver");
        EXPECT_TRUE(wars.battles.empty());
    }(*this));
}

}  // namespace
}  // namespace velkor
