/*
 * Draws a round button in layers: first the metal disc, or a faint ring for a skill without an
 * icon, then the sword, skill or toggle on it. The public fields are read afresh at each drawing
 * and nothing watches them. The radius is half the width, while the centre is taken from both
 * sides, so the button has to be square to look right.
 */
#include "style/round_btn.h"

#include "engine/ui/text_style.h"
#include "style/press_flash.h"
#include "style/vk_theme.h"

#include <array>

namespace velkor {
namespace {

constexpr float WHOLE = radians(360);
constexpr float TOP = radians(-90);

// On a sheet of 64 x 64.
constexpr std::array<Vec2, 14> SWORD{{{8, 54},
                                      {14, 56},
                                      {34, 36},
                                      {40, 42},
                                      {44, 38},
                                      {38, 32},
                                      {52, 18},
                                      {52, 8},
                                      {42, 8},
                                      {28, 22},
                                      {22, 16},
                                      {18, 20},
                                      {24, 26},
                                      {4, 46}}};

TextPaint outlined(Color color) { return {.color = color, .outline = 1.5f}; }

}  // namespace

void RoundBtn::flash() { press_flash(*this, 0.92f, 1.25f); }

void RoundBtn::draw(Canvas& canvas) {
    bool empty = _style == SKILL && !icon;
    // An empty skill place still goes through `draw_skill` below, so a rest and a key are shown on
    // it too.
    empty ? draw_place(canvas) : draw_disc(canvas);
    switch (_style) {
        case ATTACK:
            return draw_sword(canvas);
        case SKILL:
            return draw_skill(canvas);
        case TOGGLE:
            return draw_toggle(canvas);
    }
}

void RoundBtn::draw_disc(Canvas& canvas) const {
    const Theme& theme = VkTheme::t();
    Vec2 centre = size() / 2;
    float r = size().x / 2, line = r / 46;
    Rect rect{0, 0, size().x, size().x};
    if (VkTheme::is_pc()) {
        canvas.disc(centre, r + line * 0.8f, "#0e0e0e"_color);
        canvas.gradient(rect, theme.disc, r);
        // Angles run clockwise from the right, as y points down: 207 to 333 degrees is the upper
        // edge, in light, and 27 to 153 the lower one, in shadow.
        canvas.arc(centre, r - line / 2, radians(207), radians(333), {0.49f, 0.49f, 0.49f, 0.9f}, line);
        canvas.arc(centre, r - line / 2, radians(27), radians(153), {0.04f, 0.04f, 0.04f, 0.9f}, line);
        return;
    }
    // The factor makes up for the glow's own alpha: at 0.5 it is 0.7, which brings the shadow to
    // 0.35. The floor of 0.01 keeps a glow with no alpha from dividing by zero.
    canvas.box(
        {.radius = r, .shadow = theme.glow.faded(0.35f / std::max(theme.glow.a, 0.01f)), .shadow_size = line * 2},
        rect);
    canvas.gradient(rect, theme.disc, r);
    canvas.ring(centre, r - line * 0.6f, theme.disc_ring.faded(0.9f), line * 1.25f);
    canvas.arc(centre, r - line * 2.1f, radians(216), radians(324), theme.sheen, line * 1.75f);
}

// Where a skill could be: one sees it, and what goes on behind it.
void RoundBtn::draw_place(Canvas& canvas) const {
    Vec2 centre = size() / 2;
    float r = size().x / 2;
    canvas.disc(centre, r, {0, 0, 0, 0.12f});
    canvas.ring(centre, r - 1, {0, 0, 0, 0.35f}, 3);
    canvas.ring(centre, r - 1, {1, 1, 1, 0.65f}, 1.2f);
}

void RoundBtn::draw_sword(Canvas& canvas) const {
    constexpr float MARGIN = 15;
    // Fits the 64-unit sheet between the margins: a button 94 across draws it at scale 1, one of
    // 62 at half. The width has to be over 30, or the scale is no longer positive.
    float scale = (size().x - 2 * MARGIN) / 64;
    std::array<Vec2, SWORD.size()> points = SWORD;
    for (Vec2& point : points) {
        point = point * scale + Vec2{MARGIN, MARGIN};
    }
    canvas.polygon(points, "#fff5dc"_color);
    canvas.path(points, "#3b2a12"_color, 1.5f, true);
}

void RoundBtn::draw_skill(Canvas& canvas) const {
    Vec2 centre = size() / 2;
    float r = size().x / 2;
    draw_circle_tex(canvas, icon, centre, r * 0.94f, 1.037f);
    // With `cool` at 0.25 the dark sector runs from 180 to 270 degrees, the last quarter before
    // the top. Values over 1 darken the whole disc and no more.
    if (cool > 0) {
        // What is left of the rest ends at the top, so that the light grows clockwise.
        canvas.sector(centre, r, TOP + WHOLE * (1 - std::min(cool, 1.f)), TOP + WHOLE, {0, 0, 0, 0.62f});
    }
    if (!kbd.empty() && default_font()) {
        canvas.text(*default_font(), 9, kbd, {size().x - 13, size().y - 3}, outlined("#f3e6c4"_color));
    }
}

void RoundBtn::draw_toggle(Canvas& canvas) const {
    Vec2 centre = size() / 2;
    if (on) {
        canvas.ring(centre, size().x / 2 - 1, VkTheme::t().disc_on, 2);
    }
    if (!text.empty() && default_font()) {
        canvas.text(*default_font(), font_size, text, {0, centre.y + font_size * 0.38f},
                    outlined(on ? "#7ef0a8"_color : "#e9e9e9"_color), TextAlign::CENTRE, size().x);
    }
}

void draw_circle_tex(Canvas& canvas, const Picture& picture, Vec2 centre, float radius, float zoom) {
    Picture middle = picture;
    Vec2 whole = picture.size(), seen = whole / zoom;
    // An empty picture keeps its region. Otherwise the cut is centred inside the picture's own
    // region: 64 x 64 at (128, 0) with zoom 2 gives 32 x 32 at (144, 16).
    if (whole.x > 0) {
        Vec2 corner = picture.region.position() + (whole - seen) / 2;
        middle.region = {corner.x, corner.y, seen.x, seen.y};
    }
    canvas.round_picture(middle, {centre.x - radius, centre.y - radius, 2 * radius, 2 * radius});
}

}  // namespace velkor
