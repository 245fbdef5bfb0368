// What happens in the practice world by itself: wars, matches, dungeons. All of it comes again every fifteen minutes,
// so that a newcomer has soon seen everything.
//
//     world.timetable.add("war", 1, [war] { war->begin(); });           // a minute after the round began
//     packet.u32(12, int64_t(world.timetable.next("war")));             // when that is, as unix time
//
// The page /practice/event?name=war begins one at once. Whoever can't begin yet again just returns, or has something
// else to do when he is asked there.
#pragma once

#include "engine/base/event.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace gateway {

using namespace engine;

class Gateway;

class Timetable {
public:
    static constexpr double ROUND = 15;  // minutes

    explicit Timetable(Gateway& gateway);

    void add(std::string name, double minute, std::function<void()> begin, std::function<void()> asked = {});
    double next(std::string_view name) const;

private:
    struct Entry {
        double at;  // seconds into the round
        std::function<void()> begin, asked;
    };
    void pass(double seconds);

    std::map<std::string, Entry, std::less<>> _entries;
    double _time = 0;  // since the round began
    Life _life;
};

}  // namespace gateway
