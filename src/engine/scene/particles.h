// A source of particles: rain, falling leaves, lightning along a limb. They live in the world, so what was born stays
// behind when the source moves.
//
//     ParticleSettings rain{.amount = 800, .life = 1.1f, .material = streak, .size = {0.35f, 14}};
//     rain.box = {260, 10, 260};
//     rain.direction = {0.08f, -1, 0.05f};
//     rain.speed_low = 240;
//     rain.speed_high = 300;
//     ParticleSource& source = weather.add<ParticleSource>(rain);
//     source.set_emitting(false);                               // those in the air finish their way
//
// While it is hidden there are none.
#pragma once

#include "engine/render/canvas.h"
#include "engine/scene/visual_node.h"

#include <span>
#include <vector>

namespace engine {

struct ParticleSettings {
    int amount = 8;  // at most so many at once
    float life = 1;  // in seconds

    // ---- how one looks
    MaterialPtr material;
    Vec2 size{1, 1};
    Facing facing = Facing::CAMERA;
    Color color;
    std::vector<ColorStop> ramp;  // multiplies the colour over its life; empty: white
    int columns = 1, rows = 1;    // frames in the texture, shown once over its life

    // ---- where it is born, seen from the node: within a box of this half size, or at one of the points
    Vec3 box;
    std::vector<Vec3> points;

    // ---- how it moves, in the world
    Vec3 direction{0, -1, 0};  // turned along with the node
    float spread = 0;          // radians to all sides
    float speed_low = 0, speed_high = 0;
    Vec3 gravity;
    float spin_low = 0, spin_high = 0;  // radians a second
};

class ParticleSource : public VisualNode {
public:
    explicit ParticleSource(ParticleSettings settings);

    void set_emitting(bool on) { _emitting = on; }
    bool emitting() const { return _emitting; }
    const ParticleSettings& settings() const { return _settings; }
    // New places to be born at, for a source around something that moves. None: within the box again.
    void set_points(std::span<const Vec3> points) { _settings.points.assign(points.begin(), points.end()); }
    // Alive at the moment.
    size_t count() const { return _particles.size(); }

    Own<Node> copy_self() const override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override { _thing = {}; }
    Visible* thing() override { return _thing ? &_thing : nullptr; }
    void update(double seconds) override;

private:
    struct Particle {
        Vec3 place, speed;
        float age = 0;
        float turn = 0, spin = 0;
    };
    Particle born() const;
    void show();

    ParticleSettings _settings;
    std::vector<Particle> _particles;  // in the order in which they were born
    float _due = 0;                    // parts of a particle
    bool _emitting = true;
    Sprites _thing;
};

}  // namespace engine
