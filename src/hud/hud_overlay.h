// Lies over the buttons of the HUD, in its units, and carries what comes and goes there: cards, meters, banners. Boxes
// on it that take the finger are left alone by whoever steers.
//
//     auto& card = overlay.add<Panel>(frame);
//     card.set_rect({320, 90, 260, 44});
#pragma once

#include "engine/ui/control.h"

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

    Phone& _phone;
};

}  // namespace velkor
