#include "engine/render/shader.h"

#include "engine/base/workers.h"
#include "world.h"

#include <filesystem>

namespace engine {
namespace {

const ShaderFamily stripes("stripes", R"glsl(
uniform float count = 4;
uniform vec2 shift = 0.25, 0;
uniform vec3 gain = 1, 1, 1;
uniform color tint = 0.5, 0.5, 0.5, 1;
uniform color base_color;
uniform sampler2D mask;

vec4 fragment(Point p) {
    float on = step(0.5, fract((p.uv.x + shift.x) * count));
#ifdef SWAPPED
    on = 1.0 - on;
#endif
    return mix(tint, base_color, on) * vec4(gain, 1.0) * texture(mask, p.uv);
}
)glsl");

const ShaderFamily flags("flags", R"glsl(
#define OWN_VERTEX
uniform vec4 count = 0, 0, 0, 0;
varying vec3 own;
#ifdef VERTEX
void vertex(inout Point p) {
    own = p.normal * 0.5 + 0.5;
    p.position.x += 3.0;
}
#else
vec4 fragment(Point p) { return vec4(own.xy, count.x, 1.0); }
#endif
)glsl");

const ShaderFamily dyed("dyed", R"glsl(
#define OWN_VERTEX
#ifdef VERTEX
void vertex(inout Point p) { p.color.rgb = thing_numbers; }
#else
vec4 fragment(Point p) { return vec4(p.color.rgb, 1.0); }
#endif
)glsl");

const ShaderFamily broken("broken", "vec4 fragment(Point p) { return nothing; }");

class ShaderTest : public WorldTest {};

TEST_F(ShaderTest, things_of_one_material_differ_in_their_numbers) {
    auto material = std::make_shared<Material>();
    material->family = "dyed";
    MeshPtr shape = make_mesh(quad_shape({2, 2}), material);
    MeshInstance left(space, shape), right(space, shape);
    left.place(Placement::moved({-2, 0, 0}));
    right.place(Placement::moved({2, 0, 0}));
    left.set_numbers({1, 0, 0});
    right.set_numbers({0, 0, 1});
    Image image = draw();
    expect_color(color_at(image, 19, 32), {1, 0, 0});
    expect_color(color_at(image, 45, 32), {0, 0, 1});
    EXPECT_EQ(view.statistics().draw_calls, 1);
}

TEST_F(ShaderTest, a_family_reads_what_it_declares) {
    auto material = std::make_shared<Material>();
    material->family = "stripes";
    material->base_color = {1, 0, 0};
    MeshInstance thing = quad(material, 8);
    // Four stripes over 8 of 10 units: at a quarter of the first one its colour is the default tint.
    auto at = [&](float x) { return color_at(draw(), int(SIZE.x * (x + 5) / 10), 32); };
    expect_color(at(-3.5f), {0.5f, 0.5f, 0.5f});
    expect_color(at(-2.5f), {1, 0, 0});
    material->features.set("SWAPPED");
    expect_color(at(-3.5f), {1, 0, 0});
    material->features.set("SWAPPED", false);
    material->parameters.set("tint", Color{0, 1, 0});
    material->parameters.set("gain", Vec3{0, 0.5f, 0});
    expect_color(at(-3.5f), {0, to_srgb(0.5f), 0});
    Image blue(1, 1);
    blue.set(0, 0, {1, 0, 1});
    material->parameters.set("mask", make_texture(blue, TextureOptions::values()));
    expect_color(at(-3.5f), {0, 0, 0});
}

TEST_F(ShaderTest, a_material_keeps_its_values_when_it_changes_over) {
    auto material = std::make_shared<Material>();
    material->family = "stripes";
    material->parameters.set("count", 1.f);
    MeshInstance thing = quad(material, 2);
    draw();
    material->family = "flags";
    Image image = draw();
    expect_color(color_at(image, 32, 32), {0, 0, 0});
    expect_color(color_at(image, 51, 32), {to_srgb(0.5f), to_srgb(0.5f), 1});
    EXPECT_EQ(material->parameters.number("count"), 1);
    // What nobody knows looks like an ordinary thing; what does not compile is not drawn.
    material->lit = false;
    material->family = "no such family";
    expect_color(middle(), {1, 1, 1});
    material->family = "broken";
    expect_color(middle(), {0, 0, 0});
}

TEST_F(ShaderTest, programs_are_made_in_advance_and_kept_for_the_next_run) {
    std::string path = testing::TempDir() + "engine_shaders";
    std::filesystem::remove_all(path);
    Folder folder(path);
    folder.write("of-another-driver.bin", "old");
    set_shader_folder(folder);
    EXPECT_TRUE(folder.list().empty());

    auto material = std::make_shared<Material>();
    material->family = "stripes";
    material->features = {"SWAPPED"};
    material->transparency = Transparency::PREPASS;
    material->next_pass = plain({1, 0, 0});
    auto next_run = [&] {
        window->lose_context();
        std::vector<InputEvent> events;
        window->poll(events);
        start_graphics();
        prepare_shader(*material, true);
        EXPECT_EQ(shaders_waiting(), 3);
        for (int i = 0; i < 3; ++i) {
            prepare_graphics();
        }
        EXPECT_EQ(shaders_waiting(), 0);
        finish_background_work();
    };
    next_run();
    std::vector<std::string> files = folder.list();
    ASSERT_EQ(files.size(), 3);
    MeshInstance thing = quad(material, 8);
    Image first = draw();
    next_run();
    EXPECT_EQ(draw().pixels, first.pixels);
    // Damaged ones are made again.
    for (const std::string& file : files) {
        folder.write(file, folder.read(file)->substr(0, 100));
    }
    next_run();
    EXPECT_EQ(draw().pixels, first.pixels);
    EXPECT_GT(folder.size(files[0]), 100);
    set_shader_folder({});
    std::filesystem::remove_all(path);
}

}  // namespace
}  // namespace engine
