// What it costs to dress a character once all its parts are in memory. Its parts are those that the tools made; without
// them there is nothing to measure.
#include "engine/base/workers.h"
#include "engine/files/packaged.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"
#include "items/item_db.h"
#include "models/pc_model.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

Look well_dressed() {
    Look look{.cls = 1 << 1, .hc = 0x2d49};
    look.puton[Slot::HAT] = {30, 1};
    look.puton[Slot::TOP] = {51, 4};
    look.puton[Slot::TROUSERS] = {54, 4};
    look.puton[Slot::GLOVES] = {33, 4};
    look.puton[Slot::SHOES] = {57, 4};
    look.puton[Slot::RIGHT_HAND] = {0, 4};
    look.puton[Slot::BELT] = {183, 272};
    return look;
}

bool load(const Look& look) {
    resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
    resources().add_packaged(std::make_unique<PackagedFolder>(BUILT_ASSETS));
    item_db().load_all();
    while (!pc_model().ready(look)) {
        finish_background_work();
        prepare_graphics();
    }
    return pc_model().build(look) != nullptr;
}

// With its clips begun and its meshes in the world, as far as the frame in which it is first seen.
void character_build(benchmark::State& state) {
    static std::unique_ptr<Window> window = Window::open({});
    start_graphics();
    const Look look = well_dressed();
    if (!load(look)) {
        state.SkipWithError("no characters were made");
        return;
    }
    Node& world = Tree::main().root().add<Node3D>();
    for (auto _ : state) {
        Node3D& character = world.add(pc_model().build(look));
        character.first<AnimationPlayer>()->play("stay");
        settle_scenes();
        state.PauseTiming();
        character.free();
        Tree::main().end_frame();
        state.ResumeTiming();
    }
    Tree::main().clear();
}
BENCHMARK(character_build)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
