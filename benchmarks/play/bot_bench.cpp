// What the bot thinks about in the frame in which it looks around: a full field of monsters of which it hunts none,
// much on the ground that it doesn't want, and a full page of skills for which it is too tired.
#include "../windows/window_screen.h"
#include "core/current_world.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "play/bot/bot.h"
#include "world/actors.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

World& field(App& app) {
    constexpr int MONSTERS = 120, DROPS = 60;
    List page, learned;
    for (const char* key : {"0,0", "0,1", "1,0", "1,2", "4,0", "5,0", "8,0", "9,0", "12,0", "30,0"}) {
        page.push_back(Id::from_key(key).pair());
        learned.push_back(page.back());
    }
    app.own_character.write({{"gaea", 7},
                             {"cls", 1},
                             {"map", {1, 0}},
                             {"hp", {90, 90}},
                             {"mp", {0, 90}},
                             {"sp", {0, 90}},
                             {"skillQuick", std::move(page)}});
    app.dispatcher.take({{"t", "skills"}, {"list", std::move(learned)}});
    auto& world = app.add<World>(app.own_character.me);
    world.map.set_ground(std::make_shared<WalkMesh>(std::vector<Vec3>{{-900, 0, -900}, {900, 0, -900}, {0, 0, 1400}}));
    world.actors.make_player();
    app.now.world = &world;
    app.now.in_world = true;
    app.now.created(world);
    for (int i = 0; i < MONSTERS; ++i) {
        app.dispatcher.take({{"t", "crow"}, {"gid", i + 1}, {"cid", {0, 1}}, {"hp", {50, 50}}, {"pos", {i, 0, i % 7}}});
    }
    for (int i = 0; i < DROPS; ++i) {
        app.dispatcher.take({{"t", "drop"}, {"gid", i + 1}, {"kind", "item"}, {"id", {9, 7}}, {"pos", {i, 0, 5}}});
    }
    return world;
}

void bot_tick(benchmark::State& state) {
    App& app = WindowScreen::fresh().app;
    World& world = field(app);
    Bot& bot = app.part<Bot>();
    bot.s = {};
    bot.toggle_run(true);
    for (auto _ : state) {
        state.PauseTiming();
        world.targeting.set_target(nullptr);
        step_clock(0.26);
        state.ResumeTiming();
        Timers::main().run();
    }
    if (!bot.on() || !world.targeting.target) {
        state.SkipWithError("it doesn't hunt");
    }
    bot.toggle_run(false);
    app.now.in_world = false;
    world.free();
}
BENCHMARK(bot_tick)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
