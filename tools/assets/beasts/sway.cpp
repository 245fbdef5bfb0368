/*
 * Lets bones trail behind a motion by running springs once beforehand and keeping the turns they
 * give. with_sway() plays the motion in steps of about 1/120 second, hands the pose to a Weight
 * for each bone and stores what follow() returns. The Motion it gives back plays the original and
 * lays the stored turns over it, so it needs no state from earlier frames. Weights share one pose
 * and aim their bones in list order, so parents belong before their children.
 */
#include "assets/beasts/sway.h"

namespace beasts {
namespace {

constexpr float RATE = 120;

// The end of a bone, as a weight that a spring pulls to where the pose wants it.
class Weight {
public:
    // A bone without length of its own reaches to a child instead, or straight up if that gives no
    // length either.
    Weight(const Rig& rig, const Sway& sway) : _sway(sway), _bone(size_t(rig.at(sway.bone))) {
        const Joint& joint = rig.joints[_bone];
        Vec3 tip = joint.tip;
        for (const Joint& other : rig.joints) {
            if (tip == joint.at && other.parent == int(_bone)) {
                tip = other.at;
            }
        }
        _way = tip == joint.at ? Vec3{0, 1, 0} : tip - joint.at;
    }

    Quat follow(Pose& pose, float seconds) {
        Vec3 wanted = pose.at(_sway.bone, _way);
        if (_fresh) {
            _at = wanted;
            _fresh = false;
        }
        float pull = TAU * _sway.swings;
        _speed += ((wanted - _at) * (pull * pull) - _speed * (2 * _sway.calm * pull)) * seconds;
        _at += _speed * seconds;
        // Nothing turns round completely.
        float behind = distance(_at, wanted), most = length(_way) * 0.8f;
        if (behind > most) {
            _at = mix(wanted, _at, most / behind);
        }
        pose.aim(_sway.bone, _way, _at);
        return pose.parts[_bone].turn;
    }

    size_t bone() const { return _bone; }

private:
    Sway _sway;
    size_t _bone;
    Vec3 _way;
    Vec3 _at, _speed;
    bool _fresh = true;
};

}  // namespace

Motion with_sway(const Rig& rig, const ClipOptions& options, const std::vector<Sway>& sways, const Motion& motion) {
    constexpr float SETTLED = 3;  // seconds until a loop goes on as it began
    std::vector<Weight> weights;
    weights.reserve(sways.size());
    for (const Sway& sway : sways) {
        weights.emplace_back(rig, sway);
    }
    // A loop of 1 second runs 2 + 3 = 5 rounds of 120 steps, and later rounds overwrite earlier
    // turns. The length must be above 0.
    int steps = int(std::ceil(options.length * RATE)), rounds = options.loops ? 2 + int(SETTLED / options.length) : 1;
    std::vector<std::vector<Quat>> turns(weights.size(), std::vector<Quat>(size_t(steps) + 1));
    for (int i = 0; i <= rounds * steps; ++i) {
        // The last step has a slot of its own, so that t = 1 finds a turn; in a loop its pose is
        // that of t = 0.
        int step = i == rounds * steps ? steps : i % steps;
        Pose pose(rig);
        motion(pose, options.loops && step == steps ? 0 : float(step) / float(steps));
        for (size_t w = 0; w < weights.size(); ++w) {
            turns[w][size_t(step)] = weights[w].follow(pose, options.length / float(steps));
        }
    }
    return [=](Pose& pose, float t) {
        motion(pose, t);
        float at = std::clamp(t, 0.f, 1.f) * float(steps);
        // With 120 steps, t = 1 gives 119 here and a share of 1 below, so before + 1 stays inside
        // the table.
        auto before = std::min(size_t(at), size_t(steps) - 1);
        // What does not go on comes to rest, so that the next clip can begin.
        float still = options.loops ? 0 : smooth_step(0.75f, 1, t);
        for (size_t w = 0; w < weights.size(); ++w) {
            Quat& turn = pose.parts[weights[w].bone()].turn;
            turn = mix(mix(turns[w][before], turns[w][before + 1], at - float(before)), turn, still);
        }
    };
}

}  // namespace beasts
