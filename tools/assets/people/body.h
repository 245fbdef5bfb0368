// The bodies that all people share, and the bones in them.
//
//     const Body& she = body(Sex::WOMAN);
//     Shape jacket = surface(she.torso.blend(she.arms).grown(0.3f));
//     she.bind(jacket);
//
// Everything that is worn lies around the skin in layers, so that any piece goes with any other (see `layer`).
#pragma once

#include "assets/kit/rig.h"
#include "assets/kit/solid.h"

#include <memory>
#include <string>

namespace assets {

enum class Sex { MAN, WOMAN };
enum class Side { LEFT, RIGHT };

// What differs between the two. Heights are the same for both, as are head and neck, so that hats, weapons and most
// poses fit everybody.
struct Measures {
    float shoulder, shoulder_radius, elbow_radius, wrist_radius;
    float hip, thigh_radius, knee_radius, ankle_radius;
    Vec3 chest, waist, hips;  // radii
    float hand;               // its size
};

struct Body {
    Sex sex;
    std::string letter;  // with which the names of its files begin
    Measures size;
    // Joints of the left side.
    Vec3 shoulder, elbow, wrist, hip, knee, ankle;
    // Where a hand is, while it is made for itself: x goes to the finger tips, y to the back of the hand, z to the
    // thumb.
    Placement hand;

    Rig bones;  // those that move the skin
    // The skin; limbs alone are those of the left side.
    Solid torso, neck, head, arm, leg, foot;
    Solid arms, legs, feet;
    Solid shoulders;  // torso and neck
    std::shared_ptr<const Flesh> flesh;

    // From the neck to wrists and ankles in one piece, with its weights and its light.
    Shape bare;
    // For `light`: what takes the light away from things that are worn.
    Shape shadow, head_shadow;

    bool woman() const { return sex == Sex::WOMAN; }
    // Moves with the skin below it. What is around one leg never follows the other one,
    // and what is around the waist no arm.
    void bind(Shape& worn) const;
    // For stiff things around the chest, which lifted arms don't take along.
    void bind_to_trunk(Shape& worn) const;
};

// Made once; may be asked by several threads.
const Body& body(Sex sex);

// How far things lie above the skin where they may meet, so that any piece goes with any other: what is listed later
// covers what comes before.
namespace layer {
constexpr float SOCKS = 0.07f;
constexpr float GLOVES = 0.15f;
constexpr float TROUSERS = 0.16f;  // at the waist, and where boots may come
constexpr float SLEEVES = 0.27f;
constexpr float BOOTS = 0.3f;
constexpr float SHIRTS = 0.36f;  // where they hang over trousers
}  // namespace layer

}  // namespace assets
