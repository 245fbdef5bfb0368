// A club from its first day to its last, as its master lives it.
#include "play/clubs/club.h"
#include "hud/hud_actions.h"
#include "models/plate_marks.h"
#include "play/clubs/club_marks.h"
#include "play/clubs/club_wars.h"
#include "rivals.h"
#include "windows/win_layer.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct ClubFlow : Rivals {
    ClubFlow() : Rivals("ต้นกล้า") {}
};

TEST_F(ClubFlow, a_club_is_founded_gets_a_mark_fights_a_war_and_ends) {
    play([](ClubFlow& t) -> Task<> {
        co_await t.enter();
        const auto& club = t.app->part<Club>();
        const auto& wars = t.app->part<ClubWars>();
        net().send({{"c", "clubNew"}, {"npc", 1}, {"name", "ว่าวลม"}});
        co_await until([&] { return club.leads(); });

        t.app->hud_actions.open("MENU_GUILD_BUTTON");
        co_await t.hand.press("⚙ จัดการคลับ / สงคราม / พันธมิตร");
        co_await t.hand.press("⚙ จัดการ");
        co_await t.hand.press("preset หัวใจ");
        co_await t.hand.press("mark canvas");
        co_await t.hand.press("บันทึกโลโก้");
        co_await t.hand.see("ใช้โลโก้นี้เป็นโลโก้คลับ");
        co_await t.hand.press("บันทึกโลโก้");
        auto& marks = t.app->part<ClubMarks>();
        co_await until([&] { return marks.mark_image(club.id()) != nullptr; });
        EXPECT_EQ((*marks.mark_image(club.id()))[0], 0x2a1622U);
        EXPECT_TRUE(t.world().actors.player->attached<PlateMarks>().club_mark) << "it stands over his head";
        t.app->winl.close();

        co_await until([&] { return bool(t.rival()); });
        co_await t.tap_on(t.rival());
        co_await t.hand.press("ท้าดวลแบบคลับแบทเทิล");
        co_await t.hand.press("30 นาที");
        co_await until([&] { return wars.battles.size() == 1; });
        co_await t.strike_until([&] { return wars.battles.front().kill == 1; });

        t.app->hud_actions.open("MENU_GUILD_BUTTON");
        co_await t.hand.press("⚙ จัดการคลับ / สงคราม / พันธมิตร");
        co_await t.hand.press("⚔ สงคราม 1");
        co_await t.hand.see("ฆ่า 1 ตาย 0");
        co_await t.hand.press("ยอมแพ้");
        co_await t.hand.see("คลับเราจะถูกนับเป็นฝ่ายแพ้");
        co_await t.hand.press("ยอมแพ้");
        co_await t.hand.see("ตอนนี้ไม่มีสงครามคลับ");
        co_await t.hand.press("⚙ จัดการ");
        co_await t.hand.press("ยุบคลับ");
        co_await t.hand.press("ยืนยันยุบคลับ");
        co_await until([&] { return !club.joined(); });
        co_await t.hand.see("ไม่ได้อยู่ในคลับแล้ว");
    }(*this));
}

TEST_F(ClubFlow, a_member_sees_his_club_live_and_win_a_war) {
    play([](ClubFlow& t) -> Task<> {
        co_await t.enter();
        const auto& club = t.app->part<Club>();
        const auto& wars = t.app->part<ClubWars>();
        co_await until([&] { return bool(t.rival()); });
        net().send({{"c", "chat"}, {"type", 2}, {"text", "อยากเข้าคลับ"}});
        co_await t.hand.press("เข้าร่วม");
        co_await until([&] { return club.joined(); });
        auto online = [&] {
            return std::ranges::count_if(club.members, [](const auto& one) { return truth(one.second, "online"); });
        };
        co_await until([&] { return club.members.size() == 5 && online() == 5; }, 120);
        constexpr double WITH_BAD_LUCK = 900;  // they come, go and fight as the dice fall
        co_await until([&] { return online() == 4; }, WITH_BAD_LUCK);

        net().send({{"c", "chat"}, {"type", 6}, {"text", "ทำสงครามกันเถอะ"}});
        co_await until([&] { return !wars.battles.empty(); });
        EXPECT_EQ(wars.battles.front().name, "ดาวเหนือ");
        co_await until([&] { return wars.battles.empty(); }, WITH_BAD_LUCK);
        co_await t.hand.see("VICTORY · Club Battle vs ดาวเหนือ");
    }(*this));
}

}  // namespace
}  // namespace velkor
