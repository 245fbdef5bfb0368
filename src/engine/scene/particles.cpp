/*
 * Moves a set of short-lived sprites through the world. Each update ages and moves the living,
 * drops those past their life, adds as many new ones as the rate allows and has `show` rewrite the
 * sprites. Particles are kept in world coordinates, so the node's placement counts only at birth.
 */
#include "engine/scene/particles.h"

#include "engine/base/random.h"

#include <cmath>

namespace engine {
namespace {

float between(float low, float high) { return float(random_real(double(low), double(high))); }

// Any direction within so many radians of this one, all equally likely.
Vec3 scattered(Vec3 direction, float spread) {
    // Equal steps along the axis cut equal areas from a sphere, so the cosine is drawn evenly and
    // not the angle. With a spread of 0 it is 1, and nothing is scattered.
    float along = between(std::cos(std::min(spread, PI)), 1), around = between(0, TAU);
    float aside = std::sqrt(std::max(0.f, 1 - along * along));
    Placement turn = Placement::turned(Quat::between({0, 0, 1}, normalized(direction)));
    return turn.direction({std::cos(around) * aside, std::sin(around) * aside, along});
}

// Stops must rise in `at`. With stops at 0.2 and 0.6, a part of 0.3 is a quarter of the way
// between them; before the first and after the last the colour stays constant.
Color color_at(const std::vector<ColorStop>& ramp, float part) {
    for (size_t i = 0; i < ramp.size(); ++i) {
        if (part <= ramp[i].at) {
            const ColorStop& from = ramp[i > 0 ? i - 1 : 0];
            float way = ramp[i].at - from.at;
            return mix(from.color, ramp[i].color, way > 0 ? (part - from.at) / way : 1);
        }
    }
    return ramp.empty() ? Color{} : ramp.back().color;
}

}  // namespace

ParticleSource::ParticleSource(ParticleSettings settings) : _settings(std::move(settings)) {
    _settings.amount = std::max(_settings.amount, 0);
    // Later steps divide by the life, the columns and the rows, so none of them may be 0.
    _settings.life = std::max(_settings.life, 0.01f);
    _settings.columns = std::max(_settings.columns, 1);
    _settings.rows = std::max(_settings.rows, 1);
    _particles.reserve(size_t(_settings.amount));
    set_updating(true);
}

void ParticleSource::appear(const SpacePtr& space) { _thing = Sprites(space, _settings.material, _settings.facing); }

ParticleSource::Particle ParticleSource::born() const {
    const ParticleSettings& s = _settings;
    Vec3 place{between(-s.box.x, s.box.x), between(-s.box.y, s.box.y), between(-s.box.z, s.box.z)};
    if (!s.points.empty()) {
        place = s.points[size_t(random_integer(0, int64_t(s.points.size()) - 1))];
    }
    Particle particle;
    particle.place = global() * place;
    particle.speed = scattered(global().direction(s.direction), s.spread) * between(s.speed_low, s.speed_high);
    particle.spin = between(s.spin_low, s.spin_high);
    particle.turn = s.spin_low != s.spin_high ? between(0, TAU) : 0;
    return particle;
}

void ParticleSource::update(double seconds) {
    if (!visible_in_tree()) {
        _particles.clear();
        return;
    }
    // After a hitch there would be a wall of them.
    float passed = float(std::min(seconds, 0.1));
    for (Particle& p : _particles) {
        p.age += passed;
        p.speed += _settings.gravity * passed;
        p.place += p.speed * passed;
        p.turn += p.spin * passed;
    }
    // The oldest come first.
    auto alive =
        std::find_if(_particles.begin(), _particles.end(), [&](const Particle& p) { return p.age < _settings.life; });
    // All live equally long, so the dead are a run at the front.
    _particles.erase(_particles.begin(), alive);

    // Fills the amount within one life: with 8 and a life of 1 s, a step of 0.1 s adds 0.8, and
    // what is left after a birth is carried over. Births due while the amount is reached are
    // dropped, so no burst follows.
    _due = _emitting ? _due + passed * float(_settings.amount) / _settings.life : 0;
    for (; _due >= 1; --_due) {
        if (int(_particles.size()) < _settings.amount) {
            _particles.push_back(born());
        }
    }
    if (_thing) {
        show();
    }
}

void ParticleSource::show() {
    std::vector<Sprite>& sprites = _thing.sprites();
    sprites.resize(_particles.size());
    Vec2 frame{1 / float(_settings.columns), 1 / float(_settings.rows)};
    int frames = _settings.columns * _settings.rows;
    for (size_t i = 0; i < _particles.size(); ++i) {
        const Particle& p = _particles[i];
        float part = p.age / _settings.life;
        // With 4 columns, 2 rows and a part of 0.7, int(5.6) gives frame 5: column 1, row 1.
        int shown = std::min(int(part * float(frames)), frames - 1);
        int column = shown % _settings.columns, row = shown / _settings.columns;
        sprites[i] = {.place = p.place,
                      .size = _settings.size,
                      .turn = p.turn,
                      .uv = {float(column) * frame.x, float(row) * frame.y, frame.x, frame.y},
                      .color = _settings.color * color_at(_settings.ramp, part)};
    }
}

Own<Node> ParticleSource::copy_self() const {
    auto copy = make<ParticleSource>(_settings);
    copy->copy_look(*this);
    copy->_emitting = _emitting;
    return copy;
}

}  // namespace engine
