/*
 * Keeps the heights of a map as a square grid of samples and derives height, normal and steepness
 * from it; the function it was given is called only while the grid is filled. The rest refines a
 * net of triangles: the worst misses wait in a queue, a point is added at the largest, and just
 * the triangles this changed are measured again.
 */
#include "assets/maps/land.h"

#include <queue>

namespace maps {

Land::Land(float reach, const std::function<float(Vec2)>& height)
    : _reach(reach), _side(int(std::ceil(2 * reach / STEP)) + 1) {
    // Samples lie row by row with x running fastest, which height() relies on. A reach of 1300
    // gives 651 of them a side.
    for (int y = 0; y < _side; ++y) {
        for (int x = 0; x < _side; ++x) {
            _heights.push_back(height(Vec2{float(x), float(y)} * STEP - Vec2{reach, reach}));
        }
    }
}

float Land::height(Vec2 at) const {
    Vec2 in = (at + Vec2{_reach, _reach}) / STEP;
    // Stops just short of the last sample, so that the neighbour at x + 1 exists: with 651
    // samples, 649.999 uses 649 and 650. Places beyond the map get the height of its border.
    float most = float(_side) - 1.001f;
    in = {std::clamp(in.x, 0.f, most), std::clamp(in.y, 0.f, most)};
    int x = int(in.x), y = int(in.y);
    auto corner = [&](int i, int j) { return _heights[size_t(y + j) * size_t(_side) + size_t(x + i)]; };
    float u = in.x - float(x), v = in.y - float(y);
    return mix(mix(corner(0, 0), corner(1, 0), u), mix(corner(0, 1), corner(1, 1), u), v);
}

Vec3 Land::normal(Vec2 at) const {
    float east = height(at + Vec2{STEP, 0}) - height(at - Vec2{STEP, 0});
    float south = height(at + Vec2{0, STEP}) - height(at - Vec2{0, STEP});
    // The differences span two steps, 8 units. A rise of 8 towards the east gives (-8, 8, 0),
    // which is 45 degrees.
    return normalized(Vec3{-east, 2 * STEP, -south});
}

float Land::steepness(Vec2 at) const { return degrees(std::acos(std::min(normal(at).y, 1.f))); }

// ---- triangles that follow a height

Net::Place on_net(Vec2 at, float reach) {
    return {int(std::lround((at.x + reach) * NET_SCALE)), int(std::lround((at.y + reach) * NET_SCALE))};
}

Vec2 from_net(Net::Place at, float reach) { return Vec2{float(at.x), float(at.y)} / NET_SCALE - Vec2{reach, reach}; }

namespace {

// The place within a triangle that lies furthest above or below it.
struct Worst {
    float error = 0;  // as a share of what is allowed
    int triangle = -1;
    Net::Triangle then;  // it may have changed since
    Net::Place at;

    // The queue hands out the largest error first. Among equals the lowest triangle goes first,
    // which keeps the result repeatable.
    bool operator<(const Worst& o) const { return error != o.error ? error < o.error : triangle > o.triangle; }
};

class Follower {
public:
    Follower(Net& net, float reach, const std::function<float(Vec2)>& height, const ReliefOptions& options)
        : _net(net), _reach(reach), _height(height), _options(options) {}

    void run() {
        // Only triangles listed in `changed` are measured, so a net must arrive with its triangles
        // still listed there.
        look_again();
        while (!_waiting.empty() && _net.points.size() < _options.most) {
            Worst worst = _waiting.top();
            _waiting.pop();
            // An entry whose triangle has got other corners is out of date and dropped;
            // look_again() has already measured what took its place.
            if (_net.triangles[size_t(worst.triangle)].points == worst.then.points) {
                _net.add(worst.at);
                look_again();
            }
        }
    }

private:
    void look_again() {
        std::sort(_net.changed.begin(), _net.changed.end());
        _net.changed.erase(std::unique(_net.changed.begin(), _net.changed.end()), _net.changed.end());
        for (int triangle : _net.changed) {
            Worst worst = find(triangle);
            if (worst.error > 1) {
                _waiting.push(worst);
            }
        }
        _net.changed.clear();
    }

    Worst find(int triangle) const {
        const Net::Triangle& t = _net.triangles[size_t(triangle)];
        std::array<Vec2, 3> corners;
        std::array<float, 3> heights{};
        Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (size_t i = 0; i < 3; ++i) {
            Vec2 p = corners[i] = from_net(_net.points[size_t(t.points[i])], _reach);
            heights[i] = _height(p);
            low = {std::min(low.x, p.x), std::min(low.y, p.y)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
        Worst worst{.triangle = triangle, .then = t};
        float grain = _options.grain, area = cross(corners[1] - corners[0], corners[2] - corners[0]);
        for (float y = std::ceil(low.y / grain) * grain; y <= high.y; y += grain) {
            for (float x = std::ceil(low.x / grain) * grain; x <= high.x; x += grain) {
                Vec2 p{x, y};
                float a = cross(corners[1] - p, corners[2] - p) / area,
                      b = cross(corners[2] - p, corners[0] - p) / area;
                // Points on or close to an edge are left out, as they would split off slivers. A
                // triangle without a sample inside keeps error 0 and is not split, so the grain
                // also limits how fine the net becomes.
                if (a < 0.01f || b < 0.01f || a + b > 0.99f) {
                    continue;
                }
                float flat = heights[0] * a + heights[1] * b + heights[2] * (1 - a - b);
                float error = std::abs(_height(p) - flat) / _options.error(p);
                if (error > worst.error) {
                    worst.error = error;
                    worst.at = on_net(p, _reach);
                }
            }
        }
        return worst;
    }

    Net& _net;
    float _reach;
    const std::function<float(Vec2)>& _height;
    const ReliefOptions& _options;
    std::priority_queue<Worst> _waiting;
};

}  // namespace

void follow(Net& net, float reach, const std::function<float(Vec2)>& height, const ReliefOptions& options) {
    Follower(net, reach, height, options).run();
}

}  // namespace maps
