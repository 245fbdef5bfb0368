#include "lobby/way_back.h"

#include "engine/app/app.h"
#include "engine/base/time.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

// Another network, a lift and a lock screen take their time.
constexpr double SECONDS = 60;

}  // namespace

WayBack::WayBack() {
    // Who takes up his phone again has all of that time.
    engine::App::main().came_back.connect(_life, [this] {
        if (_until) {
            _until = now() + SECONDS;
        }
    });
}

bool WayBack::begin(PlayedCharacter whom) {
    constexpr double SHORTEST = 2, LONGEST = 32;  // which makes a minute of pauses
    _holding.cut();
    _pause = std::max(SHORTEST, 2 * _pause);
    if (_pause > LONGEST) {
        _pause = 0;
        take_over();
        return false;
    }
    _whom = std::move(whom);
    _until = now() + SECONDS;
    _is_next = _is_expected = true;
    return true;
}

bool WayBack::try_again() {
    if (!_until || (now() > *_until && !engine::App::main().in_background())) {
        return false;
    }
    _is_next = true;
    return true;
}

bool WayBack::leads_to(const std::string& account) {
    if (account != _whom.account) {
        _is_next = false;
        take_over();
    }
    return _is_next;
}

std::optional<PlayedCharacter> WayBack::take_up() {
    return std::exchange(_is_next, false) ? std::optional(_whom) : std::nullopt;
}

void WayBack::arrive() {
    take_over();
    _is_expected = false;
    _holding.start(see_whether_it_holds());
}

// A map or a channel that breaks the line does so at once; whoever loses it later is on a train.
Task<> WayBack::see_whether_it_holds() {
    constexpr double AT_ONCE = 5;
    co_await seconds(AT_ONCE);
    _pause = 0;
}

bool WayBack::give_up() {
    take_over();
    _is_next = false;
    return std::exchange(_is_expected, false);
}

}  // namespace velkor
