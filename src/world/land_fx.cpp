#include "world/land_fx.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "world/gates.h"

#include <cmath>

namespace velkor {

void LandFx::begin(std::string_view map_id) {
    for (const Value& row : list(tables().record("data/landeff.json"), lower_case(map_id))) {
        // A name, and a placement in the server's coordinates.
        auto number = [&](size_t place) { return float(as_real(at(row, place + 1))); };
        Vec3 side{number(0), number(1), number(2)};
        constexpr float SMALLEST = 0.01f;
        _places.push_back({.effect = std::string(as_text(at(row, size_t(0)))) + ".egp",
                           .at = Vec3{number(12), number(13), -number(14)},
                           .yaw = std::atan2(number(8), number(10)),
                           .scale = std::max(SMALLEST, length(side))});
    }
    add_gates();
    for (const Place& place : _places) {
        _base.wfx.fx.prepare(place.effect);
    }
}

// A gate without a landmark of its own gets one.
void LandFx::add_gates() {
    constexpr float SAME = 30, ABOVE = 25, ABOVE_GROUND = 0.2f;
    for (const Value& gate : as_list(_base.tables.gates)) {
        if (!Gates::usable(gate)) {
            continue;
        }
        Vec3 middle = (WorldMap::g2v(at(gate, "min")) + WorldMap::g2v(at(gate, "max"))) * 0.5f;
        bool marked = std::ranges::any_of(_places, [middle](const Place& place) {
            return contains(place.effect, "gate") && flat(place.at, middle) < SAME;
        });
        if (marked) {
            continue;
        }
        if (std::optional<float> ground = _map.ground_y(middle.x, middle.z, middle.y + ABOVE)) {
            middle.y = *ground + ABOVE_GROUND;
        }
        _places.push_back({.effect = "world_gate.egp", .at = middle});
    }
}

void LandFx::tick(double seconds) {
    constexpr double PAUSE = 1;
    constexpr float RADIUS[] = {300, 450, 600, 750};
    _wait -= seconds;
    if (_wait > 0 || !_actors.player) {
        return;
    }
    _wait = PAUSE;
    for (Place& place : _places) {
        look_at(place, RADIUS[std::clamp(_base.options.gq, 0, 3)]);
    }
}

void LandFx::look_at(Place& place, float radius) {
    constexpr float FARTHER = 120;
    float far = flat(place.at, _actors.player->position());
    if (place.plays && far > radius + FARTHER) {
        _base.wfx.fx.stop(std::exchange(place.plays, {}));
    } else if (!place.plays && !place.refused && far < radius) {
        FxOptions options{.pos = g2w(place.at), .yaw = place.yaw, .loop = true};
        options.scale = place.scale;
        if (!_base.wfx.fx.has_room(options)) {
            return;  // a fight or a crowd fills the screen, and gates are wanted afterwards too
        }
        place.plays = _base.wfx.play(place.effect, std::move(options));
        place.refused = !place.plays;
    }
}

}  // namespace velkor
