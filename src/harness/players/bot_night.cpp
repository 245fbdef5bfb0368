#include "harness/players/bot_night.h"

#include "app/app.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/os/device.h"
#include "engine/os/heap.h"
#include "harness/players/busy_player.h"
#include "harness/players/interruptions.h"
#include "lobby/screens.h"
#include "lobby/session.h"
#include "play/bot/bot.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

constexpr double MINUTE = 60;

// What the server and the player get to hear all night.
class Listener {
public:
    explicit Listener(App& app) {
        net().test_sink = [this](const Value& command) {
            count(std::string(text(command, "c")) + (truth(command, "pet") ? " by the pet" : ""));
        };
        app.notices.sys_line.connect(_life, [this](const std::string& line) { hear(line); });
        net().disconnected.connect(_life, [&app](int code, const std::string& reason) {
            log_info(format("NIGHT the line broke (%d, %s): %s", code, reason, app.screens.status()));
        });
        app.session.lost.connect(_life, [&app] { log_info("NIGHT nobody returns: " + app.screens.status()); });
        // Whoever arrives is told anew where he is.
        app.now.entered.connect(_life, [this](double) { _heard.clear(); });
    }
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;
    ~Listener() { net().test_sink = nullptr; }

    int most_a_second = 0;
    std::string busiest;               // what was sent in that second
    std::map<std::string, int> again;  // what was told again and again within a moment

    std::string commands() const { return written(_commands); }

private:
    static std::string written(const std::map<std::string, int, std::less<>>& counts) {
        std::vector<std::string> all;
        all.reserve(counts.size());
        for (const auto& [name, times] : counts) {
            all.push_back(name + " " + std::to_string(times));
        }
        return join(all, ", ");
    }

    void count(std::string_view command) {
        if (command == "ping") {
            return;
        }
        ++_commands[std::string(command)];
        if (now() - _second >= 1) {
            _second = now();
            _within.clear();
            _n = 0;
        }
        ++_within[std::string(command)];
        if (++_n > most_a_second) {
            most_a_second = _n;
            busiest = written(_within);
        }
    }

    // Good news may come as often as it likes, and the network doubles a message now and then.
    void hear(const std::string& line) {
        if (contains(line, "หยุด")) {
            log_info("NIGHT " + line);
        }
        constexpr double REMEMBERED = 20;
        constexpr int BY_THE_NETWORK = 2;
        Told& told = _heard[line];
        if (now() - told.since > REMEMBERED) {
            told = {now()};
        }
        bool good = line.starts_with("ได้รับ") || line.starts_with("เก็บเงิน") || line.starts_with("[กล่อง Q]");
        if (++told.times > BY_THE_NETWORK && !good) {
            ++again[line];
        }
    }

    std::map<std::string, int, std::less<>> _commands, _within;
    double _second = -1;
    int _n = 0;
    struct Told {
        double since = -1e9;
        int times = 0;
    };
    std::map<std::string, Told> _heard;
    Life _life;
};

struct Progress {
    int64_t level, exp;
    auto operator<=>(const Progress&) const = default;
};

Progress progress(const App& app) {
    const Record& me = app.own_character.me;
    return {integer(me, "level"), as_integer(at(list(me, "exp"), size_t(0)))};
}

// To the sleepy monsters of the village, and the phone is put aside.
Task<> begin(App& app, BusyPlayer& player) {
    constexpr Vec3 MEADOW{590, 0, 60};
    constexpr float NEAR = 20;
    constexpr double LONGEST = 40;
    co_await player.be_there();
    Ref<World> world = app.now.shown();
    if (!world) {
        co_return;
    }
    world->movement.walk_to(MEADOW);
    for (double end = now() + LONGEST; world && now() < end; co_await seconds(0.5)) {
        if (world->actors.player && flat(world->actors.player->position(), MEADOW) < NEAR) {
            break;
        }
    }
    app.part<Bot>().toggle_run(true);
}

}  // namespace

Task<> bot_night(App& app, std::string account, double minutes) {
    constexpr int WARM = 8;  // minutes
    constexpr double GROWTH = 10;
    constexpr int MOST_A_SECOND = 20;  // whoever arrives says much at once
    app.program.set_pace(real_number(environment("VK_PACE"), 1));
    BusyPlayer player(app, std::move(account));
    co_await player.be_there();
    const Progress before = progress(app);
    Bot& bot = app.part<Bot>();
    Listener heard(app);
    Life others;
    others.start(interrupt(app));
    int starts = 0, kills = 0;
    double held_warm = 0, held_later = 0;
    for (int minute = 1; minute <= minutes; ++minute) {
        if (!bot.on()) {
            kills += bot.kills();
            co_await begin(app, player);
            starts += bot.on();
        }
        co_await seconds(MINUTE);
        double held = memory_held();
        double& held_most = minute <= WARM ? held_warm : held_later;
        held_most = std::max(held_most, held);
        log_info(format("NIGHT minute %d: %s, %s; Lv.%d exp %d, %.0f MiB held, page %d", minute, bot.run_text(),
                        bot.status(), progress(app).level, progress(app).exp, held, int(app.screens.shown())));
    }
    kills += bot.kills();
    for (const auto& [line, times] : heard.again) {
        log_info(format("NIGHT told again %d times: %s", times, line));
    }
    double growth = std::max(0.0, held_later - held_warm);
    bool ok = progress(app) > before && heard.most_a_second <= MOST_A_SECOND && heard.again.empty() && growth < GROWTH;
    log_info("NIGHT commands: " + heard.commands());
    log_info(
        format("NIGHT %s: %d kills in %d starts, from Lv.%d exp %d to Lv.%d exp %d; %d commands in the busiest "
               "second (%s); %.0f MiB more held than in the first %d minutes",
               ok ? "ok" : "FAILED", kills, starts, before.level, before.exp, progress(app).level, progress(app).exp,
               heard.most_a_second, heard.busiest, growth, WARM));
    app.program.quit(ok ? 0 : 1);
}

}  // namespace velkor
