#include "lobby/ld_screen.h"

#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/ui/label.h"
#include "engine/ui/picture_box.h"
#include "lobby/ld_parts.h"
#include "lobby/ld_tips.h"

#include <algorithm>
#include <cmath>

namespace velkor {

LdScreen::LdScreen() {
    set_clips(true);
    set_pointer_mode(PointerMode::STOP);
    add<ColorBox>(LD_NIGHT).set_anchors(Anchors::fill());
    _art = &add<LdArt>();
    _frame = &add<LdFrame>();
    _name_label = &add<Label>();
    _name_label->set_align(TextAlign::CENTRE);
    _name_label->set_outline(2, {0, 0, 0, 0.85f});
    _tip_label = &add<Label>();
    _tip_label->set_wrap(true, 3);
    _step_label = &add<Label>();
    _step_label->set_align(TextAlign::RIGHT);
    _step_label->set_color({1, 1, 1, 0.78f});
    _step_label->set_wrap(true, 2);
    _wheel = &add<LdWheel>();
    resized.connect(life, [this] { place(); });
    hide();
}

void LdScreen::begin(const Value& map) {
    _map_name = text(map, "name");
    _name_label->set_text(_map_name.empty() ? "" : "< " + _map_name + " >");
    _tip_label->set_text(random_tip());
    set_progress(0, "");
    _art->begin(map);
    place();
}

void LdScreen::set_progress(double fraction, const std::string& step) {
    _frame->set_progress(fraction);
    std::string_view rest = step;
    if (!_map_name.empty() && rest.starts_with(_map_name)) {
        rest.remove_prefix(_map_name.size());
        while (rest.starts_with(' ') || rest.starts_with("—")) {
            rest.remove_prefix(rest.starts_with(' ') ? 1 : std::string_view("—").size());
        }
    }
    std::string shown = trimmed(rest);
    if (fraction > 0 && fraction < 1) {
        shown += format("  %d%%", int(fraction * 100));
    }
    _step_label->set_text(trimmed(shown));
}

// ---- frames

void LdScreen::visibility_changed() {
    Control::visibility_changed();
    set_updating(visible());
    if (!visible()) {
        _art->let_go();
    }
}

void LdScreen::update(double seconds) {
    _wheel->go_on(seconds);
    _art->go_on(seconds);
    _frame->go_on();
}

// ---- places

void LdScreen::place() {
    float w = size().x, h = size().y;
    if (w < 10 || h < 10) {
        return;
    }
    float k = ld_unit(h), high = ld_band(h), bottom = h - high;
    _art->set_rect({0, high, w, h - 2 * high});
    _frame->set_rect({0, 0, w, h});
    _name_label->set_font_size(std::clamp(28 * k, 16.f, 30.f));
    _name_label->set_rect({0, 0, w, high});

    // Nothing to read lies under a notch.
    Rect safe = Device::main().safe_area();
    float left = std::max(safe.x, 28 * k) + 12 * k;
    float right = (safe.w > 0 ? std::min(safe.right(), w - 28 * k) : w - 28 * k) - 12 * k;
    _frame->set_places(_map_name.empty() ? 0 : _name_label->least_width() + 24 * k, left + 17 * k);

    float wheel = 104 * k;
    _wheel->set_rect({right - wheel, bottom + (high - wheel) / 2, wheel, wheel});
    float step = std::clamp(0.22f * w, 160.f, 340.f), step_left = right - wheel - 16 * k - step;
    _step_label->set_font_size(std::clamp(18 * k, 12.f, 18.f));
    _step_label->set_rect({step_left, bottom, step, high});
    float tip_left = left + 50 * k;
    _tip_label->set_font_size(std::clamp(22 * k, 13.f, 20.f));
    _tip_label->set_rect({tip_left, bottom, step_left - 16 * k - tip_left, high});
}

// ---- for tests

std::string_view LdScreen::art() const { return _art->path(); }
std::string_view LdScreen::map_title() const { return _name_label->text(); }
std::string_view LdScreen::step() const { return _step_label->text(); }
std::string_view LdScreen::tip() const { return _tip_label->text(); }

}  // namespace velkor
