// What a busy frame costs the world: hundreds of messages about those who are around.
#include "engine/tree/tree.h"
#include "world/actors.h"
#include "world/detail_levels.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

constexpr int ACTORS = 200;

// Mostly moves; some take off a piece of clothing, and some leave and come back.
std::vector<Value> busy_frame() {
    std::vector<Value> messages;
    for (int i = 0; i < 500; ++i) {
        int id = i % ACTORS;
        Value here{id, 0, i % 7}, there{id, 0, 40 + i % 11};
        if (i % 10 == 0) {
            messages.push_back({{"t", "out"}, {"ids", {{2, id}}}});
            messages.push_back({{"t", "crow"}, {"gid", id}, {"cid", {0, 1}}, {"pos", here}, {"tar", there}});
        } else if (i % 10 == 5) {
            messages.push_back({{"t", "pcPutUpd"}, {"gaea", id}, {"slot", i % 5}});
        } else {
            messages.push_back({{"t", "cmove"}, {"gid", id}, {"pos", here}, {"tar", there}, {"act", 1}});
        }
    }
    return messages;
}

void busy_frames(benchmark::State& state) {
    Record me{{"gaea", -1}};
    auto& base = Tree::main().root().add<WorldBase>(me);
    {
        WorldMap map(base);
        Looks looks(base);
        Actors actors(base, map, looks);
        CameraRig camera(base);
        Scenery scenery(base, camera);
        DetailLevels detail(base, scenery, actors);
        actors.make_player();
        for (int id = 0; id < ACTORS; ++id) {
            base.events.take({{"t", "crow"}, {"gid", id}, {"cid", {0, 1}}, {"pos", {id, 0, 0}}});
            base.events.take({{"t", "pc"}, {"gaea", id}, {"pos", {id, 0, 9}}});
        }
        std::vector<Value> messages = busy_frame();
        for (auto _ : state) {
            for (const Value& message : messages) {
                base.events.take(message);
            }
            detail.tick(1.0 / 60);
            Tree::main().end_frame();
        }
    }
    Tree::main().clear();
}
BENCHMARK(busy_frames)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
