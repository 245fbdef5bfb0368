// Hats sit over the thickest hair: up to so much above the head, see hair.cpp.
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"
#include "assets/people/colors.h"
#include "assets/people/tailor.h"
#include "assets/people/things.h"

namespace assets {
namespace {

void save(const Folder& folder, const std::string& name, Shape shape) {
    Rig rig;
    // With all that stands between it and the ground, so that it finds its place on any skeleton.
    const Rig& body_bones = body(Sex::MAN).bones;
    // Each joint takes the one added before it as its parent, so the names have to run from the
    // ground up to the head in this order.
    for (std::string_view bone :
         {"root", "Bip01", "Bip01_Pelvis", "Bip01_Spine", "Bip01_Spine1", "Bip01_Spine2", "Bip01_Neck", "Bip01_Head"}) {
        rig.add(std::string(bone), rig.joints.empty() ? "" : rig.joints.back().name, body_bones.place(bone));
    }
    bind(shape, rig, "Bip01_Head");
    // Tops come out lighter than undersides: at a height of 18 a surface turned up gets 0.4 + 0.15
    // + 0.3 = 0.85, one turned down only 0.25.
    shape.tone([](Vec3 at, Vec3 normal) { return 0.4f + (at.y - 15) * 0.05f + 0.3f * normal.y; });
    light(shape, {.reach = 2.5f, .ground = false}, body(Sex::MAN).head_shadow);
    SourceModel model(name);
    model.set_rig(rig);
    model.skin(name, shape);
    model.save(folder / "data/pc/parts" / (name + ".glb"));
}

// Woven out of palm leaf: a cone with a wide brim, and a crown inside that holds it.
Shape ngob() {
    const Paint STRAW{"#b8964f"_color, "#ead58c"_color}, DARK = cloth(color::WOOD);
    // Pairs of radius and height, from the middle of the underside out to the rim and back over
    // the top. Both ends have radius 0, which closes the hat.
    Shape hat = lathe({{0, 0.35f},
                       {2.5f, 0.1f},
                       {4.55f, -0.72f},
                       {4.75f, -0.72f},
                       {4.7f, -0.55f},
                       {2.5f, 1.05f},
                       {1.5f, 1.9f},
                       {0.75f, 2.45f},
                       {0, 2.8f}},
                      16);
    hat.crease(50).paint(STRAW);
    // Rings of the weave, and the rim.
    hat.add(ring(4.72f, 0.13f, 16, 4).move({0, -0.63f, 0}).paint(DARK));
    hat.add(ring(2.62f, 0.09f, 16, 4).move({0, 1.02f, 0}).paint(DARK));
    hat.add(ball(0.26f, 2).move({0, 2.85f, 0}).paint(DARK));
    // Weave, rim and knob are added before this, so they tilt with the cone. The ribbon comes
    // later, because its points are already given at the head.
    hat.turn({-6, 0, 2}).move({0, 16.55f, -0.25f});
    // The ribbon under the chin.
    std::vector<Vec3> ribbon{{2.3f, 16.2f, 0.3f}, {2.42f, 14.6f, 0.5f}, {1.7f, 12.95f, 0.95f}, {0, 12.45f, 1.2f}};
    // The last point of the ribbon has x = 0, so the mirrored half meets it under the chin.
    Shape side = tube(curve(ribbon, 6), {0.07f}, 3).paint(cloth(color::BRICK));
    return hat.add(side.mirror());
}

// Of eight pieces of cloth, with a peak.
Shape cap() {
    const Paint RED = cloth(color::BRICK);
    std::vector<std::vector<Vec3>> rings;
    constexpr int AROUND = 16;
    for (Vec2 ring : {Vec2{2.84f, 15.7f},
                      {2.98f, 15.8f},
                      {3.02f, 16.15f},
                      {3.45f, 16.55f},
                      {3.5f, 17.1f},
                      {2.9f, 17.85f},
                      {1.5f, 18.25f},
                      {0.3f, 18.4f}}) {
        auto& points = rings.emplace_back();
        for (int i = 0; i < AROUND; ++i) {
            // Above the band the 16 points alternate between 1.02 and 0.95 of the radius, which
            // gives eight bulges. The rings of the band, up to 16.15, stay round.
            float angle = TAU * float(i) / AROUND, full = ring.y > 16.2f ? (i % 2 == 0 ? 1.02f : 0.95f) : 1;
            Vec3 at{std::sin(angle) * ring.x * full, ring.y, std::cos(angle) * ring.x * full - 0.2f};
            // Falls to one side and forward.
            float soft = smooth_step(16.2f, 18, ring.y);
            // soft is 0 up to 16.2 and 1 from 18, so the band keeps its place, while the middle of
            // the top ring moves to x 0.25 and z 0.05, where the button is put below.
            points.push_back(at + Vec3{0.25f, 0.12f * at.z, 0.25f} * soft);
        }
    }
    Shape hat = loft(rings, false).crease(60).paint(RED);
    // The limit lies just above the third ring at 16.15, so the dark colour stays on the band.
    hat.paint(cloth(color::DARK_WOOD), below(16.16f));
    hat.add(ball(0.3f, 2).scale({1, 0.7f, 1}).move({0.25f, 18.42f, 0.05f}).paint(cloth(color::BRASS)));
    std::vector<std::vector<Vec3>> peak;
    for (int i = 0; i <= 8; ++i) {
        // far is 1 in the middle and 0.22 at 62 degrees, so the peak reaches out 1.6 in front and
        // 0.54 at its corners. Its inner edge, at radius 2.55, lies inside the band, which starts
        // at 2.84, so no gap opens between them.
        float angle = mix(-62.f, 62.f, float(i) / 8), far = std::cos(radians(angle * 1.25f));
        Vec3 out = direction(angle, 0), at = out * 2.55f + Vec3{0, 15.95f, -0.2f};
        Vec3 edge = at + out * (0.25f + 1.35f * std::max(0.f, far)) + Vec3{0, -0.42f * std::max(0.f, far), 0};
        peak.push_back(
            {at + Vec3{0, 0.1f, 0}, edge + Vec3{0, 0.08f, 0}, edge + Vec3{0, -0.1f, 0}, at + Vec3{0, -0.14f, 0}});
    }
    return hat.add(loft(peak).crease(60).paint(RED));
}

// Blossoms of the flame tree between leaves.
Shape wreath() {
    const Paint PETAL{"#e2593f"_color, "#ffa06a"_color}, LEAF{"#4c7c4a"_color, "#9cc05e"_color};
    auto round = [](float angle) {
        // The wreath sits lower in front: at 15.97 over the forehead and at 16.53 on the back of
        // the head.
        Vec3 out = direction(angle, 0);
        return out * 2.72f + Vec3{0, 16.25f - out.z * 0.28f, -0.15f};
    };
    std::vector<Vec3> line;
    // Counts up to 16 inclusive, so the last point falls on the first and the tube closes.
    for (int i = 0; i <= 16; ++i) {
        line.push_back(round(360 * float(i) / 16));
    }
    Shape wreath = tube(line, {0.17f}, 5).crease(180).paint(cloth(color::WOOD));
    // A star with five round tips, thick in the middle.
    std::vector<Vec3> low, high;
    for (int i = 0; i < 15; ++i) {
        // Of every three points one is a notch at 0.34 and two form a tip at 0.84. The 4 degrees
        // bring those two closer together, from 24 degrees apart to 16.
        float far = i % 3 == 0 ? 0.34f : 0.84f, turn = radians(24 * float(i) + (i % 3 == 1   ? 4.f
                                                                                : i % 3 == 2 ? -4.f
                                                                                             : 0.f));
        low.push_back({std::sin(turn) * far, 0.2f, std::cos(turn) * far});
        high.push_back(low.back() + Vec3{0, 0.08f, 0});
    }
    Shape blossom = loft({low, high}, false);
    int under = blossom.add_point({0, -0.05f, 0}), above = blossom.add_point({0, 0.1f, 0});
    for (int i = 0; i < 15; ++i) {
        // Points 0 to 14 are the low ring and 15 to 29 the high one. The two fans run in opposite
        // directions, so that both face outwards.
        blossom.add_face(under, (i + 1) % 15, i);
        blossom.add_face(above, 15 + i, 15 + (i + 1) % 15);
    }
    blossom.paint(PETAL).add(ball(0.2f, 1).move({0, 0.16f, 0}).crease(180).paint(color::GLOW));
    Shape leaf = plate({{0, 0}, {0.24f, 0.4f}, {0, 0.95f}, {-0.24f, 0.4f}}, 0.06f).turn({90, 0, 0}).paint(LEAF);
    for (int i = 0; i < 9; ++i) {
        float angle = 40 * float(i);
        // The centre used here lies lower than the wreath, so the blossoms tilt upwards as well as
        // outwards.
        Vec3 out = normalized(round(angle) - Vec3{0, 15.4f, -0.15f});
        Placement at = Placement::turned(Quat::between({0, 1, 0}, out)).at(round(angle) + out * 0.1f);
        float size = i % 2 == 0 ? 1.12f : 0.85f;
        wreath.add(blossom, at * Placement::sized({size, size, size}));
        Vec3 between = round(angle + 20);
        Vec3 side = normalized(between - Vec3{0, 15.2f, -0.15f});
        Placement leaf_at = Placement::turned(Quat::between({0, 1, 0}, side)).at(between + side * 0.08f);
        for (float turn : {60.f, -110.f}) {
            wreath.add(leaf, leaf_at * Placement::turned(Vec3{0, radians(turn + angle), 0}));
        }
    }
    return wreath;
}

}  // namespace

void make_hats(const Folder& folder) {
    save(folder, "hat_ngob", ngob());
    save(folder, "hat_cap", cap());
    save(folder, "hat_crown", wreath());
}

}  // namespace assets
