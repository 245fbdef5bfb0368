/*
 * Holds a move, a turn and a size for each joint of a rig and works out where that puts the joints
 * in the figure. Each part is relative to the joint's parent. The placements and turns in the
 * figure come from climbing the parents, and the methods that set a turn in the figure divide the
 * parents' turns out again. So pose parents before calling stand, aim or reach on a joint below
 * them, since a later turn of a parent carries the joint along. Parts are found by joint number
 * through a plain pointer, so the rig must outlive the pose and keep its joints in order.
 */
#include "assets/kit/motion.h"

namespace assets {
namespace {

// Takes degrees. The rightmost factor acts first: the turn about z, then x, then y.
Quat turn_of(Vec3 by) {
    return Quat::around({0, 1, 0}, radians(by.y)) * Quat::around({1, 0, 0}, radians(by.x)) *
           Quat::around({0, 0, 1}, radians(by.z));
}

Vec3 turned(Quat q, Vec3 v) { return Placement::turned(q).direction(v); }

// What is left of a direction beside an axis.
Vec3 beside(Vec3 v, Vec3 axis) { return normalized(v - axis * dot(v, axis)); }

// Takes one direction to another, and what lies beside the first to what lies beside the second.
Quat turn_between(Vec3 from, Vec3 from_side, Vec3 to, Vec3 to_side) {
    Quat first = Quat::between(from, to);
    Vec3 side = beside(turned(first, from_side), to), wanted = beside(to_side, to);
    // The first turn leaves the side wherever it falls, and this twist around the target brings it
    // right without moving the target. With the side at x, wanted y and target z, the cross
    // product gives 1 and the dot product 0, so atan2 yields a quarter turn.
    float angle = std::atan2(dot(cross(side, wanted), to), dot(side, wanted));
    return Quat::around(to, angle) * first;
}

}  // namespace

Pose::Pose(const Rig& rig) : parts(rig.joints.size()), _rig(&rig) {}

void Pose::turn(std::string_view bone, Vec3 degrees) { turn_by(bone, turn_of(degrees)); }
void Pose::turn_by(std::string_view bone, Quat turn) {
    Quat& part = parts[size_t(_rig->at(bone))].turn;
    // On the left, the new turn acts after those the joint already has, around the axes of its
    // parent. Swapping the order of two calls therefore changes the result.
    part = turn * part;
}
void Pose::move(std::string_view bone, Vec3 by) { parts[size_t(_rig->at(bone))].move += by; }
void Pose::size(std::string_view bone, Vec3 by) {
    Vec3& size = parts[size_t(_rig->at(bone))].size;
    size = {size.x * by.x, size.y * by.y, size.z * by.z};
}

void Pose::turn_both(std::string_view left, Vec3 degrees) {
    turn(left, degrees);
    // Across x = 0 a turn about x stays as it is while those about y and z change sign: {10, 20,
    // 30} becomes {10, -20, -30}. A bone without a side in its name gets both turns itself.
    turn(Rig::other_side(left), {degrees.x, -degrees.y, -degrees.z});
}
void Pose::move_both(std::string_view left, Vec3 by) {
    move(left, by);
    move(Rig::other_side(left), {-by.x, by.y, by.z});
}

// ---- in the figure's own space

Placement Pose::placement(int joint) const {
    const Joint& j = _rig->joints[size_t(joint)];
    const Part& part = parts[size_t(joint)];
    // The top joint has no parent to be relative to, so its place at rest counts from the figure's
    // origin.
    if (j.parent < 0) {
        return Placement::composed(j.at + part.move, part.turn, part.size);
    }
    // The offset at rest can be used directly in the parent's space because placement leaves the
    // joints' own turns at rest out. A parent's turn and size act on this offset too, and so reach
    // everything below.
    Vec3 away = j.at - _rig->joints[size_t(j.parent)].at;
    return placement(j.parent) * Placement::composed(away + part.move, part.turn, part.size);
}

Placement Pose::placement(std::string_view bone) const { return placement(_rig->at(bone)); }
Vec3 Pose::at(std::string_view bone, Vec3 from_joint) const { return placement(bone) * from_joint; }

// The joint's own turn is left out, so that callers can replace it.
Quat Pose::turn_of_parents(int joint) const {
    int parent = _rig->joints[size_t(joint)].parent;
    return parent < 0 ? Quat() : turn_of_parents(parent) * parts[size_t(parent)].turn;
}

void Pose::stand(std::string_view bone, Vec3 degrees) { stand_turned(bone, turn_of(degrees)); }
void Pose::stand_turned(std::string_view bone, Quat turn) {
    int joint = _rig->at(bone);
    // The parents' turn cancels out: above * (inverse of above * turn) is the turn asked for. What
    // the joint had before is lost.
    parts[size_t(joint)].turn = turn_of_parents(joint).inverse() * turn;
}

void Pose::aim(std::string_view bone, Vec3 direction, Vec3 place) {
    int joint = _rig->at(bone);
    Quat above = turn_of_parents(joint), now = above * parts[size_t(joint)].turn;
    // The direction is given in the joint's own space and first brought into the figure. The
    // joint's origin doesn't depend on its own turn, so it can be read before that changes.
    Vec3 from = normalized(turned(now, direction)), to = normalized(place - placement(joint).origin);
    // Swinging on from the present turn, rather than from rest, keeps the twist the joint already
    // had.
    parts[size_t(joint)].turn = above.inverse() * Quat::between(from, to) * now;
}

void Pose::reach(std::string_view bone, Vec3 place, std::optional<Vec3> bend) {
    // The bone needs a parent and a grandparent, such as foot, calf and thigh. Those two are
    // turned; the bone's own part stays untouched.
    int end = _rig->at(bone), lower = _rig->joints[size_t(end)].parent, upper = _rig->joints[size_t(lower)].parent;
    Vec3 a = _rig->joints[size_t(upper)].at, b = _rig->joints[size_t(lower)].at, c = _rig->joints[size_t(end)].at;
    Vec3 first = b - a, second = c - b;
    Vec3 rest_bend = bend_at_rest(a, b, c);
    Quat above = turn_of_parents(upper);
    Vec3 start = placement(upper).origin, way = place - start;

    // A triangle of the two bones and the way between their ends.
    float l1 = length(first), l2 = length(second);
    // Outside these limits no triangle exists. With bones of 3 and 2 the way is kept between 1.01
    // and 4.995, so for a place farther off the end stops short in its direction, with the knee
    // still slightly bent.
    float far = std::clamp(length(way), std::abs(l1 - l2) + 0.01f, (l1 + l2) * 0.999f);
    Vec3 towards = normalized(way), side = beside(bend.value_or(turned(above, rest_bend)), towards);
    // The law of cosines tells how far along the way the knee lies. With both bones 5 and a way of
    // 8 it is 4, and the knee stands 3 off the line. The max below keeps rounding from giving the
    // root a negative number.
    float along = (far * far + l1 * l1 - l2 * l2) / (2 * far);
    Vec3 knee = towards * along + side * std::sqrt(std::max(0.f, l1 * l1 - along * along));

    // Both bones turn in one plane, as a hinge does.
    Vec3 hinge = cross(normalized(c - a), rest_bend), new_hinge = cross(towards, side);
    Quat upper_turn = turn_between(normalized(first), hinge, normalized(knee), new_hinge);
    Quat lower_turn = turn_between(normalized(second), hinge, normalized(towards * far - knee), new_hinge);
    parts[size_t(upper)].turn = above.inverse() * upper_turn;
    // The lower bone's parents now turn by upper_turn in the figure, so its inverse alone makes
    // the turn relative.
    parts[size_t(lower)].turn = upper_turn.inverse() * lower_turn;
}

Vec3 Pose::bend_at_rest(Vec3 a, Vec3 b, Vec3 c) const {
    Vec3 way = normalized(c - a), out = b - a - way * dot(b - a, way);
    // Less than 2% off the line counts as straight, because so small an offset gives no dependable
    // direction. Over a distance of 10 that is 0.2.
    if (length(out) > distance(a, c) * 0.02f) {
        return normalized(out);
    }
    // For a straight limb the height of its end decides. If the highest joint is at 12, an end at
    // 0.9 lies below 3 and bends towards +z, while one at 7 bends towards -z.
    float height = 0;
    for (const Joint& joint : _rig->joints) {
        height = std::max(height, joint.at.y);
    }
    return beside({0, 0, c.y < height / 4 ? 1.f : -1.f}, way);
}

// ---- left and right

Pose Pose::mirrored() const {
    Pose result(*_rig);
    for (size_t i = 0; i < parts.size(); ++i) {
        int other = _rig->find(Rig::other_side(_rig->joints[i].name));
        // A joint with no counterpart takes its own part, mirrored in place. Reading from this
        // pose and writing to another keeps both sides of a pair intact while they swap.
        Part part = parts[other < 0 ? i : size_t(other)];
        part.move.x = -part.move.x;
        part.turn = {part.turn.x, -part.turn.y, -part.turn.z, part.turn.w};
        result.parts[i] = part;
    }
    return result;
}

Pose mix(const Pose& a, const Pose& b, float t) {
    Pose result = a;
    // Both poses must have their joints in the same order, as parts are paired by number alone.
    for (size_t i = 0; i < a.parts.size(); ++i) {
        const Pose::Part &from = a.parts[i], &to = b.parts[i];
        result.parts[i] = {mix(from.move, to.move, t), mix(from.turn, to.turn, t), mix(from.size, to.size, t)};
    }
    return result;
}

}  // namespace assets
