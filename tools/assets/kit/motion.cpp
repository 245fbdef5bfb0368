/*
 * Turns motion described as functions of time into clips for a skeleton. Curves, key poses and the
 * path of a foot are computed for a time in a cycle from 0 to 1, and a pose function can combine
 * them. animate() calls that function at even steps, needed_samples() drops the samples that
 * mixing their neighbours gives closely enough, and Recorder writes the rest into tracks.
 * Keyframes are filled first, closed last if they loop, and then applied.
 */
#include "assets/kit/motion.h"

#include "assets/kit/workshop.h"

#include <set>

namespace assets {
namespace {

float whole(float t) { return t - std::floor(t); }

// Between two values with their slopes, over a span of this length.
template <class T>
T arc(const T& from, const T& from_slope, const T& to, const T& to_slope, float span, float t) {
    // A cubic Hermite curve. Slopes are per unit of time while t runs from 0 to 1 here, hence the
    // multiplication by span.
    float t2 = t * t, t3 = t2 * t;
    return from * (2 * t3 - 3 * t2 + 1) + from_slope * ((t3 - 2 * t2 + t) * span) + to * (3 * t2 - 2 * t3) +
           to_slope * ((t3 - t2) * span);
}

// Never beyond the values on both sides: what is level stays level.
float gentle_slope(Vec2 before, Vec2 here, Vec2 after) {
    // The harmonic mean of both slopes stays near the flatter one: 1 and 3 give 2 * 3 / 4 = 1.5.
    // At a peak, where the signs differ, it is 0.
    float a = (here.y - before.y) / (here.x - before.x), b = (after.y - here.y) / (after.x - here.x);
    return a * b <= 0 ? 0 : 2 * a * b / (a + b);
}

}  // namespace

// ---- curves over a cycle

float wave(float t, float late, int times) { return std::sin(TAU * float(times) * (t - late)); }

float bump(float t, float from, float to) {
    // whole() lets a bump cross the end of the cycle: from 0.8 to 0.2 the span is 0.4, and t = 0
    // lies halfway, at the peak of 1. From 0 to 1 the span comes out as 0 and is replaced by a
    // whole cycle.
    float span = whole(to - from), along = whole(t - from) / (span > 0 ? span : 1);
    return along < 1 ? 0.5f - 0.5f * std::cos(TAU * along) : 0;
}

float through(float t, const std::vector<Vec2>& time_and_value, bool loops) {
    int count = int(time_and_value.size());
    auto key = [&](int i) {
        if (!loops) {
            return time_and_value[size_t(std::clamp(i, 0, count - 1))];
        }
        // Looped, indices run on into the neighbouring cycles: -1 is the last key a cycle earlier,
        // count the first a cycle later. The slopes at the seam need both.
        int round = i < 0 ? -1 : i / count;
        return time_and_value[size_t((i + count) % count)] + Vec2{float(round), 0};
    };
    // A looped t is moved into the cycle that begins at the first key: with that at 0.2, 0.1
    // becomes 1.1.
    t = loops ? whole(t - key(0).x) + key(0).x : std::clamp(t, key(0).x, key(count - 1).x);
    int next = 1;
    while (next < count && key(next).x < t) {
        ++next;
    }
    if (next == count && !loops) {
        return key(count - 1).y;
    }
    Vec2 a = key(next - 1), b = key(next);
    bool starts = !loops && next == 1, ends = !loops && next == count - 1;
    float from = starts ? 0 : gentle_slope(key(next - 2), a, b), to = ends ? 0 : gentle_slope(a, b, key(next + 1));
    return b.x > a.x ? arc(a.y, from, b.y, to, b.x - a.x, (t - a.x) / (b.x - a.x)) : b.y;
}

// ---- key poses

Keyframes& Keyframes::add(float time, Turns turns, Ease ease) {
    _keys.push_back({time, ease, std::move(turns), {}});
    return *this;
}

Keyframes& Keyframes::change(float time, const Turns& turns, Ease ease) {
    if (_keys.empty()) {
        return add(time, turns, ease);
    }
    // The copy brings the turns and moves of the last key along. After add(), in contrast, bones
    // that are not named count as zero at that key.
    Key key = _keys.back();
    key.time = time;
    key.ease = ease;
    for (const auto& [bone, turn] : turns) {
        key.turns[bone] = turn;
    }
    _keys.push_back(std::move(key));
    return *this;
}

Keyframes& Keyframes::moved(std::string_view bone, Vec3 by) {
    if (_keys.empty()) {
        fail("a move without a key");
    }
    _keys.back().moves[std::string(bone)] = by;
    return *this;
}

// Repeats the first key one cycle later, so that the last stretch leads back to it. Both get the
// same ease, as slope() asks each end for its own. Call it after all other keys are in: slope()
// takes the first and the last for the same pose.
Keyframes& Keyframes::close(Ease ease) {
    if (!_keys.empty()) {
        Key first = _keys.front();
        first.time += 1;
        first.ease = ease;
        _keys.front().ease = ease;
        _keys.push_back(std::move(first));
        _closed = true;
    }
    return *this;
}

Vec3 Keyframes::value(Turns Key::* what, const std::string& bone, size_t next, float t) const {
    auto at = [&](size_t key) {
        auto found = (_keys[key].*what).find(bone);
        return found == (_keys[key].*what).end() ? Vec3() : found->second;
    };
    // Of a key that is passed without a stop.
    auto slope = [&](size_t key) {
        size_t last = _keys.size() - 1;
        bool at_end = key == 0 || key == last;
        if (_keys[key].ease != Ease::FLOW || (at_end && !_closed)) {
            return Vec3();
        }
        // The neighbours skip the double of the first key. whole() then mends the span across the
        // seam: with keys at 0, 0.25, 0.75 and 1, the first has 0.25 - 0.75 = -0.5 around it,
        // which becomes 0.5.
        size_t before = key == 0 ? last - 1 : key - 1, after = key == last ? 1 : key + 1;
        float span = whole(_keys[after].time - _keys[before].time);
        return (at(after) - at(before)) / (span > 0 ? span : 1);
    };
    float from = _keys[next - 1].time, span = _keys[next].time - from;
    t = span > 0 ? std::clamp((t - from) / span, 0.f, 1.f) : 1;
    // The ease of the key ahead shapes the way to it. Halfway in time SHARP has gone 0.125 of the
    // way and SOFT 0.875, while HOLD waits until the key is reached.
    switch (_keys[next].ease) {
        case Ease::SHARP:
            return mix(at(next - 1), at(next), t * t * t);
        case Ease::SOFT:
            return mix(at(next - 1), at(next), 1 - (1 - t) * (1 - t) * (1 - t));
        case Ease::HOLD:
            return at(t < 1 ? next - 1 : next);
        default:
            return arc(at(next - 1), slope(next - 1), at(next), slope(next), span, t);
    }
}

void Keyframes::apply(Pose& pose, float t) const {
    if (_keys.empty()) {
        return;
    }
    // A time before the first key belongs to the stretch towards its copy: with the first at 0.2,
    // 0.1 becomes 1.1 on the way to 1.2.
    if (_closed && t < _keys.front().time) {
        t += 1;
    }
    size_t next = 1;
    while (next + 1 < _keys.size() && _keys[next].time < t) {
        ++next;
    }
    // Gathered from all keys, not only the two around t, so that a bone named in a single key is
    // also led back to zero at the others.
    std::set<std::string> turned, moved;
    for (const Key& key : _keys) {
        for (const auto& [bone, turn] : key.turns) {
            turned.insert(bone);
        }
        for (const auto& [bone, move] : key.moves) {
            moved.insert(bone);
        }
    }
    for (const std::string& bone : turned) {
        // A single key has no stretch to mix, and value() would read beyond it.
        pose.turn(bone, _keys.size() > 1 ? value(&Key::turns, bone, next, t) : _keys[0].turns.at(bone));
    }
    for (const std::string& bone : moved) {
        pose.move(bone, _keys.size() > 1 ? value(&Key::moves, bone, next, t) : _keys[0].moves.at(bone));
    }
}

// ---- feet

Stride::Foot Stride::at(float t) const {
    t = whole(t);
    Foot foot;
    foot.stands = t < ground;
    // On the ground the foot goes back at an even pace, centred on 0: with a length of 1 and
    // ground 0.6, from 0.3 to -0.3.
    float front = length * ground / 2, air = 1 - ground;
    if (foot.stands) {
        foot.move.z = front - length * t;
    } else {
        // Leaves the ground as fast as it goes back, and meets it again in the same way.
        float along = (t - ground) / air;
        foot.move.z = arc(-front, -length, front, -length, air, along);
        // Halfway through the air 16 * 0.25 * 0.25 = 1, so lift is the highest point. The squares
        // let the foot leave and land without vertical speed.
        foot.move.y = lift * 16 * along * along * (1 - along) * (1 - along);
    }
    float toes_up = -roll * 0.45f;
    foot.pitch = through(t, {{0, toes_up},
                             {ground * 0.15f, 0},
                             {ground * 0.6f, 0},
                             {ground, roll},
                             {ground + air * 0.3f, roll},
                             {ground + air * 0.85f, toes_up}});
    // The heel rises over the ball of the foot.
    float angle = radians(std::max(0.f, foot.pitch));
    // At 30 degrees the foot goes up by 0.5 and forward by 0.13 of sole. With the toes up the
    // angle was cut to 0, and nothing is added.
    foot.move += Vec3{0, std::sin(angle), 1 - std::cos(angle)} * sole;
    return foot;
}

// ---- clips

namespace {

// Which of the samples are needed so that the way between them is the same for all bones.
std::vector<size_t> needed_samples(const std::vector<Pose>& poses) {
    constexpr size_t LONGEST = 8;
    // A quaternion and its negative are the same turn, hence the absolute value.
    auto close = [](const Pose::Part& a, const Pose::Part& b) {
        return distance(a.move, b.move) < 0.01f && distance(a.size, b.size) < 0.002f &&
               std::abs(dot(Vec4{a.turn.x, a.turn.y, a.turn.z, a.turn.w},
                            Vec4{b.turn.x, b.turn.y, b.turn.z, b.turn.w})) > 0.999995f;
    };
    auto straight = [&](size_t from, size_t to) {
        for (size_t i = from + 1; i < to; ++i) {
            Pose between = mix(poses[from], poses[to], float(i - from) / float(to - from));
            if (!std::equal(between.parts.begin(), between.parts.end(), poses[i].parts.begin(), close)) {
                return false;
            }
        }
        return true;
    };
    std::vector<size_t> needed{0};
    while (needed.back() + 1 < poses.size()) {
        size_t next = needed.back() + 1;
        // Stretches the step while all samples between its ends can be mixed from them, up to 8 at
        // a time. next stops at the last pose, so that one is always kept.
        while (next + 1 < poses.size() && next - needed.back() < LONGEST && straight(needed.back(), next + 1)) {
            ++next;
        }
        needed.push_back(next);
    }
    return needed;
}

// The poses of a clip on their way into tracks. Tracks share their times.
class Recorder {
public:
    Recorder(const std::vector<Pose>& poses, float length) : _poses(poses), _samples(needed_samples(poses)) {
        auto times = std::make_shared<std::vector<float>>();
        for (size_t sample : _samples) {
            times->push_back(length * float(sample) / float(poses.size() - 1));
        }
        _times = std::move(times);
    }

    // Bones that stand still need their turn all the same: another clip may have left them somewhere else. Without
    // places and sizes they keep those of the skeleton, which may be another one's.
    Track track(size_t bone, Vec3 rest) const {
        return {.path = {},
                .positions = keys(
                    bone, [&](const Pose::Part& part) { return rest + part.move; }, &rest),
                .turns = keys<Quat>(
                    bone, [](const Pose::Part& part) { return part.turn; }, nullptr),
                .sizes = keys(bone, [](const Pose::Part& part) { return part.size; }, &WHOLE)};
    }

private:
    static constexpr Vec3 WHOLE{1, 1, 1};

    template <class T, class Read>
    Keys<T> keys(size_t bone, Read&& read, const T* usual) const {
        auto values = std::make_shared<std::vector<T>>();
        for (size_t sample : _samples) {
            values->push_back(read(_poses[sample].parts[bone]));
        }
        bool still = std::all_of(values->begin(), values->end(), [&](const T& v) { return v == values->front(); });
        if (!still) {
            return {_times, std::move(values)};
        }
        values->resize(1);
        // A bone that keeps exactly one value needs one key at time 0, or none if that value is
        // the usual one.
        return usual && values->front() == *usual ? Keys<T>() : Keys<T>{_start, std::move(values)};
    }

    const std::vector<Pose>& _poses;
    std::vector<size_t> _samples;
    std::shared_ptr<const std::vector<float>> _times;
    std::shared_ptr<const std::vector<float>> _start = std::make_shared<std::vector<float>>(1, 0.f);
};

}  // namespace

ClipPtr animate(const Rig& rig, const ClipOptions& options, const std::function<void(Pose& pose, float t)>& pose) {
    // A length of 1.5 at a rate of 30 gives 45 steps and 46 poses. There is at least one step, as
    // this number and the poses less one are divided by.
    int steps = std::max(1, int(std::lround(options.length * float(options.rate))));
    std::vector<Pose> poses;
    for (int i = 0; i <= steps; ++i) {
        // A loop takes its last pose at 0 instead of 1, so that end and beginning match.
        float t = options.loops && i == steps ? 0 : float(i) / float(steps);
        // With half, the function only describes the first half of the cycle: 0.75 is asked for as
        // 0.25 and then mirrored.
        bool second = options.half && t >= 0.5f;
        Pose& now = poses.emplace_back(rig);
        pose(now, second ? t - 0.5f : t);
        now = second ? now.mirrored() : now;
    }
    Recorder recorder(poses, options.length);
    auto clip = std::make_shared<Clip>();
    clip->name = options.name;
    clip->length = double(options.length);
    clip->loops = options.loops;
    for (size_t bone = 0; bone < rig.joints.size(); ++bone) {
        const Joint& joint = rig.joints[bone];
        if (joint.still) {
            continue;
        }
        // Tracks hold places relative to the parent, so the parent's own is taken off; a root
        // keeps its place as it is.
        Vec3 rest = joint.parent < 0 ? joint.at : joint.at - rig.joints[size_t(joint.parent)].at;
        clip->tracks.push_back(recorder.track(bone, rest));
        clip->tracks.back().path = "Skeleton:" + joint.name;
    }
    return clip;
}

}  // namespace assets
