// Catmull-Clark: every face becomes as many quads as it has corners, and all points move towards their neighbours.
#include "assets/kit/blends.h"
#include "assets/kit/edges.h"
#include "assets/kit/shape.h"

namespace assets {
namespace {

// Does one round of subdivision, and can be used only once, since make() gives its result away.
// The old shape is only read, so each new place is worked out from old places, whatever the order
// of points. Old points keep their numbers; those for edges and then for faces are added behind
// them.
class Subdivision {
public:
    explicit Subdivision(const Shape& from) : _from(from), _around(from.points.size()) { _result.points = from.points; }

    Shape make() {
        // The order matters: halve() must know how many faces share an edge, move() needs the sums
        // that halve() leaves with both ends, and divide() needs the numbers of the new points.
        gather();
        for (const Face& face : _from.faces) {
            for (int i = 0; i < face.size(); ++i) {
                halve(face.point(i), face.point((i + 1) % face.size()));
            }
        }
        for (size_t i = 0; i < _around.size(); ++i) {
            move(i);
        }
        for (const Face& face : _from.faces) {
            divide(face);
        }
        return std::move(_result);
    }

private:
    struct Edge {
        int half = -1;  // its new point
        int faces = 0;
        Vec3 middles;  // of its faces, in all
    };
    struct Around {
        Vec3 middles, edges, border;
        int faces = 0, edge_count = 0, border_count = 0;
    };

    void gather() {
        for (const Face& face : _from.faces) {
            Vec3 middle = _from.middle(face);
            for (int i = 0; i < face.size(); ++i) {
                Edge& edge = _edges[edge_key(face.point(i), face.point((i + 1) % face.size()))];
                edge.middles += middle;
                ++edge.faces;
                Around& around = _around[size_t(face.point(i))];
                around.middles += middle;
                ++around.faces;
            }
        }
    }

    void halve(int a, int b) {
        Edge& edge = _edges[edge_key(a, b)];
        // Two faces share an inner edge, so it comes by twice; the second time its point is
        // already there.
        if (edge.half >= 0) {
            return;
        }
        edge.half = int(_result.points.size());
        Point half = mix(_from.points[size_t(a)], _from.points[size_t(b)], 0.5f);
        for (int end : {a, b}) {
            Around& around = _around[size_t(end)];
            // The ends get the plain half, before it is pulled towards the faces.
            around.edges += half.at;
            ++around.edge_count;
            // One face alone, or more than two, makes an edge a border.
            if (edge.faces != 2) {
                around.border += half.at;
                ++around.border_count;
            }
        }
        if (edge.faces == 2) {
            // The mean of four places, both ends and both middles: half.at * 2 is the sum of the
            // ends.
            half.at = (half.at * 2 + edge.middles) / 4;
        }
        _result.points.push_back(half);
    }

    void move(size_t point) {
        const Around& around = _around[point];
        Vec3& at = _result.points[point].at;
        auto n = float(around.edge_count);
        // On a border only the border counts, so that its line doesn't depend on the faces beside
        // it. With the point at 4 and the halves at 5 and 7 it moves to (8 + 12) / 4 = 5.
        if (around.border_count == 2) {
            at = (at * 2 + around.border) / 4;
        } else if (around.border_count == 0 && n > 2) {
            // With three edges the old place drops out: the corner (1, 1, 1) of a cube from -1 to
            // 1 has means of 1/3 and 2/3, and each coordinate becomes (1/3 + 4/3) / 3 = 5/9.
            // Points that fit neither case stay where they are.
            at = (around.middles / float(around.faces) + around.edges / n * 2 + at * (n - 3)) / n;
        }
    }

    void divide(const Face& face) {
        int n = face.size();
        const auto& c = face.corners;
        int number = int(_result.points.size());
        // All corners count alike: for a triangle, half of two mixed with a third of the last
        // gives 1/3 each.
        Corner middle = n == 4 ? mix(mix(c[0], c[1], 0.5f, 0), mix(c[2], c[3], 0.5f, 0), 0.5f, number)
                               : mix(mix(c[0], c[1], 0.5f, 0), c[2], 1 / 3.f, number);
        Point point = mix(_from.points[size_t(c[0].point)], _from.points[size_t(c[2].point)], 0.5f);
        point.at = _from.middle(face);
        _result.points.push_back(point);
        auto half = [&](int i) {
            const Corner &a = c[size_t(i % n)], &b = c[size_t((i + 1) % n)];
            return mix(a, b, 0.5f, _edges[edge_key(a.point, b.point)].half);
        };
        for (int i = 0; i < n; ++i) {
            Face part = face;
            // Starts at the old corner and goes on to the half after it, the middle, and the half
            // before it, which keeps the direction of the face. i + n - 1 is the edge before,
            // without going below 0.
            part.corners = {c[size_t(i)], half(i), middle, half(i + n - 1)};
            _result.faces.push_back(part);
        }
    }

    const Shape& _from;
    Shape _result;
    Edges<Edge> _edges;
    std::vector<Around> _around;
};

}  // namespace

// Each round works on the result of the last, so one quad becomes 4, then 16. With 0 times nothing
// changes.
Shape& Shape::subdivide(int times) {
    for (int time = 0; time < times; ++time) {
        *this = Subdivision(*this).make();
    }
    return *this;
}

}  // namespace assets
