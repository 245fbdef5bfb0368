// What the right thumb does: attack, and ten skills on two arcs around that, of which there are several pages.
//
//     phone.wheel.set_skill(0, icon, 0.25f);                  // a quarter of its rest is left
#pragma once

#include "hud/hud_part.h"

#include <array>

namespace velkor {

class RoundBtn;

class SkillWheel final : public HudPart {
public:
    static constexpr int SKILLS = 10;

    explicit SkillWheel(HudFrame& frame) : HudPart(frame, "wheel") {}

    // Costs nothing when it is what the button shows already. `cool` is 1 when it was just used, 0 when it is ready.
    void set_skill(int button, const Picture& icon, float cool = 0);
    // The first one is 0.
    void set_page(int page);

private:
    struct Skill {
        Picture icon;
        float cool = 0;
    };

    void build() override;
    void show_skill(size_t button);

    std::array<Skill, SKILLS> _skills;
    std::array<Ref<RoundBtn>, SKILLS> _buttons;
    Ref<RoundBtn> _page_btn;
    int _page = 0;
};

}  // namespace velkor
