// The card on which somebody else's question stands. It lies over whatever shows and takes only the fingers that touch
// it; what is beside it goes on as if it weren't there.
#pragma once

#include "core/prompts.h"
#include "engine/base/event.h"
#include "looks/pc_box.h"

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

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

    // Its own place, and that for which it has made way.
    std::vector<Rect> keeps_clear(const HudBelow& hud) const;

    const uint64_t number;
    // Its buttons take no press until nobody has touched it for a moment, and look like that: it may have come under a
    // finger that means something else. When that goes on tapping, the card makes way for it. Whoever touches it there
    // means it.
    bool is_awake() const;
    // Whoever has just seen it come can still answer, though its time may be up.
    double stays_until() const;
    Event<Answer> answered;

private:
    void update(double seconds) override;
    void build();
    void build_high();
    void build_flat();
    void add_answers(Row& row);
    bool takes(Answer answer) const;
    void dim_answers();
    void take_tap_in_sleep(Vec2 place);
    bool has_made_way() const;
    bool hurries() const;

    Prompts::Request _request;
    double _ends;
    Column* _content;
    Control* _shield;
    std::vector<std::pair<Answer, Control*>> _answers;
    double _came;  // into sight
    double _wakes;
    double _may_agree = 0;        // from this moment on
    int _taps = 0;                // while it slept
    std::optional<Vec2> _finger;  // for which it makes way, in pixels
    bool _is_flat = false;
    bool _has_place = false;
};

}  // namespace velkor
