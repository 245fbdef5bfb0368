#include "harness/players/roam.h"

#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/os/heap.h"
#include "harness/players/busy_player.h"
#include "lobby/screens.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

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

// By how much the last third of these minutes held more than the second one.
double growth_in(std::span<const double> held) {
    constexpr size_t LEAST = 24;  // in a shorter tour everything is still loaded for the first time
    if (held.size() < LEAST) {
        return 0;
    }
    size_t third = held.size() / 3;
    double before = std::ranges::max(held.subspan(third, third)), last = std::ranges::max(held.subspan(2 * third));
    return std::max(0.0, last - before);
}

}  // namespace

Task<> roam(App& app, std::string account, double minutes) {
    constexpr double GROWTH = 10;
    constexpr int MORE = 12;  // minutes for what there was no occasion to do yet
    app.program.set_pace(real_number(environment("VK_PACE"), 1));
    BusyPlayer player(app, std::move(account));
    double most = 0;
    std::vector<double> held;
    int last = int(std::ceil(minutes));
    for (int minute = 1; minute <= last || (!player.did_everything() && minute <= last + MORE); ++minute) {
        player.hurries = minute > last;
        co_await player.play(60);
        double used = memory_used();
        most = std::max(most, used);
        held.push_back(memory_held());
        log_info(format("ROAM minute %d: %.0f MiB, %.0f held, page %d; %s; effects%s", minute, used, held.back(),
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
    double growth = growth_in(held);
    bool ok =
        off && *off < NEAR && growth < GROWTH && most < MOST_MEMORY && misplaced.empty() && player.did_everything();
    log_info("ROAM at the end: " + player.feats());
    if (!misplaced.empty()) {
        log_info("ROAM differs from the server: " + misplaced);
    }
    log_info(format("ROAM %s: the character is off by %.1f; %.0f MiB at most; %.0f more held in the last third",
                    ok ? "ok" : "FAILED", off.value_or(-1), most, growth));
    app.program.quit(ok ? 0 : 1);
}

}  // namespace velkor
