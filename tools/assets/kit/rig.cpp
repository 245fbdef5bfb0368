/*
 * Builds the list of joints and ties the points of shapes to them. Joints refer to their parents
 * by number and are looked up by name, so names must be unique and a parent must be added before
 * its children. Mirroring, of joints as of weights, rests on other_side, which swaps the word for
 * a side within a name. The functions for weights change just the shape and read the rig.
 */
#include "assets/kit/rig.h"

#include "assets/kit/blends.h"
#include "assets/kit/edges.h"
#include "assets/kit/workshop.h"

namespace assets {

int Rig::add(std::string name, std::string_view parent, Vec3 at, std::optional<Vec3> tip) {
    if (find(name) >= 0) {
        fail("two joints are called \"" + name + "\"");
    }
    // The parent is looked up among the joints already there, so its number is always lower than
    // the child's. The this-> is needed because the parameter hides the method.
    joints.push_back({std::move(name), parent.empty() ? -1 : this->at(parent), at, tip.value_or(at)});
    return int(joints.size()) - 1;
}

int Rig::add_holder(std::string name, std::string_view parent, Vec3 at) {
    int number = add(std::move(name), parent, at);
    joints.back().bends = false;
    return number;
}

int Rig::add_sheath(std::string name, std::string_view parent, Vec3 at, Quat turn) {
    int number = add_holder(std::move(name), parent, at);
    joints.back().still = true;
    joints.back().turn = turn;
    return number;
}

void Rig::mirror() {
    auto across = [](Vec3 p) { return Vec3{-p.x, p.y, p.z}; };
    // Fixed beforehand, so that the joints added here aren't visited themselves.
    size_t count = joints.size();
    for (size_t i = 0; i < count; ++i) {
        Joint joint = joints[i];
        joint.name = other_side(joint.name);
        if (find(joint.name) >= 0) {
            continue;
        }
        // Parents come first, so the parent's other side is there by now: thigh_L has made thigh_R
        // before calf_L asks for it. A parent without a side is its own counterpart.
        joint.parent = joint.parent < 0 ? -1 : at(other_side(joints[size_t(joint.parent)].name));
        joint.at = across(joint.at);
        joint.tip = across(joint.tip);
        joint.turn = {joint.turn.x, -joint.turn.y, -joint.turn.z, joint.turn.w};
        joints.push_back(joint);
    }
}

int Rig::find(std::string_view name) const {
    for (size_t i = 0; i < joints.size(); ++i) {
        if (joints[i].name == name) {
            return int(i);
        }
    }
    return -1;
}

int Rig::at(std::string_view name) const {
    int number = find(name);
    if (number < 0) {
        fail("there is no joint \"" + std::string(name) + "\"");
    }
    return number;
}

// The side is a word of its own between underscores.
std::string Rig::other_side(std::string_view name) {
    constexpr std::pair<std::string_view, std::string_view> SIDES[] = {
        {"L", "R"}, {"R", "L"}, {"left", "right"}, {"right", "left"}};
    std::string result;
    for (size_t from = 0; from <= name.size();) {
        size_t to = std::min(name.find('_', from), name.size());
        std::string_view word = name.substr(from, to - from);
        for (auto [side, other] : SIDES) {
            if (word == side) {
                // Leaving the loop matters: the next pair would turn the R just made from L back
                // into L.
                word = other;
                break;
            }
        }
        result += word;
        if (to < name.size()) {
            result += '_';
        }
        from = to + 1;
    }
    return result;
}

// ---- weights

void bind(Shape& shape, const Rig& rig, std::string_view bone) {
    // Points keep joint numbers in eight bits, so the bone must be among the first 256 joints.
    auto number = uint8_t(rig.at(bone));
    for (Point& point : shape.points) {
        point.weights = {.binds = {number}, .weights = {1}};
    }
}

void pull(Shape& shape, const Rig& rig, std::string_view bone, const std::function<float(Vec3)>& share) {
    BoneWeights only{.binds = {uint8_t(rig.at(bone))}, .weights = {1}};
    for (Point& point : shape.points) {
        // A share of 0.25 gives the bone a quarter and leaves three quarters to the earlier ones;
        // 1 drives them out.
        point.weights = mix(point.weights, only, std::clamp(share(point.at), 0.f, 1.f));
    }
}

void mirror(Shape& shape, const Rig& rig) {
    // The negative scale also turns the faces round, so the copy still faces outwards. It gets its
    // own points along the middle; nothing is welded here.
    Shape other = Shape(shape).scale({-1, 1, 1});
    for (Point& point : other.points) {
        for (uint8_t& bind : point.weights.binds) {
            int across = rig.find(Rig::other_side(rig.joints[bind].name));
            bind = across < 0 ? bind : uint8_t(across);
        }
    }
    shape.add(other);
}

void soften(Shape& shape, int times) {
    for (int time = 0; time < times; ++time) {
        // Neighbours are read from the state before the round, so weights travel one edge per
        // round whatever the order of the faces.
        std::vector<Point> old = shape.points;
        std::vector<int> met(old.size());
        for (const Face& face : shape.faces) {
            for (int i = 0; i < face.size(); ++i) {
                auto a = size_t(face.point(i)), b = size_t(face.point((i + 1) % face.size()));
                for (auto [one, other] : {std::pair(a, b), {b, a}}) {
                    // Each neighbour counts as much as the point itself.
                    float share = 1 / float(++met[one] + 1);
                    shape.points[one].weights = mix(shape.points[one].weights, old[other].weights, share);
                }
            }
        }
    }
}

}  // namespace assets
