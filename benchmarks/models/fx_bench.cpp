// What effects cost while ten people fight: 60 of them at once with 3000 quads, moved, written and handed over. Run
// with GALLIUM_NOOP=true GALLIUM_THREAD=0: then the card costs nothing.
#include "engine/base/workers.h"
#include "engine/files/folder.h"
#include "engine/files/packaged.h"
#include "engine/files/resources.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"
#include "models/effects/fx.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace velkor {
namespace {

constexpr Vec2 SCREEN{1600, 720};
constexpr int EFFECTS = 60, KINDS = 8;

// A blow as the game has them: a flash, a ring, sparks that fall, and dust.
EffectFile blow(int kind) {
    std::string texture = "missing" + std::to_string(kind);
    EffectFile effect;
    effect.add({.life = 2, .what = SpriteDef{.flags = SpriteDef::TURNING, .texture = texture, .turn = 2}});
    effect.add({.life = 2, .what = GroundDef{.texture = texture, .blend = SpriteBlend::ADD}});
    size_t turning = effect.add({.life = 2, .what = TurnDef{.spin = {0, 4, 0}}});
    effect.add({.local = Placement::moved({5, 0, 0}), .life = 2, .what = TrailDef{.texture = texture}}, turning);
    EmitterDef sparks{.flags = EmitterDef::STRETCHED | EmitterDef::ALONG_MOTION, .texture = texture};
    sparks.rate = 44;
    sparks.gravity = -0.5f;
    sparks.speed = 30;
    effect.add({.life = 2, .what = sparks});
    effect.add({.life = 2, .what = EmitterDef{.texture = texture, .blend = SparkBlend::MIX, .rate = 12}});
    return effect;
}

void add_files() {
    std::string path = (std::filesystem::temp_directory_path() / "fx_bench").string();
    std::filesystem::create_directories(path + "/data/fx/eff");
    for (int i = 0; i < KINDS; ++i) {
        Folder(path).write("data/fx/eff/blow" + std::to_string(i) + ".json", write_effect(blow(i)));
    }
    resources().add_packaged(std::make_unique<PackagedFolder>(path));
}

void fight_frame(benchmark::State& state) {
    static std::unique_ptr<Window> window = Window::open({.title = "benchmark", .headless = true});
    start_graphics();
    add_files();
    Node& world = Tree::main().root().add<Node3D>();
    world.add<CameraNode>().look({0, 60, 95}, {});
    Stage::main().resize(SCREEN);
    Fx& fx = world.add<Fx>();
    fx.ground_cb = [](float, float, float) { return 0.f; };
    for (int i = 0; i < EFFECTS; ++i) {
        Vec3 place{float(i % 10) * 12 - 60, 0, float(i / 10) * 12 - 36};
        fx.play("blow" + std::to_string(i % KINDS), {.pos = place, .loop = true});
    }
    double quads = 0;
    auto frame = [&] {
        Tree::main().update(1 / 60.);
        settle_scenes();
        prepare_graphics();
        begin_screen(SCREEN, true);
        draw_scenes({0, 0, SCREEN.x, SCREEN.y});
        Tree::main().end_frame();
    };
    for (int i = 0; i < 90; ++i) {
        finish_background_work();
        frame();
    }
    for (auto _ : state) {
        frame();
        quads += double(fx.quads());
    }
    state.counters["quads"] = quads / double(state.iterations());
    state.counters["draw calls"] = Stage::main().view.statistics().draw_calls;
    Tree::main().clear();
}
BENCHMARK(fight_frame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
