// Six round buttons beside the skills: to mount, to fight players, to keep the peace, to choose a target, to pick
// things up, and to run. Those that are switched on have a green ring.
//
//     phone.toggles.set_flag("pk", world.pk_on);
//     phone.toggles.set_run(world.movement.run);
#pragma once

#include "hud/hud_part.h"

#include <map>

namespace velkor {

class RoundBtn;

class SideToggles final : public HudPart {
public:
    explicit SideToggles(HudFrame& frame) : HudPart(frame, "side") {}

    // "veh", "pk", "peace", "target", "pick" or "run"; others do nothing.
    void set_flag(std::string_view name, bool on);
    // Its text says which it is.
    void set_run(bool on);

    // One of them stands above the row.
    Rect area() const override;

private:
    void build() override;
    void show_flag(std::string_view name);

    std::map<std::string, bool, std::less<>> _on;
    std::map<std::string, Ref<RoundBtn>, std::less<>> _buttons;
};

}  // namespace velkor
