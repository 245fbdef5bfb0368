#include "assets/kit/light.h"

#include <map>
#include <tuple>

namespace assets {
namespace {

class Lighting {
public:
    Lighting(const Shape& shape, const LightOptions& options, const Shape& around)
        : _rays(Shape(shape).add(around)),
          _options(options),
          _sky(sky_directions({0, 1, 0}, options.rays)),
          _lift(length(shape.box().size()) * 1e-4f) {}

    // How much light falls onto a place; negative when it lies inside of something.
    float at(Vec3 place, Vec3 normal) const {
        Placement turn = Placement::turned(Quat::between({0, 1, 0}, normal));
        place += normal * _lift;
        float hidden = 0;
        int inside = 0;
        for (Vec3 way : _sky) {
            way = turn.direction(way);
            Rays::Hit hit = _rays.hit(place, way, _options.reach);
            inside += hit.inside;
            if (_options.ground && way.y < 0 && place.y >= 0) {
                float floor = place.y / -way.y;
                if (floor < _options.reach && (hit.far < 0 || floor < hit.far)) {
                    hidden += GROUND * (1 - floor / _options.reach);
                    continue;
                }
            }
            hidden += hit.far >= 0 ? 1 - hit.far / _options.reach : 0;
        }
        auto rays = float(_sky.size());
        if (float(inside) > rays * 0.4f) {
            return -1;
        }
        float above = 1 - _options.from_above * (0.5f - 0.5f * normal.y);
        return (1 - _options.corners * hidden / rays) * above;
    }

private:
    static constexpr float GROUND = 0.6f;  // it throws some light back

    Rays _rays;
    LightOptions _options;
    std::vector<Vec3> _sky;
    float _lift;
};

}  // namespace

std::vector<Vec3> sky_directions(Vec3 normal, int count) {
    Placement turn = Placement::turned(Quat::between({0, 1, 0}, normalized(normal)));
    std::vector<Vec3> result;
    for (int i = 0; i < count; ++i) {
        constexpr float GOLDEN = 2.399963f;
        float share = (float(i) + 0.5f) / float(count), across = std::sqrt(share), angle = float(i) * GOLDEN;
        result.push_back(turn.direction({std::sin(angle) * across, std::sqrt(1 - share), std::cos(angle) * across}));
    }
    return result;
}

void light(Shape& shape, const LightOptions& options, const Shape& around) {
    struct Sum {
        float light = 0;
        int count = 0;
    };
    // Corners that are smooth with each other get the same light. It is measured a bit towards the middle of each face,
    // because the points themselves often stick in something.
    std::map<std::tuple<int, int, int, int>, Sum> sums;
    auto normals = shape.corner_normals();
    auto key = [&](size_t face, int corner) {
        Vec3 n = normals[face][size_t(corner)] * 100;
        return std::tuple(shape.faces[face].point(corner), int(n.x), int(n.y), int(n.z));
    };
    Lighting lighting(shape, options, around);
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        const Face& face = shape.faces[f];
        Vec3 middle = shape.middle(face);
        for (int i = 0; i < face.size(); ++i) {
            Vec3 at = mix(shape.points[size_t(face.point(i))].at, middle, 0.15f);
            float value = lighting.at(at, normals[f][size_t(i)]);
            Sum& sum = sums[key(f, i)];
            if (value >= 0) {
                sum.light += value;
                ++sum.count;
            }
        }
    }
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        for (int i = 0; i < shape.faces[f].size(); ++i) {
            const Sum& sum = sums[key(f, i)];
            shape.faces[f].corners[size_t(i)].light =
                sum.count > 0 ? sum.light / float(sum.count) : 1 - options.corners;
        }
    }
}

Color lit(Color color, float light) {
    constexpr Color SHADOW{0.40f, 0.33f, 0.48f};
    return color * mix(SHADOW, Color(), std::clamp(light, 0.f, 1.f));
}

}  // namespace assets
