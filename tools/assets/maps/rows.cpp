#include "assets/maps/rows.h"

#include "assets/kit/forms.h"
#include "assets/maps/house_parts.h"

namespace maps {

void add_fence(Scenery& map, int piece, const std::vector<Vec2>& corners) {
    constexpr float LENGTH = 12;  // of a piece as it was made
    for (size_t i = 0; i + 1 < corners.size(); ++i) {
        Vec2 from = corners[i], way = corners[i + 1] - from;
        int count = std::max(1, int(std::lround(length(way) / LENGTH)));
        for (int k = 0; k < count; ++k) {
            Vec3 a = map.land.place(from + way * (float(k) / float(count)));
            Vec3 b = map.land.place(from + way * (float(k + 1) / float(count)));
            Vec3 along = (b - a) / LENGTH, across = normalized(cross(along, {0, 1, 0}));
            map.plant(piece, Placement{along, {0, 1, 0}, across, (a + b) / 2});
        }
        Vec2 side = normalized(Vec2{-way.y, way.x}) * 2.5f, end = normalized(way) * 2.5f;
        map.footing.block({from - side - end, from + way - side + end, from + way + side + end, from + side - end});
    }
}

Shape stone_wall(const Land& land, Dice& dice, const std::vector<Vec2>& line, float height) {
    Shape shape;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        Vec2 way = line[i + 1] - line[i];
        float turn = degrees(std::atan2(-way.y, way.x));
        int count = std::max(1, int(length(way) / 7));
        for (int k = 0; k < count; ++k) {
            Vec3 at = land.place(line[i] + way * ((float(k) + 0.5f) / float(count)));
            float tall = height * dice.real(0.9f, 1.15f) + 2, tone = dice.real(0.25f, 0.85f);
            Shape stone =
                box({length(way) / float(count) * dice.real(0.94f, 1.05f), tall, dice.real(3.6f, 4.6f)}, 0.7f);
            stone.turn({dice.real(-3, 3), turn + dice.real(-4, 4), 0}).move(at + Vec3{0, tall / 2 - 2, 0});
            shape.add(stone.paint(colors::STONE).tone([&](Vec3, Vec3) { return tone; }));
        }
    }
    return shape;
}

}  // namespace maps
