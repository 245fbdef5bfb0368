#include "hud/notices.h"

#include "engine/ui/label.h"

namespace velkor {

void Notices::build(Control& parent) {
    _toast_lbl = &parent.add<Label>();
    _toast_lbl->name = "toast";
    _toast_lbl->set_pointer_mode(PointerMode::IGNORE);
    _toast_lbl->set_align(TextAlign::CENTRE, Fit::START);
    _toast_lbl->set_wrap(true);
    _toast_lbl->hide();
    parent.resized.connect(_toast_lbl->life, [this, &parent] { place(parent.size()); });
    place(parent.size());
}

void Notices::toast(std::string text) {
    constexpr double SHOWN = 2.5;
    _toast_lbl->set_text(std::move(text));
    _toast_lbl->show();
    _seconds_left = SHOWN;
}

void Notices::say_sys(const std::string& text) {
    sys_line(text);
    toast(text);
}

void Notices::tick(double seconds) {
    _seconds_left -= seconds;
    _toast_lbl->set_visible(_seconds_left > 0);
}

// In proportion to the screen, so that it can be read on every phone.
void Notices::place(Vec2 parent) {
    constexpr float HEIGHT = 720;
    float k = parent.y / HEIGHT;
    _toast_lbl->set_font_size(20 * k);
    _toast_lbl->set_outline(3 * k, {0, 0, 0, 1});
    _toast_lbl->set_anchors({0.5f, 0, 0.5f, 0, -320 * k, 70 * k, 320 * k, 70 * k});
}

}  // namespace velkor
