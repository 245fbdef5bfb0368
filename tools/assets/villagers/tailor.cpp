// The tailor: tall, with needles in her hair, and always measuring.
#include "assets/people/tailor.h"
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

// Builds one woman of the village, from her clothes to her motions. The two helpers shape the
// pieces that are hers alone, in the measures of the body before it gets its proportions. The make
// function puts everything on one Villager, then records how she stands, walks and runs. Saving
// comes last, because it applies her proportions to all that she wears and writes the model with
// its clips.
const Color HAIR = "#5b3a4a"_color;
const Paint TAPE{"#dba53f"_color, "#ffe08a"_color};

// On top of the head, with three needles.
Shape bun() {
    Shape shape = ball(1.25f, 4)
                      .scale({1, 0.9f, 1})
                      .move({0, 17.5f, -0.9f})
                      .paint({HAIR * Color{0.75f, 0.7f, 0.8f}, HAIR.lightened(0.12f)});
    // A normal straight up gives 1, a level one 0.5 and one straight down 0. The needles are added
    // later and aren't toned by this.
    shape.tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; });
    for (Vec3 way : {Vec3{2.1f, 0.8f, 0.3f}, {-1.9f, 1.2f, -0.2f}, {-0.5f, 1.6f, 1.3f}}) {
        Vec3 middle{0, 17.6f, -0.9f};
        shape.add(tube({middle - way * 0.85f, middle + way}, {0.13f}, 5).paint(cloth(color::SILVER)));
        // The first way has x above 0 and gets brick, the second fails both tests and gets teal,
        // the third has z 1.3 and gets ochre.
        shape.add(ball(0.26f, 2)
                      .move(middle + way)
                      .paint(way.x > 0   ? cloth(color::BRICK)
                             : way.z > 1 ? cloth(color::OCHRE)
                                         : cloth(color::TEAL)));
    }
    return shape;
}

// Around the neck, with both ends down the front.
Shape tape(const Body& body) {
    Solid under = body.torso.grown(0.3f).blend(body.neck.grown(0.2f), 0.3f);
    std::vector<Vec3> line;
    // Runs up the left side, behind the neck at z -1.1 and down the right side. The left end hangs
    // to 7.2, the right one only to 8.2.
    for (Vec3 at : {Vec3{1.05f, 7.2f, 2.4f},
                    {1, 9.2f, 1.9f},
                    {1, 11, 1.6f},
                    {0.95f, 12, 0.3f},
                    {0, 12.2f, -1.1f},
                    {-0.95f, 12, 0.3f},
                    {-1, 11, 1.6f},
                    {-1, 9.6f, 1.9f},
                    {-1.05f, 8.2f, 2.3f}}) {
        line.push_back(at);
    }
    return strip(under, curve(line, 18), {0.45f}, 0.1f).paint(TAPE);
}

}  // namespace

void make_tailor(const std::filesystem::path& folder) {
    Villager she("npc_tailor", Sex::WOMAN,
                 {.size = 1.04f,
                  .hips = {0.95f, 1.1f, 0.95f},
                  .belly = {0.9f, 1.14f, 0.92f},
                  .chest = {0.95f, 1.05f, 0.95f},
                  .neck = 1.2f,
                  .head = 0.92f,
                  .upper_arm = {1.15f, 0.95f},
                  .forearm = {1.15f, 0.95f},
                  .thigh = {1.2f, 0.95f},
                  .calf = {1.2f, 0.95f}});
    she.wear(top(she.body, {.paint = cloth(color::PLUM), .sleeves = 0.55f, .border = cloth("#e6c4d2"_color)}));
    she.wear(
        skirt(she.body, {.paint = cloth(color::TEAL), .border = cloth(color::OCHRE), .until = 1.6f, .wide = 0.92f}));
    she.wear(belt(she.body, cloth(color::OCHRE), 8.7f, 0.5f));
    Shape band = tape(she.body);
    // tape() returns a strip without weights and wear() without a bone just adds it, so it must be
    // bound in between. The bun gets its weights from the bone named in its wear().
    she.body.bind(band);
    she.wear(band);
    she.wear(shoes(she.body, {cloth(color::BRICK), cloth(color::WOOD)}));
    she.wear(hands(she.body));
    she.head({.face = 2, .hair = 0, .hair_color = HAIR});
    she.wear(bun(), "Bip01_Head");

    // Takes somebody's measure from afar, with a critical eye.
    she.stay(6, [](Actor& they, float t) {
        Arms arms = stand(they, t);
        float looks = smooth_step(0.2f, 0.3f, t) * smooth_step(0.82f, 0.72f, t);
        float wide = through(t, {{0.3f, 0}, {0.38f, 1}, {0.5f, 1}, {0.58f, 0.3f}, {0.7f, 0.3f}, {0.8f, 0}});
        they.head({2 - 3 * looks, 8 * wave(t, 0.1f) * (1 - looks), 9 * looks * (wide > 0.6f ? 1.f : -0.6f)});
        they.arm(Side::LEFT, arms.left);
        they.arm(Side::RIGHT, arms.right);
        for (float side : {1.f, -1.f}) {
            std::string hand = side > 0 ? "Bip01_L_Hand" : "Bip01_R_Hand";
            // Each hand is 0.7 from the middle when `wide` is 0, 1.21 at 0.3 and 2.4 at 1.
            Vec3 up{side * (0.7f + 1.7f * wide), 14, 5.2f};
            // Starts from where arm() has put the hand, so arm() must come first. With `looks` at
            // 0 the target is the hand's own place.
            they.pose.reach(hand, mix(they.pose.at(hand), up, looks), Vec3{side, -0.7f, -0.2f});
            they.pose.turn(hand, {0, 0, side * 70 * looks});
        }
    });
    she.go(10, 24);
    she.save(folder);
}

}  // namespace villagers
