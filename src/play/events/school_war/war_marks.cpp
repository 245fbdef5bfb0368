// On the small map, while the schools fight for the power plant: its stones in the colours of those who hold them, and
// where the others of the own school are.
#include "core/current_world.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/map_marks.h"
#include "play/events/school_war/base_war.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

const MapMarks MARKS{[](GameHost& game) {
    constexpr double FRESH = 5;  // seconds for which the others are about where they were
    const auto& war = game.part<BaseWar>();
    const World* world = game.now.shown();
    std::vector<MapMark> marks;
    if (!world || !war.here()) {
        return marks;
    }
    auto add = [&](Vec3 place, float size, Color color) {
        marks.push_back(
            {.place = world->map.scene_point({place.x, place.y, place.z}), .color = color, .size = size, .ring = true});
    };
    if (unix_time() < war.allies_at + FRESH) {
        for (Vec3 ally : war.allies) {
            add(ally, 2.2f, "#7dff7a"_color);
        }
    }
    for (const BaseWar::Stone& stone : war.stones) {
        if (stone.place) {
            bool is_held = stone.owner < SCHOOLS.size();
            add(*stone.place, 5, is_held ? color_of(SCHOOLS[stone.owner].color) : "#d8d8d8"_color);
        }
    }
    return marks;
}};

}  // namespace
}  // namespace velkor
