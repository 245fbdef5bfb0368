// What the server has switched off for everybody, for as long as it likes.
//
//     if (!game.part<Features>().feature_on("autoplay")) ...
//     features.changed.connect(_life, [this] { ... });
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <string_view>

namespace velkor {

class Features {
public:
    explicit Features(GameHost& game);

    // "autoplay", "activity" and whatever else the server names; what it doesn't name is on.
    bool feature_on(std::string_view name) const;

    Event<> changed;

private:
    void take(const Value& m);

    GameHost& _game;
    Record _switches;
    Life _life;
};

}  // namespace velkor
