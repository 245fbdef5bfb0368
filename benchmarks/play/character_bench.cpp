// The character's window: opening each tab, and what one more point or level costs.
#include "../windows/window_screen.h"
#include "engine/ui/button.h"
#include "engine/ui/hand.h"

namespace velkor {
namespace {

WindowScreen& with_character(const char* key) {
    WindowScreen& screen = WindowScreen::fresh();
    screen.say({{"t", "me"},
                {"cls", 1},
                {"level", 40},
                {"statPoint", 1000000},
                {"skillPoint", 50},
                {"puton", {{"1", {51, 4}}, {"2", {54, 4}}, {"3", {33, 4}}, {"4", {57, 4}}, {"5", {0, 1}}}}});
    screen.app.hud_actions.open(key);
    screen.show();
    return screen;
}

void character_stats_open(benchmark::State& state) {
    measure_opening(state, with_character("MENU_CHARACTER_BUTTON"), "MENU_CHARACTER_BUTTON");
}
BENCHMARK(character_stats_open)->Unit(benchmark::kMicrosecond);

void character_skills_open(benchmark::State& state) {
    measure_opening(state, with_character("MENU_SKILL_BUTTON"), "MENU_SKILL_BUTTON");
}
BENCHMARK(character_skills_open)->Unit(benchmark::kMicrosecond);

void character_equipment_open(benchmark::State& state) {
    measure_opening(state, with_character("CHARACTER_EQUIPMENT"), "CHARACTER_EQUIPMENT");
}
BENCHMARK(character_equipment_open)->Unit(benchmark::kMicrosecond);

void character_equipment_follows(benchmark::State& state) {
    measure_following(state, with_character("CHARACTER_EQUIPMENT"));
}
BENCHMARK(character_equipment_follows)->Unit(benchmark::kMicrosecond);

void character_one_more_point(benchmark::State& state) {
    WindowScreen& screen = with_character("MENU_CHARACTER_BUTTON");
    for (auto _ : state) {
        static_cast<Button*>(Hand::find("POW +"))->press();
        screen.show();
    }
}
BENCHMARK(character_one_more_point)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
