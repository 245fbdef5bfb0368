// The skin of a solid: first coarse triangles out of a grid, then even ones that lie exactly on it.
#include "assets/kit/solid.h"
#include "assets/kit/triangle_net.h"

#include <unordered_map>

namespace assets {
namespace {

// Where the solid crosses the edges of a grid of little pyramids, which leaves no gaps and no doubtful cases.
class FirstSkin {
public:
    FirstSkin(const Solid& solid, float cell, bool half) : _solid(solid), _cell(cell) {
        Box box = solid.box().grown(cell * 1.5f);
        if (half) {
            box.low.x = 0;
        }
        _low = box.low;
        _count = {int(std::ceil(box.size().x / cell)) + 1, int(std::ceil(box.size().y / cell)) + 1,
                  int(std::ceil(box.size().z / cell)) + 1};
        _half = half;
    }

    TriangleNet make() {
        measure();
        for (int z = 0; z + 1 < _count[2]; ++z) {
            for (int y = 0; y + 1 < _count[1]; ++y) {
                for (int x = 0; x + 1 < _count[0]; ++x) {
                    add_cube(x, y, z);
                }
            }
        }
        return std::move(_net);
    }

private:
    int number(int x, int y, int z) const { return (z * _count[1] + y) * _count[0] + x; }

    Vec3 place(int number) const {
        int x = number % _count[0], y = number / _count[0] % _count[1], z = number / _count[0] / _count[1];
        return _low + Vec3{float(x), float(y), float(z)} * _cell;
    }

    void measure() {
        _far.resize(size_t(_count[0]) * size_t(_count[1]) * size_t(_count[2]));
        for (size_t i = 0; i < _far.size(); ++i) {
            float far = _solid(place(int(i)));
            // Never exactly on a corner of the grid, where triangles would have no size.
            _far[i] = std::abs(far) < _cell * 0.02f ? std::copysign(_cell * 0.02f, far) : far;
        }
    }

    void add_cube(int x, int y, int z) {
        std::array<int, 8> corners;
        int inside = 0;
        for (int i = 0; i < 8; ++i) {
            corners[size_t(i)] = number(x + (i & 1), y + (i >> 1 & 1), z + (i >> 2 & 1));
            inside += _far[size_t(corners[size_t(i)])] < 0;
        }
        if (inside == 0 || inside == 8) {
            return;
        }
        // All six share the diagonal from corner 0 to corner 7.
        constexpr int WAY[6][2] = {{1, 3}, {3, 2}, {2, 6}, {6, 4}, {4, 5}, {5, 1}};
        for (auto [a, b] : WAY) {
            add_pyramid({corners[0], corners[size_t(a)], corners[size_t(b)], corners[7]});
        }
    }

    void add_pyramid(const std::array<int, 4>& corners) {
        std::vector<int> in, out;
        for (int corner : corners) {
            (_far[size_t(corner)] < 0 ? in : out).push_back(corner);
        }
        if (in.size() == 1 || out.size() == 1) {
            int alone = in.size() == 1 ? in[0] : out[0];
            const auto& others = in.size() == 1 ? out : in;
            add_triangle(crossing(alone, others[0]), crossing(alone, others[1]), crossing(alone, others[2]), in, out);
        } else if (in.size() == 2) {
            int a = crossing(in[0], out[0]), b = crossing(in[0], out[1]);
            int c = crossing(in[1], out[1]), d = crossing(in[1], out[0]);
            add_triangle(a, b, c, in, out);
            add_triangle(a, c, d, in, out);
        }
    }

    void add_triangle(int a, int b, int c, const std::vector<int>& in, const std::vector<int>& out) {
        auto at = [&](int i) { return _net.places[size_t(i)].at; };
        Vec3 outwards = place(out[0]) - place(in[0]);
        bool right = dot(cross(at(b) - at(a), at(c) - at(a)), outwards) > 0;
        right ? _net.add_triangle(a, b, c) : _net.add_triangle(a, c, b);
    }

    int crossing(int a, int b) {
        auto [known, is_new] = _crossings.try_emplace(uint64_t(std::min(a, b)) << 32 | uint64_t(std::max(a, b)), 0);
        if (is_new) {
            float from = _far[size_t(a)], to = _far[size_t(b)];
            Vec3 at = mix(place(a), place(b), from / (from - to));
            known->second = _net.add_place(at, _half && at.x <= 0);
        }
        return known->second;
    }

    const Solid& _solid;
    float _cell;
    Vec3 _low;
    std::array<int, 3> _count;
    bool _half;
    std::vector<float> _far;
    TriangleNet _net;
    std::unordered_map<uint64_t, int> _crossings;
};

class EvenSkin {
public:
    EvenSkin(const Solid& solid, const SurfaceOptions& options)
        : _solid(solid), _options(options), _step(options.edge * 0.05f) {}

    Shape make() {
        float cell = _options.edge * std::max(0.35f, std::min(0.5f, _options.finest));
        TriangleNet net = FirstSkin(_solid, cell, _options.symmetric).make();
        auto settle = [&](TriangleNet::Place& place) { this->settle(place); };
        std::for_each(net.places.begin(), net.places.end(), settle);
        constexpr int ROUNDS = 8;
        for (int round = 0; round < ROUNDS; ++round) {
            net.split_long_edges(settle);
            net.collapse_short_edges();
            net.flip_edges();
            net.even_out();
            for (TriangleNet::Place& place : net.places) {
                if (!place.around.empty()) {
                    this->settle(place);
                }
            }
        }
        return shape(net);
    }

private:
    Vec3 slope(Vec3 p) const {
        Vec3 sum;
        for (Vec3 d : {Vec3{1, -1, -1}, {-1, -1, 1}, {-1, 1, -1}, {1, 1, 1}}) {
            sum += d * _solid(p + d * _step);
        }
        return sum / (4 * _step);
    }

    // Onto the surface, and asks how dense the net should be there.
    void settle(TriangleNet::Place& place) const {
        Vec3 up;
        for (int i = 0; i < 3; ++i) {
            Vec3 s = slope(place.at);
            float steepness = std::max(dot(s, s), 0.05f);
            Vec3 move = s * (_solid(place.at) / steepness);
            place.at = place.at - move * std::min(1.f, _options.edge / std::max(length(move), 1e-6f));
            if (_options.symmetric) {
                place.at.x = place.on_seam ? 0 : std::max(place.at.x, _step);
            }
            up = normalized(s);
        }
        place.size = _options.edge * std::max(_options.finest, straightness(place.at, up));
        if (_options.finer) {
            place.size *= _options.finer(place.at);
        }
    }

    // 1 where it is flat, less where it turns away within the length of an edge.
    float straightness(Vec3 at, Vec3 up) const {
        constexpr float MOST_BEND = 0.6f;
        Vec3 side = normalized(cross(up, std::abs(up.y) < 0.8f ? Vec3{0, 1, 0} : Vec3{1, 0, 0}));
        float bend = 0;
        for (Vec3 way : {side, cross(up, side)}) {
            Vec3 reach = way * (_options.edge * 0.35f);
            Vec3 a = normalized(slope(at + reach)), b = normalized(slope(at - reach));
            bend = std::max(bend, std::acos(std::clamp(dot(a, b), -1.f, 1.f)) / 0.7f);
        }
        return std::min(1.f, MOST_BEND / std::max(bend, 0.01f));
    }

    Shape shape(const TriangleNet& net) const {
        Shape shape;
        std::vector<int> numbers(net.places.size(), -1);
        for (const auto& t : net.triangles) {
            if (t[0] < 0) {
                continue;
            }
            for (int place : t) {
                if (numbers[size_t(place)] < 0) {
                    numbers[size_t(place)] = shape.add_point(net.places[size_t(place)].at);
                }
            }
            shape.add_face(numbers[size_t(t[0])], numbers[size_t(t[1])], numbers[size_t(t[2])]);
        }
        if (_options.symmetric) {
            shape.mirror();
        }
        return shape.crease(180);
    }

    const Solid& _solid;
    const SurfaceOptions& _options;
    float _step;
};

}  // namespace

Shape surface(const Solid& solid, const SurfaceOptions& options) { return EvenSkin(solid, options).make(); }

}  // namespace assets
