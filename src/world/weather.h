// Rain, snow and falling leaves around the player. Which of them a map may have stands in data/weather.json; whether
// they fall at present the server says, and the player may switch all of it off.
//
//     Weather::hear({{"t", "weather"}, {"w", Weather::RAIN}});     // for this map and for all that follow
//     Weather::set_enabled(settings.weather);
//
// What falls is made when it is first needed, and then kept.
#pragma once

#include "engine/scene/particles.h"
#include "world/world_base.h"

#include <array>

namespace velkor {

class Weather : public Node3D {
public:
    // As the server counts them.
    enum Kind { RAIN = 1, SNOW = 2, LEAVES = 4 };

    // For the map in the world's record.
    explicit Weather(const WorldBase& base);

    // "weather" holds everywhere, "mapweather" on single maps. Both stay, whether or not there is a world.
    static void hear(const Value& message);
    static void set_enabled(bool on);

    bool falls(Kind kind) const;
    // Hangs above this point from now on. Nothing falls before the first call.
    void follow(Vec3 center);

private:
    static constexpr std::array KINDS{RAIN, SNOW, LEAVES};

    void refresh();
    int64_t wanted() const;

    const WorldBase& _base;
    int64_t _allowed;
    std::array<Ref<ParticleSource>, KINDS.size()> _sources;
};

}  // namespace velkor
