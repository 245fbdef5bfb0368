// What a busy frame costs the world: hundreds of messages about those who are around.
#include "engine/base/workers.h"
#include "engine/files/packaged.h"
#include "engine/tree/tree.h"
#include "world/actors.h"
#include "world/world.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

constexpr int ACTORS = 200, EVENTS = 500;

Value place(int i) { return {i, 0, i % 7}; }

// One of ten kinds of news about monster and player number `id`.
void add_news(std::vector<Value>& messages, int kind, int id) {
    Value there{id, 0, 40 + id % 11};
    switch (kind) {
        case 0:
            messages.push_back({{"t", "out"}, {"ids", {{2, id}}}});
            messages.push_back({{"t", "crow"}, {"gid", id}, {"cid", {0, 1}}, {"hp", 50}, {"pos", place(id)}});
            return;
        case 1:
            messages.push_back({{"t", "pcPutUpd"}, {"gaea", id}, {"slot", id % 5}});
            return;
        case 2:
            messages.push_back({{"t", "attack"}, {"gaea", id}, {"tcrow", 2}, {"tid", id}, {"ani", id}});
            return;
        case 3:
            messages.push_back({{"t", "cattack"}, {"gid", id}, {"tcrow", 0}, {"tid", id}, {"ani", id}});
            return;
        case 4:
            messages.push_back({{"t", "cdmg"}, {"gid", id}, {"tcrow", 0}, {"tid", -1}, {"dmg", id}});
            return;
        case 5:
            messages.push_back({{"t", "skillbrd"}, {"crow", 0}, {"id", id}, {"skill", {0, 0}}, {"tars", {{2, id}}}});
            messages.push_back({{"t", "skillfact"}, {"crow", 2}, {"id", id}, {"hp", -5}, {"aid", id}});
            messages.push_back({{"t", "chp"}, {"gid", id}, {"hp", id % 4}});
            return;
        default:
            messages.push_back({{"t", "cmove"}, {"gid", id}, {"pos", place(id)}, {"tar", there}, {"act", 1}});
            messages.push_back({{"t", "goto"}, {"gaea", id}, {"pos", place(id)}, {"tar", there}, {"act", 1}});
    }
}

std::vector<Value> busy_frame() {
    std::vector<Value> messages;
    for (int i = 0; int(messages.size()) < EVENTS; ++i) {
        add_news(messages, i % 10, i * 7 % ACTORS);
    }
    messages.resize(EVENTS);
    return messages;
}

void pass_frame() {
    Tree::main().update(1.0 / 60);
    Tree::main().end_frame();
}

// With the models that were built, where there are some.
void busy_frames(benchmark::State& state) {
    resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
    resources().add_packaged(std::make_unique<PackagedFolder>(BUILT_ASSETS));
    tables().forget();
    Record me{{"gaea", -1}};
    auto& world = Tree::main().root().add<World>(me);
    world.actors.make_player();
    for (int id = 0; id < ACTORS; ++id) {
        world.on_event({{"t", "crow"}, {"gid", id}, {"cid", {0, 1}}, {"pos", place(id)}});
        world.on_event({{"t", "pc"}, {"gaea", id}, {"pos", place(id)}});
    }
    for (int i = 0; i < 300; ++i) {
        finish_background_work();
        pass_frame();
    }
    std::vector<Value> messages = busy_frame();
    for (auto _ : state) {
        for (const Value& message : messages) {
            world.on_event(message);
        }
        pass_frame();
    }
    Tree::main().clear();
}
BENCHMARK(busy_frames)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
