/*
 * Collects the parts of a figure, bakes its motions into clips and writes both as one model. What
 * is worn is bound to the unshaped body and gets its proportions in save(); what is held or glows
 * is bound to the finished rig at once and is never reshaped. Motions are sampled into poses as
 * soon as they are given, so added bones, hanging bones and `always` have to be set before them.
 * save() tints, shapes and merges the stored shapes in place, so it is called once, at the end.
 */
#include "assets/villagers/villager.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"
#include "assets/people/colors.h"
#include "assets/people/face.h"
#include "assets/people/hair.h"
#include "assets/people/skeletons.h"
#include "assets/people/swinging.h"

namespace villagers {
namespace {

const MaterialData GLOW{.name = "glow", .base_color = "#e8e8e8"_color, .lit = false, .emission = "#6a4414"_color};

// Gives motions and swinging cloth a body that fits the finished rig. The joints are read from the
// left side of the rig. A leg radius of 1 with a thickness of 0.95 and a size of 1.04 becomes
// 0.988, plus the distance that skirts keep.
Body with_measures(const Body& body, const Rig& rig, const Stature& stature) {
    Body other = body;
    other.shoulder = rig.place("Bip01_L_UpperArm");
    other.elbow = rig.place("Bip01_L_Forearm");
    other.wrist = rig.place("Bip01_L_Hand");
    other.hip = rig.place("Bip01_L_Thigh");
    other.knee = rig.place("Bip01_L_Calf");
    other.ankle = rig.place("Bip01_L_Foot");
    Measures& m = other.size;
    // Skirts keep away from the legs by so much.
    m.thigh_radius = m.thigh_radius * stature.thigh.thick * stature.size + 0.1f;
    m.knee_radius = m.knee_radius * stature.calf.thick * stature.size + 0.35f;
    m.ankle_radius = m.ankle_radius * stature.calf.thick * stature.size + 0.5f;
    // Whichever reaches further, hips or belly, decides how far the cloth stays out.
    m.hips.z *= std::max(stature.hips.z, stature.belly.z) * stature.size;
    m.chest.z *= stature.chest.z * stature.size;
    return other;
}

// Looks at the first colour only. save() tints whatever passes, so clothes painted from this
// colour would change with the skin as well.
bool has_skin_color(const Paint& paint) { return paint.from == color::SKIN; }

}  // namespace

// Members are set up in the order of their declaration, and each step here needs the one before:
// the shaping needs the body, the rig the shaping, the measures the rig. Keep that order in the
// class.
Villager::Villager(std::string name, Sex sex, const Stature& stature)
    : body(assets::body(sex)),
      _name(std::move(name)),
      _shaping(moving_rig(body), stature),
      _rig(_shaping.rig()),
      _as_it_is(with_measures(body, _rig, stature)) {}

// ---- looks

void Villager::wear(Shape shape, std::string_view bone) {
    // Bound to the unshaped rig and not to _rig, since save() still has to move this shape to its
    // proportions.
    assets::bind(shape, moving_rig(body), bone);
    _worn.add(shape);
}

void Villager::head(const Looks& looks) {
    _skin = looks.skin;
    Shape face = assets::face(body, looks.face);
    for (Face& part : face.faces) {
        // Found by their exact paint: if face() gave them another, they would no longer follow the
        // hair.
        if (part.paint == Paint("#6b4236"_color)) {  // the brows
            part.paint = looks.hair_color.darkened(0.12f);
        }
    }
    _worn.add(face);
    if (looks.hair < 0) {
        return;
    }
    Shape hair = assets::hair(body, looks.hair);
    for (Face& strand : hair.faces) {
        // Multiplied, so the strands keep their light and dark: 0.5 in a strand and 0.4 in the
        // hair colour give 0.2.
        strand.paint = {strand.paint.from * looks.hair_color, strand.paint.to * looks.hair_color};
    }
    _worn.add(hair);
}

Shape Villager::in_hand(Side side, Shape thing) const {
    return thing.move(_rig.place(side == Side::LEFT ? "slot_lhand" : "slot_rhand"));
}

void Villager::hold(Side side, Shape thing) {
    carry(in_hand(side, std::move(thing)), side == Side::LEFT ? "slot_lhand" : "slot_rhand");
}

// Does the work for hold() too. The thing joins the clothes only after save() has tinted and
// shaped them, so it keeps its size and colours.
void Villager::carry(Shape thing, std::string_view bone) {
    light(thing, {.reach = 3, .ground = false});
    assets::bind(thing, _rig, bone);
    _things.add(thing);
}

void Villager::shine(Shape thing, std::string_view bone) {
    assets::bind(thing, _rig, bone);
    _glow.add(thing);
}

void Villager::string(Vec3 from, std::string_view from_bone, Vec3 to, std::string_view to_bone, float radius,
                      const Paint& paint) {
    Shape line = tube({from, mix(from, to, 0.25f), mix(from, to, 0.5f), mix(from, to, 0.75f), to}, {radius}, 4);
    assets::bind(line, _rig, from_bone);
    // The share of the second bone grows along the line: 0 at `from`, 0.25 at the second point, 1
    // at `to`. The two places must differ, as their squared distance is the divisor.
    pull(line, _rig, to_bone, [=](Vec3 at) { return dot(at - from, to - from) / dot(to - from, to - from); });
    _things.add(line.paint(paint));
}

void Villager::add_bone(std::string name, std::string_view parent, Vec3 at, std::optional<Vec3> tip) {
    _rig.add(std::move(name), parent, at, tip);
}

// ---- motions

void Villager::clip(std::string name, float length, const Motion& motion, float speed) {
    constexpr int RATE = 30;
    int steps = int(std::lround(length * RATE));
    std::vector<Pose> poses;
    for (int i = 0; i <= steps; ++i) {
        Pose& pose = poses.emplace_back(_rig);
        Actor they(pose, _as_it_is);
        // The last pose repeats the first, which closes the loop. It also avoids dividing by 0
        // when a clip is too short for a single step.
        float t = i == steps ? 0 : float(i) / float(steps);
        motion(they, t);
        // The edge of what is held looks away from the arm.
        pose.turn("slot_lhand", {0, 0, 45});
        pose.turn("slot_rhand", {0, 0, -45});
        for (const std::string& bone : hanging) {
            Quat& turn = pose.parts[size_t(_rig.at(bone))].turn;
            // A copy, because stand() overwrites the turn behind the reference; the motion's own
            // turn is then put on top.
            Quat swings = turn;
            pose.stand(bone, {});
            turn = turn * swings;
        }
        if (always) {
            always(they, t);
        }
    }
    swing(poses, _as_it_is, {.length = length, .loops = true, .speed = speed});
    ClipOptions options{.name = std::move(name), .length = length, .loops = true, .rate = RATE};
    _clips.push_back(
        animate(_rig, options, [&](Pose& pose, float t) { pose = poses[size_t(std::lround(t * float(steps)))]; }));
}

Arms stand(Actor& they, float t, int breaths) {
    float weight = wave(t), breath = wave(t, 0.1f, breaths);
    // The spine turns and tilts against the hips, so the chest stays nearly level while the weight
    // shifts.
    they.hips({0.14f * weight, -0.12f - 0.03f * breath, 0}, {0, 2 * weight, -1.5f * weight});
    they.spine({1, -2 * weight, 2.2f * weight});
    they.breathe(breath);
    they.blink(std::max({bump(t, 0.13f, 0.17f), bump(t, 0.5f, 0.54f), bump(t, 0.82f, 0.86f)}));
    they.foot(Side::LEFT, {.move = {0.15f, 0, 0.25f}, .out = 14});
    they.foot(Side::RIGHT, {.move = {-0.15f, 0, -0.15f}, .out = 14});
    float hang = wave(t, 0.2f, breaths);
    return {.left = {.forward = 3 + 1.5f * hang, .aside = 18, .elbow = 20, .twist = 10},
            .right = {.forward = 2 - 1.5f * hang, .aside = 18, .elbow = 22, .twist = 10}};
}

// Up to a speed of 12 this is all walk, from 34 on all run, and a blend between them. Sets
// everything but the arms, which the caller has to apply.
Arms walk(Actor& they, float t, const Walk& how) {
    float fast = smooth_step(12, 34, how.speed);
    Stride stride{.length = how.speed * how.length,
                  .lift = mix(0.9f, 2, fast),
                  .ground = how.ground,
                  .roll = mix(26.f, 46.f, fast),
                  .sole = 1.1f};
    // `step` goes round twice in a clip, once for each foot, while `turn` goes round once.
    float turn = std::cos(TAU * t), step = std::cos(2 * TAU * (t - 0.12f * fast)), side = how.sway * wave(t);
    they.hips({-0.15f * side, -0.36f - 0.1f * fast - mix(0.16f, 0.4f, fast) * step, 0},
              {how.lean * 0.5f, 7 * turn, 3 * side});
    they.spine({how.lean, -12 * turn, -3 * side});
    they.head({-how.lean * 0.9f + 1.5f * step, 5 * turn, 0});
    they.blink(bump(t, 0.3f, 0.42f));
    for (Side foot : {Side::LEFT, Side::RIGHT}) {
        // The right foot is half a clip behind, so at() also gets values above 1, up to 1.5.
        Stride::Foot now = stride.at(foot == Side::LEFT ? t : t + 0.5f);
        they.foot(foot, {.move = now.move, .pitch = now.pitch, .out = 7});
    }
    float swing = mix(22.f, 38.f, fast) * std::cos(TAU * (t - 0.03f)), bend = mix(20.f, 70.f, fast);
    Actor::Arm arm{.forward = 3, .aside = 17, .elbow = bend, .twist = 8, .fist = mix(0.3f, 0.7f, fast)};
    Arms arms{arm, arm};
    // The arms swing against each other, and the one in front bends more. At t 0 and a slow walk
    // the swing is about 21.6: the left arm is at -18.6 and the right one at 24.6.
    arms.left.forward -= swing;
    arms.left.elbow -= swing * 0.4f;
    arms.right.forward += swing;
    arms.right.elbow += swing * 0.4f;
    return arms;
}

void lean_on(Actor& they, Side side, Vec3 grip, float swing) {
    // Lifted only on the way ahead: a swing of 1 moves the grip by 0.35 up and 1.3 forward, -1
    // just 1.3 back.
    Vec3 at = grip + Vec3{0, 0.35f * std::max(0.f, swing), 1.3f * swing};
    they.hold(side, {.at = at, .ahead = {0, 1, -0.16f * swing}, .edge = {0, 0, 1}});
}

// Both speeds must be above 0, as the length is divided by them. Of `how` only lean and sway
// count; the rest is worked out here.
void Villager::go(float walk_speed, float run_speed, const Carrying& arms, Walk how) {
    // Long legs take long steps, and fast ones too.
    float legs = (_as_it_is.hip.y - _as_it_is.ankle.y) / (body.hip.y - body.ankle.y);
    for (bool running : {false, true}) {
        how.speed = running ? run_speed : walk_speed;
        // With legs of the usual length, a speed of 10 gives a pace of 8.8 and 0.88 seconds, with
        // the ground share held at 0.58. A speed of 24 gives 14.12, about 0.59 seconds and a share
        // of 0.42.
        float pace = 5 + 0.38f * how.speed / legs;
        how.length = pace * legs / how.speed;
        how.ground = std::min(0.58f, 6 / pace);
        Walk now = how;
        now.lean += running ? 6 : 0;
        auto motion = [=](Actor& they, float t) {
            Arms swinging = walk(they, t, now);
            if (arms) {
                arms(they, t, swinging, std::cos(TAU * t));
                return;
            }
            they.arm(Side::LEFT, swinging.left);
            they.arm(Side::RIGHT, swinging.right);
        };
        clip(running ? "run" : "walk", how.length, motion, how.speed);
    }
}

// ---- the file

void Villager::save(const std::filesystem::path& folder) {
    for (Face& face : _worn.faces) {
        if (has_skin_color(face.paint)) {
            face.paint = {face.paint.from * _skin, face.paint.to * _skin};
        }
    }
    _shaping.apply(_worn);
    // After tint and shaping, because these things are already made for the finished figure.
    _worn.add(_things);

    // Only the bones that something hangs on, and those above them.
    std::vector<bool> used(_rig.joints.size());
    for (const Shape* shape : {&_worn, &_glow}) {
        for (const Point& point : shape->points) {
            for (size_t i = 0; i < 4; ++i) {
                if (point.weights.weights[i] > 0) {
                    used[point.weights.binds[i]] = true;
                }
            }
        }
    }
    // Parents have lower numbers than their children, so one pass from the end marks whole chains
    // up to the root.
    for (size_t i = used.size(); i-- > 0;) {
        if (used[i] && _rig.joints[i].parent >= 0) {
            used[size_t(_rig.joints[i].parent)] = true;
        }
    }
    Rig rig;
    // Old number to new: if bone 2 of 0 to 3 is dropped, 3 becomes 2. Dropped ones stay 0, which
    // does no harm, as only binds without weight still name them.
    std::vector<int> numbers(used.size(), 0);
    for (size_t i = 0; i < used.size(); ++i) {
        if (used[i]) {
            Joint joint = _rig.joints[i];
            joint.parent = joint.parent < 0 ? -1 : numbers[size_t(joint.parent)];
            numbers[i] = int(rig.joints.size());
            rig.joints.push_back(joint);
        }
    }
    for (Shape* shape : {&_worn, &_glow}) {
        for (Point& point : shape->points) {
            for (uint8_t& bind : point.weights.binds) {
                bind = uint8_t(numbers[bind]);
            }
        }
    }

    SourceModel model(_name);
    model.set_rig(rig);
    int mesh = model.skin(_name, _worn);
    if (!_glow.faces.empty()) {
        model.add_surface(mesh, _glow, model.painted_material(GLOW));
    }
    for (const ClipPtr& clip : _clips) {
        // A track for a dropped bone would have no target in the new rig.
        std::erase_if(clip->tracks, [&](const Track& track) { return rig.find(track.target()) < 0; });
        model.add(clip);
    }
    model.save(folder / "data/crow" / (_name + ".glb"));
}

}  // namespace villagers
