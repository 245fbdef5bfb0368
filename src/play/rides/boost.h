// A booster in the own motorbike, car or cart makes it faster by half for six seconds, and then it rests.
//
//     game.part<Boost>().boost_use();                     // says why when it can't be
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"

#include <cstdint>

namespace velkor {

class BoostButton;
class HudOverlay;

class Boost {
public:
    explicit Boost(GameHost& game);

    // The one in the own vehicle; 0 without one.
    int64_t boost_id = 0;

    void boost_use();
    // Of what the own character wears to ride, a Vehicle::Type; -1 without one.
    int64_t veh_type() const;

private:
    void take_answer(const Value& m);
    void take_end(const Value& m);
    void take_booster(const Value& m);
    // 0 ends it.
    void hasten_until(double time);

    Task<> keep_button();
    void show_button();
    void show_state();
    void place_button(const HudOverlay& overlay);

    GameHost& _game;
    double _until = 0;       // it runs
    double _rest_until = 0;  // and this is when it can run again
    Ref<BoostButton> _button;
    Life _life;
};

}  // namespace velkor
