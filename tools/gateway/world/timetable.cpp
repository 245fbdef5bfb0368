/*
 * Keeps a clock that starts over with each round and begins the entries whose moment it passes.
 * add sets the moments, the gateway's tick moves the clock through pass, next foretells from the
 * same clock, and a page starts an entry by name out of turn.
 */
#include "gateway/world/timetable.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/gateway.h"
#include "gateway/page.h"

#include <cmath>

namespace gateway {
namespace {

constexpr double A_MINUTE = 60, ROUND_SECONDS = Timetable::ROUND * A_MINUTE;

}  // namespace

Timetable::Timetable(Gateway& gateway) {
    gateway.tick.connect(_life, [this](double seconds) { pass(seconds); });
    gateway.page("/practice/event", [this](const auto& call) {
        auto wanted = _entries.find(call->query("name"));
        if (wanted != _entries.end()) {
            wanted->second.asked();
            return call->answer(200, "begun\n");
        }
        std::string all;
        for (const auto& [name, entry] : _entries) {
            all += format(R"(<li><a href="/practice/event?name=%s">%s</a>)", name, name);
        }
        call->answer(call->query("name").empty() ? 200 : 404, page("เหตุการณ์", "<ul>" + all + "</ul>"), HTML);
    });
}

void Timetable::add(std::string name, double minute, std::function<void()> begin, std::function<void()> asked) {
    double at = std::fmod(minute * A_MINUTE, ROUND_SECONDS);
    _entries[std::move(name)] = {at, begin, asked ? std::move(asked) : begin};
}

double Timetable::next(std::string_view name) const {
    auto entry = _entries.find(name);
    double left = entry == _entries.end() ? 0 : entry->second.at - _time;
    // A moment at 600 on a clock at 900 is past, so with a round of 3600 it comes in 3300 seconds.
    // An unknown name gives the present time.
    return unix_time() + (left < 0 ? left + ROUND_SECONDS : left);
}

void Timetable::pass(double seconds) {
    double before = _time;
    _time += seconds;
    for (const auto& [name, entry] : _entries) {
        // The end is left out, so a moment on the border of two ticks begins once, with the later
        // one.
        if (entry.at >= before && entry.at < _time) {
            entry.begin();
        }
    }
    if (_time >= ROUND_SECONDS) {
        // The remainder is dropped: a round must begin at 0 exactly, or entries earlier than the
        // remainder would be passed over.
        _time = 0;
    }
}

}  // namespace gateway
