/*
 * Draws a moving background: the theme's picture through a shader over a dark fill, with sparks as
 * a child control. `update` follows the theme, moves fade and softness along and asks for a
 * redraw; `draw` passes the values to the shader.
 */
#include "app_core/lobby/backdrop.h"

#include "app_core/lobby/sparks.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/render/picture_effect.h"
#include "ui_toolkit/vk_theme.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const PictureEffect LIVING_PICTURE("lobby_backdrop",
#include "app_core/lobby/backdrop.glsl"
);

constexpr Color DARK = "#1b1720"_color;

// Where the light stands in the picture of each theme, as parts of it, and how strong its rays are.
Vec4 sun_of(std::string_view theme) {
    return theme == "royal"      ? Vec4{0.41f, 0.44f, 0.34f, 0}
           : theme == "sapphire" ? Vec4{0.417f, 0.244f, 0.2f, 0}
                                 : Vec4{0.41f, 0.386f, 0.5f, 0};
}

TexturePtr load_art(std::string_view theme) {
    std::string path = format("ui/lobby/keyart_%s.webp", theme);
    // Without a picture for the theme, only the dark fill and the sparks are seen.
    return resources().exists(path) ? load_texture(path, {.filter = Filter::MIPMAPS}) : nullptr;
}

}  // namespace

Backdrop::Backdrop() {
    set_pointer_mode(PointerMode::IGNORE);
    add<RisingSparks>().set_anchors(Anchors::fill());
    set_updating(true);
}

// Sets only the goal; `update` moves the softness there.
void Backdrop::set_soft(bool soft) { _wanted_softness = soft ? 1 : 0; }

void Backdrop::update(double seconds) {
    if (!visible_in_tree()) {
        return;
    }
    if (_theme != VkTheme::t().id) {
        _theme = VkTheme::t().id;
        _art = load_art(_theme);
        _seen = _art && _art->ready() ? 1 : 0;  // another page may have shown it already
    }
    if (_art && _art->ready()) {
        // The fade starts once the picture is ready and takes 0.4 seconds, at 2.5 per second.
        _seen = std::min(1.f, _seen + float(seconds) * 2.5f);
    }
    float way = _wanted_softness - _softness, step = float(seconds) * 3;
    // The clamp keeps it from overshooting: in a frame of 0.1 seconds a gap of 1 shrinks by 0.3,
    // while a gap of 0.2 closes fully.
    _softness += std::clamp(way, -step, step);
    redraw();
}

void Backdrop::draw(Canvas& canvas) {
    Rect all{0, 0, size().x, size().y};
    canvas.fill(all, DARK);
    if (_art && _art->ready()) {
        Vec2 drift{float(std::sin(0.13 * now())), 0.6f * float(std::cos(0.11 * now()))};
        canvas.picture(LIVING_PICTURE, {_art}, all,
                       {{"drift", {drift.x, drift.y, _softness, _seen}}, {"sun", sun_of(_theme)}});
    }
}

}  // namespace velkor
