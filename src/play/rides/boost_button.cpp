#include "play/rides/boost_button.h"

#include "engine/ui/text_style.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace velkor {
namespace {

struct Colors {
    Color ring, face, rim;
    float bolt;
    Color caption;
};
// By the states of the button.
constexpr std::array<Colors, 4> COLORS{{{"#3b82f6"_color, "#1f3050"_color, "#c9a85a"_color, 1, "#ffe7a6"_color},
                                        {"#ff8a1f"_color, "#d4521b"_color, "#ffe08a"_color, 0.25f, "#ffe7a6"_color},
                                        {"#8ea3c2"_color, "#1d2433"_color, "#6b7280"_color, 0.25f, "#a9b4c6"_color},
                                        {"#4b5563"_color, "#1f3050"_color, "#c9a85a"_color, 0.5f, "#ffe7a6"_color}}};

}  // namespace

BoostButton::BoostButton() {
    name = "boost";
    set_updating(true);
}

void BoostButton::set_state(State state, float part, std::string number) {
    constexpr float SEEN = 0.005f;
    part = std::clamp(part, 0.f, 1.f);
    if (state != _state || number != _number || std::abs(part - _part) > SEEN) {
        _state = state;
        _part = part;
        _number = std::move(number);
        redraw();
    }
}

void BoostButton::update(double seconds) {
    _time += seconds;
    if (_state == READY || _state == ON) {
        redraw();
    }
}

void BoostButton::pointer(PointerEvent& event) {
    if (event.left_press()) {
        event.handled = true;
        tapped();
    }
}

void BoostButton::draw(Canvas& canvas) {
    constexpr float TOP = radians(-90), WHOLE = radians(360);
    const Colors& colors = COLORS[_state];
    float radius = std::min(size().x, size().y) / 2, face = radius - 8;
    Vec2 centre = size() / 2;
    if (_state == READY) {
        constexpr double PERIOD = 2.2;
        auto along = float(std::fmod(_time, PERIOD) / PERIOD);
        canvas.ring(centre, radius - 2 + 6 * along, {0.37f, 0.83f, 1, 0.55f * (1 - along)}, 2);
    } else if (_state == ON) {
        centre += Vec2{float(std::sin(70 * _time)), float(std::cos(55 * _time))} * 0.8f;
    }
    canvas.ring(centre, radius - 4, {0.04f, 0.07f, 0.13f, 0.8f}, 6);
    if (_part > 0.001f) {
        canvas.arc(centre, radius - 4, TOP, TOP + WHOLE * _part, colors.ring, 5);
    }
    canvas.disc(centre, face, colors.face);
    canvas.ring(centre, face, colors.rim, 1.5f);
    draw_bolt(canvas, centre, face, colors.bolt);
    auto write = [&](std::string_view text, float font_size, float baseline, Color color, float darkness) {
        TextPaint paint{.color = color, .outline = 2, .outline_color = {0, 0, 0, darkness}};
        canvas.text(*default_font(), font_size, text, {0, baseline}, paint, TextAlign::CENTRE, size().x);
    };
    write(_number, radius * 0.62f, centre.y + radius * 0.22f, {}, 0.8f);
    write(shown_text(), 11, size().y + 12, colors.caption, 0.85f);
}

void BoostButton::draw_bolt(Canvas& canvas, Vec2 centre, float radius, float opacity) const {
    constexpr float DRAWN_FOR = 12;
    std::array<Vec2, 6> bolt{{{1.6f, -9.8f}, {-7, 1.4f}, {-1.4f, 1.4f}, {-2.8f, 9.8f}, {6, -1.8f}, {0.3f, -1.8f}}};
    for (Vec2& corner : bolt) {
        corner = centre + corner * (radius / DRAWN_FOR);
    }
    canvas.polygon(bolt, {0.96f, 0.97f, 1, opacity});
}

}  // namespace velkor
