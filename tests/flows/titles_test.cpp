#include "engine/base/byte_record.h"
#include "hud/hud_actions.h"
#include "models/plate_marks.h"
#include "player.h"
#include "service/net.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct TitlesFlowTest : Player {
    static std::string title_of(const Actor& actor) {
        const PlateMarks* marks = actor.find_attached<PlateMarks>();
        return marks ? marks->title : "";
    }
};

TEST_F(TitlesFlowTest, a_title_stands_over_the_head_of_whoever_has_it) {
    stand_in_village({0, 0, 90});
    character()["level"] = 20;
    play([](TitlesFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("TITLE");
        co_await t.hand.press("title ACTIVITY_REWARDTITLE_0_0");
        co_await t.hand.see("เปลี่ยนฉายาแล้ว");
        EXPECT_EQ(title_of(*t.world().actors.player), "รุ่นพี่ใจดี");

        std::vector<Actor*> others = t.world().actors.pcs.all();
        EXPECT_FALSE(others.empty());
        for (Actor* other : others) {
            ByteRecord packet =
                ByteRecord(48).u32(8, integer(other->info, "gaea")).text(12, 36, "ACTIVITY_REWARDTITLE_0_4");
            net().ev({{"t", "sys"}, {"name", "NET_MSG_TITLE_NOTIFY_CHANGE"}, {"hex", to_hex(packet.bytes())}});
            EXPECT_EQ(title_of(*other), "เจ้าลานประลอง");
        }
    }(*this));
}

}  // namespace
}  // namespace velkor
