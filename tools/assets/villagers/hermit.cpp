// The hermit of the Lantern Forest. Nobody knows how old he is, least of all he himself.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Color WHITE = "#ece6ee"_color;
const Paint BEARD{"#b9a9c0"_color, "#fffaf4"_color}, FUR{"#b87a35"_color, "#f2c26a"_color},
    SPOTS{"#5c3a33"_color, "#7d5040"_color};
const Paint LIGHT{"#ff9a2a"_color, "#ffe07a"_color}, WOOD{"#5f4038"_color, "#b0805a"_color};

// Down to his belt, in the figure that he has now.
Shape beard(Vec3 chin) {
    // Built round a chin at the origin and moved only when it is a surface. The thick hose is the
    // beard itself; the thin one, drawn for one side and mirrored, is the moustache.
    Solid hair =
        Solid::hose({{0, 0.1f, 0}, {0, -2, 0.6f}, {0, -5.2f, 0.4f}}, {0.95f, 1.15f, 0.2f})
            .blend(Solid::hose({{0.25f, 0.75f, 0.45f}, {1.05f, 0.45f, 0.3f}, {1.35f, -1.3f, 0.4f}}, {0.3f, 0.42f, 0.1f})
                       .mirrored(),
                   0.4f);
    Shape shape = surface(hair, {.edge = 0.8f, .finest = 0.6f}).move(chin).paint(BEARD);
    // The shape has been moved already, so the height is taken from the chin: the tip, about 5
    // below, loses 0.2. The sine across x draws the strands.
    return shape.tone([=](Vec3 at, Vec3 n) {
        return 0.35f + 0.35f * n.y + 0.2f * n.z + 0.12f * std::sin(at.x * 5) + 0.04f * (at.y - chin.y);
    });
}

// His hair, wound up into a tower.
Shape topknot() {
    // Twice the radius grows again on the way up, from 1.6 to 1.7 and from 1.35 to 1.42, and these
    // ledges make the coils.
    Shape shape =
        lathe({{1.75f, 0}, {1.6f, 0.7f}, {1.7f, 0.8f}, {1.35f, 1.7f}, {1.42f, 1.8f}, {0.95f, 2.7f}, {0, 3.3f}}, 12)
            .crease(60);
    shape.paint(BEARD).tone([](Vec3 at, Vec3 n) { return 0.35f + 0.4f * n.y + 0.06f * at.y; });
    shape.add(ring(1.72f, 0.22f, 14, 5).move({0, 0.1f, 0}).paint(cloth(color::BRICK)));
    return shape.turn({-10, 0, 0}).move({0, 16.6f, -0.6f});
}

// A spotted skin over one shoulder.
Shape pelt(const Body& body) {
    Solid form = body.torso.grown(0.42f).blend(
        Solid::egg({0, 7, 0}, {body.size.hips.x + 0.7f, 2.4f, body.size.hips.z + 0.7f}), 0.5f);
    // The last cut leaves what lies under a slanting plane: at x = 2 the skin may reach up to
    // 12.25, at x = -2 only to 9.25. So the left shoulder is covered and the right one bare.
    Solid region = above(5.6f)
                       .cut(body.arms.grown(0.4f))
                       .cut(round_neck(body, 0.3f))
                       .cut(Solid::behind({-0.2f, 10.6f, 0}, {0.75f, -1, 0}));
    Shape shape = cut_out(form, region, 0.85f);
    hem(shape, above(5), 0.16f, 0.2f).paint(FUR);
    Dice dice("pelt");
    for (int i = 0; i < 12; ++i) {
        // Each spot is sought from 7 outside towards the axis, where the line meets the form.
        // Steps of 76 degrees do not close after one round, so no two spots share a column. One
        // that lands where the skin was cut away colours nothing.
        Vec3 at = meet(form, direction(float(i) * 76, 0) * 7 + Vec3{0, dice.real(6.2f, 10.8f), 0},
                       direction(float(i) * 76, 0) * -1);
        shape.paint(SPOTS, Solid::ball(at, dice.real(0.36f, 0.5f)));
    }
    body.bind(shape);
    return finish(body, shape);
}

Shape staff() {
    // The hand is at the origin and the staff runs along z. Its last point, {0, 2.5, 8.4}, is
    // where make_hermit hangs the lantern, so the two must change together.
    Shape shape = tube(
        curve({{0, 0, -8.8f}, {0.1f, 0.1f, -3}, {0, 0, 2}, {0, -0.15f, 6.5f}, {0, 0.9f, 8.6f}, {0, 2.5f, 8.4f}}, 13),
        {0.34f, 0.3f, 0.34f, 0.3f, 0.2f}, 7);
    return shape.crease(180).paint(WOOD).tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.x; });
}

Shape frame() {
    // This profile runs from the top down, unlike the base and the glow, so its faces have to be
    // flipped to look outwards.
    Shape shape = lathe({{0, -0.5f}, {0.25f, -0.55f}, {0.95f, -1.05f}, {0.85f, -1.25f}, {0, -1.25f}}, 10).flip();
    shape.add(lathe({{0, -3.4f}, {0.55f, -3.4f}, {0.8f, -3.15f}, {0, -3.15f}}, 10))
        .add(tube({{0, 0, 0}, {0, -0.6f, 0}}, {0.07f}, 4));
    return shape.paint(WOOD).tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.y; });
}

Shape glow() {
    Shape shape = lathe({{0.7f, -3.2f}, {1.12f, -2.8f}, {1.25f, -2.2f}, {1.12f, -1.6f}, {0.72f, -1.2f}}, 12)
                      .crease(180)
                      .paint(LIGHT);
    // Brightest at -2.2, halfway up, and down to about 0.09 at the ends.
    return shape.tone([](Vec3 at, Vec3) { return 1 - std::abs(at.y + 2.2f) / 1.1f; });
}

}  // namespace

void make_hermit(const std::filesystem::path& folder) {
    Villager he("npc_hermit", Sex::MAN,
                {.size = 0.96f,
                 .hips = {0.95f, 1, 0.95f},
                 .belly = {0.9f, 0.95f, 0.95f},
                 .chest = {0.95f, 1, 0.95f},
                 .head = 1.03f,
                 .upper_arm = {1, 0.8f},
                 .forearm = {1, 0.8f},
                 .thigh = {0.9f, 0.9f},
                 .calf = {0.9f, 0.9f}});
    he.wear(top(he.body, {.paint = cloth("#efe4d0"_color), .sleeves = 0.7f, .wide = 0.26f}));
    he.wear(skirt(he.body, {.paint = cloth("#efe4d0"_color), .border = cloth("#c9a86e"_color), .until = 1.8f}));
    he.wear(pelt(he.body));
    he.wear(belt(he.body, cloth(color::BRICK), 8.3f, 0.5f));
    he.wear(bare_feet(he.body));
    he.wear(hands(he.body));
    he.head({.face = 0, .hair = 1, .hair_color = WHITE, .skin = {0.94f, 0.87f, 0.83f}});
    he.wear(topknot(), "Bip01_Head");
    // The bone turns at the chin and the beard is drawn from the same point, so it swings from
    // there.
    Vec3 chin = he.place("Bip01_Head") + Vec3{0, 0.25f, 1.75f};
    he.add_bone("beard", "Bip01_Head", chin, chin - Vec3{0, 5, 0});
    he.carry(beard(chin), "beard");
    he.hold(Side::RIGHT, staff());
    Vec3 hook = he.place("slot_rhand") + Vec3{0, 2.5f, 8.4f};
    he.add_bone("lantern", "slot_rhand", hook, hook - Vec3{0, 3, 0});
    he.carry(frame().move(hook), "lantern");
    he.shine(glow().move(hook), "lantern");
    he.hanging = {"lantern", "beard"};

    constexpr Vec3 GRIP{-3.7f, 8.9f, 3};
    // Thinks with his beard.
    he.stay(8, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        // The cosine counts six strokes in a loop, but they show only while strokes is above 0. At
        // t = 0.5 down is 0 and the hand is at the top; at 7/12 down is 1 and it is 2.4 lower.
        float strokes = smooth_step(0.28f, 0.36f, t) * smooth_step(0.78f, 0.7f, t),
              down = strokes * (0.5f - 0.5f * std::cos(TAU * 6 * t));
        they.spine({7, 0, 0});
        they.head({-4 + 5 * strokes, 7 * wave(t, 0.1f), 5 * strokes});
        they.blink(std::max(0.4f, strokes));
        lean_on(they, Side::RIGHT, GRIP);
        they.arm(Side::LEFT, arms.left);
        Vec3 beard = they.pose.at("beard", {0.9f, -1.2f - 2.4f * down, 1.9f});
        // Mixed with where the hand already is, so the arm keeps its idle pose while strokes is 0.
        // That is why the arm has to be set before, and the spine and head too, for the beard goes
        // with them.
        they.pose.reach("Bip01_L_Hand", mix(they.pose.at("Bip01_L_Hand"), beard, strokes), Vec3{1, -0.8f, 0});
        they.pose.turn("Bip01_L_Hand", {0, 0, 40 * strokes});
        they.pose.turn("lantern", {0, 0, 6 * wave(t, 0, 3)});
        they.pose.turn("beard", {-9 + 3 * wave(t, 0, 2), 0, 0});
    });
    he.go(7, 14, [=](Actor& they, float t, const Arms& arms, float swing) {
        they.spine({5, 0, 0});
        they.arm(Side::LEFT, arms.left);
        lean_on(they, Side::RIGHT, GRIP, swing);
        they.pose.turn("lantern", {14 * wave(t, 0.15f), 0, 0});
        they.pose.turn("beard", {-6, 0, 8 * wave(t, 0.1f)});
    });
    he.save(folder);
}

}  // namespace villagers
