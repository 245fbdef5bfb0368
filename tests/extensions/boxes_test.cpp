/*
 * Feeds damage messages to the meter as a server would and reads the text it makes of them, then
 * opens, resets and closes its window by hand.
 */
#include "engine/base/text.h"
#include "extensions/boxes/damage_meter.h"
#include "hud/hud_actions.h"
#include "on_the_green.h"

namespace velkor {
namespace {

using testing::HasSubstr;

using BoxesTest = OnTheGreen;

TEST_F(BoxesTest, the_meter_counts_own_blows_fight_by_fight) {
    auto hit = [this](int who, int damage, int flag = 0) {
        take(format(R"({"t":"dmg","gaea":%d,"dmg":%d,"flag":%d,"tcrow":2,"tid":1})", who, damage, flag));
    };
    const DamageMeter& meter = app.part<DamageMeter>();
    hit(7, 1200, 2);
    hit(8, 500);
    hit(7, 0);
    // Only the first blow counts: one is another's, one did nothing. A fight lasts at least one
    // second here, so the rate is 1,200, and 1,200 / 5 is 240.
    EXPECT_THAT(meter.text(), HasSubstr("DPS  1,200\n5 วินาทีล่าสุด  240\nดาเมจรวม  1,200\nจำนวนครั้ง  1 · สูงสุด 1,200\n"
                                        "คริ/บดขยี้  1 · เวลา 1.0 วิ"));
    wait(7.5);
    hit(7, 300);
    // A pause of 7.5 seconds goes on with the fight: 1,500 / 7.5 is 200, and 300 / 5 is 60. After
    // 8.5 a new one begins.
    EXPECT_THAT(meter.text(), HasSubstr("DPS  200\n5 วินาทีล่าสุด  60\nดาเมจรวม  1,500"));
    wait(8.5);
    EXPECT_THAT(meter.text(), HasSubstr("ดาเมจรวม  1,500")) << "it stays until the next fight";
    hit(7, 10);
    EXPECT_THAT(meter.text(), HasSubstr("ดาเมจรวม  10\n"));

    app.hud_actions.open("DPS");
    wait(0.05);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ดาเมจรวม  10\n"));
    press("↺");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ดาเมจรวม  0\n"));
    press("✕");
    EXPECT_FALSE(meter.shown());
}

}  // namespace
}  // namespace velkor
