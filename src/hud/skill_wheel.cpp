#include "hud/skill_wheel.h"

#include "style/round_btn.h"

#include <algorithm>

namespace velkor {
namespace {

// From the attack button's middle, five lie on a quarter of a circle, and five more on one around that.
constexpr std::array<Vec2, SkillWheel::SKILLS> PLACES{
    {{66, 193}, {76, 144}, {103, 103}, {144, 76}, {193, 66}, {31, 121}, {58, 78}, {97, 45}, {143, 23}, {193, 16}}};

}  // namespace

void SkillWheel::build() {
    stand({frame().css.x - 278, frame().css.y - 278, 270, 270});
    auto& attack = add<RoundBtn>(RoundBtn::ATTACK);
    attack.set_rect(for_hand({180, 180, 72, 72}));
    add_hit(attack, "attack");

    for (size_t i = 0; i < SKILLS; ++i) {
        auto& button = add<RoundBtn>(RoundBtn::SKILL);
        button.set_rect(for_hand({PLACES[i].x, PLACES[i].y, 46, 46}));
        button.kbd = std::to_string((i + 1) % SKILLS);
        _buttons[i] = &button;
        show_skill(i);
        add_hit(button, "skill", i);
    }

    _page_btn = &add<RoundBtn>(RoundBtn::TOGGLE);
    _page_btn->set_rect(for_hand({238, 128, 30, 30}));
    set_page(_page);
    add_hit(*_page_btn, "page");
}

void SkillWheel::set_skill(int button, const Picture& icon, float cool) {
    if (button < 0 || button >= SKILLS) {
        return;
    }
    Skill& skill = _skills[size_t(button)];
    cool = std::clamp(cool, 0.f, 1.f);
    if (skill.icon != icon || skill.cool != cool) {
        skill = {icon, cool};
        show_skill(size_t(button));
    }
}

void SkillWheel::show_skill(size_t i) {
    if (RoundBtn* button = _buttons[i].get()) {
        button->icon = _skills[i].icon;
        button->cool = _skills[i].cool;
        button->redraw();
    }
}

void SkillWheel::set_page(int page) {
    _page = page;
    if (_page_btn) {
        _page_btn->text = std::to_string(page + 1);
        _page_btn->redraw();
    }
}

}  // namespace velkor
