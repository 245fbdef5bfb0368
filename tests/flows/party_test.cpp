#include "core/party.h"
#include "hud/hud_actions.h"
#include "player.h"

namespace velkor {
namespace {

struct PartyFlow : Player {
    PartyFlow() { stand_on_meadow(); }
};

TEST_F(PartyFlow, a_notice_leads_to_a_party_that_rolls_dice) {
    play([](PartyFlow& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("PARTYFIND");
        co_await t.hand.see("ล่าไก่หัวร้อนในทุ่ง");
        co_await t.hand.press("ขอเข้าร่วม");
        co_await t.hand.see("ต้นกล้า ชวนคุณเข้าปาร์ตี้");
        co_await seconds(1);
        co_await t.hand.press("ตกลง");
        co_await t.hand.see("เข้าร่วมปาร์ตี้แล้ว");
        co_await t.hand.press("ปิด");

        co_await t.fight_until([] { return Hand::find("dice rolls") != nullptr; });
        co_await t.hand.press("ทอย");
        co_await seconds(15);
        co_await t.hand.see("ได้ไป (");
        EXPECT_TRUE(t.app->party.joined());
    }(*this));
}

TEST_F(PartyFlow, who_posts_a_notice_finds_company) {
    play([](PartyFlow& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("PARTYFIND");
        co_await t.hand.see("ล่าไก่หัวร้อนในทุ่ง");
        co_await t.write("party finder input", "ไปเล่นว่าวกัน");
        co_await t.hand.press("ประกาศหาสมาชิก");
        co_await t.hand.see("ลงประกาศแล้ว");
        co_await t.hand.see("ส่งคำเชิญเข้าปาร์ตี้แล้ว");
        co_await t.hand.see("น้ำค้าง เข้าร่วมปาร์ตี้");
        EXPECT_TRUE(t.app->party.leads());
    }(*this));
}

}  // namespace
}  // namespace velkor
