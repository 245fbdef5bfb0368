#include "lobby/pages/backdrop.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/render/picture_effect.h"
#include "lobby/pages/sparks.h"
#include "style/vk_theme.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace velkor {
namespace {

const PictureEffect LIVING_PICTURE("lobby_backdrop",
#include "lobby/pages/backdrop.glsl"
);

constexpr Color DARK = "#1b1720"_color;

// Where the light stands in the picture of each theme, as parts of it, and how strong its rays are.
struct Sun {
    Vec2 at;
    float strength;
};
Sun sun_of(std::string_view theme) {
    return theme == "royal"      ? Sun{{0.41f, 0.44f}, 0.34f}
           : theme == "sapphire" ? Sun{{0.417f, 0.244f}, 0.2f}
                                 : Sun{{0.41f, 0.386f}, 0.5f};
}

// The picture covers the area, whatever shape that has, and the eye moves a little before it.
Vec4 view_of(Vec2 picture, Vec2 area) {
    constexpr float AROUND = 2 * std::numbers::pi_v<float>;
    auto time = float(std::fmod(now(), 76.0 * 100));
    float breath = 0.5f - 0.5f * std::cos(time * AROUND / 76);
    Vec2 fit{area.x / picture.x, area.y / picture.y};
    Vec2 scale = fit / (std::max(fit.x, fit.y) * mix(1.03f, 1.09f, breath));
    Vec2 drift{0.008f * float(std::sin(0.13 * now())), 0.005f * float(std::cos(0.11 * now()))};
    Vec2 corner = Vec2{0.5f, 0.5f} - scale / 2 + drift;
    return {scale.x, scale.y, corner.x, corner.y};
}

TexturePtr load_art(std::string_view theme) {
    std::string path = format("ui/lobby/keyart_%s.webp", theme);
    return resources().exists(path) ? load_texture(path, {.filter = Filter::MIPMAPS}) : nullptr;
}

}  // namespace

Backdrop::Backdrop() {
    set_pointer_mode(PointerMode::IGNORE);
    add<RisingSparks>().set_anchors(Anchors::fill());
    set_updating(true);
}

void Backdrop::set_soft(bool soft) { _wanted_softness = soft ? 1 : 0; }

void Backdrop::update(double seconds) {
    if (!visible_in_tree()) {
        let_go();
        return;
    }
    if (_theme != VkTheme::t().id) {
        _theme = VkTheme::t().id;
        _art = load_art(_theme);
        _seen = _art && _art->ready() ? 1 : 0;  // another page may have shown it already
    }
    if (_art && _art->ready()) {
        _seen = std::min(1.f, _seen + float(seconds) * 2.5f);
    }
    float way = _wanted_softness - _softness, step = float(seconds) * 3;
    _softness += std::clamp(way, -step, step);
    redraw();
}

// During the game the card needs the room.
void Backdrop::let_go() {
    if (_art) {
        _art.reset();
        _theme = {};
        redraw();
    }
}

void Backdrop::draw(Canvas& canvas) {
    Rect all{0, 0, size().x, size().y};
    if (_seen < 1) {
        canvas.fill(all, DARK);
    }
    if (_art && _art->ready()) {
        Sun sun = sun_of(_theme);
        canvas.picture(LIVING_PICTURE, {_art}, all,
                       {{"view", view_of(_art->size(), size())},
                        {"mood", {_softness, _seen, sun.strength, 0}},
                        {"sun", {sun.at.x, sun.at.y, 0, 0}}});
    }
}

}  // namespace velkor
