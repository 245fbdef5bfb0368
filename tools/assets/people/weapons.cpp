// Each is made as it is held: the grip at the origin, pointing to +z, its edge or underside to -y. Every weapon of the
// icons (icons/large_weapons.cpp, small_weapons.cpp) has its own: what is better looks better.
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"
#include "assets/people/colors.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"
#include "assets/people/things.h"

namespace assets {
namespace {

// The paint also decides what glows: save() looks for it in SHINING, so another paint for a part
// can switch its glow on or off.
const Paint WOOD{"#7c4f35"_color, "#c08a58"_color}, DARK = cloth(color::DARK_WOOD);
const Paint BRASS{"#b98635"_color, "#f4d27c"_color}, SILVER{"#8f97a8"_color, "#eef1ee"_color};
const Paint RED = cloth(color::BRICK), CREAM = cloth(color::CLOTH), INDIGO = cloth(color::INDIGO);
const Paint BAMBOO{"#93a84a"_color, "#d9df86"_color}, GLOW{"#ffc052"_color, "#fff3cd"_color};
const Paint TEAL = cloth(color::TEAL), PLUM = cloth(color::PLUM), PALE_WOOD{"#b98248"_color, "#eec48a"_color};
const Paint PETALS{"#b79ade"_color, "#f6eaff"_color};
const Paint GOLD{"#c98f2e"_color, "#ffe28c"_color}, LILAC{"#8b6cb8"_color, "#dcc6f2"_color};
const Paint MOON{"#8ea4e0"_color, "#f6f9ff"_color}, NIGHT{"#4c5aa8"_color, "#8fa2ea"_color};
// What glows when its owner made it better.
const std::array SHINING{BRASS, SILVER, GLOW, BAMBOO, MOON, GOLD, LILAC, PALE_WOOD, cloth(color::OCHRE)};

// The shape has to be bound to the bones of `rig` before. `name` is that of the model, of its skin
// and of the files.
void save(const Folder& folder, const std::string& name, const Rig& rig, Shape& shape) {
    // Faces that look up get 0.85, those that look down 0.15, and those towards the tip 0.65.
    shape.tone([](Vec3, Vec3 normal) { return 0.5f + 0.35f * normal.y + 0.15f * normal.z; });
    light(shape, {.reach = 2, .from_above = 0.15f, .ground = false});
    SourceModel model(name);
    model.set_rig(rig);
    model.skin(name, shape);
    model.save(folder / "data/pc/parts" / (name + ".glb"));
    // Compares whole paints: of the bamboo sword the slat and the brass glow, its dark grip does
    // not.
    model.save_glow(glow_file(folder, name),
                    [](const Paint& paint) { return std::ranges::find(SHINING, paint) != SHINING.end(); });
}

// `turn` is that of the thing in the hand, which usually is held like a stick.
Rig held(Side side, Quat turn = {}) {
    bool left = side == Side::LEFT;
    Rig rig;
    // The holder is added first and has no parent; the joint of the weapon hangs on it by name and
    // alone takes the turn.
    rig.add_holder(left ? "slot_lhand" : "slot_rhand", "", {});
    rig.add_sheath(left ? "wpn_lhand" : "wpn_rhand", rig.joints[0].name, {}, turn);
    return rig;
}

// Around the z axis, from one end to the other: radius and place.
Shape turned(const std::vector<Vec2>& outline, int segments) { return lathe(outline, segments).turn({90, 0, 0}); }

// Four swellings, one for each turn of the band. From -1.2 to 0.5 a turn is 0.425 long: the first
// is thickest at about -1.16 and has shrunk to 0.86 of that at about -0.8.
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

// From x and y to the edge and ahead.
constexpr Placement STANDING{{0, 1, 0}, {0, 0, 1}, {1, 0, 0}, {}};

// Its middle is just behind the grips that start at -1.2, so it closes their end.
Shape knob(const Paint& paint) { return ball(0.36f, 2).move({0, 0, -1.35f}).paint(paint); }

// ---- sword: what pupils get, all of wood

Shape practice_sword() {
    // STANDING makes x of the outline the height and y the way ahead: {-0.6, 5.8} is a place on
    // the edge, 0.6 below the middle and 5.8 in front of the hand.
    std::vector<Vec2> blade{{0.42f, 0.6f}, {0.44f, 5.4f}, {0.2f, 7}, {-0.28f, 7.4f}, {-0.6f, 5.8f}, {-0.56f, 0.6f}};
    Shape slat = plate(blade, 0.46f, 0.16f).crease(35).place(STANDING).paint(PALE_WOOD);
    // The slat is 0.46 thick, so a line at 0.24 lies half in its side; the mirror puts one on the
    // other side as well.
    slat.add(tube({{0.24f, -0.05f, 1.2f}, {0.24f, -0.05f, 5.2f}}, {0.06f, 0.02f}, 3).mirror().paint(WOOD));
    slat.add(box({0.8f, 2, 0.42f}, 0.16f).move({0, 0, 0.62f}).paint(DARK));
    return slat.add(knob(WOOD)).add(grip(-1.2f, 0.5f, 0.26f, RED));
}

// ---- sword: a leaf of brass with a red stone

Shape brass_sword() {
    std::vector<Vec2> half{{0.5f, 0.7f}, {0.62f, 2.6f}, {1.05f, 5.2f}, {0.95f, 6.6f}, {0, 9}};
    std::vector<Vec2> blade = half;
    // Back down the other side, without the tip, which must not be there twice: five points become
    // nine. The count is unsigned, so it is compared before it is lowered.
    for (size_t i = half.size() - 1; i-- > 0;) {
        blade.push_back({-half[i].x, half[i].y});
    }
    Shape leaf = plate(blade, 0.46f, 0.2f).crease(25).place(STANDING).paint(GOLD);
    leaf.add(tube({{0.1f, 0, 0.8f}, {0.12f, 0, 6.6f}}, {0.26f, 0.05f}, 4).mirror().paint(cloth("#a8692a"_color)));
    Shape wing =
        tube(curve({{0, 0, 0.55f}, {0, 1.1f, 0.5f}, {0, 1.9f, 1.3f}}, 5), {0.46f, 0.36f, 0.08f}, 6).paint(BRASS);
    // Half a turn about z puts the second arm on the edge side; both still bend ahead.
    leaf.add(wing).add(wing.turn({0, 0, 180}));
    leaf.add(ball(0.5f, 2).scale({0.9f, 1, 1}).move({0, 0, 0.7f}).paint({"#a82a24"_color, "#ff8a6a"_color}));
    return leaf.add(knob(RED)).add(grip(-1.2f, 0.5f, 0.28f, TEAL));
}

// ---- sword: a slat of bamboo in brass

Shape sword() {
    std::vector<Vec2> blade{{0.42f, 0.6f},  {0.46f, 4},  {0.5f, 7.2f},  {0.35f, 8},
                            {-0.62f, 6.9f}, {-0.76f, 4}, {-0.62f, 0.6f}};
    Shape slat = plate(blade, 0.42f, 0.12f).crease(35);
    slat.place(STANDING).paint(BAMBOO);
    for (float knot : {2.3f, 4.1f, 5.7f}) {
        slat.add(box({0.5f, 1.3f, 0.2f}, 0.07f).move({0, -0.1f, knot}).paint(cloth("#6f8a3a"_color)));
    }
    // A slanted cut: the brass starts at z = 6.54 where the edge is at -0.6, and at about 6.93 on
    // the back at 0.5.
    slat.paint(BRASS, Solid::behind({0, 0, 6.75f}, {0, 0.35f, -1}));
    Shape guard = box({0.75f, 2.2f, 0.36f}, 0.15f).move({0, 0, 0.62f}).paint(BRASS);
    return slat.add(guard).add(knob(BRASS)).add(grip(-1.2f, 0.5f, 0.26f, DARK));
}

// ---- sword: a young moon that shines by itself

Shape moon_sword() {
    // Bends towards the edge first and then far back over the hand, which gives the sickle.
    std::vector<Vec3> back{{0, 0, 0.5f},  {0, -0.55f, 2.6f}, {0, -0.75f, 4.8f},
                           {0, -0.3f, 7}, {0, 0.9f, 8.8f},   {0, 2.1f, 9.7f}};
    // Pressed flat to 0.28 of its width: the thickest place, 0.86 from edge to middle, is only
    // 0.24 from side to middle.
    Shape moon = tube(curve(back, 9), {0.5f, 0.72f, 0.86f, 0.8f, 0.5f, 0.06f}, 6).scale({0.28f, 1, 1}).crease(50);
    moon.paint(MOON);
    // The same line with a thinner hose. It is still thicker than the flat blade, so it comes out
    // at both sides as a dark band, while back and edge stay bright. Has to come after the paint
    // for the whole.
    moon.paint(NIGHT, Solid::hose(curve(back, 9), {0.3f, 0.4f, 0.42f, 0.36f, 0.12f}));
    // Horns of a smaller moon keep the hand from the blade.
    Shape horn =
        tube(curve({{0, 0, 0.55f}, {0, 1.1f, 0.6f}, {0, 1.65f, 1.5f}}, 5), {0.34f, 0.28f, 0.05f}, 6).paint(GLOW);
    moon.add(horn).add(horn.turn({0, 0, 180}));
    moon.add(ball(0.45f, 2).move({0, 0, 0.6f}).paint(GLOW));
    return moon.add(knob(SILVER)).add(grip(-1.2f, 0.5f, 0.26f, INDIGO));
}

// ---- gloves: padded, as big as a head

void make_gloves(const Folder& folder, const std::string& name, const Paint& leather, const Paint& cuff_paint,
                 bool studs) {
    // Built in the space of the left hand, with x along the fingers, and put on the hand of the
    // man at the end.
    const Body& man = body(Sex::MAN);
    Rig rig;
    for (std::string side : {"L", "R"}) {
        // Gloves have no holder like other weapons: they are bound to the two hands themselves,
        // which stand where those of the body do.
        rig.add("Bip01_" + side + "_Hand", "", man.bones.place("Bip01_" + side + "_Hand"));
    }
    // A ball of a fist, and a short limb beside it for the thumb, melted together.
    Solid fist = Solid::egg({0.95f, -0.22f, -0.05f}, {1.42f, 1.12f, 1.28f})
                     .blend(Solid::limb({0.4f, -0.3f, 0.75f}, {1.25f, -0.5f, 1.05f}, 0.5f, 0.42f), 0.3f);
    // Lies wholly in the space of one hand, where the two sides of x = 0 are not alike.
    Shape glove = surface(fist, {.edge = 0.62f, .finest = 0.7f, .symmetric = false}).paint(leather);
    // First around z, then turned on to x: it goes from 0.85 behind the origin of the hand up to
    // it, around the wrist.
    Shape cuff = turned({{0.58f, -0.85f}, {0.85f, -0.8f}, {0.98f, -0.45f}, {0.85f, -0.1f}, {0.6f, 0}}, 9);
    glove.add(cuff.turn({0, 90, 0}).crease(60).paint(cuff_paint));
    for (int i = 0; i < 3 && studs; ++i) {
        // Dropped from above on to the knuckles, at z = -0.62, 0 and 0.62, so that the studs sit
        // on the fist whatever its form.
        Vec3 at = meet(fist, {1.7f, 3, 0.62f * float(i - 1)}, {-0.25f, -1, 0});
        glove.add(button(at, {0.35f, 1, 0.3f * float(i - 1)}, 0.26f, 0.16f, 6).paint(GOLD));
    }
    for (int i = 0; i < 3 && !studs; ++i) {
        // Bands cross the fist at x = 0.6, 1.05 and 1.5 and lean a little, the first and the last
        // in opposite ways.
        Vec3 axis = normalized(Vec3{1, 0, 0.25f * float(i - 1)}), at{0.6f + 0.45f * float(i), -0.2f, 0};
        // Rises from the leather to 0.08 and goes back to it, so a band needs no border of its
        // own.
        glove.add(
            wrap(fist, {{at - axis * 0.1f, axis, 0}, {at, axis, 0.08f}, {at + axis * 0.1f, axis, 0}}, 10).paint(WOOD));
    }
    // The order counts: put on the left hand, bound to it, and only then mirrored for the right
    // one.
    glove.place(man.hand);
    bind(glove, rig, "Bip01_L_Hand");
    mirror(glove, rig);
    save(folder, name, rig, glove);
}

// ---- bow

// `fine` has curled tips, and blossoms along its back.
void make_bow(const Folder& folder, const std::string& name, const Paint& wood, const Paint& bands, bool fine) {
    Rig rig = held(Side::LEFT);
    // The string has a joint of its own, at the place where it is held, so that it can be drawn
    // while the bow stays.
    rig.add("wpn_string", "wpn_lhand", {0, BOW_STRING, 0});
    // Only the upper limb, from the hand to the tip; the lower one is its mirror image.
    std::vector<Vec3> upper{{0, 0, 0},       {0, 0.02f, 1.2f}, {0, 0.5f, 3.4f},
                            {0, 1.6f, 5.4f}, {0, 1.75f, 6.3f}, {0, 1.2f, 6.75f}};
    if (fine) {
        // Two more points bring the tip round and back towards the hand; the finer curve needs
        // twelve parts instead of nine.
        upper.insert(upper.end(), {{0, 0.5f, 7.2f}, {0, 0.1f, 6.8f}});
    }
    Shape limb = tube(curve(upper, fine ? 12 : 9), {0.36f, 0.46f, 0.42f, 0.34f, 0.24f, 0.12f}, 6).paint(wood);
    limb.paint(bands, Solid::block({0, 0.9f, 4}, {3, 3, 0.5f}));
    // The last part from z = 6.15 on, just where the string is tied at 6.2.
    limb.paint(fine ? GOLD : BRASS, Solid::behind({0, 0, 6.15f}, {0, 0, -1}));
    for (float at : {1.9f, 5.1f}) {
        Vec3 place{0, at < 3 ? -0.35f : 0.95f, at};
        for (int i = 0; i < 5 && fine; ++i) {
            // Five petals in a ring around z and x, tilted to the outer side of the bow, with the
            // heart of the blossom added below.
            Vec3 out{std::sin(TAU * float(i) / 5), -0.35f, std::cos(TAU * float(i) / 5)};
            limb.add(ball(0.3f, 1).crease(180).move(place + out * 0.42f).paint(PETALS));
        }
        // An empty shape adds nothing, so the plain bow goes through the same lines.
        limb.add(fine ? ball(0.24f, 1).crease(180).move(place - Vec3{0, 0.3f, 0}).paint(GOLD) : Shape());
    }
    // Shape(limb) is copied before limb is flipped, as the left part of such a chain is done
    // first. The blossoms and paints are already on it and come along.
    Shape bow = Shape(limb).add(limb.scale({1, 1, -1}));
    bow.add(grip(-0.85f, 0.85f, 0.44f, fine ? PLUM : DARK));
    // Before the string is added, since that gets weights of its own.
    bind(bow, rig, "wpn_lhand");
    Shape string = tube({{0, 1.85f, -6.2f}, {0, BOW_STRING, 0}, {0, 1.85f, 6.2f}}, {0.08f}, 4).paint(CREAM);
    bind(string, rig, "wpn_lhand");
    // Only the middle point of the string lies within 1 of the hand and follows the joint; the
    // ends at 6.2 stay on the bow. So a drawn string has a corner there.
    pull(string, rig, "wpn_string", [](Vec3 at) { return std::abs(at.z) < 1 ? 1.f : 0.f; });
    save(folder, name, rig, bow.add(string));
}

// ---- staff: its top bends over, and a lantern hangs there

Shape staff(const Paint& wood, const Paint& cloth_paint, const Paint& metal, const Paint& light) {
    // The hand is at z = 0, with about as much staff below as above; the last three points lead
    // over to the side of the edge, where the lantern hangs.
    std::vector<Vec3> line{{0, 0, -7.2f},   {0, 0.06f, -2},  {0, -0.05f, 2.6f}, {0, 0.1f, 5.6f},
                           {0, 0.9f, 7.2f}, {0, 0.2f, 8.1f}, {0, -0.9f, 7.6f}};
    Shape staff = tube(curve(line, 13), {0.26f, 0.28f, 0.28f, 0.3f, 0.26f, 0.16f}, 6).crease(180).paint(wood);
    staff.add(grip(-0.9f, 0.9f, 0.36f, cloth_paint));
    staff.add(turned({{0.2f, 4.7f}, {0.42f, 4.8f}, {0.42f, 5.1f}, {0.2f, 5.2f}}, 6).paint(metal));
    Vec3 hook{0, -0.9f, 7.65f};
    // Made hanging below the origin, so that its top can simply be moved to the hook.
    Shape lantern =
        turned({{0, -1.65f}, {0.55f, -1.6f}, {0.9f, -1.1f}, {0.95f, -0.7f}, {0.62f, -0.15f}, {0, -0.1f}}, 8);
    lantern.crease(180).paint(light);
    // x is the place along the axis and y the radius: the lower rim at -1.72 and the upper one at
    // -0.16.
    for (Vec2 rim : {Vec2{-1.72f, 0.6f}, {-0.16f, 0.66f}}) {
        lantern.add(
            turned({{0, rim.x}, {rim.y, rim.x}, {rim.y, rim.x + 0.18f}, {0, rim.x + 0.18f}}, 8).paint(cloth_paint));
    }
    // Scaled around its top and moved afterwards, or the way to the hook would grow too: its
    // bottom at -1.65 comes to 7.65 - 2.23 = 5.42.
    return staff.add(lantern.scale(1.35f).move(hook));
}

// ---- hammer: a beater for the largest drum, or for the gong of a temple

Shape hammer(const Paint& head, const Paint& bands, const Paint& cloth_paint, bool fine) {
    Shape pole =
        turned({{0, -4.3f}, {0.42f, -4.2f}, {0.42f, -3.9f}, {0.27f, -3.8f}, {0.3f, 8.2f}, {0, 8.3f}}, 7).paint(DARK);
    // Two wrappings with a gap between them; the hand at the origin is on the upper one.
    pole.add(grip(-3, -0.8f, 0.38f, cloth_paint)).add(grip(-0.6f, 1.4f, 0.38f, cloth_paint));
    // Not turned like the pole: it keeps the axis of the lathe, so it lies across and strikes with
    // its flat end at -y.
    Shape drum =
        lathe({{0, -2.4f}, {1.3f, -2.35f}, {1.55f, -2.1f}, {1.66f, 0}, {1.55f, 2.1f}, {1.3f, 2.35f}, {0, 2.4f}}, 10);
    drum.crease(40).paint(head);
    // The bands stand out to 1.82, beyond the 1.66 of the belly of the drum.
    for (float end : {-1.55f, 1.55f}) {
        drum.add(lathe({{1.5f, end - 0.32f}, {1.82f, end - 0.28f}, {1.82f, end + 0.28f}, {1.5f, end + 0.32f}}, 10)
                     .paint(bands));
    }
    for (int i = 0; i < 8 && fine; ++i) {
        Vec3 out = direction(45 * float(i) + 10, 0);
        // Set at 1.62, a little inside the widest place, so that no gap shows under a stud where
        // the drum has flat faces.
        drum.add(button(out * 1.62f, out, 0.3f, 0.2f, 6).paint(GLOW));
    }
    for (float end : {-1.f, 1.f}) {
        // A boss on both ends; each looks away from the drum.
        drum.add(fine ? button({0, end * 2.35f, 0}, {0, end, 0}, 0.75f, 0.45f, 9).paint(GLOW) : Shape());
    }
    // The drum reaches from 5.24 to 8.56 along the pole, so the end of that at 8.3 is hidden
    // inside.
    return pole.add(drum.move({0, 0, 6.9f}));
}

// ---- popgun

// A cork in a tube of bamboo.
Shape popgun() {
    // The outline turns back at the muzzle, from z = 3 at the rim to 2.7 in the middle, which
    // leaves a hollow for the cork.
    Shape barrel = turned(
        {{0, -1.4f}, {0.5f, -1.35f}, {0.62f, -1}, {0.6f, 2.4f}, {0.7f, 2.5f}, {0.68f, 3}, {0.45f, 3}, {0, 2.7f}}, 8);
    barrel.crease(45).paint(PALE_WOOD);
    for (float at : {-0.7f, 1.4f}) {
        barrel.add(ring(0.62f, 0.14f, 8, 4).turn({90, 0, 0}).move({0, 0, at}).paint(RED));
    }
    // Half of its 0.7 sticks in the end of the barrel and half comes out; with 0.42 it just fits
    // the opening of 0.45.
    barrel.add(cylinder(0.42f, 0.7f, 7).turn({90, 0, 0}).move({0, 0, 2.7f}).paint(WOOD));
    barrel.add(tube({{0, 0, -1.2f}, {0, 0, -2.3f}}, {0.16f}, 5).paint(DARK))
        .add(ball(0.3f, 1).move({0, 0, -2.4f}).paint(RED));
    // The origin is in the handle, so the barrel goes up by 0.85. The handle is added after this,
    // as it is already in its place.
    barrel.move({0, 0.85f, 0.3f});
    std::vector<Vec3> handle{{0, 0.6f, -0.1f}, {0, -0.1f, -0.1f}, {0, -0.85f, -0.45f}};
    return barrel.add(tube(curve(handle, 3), {0.36f, 0.32f, 0.42f}, 6).crease(60).paint(DARK));
}

Shape pistol() {
    // The outline widens to 1.2 at z = 3.75 like a horn and then goes back inside to 2.8, so one
    // can look into it.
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
    // Brass everywhere first, then dark for the core of the horn. The drum stands on y, so it
    // needs a quarter turn to lie along the barrel, and only what is beyond z = 2.75 counts.
    barrel.crease(45).paint(BRASS).paint(DARK, Solid::drum({0, 0, 0}, 0.98f, 20)
                                                   .placed(Placement::turned(Vec3{PI / 2, 0, 0}))
                                                   .within(Solid::behind({0, 0, 2.75f}, {0, 0, -1})));
    barrel.add(ring(0.52f, 0.12f, 8, 4).turn({90, 0, 0}).move({0, 0, 1.3f}).paint(RED));
    // The cork, and the wing that winds it up.
    barrel.add(box({0.14f, 0.9f, 0.7f}, 0.05f).move({0, 0.25f, -1.75f}).paint(RED));
    // Rings, cork and wing are on it and move along; the handle and the guard are drawn where the
    // hand is and come later.
    barrel.move({0, 0.85f, 0.3f});
    std::vector<Vec3> handle{{0, 0.6f, -0.1f}, {0, -0.1f, -0.1f}, {0, -0.85f, -0.45f}};
    barrel.add(tube(curve(handle, 3), {0.36f, 0.32f, 0.42f}, 6).crease(60).paint(TEAL));
    std::vector<Vec3> guard{{0, 0.35f, 0.2f}, {0, -0.15f, 0.45f}, {0, 0, 0.95f}, {0, 0.4f, 1.05f}};
    return barrel.add(tube(curve(guard, 4), {0.08f}, 4).paint(BRASS));
}

// ---- dagger: a leaf

Shape dagger() {
    // Not the same on both sides: the edge bulges to 0.66, the back only to 0.56.
    std::vector<Vec2> leaf{{0.1f, 0.5f},  {0.5f, 1.35f},  {0.56f, 2.1f},   {0.36f, 3.1f}, {0, 4.1f},
                           {-0.4f, 3.1f}, {-0.66f, 2.1f}, {-0.62f, 1.35f}, {-0.1f, 0.5f}};
    Shape blade = plate(leaf, 0.3f, 0.13f).crease(25);
    // Has a paint of its own that is not in SHINING: of this dagger the silver rib and the brass
    // glow.
    blade.place({{0, 1, 0}, {0, 0, 1}, {1, 0, 0}, {}}).paint({"#4f8f63"_color, "#b6dca0"_color});
    blade.add(tube({{0, 0, 0.4f}, {0, -0.02f, 3.4f}}, {0.2f, 0.07f}, 4).paint(SILVER));
    blade.add(turned({{0, 0.4f}, {0.42f, 0.45f}, {0.36f, 0.65f}, {0, 0.7f}}, 7).paint(BRASS));
    return blade.add(grip(-1, 0.42f, 0.24f, DARK))
        .add(ring(0.26f, 0.08f, 8, 4).turn({0, 0, 90}).move({0, 0, -1.28f}).paint(BRASS));
}

// Two leaves of one stalk, and the wind between them.
Shape twin_dagger() {
    Shape blades;
    // The same leaf twice, with its own green each time; the sign leads it to one side or the
    // other.
    for (float side : {1.f, -1.f}) {
        std::vector<Vec2> leaf{{0, 0.4f}, {0.55f, 1.5f},  {0.6f, 2.5f},  {0.35f, 3.7f},
                               {0, 5},    {-0.35f, 3.7f}, {-0.6f, 2.5f}, {-0.55f, 1.5f}};
        Shape one = plate(leaf, 0.28f, 0.12f).crease(25).place(STANDING);
        one.paint(side > 0 ? Paint("#3f9c8a"_color, "#b8f0d8"_color) : Paint("#5fb07c"_color, "#dcf7c4"_color));
        one.add(tube({{0, 0, 0.4f}, {0, 0, 4.4f}}, {0.19f, 0.05f}, 4).paint(SILVER));
        // Turned at the grip and then moved apart. A tip at z = 5 comes to 5 * sin(20) + 0.2,
        // about 1.9 above the hand, and the other as far below.
        blades.add(one.turn({side * -20, 0, 0}).move({0, side * 0.2f, 0.1f}));
    }
    blades.add(turned({{0, 0.3f}, {0.5f, 0.38f}, {0.44f, 0.7f}, {0, 0.75f}}, 7).paint(GOLD));
    return blades.add(grip(-1, 0.42f, 0.25f, PLUM))
        .add(ring(0.3f, 0.1f, 8, 4).turn({0, 0, 90}).move({0, 0, -1.3f}).paint(GOLD));
}

// ---- cane, with a pearl

Shape pearl_cane() {
    // Held near the middle and not at the end: 2.6 reach back and 5.5 ahead, where the pearl is.
    Shape cane = turned({{0, -2.6f}, {0.22f, -2.5f}, {0.26f, 5.4f}, {0, 5.5f}}, 6).paint(PLUM);
    cane.add(turned({{0, -2.75f}, {0.28f, -2.7f}, {0.3f, -1.9f}, {0, -1.85f}}, 6).paint(CREAM));
    cane.add(turned({{0, 4.7f}, {0.4f, 4.75f}, {0.4f, 5.2f}, {0, 5.25f}}, 7).paint(BRASS));
    // The pearl starts at about 5.18, so it covers the end of the cane at 5.5 and sits in the
    // brass ring.
    return cane.add(ball(0.62f, 2).crease(180).move({0, 0, 5.8f}).paint({"#d8cbb8"_color, "#fffdf4"_color}))
        .add(grip(-0.8f, 0.8f, 0.32f, DARK));
}

// ---- cane with the head of a hornbill

Shape cane() {
    Shape cane = turned({{0, -2.6f}, {0.2f, -2.5f}, {0.24f, 5.4f}, {0, 5.5f}}, 6).paint(DARK);
    cane.add(turned({{0, -2.75f}, {0.26f, -2.7f}, {0.3f, -2.1f}, {0, -2.05f}}, 6).paint(BRASS));
    cane.add(turned({{0, 4.9f}, {0.36f, 4.95f}, {0.36f, 5.3f}, {0, 5.35f}}, 7).paint(BRASS));
    // Neck and head in one: it starts inside the brass ring at 5.2 and gets thicker towards the
    // beak.
    Solid bird = Solid::hose({{0, 0, 5.2f}, {0, 0.1f, 5.8f}, {0, -0.1f, 6.3f}}, {0.34f, 0.42f, 0.6f});
    Shape head = surface(bird, {.edge = 0.42f, .finest = 0.8f}).crease(180).paint({"#463c5c"_color, "#8a7ea6"_color});
    // Leaves the head towards -y and bends back to the hand, so that the cane has a hook.
    std::vector<Vec3> beak{{0, -0.45f, 6.35f}, {0, -1.05f, 6.25f}, {0, -1.45f, 5.85f}};
    head.add(tube(curve(beak, 3), {0.42f, 0.3f, 0.02f}, 6).paint(GOLD));
    std::vector<Vec3> crest{{0, 0.1f, 6.75f}, {0, 0.55f, 7.1f}, {0, 1.15f, 7.05f}};
    head.add(tube(curve(crest, 3), {0.34f, 0.3f, 0.02f}, 5).paint(RED));
    Shape eye = ball(0.2f, 1).crease(180).move({0.5f, -0.2f, 6.45f}).paint(CREAM);
    // As large as a fist, or nobody would know the bird.
    head.add(eye.mirror()).move({0, 0, -5.2f}).scale(1.35f).move({0, 0, 5.2f});
    return cane.add(head).add(grip(-0.8f, 0.8f, 0.32f, RED));
}

}  // namespace

void make_weapons(const Folder& folder) {
    // For what is held in the right hand and hangs on one joint. The shape is taken by value, as
    // it is turned and bound here.
    auto make = [&](const std::string& name, Shape shape, Quat turn = {}) {
        Rig rig = held(Side::RIGHT, turn);
        // The same turn as that of the joint, so that shape and joint fit together at rest.
        bind(shape.place(Placement::turned(turn)), rig, "wpn_rhand");
        save(folder, name, rig, shape);
    };
    // Gloves and bows have other joints than one in the right hand, so they make their rigs and
    // save themselves.
    make_gloves(folder, "wp_cloth_fist", {"#c7a674"_color, "#f3e2bf"_color}, WOOD, false);
    make_gloves(folder, "wp_fist", RED, BRASS, true);
    make_bow(folder, "wp_bow", WOOD, RED, false);
    make_bow(folder, "wp_lilac_bow", LILAC, GOLD, true);
    make("wp_practice_sword", practice_sword());
    make("wp_sword", sword());
    make("wp_brass_sword", brass_sword());
    make("wp_moon_sword", moon_sword());
    make("wp_staff", staff(WOOD, RED, BRASS, GLOW));
    make("wp_silver_staff", staff(SILVER, INDIGO, SILVER, {"#6fc4d8"_color, "#e8fdff"_color}));
    make("wp_hammer", hammer(PALE_WOOD, DARK, RED, false));
    make("wp_gong_hammer", hammer(GOLD, RED, BRASS, true));
    // They point where the arm does.
    Quat ahead = Quat::around({1, 0, 0}, PI / 2);
    // The quarter turn about x leads +z to -y, so the barrel no longer stands up from the fist
    // like a stick.
    make("wp_popgun", popgun(), ahead);
    make("wp_pistol", pistol(), ahead);
    make("wp_dagger", dagger());
    make("wp_twin_dagger", twin_dagger());
    make("wp_pearl_cane", pearl_cane());
    make("wp_cane", cane());
}

}  // namespace assets
