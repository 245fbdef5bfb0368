// Points with a weight on strings: each is the lower end of a bone. They fall, are held back by the air, keep their
// distances, and stay out of the body.
#include "assets/people/swinging.h"

#include "assets/people/skeletons.h"

#include <map>

namespace assets {
namespace {

constexpr float GRAVITY = 90;
constexpr float FLOOR = 0.15f;
constexpr int STEPS = 4;  // from one pose to the next

// `stiff` and `air` are rates, not shares: fall() turns them into a share for the step at hand, so
// that the length of a step hardly changes the look.
struct Nature {
    float stiff = 0;     // how fast it comes back to its shape, a second
    float air = 0;       // how much the air holds it back
    float distance = 0;  // from the body
    float weight = 1;    // cloth that is cut to a shape hardly hangs
};

const Nature& nature(Cloth cloth) {
    static const std::map<Cloth, Nature> all{{Cloth::SKIRT, {8, 3, 0.3f, 0.25f}}, {Cloth::CAPE, {5, 2, 0.5f}},
                                             {Cloth::SCARF, {1.5f, 2.2f, 0.5f}},  {Cloth::SASH, {3, 1.5f, 0.35f}},
                                             {Cloth::CHARM, {2, 1, 0.4f}},        {Cloth::PONYTAIL, {4, 1.5f, 0.6f}},
                                             {Cloth::PIGTAILS, {4, 1.5f, 0.6f}}};
    // Throws for a cloth that is not in the table, so a new kind of Cloth needs a line there
    // before a chain may use it.
    return all.at(cloth);
}

// A part of the body that nothing may enter.
struct Bone {
    Vec3 from, to;
    float from_radius, to_radius;
};

// What the strings need to know of one pose.
struct Moment {
    std::vector<Placement> parents;  // of each chain
    std::vector<Bone> body;
};

// The radii come from the measures of the body and are the same in any pose, so those of `a` will
// do.
Bone mix(const Bone& a, const Bone& b, float t) {
    return {engine::mix(a.from, b.from, t), engine::mix(a.to, b.to, t), a.from_radius, a.to_radius};
}

// Good for a single run: moments and strings are gathered in members and not cleared. Moments come
// first, as hang_up() reads the first of them; only then can the strings be moved.
class Strings {
public:
    Strings(const Body& body, const Swing& options) : _body(body), _options(options) {}

    // Needs at least two poses, since the time between them is the length divided by their number
    // less one.
    void run(std::vector<Pose>& poses) {
        // Reads the body from the poses before apply() changes any of them.
        for (const Pose& pose : poses) {
            _moments.push_back(look_at(pose));
        }
        hang_up(poses[0].rig());
        // With a length of 1 and 31 poses there are 30 gaps of 4 steps, so a step is 1/120 of a
        // second.
        float step = _options.length / float(poses.size() - 1) / STEPS;
        // Until it has found its way.
        int warm_up = _options.loops ? int(std::ceil(3 / _options.length)) : 0;
        // Holds the first pose for as long as 90 gaps between poses, so that the strings hang
        // quietly before the motion begins.
        for (int i = 0; i < 90 * STEPS; ++i) {
            move(_moments[0], _moments[0], 0, step);
        }
        // Only the last round is written. A loop of 0.8 seconds runs ceil(3 / 0.8) = 4 rounds
        // before it, so that its start already carries the swing of its end. A new round goes on
        // at the first pose without steps in between: a loop has to end in the pose it starts
        // with.
        for (int round = 0; round <= warm_up; ++round) {
            for (size_t i = 0; i < poses.size(); ++i) {
                if (round == warm_up) {
                    apply(poses[i]);
                }
                if (i + 1 < poses.size()) {
                    // Starts at 1, as the strings already are at pose i; the last step, with 4 /
                    // 4, ends exactly at pose i + 1, which is written next.
                    for (int k = 1; k <= STEPS; ++k) {
                        move(_moments[i], _moments[i + 1], float(k) / STEPS, step);
                    }
                }
            }
        }
    }

private:
    // There is no field for speed: it is the way from `before` to `at`, so whatever moves `at`
    // after a step also changes the speed of the next one.
    struct Weight {
        Vec3 at, before;
        Vec3 rest;  // seen from the parent of the chain
        float string = 0;
    };
    // Weight i is the tip of bone i of the chain. The chain is only pointed to, so the list of
    // chains has to stay where it is.
    struct String {
        const Chain* chain;
        Vec3 hook;  // seen from the parent
        std::vector<Weight> weights;
    };

    // Parents stand in the order of chains(), which is that of the strings too. The first bone of
    // a chain must have a parent.
    Moment look_at(const Pose& pose) const {
        Moment moment;
        const Rig& rig = pose.rig();
        for (const Chain& chain : chains()) {
            int parent = rig.joints[size_t(rig.at(chain.bones[0]))].parent;
            moment.parents.push_back(pose.placement(rig.joints[size_t(parent)].name));
        }
        const Measures& m = _body.size;
        // Parts are added in the same order for any pose, because move() mixes those of two
        // moments by index.
        for (std::string side : {"L", "R"}) {
            Vec3 hip = pose.at("Bip01_" + side + "_Thigh"), knee = pose.at("Bip01_" + side + "_Calf");
            Vec3 ankle = pose.at("Bip01_" + side + "_Foot");
            moment.body.push_back({hip, knee, m.thigh_radius, m.knee_radius});
            moment.body.push_back({knee, ankle, m.knee_radius, m.ankle_radius});
            moment.body.push_back({ankle, pose.at("Bip01_" + side + "_Toe0"), 1, 0.9f});
            float x = side == "L" ? 0.5f : -0.5f;
            // Two columns side by side, as the trunk is wider than deep: they stand 0.5 from the
            // middle at the hips and 0.65 at the chest, and are as thick as the body is deep.
            moment.body.push_back({pose.at("Bip01_Pelvis", {x, 0, 0}), pose.at("Bip01_Spine2", {x * 1.3f, 0.3f, 0}),
                                   m.hips.z, m.chest.z});
        }
        Vec3 head = pose.at("Bip01_Head", {0, 2.3f, 0});
        // A ball, but 0.01 long: keep_out() divides by the square of the length.
        moment.body.push_back({head, head + Vec3{0, 0.01f, 0}, 2.2f, 2.2f});
        return moment;
    }

    void hang_up(const Rig& rig) {
        for (size_t i = 0; i < chains().size(); ++i) {
            const Chain& chain = chains()[i];
            Vec3 parent = rig.joints[size_t(rig.joints[size_t(rig.at(chain.bones[0]))].parent)].at;
            String string{&chain, rig.place(chain.bones[0]) - parent, {}};
            Vec3 above = string.hook;
            for (const std::string& bone : chain.bones) {
                Vec3 rest = rig.joints[size_t(rig.at(bone))].tip - parent;
                // Starts where the first pose carries the place of rest. `before` is the same, so
                // nothing has speed yet.
                Vec3 at = _moments[0].parents[i] * rest;
                string.weights.push_back({at, at, rest, distance(above, rest)});
                above = rest;
            }
            _strings.push_back(std::move(string));
        }
    }

    // One step, which ends at `along` between two moments. First the strings move freely, then
    // hold() corrects where they came to be.
    void move(const Moment& from, const Moment& to, float along, float seconds) {
        std::vector<Bone> body = from.body;
        for (size_t i = 0; i < body.size(); ++i) {
            body[i] = mix(from.body[i], to.body[i], along);
        }
        for (size_t i = 0; i < _strings.size(); ++i) {
            String& string = _strings[i];
            // Mixes the two placed points rather than the placements, so a point goes straight
            // from one pose to the next.
            auto placed = [&](Vec3 p) { return engine::mix(from.parents[i] * p, to.parents[i] * p, along); };
            fall(string, placed, seconds);
            // `middle` is on the upright axis of the parent, as high as the hook. `out` leads from
            // there to the hook, so each chain of a skirt has its own direction to be pushed in.
            Vec3 hook = placed(string.hook), middle = placed({0, string.hook.y, 0}), out = normalized(hook - middle);
            Vec3 axis = normalized(placed({0, string.hook.y + 1, 0}) - middle);
            float far = nature(string.chain->cloth).distance;
            hold(string, hook, [&](Vec3 p) {
                if (string.chain->cloth == Cloth::SKIRT) {
                    keep_around(p, body, middle, axis, out, far);
                } else {
                    keep_out(p, body, far);
                }
                // The floor comes after the body and so has the last word here.
                return Vec3{p.x, std::max(p.y, FLOOR), p.z};
            });
        }
    }

    // As if there were neither strings nor a body.
    template <class Placed>
    void fall(String& string, const Placed& placed, float seconds) const {
        const Nature& kind = nature(string.chain->cloth);
        // The share that is made up in one step: a skirt with stiffness 8 comes back by 1 - exp(-8
        // / 120), about 6.5 percent, in 1/120 of a second.
        float back = 1 - std::exp(-kind.stiff * seconds), air = 1 - std::exp(-kind.air * seconds);
        for (Weight& weight : string.weights) {
            // Keeps the speed of the last step, but the air draws it towards its own. Poses run on
            // the spot, so for them the air blows backwards, to -z.
            Vec3 way = engine::mix(weight.at - weight.before, Vec3{0, 0, -_options.speed * seconds}, air);
            weight.before = weight.at;
            // Seconds are squared because this is added to a way per step and not to a speed.
            weight.at += way + Vec3{0, -GRAVITY * kind.weight * seconds * seconds, 0};
            weight.at = engine::mix(weight.at, placed(weight.rest), back);
        }
    }

    // Weights, and the middles between them, stay outside; strings keep their lengths.
    template <class Outside>
    static void hold(String& string, Vec3 hook, const Outside& outside) {
        // Pushing out spoils the lengths and pulling spoils the places, so both are repeated to
        // come closer to each other.
        constexpr int ROUNDS = 5;
        for (int round = 0; round < ROUNDS; ++round) {
            for (size_t i = 0; i < string.weights.size(); ++i) {
                Weight& weight = string.weights[i];
                Vec3 above = i == 0 ? hook : string.weights[i - 1].at, half = (above + weight.at) / 2;
                Vec3 push = outside(half) - half;
                // The middle has to move by `push`. Below the first, both ends move by that much;
                // the hook cannot move, so the first weight goes twice as far.
                weight.at = outside(weight.at + push * (i == 0 ? 2.f : 1.f));
                Vec3 pull = weight.at - above;
                // What the string has too much: at 2.6 long instead of 2 it is 0.6, and both ends
                // take 0.3 of it. A string that is too short gives the opposite and is spread.
                pull = normalized(pull) * (length(pull) - weight.string);
                if (i > 0) {
                    string.weights[i - 1].at += push + pull * 0.5f;
                    pull = pull * 0.5f;
                }
                weight.at -= pull;
            }
        }
        // At last from the hook down with exact lengths, since bones cannot stretch: length goes
        // before staying outside.
        Vec3 above = hook;
        for (Weight& weight : string.weights) {
            weight.at = above + normalized(weight.at - above) * weight.string;
            above = weight.at;
        }
    }

    // Cloth is tight around both legs: it does not follow the gap between them.
    static void keep_around(Vec3& p, const std::vector<Bone>& body, Vec3 middle, Vec3 axis, Vec3 out,
                            float distance_kept) {
        float least = 0;
        for (const Bone& bone : body) {
            constexpr int PLACES = 6;
            // Looks at a bone as seven balls from end to end, and only at those that reach the
            // height of p.
            for (int i = 0; i <= PLACES; ++i) {
                float along = float(i) / PLACES;
                Vec3 at = engine::mix(bone.from, bone.to, along);
                float radius = engine::mix(bone.from_radius, bone.to_radius, along), above = dot(at - p, axis);
                if (std::abs(above) < radius) {
                    // How far out the ball reaches at that height: with radius 1 and 0.6 above p
                    // it is 0.8. Whether it lies beside p does not count, which is what closes the
                    // gap between the legs.
                    least = std::max(least, dot(at - middle, out) + std::sqrt(radius * radius - above * above));
                }
            }
        }
        // Pushes outwards only; cloth that is further out stays there.
        p += out * std::max(0.f, least + distance_kept - dot(p - middle, out));
    }

    static void keep_out(Vec3& p, const std::vector<Bone>& body, float distance_kept) {
        for (const Bone& bone : body) {
            Vec3 way = bone.to - bone.from;
            // The nearest place on the bone; beyond its ends it is the end itself.
            float along = std::clamp(dot(p - bone.from, way) / dot(way, way), 0.f, 1.f);
            Vec3 out = p - (bone.from + way * along);
            float least = engine::mix(bone.from_radius, bone.to_radius, along) + distance_kept, far = length(out);
            // On the line of the bone itself there is no direction to push in, so p stays.
            if (far < least && far > 0) {
                // With 1.6 where 2 is needed, `out` is added 0.25 times, which makes it 2 long.
                p += out * ((least - far) / far);
            }
        }
    }

    void apply(Pose& pose) const {
        const Rig& rig = pose.rig();
        for (const String& string : _strings) {
            // From the hook down, so that a bone is aimed after the one it hangs on.
            for (size_t i = 0; i < string.weights.size(); ++i) {
                const Joint& joint = rig.joints[size_t(rig.at(string.chain->bones[i]))];
                pose.aim(joint.name, joint.tip - joint.at, string.weights[i].at);
            }
        }
    }

    const Body& _body;
    Swing _options;
    std::vector<Moment> _moments;
    std::vector<String> _strings;
};

}  // namespace

void swing(std::vector<Pose>& poses, const Body& body, const Swing& options) { Strings(body, options).run(poses); }

}  // namespace assets
