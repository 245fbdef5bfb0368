// Clips, written as poses over time.
//
//     ClipPtr nod = animate(rig, {.name = "stay", .length = 2, .loops = true}, [](Pose& pose, float t) {
//         pose.move("hips", {0, 0.2f * wave(t), 0});
//         pose.turn("head", {4 * wave(t, 0.2f), 0, 0});
//     });
//
// `t` goes from 0 to 1. Angles are in degrees about the axes of the figure, applied as z, then x, then y: x > 0 bows
// forward (and swings what hangs down backward), y > 0 turns to its left, z > 0 leans to its right. A turn of a bone is
// seen from its parent, as if the parent stood upright.
//
// With key poses:
//
//     Keyframes strike;
//     strike.add(0, {{"chest", {0, 30, 0}}, {"upper_arm_R", {-120, 0, 0}}});
//     strike.add(0.4f, {{"chest", {0, -40, 0}}, {"upper_arm_R", {-30, 0, 0}}}, Ease::SHARP);
//     ... [&](Pose& pose, float t) { strike.apply(pose, t); pose.reach("hand_L", pose.at("hand_R", {0, -2, 0})); }
#pragma once

#include "assets/kit/rig.h"
#include "engine/scene/clip.h"

#include <functional>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace assets {

// ---- curves over a cycle

// From -1 to 1 and back, `times` in a cycle; `late` shifts it by a share of the cycle.
float wave(float t, float late = 0, int times = 1);
// 0 at `from`, up to 1 in the middle, 0 at `to`; smooth. Goes over the end of the cycle when `from` > `to`.
float bump(float t, float from, float to);
// A smooth line through values at their times; the first and the last one are neighbours when it loops.
float through(float t, const std::vector<Vec2>& time_and_value, bool loops = true);

// ---- a figure at one moment

class Pose {
public:
    explicit Pose(const Rig& rig);

    const Rig& rig() const { return *_rig; }

    // Add to what is there.
    void turn(std::string_view bone, Vec3 degrees);
    void turn_by(std::string_view bone, Quat turn);
    void move(std::string_view bone, Vec3 by);
    void size(std::string_view bone, Vec3 by);
    // The bone of the left side like this, and that of the right side as in a mirror.
    void turn_both(std::string_view left, Vec3 degrees);
    void move_both(std::string_view left, Vec3 by);

    // ---- in the figure's own space, as it stands now
    // Of a place that was at this distance from the bone's joint at rest.
    Vec3 at(std::string_view bone, Vec3 from_joint = {}) const;
    Placement placement(std::string_view bone) const;
    // Turns it so that it stands like this in the figure, whatever its parents do: {0, 0, 0} keeps a foot flat.
    void stand(std::string_view bone, Vec3 degrees);
    void stand_turned(std::string_view bone, Quat turn);
    // Bends the two bones above this one so that its joint comes to a place, as near as they reach. The elbow or knee
    // points in the direction `bend`; left out, as it is bent at rest, else knees forward and elbows back.
    void reach(std::string_view bone, Vec3 place, std::optional<Vec3> bend = {});
    // Turns the bone so that a direction in it (at rest) points to a place.
    void aim(std::string_view bone, Vec3 direction, Vec3 place);

    // Left and right change places.
    Pose mirrored() const;

    struct Part {
        Vec3 move;
        Quat turn;
        Vec3 size{1, 1, 1};
    };
    std::vector<Part> parts;  // of each joint, seen from its parent

private:
    Placement placement(int joint) const;
    Quat turn_of_parents(int joint) const;
    Vec3 bend_at_rest(Vec3 a, Vec3 b, Vec3 c) const;

    const Rig* _rig;
};

Pose mix(const Pose& a, const Pose& b, float t);

// ---- key poses

enum class Ease : uint8_t {
    SMOOTH,  // starts and ends softly
    FLOW,    // passes through without a stop
    SHARP,   // starts softly, arrives fast: a strike
    SOFT,    // starts fast, arrives softly: falling back
    HOLD,    // stays until the next key
};

class Keyframes {
public:
    using Turns = std::map<std::string, Vec3, std::less<>>;  // degrees

    // `ease` is the way that leads to this key. Bones that a key leaves out are at rest in it, unless it continues the
    // one before. Time goes from 0 to 1.
    Keyframes& add(float time, Turns turns, Ease ease = Ease::SMOOTH);
    // Like the key before, except for these.
    Keyframes& change(float time, const Turns& turns, Ease ease = Ease::SMOOTH);
    // Where bones have moved to in the last key.
    Keyframes& moved(std::string_view bone, Vec3 by);
    // Behind the last key comes the first one again.
    Keyframes& close(Ease ease = Ease::SMOOTH);

    void apply(Pose& pose, float t) const;

private:
    struct Key {
        float time = 0;
        Ease ease = Ease::SMOOTH;
        Turns turns, moves;
    };
    Vec3 value(Turns Key::* what, const std::string& bone, size_t next, float t) const;

    std::vector<Key> _keys;
    bool _closed = false;
};

// ---- feet

// Where a foot is over a cycle while the figure walks on the spot: as long as it stands, it goes back as fast as the
// ground would.
struct Stride {
    float length = 8;     // how far the figure comes in one cycle
    float lift = 1.5f;    // how high the foot goes
    float ground = 0.6f;  // share of the cycle in which it stands
    float roll = 35;      // how far the heel rises behind, in degrees
    float sole = 1.5f;    // from the joint of the foot forward to the ball, over which it rolls

    struct Foot {
        Vec3 move;        // of the joint, from where it stands at rest
        float pitch = 0;  // toes down, in degrees
        bool stands = false;
    };
    // At 0 the heel touches the ground in front.
    Foot at(float t) const;
};

// ---- clips

struct ClipOptions {
    std::string name;
    float length = 1;  // in seconds
    bool loops = false;
    // The function is asked for the first half only (t < 0.5); the second is the same with left and right changed.
    bool half = false;
    int rate = 30;  // keys a second; those that nobody would miss are left out
};

ClipPtr animate(const Rig& rig, const ClipOptions& options, const std::function<void(Pose& pose, float t)>& pose);

}  // namespace assets
