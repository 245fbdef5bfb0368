// The headman: round, white, and proud of his moustache.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Paint JACKET = cloth(color::INDIGO), GOLD = cloth(color::BRASS), WHITE = cloth("#f3ece4"_color);

Shape moustache(const Body& body) {
    Shape shape;
    for (float side : {1.f, -1.f}) {
        std::vector<Vec3> line;
        for (Vec2 at : {Vec2{0.05f, 13.5f}, {0.55f, 13.42f}, {1.1f, 13.15f}, {1.75f, 13.45f}}) {
            line.push_back(on_front(body.head, {at.x * side, at.y}, 0.1f));
        }
        shape.add(tube(curve(line, 6), {0.3f, 0.46f, 0.34f, 0.06f}, 6));
    }
    return shape.crease(180).paint(WHITE).tone([](Vec3, Vec3 n) { return 0.6f + 0.4f * n.y; });
}

Shape stick() {
    Shape shape = tube(curve({{0, 0, -8.2f}, {0, 0, 1.2f}, {0, 0.35f, 2.2f}, {0, 1.5f, 2.3f}, {0, 2, 1.4f}}, 10),
                       {0.24f, 0.28f, 0.3f}, 7);
    return shape.crease(180).paint(cloth(color::DARK_WOOD)).tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.x; });
}

}  // namespace

void make_headman(const std::filesystem::path& folder) {
    Villager he("npc_headman", Sex::MAN,
                {.size = 0.97f,
                 .hips = {1.5f, 1, 1.6f},
                 .belly = {1.8f, 1, 2.3f},
                 .chest = {1.2f, 1, 1.3f},
                 .upper_arm = {1, 1.2f},
                 .thigh = {0.8f, 1.15f},
                 .calf = {0.85f, 1.15f}});
    he.wear(top(he.body, {.paint = JACKET, .hem = 6.9f, .border = GOLD}));
    he.wear(belt(he.body, cloth(color::BRICK), 8.1f, 1.1f));
    he.wear(buttons(he.body, GOLD, 0.3f));
    he.wear(trousers(he.body, {.paint = cloth("#e9dcc2"_color)}));
    he.wear(shoes(he.body, {cloth(color::DARK_WOOD), cloth(color::WOOD)}));
    he.wear(hands(he.body));
    he.head({.face = 0, .hair = 1, .hair_color = "#f3ece4"_color});
    he.wear(moustache(he.body), "Bip01_Head");
    he.hold(Side::RIGHT, stick());

    constexpr Vec3 GRIP{-3.9f, 8.3f, 2.6f};
    he.stay(6, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        float strokes = smooth_step(0.3f, 0.4f, t) * smooth_step(0.8f, 0.68f, t), twirl = strokes * wave(t, 0, 12);
        they.head({-4 * strokes, 10 * wave(t, 0.1f) - 8 * strokes, 4 * strokes});
        lean_on(they, Side::RIGHT, GRIP);
        they.arm(Side::LEFT, arms.left);
        Vec3 tip = they.pose.at("Bip01_Head", {1.75f + 0.2f * twirl, 0.75f, 2.1f});
        they.pose.reach("Bip01_L_Hand", mix(they.pose.at("Bip01_L_Hand"), tip + Vec3{0.5f, -0.9f, 0.2f}, strokes),
                        Vec3{1, -0.6f, 0.2f});
        they.pose.turn("Bip01_L_Hand", {0, 0, 60 * strokes + 12 * twirl});
    });
    he.go(8, 16,
          [=](Actor& they, float, const Arms& arms, float swing) {
              they.arm(Side::LEFT, arms.left);
              lean_on(they, Side::RIGHT, GRIP, swing);
          },
          {.sway = 1.8f});
    he.save(folder);
}

}  // namespace villagers
