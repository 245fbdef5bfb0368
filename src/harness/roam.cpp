#include "harness/roam.h"

#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/os/heap.h"
#include "harness/busy_player.h"
#include "lobby/screens.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace velkor {
namespace {

constexpr double MIB = 1 << 20;

double memory_used() { return double(Device::main().memory_used()) / MIB; }

// The sanitizers need several times as much as the game.
#if __has_feature(address_sanitizer)
constexpr double MOST_MEMORY = 2000;
#else
constexpr double MOST_MEMORY = 350;
#endif

// What plays in the air: only signs, gates and clothes may go on for long.
std::string effects_alive(const App& app) {
    std::map<std::string, int> counts;
    for (const std::string& name : app.now.world ? app.now.world->wfx.fx.names() : std::vector<std::string>()) {
        ++counts[name];
    }
    std::string all;
    for (const auto& [name, count] : counts) {
        all += format(" %s:%d", name, count);
    }
    return all.empty() ? " none" : all;
}

}  // namespace

Task<> roam(App& app, std::string account, double minutes) {
    constexpr int LEAST_WARM = 8, PART = 6;
    constexpr double GROWTH = 10;
    constexpr int MORE = 12;  // minutes for what there was no occasion to do yet
    app.program.set_pace(real_number(environment("VK_PACE"), 1));
    BusyPlayer player(app, std::move(account));
    double most = 0, held_warm = 0, held_later = 0;
    int last = int(std::ceil(minutes));
    // By then everything was loaded a few times; what long tours meet now and then takes longer.
    int warm = std::max(LEAST_WARM, last / PART);
    for (int minute = 1; minute <= last || (!player.did_everything() && minute <= last + MORE); ++minute) {
        player.hurries = minute > last;
        co_await player.play(60);
        double used = memory_used(), held = memory_held();
        most = std::max(most, used);
        double& held_most = minute <= warm ? held_warm : held_later;
        held_most = std::max(held_most, held);
        log_info(format("ROAM minute %d: %.0f MiB, %.0f held, page %d; %s; effects%s", minute, used, held,
                        int(app.screens.shown()), player.feats(), effects_alive(app)));
    }
    std::optional<float> off;
    for (int attempt = 0; attempt < 5 && !off; ++attempt) {
        off = co_await player.drift();
        if (!off) {
            log_info(format("ROAM is not there: page %d, %s", int(app.screens.shown()), app.screens.status()));
        }
    }
    std::string misplaced = co_await player.run_errands();
    constexpr float NEAR = 5;
    double growth = std::max(0.0, held_later - held_warm);
    bool ok =
        off && *off < NEAR && growth < GROWTH && most < MOST_MEMORY && misplaced.empty() && player.did_everything();
    log_info("ROAM at the end: " + player.feats());
    if (!misplaced.empty()) {
        log_info("ROAM differs from the server: " + misplaced);
    }
    log_info(
        format("ROAM %s: the character is off by %.1f; %.0f MiB at most; %.0f more held than in the first %d minutes",
               ok ? "ok" : "FAILED", off.value_or(-1), most, growth, warm));
    app.program.quit(ok ? 0 : 1);
}

}  // namespace velkor
