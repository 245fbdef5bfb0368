// What a game master can do: commands to the server, which decides whether he may, and a log of what came of them.
//
//     auto& gm = game.part<GameMaster>();
//     if (!gm.is_gm()) return;
//     gm.gm_send("move2gate", {{"gate", 2}});
//     gm.gm_say("วาร์ปไปประตู 2");
//     gm.changed.connect(life, [this] { _game.winl.soon(*this); });
//
// Here are the state and the deeds that the chat (gm_commands.cpp) and the window (gm_window.h) share.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"
#include "items/id.h"

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

struct MapTap;

class GameMaster {
public:
    explicit GameMaster(GameHost& game);

    // Whether he is offered anything of this.
    bool is_gm() const;
    int64_t level() const;

    void gm_send(std::string_view operation, const Record& fields = {});

    // Newest first. What went wrong is a toast as well.
    static constexpr size_t MOST_LINES = 8;
    const std::deque<std::string>& log() const { return _log; }
    void gm_say(std::string line, bool bad = false);

    // ---- where he stands: a cell of the map, and the server's x, y and z
    struct Spot {
        Id map;
        int x, y;
        double place[3];
    };
    // None outside the world, and on maps without cells.
    std::optional<Spot> gm_cell() const;
    // Leaves a note for those who build the map; blanks in it become "_". False when it isn't known where he stands.
    bool mark(std::string_view note);

    // ---- another player
    void ask_about(const std::string& name);
    // Up to two lines; empty before an answer has come.
    std::string info_text() const;

    // ---- monsters, by his side
    static constexpr int MOST_MONSTERS = 20;
    void spawn(Id monster, Spot where, int count);
    // One that goes again after ten seconds, and with it all of its kind on this map.
    void preview(Id monster, Spot where);

    bool warp_tap = false;  // a tap on the large map leads there at once

    Event<> changed;

private:
    void take_feedback(const Value& m);
    void take_tap(MapTap& tap) const;
    Task<> spawn_one_by_one(Id monster, Spot where, int count);
    Task<> take_away(Id monster);

    GameHost& _game;
    std::deque<std::string> _log;
    Record _account, _state;  // of the player whom he asked about
    Life _life;
};

}  // namespace velkor
