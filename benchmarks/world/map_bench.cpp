// What a player waits for at the gate of a map, and whether the loading screen stutters meanwhile: the village from a
// warm disk, up to the picture in which all of it can be seen.
#include "engine/app/app.h"
#include "engine/base/time.h"
#include "engine/render/graphics.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/model.h"
#include "engine/tree/tree.h"
#include "models/gfx.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace velkor {
namespace {

struct Load {
    double seconds = 0;
    double longest_frame = 0;
};

Task<> show_map(Node3D& world, bool& shown) {
    std::shared_ptr<const Model> model = co_await load_model("data/maps/village/map.glb");
    if (model) {
        Gfx::upgrade_map(world.add(model->instantiate()), 2);
        shown = true;
    }
}

Load load_village() {
    static App program({.packaged = {PACKAGED, BUILT_ASSETS},
                        .user_folder = std::filesystem::temp_directory_path() / "map_bench",
                        .headless = true});
    static bool opened = program.open();
    if (!opened) {
        return {};
    }
    auto& world = Tree::main().root().add<Node3D>();
    world.add<CameraNode>().look({0, 40, 95}, {0, 10, 0});
    bool shown = false;
    Load load;
    double start = real_now();
    world.life.start(show_map(world, shown));
    while ((!shown || texture_memory().waiting > 0) && real_now() < start + 20) {
        program.step();
        load.longest_frame = std::max(load.longest_frame, program.work_seconds());
    }
    load.seconds = real_now() - start;
    Tree::main().clear();
    return shown ? load : Load{};
}

void measure(benchmark::State& state, double Load::* what) {
    for (auto _ : state) {
        Load load = load_village();
        if (load.seconds == 0) {
            state.SkipWithError("there is no village");
            return;
        }
        state.SetIterationTime(load.*what);
    }
}

void map_load(benchmark::State& state) { measure(state, &Load::seconds); }
// Drawn by software, most of it is the driver unpacking textures that a real card reads as they are.
void map_load_frame(benchmark::State& state) { measure(state, &Load::longest_frame); }
BENCHMARK(map_load)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK(map_load_frame)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace velkor
