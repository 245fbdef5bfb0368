// Calls `work(0)` to `work(count - 1)` on all processors of the machine.
#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <thread>
#include <vector>

namespace packaging {

template <class Work>
void in_parallel(size_t count, const Work& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (size_t i = 0; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i) {
        threads.emplace_back([&] {
            for (size_t job = next++; job < count; job = next++) {
                work(job);
            }
        });
    }
}

}  // namespace packaging
