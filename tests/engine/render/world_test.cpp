/*
 * Builds one large outdoor scene and draws it into a single picture of 1600 x 720 for a person to
 * look at; the one automatic check is a lower bound on the number of visible things. Materials and
 * textures are made first, then meshes, sprites and labels are attached to the fixture's space,
 * which the view draws. Those instances are held in locals and vectors up to the draw at the end.
 */
#include "world.h"
#include "engine/render/label.h"

namespace engine {
namespace {

class VillageTest : public WorldTest {};

// The function is asked at pixel centres, in shares of the picture: with a size of 64, x runs from
// 0.5 / 64 to 63.5 / 64. That keeps patterns symmetrical and lets periodic ones repeat without a
// doubled edge.
Image painted(int size, const std::function<Color(float x, float y)>& color) {
    Image image(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            image.set(x, y, color((float(x) + 0.5f) / float(size), (float(y) + 0.5f) / float(size)));
        }
    }
    return image;
}

// Everything that a world is made of on one page. There is nothing to compare it with but a critical eye.
TEST_F(VillageTest, a_village_for_the_eye) {
    // Unlike plain of the fixture, this leaves the material lit. Each call makes a new one, so
    // changing gold or ghost later doesn't touch the others.
    auto material = [](Color color) {
        auto m = std::make_shared<Material>();
        m->base_color = color;
        return m;
    };
    // Replaces the whole camera, so the fixture's angle and near distance give way to the
    // defaults, too.
    view.camera = {.placement = Placement::looking({30, 45, 95}, {0, 8, 0}), .far = 1800};
    Environment& e = view.environment;
    e.background = Background::SKY;
    Color fog{0.66f, 0.74f, 0.84f}, blue{0.62f, 0.74f, 0.88f};
    e.sky = {.top = blue * Color{0.75f, 0.75f, 0.75f},
             .horizon = mix(fog, {1, 1, 1}, 0.08f),
             .ground_horizon = fog,
             .ground_bottom = fog * Color{0.7f, 0.7f, 0.7f}};
    e.fog = true;
    e.fog_color = fog;
    e.fog_density = 0.0008f;
    e.ambient_color = {0.6f, 0.62f, 0.7f};
    e.ambient_energy = 1;
    e.glow = true;
    e.contrast = 1.07f;
    e.saturation = 1.1f;
    view.samples = 4;
    LightInstance sun(space, {.direction = {0.45f, -1, 0.35f}, .color = {1, 0.95f, 0.86f}, .energy = 0.8f});

    MaterialPtr grass = material({1, 1, 1});
    grass->base_texture =
        make_texture(painted(64,
                             [](float x, float y) {
                                 // The wave stays between 0 and 1: at x = y = 0.25 both sines are
                                 // 1 and it is 1, at x = 0.25, y = 0.75 it is 0. Whole periods in
                                 // both directions let the tiles join without a seam.
                                 float wave = 0.5f + 0.5f * std::sin(x * TAU) * std::sin(y * TAU);
                                 return mix(Color{0.42f, 0.56f, 0.27f}, Color{0.53f, 0.64f, 0.33f}, wave);
                             }),
                     TextureOptions::surface());
    MeshArrays plane = plane_shape({3000, 3000});
    for (Vec2& uv : plane.uv) {
        uv *= 100;
    }
    MeshInstance ground(space, make_mesh(plane, grass));

    MeshInstance trunks(space, make_mesh(capsule_shape(1.6f, 18, 8, 2), material({0.45f, 0.32f, 0.22f})));
    MeshInstance crowns(space, make_mesh(capsule_shape(9, 24, 10, 4), material({0.35f, 0.5f, 0.25f})));
    auto places = std::make_shared<std::vector<Placement>>();
    for (int i = 0; i < 400; ++i) {
        // A turn of 2.4 is close to the golden angle, and the square root spreads the trees evenly
        // over the area instead of crowding them inside. The first is 70 away, which leaves the
        // middle free; number 100 is at 70 + 45 * 10 = 520.
        float turn = float(i) * 2.4f, away = 70 + 45 * std::sqrt(float(i));
        places->push_back(Placement::moved({std::sin(turn) * away, 0, std::cos(turn) * away}));
    }
    // Both meshes share one list of places, and the placement of the instance lifts its copies
    // together: trunks to 7, crowns to 24.
    trunks.set_copies(places);
    trunks.place(Placement::moved({0, 7, 0}));
    crowns.set_copies(places);
    crowns.place(Placement::moved({0, 24, 0}));

    std::vector<MeshInstance> things;
    auto add = [&](const MeshArrays& shape, const MaterialPtr& m, Vec3 at) {
        // The reference from emplace_back is used at once and not kept, as the next addition may
        // move the vector's elements. The same goes for the labels below.
        things.emplace_back(space, make_mesh(shape, m)).place(Placement::moved(at));
    };
    add(box_shape({30, 16, 22}), material({0.86f, 0.78f, 0.62f}), {-38, 8, -20});
    add(capsule_shape(4, 18, 16, 6), material({0.8f, 0.35f, 0.25f}), {0, 9, 0});
    MaterialPtr gold = material({0.95f, 0.75f, 0.3f});
    gold->metallic = 0.9f;
    gold->roughness = 0.35f;
    gold->specular = 0.5f;
    add(capsule_shape(4, 18, 24, 12), gold, {14, 9, 0});
    MaterialPtr rimmed = material({0.3f, 0.4f, 0.75f});
    rimmed->rim = 0.5f;
    rimmed->rim_tint = 0.5f;
    add(capsule_shape(4, 18, 24, 12), rimmed, {28, 9, 0});
    MaterialPtr ghost = material({0.9f, 0.95f, 1, 0.4f});
    ghost->transparency = Transparency::PREPASS;
    ghost->alpha_cut = 0;
    add(capsule_shape(4, 18, 24, 12), ghost, {42, 9, 0});
    MaterialPtr ring = material({1, 0.9f, 0.4f, 0.8f});
    ring->lit = false;
    ring->transparency = Transparency::BLEND;
    add(torus_shape(5, 6.2f), ring, {0, 0.6f, 0});
    MaterialPtr shadow = material({0.02f, 0.02f, 0.04f, 0.6f});
    shadow->lit = shadow->fog = false;
    shadow->transparency = Transparency::BLEND;
    shadow->priority = -1;
    shadow->base_texture = make_texture(painted(64,
                                                [](float x, float y) {
                                                    float d =
                                                        std::clamp(1 - 2 * length(Vec2{x - 0.5f, y - 0.5f}), 0.f, 1.f);
                                                    // A smooth step from 0 at the rim to 1 in the
                                                    // centre, flat at both ends; halfway, d = 0.5 gives
                                                    // 0.25 * 2 = 0.5. The corners lie further than 0.5
                                                    // from the centre, where the clamp keeps d at 0.
                                                    return Color{1, 1, 1, d * d * (3 - 2 * d)};
                                                }),
                                        TextureOptions::surface(Filter::MIPMAPS, Wrap::CLAMP));
    for (float x : {0.f, 14.f, 28.f}) {
        add(plane_shape({14, 14}), shadow, {x, 0.4f, 0});
    }

    auto spark = [&](Blending blending) {
        MaterialPtr m = material({1, 1, 1});
        m->lit = false;
        m->vertex_colors = true;
        m->blending = blending;
        // Borrows the round blot of the shadow, so this must run after that texture was set.
        m->base_texture = shadow->base_texture;
        return m;
    };
    Sprites glow(space, spark(Blending::ADD)), dark(space, spark(Blending::SUBTRACT));
    for (int i = 0; i < 60; ++i) {
        // About nine sprites make one round, since 9 * 0.7 is just over a full turn, and the 60 of
        // them climb to 59 * 0.45 = 26.55.
        float turn = float(i) * 0.7f, up = float(i) * 0.45f;
        Vec3 around{std::sin(turn) * 8, up, std::cos(turn) * 8};
        glow.sprites().push_back({.place = Vec3{-18, 1, 10} + around, .size = {4, 4}, .color = {1, 0.55f, 0.2f}});
        dark.sprites().push_back({.place = Vec3{60, 1, -10} + around, .size = {5, 5}, .color = {0.3f, 0.6f, 0.3f}});
    }
    std::vector<LabelInstance> labels;
    auto write = [&](std::string_view text, Vec3 at, const LabelLook& look) {
        LabelInstance& label = labels.emplace_back(space);
        label.set(font(), text, look);
        label.place(at);
    };
    write("ปลาทอง", {0, 21, 0}, {.unit = 0.09f, .color = {1, 0.85f, 0.3f}, .outline = 8});
    // Vowel and tone marks stacked on one letter and an emoji among the letters put the shaping of
    // text to work.
    write("ผู้ใหญ่บ้าน กำนัน 🎁", {14, 24, 0}, {.unit = 0.09f, .outline = 8});
    write("ร้านค้าของฉัน", {28, 21, 0}, {.size = 34, .unit = 0.085f, .outline = 10, .outline_color = {0.6f, 0.1f, 0.3f}});
    write("น้ำยา x3", {42, 3, 0}, {.size = 28, .unit = 0.06f, .outline = 8, .on_top = true});
    for (int i = 0; i < 12; ++i) {
        write("ชาวบ้าน " + std::to_string(i), {float(i) * 40 - 200, 22, -200}, {.unit = 0.09f, .outline = 8});
    }

    keep(draw({1600, 720}), "world");
    EXPECT_GT(view.statistics().visible, 10);
}

}  // namespace
}  // namespace engine
