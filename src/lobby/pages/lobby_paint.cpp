/*
 * Paints the lobby's shapes from code and caches the drawings and the field look that go with
 * them. paint_lobby() looks a name up in shapes() and calls its painter, which mostly fills in a
 * Glass from the current palette() and leaves the layers to paint_glass(); the two moving effects
 * are added afterwards because they need the time. The palette is asked for at each painting, so
 * shapes follow a change of theme by themselves, while lobby_svg() and lobby_field() keep their
 * results apart by theme id.
 */
#include "lobby/pages/lobby_paint.h"

#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/render/svg_texture.h"
#include "style/vk_theme.h"

#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <unordered_map>

namespace velkor {
namespace {

// The lobby stands before a bright picture, so its glass is darker and warmer than the windows of the game.
struct Palette {
    // The glass, edge, hollow and plain colours carry their own alpha, so the picture behind shows
    // through; light, accent and deep are opaque.
    Color glass_top, glass_bottom;
    Color edge;
    Color light, accent, deep;  // of what is chosen, and of what one reads first
    Color hollow;               // to write in
    Color plain_top, plain_bottom;
};

// The map is built once and lives on, so the reference stays good, but it belongs to the theme of
// the moment: ask again rather than keep it. at() throws for an id without an entry, so a new
// theme needs its palette here.
const Palette& palette() {
    static const std::map<std::string_view, Palette> ALL{
        {"pc",
         {.glass_top = "#352e33e0"_color,
          .glass_bottom = "#1d191ee8"_color,
          .edge = "#f0c85052"_color,
          .light = "#ffe9a6"_color,
          .accent = "#f2c552"_color,
          .deep = "#cf8f2e"_color,
          .hollow = "#100d11b8"_color,
          .plain_top = "#51474ed0"_color,
          .plain_bottom = "#38313776"_color}},
        {"royal",
         {.glass_top = "#1d2438e4"_color,
          .glass_bottom = "#0c0f19ee"_color,
          .edge = "#e9c46a66"_color,
          .light = "#ffeab0"_color,
          .accent = "#e9c46a"_color,
          .deep = "#b07f2c"_color,
          .hollow = "#070910c0"_color,
          .plain_top = "#343c58d8"_color,
          .plain_bottom = "#20273cc8"_color}},
        {"sapphire",
         {.glass_top = "#13305ae0"_color,
          .glass_bottom = "#07162ded"_color,
          .edge = "#6fd3ff66"_color,
          .light = "#c8f4ff"_color,
          .accent = "#6fd3ff"_color,
          .deep = "#2f8fd8"_color,
          .hollow = "#040d1cc0"_color,
          .plain_top = "#235088d0"_color,
          .plain_bottom = "#143561c4"_color}},
    };
    return ALL.at(VkTheme::t().id);
}

// What one came for is green, as in the windows of the game, and in every theme.
constexpr Color MAIN_TOP = "#74c572"_color;
constexpr Color MAIN_MIDDLE = "#429852"_color;
constexpr Color MAIN_BOTTOM = "#28693a"_color;
constexpr Color MAIN_EDGE = "#c4f2b0"_color;
constexpr Color ON_MAIN = "#fffdf0"_color;

// The same in every theme, like the green, but with alpha, so that the background shows through.
constexpr Color DANGER_TOP = "#8c3a3ad8"_color;
constexpr Color DANGER_BOTTOM = "#5e2530d0"_color;
constexpr Color DANGER_EDGE = "#ff9c8c80"_color;

// What the glass painters differ in. The defaults give a thin edge, a weak sheen and no glow,
// because a glow with alpha 0 is skipped.
struct Glass {
    Color top, bottom, edge;
    float radius = 10;
    float edge_width = 1;
    Color glow{0, 0, 0, 0};
    float glow_size = 0;
    float sheen = 0.14f;
};

// Paints from the back to the front: glow, body, edge, sheen. A later layer covers the earlier
// ones, so the order matters.
void paint_glass(Canvas& canvas, Rect rect, const Glass& glass) {
    // At most half the height, so that low shapes end in half circles: a height of 12 turns the
    // usual 10 into 6.
    float radius = std::min(glass.radius, rect.h / 2);
    if (glass.glow.a > 0) {
        canvas.box({.radius = radius, .shadow = glass.glow, .shadow_size = glass.glow_size}, rect);
    }
    const std::array stops{ColorStop{0, glass.top}, ColorStop{1, glass.bottom}};
    canvas.gradient(rect, stops, radius);
    FlatBox edge{.radius = radius};
    edge.set_border(glass.edge, glass.edge_width);
    canvas.box(edge, rect);
    // Light on the upper edge, strongest in its middle.
    Color light = Color{1, 1, 1, glass.sheen}, clear = light.with_alpha(0);
    // The light leaves out the rounded corners. With a width of 100 and a radius of 10 each half
    // is 40, so the strips run from 10 to 50 and from 50 to 90. For a circle half is 0 and there
    // is no sheen.
    float half = rect.w / 2 - radius;
    canvas.gradient({rect.x + radius, rect.y + 1, half, 1}, clear, light);
    canvas.gradient({rect.x + radius + half, rect.y + 1, half, 1}, light, clear);
}

void paint_card(Canvas& canvas, Rect rect) {
    const Palette& p = palette();
    paint_glass(canvas, rect,
                {.top = p.glass_top,
                 .bottom = p.glass_bottom,
                 .edge = p.edge,
                 .radius = 14,
                 .glow = {0, 0, 0, 0.35f},
                 .glow_size = 14});
}

// Something in a list.
void paint_row(Canvas& canvas, Rect rect) {
    const Palette& p = palette();
    paint_glass(canvas, rect,
                {.top = p.glass_top.faded(0.8f), .bottom = p.glass_bottom.faded(0.75f), .edge = p.edge.faded(0.45f)});
}

// The one that is chosen.
void paint_row_on(Canvas& canvas, Rect rect) {
    // The theme's glass is tinted with its accent rather than replaced, so a chosen row still
    // looks like its neighbours. The fixed alpha makes it denser than they are.
    const Palette& p = palette();
    paint_glass(canvas, rect,
                {.top = mix(p.glass_top, p.accent, 0.34f).with_alpha(0.93f),
                 .bottom = mix(p.glass_bottom, p.deep, 0.3f).with_alpha(0.93f),
                 .edge = p.light.faded(0.9f),
                 .edge_width = 1.5f,
                 .glow = p.accent.faded(0.4f),
                 .glow_size = 7,
                 .sheen = 0.4f});
}

// A place where nobody is yet.
void paint_slot(Canvas& canvas, Rect rect) {
    // Flat on purpose of contrast: without gradient, sheen or glow it stays behind the filled
    // rows.
    const Palette& p = palette();
    FlatBox box{.fill = p.glass_bottom.faded(0.4f), .radius = 10};
    box.set_border(p.edge.faded(0.35f), 1);
    canvas.box(box, rect);
}

// Does not go through paint_glass(), as it has three colour stops and no sheen. It takes nothing
// from the palette either, so it looks alike in every theme.
void paint_main(Canvas& canvas, Rect rect) {
    float radius = std::min(12.f, rect.h / 2);
    canvas.box({.radius = radius, .shadow = MAIN_TOP.faded(0.4f), .shadow_size = 9}, rect);
    const std::array stops{ColorStop{0, MAIN_TOP}, ColorStop{0.5f, MAIN_MIDDLE}, ColorStop{1, MAIN_BOTTOM}};
    canvas.gradient(rect, stops, radius);
    FlatBox edge{.radius = radius};
    edge.set_border(MAIN_EDGE, 1);
    canvas.box(edge, rect);
}

void paint_plain(Canvas& canvas, Rect rect) {
    const Palette& p = palette();
    paint_glass(canvas, rect, {.top = p.plain_top, .bottom = p.plain_bottom, .edge = p.edge.faded(0.8f), .radius = 10});
}

// The radius follows the height: a square becomes a circle, a wider rect a pill.
void paint_round(Canvas& canvas, Rect rect) {
    const Palette& p = palette();
    paint_glass(canvas, rect, {.top = p.plain_top, .bottom = p.plain_bottom, .edge = p.edge, .radius = rect.h / 2});
}

void paint_danger(Canvas& canvas, Rect rect) {
    paint_glass(canvas, rect, {.top = DANGER_TOP, .bottom = DANGER_BOTTOM, .edge = DANGER_EDGE, .radius = 10});
}

void paint_hollow(Canvas& canvas, Rect rect) {
    FlatBox box{.fill = palette().hollow, .radius = std::min(8.f, rect.h / 2)};
    box.set_border(palette().edge.faded(0.7f), 1);
    canvas.box(box, rect);
}

// What is done of something that grows.
void paint_filled(Canvas& canvas, Rect rect) {
    // The rect is the done part alone; the caller works out its width and paints the hollow
    // beneath it first.
    const Palette& p = palette();
    const std::array stops{ColorStop{0, p.light}, ColorStop{1, p.deep}};
    canvas.gradient(rect, stops, rect.h / 2);
}

// Around a round thing that is chosen.
void paint_ring(Canvas& canvas, Rect rect) {
    // This is a full disc, not an outline, so the round thing itself has to be painted afterwards
    // and a little smaller. The radius comes from the width, so the rect should be square.
    const Palette& p = palette();
    canvas.box({.fill = p.light, .radius = rect.w / 2, .shadow = p.accent.faded(0.75f), .shadow_size = 6}, rect);
}

void paint_tick_box(Canvas& canvas, Rect rect) {
    FlatBox box{.fill = palette().hollow, .radius = 5};
    box.set_border(palette().accent.faded(0.7f), 1.2f);
    canvas.box(box, rect);
}

void paint_line(Canvas& canvas, Rect rect) {
    // Two halves that meet in the middle at full strength and fade out towards the ends. The clear
    // colour is the bright one without alpha, so the hue stays the same along the way.
    Color bright = palette().accent.faded(0.55f), clear = bright.with_alpha(0);
    canvas.gradient({rect.x, rect.y, rect.w / 2, rect.h}, clear, bright);
    canvas.gradient({rect.x + rect.w / 2, rect.y, rect.w / 2, rect.h}, bright, clear);
}

void paint_tick(Canvas& canvas, Rect rect) {
    Vec2 corner = rect.position();
    float size = rect.w;
    // The points are fractions of the width, and the height is not looked at. At a width of 20 the
    // stroke goes from (4, 10.6) down to (8.6, 15.2) and up to (16.4, 5.4), 2.8 thick.
    const std::array tick{corner + Vec2{0.2f, 0.53f} * size, corner + Vec2{0.43f, 0.76f} * size,
                          corner + Vec2{0.82f, 0.27f} * size};
    canvas.path(tick, palette().accent, size * 0.14f);
}

// ---- what moves

// A gleam runs over the button now and then.
void paint_gleam(Canvas& canvas, Rect rect, double time) {
    constexpr double EVERY = 5, LENGTH = 0.9;
    // Goes from 0 to 1 in the first 0.9 seconds of every 5 and beyond 1 for the rest, when nothing
    // is painted. At 5.45 it is 0.45 / 0.9 = 0.5, the middle of the button.
    auto way = float(std::fmod(time, EVERY) / LENGTH);
    if (way >= 1) {
        return;
    }
    // The margin holds the slanted band 10 inside the ends, clear of the round corners. At a
    // height of 40 slant is 16, half 18 and margin 44, so the leftmost corner starts at 44 - 16 -
    // 18 = 10.
    float slant = rect.h * 0.4f, half = rect.h * 0.45f, margin = 10 + slant + half;
    float middle = mix(rect.x + margin, rect.right() - margin, way);
    // The sine is 0 at both ends of the way and 1 in the middle, so the gleam swells and dies away
    // instead of popping up at the edge.
    Color light{1, 1, 1, 0.55f * std::sin(way * std::numbers::pi_v<float>)}, clear = light.with_alpha(0);
    float top = rect.y + 1, bottom = rect.bottom() - 1;
    // Two polygons share the slanted middle line. They are bright there and clear at their outer
    // sides, which makes one band that is soft on both sides.
    for (float side : {-1.f, 1.f}) {
        const std::array corners{Vec2{middle + slant, top}, Vec2{middle + slant + side * half, top},
                                 Vec2{middle - slant + side * half, bottom}, Vec2{middle - slant, bottom}};
        const std::array colors{light, clear, clear, light};
        canvas.polygon(corners, colors);
    }
}

// Evening light around a card, which turns to rose and back.
void paint_aura(Canvas& canvas, Rect rect, double time) {
    constexpr double BREATH = 7.2;
    // Runs from 0 at the start to 1 after 3.6 seconds and back to 0 at 7.2, without a jump when
    // the breath begins anew. Colour and size both follow it, so the light is widest when it is
    // most rose.
    auto warm = float(0.5 - 0.5 * std::cos(time * 2 * std::numbers::pi / BREATH));
    Color light = mix(palette().accent, "#ff86b0"_color, warm).faded(0.34f);
    canvas.box({.radius = 14, .shadow = light, .shadow_size = mix(10, 16, warm)}, rect);
}

using Paint = void (*)(Canvas&, Rect);
// "aura" is not in here, because a Paint gets no time; paint_lobby() handles it. The keys are
// views of literals, which live as long as the program.
const std::unordered_map<std::string_view, Paint>& shapes() {
    static const std::unordered_map<std::string_view, Paint> ALL{
        {"card", paint_card},         {"row", paint_row},       {"row_on", paint_row_on}, {"slot", paint_slot},
        {"main", paint_main},         {"plain", paint_plain},   {"round", paint_round},   {"danger", paint_danger},
        {"hollow", paint_hollow},     {"filled", paint_filled}, {"line", paint_line},     {"ring", paint_ring},
        {"tick_box", paint_tick_box}, {"tick", paint_tick},
    };
    return ALL;
}

// Puts the theme's colours into the SVG text before it is drawn, so the finished texture belongs
// to one theme.
std::string in_theme_colors(std::string svg) {
    const Palette& p = palette();
    const std::pair<std::string_view, Color> names[] = {
        {"{acc}", p.accent},         {"{light}", p.light},        {"{deep}", p.deep},
        {"{ink}", VkTheme::t().ink}, {"{dim}", VkTheme::t().dim},
    };
    for (const auto& [name, color] : names) {
        svg = replaced(svg, name, "#" + color_digits(color));
    }
    return svg;
}

// Null when the file cannot be read.
TexturePtr draw_file(std::string_view name, Vec2 pixels) {
    std::optional<std::string> svg = resources().read_text("ui/lobby/" + std::string(name));
    return svg ? svg_texture(in_theme_colors(std::move(*svg)), int(pixels.x), int(pixels.y)) : nullptr;
}

}  // namespace

void paint_lobby(Canvas& canvas, Rect rect, std::string_view shape, double time) {
    if (auto found = shapes().find(shape); found != shapes().end()) {
        found->second(canvas, rect);
    }
    // The gleam comes after the button's body, or the body would cover it. A further shape that
    // uses the time must be named in lobby_shape_moves() too.
    if (shape == "main") {
        paint_gleam(canvas, rect, time);
    } else if (shape == "aura") {
        paint_aura(canvas, rect, time);
    }
}

bool lobby_shape_moves(std::string_view shape) { return shape == "main" || shape == "aura"; }

// "light" and "deep" are names for drawings only; here they would go to color_of() like any other
// text.
Color lobby_color(std::string_view name) {
    return name == "acc"   ? palette().accent
           : name == "on"  ? ON_MAIN
           : name == "ink" ? VkTheme::t().ink
           : name == "dim" ? VkTheme::t().dim
                           : VkTheme::map(color_of(name, VkTheme::t().ink));
}

Picture lobby_svg(std::string_view name, Vec2 pixels) {
    static std::unordered_map<std::string, TexturePtr> drawn;
    // Whole pixels and at least 1 each way, so that 47.6 and 48.2 share one texture and an empty
    // size still gives a valid one.
    pixels = {std::max(1.f, std::round(pixels.x)), std::max(1.f, std::round(pixels.y))};
    // The theme is part of the key because its colours are drawn into the texture. Entries are
    // kept until the program ends, so steady sizes serve best.
    std::string key = format("%s|%s|%dx%d", name, VkTheme::t().id, int(pixels.x), int(pixels.y));
    auto found = drawn.find(key);
    if (found == drawn.end()) {
        // A null is stored as well, so a file that could not be read is not tried again for this
        // key.
        found = drawn.emplace(key, draw_file(name, pixels)).first;
    }
    return {found->second};
}

// One look for each theme, made when first asked for. Entries of a std::map do not move, so
// earlier references stay good when another theme is added; after a change of theme the caller has
// to ask again.
const SharedLook<FieldLook>& lobby_field() {
    static std::map<std::string_view, SharedLook<FieldLook>> made;
    auto found = made.find(VkTheme::t().id);
    if (found != made.end()) {
        return found->second;
    }
    const Palette& p = palette();
    FieldLook look;
    look.normal.fill = p.hollow;
    look.normal.set_border(p.edge.faded(0.8f), 1);
    look.normal.radius = 9;
    look.normal.margins = {12, 4, 10, 4};
    // Copied once normal is complete, so that only the differences follow; what is set on normal
    // later would not reach it.
    look.focused = look.normal;
    look.focused.set_border(p.accent, 1.5f);
    look.focused.shadow = p.accent.faded(0.3f);
    look.focused.shadow_size = 5;
    look.text.paint.color = VkTheme::t().ink;
    look.placeholder = VkTheme::t().dim.faded(0.75f);
    look.caret = p.accent;
    look.selection = p.accent.faded(0.35f);
    return made.emplace(VkTheme::t().id, SharedLook<FieldLook>(look)).first->second;
}

// ---- buttons

LobbyButton::LobbyButton(std::string text, std::string shape, float font_size)
    : Button(std::move(text), font_size), _shape(std::move(shape)) {
    // Reads the member, because the parameter shape has been moved from by now. The text colour is
    // settled here once, while draw() takes the shape's colours anew each time.
    bool bright = _shape == "main";
    ButtonLook look(StyleBox{.margins = {14, 4, 14, 4}}, bright ? ON_MAIN : VkTheme::t().ink);
    look.text.paint.bold = bright;
    set_look(look);
}

void LobbyButton::draw(Canvas& canvas) {
    // No time is passed, so it is 0, where the gleam of "main" has no alpha: the button stands
    // still. The content follows, to lie on top of the shape.
    paint_lobby(canvas, {0, 0, size().x, size().y}, _shape);
    draw_content(canvas, inside());
}

void LobbyButton::state_changed() {
    // Darkens the whole button while it is held. The alpha is taken over from the present tint, so
    // a faded button stays as faded as it was.
    float light = held() ? 0.8f : 1;
    set_tint({light, light, light, tint().a});
    redraw();
}

}  // namespace velkor
