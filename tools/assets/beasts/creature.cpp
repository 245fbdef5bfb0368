#include "assets/beasts/creature.h"

namespace beasts {

Creature::Creature(std::string name, Rig rig) : _name(std::move(name)), _rig(std::move(rig)) {}

void Creature::cover(Shape skin, const Flesh::Options& options) {
    _flesh = std::make_unique<Flesh>(_rig, skin, options);
    dress(std::move(skin));
}

void Creature::dress(Shape clothes) {
    _flesh->bind(clothes);
    _matte.add(clothes);
}

void Creature::stick(Shape shape, std::string_view bone) {
    assets::bind(shape, _rig, bone);
    _matte.add(shape);
}

void Creature::shade(const LightOptions& options) { light(_matte, options); }

void Creature::see(const Solid& skin, Vec2 at, const EyeLook& look) {
    stick(eye(look, 1).place(on_skin(skin, at)), "eye_L");
    stick(eye(look, -1).place(on_skin(skin, {-at.x, at.y})), "eye_R");
}

void Creature::shine(Shape shape, std::string_view bone) {
    assets::bind(shape, _rig, bone);
    _glow.add(shape);
}

void Creature::clip(ClipOptions options, const Motion& motion) {
    Motion whole = motion;
    if (options.half) {
        whole = [motion](Pose& pose, float t) {
            motion(pose, t < 0.5f ? t : t - 0.5f);
            if (t >= 0.5f) {
                pose = pose.mirrored();
            }
        };
        options.half = false;
    }
    _clips.push_back(animate(_rig, options, with_sway(_rig, options, sways, whole)));
}

void Creature::save(const std::filesystem::path& folder) {
    SourceModel model(_name);
    model.set_rig(_rig);
    int mesh = model.skin(_name, _matte);
    if (!_glow.faces.empty()) {
        model.add_surface(mesh, _glow, model.painted_material({.name = "glow", .lit = false}));
    }
    for (const ClipPtr& clip : _clips) {
        model.add(clip);
    }
    model.save(folder / (_name + ".glb"));
}

void add_eyes(Rig& rig, std::string_view head, const Solid& skin, Vec2 at) {
    rig.add_holder("eye_L", head, on_skin(skin, at).origin);
    rig.add_holder("eye_R", head, on_skin(skin, {-at.x, at.y}).origin);
}

// ---- for clips

void open_eyes(Pose& pose, float open) {
    pose.size("eye_L", {1, open, 1});
    pose.size("eye_R", {1, open, 1});
}

float blink(float t, const ClipOptions& clip, std::initializer_list<float> times) {
    constexpr float SHUT = 0.2f, LEAST = 0.12f;
    float open = 1;
    for (float time : times) {
        open -= (1 - LEAST) * bump(t, time, time + SHUT / clip.length);
    }
    return std::max(open, LEAST);
}

float flight(float t, float from, float to) {
    float along = (t - from) / (to - from);
    return along > 0 && along < 1 ? 4 * along * (1 - along) : 0;
}

void squash(Pose& pose, std::string_view bone, float height) {
    float wide = 1 / std::sqrt(height);
    pose.size(bone, {wide, height, wide});
}

Vec3 hop(const Hop& hop, const ClipOptions& clip, float t) {
    Stride stride{.length = hop.speed * clip.length, .lift = 0, .ground = hop.ground, .roll = 0};
    return {0, hop.height * flight(t, hop.ground, 1), stride.at(t).move.z};
}

}  // namespace beasts
