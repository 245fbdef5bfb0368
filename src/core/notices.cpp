#include "core/notices.h"

#include "engine/base/text.h"
#include "engine/tree/tween.h"
#include "engine/ui/label.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

// On a soft shade, so that it can be read over whatever stands there.
class Toast final : public Label {
protected:
    void draw(Canvas& canvas) override {
        Vec2 text = layout().size();
        float line = style().size, beside = 0.8f * line, above = 0.12f * line;
        Rect shade{(size().x - text.x) / 2 - beside, -above, text.x + 2 * beside, text.y + 2 * above};
        canvas.box({.fill = {0.04f, 0.06f, 0.11f, 0.88f}, .radius = 0.6f * line}, shade);
        Label::draw(canvas);
    }
};

Task<> show_for_a_moment(Ref<Label> label) {
    constexpr float FROM = 1.6f;
    co_await tween(0.25, ease::back_out, [=](float t) { label->set_scale(mix(FROM, 1, t)); });
    co_await seconds(0.5);
    co_await tween(0.25, ease::linear, [=](float t) { label->set_opacity(1 - t); });
    label->free();
}

}  // namespace

void Notices::build(Control& parent) {
    _parent = &parent;
    _toast_lbl = &parent.add<Toast>();
    _toast_lbl->name = "toast";
    _toast_lbl->set_pointer_mode(PointerMode::IGNORE);
    _toast_lbl->set_align(TextAlign::CENTRE, Fit::START);
    _toast_lbl->set_wrap(true);
    _toast_lbl->hide();
    parent.resized.connect(_toast_lbl->life, [this] { place(); });
    place();
}

void Notices::toast(std::string text) {
    constexpr double SHOWN = 2.5;
    _toast_lbl->set_text(std::move(text));
    _toast_lbl->show();
    _seconds_left = SHOWN;
}

std::string_view Notices::shown() const { return _toast_lbl->visible() ? _toast_lbl->shown_text() : ""; }

void Notices::say_sys(const std::string& text) {
    sys_line(text);
    toast(text);
}

void Notices::say_once(const std::string& text) {
    constexpr double A_MOMENT = 2.5;
    std::string words = text;
    std::erase_if(words, is_digit);
    bool is_again = std::exchange(_said_for, A_MOMENT) > 0 && words == _said_once;
    _said_once = std::move(words);
    is_again ? toast(text) : say_sys(text);
}

void Notices::banner(std::string text, Color color) {
    if (_banner) {
        _banner->free();
    }
    auto& label = _parent->add<Label>(std::move(text), 96 * scale());
    label.name = "banner";
    label.set_pointer_mode(PointerMode::IGNORE);
    label.set_color(color);
    label.set_outline(7 * scale(), {0, 0, 0, 0.8f});
    label.set_align(TextAlign::CENTRE);
    label.set_anchors(Anchors::fill());
    label.life.start(show_for_a_moment(&label));
    _banner = &label;
}

void Notices::keep_right_of(float pixels) {
    if (_left != pixels) {
        _left = pixels;
        place();
    }
}

void Notices::lie_over(Over what) {
    if (std::exchange(_over, what) != what) {
        place();
    }
}

void Notices::keep_below(float pixels) {
    if (std::exchange(_top, pixels) != pixels) {
        place();
    }
}

void Notices::tick(double seconds) {
    _seconds_left -= seconds;
    _said_for -= seconds;
    _toast_lbl->set_visible(_seconds_left > 0);
}

// Everything is in proportion to the screen, so that it can be read on every phone and fits on every tablet.
float Notices::scale() const {
    constexpr Vec2 USUAL{1280, 720};
    Vec2 screen = _parent->size();
    return std::min(screen.x / USUAL.x, screen.y / USUAL.y);
}

void Notices::place() {
    float k = scale();
    _toast_lbl->set_font_size(20 * k);
    _toast_lbl->set_outline(3 * k, {0, 0, 0, 1});
    // Between what stands along the upper edge and the quests, in the header of a window, or above a title.
    constexpr float BELOW_EDGE = 78 / 720.f, IN_HEADER = 16 / 720.f, ABOVE_TITLE = 3 / 720.f;
    float top = _over == Over::WORLD ? BELOW_EDGE : _over == Over::WINDOW ? IN_HEADER : ABOVE_TITLE;
    top = _top > 0 ? 0 : top;
    // Beside the money in a header.
    float most = _over == Over::WINDOW ? 280.f : 320.f;
    float room = _parent->size().x - _left, half = std::min(most * k, room / 2);
    _toast_lbl->set_anchors({0, top, 0, top, _left + room / 2 - half, _top, _left + room / 2 + half, _top});
}

}  // namespace velkor
