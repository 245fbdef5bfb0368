/*
 * Bakes soft shading into a shape by sending rays from near each corner into the half of space
 * that its normal points to. light() is the way in: it measures the corners with Lighting, gathers
 * the values in SmoothCorners so that smooth surfaces show no seams, fills the corners found to be
 * inside of something, and then writes the means back. Measuring has to be finished before the
 * gaps are filled, and the gaps before the means are read.
 */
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
        // Lifted by a ten-thousandth of the box's diagonal, so that the rays do not meet the very
        // face they start from.
        place += normal * _lift;
        float hidden = 0;
        int inside = 0;
        for (Vec3 way : _sky) {
            way = turn.direction(way);
            Rays::Hit hit = _rays.hit(place, way, _options.reach);
            inside += hit.inside;
            if (_options.ground && way.y < 0 && place.y >= 0) {
                // The directions have length 1, so this is the way along the ray to y = 0: from a
                // height of 1 with way.y = -0.5 it is 2. The floor counts only where no face is
                // met before it, and then in place of that face.
                float floor = place.y / -way.y;
                if (floor < _options.reach && (hit.far < 0 || floor < hit.far)) {
                    hidden += GROUND * (1 - floor / _options.reach);
                    continue;
                }
            }
            hidden += hit.far >= 0 ? 1 - hit.far / _options.reach : 0;
        }
        auto rays = float(_sky.size());
        // Rays that meet faces from behind started within a body. With 64 rays it takes 26 such
        // hits; fewer still give a value.
        if (float(inside) > rays * 0.4f) {
            return -1;
        }
        // With the default of 0.3 this is 1 for a normal straight up, 0.85 sideways and 0.7
        // straight down.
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

// Spreads points in a spiral over a disc and lifts them onto a half ball: share is the squared
// distance from the middle, and the height follows from it. Even on the disc means denser around
// the normal, in proportion to the cosine, so a plain mean over the rays already weighs light as a
// surface receives it. The half added to i keeps share below 1.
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

namespace {

// Corners that are smooth with each other get the same light.
class SmoothCorners {
public:
    explicit SmoothCorners(const Shape& shape) : _shape(shape) {
        std::map<std::tuple<int, int, int, int>, size_t> numbers;
        auto normals = shape.corner_normals();
        for (size_t f = 0; f < shape.faces.size(); ++f) {
            auto& of_face = _numbers.emplace_back();
            for (int i = 0; i < shape.faces[f].size(); ++i) {
                Vec3 n = normals[f][size_t(i)] * 100;
                // Corners share a number if they use the same point and their normals agree to
                // about a hundredth. At a hard edge the normals differ, so each side keeps its own
                // light.
                std::tuple key(shape.faces[f].point(i), int(n.x), int(n.y), int(n.z));
                of_face[size_t(i)] = numbers.try_emplace(key, numbers.size()).first->second;
            }
        }
        _sums.resize(numbers.size());
    }

    void add(size_t face, int corner, float light) { _sums[_numbers[face][size_t(corner)]].add(light); }

    // Corners that stick in something have no light, and nobody sees them; but towards them that of their neighbours
    // must not change. They get the mean of what is around them.
    void fill_gaps() {
        constexpr int ROUNDS = 3;
        for (int round = 0; round < ROUNDS; ++round) {
            // New values are collected apart, so the order of the faces has no influence within a
            // round. A corner filled in one round passes its light on in the next.
            std::vector<Sum> found(_sums.size());
            for (size_t f = 0; f < _numbers.size(); ++f) {
                Sum face;
                for (int i = 0; i < _shape.faces[f].size(); ++i) {
                    const Sum& corner = _sums[_numbers[f][size_t(i)]];
                    if (corner.count > 0) {
                        face.add(corner.mean());
                    }
                }
                for (int i = 0; i < _shape.faces[f].size() && face.count > 0; ++i) {
                    found[_numbers[f][size_t(i)]].add(face.mean());
                }
            }
            for (size_t i = 0; i < _sums.size(); ++i) {
                _sums[i] = _sums[i].count > 0 ? _sums[i] : found[i];
            }
        }
    }

    float at(size_t face, int corner, float without) const {
        const Sum& sum = _sums[_numbers[face][size_t(corner)]];
        return sum.count > 0 ? sum.mean() : without;
    }

private:
    struct Sum {
        float light = 0;
        int count = 0;

        void add(float more) {
            light += more;
            ++count;
        }
        float mean() const { return light / float(count); }
    };

    // Only a reference: the shape has to outlive this object and keep its faces as they were
    // numbered.
    const Shape& _shape;
    std::vector<std::array<size_t, 4>> _numbers;  // of each corner of each face
    std::vector<Sum> _sums;
};

}  // namespace

void light(Shape& shape, const LightOptions& options, const Shape& around) {
    Lighting lighting(shape, options, around);
    SmoothCorners corners(shape);
    auto normals = shape.corner_normals();
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        const Face& face = shape.faces[f];
        auto corner = [&](int i) { return shape.points[size_t(face.point(i))].at; };
        for (int i = 0; i < face.size(); ++i) {
            // A bit away from the points, because these often stick in something. Faces with four corners may be bent
            // where they fall into two triangles, so that their middle lies beside them.
            Vec3 middle = (corner(0) + corner(2) + corner(i == 3 ? 3 : 1)) / 3;
            // 15% of the way to the middle of a triangle with this corner: 0, 1, 2 for the first
            // three, 0, 2, 3 for the last one of a quad.
            Vec3 at = mix(corner(i), middle, 0.15f);
            if (float value = lighting.at(at, normals[f][size_t(i)]); value >= 0) {
                corners.add(f, i, value);
            }
        }
    }
    corners.fill_gaps();
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        for (int i = 0; i < shape.faces[f].size(); ++i) {
            // Corners still without light become as dark as an upward face with everything hidden:
            // 0.2 by default.
            shape.faces[f].corners[size_t(i)].light = corners.at(f, i, 1 - options.corners);
        }
    }
}

Color lit(Color color, float light) {
    constexpr Color SHADOW{0.40f, 0.33f, 0.48f};
    return color * mix(SHADOW, Color(), std::clamp(light, 0.f, 1.f));
}

}  // namespace assets
