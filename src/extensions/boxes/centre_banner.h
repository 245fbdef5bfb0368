// Large words across the middle of the screen, for what everybody should notice. They come one after the other, but
// none much too late, and the finger goes through them.
//
//     game.part<CentreBanner>().show("✨ BONUS TIME", "EXP +50%", "#ffd75a"_color);
#pragma once

#include "app_core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"

#include <string>

namespace velkor {

class CentreBanner {
public:
    explicit CentreBanner(GameHost& game) : _game(game) {}

    // The second line may be empty.
    void show(std::string title, std::string about, Color color, double length = 3.6);
    // Words are there, or about to come.
    bool busy() const;

private:
    struct Words {
        std::string title, about;
        Color color;
        double length;
    };
    Task<> show_later(double pause, Words words);
    void show_now(Words words);

    GameHost& _game;
    double _free_from = 0;  // when the last one has gone
    Life _life;
};

}  // namespace velkor
