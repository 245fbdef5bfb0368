// What a full window costs: 12 tabs, and a hundred rows of which some are in view.
#include "window_screen.h"

namespace velkor {
namespace {

WindowScreen& with_rows() {
    WindowScreen& screen = WindowScreen::fresh();
    screen.app.hud_actions.open("RANK");
    screen.say({{"t", "rankRow"}, {"fb", 2}});
    for (int i = 0; i < 100; ++i) {
        Record row{{"cha", i}, {"name", "น้ำผึ้งเดือนห้า" + std::to_string(i)}, {"lv", i}, {"cls", i % 16}, {"level", true}};
        screen.say({{"t", "rankRow"}, {"r", row}});
    }
    screen.say({{"t", "rankRow"}, {"fb", 0}});
    return screen;
}

void frame_without_window(benchmark::State& state) {
    WindowScreen& screen = WindowScreen::fresh();
    for (auto _ : state) {
        screen.show();
    }
}
BENCHMARK(frame_without_window)->Unit(benchmark::kMicrosecond);

void frame_with_window(benchmark::State& state) {
    WindowScreen& screen = with_rows();
    for (auto _ : state) {
        screen.show();
    }
}
BENCHMARK(frame_with_window)->Unit(benchmark::kMicrosecond);

void window_open(benchmark::State& state) { measure_opening(state, with_rows(), "RANK"); }
BENCHMARK(window_open)->Unit(benchmark::kMicrosecond);

void window_follows(benchmark::State& state) { measure_following(state, with_rows()); }
BENCHMARK(window_follows)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
