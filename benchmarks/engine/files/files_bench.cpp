/*
 * Measures a pack of 20,000 small files: mounting it, reading its entries by path, and asking for
 * a path it doesn't hold. The pack is written to the temporary folder when `large_pack` is first
 * called, and the benchmarks call that before their timed loops. Writing and reading share
 * `path_of`, so both agree on the names.
 */
#include "engine/files/pack_writer.h"
#include "engine/files/resources.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace engine {
namespace {

constexpr int COUNT = 20'000;

// Spreads the entries over 97 folders: 100 becomes "data/monsters/parts/3/part_100.glb".
std::string path_of(int i) {
    return "data/monsters/parts/" + std::to_string(i % 97) + "/part_" + std::to_string(i) + ".glb";
}

const std::string& large_pack() {
    // A static local runs the lambda once per process; later calls return the same path.
    static const std::string file = [] {
        std::string path = (std::filesystem::temp_directory_path() / "files_bench.pck").string();
        PackWriter writer(path);
        for (int i = 0; i < COUNT; ++i) {
            // Sizes run from 0 to 1999 bytes and then start over, so entries 0, 2000, 4000 and so
            // on are empty. The contents add up to 19,990,000 bytes.
            writer.add(path_of(i), std::string(size_t(i % 2000), 'x'));
        }
        writer.finish();
        return path;
    }();
    return file;
}

void pack_mount_20k(benchmark::State& state) {
    const std::string& pack = large_pack();
    for (auto _ : state) {
        // A new tree in each round, so that no mount meets the entries of the one before. Making
        // and destroying the tree is part of the time.
        Resources tree;
        benchmark::DoNotOptimize(tree.mount(pack, Mount::KEEP));
    }
}
BENCHMARK(pack_mount_20k)->Unit(benchmark::kMillisecond);

void pack_read_small(benchmark::State& state) {
    Resources tree;
    tree.mount(large_pack(), Mount::KEEP);
    int i = 0;
    for (auto _ : state) {
        // Starts again at entry 0 after the last one. Building the path is timed as well.
        benchmark::DoNotOptimize(tree.read_bytes(path_of(i++ % COUNT)));
    }
}
BENCHMARK(pack_read_small)->Unit(benchmark::kMicrosecond);

void resource_missing(benchmark::State& state) {
    Resources tree;
    // With the folder besides the pack, there are two sources in which a name may be looked for.
    tree.add_packaged(std::make_unique<PackagedFolder>(std::filesystem::temp_directory_path().string()));
    tree.mount(large_pack(), Mount::KEEP);
    for (auto _ : state) {
        // `path_of` puts a numbered folder after "parts/", so this name can't be in the pack.
        benchmark::DoNotOptimize(tree.exists("data/monsters/parts/none.glb"));
    }
}
BENCHMARK(resource_missing)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
