// Large words across the middle of the screen, for what everybody should notice. They come one after the other, but
// none much too late, and the finger goes through them.
//
//     game.part<CentreBanner>().show("✨ BONUS TIME", "EXP +50%", "#ffd75a"_color);
//     game.part<CentreBanner>().show_now("FIGHT!", "", "#ffffff"_color);          // in a moment it won't be true
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

#include <deque>
#include <string>

namespace engine {
class Control;
}

namespace velkor {

class CentreBanner {
public:
    explicit CentreBanner(GameHost& game) : _game(game) {}

    // The second line may be empty.
    void show(std::string title, std::string about, Color color, double length = USUAL);
    // In place of the one that shows.
    void show_now(std::string title, std::string about, Color color, double length = USUAL);
    // Words are there, or about to come.
    bool busy() const { return _busy; }

private:
    static constexpr double USUAL = 3.6;
    struct Words {
        std::string title, about;
        Color color;
        double length;
        bool at_once;
        double until;  // then it is too late to begin
    };
    Task<> take_turns();
    void write(Words words);

    GameHost& _game;
    std::deque<Words> _waiting;
    Ref<Control> _shown;
    bool _busy = false;
    Life _turns;
};

}  // namespace velkor
