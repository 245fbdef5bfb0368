// During some events, whoever has played for a while gets more experience and more items for a while, again and again.
// The server counts; here stands how long it still takes, or lasts.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"

#include <string>

namespace engine {
class Label;
class Panel;
class ProgressBar;
}  // namespace engine

namespace velkor {

class BonusTime {
public:
    explicit BonusTime(GameHost& game);

private:
    struct State {
        bool on = false;
        bool boosts = false;  // now, and not only after more play
        double login = 0;     // when the play that counts began, by the server's clock
        int64_t play = 0;     // seconds that one has to play...
        int64_t lasts = 0;    // ... and those that the boost lasts
        int64_t least_level = 0, most_level = 0;
        double exp = 0, item = 0;  // 0.5 is half as much again
    };

    Task<> ask_soon();
    void take(const Value& m);
    void begin(const Value& m, bool anew);
    void boost(const Value& m);
    void count_again(const Value& m);

    bool is_for_me() const;
    double left() const;
    std::string gain() const;

    void draw();
    bool build();
    std::string explanation() const;
    Task<> keep_drawing();

    GameHost& _game;
    State _state;
    double _explained_until = 0;
    Ref<Panel> _box;
    Ref<Label> _title, _about;
    Ref<ProgressBar> _bar;
    Life _asking;
    Life _life;
};

}  // namespace velkor
