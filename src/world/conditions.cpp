#include "world/conditions.h"

#include <algorithm>
#include <array>

namespace velkor {

void Conditions::suffer(int64_t blow, double v1, double v2, double seconds) {
    if (blow < DAZED || blow > WEARY) {
        return;
    }
    double end = std::max(now() + seconds, blow == STUNNED ? stunned_until() : 0);
    if (blow <= FROZEN) {
        _blows.clear();
    }
    _blows[blow] = {v1, v2, end};
}

const Conditions::Suffered* Conditions::running(int64_t blow) const {
    auto found = _blows.find(blow);
    return found != _blows.end() && found->second.until > now() ? &found->second : nullptr;
}

double Conditions::until(int64_t blow) const {
    const Suffered* suffered = running(blow);
    return suffered ? suffered->until : 0;
}

double Conditions::state_rate() const {
    if (stunned()) {
        return 0;
    }
    double rate = 1;
    for (Blow blow : {DAZED, STONE, FROZEN}) {
        const Suffered* suffered = running(blow);
        rate += suffered ? suffered->v1 : 0;
    }
    return rate;
}

double Conditions::more_delay() const {
    const Suffered* dazed = running(DAZED);
    return dazed ? dazed->v2 : 0;
}

double Bonus::move_rate(bool riding) const {
    constexpr std::array<int64_t, 4> ON_FOOT{1, 2, 9, 10};
    bool counts = !riding || std::ranges::find(ON_FOOT, qkind) == ON_FOOT.end();
    return counts && now() < qspeed_until ? qspeed : 0;
}

}  // namespace velkor
