#include "lobby/ld_parts.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "items/id.h"
#include "style/ui_kit.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace velkor {
namespace {

const Color& GOLD = UiKit::GOLD;
constexpr Color DUSK = "#1c2338"_color;

constexpr float LINE = 3;  // how high the line of progress is

std::string art_for(const Value& map) {
    std::string own(text(tables().record("data/ldmap.json"), Id::of_map(map).key()));
    for (const std::string& path :
         {"data/ldimg/" + own + ".webp", format("data/ldimg/loading_%03d.webp", random_integer(1, 2)),
          format("ui/lobby/keyart_%s.webp", VkTheme::t().id)}) {
        if (resources().exists(path)) {
            return path;
        }
    }
    return "";
}

void draw_star(Canvas& c, Vec2 middle, float r) {
    std::vector<Vec2> corners;
    for (int i = 0; i < 8; ++i) {
        float angle = float(i) * std::numbers::pi_v<float> / 4;
        corners.push_back(middle + Vec2{std::sin(angle), -std::cos(angle)} * (i % 2 ? r * 0.3f : r));
    }
    c.polygon(corners, GOLD);
}

// Lines that run out to both sides, with a lozenge at each end.
void draw_plate(Canvas& c, Vec2 middle, float width, float height) {
    float left = middle.x - width / 2, right = middle.x + width / 2, end = height * 1.6f;
    Color clear = GOLD.with_alpha(0), line = GOLD.with_alpha(0.8f), back = Color{0, 0, 0, 0.35f};
    for (float y : {middle.y - height / 2, middle.y + height / 2 - 1}) {
        c.gradient({left - end, y, end, 1}, clear, line);
        c.fill({left, y, width, 1}, line);
        c.gradient({right, y, end, 1}, line, clear);
    }
    c.gradient({left - end, middle.y - height / 2, end, height}, back.with_alpha(0), back);
    c.fill({left, middle.y - height / 2, width, height}, back);
    c.gradient({right, middle.y - height / 2, end, height}, back, back.with_alpha(0));
    for (float x : {left - height * 0.3f, right + height * 0.3f}) {
        float r = height * 0.13f;
        const Vec2 lozenge[] = {{x, middle.y - r}, {x + r, middle.y}, {x, middle.y + r}, {x - r, middle.y}};
        c.polygon(lozenge, GOLD);
    }
}

}  // namespace

float ld_unit(float height) { return std::clamp(height / 768, 0.5f, 1.6f) * 0.78f; }
float ld_band(float height) { return std::round(147 * ld_unit(height)); }

// ---- the picture

LdArt::LdArt() : PictureBox({}, {1, 1}) {
    set_picture_fit(PictureFit::COVER);
    set_pointer_mode(PointerMode::IGNORE);
}

void LdArt::begin(const Value& map) {
    std::string path = art_for(map);
    set_picture({path.empty() ? nullptr : load_texture(path)});
    set_opacity(0);
    _seconds = 0;
}

void LdArt::go_on(double seconds) {
    TexturePtr texture = picture().texture;
    if (!texture || !texture->ready()) {
        return;
    }
    _seconds += seconds;
    set_opacity(std::min(1.f, float(_seconds * 3)));
    auto zoom = float(1 + std::min(_seconds, 12.0) / 12 * 0.05);
    Vec2 seen = texture->size() / zoom, corner = (texture->size() - seen) / 2;
    set_picture({texture, {corner.x, corner.y, seen.x, seen.y}});
}

std::string_view LdArt::path() const {
    const TexturePtr& texture = picture().texture;
    return texture ? std::string_view(texture->path()) : "";
}

// ---- the frame

void LdFrame::set_progress(double progress) { _progress = std::clamp(progress, 0.0, 1.0); }

void LdFrame::go_on() {
    _shown_progress = std::min(_shown_progress, _progress);
    _shown_progress += (_progress - _shown_progress) * std::min(1.0, frame_seconds() * 8);
    redraw();
}

void LdFrame::set_places(float plate, float star) {
    _plate = plate;
    _star = star;
    redraw();
}

void LdFrame::draw(Canvas& c) {
    float high = ld_band(size().y), bottom = size().y - high;
    const ColorStop above[] = {{0, LD_NIGHT}, {1, DUSK}};
    const ColorStop below[] = {{0, DUSK}, {1, LD_NIGHT}};
    c.gradient({0, 0, size().x, high}, above);
    c.gradient({0, bottom, size().x, high}, below);
    c.fill({0, high - 1, size().x, 1}, GOLD.with_alpha(0.5f));

    c.fill({0, bottom, size().x, LINE}, {0, 0, 0, 0.55f});
    c.fill({0, bottom, size().x * float(_shown_progress), LINE}, GOLD);
    if (_plate > 0) {
        draw_plate(c, {size().x / 2, high / 2}, _plate, high * 0.46f);
    }
    draw_star(c, {_star, bottom + high / 2}, 17 * ld_unit(size().y));
}

// ---- the wheel

void LdWheel::go_on(double seconds) {
    _time += float(seconds);
    redraw();
}

void LdWheel::draw(Canvas& c) {
    constexpr int LIGHTS = 12;
    Vec2 middle = size() / 2;
    float r = size().x / 2;
    c.disc(middle, r, {0, 0, 0, 0.45f});
    c.ring(middle, r - 1, GOLD.with_alpha(0.35f), 1);
    for (int i = 0; i < LIGHTS; ++i) {
        float part = float(i) / LIGHTS;
        float angle = part * 2 * std::numbers::pi_v<float>;
        float age = std::fmod(_time / 2 - part + 8, 1.f);  // since the light passed here
        float glow = std::pow(1 - age, 2.f);
        Vec2 at = middle + Vec2{std::sin(angle), -std::cos(angle)} * (r * 0.78f);
        c.disc(at, r * (0.045f + 0.045f * glow), GOLD.with_alpha(0.25f + 0.75f * glow));
    }
    draw_lantern(c, middle, r * 0.4f);
}

void LdWheel::draw_lantern(Canvas& c, Vec2 middle, float r) const {
    float breath = 0.5f + 0.5f * std::sin(_time * 2);
    FlatBox paper{.fill = mix("#f09a4a"_color, "#ffc861"_color, breath), .radius = r * 0.62f};
    paper.shadow = "#ffc861"_color.with_alpha(0.25f + 0.3f * breath);
    paper.shadow_size = r * 0.8f;
    c.box(paper, {middle.x - r * 0.75f, middle.y - r * 0.7f, r * 1.5f, r * 1.4f});
    for (float y : {-0.85f, 0.65f}) {
        c.fill({middle.x - r * 0.4f, middle.y + r * y, r * 0.8f, r * 0.2f}, "#a83f32"_color);
    }
    c.line({middle.x, middle.y + r * 0.85f}, {middle.x, middle.y + r * 1.25f}, "#a83f32"_color, r * 0.12f);
}

}  // namespace velkor
