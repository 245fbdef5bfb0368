#include "hud/side_toggles.h"

#include "style/round_btn.h"

#include <array>

namespace velkor {
namespace {

struct ToggleKind {
    const char* name;
    const char* text;
    Vec2 place;
    float font_size = 11;
};
constexpr std::array<ToggleKind, 6> TOGGLES{{{"veh", "รถ", {50, 0}},
                                             {"pk", "PK", {2, 0}},
                                             {"peace", "⚔", {2, -46}, 16},
                                             {"target", "เป้า", {98, 0}},
                                             {"pick", "เก็บ", {146, 0}},
                                             {"run", "วิ่ง", {194, 0}}}};
constexpr float SIDE = 40;

}  // namespace

void SideToggles::build() {
    stand({frame().css.x - 484, frame().css.y - 100, 234, SIDE});
    for (const ToggleKind& kind : TOGGLES) {
        if (!frame().can(kind.name, nullptr)) {
            continue;
        }
        auto& button = add<RoundBtn>(RoundBtn::TOGGLE);
        button.text = kind.text;
        button.font_size = kind.font_size;
        button.set_rect(for_hand({kind.place.x, kind.place.y, SIDE, SIDE}));
        _buttons[kind.name] = &button;
        add_hit(button, kind.name);
        show_flag(kind.name);
    }
}

void SideToggles::set_flag(std::string_view name, bool on) {
    _on[std::string(name)] = on;
    show_flag(name);
}

void SideToggles::set_run(bool on) { set_flag("run", on); }

void SideToggles::show_flag(std::string_view name) {
    auto found = _buttons.find(name);
    if (found == _buttons.end() || !found->second) {
        return;
    }
    RoundBtn& button = *found->second;
    auto state = _on.find(name);
    button.on = state != _on.end() && state->second;
    if (name == "run" && state != _on.end()) {
        button.text = button.on ? "วิ่ง" : "เดิน";
    }
    button.redraw();
}

Rect SideToggles::area() const {
    Rect row = HudPart::area();
    float above = 46 * scale().y;
    return {row.x, row.y - above, row.w, row.h + above};
}

}  // namespace velkor
