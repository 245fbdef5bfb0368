// Counters of the profiler: who does work every frame says here how long it took.
//
//     Prof::Span span("weather");                  // until the end of its block
//     Prof::add("tap", 1);
#pragma once

#include "engine/base/time.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace engine {

class Prof {
public:
    static inline bool on = false;
    // Microseconds as a rule.
    static inline std::map<std::string, int64_t, std::less<>> t;

    static void add(std::string_view key, int64_t amount) {
        auto found = t.find(key);
        (found == t.end() ? t.emplace(key, 0).first : found)->second += amount;
    }

    // Looks at the clock only while the profiler is on.
    class Span {
    public:
        explicit Span(std::string_view key) : _key(key), _began(on ? real_now() : -1) {}
        Span(const Span&) = delete;
        Span& operator=(const Span&) = delete;
        ~Span() {
            if (_began >= 0) {
                add(_key, int64_t((real_now() - _began) * 1e6));
            }
        }

    private:
        std::string_view _key;
        double _began;
    };
};

}  // namespace engine
