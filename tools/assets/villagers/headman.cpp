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
        for (Vec2 at : {Vec2{0.05f, 13.5f}, {0.55f, 13.42f}, {1.1f, 13.15f}, {1.65f, 13.3f}}) {
            line.push_back(on_front(body.head, {at.x * side, at.y}, 0.1f));
        }
        shape.add(tube(curve(line, 6), {0.24f, 0.34f, 0.26f, 0.05f}, 6));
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
                 .hips = {1.3f, 1, 1.4f},
                 .belly = {1.5f, 1, 1.75f},
                 .chest = {1.2f, 1, 1.3f},
                 .upper_arm = {1, 1.2f},
                 .thigh = {0.8f, 1.15f},
                 .calf = {0.85f, 1.15f}});
    he.wear(top(he.body, {.paint = JACKET, .hem = 6.9f, .border = GOLD}));
    he.wear(buttons(he.body, GOLD, 0.3f));
    he.wear(trousers(he.body, {.paint = cloth("#e9dcc2"_color)}));
    he.wear(shoes(he.body, {cloth(color::DARK_WOOD), cloth(color::WOOD)}));
    he.wear(hands(he.body));
    he.head({.face = 0, .hair = 0, .hair_color = "#f3ece4"_color});
    he.wear(moustache(he.body), "Bip01_Head");
    he.hold(Side::RIGHT, stick());

    he.clip("stay", 5, [](Actor& they, float t) {
        Arms arms = stand(they, t);
        they.arm(Side::LEFT, arms.left);
        they.hold(Side::RIGHT, {.at = {-3.6f, 8.2f, 2.6f}, .ahead = {0, 1, 0}, .edge = {0, 0, 1}});
    });
    he.clip(
        "walk", 0.9f,
        [](Actor& they, float t) {
            Arms arms = walk(they, t, {.speed = 8});
            they.arm(Side::LEFT, arms.left);
            they.arm(Side::RIGHT, arms.right);
        },
        8);
    he.clip(
        "run", 0.6f,
        [](Actor& they, float t) {
            Arms arms = walk(they, t, {.speed = 16, .length = 0.6f});
            they.arm(Side::LEFT, arms.left);
            they.arm(Side::RIGHT, arms.right);
        },
        16);
    he.save(folder);
}

}  // namespace villagers
