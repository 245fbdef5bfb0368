// Bones, and how shapes hang on them.
//
//     Rig rig;
//     rig.add("hips", "", {0, 8, 0});
//     rig.add("thigh_L", "hips", {1.4f, 7.6f, 0});
//     rig.add("calf_L", "thigh_L", {1.5f, 4.2f, 0.2f});
//     rig.add("foot_L", "calf_L", {1.5f, 0.9f, 0}, {1.5f, 0.3f, 1.8f});
//     rig.mirror();                                              // thigh_R, calf_R, foot_R
//
//     Flesh flesh(rig, body);
//     flesh.bind(body);
//     flesh.bind(trousers);                                      // move exactly as the skin below them
//     bind(hat, rig, "head");
//
// Sides are words of a name: "hand_L" and "hand_R", "Bip01_L_Hand" and "Bip01_R_Hand". Left is at x > 0.
//
// At rest all bones but sheaths are turned as the world is: their x, y and z are those of the figure. That makes poses
// easy to write, and any part fits any skeleton that has its bones' names.
#pragma once

#include "assets/kit/shape.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace assets {

struct Joint {
    std::string name;
    int parent = -1;     // comes before it
    Vec3 at;             // in the figure, at rest
    Vec3 tip;            // where its bone ends, for those without children
    bool bends = true;   // pulls at flesh; else only things hang on it
    bool still = false;  // no clip moves it
    Quat turn;           // at rest; only those that are still have one
};

class Rig {
public:
    std::vector<Joint> joints;

    // An empty parent is none. Without a tip, bones without children are short.
    int add(std::string name, std::string_view parent, Vec3 at, std::optional<Vec3> tip = {});
    // For whatever is held or sat on; pulls at nothing.
    int add_holder(std::string name, std::string_view parent, Vec3 at);
    // A holder that stays where it is and is turned as the thing in it shall be: for sheaths and quivers.
    int add_sheath(std::string name, std::string_view parent, Vec3 at, Quat turn);
    // Adds the other side of every joint whose name has one.
    void mirror();

    // -1 when there is none. Where a name must exist, `at` ends the program with a message instead.
    int find(std::string_view name) const;
    int at(std::string_view name) const;
    Vec3 place(std::string_view name) const { return joints[size_t(at(name))].at; }

    // "hand_L" <-> "hand_R", "Bip01_L_Hand" <-> "Bip01_R_Hand"; others stay.
    static std::string other_side(std::string_view name);
};

// How the space in and around a body follows its bones: softly across the joints, and never from one leg to the other
// through the air.
class Flesh {
public:
    struct Options {
        float softness = 1;  // how wide the bend at a joint is, in units
        float cell = 0;      // how finely the body is looked at; 0 chooses by its size
        // Softness in places, as a factor.
        std::function<float(Vec3)> softer = {};
    };

    // The body must be closed; it may consist of several pieces that stick in each other.
    Flesh(const Rig& rig, const Shape& body) : Flesh(rig, body, Options()) {}
    Flesh(const Rig& rig, const Shape& body, const Options& options);
    ~Flesh();

    void bind(Shape& shape) const;
    BoneWeights at(Vec3 place) const;

private:
    struct Field;
    std::unique_ptr<Field> _field;
};

// Stiff: everything follows one bone.
void bind(Shape& shape, const Rig& rig, std::string_view bone);
// By hand: `share` says how strongly the bone pulls at a place; the rest stays with the bones it had.
void pull(Shape& shape, const Rig& rig, std::string_view bone, const std::function<float(Vec3)>& share);
// Adds the other side of what was made for the left, which hangs on the bones there.
void mirror(Shape& shape, const Rig& rig);
// Evens out between neighbours: for skirts and capes, which hang on both legs.
void soften(Shape& shape, int times = 4);

}  // namespace assets
