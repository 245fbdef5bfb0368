#include "harness/scenes/cards_stages.h"

#include "app/app.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "harness/scenes/map_scene.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

struct Stage {
    std::string_view name;
    Task<> (*play)(App&);
};
constexpr std::array<Stage, 5> STAGES{
    {{"cd", cards_stage}, {"v2", extensions_stage}, {"b2", tools_stage}, {"b3", events_stage}, {"b4", extras_stage}}};

}  // namespace

Task<> cards_scene(App& app) {
    std::vector<std::string> wished = split(environment("VK_CARDS"), ",");
    auto is_wished = [&wished](const Stage& stage) { return std::ranges::count(wished, stage.name) > 0; };
    bool all = std::ranges::none_of(STAGES, is_wished);
    for (const Stage& stage : STAGES) {
        if (all || is_wished(stage)) {
            co_await stage.play(app);
        }
    }
}

}  // namespace velkor
