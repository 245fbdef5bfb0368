#include "play/events/dungeon/dungeons.h"

#include "player.h"
#include "world/movement.h"
#include "world/world_map.h"

namespace velkor {
namespace {

struct DungeonFlowTest : PlayerWithGaps {
    int64_t map() const {
        const World* shown = app->now.shown();
        return shown ? integer(shown->tables.map_info, "mid") : 0;
    }
    Task<> arrive_on(int64_t where) {
        for (double end = now() + 60; map() != where && now() < end;) {
            co_await seconds(0.2);
        }
        EXPECT_EQ(map(), where);
    }
};

TEST_P(DungeonFlowTest, a_newcomer_finds_a_party_at_the_gate_and_goes_through_all_stages) {
    stand_in_village({415, 0, 600});
    character()["level"] = 30;
    play([](DungeonFlowTest& t) -> Task<> {
        constexpr int64_t VILLAGE = 1, DUNGEON = 233;
        co_await t.enter();
        t.world().movement.walk_to(t.world().map.scene_point({415, 0, 655}));
        co_await t.hand.press("เข้าสู่แผนที่ ›");
        co_await t.hand.press("หอคอยร้อยด่าน");
        co_await t.hand.press("ตกลง");
        co_await t.hand.press("เข้าดันเจี้ยน");
        co_await t.arrive_on(DUNGEON);
        auto& dungeons = t.app->part<Dungeons>();
        co_await seconds(2);
        co_await t.lose_line();
        co_await t.fight_until([&] { return dungeons.inside() && dungeons.inside()->stage == "2"; });
        EXPECT_EQ(dungeons.inside()->present, "3");
        co_await t.fight_until([&] { return !dungeons.inside(); });
        co_await t.arrive_on(VILLAGE);
    }(*this));
}

INSTANTIATE_TEST_SUITE_P(Server, DungeonFlowTest, SERVERS, server_name);

}  // namespace
}  // namespace velkor
