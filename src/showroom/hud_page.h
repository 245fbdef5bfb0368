// The touch HUD over the village, with as much in it as a busy evening brings. Its buttons answer a little: skills
// rest, the chat opens, and the menu arranges the HUD.
#pragma once

#include "core/current_world.h"
#include "hud/name_plates.h"
#include "hud/phone.h"
#include "showroom/scene_page.h"
#include "world/world.h"

namespace showroom {

class HudPage final : public ScenePage {
public:
    HudPage();

    bool complete() const override;

protected:
    void pointer(PointerEvent& event) override;
    void update(double seconds) override;

private:
    Task<> enter();
    void fit();
    void fill_skills();
    void fill();
    void meet_people();
    void talk();
    void answer(const std::string& action, const Value& argument);

    Record _me;
    World* _crowded;
    CurrentWorld _now;
    HeadChat _head_chat{_now};
    Control* _screen;  // in pixels, as the HUD wants it
    Phone* _phone;
    TexturePtr _map;
    std::array<double, SkillWheel::SKILLS> _ready_at{};
    bool _entered = false;
    bool _walking = false;
};

}  // namespace showroom
