// Lies over the buttons of the HUD, in its units, and carries what comes and goes there: cards, meters, banners. Boxes
// on it that take the finger are left alone by whoever steers.
//
//     auto& card = overlay.add<Panel>(frame);
//     card.set_rect({320, 90, 260, 44});
#pragma once

#include "engine/base/ref.h"
#include "engine/ui/control.h"

#include <vector>

namespace velkor {

using namespace engine;

class Phone;
class UpperEdge;

class HudOverlay final : public Control {
public:
    explicit HudOverlay(Phone& phone);

    // For boxes on it that want a place along the upper edge.
    UpperEdge& edge() const;

private:
    // It makes room for the chat, and for arranging the HUD.
    void update(double seconds) override;
    // What one press answers for good, and comes or moves while the player fights, is dim at first and takes none.
    void keep_off_hurried();
    // Neither do the buttons of the HUD, when it has just come in place of another page.
    void keep_off_buttons();

    struct Hurried {
        Rect place;
        double awake_from;
        Ref<Control> shield;
    };

    static void lift_shields(const std::vector<Hurried>& boxes);

    Phone& _phone;
    std::vector<Hurried> _hurried;
    bool _was_away = false;
};

}  // namespace velkor
