#include "world.h"

namespace engine {
namespace {

class SpaceTest : public WorldTest {
protected:
    // A strip that two bones share: the lower half belongs to the first, the upper one to the second.
    static MeshPtr banner(const MaterialPtr& material) {
        MeshArrays a;
        for (float y : {0.f, 2.f, 4.f}) {
            for (float x : {-1.f, 1.f}) {
                a.positions.push_back({x, y, 0});
                float upper = y / 4;
                a.weights.push_back({{0, 1}, {1 - upper, upper}});
            }
        }
        a.indices = {0, 1, 2, 2, 1, 3, 2, 3, 4, 4, 3, 5};
        return make_mesh(a, material);
    }
    bool covered(const Image& image, float x, float y) {
        return color_at(image, int(SIZE.x * (x + 5) / 10), int(SIZE.y * (5 - y) / 10)).r > 0.5f;
    }
};

TEST_F(SpaceTest, bones_pull_at_a_mesh_wherever_the_skeleton_stands) {
    MeshPtr mesh = banner(plain({1, 1, 1}));
    MeshInstance left(space, mesh), right(space, mesh);
    auto rest = std::make_shared<Palette>(), bent = std::make_shared<Palette>();
    rest->bones.resize(2);
    bent->bones = {{}, Placement::moved({3, 0, 0})};
    left.set_palette(rest);
    right.set_palette(bent);
    left.place(Placement::moved({-3, -2, 0}));
    right.place(Placement::moved({0, -2, 0}));
    Image image = draw();
    EXPECT_TRUE(covered(image, -3, 1.8f));
    EXPECT_TRUE(covered(image, 0, -1.8f));
    EXPECT_FALSE(covered(image, 0, 1.8f));
    EXPECT_TRUE(covered(image, 3, 1.8f));
    EXPECT_TRUE(covered(image, 1.5f, 0));
    // Both are one shape with one material.
    EXPECT_EQ(view.statistics().draw_calls, 1);
    EXPECT_EQ(view.statistics().primitives, 8);
    // Without a palette it keeps its shape.
    right.set_palette(nullptr);
    EXPECT_TRUE(covered(draw(), 0, 1.8f));
}

TEST_F(SpaceTest, leaves_out_what_nobody_can_see) {
    auto visible = [&] {
        draw();
        return view.statistics().visible;
    };
    MeshInstance thing = quad(plain({1, 1, 1}));
    EXPECT_EQ(visible(), 1);
    thing.set_layers(2);
    EXPECT_EQ(visible(), 0);
    view.camera.layers = 3;
    EXPECT_EQ(visible(), 1);
    thing.set_range(9.9f);
    EXPECT_EQ(visible(), 0);
    thing.set_range(10.1f);
    EXPECT_EQ(visible(), 1);
    thing.set_range(0);
    thing.place(Placement::moved({12, 0, 0}));
    EXPECT_EQ(visible(), 0);
    thing.set_margin(20);
    EXPECT_EQ(visible(), 1);
    thing.set_margin(0);
    thing.place(Placement::moved({0, 0, 20}));
    EXPECT_EQ(visible(), 0);
    thing.place({});
    thing.set_visible(false);
    EXPECT_EQ(visible(), 0);
    thing.set_visible(true);
    // The mesh grows into sight by itself.
    thing.place(Placement::moved({12, 0, 0}));
    MeshPtr mesh = thing.mesh();
    mesh->replace(0, Surface(quad_shape({30, 30}), nullptr));
    EXPECT_EQ(visible(), 1);
    thing = {};
    EXPECT_EQ(visible(), 0);
}

TEST_F(SpaceTest, materials_are_chosen_by_surface_then_instance_then_mesh) {
    view.environment.background = Background::SKY;  // behind all of them
    MeshInstance thing = quad(plain({1, 0, 0}));
    expect_color(middle(), {1, 0, 0});
    thing.set_material(plain({0, 1, 0}));
    expect_color(middle(), {0, 1, 0});
    thing.set_surface_material(0, plain({0, 0, 1}));
    expect_color(middle(), {0, 0, 1});
    // Changes to a material show by themselves.
    thing.surface_material(0)->base_color = {1, 1, 0};
    expect_color(middle(), {1, 1, 0});
    MaterialPtr shade = plain({0, 0, 0, 0.5f});
    shade->transparency = Transparency::BLEND;
    thing.set_overlay(shade);
    expect_color(middle(), {to_srgb(0.5f), to_srgb(0.5f), 0});
    thing.set_overlay(nullptr);
    thing.set_surface_material(0, nullptr);
    thing.set_material(nullptr);
    expect_color(middle(), {1, 0, 0});
}

TEST_F(SpaceTest, mirrored_and_copied_shapes_show_their_front) {
    MeshInstance thing = quad(plain({1, 1, 1}), 2);
    thing.place(Placement::sized({-1, 1, 1}));
    EXPECT_TRUE(covered(draw(), 0, 0));
    thing.place(Placement::sized({1, 1, -1}));
    EXPECT_FALSE(covered(draw(), 0, 0));
    thing.place(Placement::moved({0, 1, 0}));
    thing.set_copies(std::make_shared<std::vector<Placement>>(
        std::vector{Placement::moved({-3, 0, 0}), Placement::moved({3, 0, 0}).scaled({-1, 1, 1})}));
    Image image = draw();
    EXPECT_TRUE(covered(image, -3, 1));
    EXPECT_FALSE(covered(image, 0, 1));
    EXPECT_TRUE(covered(image, 3, 1));
    EXPECT_EQ(view.statistics().draw_calls, 1);
}

TEST_F(SpaceTest, quads_stay_until_replaced_and_sprites_face_the_viewer) {
    MaterialPtr material = plain({1, 1, 1});
    material->vertex_colors = true;
    Quads quads(space, material);
    const Vec3 corners[] = {{-4, 1, 0}, {-2, 1, 0}, {-4, -1, 0}, {-2, -1, 0}};
    const Vec2 uv[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    quads.add(corners, uv, {1, 0.5f, 0});
    Sprites sprites(space, material);
    sprites.sprites() = {{.place = {}, .size = {2, 2}, .offset = {3, 0}}};
    view.camera.placement = Placement::looking({0, 0, 10}, {});
    Image image = draw();
    expect_color(color_at(image, 13, 32), {1, 0.5f, 0});
    EXPECT_TRUE(covered(image, 3, 0));
    EXPECT_FALSE(covered(image, 0, 0));
    EXPECT_TRUE(covered(draw(), -3, 0));
    quads.clear();
    view.camera.placement = Placement::looking({10, 0, 0}, {});
    image = draw();
    EXPECT_FALSE(covered(image, -3, 0));
    EXPECT_TRUE(covered(image, 3, 0));
}

TEST_F(SpaceTest, a_new_context_shows_the_same_picture) {
    MaterialPtr material = plain({1, 1, 1});
    Image checks(2, 2);
    checks.set(0, 0, {1, 0, 0});
    checks.set(1, 0, {0, 1, 0});
    checks.set(0, 1, {0, 0, 1});
    checks.set(1, 1, {1, 1, 0});
    material->base_texture = make_texture(checks, TextureOptions::surface(Filter::NEAREST));
    MeshInstance thing = quad(material, 8);
    Sprites sprites(space, plain({0, 0.5f, 0}));
    sprites.sprites() = {{.size = {1, 1}}};
    view.environment.background = Background::SKY;
    view.environment.glow = true;
    view.samples = 2;
    Image before = draw();
    window->lose_context();
    std::vector<InputEvent> events;
    window->poll(events);
    start_graphics();
    EXPECT_EQ(draw().pixels, before.pixels);
}

TEST_F(SpaceTest, lights_reach_what_faces_them) {
    MaterialPtr matte = std::make_shared<Material>();
    MeshInstance wall = quad(matte);
    LightInstance sun(space, {.direction = {0, 0, -1}, .energy = 0.5f});
    expect_color(middle(), {to_srgb(0.5f), to_srgb(0.5f), to_srgb(0.5f)});
    sun.set({.direction = {0, -1, -1}, .energy = 0.5f});
    expect_color(middle(), {to_srgb(0.3536f), to_srgb(0.3536f), to_srgb(0.3536f)});
    sun = {};
    view.environment.ambient_energy = 1;
    view.environment.ambient_color = {0.5f, 0.25f, 0};
    expect_color(middle(), {0.5f, 0.25f, 0});
}

}  // namespace
}  // namespace engine
