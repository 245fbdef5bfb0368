// A small 3D world on a small screen, and what it looks like.
#pragma once

#include "engine/render/view.h"
#include "screen.h"

namespace engine {

class WorldTest : public ScreenTest {
protected:
    static constexpr Vec2 SIZE{64, 64};

    WorldTest() {
        view.environment.background_color = {0, 0, 0};
        view.environment.ambient_energy = 0;
        // Looks at the origin from 10 units away; the picture is 10 units high there.
        view.camera = {.placement = Placement::moved({0, 0, 10}), .angle = 2 * std::atan(0.5f), .near = 1, .far = 1000};
    }

    Image draw(Vec2 size = SIZE) {
        prepare_graphics();
        begin_screen(size, true, {1, 0, 1, 1});
        view.draw({0, 0, size.x, size.y});
        return capture_screen();
    }
    Color middle() { return color_at(draw(), int(SIZE.x / 2), int(SIZE.y / 2)); }

    // Shown in one colour, whatever the light.
    static MaterialPtr plain(Color color) {
        auto material = std::make_shared<Material>();
        material->base_color = color;
        material->lit = false;
        return material;
    }
    MeshInstance quad(const MaterialPtr& material, float size = 4, Vec3 place = {}) {
        MeshInstance quad(space, make_mesh(quad_shape({size, size}), material));
        quad.place(Placement::moved(place));
        return quad;
    }

    SpacePtr space = make_space();
    View view{space};
};

// As close as eight bits come.
inline void expect_color(Color got, Color wanted, float within = 1.6f / 255) {
    EXPECT_NEAR(got.r, wanted.r, within);
    EXPECT_NEAR(got.g, wanted.g, within);
    EXPECT_NEAR(got.b, wanted.b, within);
    EXPECT_NEAR(got.a, wanted.a, within);
}

}  // namespace engine
