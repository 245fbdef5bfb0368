// A round button of metal, for the game's own screen: to attack, to use a skill, or to switch something. It takes no
// finger: whoever reads the touches tells it.
//
//     auto& skill = hud.add<RoundBtn>(RoundBtn::SKILL);
//     skill.icon = tables.skill_icon(id);
//     skill.cool = 0.25f;                             // a quarter of its rest is left
//     skill.redraw();
#pragma once

#include "engine/ui/control.h"

#include <string>

namespace velkor {

using namespace engine;

class RoundBtn : public Control {
public:
    enum Style : uint8_t { ATTACK = 1, SKILL, TOGGLE };
    explicit RoundBtn(Style style = TOGGLE) : _style(style) { set_pointer_mode(PointerMode::IGNORE); }

    // ---- what it shows; ask for `redraw` after a change
    std::string text;  // of a toggle
    float font_size = 11;
    bool on = false;
    std::string kbd;  // the key that does the same as this skill
    Picture icon;
    float cool = 0;  // 1 when the skill was just used, 0 when it is ready

    void flash();

    std::string_view shown_text() const override { return text; }

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_disc(Canvas& canvas) const;
    void draw_place(Canvas& canvas) const;
    void draw_sword(Canvas& canvas) const;
    void draw_skill(Canvas& canvas) const;
    void draw_toggle(Canvas& canvas) const;

    Style _style;
};

// Draws the middle of a picture, `zoom` times larger, cut to a circle.
void draw_circle_tex(Canvas& canvas, const Picture& picture, Vec2 centre, float radius, float zoom = 1);

}  // namespace velkor
