// A lantern on a post, as it stands along the paths of a village: stone foot, wooden post, a roof with a curved brim.
#include "assets/examples/examples.h"
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"

namespace assets {
namespace {

const Paint STONE{"#8f8a86"_color, "#b8b2a6"_color};
const Paint WOOD{"#7a4f35"_color, "#a9764c"_color};
const Paint ROOF{"#b5483a"_color, "#dd7a4f"_color};
const Paint BRASS{"#c8913a"_color, "#f0cd72"_color};
const Paint PAPER{"#ffc35c"_color, "#fff2c2"_color};

// The lower stone reaches from 0 to 1.6, the upper from 1.5 to 2.9. Parts overlap a little
// wherever they meet, so that no gap shows; keep that when moving them.
Shape foot() {
    Shape stone = box({4.6f, 1.6f, 4.6f}, 0.35f).move({0, 0.8f, 0});
    stone.add(box({3.2f, 1.4f, 3.2f}, 0.3f), Placement::moved({0, 2.2f, 0}));
    return stone.rough(0.15f, 2.5f).paint(STONE).tone_along({0, 0, 0}, {0, 3, 0});
}

Shape post() {
    // Reaches from 2.5, inside the foot, to 17.5, just inside the roof that is set on at 17.3.
    Shape wood = box({1.5f, 15, 1.5f}, 0.22f).move({0, 10, 0});
    // An arm with a brace below it.
    wood.add(box({1.1f, 1.1f, 7.5f}, 0.18f), Placement::moved({0, 15.6f, 2.6f}));
    wood.add(tube(curve({{0, 11.6f, 0.5f}, {0, 13.1f, 1.9f}, {0, 15.2f, 4.4f}}, 6), {0.42f, 0.36f}, 6));
    return wood.paint(WOOD).tone([](Vec3 at, Vec3) { return 0.35f + at.y / 40 + 0.25f * noise(at * 0.6f); });
}

// Four sides that swing outwards to a brim.
Shape roof(float size) {
    // Turned in four steps, which makes it square; the 45 degrees after that line its sides up
    // with the post.
    Shape tiles =
        lathe({{0, 0.15f}, {1.5f, 0}, {1.62f, 0.3f}, {1.05f, 0.85f}, {0.45f, 1.7f}, {0.16f, 2.1f}, {0, 2.1f}}, 4);
    tiles.turn({0, 45, 0}).scale(size).crease(30);
    // The tone ends at the top of the scaled roof: 2.1 * 1.55 = 3.26 for the one above the light.
    return tiles.paint(ROOF).tone_along({0, 0, 0}, {0, 2.1f * size, 0});
}

Shape frame() {
    // The rod starts at 15.2, a little inside the arm, whose underside is at 15.05. What hangs
    // from it shares z 5.4 with the paper and the lower roof; move them together.
    Shape brass = tube({{0, 15.2f, 5.4f}, {0, 13.9f, 5.4f}}, {0.16f}, 6);
    brass.add(ring(0.42f, 0.12f, 12, 6).turn({90, 0, 0}), Placement::moved({0, 14.1f, 5.4f}));
    for (Vec2 side : {Vec2{-1, -1}, Vec2{1, -1}, Vec2{1, 1}, Vec2{-1, 1}}) {
        brass.add(box({0.3f, 3.3f, 0.3f}, 0.06f), Placement::moved({side.x * 1.25f, 10.4f, 5.4f + side.y * 1.25f}));
    }
    brass.add(box({3.1f, 0.45f, 3.1f}, 0.12f), Placement::moved({0, 8.7f, 5.4f}));
    return brass.paint(BRASS).tone_along({0, 8, 0}, {0, 14, 0});
}

Shape paper() {
    Shape glow = box({2.35f, 3, 2.35f}, 0.3f).move({0, 10.4f, 5.4f});
    // Brightest in the middle, as if a flame stood there: 1 at y 10.4, and 1 - 1.5 / 1.8 = 0.17 at
    // the upper and lower edge.
    return glow.paint(PAPER).tone([](Vec3 at, Vec3) { return 1 - std::abs(at.y - 10.4f) / 1.8f; });
}

}  // namespace

void make_lantern(const std::filesystem::path& folder) {
    Shape stand = foot().add(post()).add(roof(1.1f), Placement::moved({0, 17.3f, 0})).add(frame());
    stand.add(roof(1.55f), Placement::moved({0, 11.9f, 5.4f}));
    // The paper is not part of the stand yet, so it neither throws shadows on the brass around it
    // nor takes any. It joins the same mesh below with an unlit material of its own.
    light(stand, {.reach = 4, .from_above = 0.2f});

    SourceModel model("lantern");
    int lantern = model.mesh("lantern", stand);
    model.add_surface(lantern, paper(), model.painted_material({.name = "glow", .lit = false}));
    model.place(lantern, "lantern");
    model.save(folder / "lantern.glb");
}

}  // namespace assets
