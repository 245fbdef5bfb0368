/*
 * Makes the buttons, labels, flat boxes and icons that windows are built from. A KitButton splits
 * its look in two: the engine's ButtonLook brings only text and margins, while the box comes from
 * `PcBox::paint`, and both follow the same kind. Text looks and icon textures are kept in static
 * stores for later callers.
 */
#include "style/ui_kit.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/render/svg_texture.h"

#include <array>
#include <unordered_map>

namespace velkor {
namespace {

constexpr float HELD = 0.85f;
constexpr Margins BUTTON_MARGINS{8, 2, 8, 2};

Color ink_on(BoxKind kind) {
    switch (kind) {
        case BoxKind::ON:
            return UiKit::on_ink();
        case BoxKind::WARN:
            return "#ffb3a8"_color;
        case BoxKind::MAIN:
            return {1, 1, 1};
        default:
            return UiKit::INK;
    }
}

// Text and room only; the box is painted by the button.
ButtonLook text_look(BoxKind kind) {
    Color ink = ink_on(kind);
    ButtonLook look(StyleBox{.margins = BUTTON_MARGINS}, ink);
    look.disabled.text = UiKit::INK.faded(0.45f);
    bool dark_text = kind == BoxKind::ON && !VkTheme::is_pc();
    look.text.paint.outline = dark_text ? 0 : 1;
    look.text.paint.outline_color = {0, 0, 0, 0.9f};
    return look;
}

const SharedLook<ButtonLook>& shared_text_look(BoxKind kind) {
    struct Made {
        const Theme* theme = nullptr;
        SharedLook<ButtonLook> look;
    };
    // One entry for each kind, found by its number, so MAIN has to stay the highest: a kind after
    // it would reach past the end.
    static std::array<Made, size_t(BoxKind::MAIN) + 1> all;
    Made& made = all[size_t(kind)];
    // The theme is told by its address, so an entry is remade when another Theme object is in use,
    // not when values inside the same one change.
    if (made.theme != &VkTheme::t()) {
        made = {&VkTheme::t(), text_look(kind)};
    }
    return made.look;
}

TexturePtr draw_icon(std::string_view name, const std::string& color, int pixels) {
    const Record& bodies = tables().record("ui/menuicons.json");
    std::string body(text(bodies, name, text(bodies, "grid")));
    std::string svg = format(
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"%d\" height=\"%d\" viewBox=\"0 0 24 24\" fill=\"none\" "
        "stroke=\"#%s\" stroke-width=\"1.8\" stroke-linecap=\"round\" stroke-linejoin=\"round\">%s</svg>",
        pixels, pixels, color, body);
    return svg_texture(std::move(svg), pixels, pixels);
}

}  // namespace

// ---- buttons

KitButton::KitButton(std::string text, BoxKind kind, float font_size, float min_height)
    : Button(std::move(text), font_size), _paint{.kind = kind} {
    set_least_size({0, min_height});
    set_look(shared_text_look(kind));
}

void KitButton::set_kind(BoxKind kind) {
    if (_paint.kind != kind) {
        _paint.kind = kind;
        set_look(shared_text_look(kind));
    }
}

void KitButton::draw(Canvas& canvas) {
    // A copy, so that `_paint` keeps its kind and the button has its colour back once it is
    // enabled.
    BoxPaint paint = _paint;
    if (disabled()) {
        paint.kind = BoxKind::BTN;  // grey, whatever it was
    }
    PcBox::paint(canvas, {0, 0, size().x, size().y}, paint);
    draw_content(canvas, inside());
}

void KitButton::state_changed() {
    float light = held() ? HELD : 1;
    set_tint({light, light, light, tint().a});
    redraw();
}

// ---- the kit

UiKit::Colors UiKit::_colors{"#e9e9e9"_color, "#b3b3b3"_color, "#f0c850"_color, "#c8962c"_color, "#0e0e0e"_color};
// References into `_colors`: new colours written there show through these names at once. A Color
// copied from them, as for the default argument of `label`, stays as it was.
const Color& UiKit::INK = _colors.ink;
const Color& UiKit::DIM = _colors.dim;
const Color& UiKit::GOLD = _colors.gold;
const Color& UiKit::GOLD2 = _colors.gold2;
const Color& UiKit::LINE = _colors.line;

Own<Label> UiKit::label(std::string text, float font_size, Color color, bool bold) {
    auto label = make<Label>(std::move(text), font_size);
    label->set_color(color);
    label->set_shadow({0, 1});
    label->set_bold(bold);
    return label;
}

Own<KitButton> UiKit::btn(std::string text, std::function<void()> pressed, BoxKind kind, float font_size,
                          float min_height) {
    auto button = make<KitButton>(std::move(text), kind, font_size, min_height);
    if (pressed) {
        button->pressed.connect(std::move(pressed));
    }
    return button;
}

void UiKit::back(Control& control, const BoxPaint& paint) {
    // `paint` is copied, so later changes to the caller's don't show. Each call connects one more
    // painter and takes none away.
    control.painted.connect(
        [&control, paint](Canvas& canvas) { PcBox::paint(canvas, {0, 0, control.size().x, control.size().y}, paint); });
    control.redraw();
}

StyleBox UiKit::flat(Color fill, Color border, float border_width, float radius) {
    constexpr float LEAST_RADIUS = 6;
    StyleBox box;
    box.fill = VkTheme::map(fill);
    box.set_border(VkTheme::map(border), border_width);
    // Outside the classic theme a round corner is at least 6: 2 becomes 6, 8 stays 8, and 0 stays
    // sharp.
    box.radius = radius > 0 && !VkTheme::is_pc() ? std::max(radius, LEAST_RADIUS) : radius;
    return box;
}

Picture UiKit::icon(std::string_view name, Color color, int pixels) {
    static std::unordered_map<std::string, TexturePtr> drawn;
    std::string digits = color_digits(color);
    // Colour and size belong to the key, as both are drawn into the texture. What `draw_icon`
    // returns is kept whatever it is, so a failed drawing isn't tried again under the same key.
    std::string key = format("%s|%s|%d", name, digits, pixels);
    auto found = drawn.find(key);
    if (found == drawn.end()) {
        found = drawn.emplace(key, draw_icon(name, digits, pixels)).first;
    }
    return {found->second};
}

}  // namespace velkor
