// Points for stats, given out in one go, beside the numbers that come of them.
#pragma once

#include "core/game_host.h"
#include "engine/ui/containers.h"
#include "play/character/char_nums.h"
#include "windows/deeds.h"

#include <string>
#include <string_view>

namespace velkor {

class GameWindow;

class StatsTab {
public:
    StatsTab(GameHost& game, GameWindow& window);

    void build(Column& body);
    // What wasn't confirmed yet.
    void forget() { _picked = {}; }
    // The server may have taken some of the points away that were given out.
    void fit();

private:
    struct Shown {
        CharNums::Stat stat;
        std::string_view short_name, name;
    };
    static const Shown MC_STATS[5];

    // Until the answer comes, what was confirmed shows as it was picked: no point seems to be free again.
    bool is_on_its_way() const { return _deeds.running(CONFIRM); }
    const CharNums::Stats& pending() const { return is_on_its_way() ? _confirmed : _picked; }
    int64_t used() const;
    int64_t left() const;
    void add(CharNums::Stat stat, int64_t points);
    Task<> confirm();

    void add_points(Column& to);
    void add_stat(Column& to, const Shown& shown, int64_t total, bool raised);
    void add_numbers(Column& to);

    GameHost& _game;
    GameWindow& _window;
    static constexpr char CONFIRM[] = "confirm stats";
    CharNums::Stats _picked{}, _confirmed{};
    Deeds _deeds;
    Life _life;
};

}  // namespace velkor
