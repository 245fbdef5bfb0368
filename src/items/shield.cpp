#include "items/shield.h"

#include "engine/base/flow.h"
#include "engine/base/time.h"
#include "engine/ui/button.h"
#include "engine/ui/picture_box.h"

#include <algorithm>
#include <ranges>
#include <string>
#include <vector>

namespace velkor {
namespace {

struct Standing {
    Rect place;  // what can be seen of it, in pixels
    std::string meaning;
};

// Seconds and sums that are written on it count on.
std::string meaning_of(const Button& button) {
    std::string meaning = button.name.empty() ? std::string(button.shown_text()) : button.name;
    if (button.name.empty()) {
        std::erase_if(meaning, [](char letter) { return letter >= '0' && letter <= '9'; });
    }
    return meaning;
}

std::vector<Standing> buttons_below(const Control& layer) {
    std::vector<Standing> all;
    for (const Button* button : layer.all<Button>()) {
        Rect place = button->visible_in_tree() ? button->screen_rect() : Rect();
        for (auto* around = button->above<Control>(); around; around = around->above<Control>()) {
            place = around->clips() ? place.cut(around->screen_rect()) : place;
        }
        if (place.w > 0 && place.h > 0) {
            all.push_back({place, meaning_of(*button)});
        }
    }
    return all;
}

const Standing* uppermost_at(Vec2 place, const std::vector<Standing>& all) {
    auto found = std::ranges::find_if(all | std::views::reverse,
                                      [place](const Standing& one) { return one.place.contains(place); });
    return found == all.rend() ? nullptr : &*found;
}

Task<> cover_others(Control& layer, std::vector<Standing> before) {
    co_await next_frame();
    Rect all = layer.screen_rect();
    std::vector<Standing> after = buttons_below(layer);
    for (const Standing& button : after) {
        const Standing* old = uppermost_at(button.place.centre(), before);
        bool can_be_pressed = uppermost_at(button.place.centre(), after) == &button;
        if (can_be_pressed && old && old->meaning != button.meaning) {
            float scale = layer.screen_scale();
            Rect place = button.place.moved(-all.position());
            add_shield(layer, ON_ITS_WAY)
                .set_rect({place.x / scale, place.y / scale, place.w / scale, place.h / scale});
        }
    }
}

// Several may lie there: the youngest comes last, and has the last word.
class Dimmer final : public Control {
public:
    Dimmer(Control& what, double length) : _what(what), _wakes(now() + length) { set_updating(true); }

protected:
    void entered() override { update(0); }
    void update(double) override {
        constexpr double LIGHTS_UP = 0.15;
        set_light(mix(1.f, 0.5f, float(std::clamp((_wakes - now()) / LIGHTS_UP, 0., 1.))));
    }
    void leaving() override { set_light(1); }

private:
    void set_light(float light) { _what.set_tint({light, light, light, _what.tint().a}); }

    Control& _what;
    double _wakes;
};

}  // namespace

Control& add_shield(Control& over, double length) {
    auto& shield = over.add<ColorBox>(Color{0, 0, 0, 0});
    shield.name = "shield";
    shield.set_anchors(Anchors::fill());
    shield.life.start([](Control& self, double seconds_asleep) -> Task<> {
        co_await seconds(seconds_asleep);
        self.free();
    }(shield, length));
    return shield;
}

Control& put_to_sleep(Control& what, double length) {
    auto& shield = add_shield(what, length);
    shield.add<Dimmer>(what, length);
    return shield;
}

void keep_off_others(Control& layer) { layer.life.start(cover_others(layer, buttons_below(layer))); }

}  // namespace velkor
