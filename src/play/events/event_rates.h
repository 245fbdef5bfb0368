// By how much game masters have raised experience, items and money for the whole server: announced when it changes, and
// written along the upper edge while it lasts.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"

namespace engine {
class Panel;
}

namespace velkor {

class EventRates {
public:
    explicit EventRates(GameHost& game);

private:
    void take(const Value& m);
    void announce(const Record& before) const;
    void draw();

    GameHost& _game;
    Record _rates;  // those that run
    Ref<Panel> _strip;
    Life _life;
};

}  // namespace velkor
