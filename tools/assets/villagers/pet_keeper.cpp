// He looks after the pets, and looks a bit like them.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Color CURLS = "#b8743c"_color;
const Paint TIN{"#7c8a96"_color, "#dfe6e2"_color}, GRAIN{"#c9963f"_color, "#ffe39a"_color};

// Curl by curl, except for the face.
Shape curls(const Body& body) {
    Solid hair;
    // A spiral by the golden angle, which spreads the curls evenly. up runs from 0.98 at the crown
    // to -0.43, a little below the middle of the head, so the square roots never get a negative
    // number.
    for (int i = 0; i < 34; ++i) {
        constexpr float GOLDEN = 2.399963f;
        float up = 1 - 1.45f * (float(i) + 0.5f) / 34, angle = float(i) * GOLDEN;
        Vec3 out{std::sin(angle) * std::sqrt(1 - up * up), up, std::cos(angle) * std::sqrt(1 - up * up)};
        // In front and not high up there is the face, so no curl grows there.
        if (out.z > 0.35f && out.y < 0.5f) {
            continue;
        }
        // The line comes from 6 outside and stops at the head. The ball sits only 0.25 beyond that
        // with a radius of 0.95, so it is rooted well inside.
        Vec3 at = meet(body.head, Vec3{0, 14.8f, -0.1f} + out * 6, -out);
        hair = hair.blend(Solid::ball(at + out * 0.25f, 0.95f), 0.25f);
    }
    Shape shape = surface(hair, {.edge = 0.75f, .finest = 0.6f, .symmetric = false})
                      .paint({CURLS * Color{0.72f, 0.62f, 0.66f}, CURLS.lightened(0.18f)});
    Vec3 middle{0, 14.8f, -0.1f};
    // Measured from the same middle as the lines above: what stands out further is lighter, and
    // the creases between the curls go dark.
    return shape.tone([=](Vec3 at, Vec3 n) { return 0.3f + 0.3f * n.y + 0.55f * (distance(at, middle) - 2.75f); });
}

Shape bucket() {
    // Hangs from the origin, where the handle has its top, and that point goes into his fist.
    Shape shape = lathe({{0, -3.6f}, {1.25f, -3.6f}, {1.65f, -1.2f}, {1.75f, -1.15f}, {1.5f, -1.3f}, {0, -1.5f}}, 14)
                      .crease(35)
                      .paint(TIN);
    shape.tone([](Vec3 at, Vec3 n) { return 0.4f + 0.25f * n.y + 0.2f * n.z + 0.05f * at.y; });
    // The heap's top is at -0.9, a little over the rim at -1.15, so the bucket looks full.
    shape.add(ball(1, 3).scale({1.35f, 0.5f, 1.35f}).move({0, -1.4f, 0}).paint(GRAIN).tone([](Vec3, Vec3 n) {
        return 0.3f + 0.6f * n.y;
    }));
    return shape.add(
        tube(curve({{-1.65f, -1.25f, 0}, {-1.2f, -0.3f, 0}, {0, 0, 0}, {1.2f, -0.3f, 0}, {1.65f, -1.25f, 0}}, 8),
             {0.1f}, 4)
            .paint(TIN));
}

}  // namespace

void make_pet_keeper(const std::filesystem::path& folder) {
    Villager he("npc_pet_keeper", Sex::MAN,
                {.size = 0.98f, .belly = {1.08f, 1, 1.1f}, .head = 1.02f, .thigh = {0.95f, 1}, .calf = {0.95f, 1}});
    // Trousers and apron share this cloth and so look like one garment.
    const Paint overalls = cloth("#4d8c9c"_color);
    he.wear(top(he.body, {.paint = cloth("#f0d9a8"_color), .sleeves = 0.5f, .border = cloth(color::ORANGE)}));
    he.wear(trousers(he.body, {.paint = overalls, .until = 1.7f, .wide = 0.42f, .in_boots = true}));
    he.wear(apron(he.body, overalls, 10.6f, 7.4f));
    he.wear(shoes(he.body, {cloth(color::OCHRE), cloth(color::WOOD), 2.2f}));
    he.wear(hands(he.body));
    he.head({.face = 0, .hair = -1, .hair_color = CURLS, .skin = {0.97f, 0.92f, 0.88f}});
    he.wear(curls(he.body), "Bip01_Head");
    Vec3 grip = he.place("slot_lhand");
    he.add_bone("bucket", "slot_lhand", grip, grip - Vec3{0, 3, 0});
    he.carry(bucket().move(grip), "bucket");
    he.hanging = {"bucket"};

    // Shared by both loops. The bucket turns against the hand, so it seems to lag behind the
    // swing.
    auto carry = [](Actor& they, float swing) {
        they.hold(Side::LEFT, {.at = {3.9f, 6.7f, 0.6f + 0.5f * swing},
                               .ahead = {0.1f, 0, 1},
                               .edge = {0.2f, -1, 0},
                               .elbow = {1, -0.2f, -0.5f}});
        they.pose.turn("bucket", {-9 * swing, 0, 0});
    };
    // Scatters a handful, and calls somebody who is not hungry.
    he.stay(6, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        float takes = bump(t, 0.22f, 0.42f), throws = smooth_step(0.42f, 0.48f, t) * smooth_step(0.74f, 0.6f, t);
        they.spine({12 * takes - 2 * throws, 14 * takes - 16 * throws, -6 * takes});
        they.head({6 * takes, -10 * throws + 8 * takes, 5 * throws});
        carry(they, 0.15f * wave(t, 0, 2));
        they.arm(Side::RIGHT, arms.right);
        // Asked after the bucket has been set and turned, so that the hand finds the grain where
        // it is now.
        Vec3 grain = they.pose.at("bucket", {-0.3f, 0.2f, 0.6f}), out{-4.2f, 9.6f, 5.2f};
        // Read from the inside: from the idle hand to the grain, then out to the side. takes is
        // over at 0.42, just where throws begins, so the two never pull at once. With both at 0
        // the goal is the hand itself.
        Vec3 hand = mix(mix(they.pose.at("Bip01_R_Hand"), grain, takes), out, throws);
        they.pose.reach("Bip01_R_Hand", hand, Vec3{-1, -0.4f, -0.3f});
        they.pose.turn("Bip01_R_Hand", {0, 0, -50 * throws});
    });
    he.go(11, 28,
          [=](Actor& they, float, const Arms& arms, float swing) {
              carry(they, -swing);
              they.arm(Side::RIGHT, arms.right);
          },
          {.sway = 1.3f});
    he.save(folder);
}

}  // namespace villagers
