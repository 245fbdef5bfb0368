// What other players play on, as a small round sign at their names: a phone, a browser or the desktop program. The
// server tells all of it, and hears what this is and whether its player wants to hide it.
//
//     std::string_view kind = game.part<DeviceMarks>().dev_of(character);   // "m", "w", "p", or nothing to show
//
// Two settings steer it: "devv" shows the signs, and "devhide" hides the own one from everybody.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"

#include <string>
#include <string_view>
#include <unordered_map>

namespace velkor {

class Actor;
class World;

class DeviceMarks {
public:
    explicit DeviceMarks(GameHost& game);
    DeviceMarks(const DeviceMarks&) = delete;
    DeviceMarks& operator=(const DeviceMarks&) = delete;

    std::string_view dev_of(int64_t character) const;

private:
    void take(const Value& m);
    void follow(World& world);
    void follow_settings();
    void redraw();
    void mark(Actor& actor) const;
    bool shows() const;
    bool hides() const;
    void report() const;
    Task<> report_soon();

    GameHost& _game;
    std::unordered_map<int64_t, std::string> _kinds;  // by character
    bool _told = false;                               // some list has come
    bool _shown, _hidden;                             // by the settings
    Life _life;
};

}  // namespace velkor
