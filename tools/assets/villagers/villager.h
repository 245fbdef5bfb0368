// Somebody of the village in the making. Clothes are made for the body that players have, see people/tailor.h, and
// bound to its bones; then all of it gets the proportions of this one.
//
//     Villager he("npc_smith", Sex::MAN, {.upper_arm = {1, 1.5f}});
//     he.wear(shirt(he.body, LINEN));
//     he.head({.face = 1, .hair = 0, .hair_color = "#5a4038"_color});
//     he.hold(Side::RIGHT, hammer());
//     he.stay(5, [](Actor& they, float t) { ... });
//     he.go(9, 22);
//     he.save(folder);
#pragma once

#include "assets/people/actor.h"
#include "assets/villagers/stature.h"

#include <filesystem>

namespace villagers {

struct Looks {
    int face = 0;
    int hair = 0;  // negative for none
    Color hair_color = "#6a4733"_color;
    Color skin{1, 1, 1};  // on top of the usual one: darker, redder
};

using Motion = std::function<void(Actor& they, float t)>;

// ---- motions, all but the arms; people/gaits.h does the same for players
struct Arms {
    Actor::Arm left, right;
};
Arms stand(Actor& they, float t, int breaths = 2);

struct Walk {
    float speed = 9;       // units a second
    float length = 0.9f;   // of two steps, in seconds
    float ground = 0.58f;  // share of it in which a foot stands
    float lean = 3;        // forward
    float sway = 1;
};
Arms walk(Actor& they, float t, const Walk& how);

class Villager {
public:
    Villager(std::string name, Sex sex, const Stature& stature = {});

    const Body& body;  // before it got its proportions

    // ---- bound to the body's bones, or those of its clothes (people/skeletons.h)
    void wear(const Shape& shape) { _worn.add(shape); }
    void wear(Shape shape, std::string_view bone);
    void head(const Looks& looks);

    // ---- as large as they are, in the figure that stands there now
    // Its grip is at the origin, it points along z, and its edge looks down.
    void hold(Side side, Shape thing);
    void carry(Shape thing, std::string_view bone);
    // Shines by itself.
    void shine(Shape thing, std::string_view bone);
    // A line between two places that go their own ways.
    void string(Vec3 from, std::string_view from_bone, Vec3 to, std::string_view to_bone, float radius,
                const Paint& paint);
    // A bone for a thing that moves by itself.
    void add_bone(std::string name, std::string_view parent, Vec3 at, std::optional<Vec3> tip = {});
    Vec3 place(std::string_view bone) const { return _rig.place(bone); }

    // Bones that hang straight down, whatever they hang on; turns are added to that.
    std::vector<std::string> hanging;
    // In all clips, after everything else.
    Motion always = {};
    void stay(float length, const Motion& motion) { clip("stay", length, motion); }
    // Clips to walk and to run with these speeds; the arms swing along, unless they have something else to do. `swing`
    // goes from -1 to 1 with the right arm.
    using Carrying = std::function<void(Actor& they, float t, const Arms& arms, float swing)>;
    void go(float walk_speed, float run_speed, const Carrying& arms = {}, Walk how = {});

    void save(const std::filesystem::path& folder);

private:
    void clip(std::string name, float length, const Motion& motion, float speed = 0);
    // Where a thing in this hand is built.
    Shape in_hand(Side side, Shape thing) const;

    std::string _name;
    Shaping _shaping;
    Rig _rig;
    Body _as_it_is;  // what motions and swinging cloth ask for
    Color _skin{1, 1, 1};
    Shape _worn, _things, _glow;
    std::vector<ClipPtr> _clips;
};

// With a stick that stands on the ground, or is set down ahead again and again (`swing` from -1 to 1).
void lean_on(Actor& they, Side side, Vec3 grip, float swing = 0);

}  // namespace villagers
