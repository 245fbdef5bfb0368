// Smooth lines.
#include "assets/kit/forms.h"

namespace assets {
namespace {

// Through b and c; a and d say from where and whereto. Rounds corners without loops or overshooting.
Vec3 between(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t) {
    // The root of the distance keeps short spans beside long ones from overshooting. The lower
    // limit avoids a division by zero where two points coincide.
    auto gap = [](Vec3 from, Vec3 to) { return std::max(std::sqrt(distance(from, to)), 1e-4f); };
    float t0 = 0, t1 = t0 + gap(a, b), t2 = t1 + gap(b, c), t3 = t2 + gap(c, d);
    float x = mix(t1, t2, t);
    auto part = [x](Vec3 from, Vec3 to, float low, float high) { return mix(from, to, (x - low) / (high - low)); };
    Vec3 ab = part(a, b, t0, t1), bc = part(b, c, t1, t2), cd = part(c, d, t2, t3);
    // Blends neighbouring lines twice over, so that t = 0 gives exactly b and t = 1 exactly c.
    return part(part(ab, bc, t0, t2), part(bc, cd, t1, t3), t1, t2);
}

// Points at equal distances along a line.
std::vector<Vec3> evenly(const std::vector<Vec3>& line, int pieces) {
    // Length of the line up to each of its points.
    std::vector<float> way{0};
    for (size_t i = 1; i < line.size(); ++i) {
        way.push_back(way.back() + distance(line[i - 1], line[i]));
    }
    std::vector<Vec3> result;
    size_t at = 1;
    for (int i = 0; i <= pieces; ++i) {
        float want = way.back() * float(i) / float(pieces);
        // The wanted length only grows, so the search goes on from where it stopped. Pieces must
        // be at least 1.
        while (at + 1 < line.size() && way[at] < want) {
            ++at;
        }
        float span = std::max(way[at] - way[at - 1], 1e-6f);
        result.push_back(mix(line[at - 1], line[at], std::clamp((want - way[at - 1]) / span, 0.f, 1.f)));
    }
    return result;
}

}  // namespace

// An open curve gives pieces + 1 points and needs at least two to go through; a closed one gives
// just as many points as pieces.
std::vector<Vec3> curve(const std::vector<Vec3>& through, int pieces, bool closed) {
    constexpr int FINE = 24;
    int count = int(through.size());
    auto point = [&](int i) {
        if (closed) {
            return through[size_t((i + count) % count)];
        }
        if (i < 0) {
            // Before the first point and after the last one the neighbour is mirrored, as each
            // span needs a point on either side.
            return through[0] * 2 - through[1];
        }
        return i < count ? through[size_t(i)] : through[size_t(count - 1)] * 2 - through[size_t(count - 2)];
    };
    int spans = closed ? count : count - 1;
    std::vector<Vec3> line{through[0]};
    for (int i = 0; i < spans; ++i) {
        for (int k = 1; k <= FINE; ++k) {
            line.push_back(between(point(i - 1), point(i), point(i + 1), point(i + 2), float(k) / FINE));
        }
    }
    std::vector<Vec3> result = evenly(line, pieces);
    if (closed) {
        // The last point of a closed line is the first one again.
        result.pop_back();
    }
    return result;
}

std::vector<Vec2> curve(const std::vector<Vec2>& through, int pieces, bool closed) {
    std::vector<Vec3> line;
    line.reserve(through.size());
    for (Vec2 p : through) {
        line.push_back({p.x, p.y, 0});
    }
    std::vector<Vec2> result;
    for (Vec3 p : curve(line, pieces, closed)) {
        result.push_back({p.x, p.y});
    }
    return result;
}

float spread(const std::vector<float>& values, float along) {
    // Three values at 0.75 give 1.5, halfway between the second and the third. The list must not
    // be empty.
    float at = std::clamp(along, 0.f, 1.f) * float(values.size() - 1);
    auto low = size_t(at);
    return low + 1 < values.size() ? mix(values[low], values[low + 1], at - float(low)) : values.back();
}

}  // namespace assets
