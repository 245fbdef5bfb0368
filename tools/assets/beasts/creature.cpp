/*
 * Gathers shapes bound to one rig and writes them with their clips as one model. Shapes wait in
 * _fresh until shade() lights them and moves them to _matte; shine() goes straight to _glow,
 * without that light. finish() closes all three into a named part and leaves them empty for the
 * next, and save() does so itself only if there is no part yet. dress() needs an earlier cover(),
 * whose flesh it shares. The functions at the end pose bones inside clips.
 */
#include "assets/beasts/creature.h"

namespace beasts {

namespace {

// Some of it shines by itself, so that it stays warm where light falls on figures.
const MaterialData GLOW{.name = "glow", .base_color = "#e8e8e8"_color, .lit = false, .emission = "#6a4414"_color};

}  // namespace

Creature::Creature(std::string name, Rig rig) : _name(std::move(name)), _rig(std::move(rig)) {}

void Creature::cover(Shape skin, const std::vector<std::string>& bones, float softness,
                     const std::function<float(Vec3)>& stiff) {
    // A copy, because tips and bends are changed just for the flesh; the rest is bound to the rig
    // as it was given.
    Rig bending = _rig;
    for (size_t i = bending.joints.size(); i-- > 0;) {
        Joint& joint = bending.joints[i];
        Joint* parent = joint.parent < 0 ? nullptr : &bending.joints[size_t(joint.parent)];
        // Bones reach as far as the next one, also if that one holds no skin.
        if (parent && parent->tip == parent->at) {
            // Tips that were given stay. Of several children the last in the list wins, because
            // the loop runs from the end.
            parent->tip = joint.at;
        }
        joint.bends = std::any_of(bones.begin(), bones.end(), [&](const std::string& bone) {
            return joint.name == bone || joint.name == Rig::other_side(bone);
        });
    }
    _flesh = std::make_unique<Flesh>(bending, skin, Flesh::Options{.softness = softness});
    _flesh->bind(skin);
    if (stiff) {
        pull(skin, _rig, bones.front(), stiff);
    }
    _fresh.add(skin);
}

void Creature::dress(Shape clothes) {
    _flesh->bind(clothes);
    _fresh.add(clothes);
}

void Creature::hang(Shape shape, const std::vector<std::string>& bones, float softness) {
    bind_in_row(shape, bones, softness);
    _fresh.add(shape);
}

void Creature::bind_in_row(Shape& shape, const std::vector<std::string>& bones, float softness) const {
    assets::bind(shape, _rig, bones.front());
    for (size_t i = 1; i < bones.size(); ++i) {
        const Joint& joint = _rig.joints[size_t(_rig.at(bones[i]))];
        // Halfway between the direction in which the row arrives and the one in which the bone
        // goes on. At the joint the weight is 0.5, from softness onwards 1.
        Vec3 way = normalized(normalized(joint.at - _rig.place(bones[i - 1])) + normalized(joint.tip - joint.at));
        pull(shape, _rig, bones[i], [=](Vec3 at) { return smooth_step(-softness, softness, dot(at - joint.at, way)); });
    }
}

void Creature::stick(Shape shape, std::string_view bone) {
    assets::bind(shape, _rig, bone);
    _fresh.add(shape);
}

void Creature::shade(const LightOptions& options) {
    light(_fresh, options);
    _matte.add(std::exchange(_fresh, {}));
}

void Creature::see(const Solid& skin, Vec2 at, const EyeLook& look) {
    stick(eye(look, 1).place(on_skin(skin, at)), "eye_L");
    stick(eye(look, -1).place(on_skin(skin, {-at.x, at.y})), "eye_R");
}

void Creature::shine(Shape shape, const std::vector<std::string>& bones, float softness) {
    bind_in_row(shape, bones, softness);
    _glow.add(shape);
}

void Creature::clip(ClipOptions options, const Motion& motion) {
    Motion whole = motion;
    if (options.half) {
        whole = [motion](Pose& pose, float t) {
            // The second half plays the first again with the sides swapped: 0.75 is the mirror of
            // 0.25. Sway is added afterwards, over the whole clip.
            motion(pose, t < 0.5f ? t : t - 0.5f);
            if (t >= 0.5f) {
                pose = pose.mirrored();
            }
        };
        options.half = false;
    }
    _clips.push_back(animate(_rig, options, with_sway(_rig, options, sways, whole)));
}

void Creature::finish(std::string mesh) {
    _matte.add(std::exchange(_fresh, {}));
    _parts.push_back({std::move(mesh), std::exchange(_matte, {}), std::exchange(_glow, {})});
}

void Creature::save(const std::filesystem::path& folder) {
    if (_parts.empty()) {
        finish(_name);
    }
    SourceModel model(_name);
    model.set_rig(_rig);
    int glow = -1;
    for (const Part& part : _parts) {
        int mesh = model.skin(part.name, part.matte);
        if (!part.glow.faces.empty()) {
            // Made for the first part that glows and then shared by the others.
            glow = glow < 0 ? model.painted_material(GLOW) : glow;
            model.add_surface(mesh, part.glow, glow);
        }
    }
    for (const ClipPtr& clip : _clips) {
        model.add(clip);
    }
    model.save(folder / (_name + ".glb"));
}

void add_eyes(Rig& rig, std::string_view head, const Solid& skin, Vec2 at) {
    // Has to get the same skin and place as see(), or the eyes turn and shut about a point beside
    // them.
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
        // A blink lasts 0.2 seconds whatever the length: in a clip of 4 that is 0.05 of it.
        open -= (1 - LEAST) * bump(t, time, time + SHUT / clip.length);
    }
    return std::max(open, LEAST);
}

void squash(Pose& pose, std::string_view bone, float height) {
    // Keeps the volume, as wide * wide * height is 1; height must be above 0.
    float wide = 1 / std::sqrt(height);
    pose.size(bone, {wide, height, wide});
}

void put(Pose& pose, std::string_view bone, Vec3 place) {
    const Rig& rig = pose.rig();
    const Joint& joint = rig.joints[size_t(rig.at(bone))];
    const Joint& parent = rig.joints[size_t(joint.parent)];
    // Undoes the parent's pose as it is now, so the parent has to be posed first. The root has no
    // parent and can't be put.
    Vec3 there = pose.placement(parent.name).inverse() * place;
    pose.parts[size_t(rig.at(bone))].move = there - (joint.at - parent.at);
}

void point(Pose& pose, std::string_view bone, Vec3 place, float share) {
    const Rig& rig = pose.rig();
    auto number = size_t(rig.at(bone));
    Quat before = pose.parts[number].turn;
    pose.aim(bone, rig.joints[number].tip - rig.joints[number].at, place);
    // A share of 0 leaves the turn as it was, 1 aims fully.
    pose.parts[number].turn = mix(before, pose.parts[number].turn, share);
}

}  // namespace beasts
