/*
 * Lets the guide lead a character from the village to a quest's goal two maps away, and watches
 * the journey from outside. Each frame notes the map, whether the character walks and whether a
 * gate shows its button. The test then compares the route, the number of halts and the quest's
 * progress.
 */
#include "play/guide/guide.h"

#include "core/quests.h"
#include "gateway/characters.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "world/movement.h"

namespace velkor {
namespace {

struct GuideFlowTest : Player {
    std::string map() const {
        // No world may be shown between two maps; the empty name tells the watcher so.
        const World* shown = app->now.shown();
        return shown ? std::string(text(shown->tables.map_info, "id")) : "";
    }
    // What the player sees of it: the maps he came through, how often he stood still, and whether a gate asked him.
    struct Journey {
        std::vector<std::string> maps;
        int stops = 0;
        bool was_asked = false;
    };
    Task<Journey> watch(double patience) {
        Journey journey;
        bool walked = false;
        // Ends when the guide no longer leads or patience runs out, so a journey that got stuck
        // shows up as a route too short.
        for (double end = now() + patience; app->part<Guide>().leads() && now() < end; co_await next_frame()) {
            std::string here = map();
            // Only a change of map is noted, so a map that is entered a second time later would
            // appear twice.
            if (!here.empty() && (journey.maps.empty() || journey.maps.back() != here)) {
                journey.maps.push_back(here);
            }
            bool walks = !here.empty() && !world().movement.path().empty();
            // Counts the frame in which walking ends, not those spent standing: walking, walking,
            // still, still adds 1. A world that disappears in mid-walk counts as a halt too.
            journey.stops += std::exchange(walked, walks) && !walks;
            journey.was_asked |= Hand::find("เข้าสู่แผนที่ ›") != nullptr;
        }
        co_return journey;
    }
};

TEST_F(GuideFlowTest, leads_from_the_village_to_the_power_plant) {
    static constexpr int64_t BIG_KITE = 8;
    stand_in_village({0, 0, 90});
    // The quest starts at step 0, so step 1 at the end can only come from this journey. The key
    // has to be the number in BIG_KITE.
    gateway::record_in(gateway::record_in(character(), "kept"), "quests")["8"] = Record{{"step", 0}};
    play([](GuideFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("MENU_QUEST_BUTTON");
        co_await t.hand.press("quest 8");
        co_await t.hand.press("▶ เดินไปทำเควสนี้");
        EXPECT_EQ(t.app->part<Guide>().quest(), BIG_KITE);
        Journey journey = co_await t.watch(400);
        EXPECT_EQ(journey.maps, (std::vector<std::string>{"village", "forest", "power_plant"}));
        EXPECT_FALSE(journey.was_asked) << "gates ask nobody who is led through them";
        // Two gates and the goal make three.
        EXPECT_LE(journey.stops, 3) << "only before the gates and at the goal";
        co_await t.hand.see("คุยกับ น้องว่าว");
        const QuestProgress* progress = t.app->quests.progress(BIG_KITE);
        EXPECT_TRUE(progress && progress->step == 1) << "the server knows that one was there";
    }(*this));
}

}  // namespace
}  // namespace velkor
