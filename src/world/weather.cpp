#include "world/weather.h"

#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/render/shader.h"
#include "items/id.h"

#include <cmath>

namespace velkor {
namespace {

// In the table: a map has weather at all; from these bits on, each kind may fall, or always falls.
constexpr int64_t HAS_WEATHER = 1, MAY_FALL = 16, ALWAYS_FALLS = 256;

// What was heard last, and what the player wants.
struct Forecast {
    int64_t everywhere = 0;
    List by_map;
    bool enabled = true;
    Event<> changed;
};

Forecast& forecast() {
    static Forecast known;
    return known;
}

// ---- what falls

TexturePtr soft_dot() {
    static const TexturePtr dot = [] {
        constexpr int SIZE = 32;
        constexpr float MIDDLE = SIZE / 2.f;
        Image image(SIZE, SIZE);
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                float from_middle = std::hypot(float(x) + 0.5f - MIDDLE, float(y) + 0.5f - MIDDLE);
                image.set(x, y, Color{}.faded(std::max(0.f, 1 - from_middle / MIDDLE)));
            }
        }
        return make_texture(std::move(image), TextureOptions::surface(Filter::MIPMAPS, Wrap::CLAMP));
    }();
    return dot;
}

const ShaderFamily falling_family("falling",
#include "world/falling.glsl"
);

MaterialPtr flake(TexturePtr picture, Blending blending) {
    auto material = std::make_shared<Material>();
    material->family = "falling";
    material->base_texture = std::move(picture);
    material->transparency = Transparency::BLEND;
    material->blending = blending;
    material->two_sided = true;
    material->vertex_colors = true;
    material->lit = false;
    return material;
}

struct Fall {
    ParticleSettings particles;
    int amounts[4];  // by graphics tier
    float height;    // above the player
};

Fall rain() {
    return {.particles = {.life = 1.1f,
                          .material = flake(nullptr, Blending::ADD),
                          .size = {0.35f, 14},
                          .facing = Facing::UPRIGHT,
                          .color = {0.75f, 0.8f, 0.9f, 0.35f},
                          .box = {260, 10, 260},
                          .direction = {0.08f, -1, 0.05f},
                          .spread = radians(2),
                          .speed_low = 240,
                          .speed_high = 300},
            .amounts = {250, 450, 800, 1100},
            .height = 150};
}

Fall snow() {
    return {.particles = {.life = 7,
                          .material = flake(soft_dot(), Blending::MIX),
                          .size = {1.6f, 1.6f},
                          .color = {1, 1, 1, 0.9f},
                          .box = {240, 10, 240},
                          .spread = radians(25),
                          .speed_low = 18,
                          .speed_high = 30,
                          .gravity = {3, -2, 1}},
            .amounts = {200, 350, 600, 900},
            .height = 120};
}

Fall leaves() {
    return {.particles = {.life = 9,
                          .material = flake(soft_dot(), Blending::MIX),
                          .size = {2.2f, 1.4f},
                          .color = {0.85f, 0.55f, 0.2f, 0.95f},
                          .box = {200, 10, 200},
                          .direction = {0.4f, -1, 0.2f},
                          .spread = radians(30),
                          .speed_low = 12,
                          .speed_high = 22,
                          .gravity = {4, -3, 2},
                          .spin_low = -PI,
                          .spin_high = PI},
            .amounts = {40, 70, 120, 160},
            .height = 120};
}

}  // namespace

void Weather::hear(const Value& message) {
    if (text(message, "t") == "weather") {
        forecast().everywhere = integer(message, "w");
    } else {
        forecast().by_map = as_list(keep(at(message, "list")));
    }
    forecast().changed();
}

void Weather::set_enabled(bool on) {
    forecast().enabled = on;
    forecast().changed();
}

Weather::Weather(const WorldBase& base)
    : _base(base),
      _allowed(integer(at(tables().record("data/weather.json"), lower_case(text(base.tables.map_info, "id"))), "f")) {
    hide();
    forecast().changed.connect(life, [this] { refresh(); });
    refresh();
}

// For this map the last word counts.
int64_t Weather::wanted() const {
    Id here = Id::from(at(_base.me, "map"));
    int64_t falling = forecast().everywhere;
    for (const Value& entry : forecast().by_map) {
        if (here && Id::from(at(entry, "map")) == here) {
            falling = integer(entry, "w");
        }
    }
    return falling;
}

void Weather::refresh() {
    constexpr Fall (*MAKE[])() = {rain, snow, leaves};
    bool active = forecast().enabled && _allowed & HAS_WEATHER;
    int64_t falling = wanted();
    for (size_t i = 0; i < KINDS.size(); ++i) {
        int64_t kind = KINDS[i];
        bool on = active && ((falling & kind && _allowed & kind * MAY_FALL) || _allowed & kind * ALWAYS_FALLS);
        if (on && !_sources[i]) {
            Fall fall = MAKE[i]();
            fall.particles.amount = fall.amounts[std::clamp(_base.options.gq, 0, 3)];
            _sources[i] = &add<ParticleSource>(fall.particles);
            _sources[i]->set_position({0, fall.height, 0});
        }
        if (_sources[i]) {
            _sources[i]->set_emitting(on);
        }
    }
}

bool Weather::falls(Kind kind) const {
    const ParticleSource* source = _sources[size_t(std::ranges::find(KINDS, kind) - KINDS.begin())].get();
    return source && source->emitting();
}

void Weather::follow(Vec3 center) {
    Prof::Span span("weather");
    set_position(center);
    show();
}

}  // namespace velkor
