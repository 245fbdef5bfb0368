// What is shot and thrown. All look along +y, with their backs to -z; arrows that stick have their tip a little above
// the origin.
#include "assets/effects/effects.h"
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"

namespace assets {
namespace {

// The shape comes by value because light() changes it in place before the mesh is made. Neither
// light from above nor a ground is asked for: an arrow points wherever it flies, so shading from
// one side would soon be on the wrong one.
void save(const Folder& folder, const std::string& name, Shape shape) {
    light(shape, {.reach = 2, .from_above = 0, .ground = false});
    SourceModel model(name);
    model.place(model.mesh(name, shape), name);
    model.save(folder / "data/fx/effmesh" / (name + ".glb"));
}

// Thicker than real ones, or they could not be seen from where players look.
Shape arrow(const Paint& feathers) {
    // The shaft ends at 1.2 and the head begins at 1.1, so that they overlap and no gap shows. The
    // tip itself is at 2.9.
    Shape shape = tube({{0, -6.6f, 0}, {0, 1.2f, 0}}, {0.17f}, 5).paint({"#8a5a38"_color, "#c08a58"_color});
    shape.add(lathe({{0, 1.1f}, {0.5f, 1.1f}, {0, 2.9f}}, 4).paint({"#8f9aa8"_color, "#eef4fa"_color}));
    for (float degrees : {0.f, 120.f, 240.f}) {
        // The vane starts 0.1 from the middle, inside the shaft with its radius of 0.17, and so
        // looks rooted in it.
        Shape vane = sheet({{0.1f, -6.6f}, {0.85f, -7.1f}, {0.85f, -5.4f}, {0.1f, -4.3f}}).thicken(0.05f);
        shape.add(vane.turn({0, degrees, 0}).paint(feathers));
    }
    return shape;
}

// Folded out of one sheet: wide wings, a long neck, a pointed tail.
Shape bird() {
    const Paint paper{"#ffd9a8"_color, "#fffdf4"_color}, shade{"#f2905e"_color, "#ffc898"_color};
    Shape body = sheet({{0, 1.6f}, {-0.75f, 0.2f}, {0, -3.4f}, {0.75f, 0.2f}}).thicken(0.45f).paint(shade);
    body.add(tube({{0, 1, -0.2f}, {0, 3.2f, -1}}, {0.42f, 0.2f}, 4).paint(paper));
    body.add(tube({{0, 3.1f, -1.05f}, {0, 4.2f, -0.5f}}, {0.26f, 0}, 4).paint("#e8503c"_color));
    for (float side : {-1.f, 1.f}) {
        Shape wing;
        int front = wing.add_point({0, 1.3f, -0.2f}), back = wing.add_point({0, -1.5f, -0.2f});
        int bend = wing.add_point({side * 2.6f, 0.9f, -1.5f}, 0.6f), tip = wing.add_point({side * 5, -1.6f, -1.1f}, 1);
        // Both faces share the edge from back to bend. As the bend lies further back, at z = -1.5,
        // than the root at -0.2 and the tip at -1.1, the wing folds there.
        wing.add_face(front, bend, back);
        wing.add_face(back, bend, tip);
        body.add(wing.thicken(0.12f).paint(paper));
    }
    return body;
}

Shape card() {
    Shape paper = plate({{-1.3f, -1.9f}, {1.3f, -1.9f}, {1.3f, 1.9f}, {-1.3f, 1.9f}}, 0.14f).paint("#fffaf0"_color);
    // Four corners make a diamond. It is thicker than the paper, or their faces would lie in one
    // plane and flicker.
    Shape heart = plate({{0, -0.9f}, {0.8f, 0}, {0, 0.9f}, {-0.8f, 0}}, 0.24f).paint("#e23c4e"_color);
    return paper.add(heart);
}

Shape cork() {
    // The outline starts and ends at a radius of 0, which closes both ends. The wider one flies
    // ahead.
    Shape wood = lathe({{0, -1}, {0.62f, -1}, {0.85f, 1}, {0, 1}}, 8).paint({"#c08450"_color, "#f0c48c"_color});
    return wood.tone_along({0, -1, 0}, {0, 1, 0});
}

// Stands upright while it flies.
Shape lantern() {
    Shape paper = lathe({{0, -1.4f}, {0.8f, -1.4f}, {1.35f, -0.5f}, {1.35f, 0.5f}, {0.8f, 1.4f}, {0, 1.4f}}, 8);
    // The tone is 1 at the middle and falls to about 0.07 at the ends, where y is 1.4, as if a
    // flame burned inside.
    paper.paint({"#ff9a2e"_color, "#fff0b0"_color}).tone([](Vec3 at, Vec3) { return 1 - std::abs(at.y) / 1.5f; });
    for (float side : {-1.f, 1.f}) {
        paper.add(cylinder(0.75f, 0.3f, 8).move({0, side * 1.5f - 0.15f, 0}).paint("#b5483a"_color));
    }
    return paper;
}

Shape powder() {
    Shape bag = lathe({{0, -1.4f}, {1, -1.3f}, {1.5f, -0.4f}, {1.2f, 0.5f}, {0.4f, 1}, {0.8f, 1.6f}, {0, 1.5f}}, 8);
    bag.paint({"#d8c8a8"_color, "#fffaf0"_color}).tone_along({0, -1.4f, 0}, {0, 1.6f, 0});
    // The ribbon sits at y = 1, where the bag is narrowest with a radius of 0.4. It is added after
    // the toning, which therefore leaves it alone.
    return bag.add(ring(0.45f, 0.16f, 10, 5).move({0, 1, 0}).paint("#d24a4a"_color));
}

}  // namespace

void make_flyers(const Folder& folder) {
    save(folder, "d_asn0001_a", arrow({"#d83c3c"_color, "#ff8a6a"_color}));
    save(folder, "d_asn000x", arrow({"#3c78c8"_color, "#9ad0ff"_color}));
    save(folder, "bird", bird());
    save(folder, "card", card());
    save(folder, "cork", cork());
    save(folder, "lantern", lantern());
    save(folder, "powder", powder());
}

}  // namespace assets
