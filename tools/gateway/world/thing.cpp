/*
 * Rounds places for messages, reads them back within bounds, and hands out events and numbers for
 * things.
 */
#include "gateway/world/thing.h"

#include "gateway/world/area.h"

#include <cmath>

namespace gateway {

List triple(Vec3 place) {
    auto rounded = [](float length) { return std::round(double(length) * 100) / 100; };
    return {rounded(place.x), rounded(place.y), rounded(place.z)};
}

Vec3 place_in(const Value& triple) {
    auto length = [&](size_t i) {
        double found = as_real(at(triple, i));
        // clamp would let NaN through, so what is not finite becomes 0 instead.
        return std::isfinite(found) ? float(std::clamp(found, -1e5, 1e5)) : 0.f;
    };
    return {length(0), length(1), length(2)};
}

void Thing::tell(const Value& event) const {
    if (area) {
        area->tell(*this, event);
    }
}

int64_t new_number() {
    static int64_t last = 0;
    // Counts from 1, so 0 names nothing.
    return ++last;
}

}  // namespace gateway
