#include "harness/shot_test.h"

#include "app/app.h"
#include "core/current_world.h"
#include "core/settings.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/dispatcher.h"
#include "engine/os/device.h"
#include "models/gfx.h"

#include <algorithm>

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

// Without it the tier is that of the settings, and may fall while the program runs.
void choose_tier(Settings& settings) {
    std::string chosen = environment("VK_GQ");
    if (chosen.empty()) {
        return;
    }
    int64_t tier = std::clamp<int64_t>(whole_number(chosen), 0, Gfx::TIERS - 1);
    set(settings.stg, "gq", tier);
    set(settings.stg, "scale", Gfx::SCALE[tier]);
    set(settings.stg, "auto_q", false);
    settings.cfg_apply();
}

}  // namespace

bool is_shot_test() { return !environment("VK_SHOT").empty(); }

Task<> shot_test(App& app) {
    co_await next_frame();  // the sign-in page shows, at which `VK_QUIT_LOGIN` ends every scene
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
        co_await last_scene(app);
    }
    app.program.quit();
}

Task<bool> enter_world(App& app, Record newcomer) {
    const Record like_many{{"t", "me"},     {"gaea", 1},        {"cls", whole_number(environment("VK_CLS"), 1)},
                           {"level", 12},   {"hp", {310, 400}}, {"mp", {80, 120}},
                           {"sp", {50, 60}}};
    choose_tier(app.settings);
    app.dispatcher.take(with(like_many, newcomer));
    co_return co_await until_entered(app);
}

Task<bool> until_entered(App& app) {
    // Of the machine's own time: the program's runs ahead of the workers.
    constexpr double PATIENCE = 120;
    for (double end = real_now() + PATIENCE; !app.now.in_world && real_now() < end;) {
        co_await next_frame();
    }
    if (!app.now.in_world) {
        log_warn("The world was never entered.");
    }
    co_return app.now.in_world;
}

}  // namespace velkor
