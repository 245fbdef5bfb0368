// The card on which somebody else's question stands. It lies over whatever shows and takes only the fingers that touch
// it; what is beside it goes on as if it weren't there.
#pragma once

#include "core/prompts.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "style/pc_box.h"

#include <optional>

namespace velkor {

using namespace engine;

class HudBelow;

class RequestCard final : public PcBox {
public:
    enum Answer { YES, NO, NONE, TOO_LATE };

    explicit RequestCard(const Prompts::Request& request);
    // Also anew, when he asks once more: what the player is pressing stays pressed.
    void fill(Prompts::Request request);
    const Prompts::Request& request() const { return _request; }

    // Over the world it stands right below the menu, as far right as there is room: there no thumb rests, and hardly
    // anybody who walks by tapping aims. Over a window it is as low as the title and ends where that does: what one
    // pays, gives away or presses there stays in view. Nor does it lie over what is written into, and where a keyboard
    // leaves no room for it, only its title shows. Once a frame, in the HUD's units.
    void find_place(const HudBelow& hud, Rect room, std::optional<float> title_end);

    // By the player, or because time is up.
    Event<Answer> answered;

private:
    Task<> run_out();
    void build();
    void add_words(Row& row);
    void add_answers(Row& row);

    Prompts::Request _request;
    double _ends = 0;
    Vec2 _whole;
    bool _is_over_window = false;
    bool _is_title = false;  // and nothing else
    bool _was_seen = false;
};

}  // namespace velkor
