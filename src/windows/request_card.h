// The card on which somebody else's question stands. It lies over whatever shows and takes only the fingers that touch
// it; what is beside it goes on as if it weren't there.
#pragma once

#include "core/prompts.h"
#include "engine/base/event.h"
#include "looks/pc_box.h"

#include <cstdint>
#include <optional>

namespace velkor {

using namespace engine;

class HudBelow;

class RequestCard final : public PcBox {
public:
    enum Answer { YES, NO, NONE, TOO_LATE };

    RequestCard(uint64_t number, const Prompts::Request& request, double ends);
    // Also anew: what the player is pressing stays pressed. Who finds another question there can refuse it at once, but
    // not agree.
    void fill(const Prompts::Request& request, double ends);

    // Over the world it covers nothing that is pressed in a fight. Over a window it is as low as the title and ends
    // where that does: what one pays, gives away or presses there stays in view. Neither does it ever lie over what is
    // written into, or over the title of a dialog; other players wait where there is no room beside those. It stays
    // where it is until something of the kind comes in its way: it must not run away from the finger. Once a frame, in
    // the HUD's units.
    void find_place(const HudBelow& hud, Rect room, std::optional<float> title_end);

    const uint64_t number;
    // Its buttons take no press until nobody has touched it for a moment: it may have come under a finger that means
    // something else, and goes on tapping there.
    bool is_awake() const;
    Event<Answer> answered;

private:
    void update(double seconds) override;
    void build();
    void build_high();
    void build_flat();
    void add_answers(Row& row);
    void press(Answer answer);
    bool hurries() const;

    Prompts::Request _request;
    double _ends;
    Column* _content;
    Control* _shield;
    double _wakes;
    double _may_agree = 0;  // from this moment on
    bool _is_flat = false;
    bool _has_place = false;
};

}  // namespace velkor
