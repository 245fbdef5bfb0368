#include "harness/roam.h"

#include "app_core/app.h"
#include "app_core/current_world.h"
#include "app_core/net.h"
#include "app_core/own_character.h"
#include "app_core/screens.h"
#include "app_core/session.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/os/device.h"
#include "engine/ui/hand.h"
#include "harness/tour.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr double MIB = 1 << 20;

// One step towards the game, from whatever page shows.
Task<> go_on(App& app, std::string account) {
    // A hand that failed once does nothing more, and pages may change under the finger.
    Hand hand([&app](InputEvent::What what) { app.program.window().push(std::move(what)); });
    hand.patience = 3;
    switch (app.screens.shown()) {
        case Screen::LOGIN:
            // The game tries by itself first.
            co_await seconds(5);
            if (app.screens.shown() == Screen::LOGIN) {
                co_await sign_in(hand, account);
            }
            break;
        case Screen::SRV:
            co_await hand.press("SELECT_CHANNEL_CONNECT");
            break;
        case Screen::CHARS:
            co_await hand.press("SELECT_CHARACTER_GAME_START");
            break;
        default:
            break;
    }
    co_await seconds(1);
}

void do_something(World& world, const Record& learned) {
    constexpr double FAR = 250;
    if (world.actors.dead()) {
        net().send({{"c", "resurrect"}, {"type", 1}});
        return;
    }
    Vec3 here = world.actors.player->position();
    switch (random_integer(0, 4)) {
        case 0:
        case 1:
            world.movement.walk_to(here + Vec3{float(random_real(-FAR, FAR)), 0, float(random_real(-FAR, FAR))});
            break;
        case 2:
            world.combat.target_nearest();
            break;
        case 3:
            if (!learned.empty()) {
                auto skill = learned.begin() + random_integer(0, int64_t(learned.size()) - 1);
                world.skills.use_skill(std::string(skill->key()));
            }
            break;
        default:
            world.drops.pick_all();
            break;
    }
}

Task<> live_for(App& app, std::string account, double length) {
    double end = now() + length;
    while (now() < end) {
        if (World* world = app.now.shown()) {
            do_something(*world, app.own_character.learned);
            co_await seconds(random_real(0.2, 4));
        } else {
            co_await go_on(app, account);
        }
    }
}

// How far the character stands from where it is after coming back; none when nobody gets in again.
Task<std::optional<float>> drift(App& app, std::string account) {
    constexpr double PATIENCE = 120;
    if (World* world = app.now.shown()) {
        world->targeting.set_target(nullptr);
        world->movement.stop_here();
    }
    co_await seconds(2);
    if (!app.now.shown()) {
        co_return std::nullopt;
    }
    Vec3 before = app.now.world->actors.player->position();
    app.session.do_leave();
    for (double end = now() + PATIENCE; !app.now.shown() && now() < end;) {
        co_await go_on(app, account);
    }
    if (!app.now.shown()) {
        co_return std::nullopt;
    }
    co_return flat(before, app.now.world->actors.player->position());
}

}  // namespace

Task<> roam(App& app, std::string account, double minutes) {
    constexpr int WARM = 3;  // minutes in which everything was loaded once
    double warm = 0, used = 0;
    for (int minute = 1; minute <= int(std::ceil(minutes)); ++minute) {
        co_await live_for(app, account, 60);
        used = double(Device::main().memory_used()) / MIB;
        warm = minute <= WARM ? used : warm;
        log_info(format("ROAM minute %d: %.0f MiB, page %d", minute, used, int(app.screens.shown())));
    }
    std::optional<float> off;
    for (int attempt = 0; attempt < 5 && !off; ++attempt) {
        off = co_await drift(app, account);
    }
    constexpr float NEAR = 15;
    constexpr double GROWTH = 40;
    bool ok = off && *off < NEAR && used < warm + GROWTH;
    log_info(format("ROAM %s: the character is off by %.1f, memory grew by %.0f MiB", ok ? "ok" : "FAILED",
                    off.value_or(-1), used - warm));
    app.program.quit(ok ? 0 : 1);
}

}  // namespace velkor
