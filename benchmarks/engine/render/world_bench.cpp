// A busy place in the 3D world, and a storm of effects in it. Run with GALLIUM_NOOP=true GALLIUM_THREAD=0: then the
// card costs nothing, and what remains is our own work for a frame.
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/render/view.h"

#include <benchmark/benchmark.h>

namespace engine {
namespace {

constexpr Vec2 SCREEN{1600, 720};
// Together with the 90 actors of 6 parts each, this makes 740 mesh instances.
constexpr int MAP_MESHES = 200, MAP_MATERIALS = 40;
constexpr int ACTORS = 90, PARTS = 6, POSED = 16, BONES = 70;
constexpr int LOOKS = 20;  // so many different meshes for each part of the body

// Each call makes a texture and a material of its own, even for equal seeds. The seed fills every
// byte of the image, so it should stay below 256; the largest one used here is 219.
MaterialPtr new_material(int seed) {
    Image image(4, 4);
    image.pixels.assign(image.pixels.size(), uint8_t(seed));
    auto material = std::make_shared<Material>();
    material->base_texture = make_texture(std::move(image), TextureOptions::surface());
    material->lit = false;
    return material;
}

MeshPtr new_mesh(const MaterialPtr& material, bool skinned) {
    MeshArrays arrays = capsule_shape(4, 18, 16, 4);
    if (skinned) {
        // Every corner hangs on the first four bones in equal parts, which add up to 1.
        arrays.weights.assign(arrays.positions.size(), {{0, 1, 2, 3}, {0.25f, 0.25f, 0.25f, 0.25f}});
    }
    return make_mesh(arrays, material);
}

void open_window() {
    // The window is static, so all benchmarks of the process share the one from the first call.
    static const std::unique_ptr<Window> WINDOW = Window::open({.title = "benchmark", .headless = true});
    start_graphics();
}

class World {
public:
    // Sets up the camera, the sky and the fog once; `draw` can then be repeated without further
    // settings.
    World() : view(space) {
        view.camera = {.placement = Placement::looking({0, 60, 95}, {}), .far = 2400};
        view.environment.background = Background::SKY;
        view.environment.fog = true;
    }

    void draw() {
        // A whole frame in the order it needs: prepare, begin the screen, then draw the view onto
        // it.
        prepare_graphics();
        begin_screen(SCREEN, true);
        view.draw({0, 0, SCREEN.x, SCREEN.y});
    }

    // Must stand before `view`, which is built from it: members are initialized in the order of
    // their declaration.
    SpacePtr space = make_space();
    View view;
};

class Village : public World {
public:
    Village() {
        std::vector<MaterialPtr> materials;
        for (int i = 0; i < MAP_MATERIALS; ++i) {
            materials.push_back(new_material(i));
        }
        for (int i = 0; i < MAP_MESHES; ++i) {
            // Every thing has a mesh of its own, while each material serves five of them. The
            // reference is used only until the next one is added, as the vector may move its
            // elements.
            MeshInstance& thing = map.emplace_back(space, new_mesh(materials[size_t(i) % materials.size()], false));
            thing.place(place(i, MAP_MESHES, 300));
        }
        std::vector<MeshPtr> looks;
        // 120 meshes, ordered by part of the body: part 0 has the first 20, part 1 the next 20.
        // Each has its own material.
        for (int i = 0; i < PARTS * LOOKS; ++i) {
            looks.push_back(new_mesh(new_material(100 + i), true));
        }
        for (int i = 0; i < ACTORS; ++i) {
            // One palette per actor, shared by its six parts, so writing the bones once reaches
            // all of them.
            auto& palette = palettes.emplace_back(std::make_shared<Palette>());
            palette->bones.resize(BONES);
            for (int part = 0; part < PARTS; ++part) {
                // Mixes the looks: part 2 of actor 3 gets (21 + 6) % 20 = 7, which is mesh 47. As
                // 7 and 20 have no common divisor, 20 actors in a row show 20 different looks for
                // each part.
                int look = (i * 7 + part * 3) % LOOKS;
                MeshInstance& mesh = parts.emplace_back(space, looks[size_t(part * LOOKS + look)]);
                mesh.set_palette(palette);
            }
        }
    }

    void frame() {
        ++frames;
        for (int i = 0; i < ACTORS; ++i) {
            // Only the first 16 actors get their bones written again; the others keep theirs and
            // are merely moved.
            if (i < POSED) {
                std::fill(palettes[size_t(i)]->bones.begin(), palettes[size_t(i)]->bones.end(), Placement{});
            }
            // The reach changes between 80 and 81 from frame to frame, so every actor really
            // moves, even number 0 in the middle.
            Placement at = place(i, ACTORS, 80 + float(frames & 1));
            for (int part = 0; part < PARTS; ++part) {
                parts[size_t(i * PARTS + part)].place(at);
            }
        }
        draw();
    }

    // Spread over the ground in front of the camera.
    static Placement place(int i, int count, float reach) {
        // A spiral: each step turns by 2.4 radians, and the root keeps the density even. Number 50
        // of 200 with a reach of 300 stands 150 from the middle.
        float turn = float(i) * 2.4f, away = reach * std::sqrt(float(i) / float(count));
        // The middle is moved back by half the reach, away from the camera at z = 95.
        return Placement::moved({std::sin(turn) * away, 0, std::cos(turn) * away - reach / 2});
    }

    std::vector<MeshInstance> map, parts;
    std::vector<PalettePtr> palettes;
    int frames = 0;
};

// The drawing share of `crowd_frame`.
void crowd_draw(benchmark::State& state) {
    // Comes before the village, whose materials need textures.
    open_window();
    Village village;
    for (auto _ : state) {
        village.frame();
    }
    // Numbers of the last frame, read after the loop.
    const ViewStatistics& statistics = village.view.statistics();
    state.counters["visible"] = statistics.visible;
    state.counters["draw calls"] = statistics.draw_calls;
}
BENCHMARK(crowd_draw)->Unit(benchmark::kMicrosecond);

// The same crowd, with all that it wears glowing.
void glow_draw(benchmark::State& state) {
    open_window();
    Village village;
    std::vector<MaterialPtr> glows;
    for (int i = 0; i < 4; ++i) {
        glows.push_back(new_material(200 + i));
        glows.back()->blending = Blending::ADD;
    }
    for (size_t i = 0; i < village.parts.size(); ++i) {
        // The material is reached through the mesh, so the pass counts for every part with the
        // same look. The 540 parts share 120 materials; where one is set more than once, the last
        // glow stays.
        village.parts[i].mesh()->surface(0).material->next_pass = glows[i % glows.size()];
    }
    for (auto _ : state) {
        village.frame();
    }
    state.counters["draw calls"] = village.view.statistics().draw_calls;
}
BENCHMARK(glow_draw)->Unit(benchmark::kMicrosecond);

void quads_24k(benchmark::State& state) {
    // 20 times 1200 makes the 24,000 of the name.
    constexpr int BATCHES = 20, QUADS = 1200;
    open_window();
    World world;
    std::vector<Quads> batches;
    for (int i = 0; i < BATCHES; ++i) {
        MaterialPtr material = new_material(i);
        material->blending = Blending::ADD;
        material->vertex_colors = true;
        // Each batch has its own material, so they can't all be drawn as one by sharing it.
        batches.emplace_back(world.space, material);
    }
    // In the same order as the corners below: along x first, then up.
    const Vec2 uv[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    float turn = 0;
    for (auto _ : state) {
        // Moves and recolours all quads, so the data differ in each frame and have to be written
        // again.
        turn += 0.01f;
        for (Quads& batch : batches) {
            batch.clear();
            for (int i = 0; i < QUADS; ++i) {
                // 40 in a row and 30 rows: the last quad, 1199, stands at x = 39 and z = 29.
                Vec3 at{float(i % 40), turn, float(i / 40)};
                const Vec3 corners[] = {at, at + Vec3{1, 0, 0}, at + Vec3{0, 1, 0}, at + Vec3{1, 1, 0}};
                batch.add(corners, uv, {1, 0.5f, turn, 0.5f});
            }
        }
        world.draw();
    }
    state.counters["draw calls"] = world.view.statistics().draw_calls;
}
BENCHMARK(quads_24k)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
