#include "assets/kit/workshop.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <thread>

namespace assets {

int workshop(int count, char** words, const std::vector<Job>& jobs) {
    if (count < 2) {
        std::fprintf(stderr, "%s FOLDER [NAME...] makes these, or only some of them:\n", words[0]);
        for (const Job& job : jobs) {
            std::fprintf(stderr, "  %s\n", job.name.c_str());
        }
        return 2;
    }
    std::vector<const Job*> wanted;
    for (const Job& job : jobs) {
        bool named = std::any_of(words + 2, words + count, [&](std::string_view word) { return word == job.name; });
        if (count == 2 || named) {
            wanted.push_back(&job);
        }
    }
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i = next++; i < wanted.size(); i = next++) {
            wanted[i]->make(words[1]);
        }
    };
    std::vector<std::jthread> others(std::min<size_t>(wanted.size(), std::thread::hardware_concurrency()) / 2);
    for (std::jthread& other : others) {
        other = std::jthread(work);
    }
    work();
    return wanted.empty() ? 2 : 0;
}

void fail(const std::string& why) {
    std::fprintf(stderr, "%s\n", why.c_str());
    std::_Exit(1);
}

}  // namespace assets
