#include "assets/kit/unseen.h"

#include "assets/kit/light.h"

namespace assets {
namespace {

// Nobody looks from closer than this.
constexpr float REACH = 60;
// Above the ground the camera is at least so high.
constexpr float LOWEST_EYE = 14;

class Watchers {
public:
    explicit Watchers(const Shape& shape) : _rays(shape) {
        for (int i = 0; i < WAYS; ++i) {
            float high = 1 - 1.7f * (float(i) + 0.5f) / WAYS, across = std::sqrt(1 - high * high),
                  angle = float(i) * 2.399963f;
            _ways.push_back({std::sin(angle) * across, high, std::cos(angle) * across});
        }
    }

    bool see(Vec3 at, Vec3 normal, float height) const {
        float lowest = -std::clamp((height - LOWEST_EYE) / 50, -0.06f, 0.7f);
        Vec3 from = at + normal * 0.03f;
        return height > -0.5f && std::ranges::any_of(_ways, [&](Vec3 way) {
                   return way.y > lowest && dot(way, normal) > 0.04f && !_rays.blocked(from, way, REACH);
               });
    }

private:
    static constexpr int WAYS = 72;
    Rays _rays;
    std::vector<Vec3> _ways;
};

// Places all over a triangle, closer to each other than what may hide it is wide.
template <class Seen>
bool any_of(Vec3 a, Vec3 b, Vec3 c, Seen seen) {
    constexpr float APART = 1.4f;
    int steps = std::clamp(int(std::max({distance(a, b), distance(b, c), distance(c, a)}) / APART), 2, 12);
    for (int i = 0; i < steps; ++i) {
        for (int k = 0; i + k < steps; ++k) {
            float u = (float(i) + 0.33f) / float(steps), v = (float(k) + 0.33f) / float(steps);
            if (seen(a + (b - a) * u + (c - a) * v)) {
                return true;
            }
        }
    }
    return false;
}

}  // namespace

Shape& drop_unseen(Shape& shape, const std::function<float(Vec3 at)>& above) {
    Watchers watchers(shape);
    std::erase_if(shape.faces, [&](const Face& face) {
        Vec3 normal = shape.normal(face);
        auto at = [&](int i) { return shape.points[size_t(face.point(i))].at; };
        auto seen = [&](Vec3 place) { return watchers.see(place, normal, above ? above(place) : place.y); };
        return !any_of(at(0), at(1), at(2), seen) && (face.size() == 3 || !any_of(at(0), at(2), at(3), seen));
    });
    return shape.drop_loose_points();
}

}  // namespace assets
