// The panel of a player whose character lies dead: the ways back, why one of them is closed, and how long until the
// character gets up by itself.
//
//     revive.build(*screens.hud);
//     world.signals.me_dead.connect(life, [&] { revive.die(); });
//     if (revive.shown()) ...                                  // nothing behind it may be touched
#pragma once

#include "engine/base/ref.h"
#include "engine/net/dispatcher.h"

#include <string>
#include <vector>

namespace engine {
class Column;
class Control;
class Label;
class ProgressBar;
}  // namespace engine

namespace velkor {

using namespace engine;

class Notices;
class PcBox;

class Revive {
public:
    Revive(Dispatcher& dispatcher, Notices& notices);
    Revive(const Revive&) = delete;
    Revive& operator=(const Revive&) = delete;

    // Above everything that `hud` holds by now.
    void build(Control& hud);

    // The own character has died...
    void die();
    // ... and lives again, or the player has left the world.
    void hide();
    bool shown() const;

private:
    // Ways back to life, as the server numbers them; the same numbers are the bits of those that it allows.
    enum Way { AT_THE_START = 1, WITH_AN_ITEM = 4, BY_A_FRIEND = 8, BY_ITSELF = 16 };

    struct Offer {
        Way way;
        const char* icon;
        const char* label;
        bool allowed;
    };
    // From the best to the least.
    std::vector<Offer> offers() const;

    void take_state(const Value& m);
    void take_answer(const Value& m);

    void draw();
    void add_button(Column& column, const Offer& offer, bool is_best);
    void add_countdown(Column& column);
    Task<> count_down(Ref<Label> label, Ref<ProgressBar> bar);
    void place();

    void choose(Way way);
    Task<> let_choose(double after);

    Notices& _notices;
    PcBox* _revive_box = nullptr;

    int64_t _state = 7;
    double _time = 0;      // from the last state to getting up by itself...
    double _deadline = 0;  // ... and when that is
    bool _is_new = false;  // the thumb still strikes where a button lies now
    bool _busy = false;    // something was chosen, and no answer is here yet
    std::string _refusal;  // why the last choice failed

    Life _waiting;
    Life _life;
};

}  // namespace velkor
