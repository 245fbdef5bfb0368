// The card on which somebody else's question stands. It lies over whatever shows and takes only the fingers that touch
// it; what is beside it goes on as if it weren't there.
#pragma once

#include "engine/base/event.h"
#include "ui_toolkit/pc_box.h"
#include "windows/prompts.h"

#include <cstdint>

namespace velkor {

using namespace engine;

class Phone;

class RequestCard final : public PcBox {
public:
    enum Answer { YES, NO, NONE, TOO_LATE };

    explicit RequestCard(uint64_t number);
    // Also anew: what the player is pressing stays pressed.
    void fill(const Prompts::Request& request, double ends);

    // Over boxes and windows, but over nothing that is pressed in a fight or written into. There it stays until
    // something of the kind comes in its way: it must not run away from the finger. Once a frame, in the HUD's units.
    void find_place(const Phone& phone, Rect room, bool over_window);

    const uint64_t number;
    // Its buttons take no press at first: it may have come under a finger that meant something else.
    bool is_awake() const;
    Event<Answer> answered;

private:
    void update(double seconds) override;
    void add_answers(Row& row, const Prompts::Request& request);

    Column* _content;
    Control* _shield;
    double _wakes;
    bool _has_place = false;
};

}  // namespace velkor
