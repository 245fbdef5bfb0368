// A piece of a map: grass in a picture that tiles, a path that wanders through it, and the shadows of what stands
// there.
#include "assets/examples/examples.h"
#include "assets/kit/forms.h"
#include "assets/kit/light_picture.h"
#include "assets/kit/paint_on.h"
#include "assets/kit/painting.h"
#include "assets/kit/solid.h"
#include "assets/kit/source_model.h"

namespace assets {
namespace {

// Side of the ground. Trees and flowers are placed up to 70 and 75 from the middle, so half of
// this, 80, has to stay larger.
constexpr float SIZE = 160;

const Paint BARK{"#6f4a3a"_color, "#a87a55"_color};
const Paint LEAVES{"#557a58"_color, "#b3bd78"_color};
const Paint PETALS{"#ffd9e4"_color, "#fff7ef"_color};

// The one source of height: the ground is shaped by it and `on_ground` asks it too, so what is
// placed follows the same hills. It reads only x and z; the y that comes in doesn't matter.
float hills(Vec3 at) { return 5 * noise(Vec2{at.x, at.z} / 55, 3); }

Vec3 on_ground(Vec2 at) {
    Vec3 place{at.x, 0, at.y};
    place.y = hills(place);
    return place;
}

Shape ground() {
    return grid({SIZE, SIZE}, 32, 32).form([](Vec3 p) { return Vec3{p.x, hills(p), p.z}; }).crease(180);
}

Image meadow() {
    constexpr int TILES = 8;
    Painting picture(512, 512);
    // Blades can leave the picture: a root at 0.005 with a tip 0.02 further up ends at -0.015.
    // Wrapping is set before the first stroke, so that these don't break the tiling.
    picture.wraps = true;
    picture.fill(
        [](Vec2 at) { return mix("#8ba368"_color, "#a5b57b"_color, 0.5f + 0.8f * clouds(at * TILES, 4, 1, TILES)); });
    Dice dice("meadow");
    for (int i = 0; i < 2600; ++i) {
        Vec2 root{dice.real(), dice.real()}, tip = root + Vec2{dice.real(-0.006f, 0.006f), dice.real(-0.022f, -0.01f)};
        Color blade = dice.pick({"#7f9a5f"_color, "#9db06f"_color, "#bcc58a"_color});
        picture.stroke({root, tip}, {0.004f, 0.001f}, blade.with_alpha(0.55f));
    }
    return picture.image();
}

Shape tree(Dice& dice) {
    // The trunk begins one unit below its origin, so that its foot stays in the earth where the
    // ground slopes.
    Shape trunk = tube(curve({{0, -1, 0}, {0.6f, 8, 0.3f}, {0, 17, 0}}, 6), {2.1f, 1.3f, 1.1f, 0.7f}, 8);
    trunk.paint(BARK);
    Solid crown;
    for (int i = 0; i < 7; ++i) {
        Vec2 away = dice.in_circle(6);
        crown = crown.blend(Solid::ball({away.x, dice.real(17, 25), away.y}, dice.real(4.5f, 7)), 2);
    }
    crown = crown.bumped([](Vec3 p) { return 0.7f * noise(p * 0.45f); }, 0.7f);
    Shape leaves = surface(crown, {.edge = 2.9f, .symmetric = false}).paint(LEAVES);
    // Light on top, dark below: leaves at y 27 that face up get 0.5 + 0.3 = 0.8, those at y 15
    // that face down 0.1 - 0.3 = -0.2, both before the noise.
    leaves.tone([](Vec3 at, Vec3 normal) { return (at.y - 12) / 30 + 0.3f * normal.y + 0.15f * noise(at * 0.4f); });
    return trunk.add(leaves);
}

Shape flower() {
    Shape shape = ribbon({{0, 0, 0}, {0.1f, 1, 0}, {0, 1.9f, 0.1f}}, {0.16f, 0.12f}, {0, 0, 1}, 1).thicken(0.08f);
    shape.paint(LEAVES);
    for (int i = 0; i < 5; ++i) {
        Shape petal = ribbon({{0, 0, 0.1f}, {0, 0.12f, 0.5f}, {0, 0.1f, 0.85f}}, {0.2f, 0.62f, 0.2f}, {0, 1, 0}, 1);
        // Turned first and moved afterwards: the five petals spread around the origin, 72 degrees
        // apart, and only then go to the tip of the stem.
        shape.add(petal.thicken(0.05f).turn({0, 72 * float(i), 0}).move({0, 1.9f, 0.1f}).paint(PETALS));
    }
    return shape.add(ball(0.2f, 2).move({0, 2, 0.1f}).paint("#f2b544"_color));
}

}  // namespace

void make_garden(const std::filesystem::path& folder) {
    SourceModel model("garden");
    Dice dice("garden");
    Shape standing;  // all that throws shadows
    LightOptions in_maps{.from_above = 0, .ground = false};
    for (int kind = 0; kind < 2; ++kind) {
        Shape shape = tree(dice);
        // Lit once, before it becomes a mesh that stands in four places.
        light(shape, in_maps);
        int mesh = model.mesh("tree_" + std::to_string(kind), shape);
        for (int i = 0; i < 4; ++i) {
            // Kind 0 stands at x -70 to -15, kind 1 at 15 to 70, which leaves a strip 30 wide
            // without trunks.
            Vec3 place = on_ground({dice.real(15, 70) * (kind ? 1.f : -1.f), dice.real(-70, 70)});
            float size = dice.real(0.8f, 1.25f);
            Placement at = Placement::turned(Vec3{0, dice.real(0, TAU), 0}).scaled({size, size, size}).at(place);
            model.place(mesh, "tree", at);
            // The same placement as in the model, or the shadow would lie beside its tree. Flowers
            // are not added here and so throw none.
            standing.add(shape, at);
        }
    }
    int flowers = model.mesh("flower", flower());
    for (int i = 0; i < 120; ++i) {
        Placement turn = Placement::turned(Vec3{0, dice.real(0, TAU), 0});
        model.place(flowers, "flower", turn.at(on_ground(dice.in_circle(75))));
    }

    Shape earth = ground();
    // Comes before the light picture, which is made for this layout; both use 512, so change them
    // together.
    unwrap(earth, {.size = 512, .second = true});
    project_box(earth, 40);
    int grass = model.material({.name = "grass"}, meadow());
    // The rays meet a copy of the earth with the trees on it. `add` changes the shape it is called
    // on, and the bare earth is still needed for the mesh below.
    model.set_light_picture(grass, light_picture(earth, 512, Rays(Shape(earth).add(standing))));
    model.place(model.mesh("ground", earth, grass), "ground");
    model.save(folder / "garden.glb");
}

}  // namespace assets
