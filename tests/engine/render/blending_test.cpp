/*
 * Draws small scenes of squares and reads back pixels to check how transparent materials combine
 * with what lies behind them. Scenes are stacked along z, where a greater z is nearer to the
 * viewer, and blended colours are worked out in linear light and converted back. An instance stays
 * in the scene only while its handle lives, so locals must outlast the draw, and giving a handle a
 * new instance removes the old one. Some tests also count drawing calls, because merging them must
 * not change the picture.
 */
#include "world.h"

namespace engine {
namespace {

class BlendingTest : public WorldTest {
protected:
    static MaterialPtr blended(Color color, Blending blending) {
        MaterialPtr material = plain(color);
        material->transparency = Transparency::BLEND;
        material->blending = blending;
        return material;
    }
    // What a blended colour makes of what lies behind it.
    Color over(Color behind, Color color, Blending blending) {
        MeshInstance back = quad(plain(behind)), front = quad(blended(color, blending), 4, {0, 0, 1});
        return middle();
    }
};

TEST_F(BlendingTest, adds_up_light_not_numbers) {
    // Red 0.2 and 1 in equal shares give about 0.75 this way, where averaging the stored numbers
    // would give 0.6.
    auto linear_mix = [](float a, float b, float share) { return to_srgb(mix(to_linear(a), to_linear(b), share)); };
    expect_color(over({0.2f, 0.5f, 1}, {1, 0.5f, 0, 0.5f}, Blending::MIX),
                 {linear_mix(0.2f, 1, 0.5f), 0.5f, linear_mix(1, 0, 0.5f)});
    // Alpha scales the added light but leaves what is behind whole, so red ends at 1 + 0.5 parts.
    expect_color(over({0.5f, 0.5f, 0.5f}, {0.5f, 0, 1, 0.5f}, Blending::ADD),
                 {to_srgb(to_linear(0.5f) * 1.5f), 0.5f, to_srgb(to_linear(0.5f) + 0.5f)});
    // Alpha dims only what is behind and is not applied to the colour again: red is 0.5 + 1 parts.
    expect_color(over({0.5f, 0.5f, 0.5f}, {0.5f, 0, 0, 0.5f}, Blending::PREMULTIPLIED),
                 {to_srgb(to_linear(0.5f) * 1.5f), to_srgb(to_linear(0.5f) * 0.5f), to_srgb(to_linear(0.5f) * 0.5f)});
}

TEST_F(BlendingTest, light_that_was_taken_too_far_is_not_missing_later) {
    MeshInstance back = quad(plain({0.3f, 0.3f, 0.3f}));
    // White taken from dark grey falls below zero. It has to stop at black before the glow is
    // added, or the glow would vanish in the debt.
    MeshInstance dark = quad(blended({1, 1, 1}, Blending::SUBTRACT), 4, {0, 0, 1});
    MeshInstance glow = quad(blended({0.5f, 0.5f, 0.5f}, Blending::ADD), 4, {0, 0, 2});
    expect_color(middle(), {0.5f, 0.5f, 0.5f});
}

TEST_F(BlendingTest, the_far_comes_first_unless_a_priority_says_otherwise) {
    MaterialPtr red = blended({1, 0, 0}, Blending::MIX), green = blended({0, 1, 0}, Blending::MIX);
    // The near square is created first, so drawing in order of creation would put green on top.
    MeshInstance near = quad(red, 4, {0, 0, 2}), far = quad(green, 4, {0, 0, 1});
    expect_color(middle(), {1, 0, 0});
    red->priority = -1;
    expect_color(middle(), {0, 1, 0});
}

TEST_F(BlendingTest, light_comes_after_what_covers_and_equal_light_in_one_go) {
    MeshPtr shape = make_mesh(quad_shape({4, 4}));
    MaterialPtr red = blended({0.5f, 0, 0}, Blending::ADD), green = blended({0, 0.5f, 0}, Blending::ADD);
    std::vector<MeshInstance> things;
    for (float z : {1.f, 2.f, 3.f, 4.f}) {
        MeshInstance& thing = things.emplace_back(space, shape);
        thing.place(Placement::moved({0, 0, z}));
        // Colours alternate with depth, so strict sorting would need four calls. Sums do not
        // depend on order, so two suffice.
        thing.set_material(int(z) % 2 ? red : green);
    }
    float twice = to_srgb(2 * to_linear(0.5f));
    expect_color(middle(), {twice, twice, 0});
    EXPECT_EQ(view.statistics().draw_calls, 2);
    // Nearest and opaque, yet it must not hide the glow, because mixing is drawn before adding
    // whatever the depth.
    MeshInstance smoke = quad(blended({0, 0, 1}, Blending::MIX), 4, {0, 0, 5});
    expect_color(middle(), {twice, twice, 1});
}

TEST_F(BlendingTest, equal_passes_over_solid_things_are_drawn_in_one_go) {
    MeshPtr shape = make_mesh(quad_shape({4, 4}));
    MaterialPtr shine = blended({0, 0.5f, 0}, Blending::ADD), film = blended({0, 0, 0.5f, 0.5f}, Blending::MIX);
    film->next_pass = shine;
    std::vector<MeshInstance> things;
    for (int i = 0; i < 4; ++i) {
        // A new base each time costs four calls, while the shared film and shine merge into one
        // call each.
        MaterialPtr base = plain({0.5f, 0, 0});
        base->next_pass = film;
        MeshInstance& thing = things.emplace_back(space, shape);
        thing.place(Placement::moved({0, 0, float(i)}));
        thing.set_material(base);
    }
    MeshInstance glass = quad(blended({1, 1, 1, 0}, Blending::MIX), 4, {0, 0, 1.5f});
    // The film halves the red, then shine adds its green. The other way round, the green would be
    // halved too.
    Color half{to_srgb(to_linear(0.5f) / 2), 0.5f, to_srgb(to_linear(0.5f) / 2)};
    expect_color(middle(), half);
    EXPECT_EQ(view.statistics().draw_calls, 4 + 2 + 1);
}

TEST_F(BlendingTest, fog_colours_what_covers_and_dims_what_shines) {
    view.environment.fog = true;
    view.environment.fog_color = {0, 0, 1};
    view.environment.fog_density = std::log(2.f) / 10;  // half of it at ten units
    Color half{to_srgb(0.5f), 0, to_srgb(0.5f)};
    MeshInstance wall = quad(plain({1, 0, 0}));
    expect_color(middle(), half);
    wall.set_visible(false);
    {
        MeshInstance glow = quad(blended({1, 0, 0}, Blending::ADD));
        expect_color(middle(), {to_srgb(0.5f), 0, 0});
    }
    {
        // Fog halves the red, and its blue counts only as far as the film covers: 0.5 * 0.5 =
        // 0.25.
        MeshInstance film = quad(blended({1, 0, 0, 0.5f}, Blending::PREMULTIPLIED));
        expect_color(middle(), {to_srgb(0.5f), 0, to_srgb(0.25f)});
    }
    MaterialPtr exempt = plain({1, 0, 0});
    exempt->fog = false;
    MeshInstance mark = quad(exempt);
    expect_color(middle(), {1, 0, 0});
}

TEST_F(BlendingTest, further_passes_lie_exactly_on_the_first) {
    MaterialPtr base = plain({0.5f, 0, 0});
    // Equal strengths in separate channels: where a pass misses a pixel because its depth differs
    // slightly, the pixel is no longer grey.
    base->next_pass = blended({0, 0.5f, 0}, Blending::ADD);
    base->next_pass->next_pass = blended({0, 0, 0.5f}, Blending::ADD);
    MeshInstance ball(space, make_mesh(capsule_shape(2, 6, 24, 8), base));
    // Odd numbers, so that any difference in the sums would show.
    ball.place(Placement::turned(Vec3{0.37f, 1.13f, 0.71f}).scaled({1.1f, 0.93f, 1.07f}).at({0.013f, 0.171f, 0.3f}));
    Image image = draw();
    int covered = 0;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            Color c = color_at(image, x, y);
            EXPECT_EQ(c.r, c.g);
            EXPECT_EQ(c.r, c.b);
            covered += c.r > 0;
        }
    }
    EXPECT_GT(covered, 500);
}

TEST_F(BlendingTest, cut_pixels_are_left_out_and_a_prepass_hides_the_far_side) {
    Image holes(2, 1);
    holes.set(0, 0, {1, 1, 1, 1});
    holes.set(1, 0, {1, 1, 1, 0.3f});
    MaterialPtr fence = plain({1, 0, 0});
    fence->base_texture = make_texture(holes, {.filter = Filter::NEAREST, .use = TextureUse::SURFACE});
    fence->transparency = Transparency::CUT;
    MeshInstance back = quad(plain({0, 1, 0}), 8, {0, 0, -1}), front = quad(fence);
    Image image = draw();
    expect_color(color_at(image, 26, 32), {1, 0, 0});
    expect_color(color_at(image, 38, 32), {0, 1, 0});

    // Two layers of one ghost count once.
    MaterialPtr ghost = plain({1, 0, 0, 0.5f});
    ghost->transparency = Transparency::PREPASS;
    ghost->alpha_cut = 0;
    front = quad(ghost, 4, {0, 0, 1});
    // Blending both layers would leave only 0.25 of the green. The prepass keeps the nearest one,
    // so half remains.
    MeshInstance far_side = quad(ghost, 4, {0, 0, 0.5f});
    expect_color(middle(), {to_srgb(0.5f), to_srgb(0.5f), 0});
}

TEST_F(BlendingTest, a_transparent_view_can_be_laid_over_the_ui) {
    view.environment.background = Background::TRANSPARENT;
    MeshInstance solid = quad(plain({0.2f, 0.5f, 0.8f}), 2, {-3, 0, 0});
    MeshInstance glass = quad(blended({0.2f, 0.5f, 0.8f, 0.5f}, Blending::MIX), 2, {0, 0, 0});
    MeshInstance glow = quad(blended({0.2f, 0.5f, 0.8f}, Blending::ADD), 2, {3, 0, 0});
    view.samples = 4;
    TexturePtr picture = view.picture(SIZE);
    EXPECT_EQ(picture->size(), SIZE);
    Image image = view.capture();
    auto at = [&](float x) { return color_at(image, int(SIZE.x * (x + 5) / 10), 32); };
    expect_color(at(-3), {0.2f, 0.5f, 0.8f});
    // Colours come out multiplied by alpha in stored numbers, 0.2 * 0.5 = 0.1, and added light has
    // alpha 0.
    expect_color(at(0), {0.1f, 0.25f, 0.4f, 0.5f}, 3.f / 255);
    expect_color(at(3), {0.2f, 0.5f, 0.8f, 0});
    expect_color(at(-4.5f), {0, 0, 0, 0});
    // Smoothed edges keep the colour: no dark or bright seam.
    for (int x = 0; x < 28; ++x) {
        Color c = color_at(image, x, 32);
        expect_color(c, {0.2f * c.a, 0.5f * c.a, 0.8f * c.a, c.a}, 3.f / 255);
    }
}

}  // namespace
}  // namespace engine
