// A part of the HUD. It remembers what it shows in plain fields and builds its controls from them, so that it can be
// built anew at any time: for another size of the screen, or in other colours.
//
//     class PotionSlots : public HudPart {
//         void build() override {
//             stand({frame().css.x - 396, frame().css.y - 54, 146, 44});
//             for (...) add_hit(add_box(*this, {4, 2, 42, 42}, BoxKind::BTN, 10), "potion", slot);
//         }
//     };
//
// Buttons of the HUD take no finger themselves. Whoever reads the touches asks the HUD what is under them.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/text_style.h"
#include "hud/hud_frame.h"
#include "hud/hud_layout.h"
#include "style/pc_box.h"

#include <string>
#include <vector>

namespace velkor {

class FitText;

// A button of the HUD, and what a press on it raises.
struct HudHit {
    Ref<Control> control;
    std::string action;
    Value argument;
};

class HudPart : public Control {
public:
    void build_anew();

    // Later ones lie above earlier ones.
    const std::vector<HudHit>& hits() const { return _hits; }

    // Moved, scaled and faded by the player, around the place for which it was built.
    void set_spot(const HudSpot& spot);
    const HudSpot& spot() const { return _spot; }
    // What of the HUD it takes at present, in the HUD's units.
    virtual Rect area() const;
    // Where a finger takes hold of it to move it elsewhere.
    virtual Rect grip() const { return area(); }

protected:
    // The name is that of the part in the player's layout.
    HudPart(HudFrame& frame, std::string part_name);

    virtual void build() = 0;

    HudFrame& frame() const { return _frame; }
    // Its place on the HUD. Scaled, it keeps its upper left corner.
    void stand(Rect rect, float scale = 1);
    // A place on it, made for the right hand. For the left one it is the other way round.
    Rect for_hand(Rect place) const;
    void add_hit(Control& control, std::string action, Value argument = nullptr);

    // ---- controls that let the finger through
    // Boxes stretch what they hold. Whatever has a place of its own on one goes in here.
    static Control& add_room(Container& box);
    static PcBox& add_box(Control& to, Rect rect, BoxKind kind, float radius = 3);
    static FitText& add_text(Control& to, Rect rect, std::string text, float font_size, Color color,
                             TextAlign align = TextAlign::LEFT, float outline = 3);

private:
    HudFrame& _frame;
    std::vector<HudHit> _hits;
    Vec2 _built_at;
    float _built_scale = 1;
    HudSpot _spot;
};

}  // namespace velkor
