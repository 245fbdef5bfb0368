// Each is made as it is held: the grip at the origin, pointing to +z, its edge or underside to -y.
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"
#include "assets/people/colors.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"
#include "assets/people/things.h"

namespace assets {
namespace {

const Paint WOOD{"#7c4f35"_color, "#c08a58"_color}, DARK = cloth(color::DARK_WOOD);
const Paint BRASS{"#b98635"_color, "#f4d27c"_color}, SILVER{"#8f97a8"_color, "#eef1ee"_color};
const Paint RED = cloth(color::BRICK), CREAM = cloth(color::CLOTH), INDIGO = cloth(color::INDIGO);
const Paint BAMBOO{"#c3a552"_color, "#efdf9a"_color}, GLOW{"#ffc052"_color, "#fff3cd"_color};
const Paint MOON{"#8ea4e0"_color, "#f6f9ff"_color}, NIGHT{"#4c5aa8"_color, "#8fa2ea"_color};
// What glows when its owner made it better.
const std::array SHINING{BRASS, SILVER, GLOW, BAMBOO, MOON, cloth(color::OCHRE)};

void save(const Folder& folder, const std::string& name, const Rig& rig, Shape& shape) {
    shape.tone([](Vec3, Vec3 normal) { return 0.5f + 0.35f * normal.y + 0.15f * normal.z; });
    light(shape, {.reach = 2, .from_above = 0.15f, .ground = false});
    SourceModel model(name);
    model.set_rig(rig);
    model.skin(name, shape);
    model.save(folder / "data/pc/parts" / (name + ".glb"));
    model.save_glow(glow_file(folder, name),
                    [](const Paint& paint) { return std::ranges::find(SHINING, paint) != SHINING.end(); });
}

// `turn` is that of the thing in the hand, which usually is held like a stick.
Rig held(Side side, Quat turn = {}) {
    bool left = side == Side::LEFT;
    Rig rig;
    rig.add_holder(left ? "slot_lhand" : "slot_rhand", "", {});
    rig.add_sheath(left ? "wpn_lhand" : "wpn_rhand", rig.joints[0].name, {}, turn);
    return rig;
}

// Around the z axis, from one end to the other: radius and place.
Shape turned(const std::vector<Vec2>& outline, int segments) { return lathe(outline, segments).turn({90, 0, 0}); }

Shape grip(float from, float to, float radius, const Paint& paint) {
    std::vector<Vec2> outline{{radius * 0.6f, from}};
    constexpr int TURNS = 4;
    for (int i = 0; i < TURNS; ++i) {
        float step = (to - from) / TURNS, at = from + step * float(i);
        outline.push_back({radius, at + step * 0.1f});
        outline.push_back({radius * 0.86f, at + step * 0.95f});
    }
    outline.push_back({radius * 0.6f, to});
    return turned(outline, 6).crease(40).paint(paint);
}

// Drawn with its edge to the left and its tip above.
Shape blade(const std::vector<Vec2>& outline, float thickness) {
    return plate(outline, thickness, 0.12f).crease(35).place({{0, 1, 0}, {0, 0, 1}, {1, 0, 0}, {}});
}

// ---- sword of wood, with which one learns

Shape practice_sword() {
    Shape stick = blade({{0.45f, 0.6f}, {0.5f, 6.2f}, {0.2f, 7}, {-0.55f, 6.3f}, {-0.6f, 0.6f}}, 0.6f);
    stick.paint({"#b98248"_color, "#f0c88c"_color});
    Shape guard = box({0.8f, 1.9f, 0.4f}, 0.16f).move({0, 0, 0.55f}).paint(DARK);
    Shape end = ball(0.34f, 2).move({0, 0, -1.35f}).paint(WOOD);
    return stick.add(guard).add(end).add(grip(-1.2f, 0.5f, 0.27f, RED));
}

// ---- sword: a slat of bamboo in brass

Shape bamboo_sword() {
    Shape slat = blade(
        {{0.42f, 0.6f}, {0.46f, 4}, {0.5f, 7.2f}, {0.35f, 8}, {-0.62f, 6.9f}, {-0.76f, 4}, {-0.62f, 0.6f}}, 0.42f);
    slat.paint(BAMBOO);
    for (float knot : {2.3f, 4.1f, 5.7f}) {
        slat.add(box({0.5f, 1.3f, 0.2f}, 0.07f).move({0, -0.1f, knot}).paint(cloth("#8d7a3d"_color)));
    }
    slat.paint(BRASS, Solid::behind({0, 0, 6.75f}, {0, 0.35f, -1}));
    Shape guard = box({0.75f, 2.2f, 0.36f}, 0.15f).move({0, 0, 0.62f}).paint(BRASS);
    Shape end = ball(0.36f, 2).move({0, 0, -1.35f}).paint(BRASS);
    return slat.add(guard).add(end).add(grip(-1.2f, 0.5f, 0.26f, RED));
}

// ---- sword of brass, as broad as a leaf

Shape brass_sword() {
    Shape leaf = blade({{0.5f, 0.6f},
                        {0.62f, 3.4f},
                        {1.05f, 5.6f},
                        {0.75f, 7.2f},
                        {0, 8.8f},
                        {-0.85f, 7.2f},
                        {-1.2f, 5.6f},
                        {-0.72f, 3.4f},
                        {-0.6f, 0.6f}},
                       0.36f);
    leaf.paint(BRASS);
    leaf.add(box({0.5f, 0.3f, 4.6f}, 0.1f).move({0, -0.05f, 3.4f}).paint(cloth("#9a6a2a"_color)));
    std::vector<Vec3> horn{{0, 0, 0.5f}, {0, 1.1f, 0.5f}, {0, 1.75f, 1.2f}};
    Shape guard = tube(curve(horn, 4), {0.36f, 0.32f, 0.08f}, 6).paint(BRASS);
    leaf.add(guard).add(guard.turn({0, 0, 180})).add(ball(0.42f, 2).move({0, 0, 0.55f}).paint(RED));
    Shape end = ball(0.38f, 2).move({0, 0, -1.35f}).paint(RED);
    return leaf.add(end).add(grip(-1.2f, 0.5f, 0.26f, cloth(color::TEAL)));
}

// ---- sword: a young moon that shines by itself

Shape moon_sword() {
    std::vector<Vec3> back{{0, 0, 0.5f},  {0, -0.55f, 2.6f}, {0, -0.75f, 4.8f},
                           {0, -0.3f, 7}, {0, 0.9f, 8.8f},   {0, 2.1f, 9.7f}};
    Shape moon = tube(curve(back, 9), {0.5f, 0.72f, 0.86f, 0.8f, 0.5f, 0.06f}, 6).scale({0.28f, 1, 1}).crease(50);
    moon.paint(MOON);
    moon.paint(NIGHT, Solid::hose(curve(back, 9), {0.3f, 0.4f, 0.42f, 0.36f, 0.12f}));
    // Horns of a smaller moon keep the hand from the blade.
    Shape horn =
        tube(curve({{0, 0, 0.55f}, {0, 1.1f, 0.6f}, {0, 1.65f, 1.5f}}, 5), {0.34f, 0.28f, 0.05f}, 6).paint(SILVER);
    moon.add(horn).add(horn.turn({0, 0, 180}));
    moon.add(ball(0.45f, 2).move({0, 0, 0.6f}).paint(GLOW));
    return moon.add(ball(0.36f, 2).move({0, 0, -1.35f}).paint(SILVER)).add(grip(-1.2f, 0.5f, 0.26f, INDIGO));
}

// ---- gloves: padded, as big as a head

void make_gloves(const Folder& folder) {
    const Body& man = body(Sex::MAN);
    Rig rig;
    for (std::string side : {"L", "R"}) {
        rig.add("Bip01_" + side + "_Hand", "", man.bones.place("Bip01_" + side + "_Hand"));
    }
    Solid fist = Solid::egg({0.95f, -0.22f, -0.05f}, {1.42f, 1.12f, 1.28f})
                     .blend(Solid::limb({0.4f, -0.3f, 0.75f}, {1.25f, -0.5f, 1.05f}, 0.5f, 0.42f), 0.3f);
    Shape glove = surface(fist, {.edge = 0.62f, .finest = 0.7f, .symmetric = false}).paint(RED);
    glove.paint(cloth(color::OCHRE), Solid::drum({1.1f, 0, 0}, 0.55f, 8).within(Solid::behind({}, {0, -1, 0})));
    Shape cuff = turned({{0.58f, -0.85f}, {0.85f, -0.8f}, {0.98f, -0.45f}, {0.85f, -0.1f}, {0.6f, 0}}, 9);
    cuff.turn({0, 90, 0}).crease(60).paint(CREAM);
    glove.add(cuff).place(man.hand);
    bind(glove, rig, "Bip01_L_Hand");
    mirror(glove, rig);
    save(folder, "wp_fist", rig, glove);
}

// ---- bow

void make_bow(const Folder& folder) {
    Rig rig = held(Side::LEFT);
    rig.add("wpn_string", "wpn_lhand", {0, BOW_STRING, 0});
    std::vector<Vec3> upper{{0, 0, 0},       {0, 0.02f, 1.2f}, {0, 0.5f, 3.4f},
                            {0, 1.6f, 5.4f}, {0, 1.75f, 6.3f}, {0, 1.2f, 6.75f}};
    Shape limb = tube(curve(upper, 9), {0.36f, 0.46f, 0.42f, 0.34f, 0.24f, 0.12f}, 6).paint(WOOD);
    limb.paint(RED, Solid::block({0, 0.9f, 4}, {3, 3, 0.5f}));
    limb.paint(BRASS, Solid::behind({0, 0, 6.15f}, {0, 0, -1}));
    Shape bow = Shape(limb).add(limb.scale({1, 1, -1}));
    bow.add(grip(-0.85f, 0.85f, 0.44f, DARK));
    bind(bow, rig, "wpn_lhand");
    Shape string = tube({{0, 1.85f, -6.2f}, {0, BOW_STRING, 0}, {0, 1.85f, 6.2f}}, {0.08f}, 4).paint(CREAM);
    bind(string, rig, "wpn_lhand");
    pull(string, rig, "wpn_string", [](Vec3 at) { return std::abs(at.z) < 1 ? 1.f : 0.f; });
    save(folder, "wp_bow", rig, bow.add(string));
}

// ---- staff: its top bends over, and a lantern hangs there

Shape staff() {
    std::vector<Vec3> line{{0, 0, -7.2f},   {0, 0.06f, -2},  {0, -0.05f, 2.6f}, {0, 0.1f, 5.6f},
                           {0, 0.9f, 7.2f}, {0, 0.2f, 8.1f}, {0, -0.9f, 7.6f}};
    Shape staff = tube(curve(line, 13), {0.26f, 0.28f, 0.28f, 0.3f, 0.26f, 0.16f}, 6).crease(180).paint(WOOD);
    staff.add(grip(-0.9f, 0.9f, 0.36f, INDIGO));
    staff.add(turned({{0.2f, 4.7f}, {0.42f, 4.8f}, {0.42f, 5.1f}, {0.2f, 5.2f}}, 6).paint(BRASS));
    Vec3 hook{0, -0.9f, 7.65f};
    Shape lantern =
        turned({{0, -1.65f}, {0.55f, -1.6f}, {0.9f, -1.1f}, {0.95f, -0.7f}, {0.62f, -0.15f}, {0, -0.1f}}, 8);
    lantern.crease(180).paint(GLOW);
    for (Vec2 rim : {Vec2{-1.72f, 0.6f}, {-0.16f, 0.66f}}) {
        lantern.add(turned({{0, rim.x}, {rim.y, rim.x}, {rim.y, rim.x + 0.18f}, {0, rim.x + 0.18f}}, 8).paint(RED));
    }
    return staff.add(lantern.scale(1.35f).move(hook));
}

// ---- hammer: a drum on a pole

Shape hammer() {
    Shape pole =
        turned({{0, -4.3f}, {0.42f, -4.2f}, {0.42f, -3.9f}, {0.27f, -3.8f}, {0.3f, 8.2f}, {0, 8.3f}}, 7).paint(WOOD);
    pole.add(grip(-3, -0.8f, 0.38f, DARK)).add(grip(-0.6f, 1.4f, 0.38f, DARK));
    Shape drum = lathe({{0, -2.4f},
                        {1.35f, -2.35f},
                        {1.5f, -2.2f},
                        {1.55f, -1.75f},
                        {1.8f, -0.8f},
                        {1.88f, 0},
                        {1.8f, 0.8f},
                        {1.55f, 1.75f},
                        {1.5f, 2.2f},
                        {1.35f, 2.35f},
                        {0, 2.4f}},
                       12);
    drum.crease(40).paint(RED);
    drum.paint(CREAM, Solid::behind({0, 2.25f, 0}, {0, -1, 0})).paint(CREAM, Solid::behind({0, -2.25f, 0}, {0, 1, 0}));
    for (float end : {-1.72f, 1.72f}) {
        for (int i = 0; i < 8; ++i) {
            Vec3 out = direction(45 * float(i) + 10, 0);
            drum.add(button(out * 1.56f + Vec3{0, end, 0}, out, 0.17f, 0.13f, 5).paint(BRASS));
        }
    }
    return pole.add(drum.move({0, 0, 6.9f}));
}

// ---- popgun

Shape pistol() {
    Shape barrel = turned({{0, -1.5f},
                           {0.45f, -1.4f},
                           {0.62f, -0.9f},
                           {0.62f, 0.4f},
                           {0.42f, 0.55f},
                           {0.4f, 2.2f},
                           {0.55f, 2.6f},
                           {1.15f, 3.6f},
                           {1.2f, 3.75f},
                           {1.02f, 3.7f},
                           {0.45f, 2.9f},
                           {0, 2.8f}},
                          8);
    barrel.crease(45).paint(BRASS).paint(DARK, Solid::drum({0, 0, 0}, 0.98f, 20)
                                                   .placed(Placement::turned(Vec3{PI / 2, 0, 0}))
                                                   .within(Solid::behind({0, 0, 2.75f}, {0, 0, -1})));
    barrel.add(ring(0.52f, 0.12f, 8, 4).turn({90, 0, 0}).move({0, 0, 1.3f}).paint(RED));
    // The cork, and the wing that winds it up.
    barrel.add(box({0.14f, 0.9f, 0.7f}, 0.05f).move({0, 0.25f, -1.75f}).paint(RED));
    barrel.move({0, 0.85f, 0.3f});
    std::vector<Vec3> handle{{0, 0.6f, -0.1f}, {0, -0.1f, -0.1f}, {0, -0.85f, -0.45f}};
    barrel.add(tube(curve(handle, 3), {0.36f, 0.32f, 0.42f}, 6).crease(60).paint(WOOD));
    std::vector<Vec3> guard{{0, 0.35f, 0.2f}, {0, -0.15f, 0.45f}, {0, 0, 0.95f}, {0, 0.4f, 1.05f}};
    return barrel.add(tube(curve(guard, 4), {0.08f}, 4).paint(BRASS));
}

// ---- dagger: a leaf

Shape dagger() {
    std::vector<Vec2> leaf{{0.1f, 0.5f},  {0.5f, 1.35f},  {0.56f, 2.1f},   {0.36f, 3.1f}, {0, 4.1f},
                           {-0.4f, 3.1f}, {-0.66f, 2.1f}, {-0.62f, 1.35f}, {-0.1f, 0.5f}};
    Shape blade = plate(leaf, 0.3f, 0.13f).crease(25);
    blade.place({{0, 1, 0}, {0, 0, 1}, {1, 0, 0}, {}}).paint({"#4f8f63"_color, "#b6dca0"_color});
    blade.add(tube({{0, 0, 0.4f}, {0, -0.02f, 3.4f}}, {0.2f, 0.07f}, 4).paint(SILVER));
    blade.add(turned({{0, 0.4f}, {0.42f, 0.45f}, {0.36f, 0.65f}, {0, 0.7f}}, 7).paint(BRASS));
    return blade.add(grip(-1, 0.42f, 0.24f, DARK))
        .add(ring(0.26f, 0.08f, 8, 4).turn({0, 0, 90}).move({0, 0, -1.28f}).paint(BRASS));
}

// ---- cane with the head of a bird

Shape cane() {
    Shape cane = turned({{0, -2.6f}, {0.2f, -2.5f}, {0.24f, 5.4f}, {0, 5.5f}}, 6).paint(cloth("#4b3550"_color));
    cane.add(turned({{0, -2.75f}, {0.26f, -2.7f}, {0.3f, -2.1f}, {0, -2.05f}}, 6).paint(BRASS));
    cane.add(turned({{0, 4.9f}, {0.36f, 4.95f}, {0.36f, 5.3f}, {0, 5.35f}}, 7).paint(BRASS));
    Solid bird = Solid::hose({{0, 0, 5.2f}, {0, 0.1f, 5.8f}, {0, -0.1f, 6.3f}}, {0.34f, 0.42f, 0.6f});
    Shape head = surface(bird, {.edge = 0.42f, .finest = 0.8f}).crease(180).paint(SILVER);
    std::vector<Vec3> beak{{0, -0.45f, 6.35f}, {0, -1.05f, 6.25f}, {0, -1.45f, 5.85f}};
    head.add(tube(curve(beak, 3), {0.36f, 0.24f, 0.02f}, 6).paint(BRASS));
    std::vector<Vec3> crest{{0, 0.1f, 6.75f}, {0, 0.55f, 7.1f}, {0, 1.15f, 7.05f}};
    head.add(tube(curve(crest, 3), {0.22f, 0.18f, 0.02f}, 5).paint(cloth(color::PLUM)));
    Shape eye = ball(0.14f, 1).crease(180).move({0.52f, -0.2f, 6.45f}).paint(color::INK);
    return cane.add(head).add(eye.mirror()).add(grip(-0.8f, 0.8f, 0.32f, cloth(color::PLUM)));
}

}  // namespace

void make_weapons(const Folder& folder) {
    auto make = [&](const std::string& name, Shape shape, Quat turn = {}) {
        Rig rig = held(Side::RIGHT, turn);
        bind(shape.place(Placement::turned(turn)), rig, "wpn_rhand");
        save(folder, name, rig, shape);
    };
    make_gloves(folder);
    make_bow(folder);
    make("wp_practice_sword", practice_sword());
    make("wp_sword", bamboo_sword());
    make("wp_brass_sword", brass_sword());
    make("wp_moon_sword", moon_sword());
    make("wp_staff", staff());
    make("wp_hammer", hammer());
    // It points where the arm does.
    make("wp_pistol", pistol(), Quat::around({1, 0, 0}, PI / 2));
    make("wp_dagger", dagger());
    make("wp_cane", cane());
}

}  // namespace assets
