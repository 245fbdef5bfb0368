#include "harness/shot_test.h"

#include "app_core/app.h"
#include "app_core/current_world.h"
#include "engine/app/app.h"
#include "engine/os/device.h"

namespace velkor {
namespace {

struct Scene {
    const char* variable;
    Task<> (*play)(App& app, std::string value);
};

// When several are asked for, the first one counts.
constexpr Scene SCENES[] = {
    {"VK_LDSHOT", loading_scene},  {"VK_QUEUE", queue_scene}, {"VK_BANKPERF", bank_scene},
    {"VK_UPDATES", updates_scene}, {"VK_LOBBY", lobby_scene}, {"VK_REVIVE", revive_scene},
    {"VK_COMPANY", company_scene}, {"VK_FIGHT", fight_scene}, {"VK_MAP", map_scene},
};

}  // namespace

bool is_shot_test() { return !environment("VK_SHOT").empty(); }

Task<> shot_test(App& app) {
    for (const Scene& scene : SCENES) {
        if (std::string value = environment(scene.variable); !value.empty()) {
            co_await scene.play(app, std::move(value));
            app.program.quit();
            co_return;
        }
    }
    co_await first_scene(app);
    if (app.now.in_world) {
        co_await window_tour(app);
    }
    app.program.quit();
}

}  // namespace velkor
