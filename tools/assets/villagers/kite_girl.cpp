// A girl of ten with a kite that could carry her away. It has tried.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Paint PAPER{"#c9474a"_color, "#ff9a62"_color}, PALE{"#ecca8d"_color, "#fff3cf"_color},
    BLUE{"#2f7f8b"_color, "#7fd0c4"_color};
const Paint BAMBOO = cloth(color::WOOD);

// Where it flies at rest.
constexpr Vec3 KITE{4.5f, 21, -7};

// A star with five points, as big as two children, with tails.
Shape kite() {
    Shape shape;
    constexpr float BIG = 5.4f, SMALL = 2.5f;
    // Even corners are the points, odd ones the notches between. The farther out, the farther
    // back: a notch lies at z = 0.2, a point 5.4 out at about -0.15, and with the middle at 0.7
    // the star bulges.
    auto corner = [&](int i) {
        float turn = TAU * float(i) / 10, out = i % 2 ? SMALL : i == 5 ? BIG * 0.8f : BIG;
        return Vec3{std::sin(turn) * out, std::cos(turn) * out, 0.5f - 0.12f * out};
    };
    // Ten triangles round the middle. Corner 10 falls on corner 0 and closes the star. The next
    // corner is added before the present one, which turns the faces towards +z.
    for (int i = 0; i < 10; ++i) {
        Shape part;
        part.add_point({0, 0, 0.7f}, 1);
        part.add_point(corner(i + 1), 0.2f);
        part.add_point(corner(i), 0.2f);
        part.add_face(0, 1, 2);
        // Odd pieces are red paper; of the even ones 0, 4 and 8 are blue, 2 and 6 pale.
        shape.add(part.paint(i % 2 ? PAPER : i % 4 ? PALE : BLUE));
    }
    shape.thicken(0.08f);
    for (int i : {0, 2, 4, 6, 8}) {
        shape.add(tube({{0, 0, 0.62f}, corner(i) + Vec3{0, 0, -0.08f}}, {0.12f, 0.07f}, 4).paint(BAMBOO));
    }
    return shape;
}

Shape tails() {
    Shape shape;
    for (float side : {1.f, -1.f}) {
        // Begins close to the star's lower points, which lie at about {3.2, -4.4} and {-3.2,
        // -4.4}, and at the height where the tail bone turns.
        auto line = curve(
            {{side * 2.8f, -3.4f, 0}, {side * 3.3f, -6, 0.3f}, {side * 2.7f, -8.6f, -0.2f}, {side * 3.4f, -11, 0.3f}},
            9);
        shape.add(
            ribbon(line, {0.35f, 0.7f, 0.75f, 0.9f}, {0, 0.1f, 1}, 1).thicken(0.06f).paint(side > 0 ? PAPER : BLUE));
    }
    return shape;
}

}  // namespace

void make_kite_girl(const std::filesystem::path& folder) {
    // A child by her proportions more than by her size: the head comes to 0.76 * 1.16, about 0.88
    // of the usual one, the legs to 0.76 * 0.68, about 0.52 in length.
    Villager she("npc_kite_girl", Sex::WOMAN,
                 {.size = 0.76f,
                  .hips = {0.95f, 0.9f, 0.98f},
                  .belly = {1, 0.82f, 1.05f},
                  .chest = {0.92f, 0.85f, 0.95f},
                  .neck = 0.85f,
                  .head = 1.16f,
                  .upper_arm = {0.85f, 0.95f},
                  .forearm = {0.85f, 0.95f},
                  .thigh = {0.68f, 0.95f},
                  .calf = {0.68f, 0.95f}});
    she.wear(top(she.body, {.paint = cloth(color::CLOTH), .sleeves = 0.3f, .border = cloth(color::BRICK)}));
    she.wear(
        skirt(she.body, {.paint = cloth(color::BRICK), .border = cloth(color::OCHRE), .until = 4.4f, .wide = 1.12f}));
    she.wear(belt(she.body, cloth(color::OCHRE), 8.7f, 0.45f));
    she.wear(bare_feet(she.body));
    she.wear(hands(she.body));
    she.head({.face = 1, .hair = 2, .hair_color = "#5d3d34"_color});

    Vec3 hand = she.place("slot_lhand");
    // The kite hangs on the root and not on her hand, so the arm can pull without dragging the
    // whole star along; only the string joins them. The tail's bone names the kite as its parent
    // and comes after it.
    she.add_bone("kite", "root", KITE, KITE + Vec3{0, 4, 0});
    she.add_bone("kite_tail", "kite", KITE + Vec3{0, -3.4f, 0}, KITE + Vec3{0, -8, 0});
    // One placement for star, tails and string, so that they stay together. The string is tied at
    // {0, 0, 0.7}, the raised middle.
    Placement flying = Placement::turned(Vec3{radians(-32), radians(20), 0}).at(KITE);
    she.carry(kite().place(flying), "kite");
    she.carry(tails().place(flying), "kite_tail");
    she.string(hand, "slot_lhand", flying * Vec3{0, 0, 0.7f}, "kite", 0.07f, BAMBOO);

    // Over her wherever she is, and never still.
    she.always = [](Actor& they, float t) {
        they.pose.move("kite", {1.1f * wave(t), 0.9f * wave(t, 0.1f, 2), 0.6f * wave(t, 0.3f)});
        they.pose.turn("kite", {5 * wave(t, 0.2f, 2), 7 * wave(t, 0.1f), 9 * wave(t, 0.15f)});
        they.pose.turn("kite_tail", {10 * wave(t, 0.3f, 2), 0, 14 * wave(t, 0.35f)});
    };
    // Pulls, laughs, and stands on her toes.
    she.stay(6, [](Actor& they, float t) {
        Arms arms = stand(they, t, 3);
        // Three pulls, each starting where the last one ends, so they never add up. A full pull
        // takes the hand from 9.9 down to 8.3 while the hips rise by 0.25.
        float pulls = bump(t, 0.3f, 0.42f) + bump(t, 0.42f, 0.54f) + bump(t, 0.54f, 0.66f);
        they.hips({0, 0.25f * pulls, 0});
        they.spine({-4, 6, -3 * pulls});
        they.head({-20 + 3 * wave(t, 0.1f), 16, 6 * wave(t, 0.2f)});
        they.hold(Side::LEFT, {.at = {2.6f, 9.9f - 1.6f * pulls, 1.4f},
                               .ahead = {0.2f, 0.5f, -0.5f},
                               .edge = {0, -1, 0.4f},
                               .elbow = {1, -0.6f, 0.3f}});
        // Changed before the arm is set, or the pull would not show in it.
        arms.right.aside += 24 * pulls;
        they.arm(Side::RIGHT, arms.right);
    });
    she.go(10, 30,
           [](Actor& they, float, const Arms& arms, float swing) {
               they.head({-6, 8, 0});
               they.hold(Side::LEFT, {.at = {2.6f, 9.6f + 0.3f * swing, 0.6f},
                                      .ahead = {0.2f, 0.5f, -0.5f},
                                      .edge = {0, -1, 0.4f},
                                      .elbow = {1, -0.6f, 0.3f}});
               they.arm(Side::RIGHT, arms.right);
           },
           {.sway = 1.4f});
    she.save(folder);
}

}  // namespace villagers
