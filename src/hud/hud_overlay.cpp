#include "hud/hud_overlay.h"

#include "engine/base/time.h"
#include "engine/ui/containers.h"
#include "hud/phone.h"
#include "items/shield.h"
#include "looks/sizes.h"
#include "looks/ui_kit.h"

#include <algorithm>
#include <utility>

namespace velkor {

HudOverlay::HudOverlay(Phone& phone) : _phone(phone) {
    name = "overlay";
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
    set_anchors(Anchors::fill());
    set_updating(true);
}

UpperEdge& HudOverlay::edge() const { return _phone.edge; }

void HudOverlay::update(double) {
    set_visible(!_phone.sheet.is_open() && !_phone.editor.is_open());
    keep_off_buttons();
    keep_off_hurried();
}

void HudOverlay::keep_off_hurried() {
    constexpr float SLIGHTLY = 16;
    constexpr Color VEIL{0, 0, 0, 0.5f};
    if (!visible_in_tree()) {
        return lift_shields(_hurried);  // they stay where they are behind a window or the chat
    }
    std::vector<Hurried> before = std::exchange(_hurried, {});
    for (const Rect& place : edge().hurried()) {
        auto old = std::ranges::find_if(before, [&place](const Hurried& box) {
            return distance(box.place.position(), place.position()) < SLIGHTLY;
        });
        if (old == before.end()) {
            _hurried.push_back({place, now() + ASLEEP, {}});
        } else {
            _hurried.push_back({place, old->awake_from, std::exchange(old->shield, {})});
        }
        Hurried& box = _hurried.back();
        if (!box.shield && now() < box.awake_from) {
            box.shield = &add_shield(_phone, box.awake_from - now());
            box.shield->add<Panel>(UiKit::flat(VEIL, {}, 0, Sizes::ROUND)).set_anchors(Anchors::fill());
        }
        if (box.shield) {
            box.shield->set_rect(place);
        }
    }
    lift_shields(before);
}

void HudOverlay::lift_shields(const std::vector<Hurried>& boxes) {
    for (const Hurried& box : boxes) {
        if (box.shield) {
            box.shield->free();
        }
    }
}

void HudOverlay::keep_off_buttons() {
    constexpr float CLOSE = 7;
    bool is_away = !_phone.parent()->visible_in_tree();
    if (!std::exchange(_was_away, is_away) || is_away) {
        return;
    }
    for (const Rect& button : _phone.areas({&_phone.wheel, &_phone.potions, &_phone.toggles, &_phone.top})) {
        put_to_sleep(_phone).set_rect(button.grown(CLOSE));
    }
}

}  // namespace velkor
