#include "hud/hud_overlay.h"

#include "hud/phone.h"

namespace velkor {

HudOverlay::HudOverlay(Phone& phone) : _phone(phone) {
    name = "overlay";
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
    set_anchors(Anchors::fill());
    set_updating(true);
}

UpperEdge& HudOverlay::edge() const { return _phone.edge; }

void HudOverlay::update(double) { set_visible(!_phone.sheet.is_open() && !_phone.editor.is_open()); }

}  // namespace velkor
