// The way over three maps, which the guide looks for once a second.
#include "play/guide/route.h"

#include "engine/files/resources.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

void route_over_three_maps(benchmark::State& state) {
    resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
    Tables known;
    known.load_tables();
    for (auto _ : state) {
        std::vector<RouteStep> route = find_route(known, {1, 0}, {Id{222, 0}});
        if (route.size() != 2) {
            state.SkipWithError("there is no way");
        }
    }
}
BENCHMARK(route_over_three_maps)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
