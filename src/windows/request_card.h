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
    //
    // Who was tapping at `finger`, in pixels, when it came goes on walking or fighting there, so it comes beside that.
    // Whoever touches it means it, as soon as it has been seen for a moment.
    void find_place(const HudBelow& hud, Rect room, std::optional<float> title_end, std::optional<Vec2> finger);

    const uint64_t number;
    bool is_awake() const;
    // Whoever has just seen it come can still answer, though its time may be up.
    double stays_until() const;
    Event<Answer> answered;

private:
    void update(double seconds) override;
    void come();
    void build();
    void build_high();
    void build_flat();
    void add_answers(Row& row);
    bool hurries() const;

    Prompts::Request _request;
    double _ends;
    Column* _content;
    double _came;                 // into sight
    double _changed = 0;          // to another question
    std::optional<Vec2> _finger;  // beside which it came
    bool _is_flat = false;
    bool _has_place = false;
};

}  // namespace velkor
