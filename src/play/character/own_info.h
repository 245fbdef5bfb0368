// What only the server can work out about the own character, asked for when somebody wants to read it.
//
//     game.part<OwnInfo>().ask();
//     if (const Value& info = game.part<OwnInfo>().info(); !info.is_null()) real(info, "crit") ...
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

namespace velkor {

class OwnInfo {
public:
    explicit OwnInfo(GameHost& game);
    OwnInfo(const OwnInfo&) = delete;
    OwnInfo& operator=(const OwnInfo&) = delete;

    // Not again as long as an answer may still come.
    void ask();
    // Null before the first answer.
    const Value& info() const { return _info; }
    Event<> changed;

private:
    static constexpr double PATIENCE = 15;

    void take(const Value& m);

    GameHost& _game;
    Value _info;
    double _asked = -1e9;  // as long as there is no answer
    bool _is_old = false;  // something that it is worked out from has changed since it was asked for
    Life _life;
};

}  // namespace velkor
