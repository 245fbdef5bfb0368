#include "style/vk_theme.h"

#include "style/control_looks.h"
#include "style/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

const Theme& classic() {
    static const Theme THEME{
        .id = "pc",
        .name = "คลาสสิก (PC)",
        .ink = "#e9e9e9"_color,
        .dim = "#b3b3b3"_color,
        .acc = "#f0c850"_color,
        .acc2 = "#c8962c"_color,
        .line = "#0e0e0e"_color,
        .on_ink = "#fff3c6"_color,
        .fills = {{
            {{0, "#4a4a4a"_color}, {0.48f, "#343434"_color}, {0.52f, "#2a2a2a"_color}, {1, "#1f1f1f"_color}},
            {{0, "#3a3a3a"_color}, {1, "#262626"_color}},
            {{0, "#5c5c5c"_color}, {0.55f, "#3a3a3a"_color}, {1, "#2e2e2e"_color}},
            {{0, "#666666"_color}, {0.5f, "#4a4a4a"_color}, {0.52f, "#3a3a3a"_color}, {1, "#2d2d2d"_color}},
            {{0, "#8a7a40"_color}, {0.55f, "#5e4f1e"_color}, {1, "#4a3d14"_color}},
        }},
        .veil = {0, 0, 0, 0.6f},
        .disc = {{0, "#666666"_color}, {0.5f, "#4a4a4a"_color}, {0.52f, "#3a3a3a"_color}, {1, "#2d2d2d"_color}},
        .disc_on = "#4fbf7c"_color,
    };
    return THEME;
}

const Theme& royal() {
    static const Theme THEME{
        .id = "royal",
        .name = "รอยัล (ดำ-ทอง)",
        .ink = "#f1ead9"_color,
        .dim = "#a8a091"_color,
        .acc = "#e9c46a"_color,
        .acc2 = "#b88a35"_color,
        .line = {0.91f, 0.77f, 0.42f, 0.42f},
        .on_ink = "#2b1d05"_color,
        .ramp = {"#07090f"_color, "#3a4058"_color},
        .selection = {"#3b2f12"_color, "#5a4618"_color},
        .fills = {{
            {{0, "#1b2132"_color}, {1, "#0c0f18"_color}},
            {{0, "#171c2b"_color}, {1, "#0b0e16"_color}},
            {{0, "#262d42"_color}, {0.6f, "#171c2b"_color}, {1, "#121622"_color}},
            {{0, "#2f3650"_color}, {0.5f, "#232a3e"_color}, {1, "#191e2d"_color}},
            {{0, "#ffe6a0"_color}, {0.45f, "#e9c46a"_color}, {1, "#b88a35"_color}},
        }},
        .sheen = {1, 0.93f, 0.75f, 0.16f},
        .glow = {0.91f, 0.77f, 0.42f, 0.28f},
        .box_radius = 12,
        .button_radius = 9,
        .veil = {0.02f, 0.03f, 0.06f, 0.62f},
        .disc = {{0, "#3a4260"_color}, {1, "#141826"_color}},
        .disc_ring = "#c9a45a"_color,
        .disc_on = "#7ef0a8"_color,
    };
    return THEME;
}

const Theme& sapphire() {
    static const Theme THEME{
        .id = "sapphire",
        .name = "ซัฟไฟร์ (น้ำเงิน-คริสตัล)",
        .ink = "#eaf4ff"_color,
        .dim = "#9db3cc"_color,
        .acc = "#6fd3ff"_color,
        .acc2 = "#2f8fd8"_color,
        .line = {0.44f, 0.83f, 1, 0.38f},
        .on_ink = "#04203a"_color,
        .ramp = {"#050b16"_color, "#2b4a72"_color},
        .selection = {"#0f3354"_color, "#165283"_color},
        .fills = {{
            {{0, {0.09f, 0.17f, 0.3f, 0.97f}}, {1, {0.03f, 0.07f, 0.14f, 0.97f}}},
            {{0, {0.08f, 0.15f, 0.27f, 0.96f}}, {1, {0.02f, 0.06f, 0.12f, 0.96f}}},
            {{0, "#1d3d66"_color}, {0.6f, "#11264a"_color}, {1, "#0b1b36"_color}},
            {{0, "#23497a"_color}, {0.5f, "#173560"_color}, {1, "#0f2647"_color}},
            {{0, "#b8f0ff"_color}, {0.45f, "#6fd3ff"_color}, {1, "#2f8fd8"_color}},
        }},
        .sheen = {0.8f, 0.95f, 1, 0.2f},
        .glow = {0.44f, 0.83f, 1, 0.3f},
        .box_radius = 14,
        .button_radius = 10,
        .veil = {0.01f, 0.04f, 0.09f, 0.6f},
        .disc = {{0, "#2c5a92"_color}, {1, "#0c1d38"_color}},
        .disc_ring = "#6fd3ff"_color,
        .disc_on = "#7ef0c8"_color,
    };
    return THEME;
}

const Theme*& current() {
    static const Theme* theme = &VkTheme::all()[0];
    return theme;
}

Color grey(const Theme& theme, Color c, float value) {
    if (value > 0.62f) {
        return c;
    }
    return mix(theme.ramp[0], theme.ramp[1], std::clamp(value / 0.42f, 0.f, 1.f)).with_alpha(c.a);
}

Color gold(const Theme& theme, Color c, float saturation, float value) {
    if (value < 0.36f) {
        float lightness = std::clamp((value - 0.12f) / 0.24f, 0.f, 1.f);
        return mix(theme.selection[0], theme.selection[1], lightness).with_alpha(c.a);
    }
    if (saturation > 0.45f && value > 0.6f) {
        return (value > 0.85f ? theme.acc : theme.acc2).with_alpha(c.a);
    }
    return c;
}

}  // namespace

std::span<const Theme> VkTheme::all() {
    static const std::array ALL{classic(), royal(), sapphire()};
    return ALL;
}

void VkTheme::use(std::string_view id) {
    auto same = std::ranges::find(all(), id, &Theme::id);
    current() = same == all().end() ? &all()[0] : &*same;
    UiKit::_colors = {t().ink, t().dim, t().acc, t().acc2, t().line};
    style_controls();
}

const Theme& VkTheme::t() { return *current(); }

bool VkTheme::is_pc() { return current() == &all()[0]; }

// Green in every theme, so that it is found without reading.
std::span<const ColorStop> VkTheme::stops(BoxKind kind) {
    static const std::vector<ColorStop> MAIN{{0, "#4f9a58"_color}, {0.5f, "#3a7a44"_color}, {1, "#2a5c33"_color}};
    if (kind == BoxKind::MAIN) {
        return MAIN;
    }
    return size_t(kind) < t().fills.size() ? std::span<const ColorStop>(t().fills[size_t(kind)])
                                           : std::span<const ColorStop>();
}

float VkTheme::radius(BoxKind kind, float radius) {
    if (radius <= 0) {
        return radius;
    }
    bool is_box = kind == BoxKind::BG || kind == BoxKind::BG2 || kind == BoxKind::HD;
    return std::max(radius, is_box ? t().box_radius : t().button_radius);
}

Color VkTheme::map(Color color) {
    if (is_pc() || color.a <= 0) {
        return color;
    }
    Vec3 hsv = color.to_hsv();
    float hue = hsv.x * 360;
    if (hsv.y < 0.1f) {
        return grey(t(), color, hsv.z);
    }
    return hue >= 30 && hue <= 62 ? gold(t(), color, hsv.y, hsv.z) : color;
}

}  // namespace velkor
