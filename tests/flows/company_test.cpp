#include "core/party.h"
#include "engine/base/text.h"
#include "player.h"
#include "world/actors.h"
#include "world/targeting.h"

namespace velkor {
namespace {

// On the square, where another player stands and looks around.
struct CompanyTest : Player {
    CompanyTest() {
        stand_in_village({50, 0, -30});
        net().ev.connect(listening, [this](const Value& m) {
            if (text(m, "t") == "conftEnd") {
                ending = integer(m, "why");
            }
        });
    }

    Ref<Actor> fellow() const {
        for (Actor* actor : world().actors.pcs.all()) {
            if (text(actor->info, "name") == "ต้นกล้า") {
                return actor;
            }
        }
        return {};
    }

    int64_t ending = -1;
    Life listening;
};

TEST_F(CompanyTest, a_greeting_becomes_a_party_and_then_a_duel) {
    play([](CompanyTest& t) -> Task<> {
        co_await t.enter();

        co_await t.hand.press("💬 แชท");
        co_await t.hand.type("chat_line", "หวัดดีจ้า");
        co_await t.hand.press("ส่ง");
        co_await t.hand.see(": หวัดดีจ้า");
        co_await t.hand.see("ต้นกล้า: สวัสดี ");
        co_await t.hand.press("✕");

        co_await t.tap_on(t.fellow());
        co_await t.hand.press("ชวนปาร์ตี้");
        co_await t.hand.see("เข้าร่วมปาร์ตี้แล้ว");
        co_await t.hand.press("Lv.7");
        co_await t.hand.press("เตะออกจากปาร์ตี้");
        co_await t.hand.see("ปาร์ตี้ถูกยุบแล้ว");
        EXPECT_FALSE(t.app->party.joined());

        co_await t.tap_on(t.fellow());
        co_await t.hand.press("ขอประลอง");
        co_await t.hand.see("เริ่มประลองกับ ต้นกล้า");
        co_await t.hand.see("FIGHT!");
        co_await t.tap_on(t.fellow());
        for (double end = now() + 90; t.ending < 0 && now() < end;) {
            co_await next_frame();
        }
        constexpr int64_t WON = 1, LOST = 2;
        EXPECT_TRUE(t.ending == WON || t.ending == LOST) << t.ending;
        EXPECT_LT(t.fellow()->hp[0], t.fellow()->hp[1]) << "the finger struck him";
        EXPECT_FALSE(t.world().targeting.auto_attack);
    }(*this));
}

}  // namespace
}  // namespace velkor
