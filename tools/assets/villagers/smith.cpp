// The smith: all shoulders, with a hammer that others could not lift.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Color BLACK_HAIR = "#4b3a42"_color;
const Paint LEATHER = cloth(color::WOOD), IRON{"#6d6678"_color, "#c9c4cc"_color};

// From ear to ear, cut short.
Shape beard(const Body& body) {
    // Grown 0.3 out from the head itself, so that the beard follows its form, with an egg blended
    // on for the chin.
    Solid form = body.head.grown(0.3f).blend(Solid::egg({0, 12.9f, 1}, {1.15f, 0.75f, 0.85f}), 0.4f);
    Solid mouth = Solid::egg({0, 13.3f, 2}, {0.55f, 0.28f, 1.5f});
    // Kept below 13.6 and in front of z = -0.1, the line of the ears. The mouth reaches 1.5 along
    // z, deep enough to go right through the layer.
    Shape shape = cut_out(form, below(13.6f).cut(Solid::behind({0, 0, -0.1f}, {0, 0, 1})).cut(mouth), 0.6f);
    return hem(shape, above(12.2f), 0.3f, 0).paint(cloth(BLACK_HAIR)).tone([](Vec3 at, Vec3 n) {
        return 0.3f + 0.3f * n.y + 0.2f * (at.y - 12);
    });
}

Shape hammer() {
    // The grip is at the origin and the iron is centred 4.6 along z. The haft ends at 4.4, inside
    // the iron, which begins at 3.65.
    Shape shape = tube({{0, 0, -1.6f}, {0, 0, 4.4f}}, {0.3f, 0.26f}, 7).paint(cloth(color::DARK_WOOD));
    shape.add(box({1.9f, 3.6f, 1.9f}, 0.3f).move({0, 0, 4.6f}).paint(IRON).tone([](Vec3, Vec3 n) {
        return 0.45f + 0.35f * n.z + 0.2f * n.x;
    }));
    return shape;
}

}  // namespace

void make_smith(const std::filesystem::path& folder) {
    // Thickness carries the figure: his forearms are 1.04 * 1.9, nearly twice as thick as usual,
    // but only about 1.12 times as long, and the head is even a little smaller than usual.
    Villager he("npc_smith", Sex::MAN,
                {.size = 1.04f,
                 .hips = {1.2f, 1, 1.2f},
                 .belly = {1.4f, 1, 1.35f},
                 .chest = {1.5f, 1.08f, 1.4f},
                 .neck = 1.25f,
                 .head = 0.94f,
                 .upper_arm = {1.05f, 1.75f},
                 .forearm = {1.08f, 1.9f},
                 .thigh = {0.86f, 1.25f},
                 .calf = {0.9f, 1.3f},
                 .hand = 1.5f,
                 .foot = 1.2f});
    he.wear(top(he.body, {.paint = cloth("#d9c7a6"_color), .sleeves = 0.12f}));
    he.wear(trousers(he.body, {.paint = cloth("#5f5a78"_color), .until = 1.5f, .in_boots = true}));
    he.wear(apron(he.body, LEATHER, 10.6f, 3.6f));
    he.wear(shoes(he.body, {cloth(color::DARK_WOOD), LEATHER, 1.9f}));
    he.wear(hands(he.body, Glove{cloth(color::DARK_WOOD), 0.4f}));
    he.head({.face = 1, .hair = 1, .hair_color = BLACK_HAIR, .skin = {0.93f, 0.86f, 0.82f}});
    he.wear(beard(he.body), "Bip01_Head");
    he.hold(Side::RIGHT, hammer());

    // Weighs the hammer in his hand, and lets it fall into the other one.
    he.stay(5, [](Actor& they, float t) {
        stand(they, t);
        // Three lifts, each slower than its fall: up until 0.12, down by 0.2, and so on. The last
        // blow lands at 0.64, and only after that, from 0.68, does he turn his head.
        float up =
            through(t, {{0, 0}, {0.12f, 1}, {0.2f, 0}, {0.34f, 1}, {0.42f, 0}, {0.56f, 1}, {0.64f, 0}, {0.9f, 0}});
        they.head({5 - 3 * up, through(t, {{0, 0}, {0.68f, 0}, {0.76f, 16}, {0.9f, 16}}), 0});
        they.spine({1.5f - 2 * up, 0, 0});
        // Both hands are set from this one point. The right stays 4.6 to the side, as far as the
        // iron is from its grip, so with the haft along x the iron falls over the palm. If the
        // hammer changes its length, that offset has to follow.
        Vec3 palm{1.1f, 8.1f, 4.4f};
        they.hold(Side::RIGHT, {.at = palm + Vec3{-4.6f, 0.9f + 1.6f * up, 0.2f},
                                .ahead = {1, 0.1f + 0.7f * up, 0.25f},
                                .edge = {0.2f, -0.5f, 1},
                                .elbow = {-1, -0.5f, -0.6f}});
        they.hold(Side::LEFT, {.at = palm + Vec3{0.2f, -1.5f + 0.25f * up, 0},
                               .ahead = {1, 0.1f, 0.4f},
                               .edge = {-0.5f, 0.1f, 1},
                               .elbow = {1, -0.6f, -0.6f},
                               .fist = 0.25f});
    });
    he.go(9, 22,
          [](Actor& they, float, const Arms& arms, float swing) {
              they.arm(Side::LEFT, arms.left);
              // Ahead runs back and up, so the hammer lies over his shoulder on the way.
              they.hold(Side::RIGHT, {.at = {-3.4f, 10.6f + 0.2f * swing, 2.9f},
                                      .ahead = {-0.1f, 0.55f, -1},
                                      .edge = {-0.3f, 1, 0.5f},
                                      .elbow = {-1, -1, 0}});
          },
          {.sway = 1.6f});
    he.save(folder);
}

}  // namespace villagers
