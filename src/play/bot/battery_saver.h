// A dark screen for a phone that is left alone while the bot plays: it tells how things stand, draws a few frames a
// second, and goes at a touch. The bot stopping doesn't end it, or nobody would read that.
//
//     game.part<BatterySaver>().saver_set(true);
//
// It comes by itself when nobody has touched the screen for a while. `VK_SAVERTEST=5` is that while in seconds, and
// lets it come where there is nothing to touch, too.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

#include <string>

namespace engine {
class Column;
class Control;
struct PointerEvent;
}  // namespace engine

namespace velkor {

class Bot;

class BatterySaver {
public:
    // It has to hear the finger before all others, so it is made before them.
    explicit BatterySaver(GameHost& game);
    BatterySaver(const BatterySaver&) = delete;
    BatterySaver& operator=(const BatterySaver&) = delete;

    // Only in the world.
    void saver_set(bool on);
    bool shown() const { return bool(_cover); }
    // As the bot and its settings want it.
    void keep_screen() const;
    // Why the bot stopped meanwhile, if it is known.
    const std::string& reason() const { return _reason; }

private:
    void bot_switched();
    // True when the touch woke it.
    bool saver_touch(const PointerEvent& event);
    // False when it was awake.
    bool wake();
    void stay_away();
    Task<> watch();
    void saver_tick();

    void draw();
    void fill(Column& card);
    void add_bar(Column& card, const char* name, std::string_view key, Color color) const;
    void place_card();

    GameHost& _game;
    Bot& _bot;
    double _awake_since = 0;
    Ref<Control> _cover;
    Ref<Control> _card, _off;
    std::string _reason;
    int _drawings = 0;
    Vec2 _aside;  // from the middle of the screen
    Life _life;
};

}  // namespace velkor
