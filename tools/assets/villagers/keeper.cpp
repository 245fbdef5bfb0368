// The keeper of the store house: as square as its door, with a key for every box.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Paint BRASS{"#b27a30"_color, "#ffd978"_color}, IRON{"#6d6678"_color, "#c9c4cc"_color};

// Drawn hanging from the origin, with the top of its bow just there, so that it can be turned and
// moved by the point where it meets the ring.
Shape key(const Paint& paint) {
    Shape shape = ring(0.34f, 0.1f, 8, 4).turn({90, 0, 0}).move({0, -0.45f, 0});
    shape.add(tube({{0, -0.8f, 0}, {0, -2.3f, 0}}, {0.11f}, 5));
    return shape.add(box({0.5f, 0.5f, 0.16f}).move({0.25f, -2, 0})).paint(paint).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.4f * n.z;
    });
}

// A ring with five of them.
Shape keys() {
    // Upright, with its top 0.1 above the origin, which goes into his hand.
    Shape shape = ring(1.1f, 0.13f, 18, 5).turn({90, 0, 0}).move({0, -1, 0}).paint(IRON);
    int i = 0;
    for (float turn : {-44.f, -22.f, 0.f, 22.f, 44.f}) {
        // Places the key on the ring's own circle: at 0 degrees it hangs from {0, -2.1}, the
        // lowest point, at 44 degrees from {0.76, -1.79}. It tilts by only 0.6 of the turn, about
        // 26 degrees at the outermost. The counter makes them iron, brass, iron, brass, iron.
        shape.add(key(i++ % 2 ? BRASS : IRON)
                      .turn({0, turn, turn * 0.6f})
                      .move(Vec3{std::sin(radians(turn)), -1 - std::cos(radians(turn)), 0} * 1.1f + Vec3{0, 0.1f, 0}));
    }
    return shape;
}

}  // namespace

void make_keeper(const std::filesystem::path& folder) {
    Villager he("npc_keeper", Sex::MAN,
                {.hips = {1.45f, 1, 1.25f},
                 .belly = {1.62f, 1, 1.4f},
                 .chest = {1.45f, 1, 1.25f},
                 .neck = 1.1f,
                 .head = 0.98f,
                 .upper_arm = {0.95f, 1.35f},
                 .forearm = {0.95f, 1.3f},
                 .thigh = {0.8f, 1.3f},
                 .calf = {0.8f, 1.3f},
                 .hand = 1.2f,
                 .foot = 1.1f});
    he.wear(top(he.body, {.paint = cloth(color::TEAL), .sleeves = 0.5f, .border = cloth(color::CLOTH)}));
    he.wear(buttons(he.body, BRASS, 0.3f));
    he.wear(trousers(he.body, {.paint = cloth("#6b5a4e"_color)}));
    he.wear(belt(he.body, cloth(color::DARK_WOOD), 7.9f, 0.8f));
    he.wear(shoes(he.body, {cloth(color::DARK_WOOD), cloth(color::WOOD)}));
    he.wear(hands(he.body));
    he.head({.face = 2, .hair = 2, .hair_color = "#7a4a34"_color, .skin = {0.97f, 0.92f, 0.9f}});
    Vec3 grip = he.place("slot_rhand");
    // The bone turns at the grip, so the keys swing under the fist and not about their own middle.
    he.add_bone("keys", "slot_rhand", grip, grip - Vec3{0, 3, 0});
    he.carry(keys().move(grip), "keys");

    he.hanging = {"keys"};
    // Rattles his keys, to hear that none is missing.
    he.stay(5, [](Actor& they, float t) {
        Arms arms = stand(they, t);
        // The rattling is multiplied by shows, and both are 0 at the ends of the loop, so nothing
        // jangles while the hand is down.
        float shows = smooth_step(0.3f, 0.4f, t) * smooth_step(0.85f, 0.75f, t), rattles = shows * wave(t, 0, 16);
        // The idle glance fades as the keys come up, and a steady turn of 12 degrees towards them
        // takes its place.
        they.head({4 * shows, 9 * wave(t, 0.1f) * (1 - shows) - 12 * shows, 5 * shows});
        they.arm(Side::LEFT, {.forward = -12, .aside = 44, .elbow = 92, .twist = -30, .fist = 0.6f});
        they.arm(Side::RIGHT, arms.right);
        they.hold(Side::RIGHT, {.at = mix(Vec3{-4.6f, 7.4f, 1.6f}, {-3.2f, 12.2f + 0.3f * rattles, 4.4f}, shows),
                                .ahead = {0.6f, 0.8f, 0},
                                .edge = {0.3f, 0.1f, 1},
                                .elbow = {-1, -0.8f, -0.3f}});
        they.pose.turn("keys", {0, 0, 22 * rattles});
    });
    // No movement of his own for the walk; only the sway is given.
    he.go(9, 22, {}, {.sway = 2});
    he.save(folder);
}

}  // namespace villagers
