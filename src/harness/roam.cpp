#include "harness/roam.h"

#include "app_core/app.h"
#include "app_core/screens.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "harness/busy_player.h"

#include <cmath>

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

}  // namespace

Task<> roam(App& app, std::string account, double minutes) {
    constexpr int WARM = 8;  // minutes in which everything was loaded a few times
    constexpr double GROWTH = 20;
    app.program.set_pace(real_number(environment("VK_PACE"), 1));
    BusyPlayer player(app, std::move(account));
    double warm = 0, used = 0, most = 0;
    int last = int(std::ceil(minutes));
    for (int minute = 1; minute <= last || (!player.did_everything() && minute <= last + 3); ++minute) {
        co_await player.play(60);
        used = memory_used();
        most = std::max(most, used);
        warm = minute <= WARM ? used : warm;
        log_info(
            format("ROAM minute %d: %.0f MiB, page %d; %s", minute, used, int(app.screens.shown()), player.feats()));
    }
    std::optional<float> off;
    for (int attempt = 0; attempt < 5 && !off; ++attempt) {
        off = co_await player.drift();
    }
    constexpr float NEAR = 5;
    bool ok = off && *off < NEAR && used < warm + GROWTH && most < MOST_MEMORY && player.did_everything();
    log_info(format("ROAM %s: the character is off by %.1f; %.0f MiB at most, and %.0f more than after %d minutes",
                    ok ? "ok" : "FAILED", off.value_or(-1), most, used - warm, WARM));
    app.program.quit(ok ? 0 : 1);
}

}  // namespace velkor
