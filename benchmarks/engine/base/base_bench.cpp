/*
 * Times three things: a fixed loop of plain arithmetic, the parsing of about 8 MiB of generated
 * JSON messages, and the formatting of one short line of text. The messages are made in the
 * constructor of `Frames`, before any timing starts, and `parse_all` then goes through the whole
 * list once per round. One `MessageMemory` lives through all rounds, and a first untimed pass lets
 * it grow, so the timed rounds measure parsing and not growth.
 */
#include "engine/base/message_memory.h"
#include "engine/base/text.h"

#include <benchmark/benchmark.h>

#include <random>

namespace engine {
namespace {

// Always the same work, by which runs on busy machines can be compared.
void reference(benchmark::State& state) {
    // 65536 entries, just as many as `n >> 16` can name for a 32-bit `n`, so the index needs no
    // check.
    std::vector<uint32_t> table(1 << 16);
    for (auto _ : state) {
        uint32_t n = 1;
        for (int i = 0; i < 1'000'000; ++i) {
            // Unsigned overflow wraps modulo 2^32, which the loop relies on. The first step gives
            // 1015568748, whose upper half selects entry 15496.
            n = n * 1664525 + 1013904223;
            table[n >> 16] += n;
        }
        // Makes the writes to the table count as used. Without these two calls the compiler could
        // drop the whole loop.
        benchmark::DoNotOptimize(table.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(reference)->Unit(benchmark::kMicrosecond);

// What arrives when a player enters a crowded place: people, monsters, blows and many steps.
class Frames {
public:
    explicit Frames(size_t size) {
        // `total` grows by the frame just added, so the loop stops at the first frame that reaches
        // `size`. The list is less than one frame too long, and empty for a size of 0.
        for (size_t total = 0; total < size; total += list.back().size()) {
            list.push_back(frame());
        }
    }
    std::vector<std::string> list;

private:
    // Gives 0 to `sides` - 1. `sides` must be positive, as it divides.
    int roll(int sides) { return int(_dice() % unsigned(sides)); }
    std::string place() {
        // Whole hundredths are rolled and then divided: 12345 becomes 123.45.
        return format("[%.2f,%.2f,%.2f]", roll(300000) / 100.0, roll(9000) / 100.0, roll(300000) / 100.0);
    }

    std::string frame() {
        int id = roll(2000000000);
        // Sets the mix: one frame in ten is a person, two are monsters, two are blows and the
        // other five are steps.
        switch (roll(10)) {
            case 0:
                return format(R"({"t":"pc","id":%d,"name":"นักสู้%d","class":%d,"pos":%s,"club":"มังกรทอง","lv":%d,)"
                              R"("wear":[[12,3],[14,88],[15,2],[65535,65535],[33,1]],"hp":[%d,9000],"vehicle":null})",
                              id, roll(999), roll(256), place(), roll(200), roll(9000));
            case 1:
            case 2:
                return format(R"({"t":"monster","id":%d,"kind":[%d,%d],"pos":%s,"hp":%d,"max":9999,"name":"หมาป่าหิมะ"})",
                              id, roll(50), roll(50), place(), roll(9999));
            case 3:
            case 4:
                return format(R"({"t":"hit","from":%d,"to":%d,"list":[[%d,0],[%d,1]],"hp":%d,"crit":%s})", id,
                              roll(2000000000), roll(9999), roll(9999), roll(99999), roll(2) == 1);
            default:
                return format(R"({"t":"move","id":%d,"from":%s,"to":%s,"run":%s})", id, place(), place(), roll(2) == 1);
        }
    }

    // The fixed seed lets a build produce the same frames on each run, so its timings can be
    // compared.
    std::mt19937 _dice{1};
};

// Counts the frames whose root is an object. The sum depends on each parse, which gives the caller
// a result to hold on to.
size_t parse_all(const Frames& frames, MessageMemory& memory) {
    memory.clear();
    size_t events = 0;
    for (const std::string& frame : frames.list) {
        events += memory.parse(frame)->is_object();
    }
    return events;
}

void json_burst(benchmark::State& state) {
    // 8 << 20 is 8,388,608 bytes of text, made once outside the timed loop.
    Frames frames(8 << 20);
    MessageMemory memory;
    // From now on the buffer is as large as it has to be.
    parse_all(frames, memory);
    for (auto _ : state) {
        benchmark::DoNotOptimize(parse_all(frames, memory));
    }
}
BENCHMARK(json_burst)->Unit(benchmark::kMillisecond);

void format_line(benchmark::State& state) {
    // Made before the loop, so that only the formatting and the two `with_commas` calls are timed.
    std::string name = "นักสู้";
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            format("%s Lv.%d  %s/%s (%.1f%%)", name, 57, with_commas(123456), with_commas(9999999), 1.25));
    }
}
BENCHMARK(format_line);

}  // namespace
}  // namespace engine
