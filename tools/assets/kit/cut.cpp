// Functions of Shape for the part of it that lies within a solid. Faces are divided along the border.
#include "assets/kit/blends.h"
#include "assets/kit/edges.h"
#include "assets/kit/refine.h"
#include "assets/kit/solid.h"

namespace assets {
namespace {

// Measures the distance of each point in the constructor, then run sorts and divides the faces by
// the signs of these distances. Points added on the way go into the shape and into _far together,
// so that both keep the same numbering.
class Cut {
public:
    Cut(Shape& shape, const Solid& solid) : _shape(shape), _solid(solid) { measure(); }

    // Afterwards no face lies on both sides. Says for each whether it lies within.
    std::vector<bool> run() {
        // divide appends to the shape's faces, so the old ones are taken out before the loop reads
        // them.
        std::vector<Face> old = std::move(_shape.faces);
        _shape.faces.clear();
        for (const Face& face : old) {
            // A border that meets a quad more than twice, as with two opposite corners inside,
            // would leave more than two pieces. Each of its triangles is met at most twice.
            if (face.size() == 3 || crossings(face) <= 2) {
                divide(face);
                continue;
            }
            Face half = face;
            half.corners = {face.corners[0], face.corners[1], face.corners[2], {}};
            divide(half);
            half.corners = {face.corners[0], face.corners[2], face.corners[3], {}};
            divide(half);
        }
        return std::move(_within);
    }

private:
    // Nearer than this share of an edge to one of its ends, the border runs through that end: no slivers.
    static constexpr float NEAR = 0.1f;

    struct Crossing {
        // Below zero until the point has been made, which crossing relies on.
        int point = -1;
        float along = 0;  // the edge, from the end with the lower number
    };

    float far(int point) const { return _far[size_t(point)]; }

    void measure() {
        for (const Point& point : _shape.points) {
            _far.push_back(_solid(point.at));
        }
        // All edges are judged by the untouched distances, so that moving one end to the border
        // does not change the verdict on the next edge.
        std::vector<float> exact = _far;
        for (const Face& face : _shape.faces) {
            for (int i = 0; i < face.size(); ++i) {
                auto a = size_t(face.point(i)), b = size_t(face.point((i + 1) % face.size()));
                if (exact[a] * exact[b] >= 0) {
                    continue;
                }
                // With distances -0.05 and 0.95 the border lies at 0.05 of the edge, so the first
                // end counts as lying on it.
                if (float along = exact[a] / (exact[a] - exact[b]); along < NEAR || along > 1 - NEAR) {
                    _far[along < NEAR ? a : b] = 0;
                }
            }
        }
    }

    int crossings(const Face& face) const {
        int count = 0;
        for (int i = 0; i < face.size(); ++i) {
            // Counts each edge that changes sides and each corner right on the border.
            count += far(face.point(i)) * far(face.point((i + 1) % face.size())) < 0 || far(face.point(i)) == 0;
        }
        return count;
    }

    void divide(const Face& face) {
        std::vector<Corner> inside, outside;
        float lowest = 0, highest = 0;
        for (int i = 0; i < face.size(); ++i) {
            const Corner &a = face.corners[size_t(i)], &b = face.corners[size_t((i + 1) % face.size())];
            lowest = std::min(lowest, far(a.point));
            highest = std::max(highest, far(a.point));
            // A corner at exactly zero goes into both lists, since both pieces touch it.
            if (far(a.point) <= 0) {
                inside.push_back(a);
            }
            if (far(a.point) >= 0) {
                outside.push_back(a);
            }
            if (far(a.point) * far(b.point) < 0) {
                Crossing at = crossing(a.point, b.point);
                // The share runs from the lower number. On the way from point 9 to point 4, a
                // share of 0.3 is 0.7 seen from a.
                inside.push_back(mix(a, b, a.point < b.point ? at.along : 1 - at.along, at.point));
                outside.push_back(inside.back());
            }
        }
        if (lowest < 0 && highest > 0) {
            add(inside, face, true);
            add(outside, face, false);
        } else {
            _shape.faces.push_back(face);
            // With all corners on the border their distances say nothing, so the middle of the
            // face decides.
            _within.push_back(lowest < 0 || (highest == 0 && _solid(_shape.middle(face)) < 0));
        }
    }

    void add(const std::vector<Corner>& corners, const Face& from, bool within) {
        // A fan of quads from the first corner, with a triangle at the end if one corner is left:
        // five corners give 0 1 2 3 and 0 3 4.
        for (size_t i = 1; i + 1 < corners.size(); i += 2) {
            Face part = from;
            part.corners = {corners[0], corners[i], corners[i + 1], i + 2 < corners.size() ? corners[i + 2] : Corner()};
            _shape.faces.push_back(part);
            _within.push_back(within);
        }
    }

    // Both faces beside an edge get the same point.
    const Crossing& crossing(int a, int b) {
        Crossing& known = _crossings[edge_key(a, b)];
        if (known.point < 0) {
            // Sorted by number, so that the result is the same whichever face asks first.
            Point from = _shape.points[size_t(std::min(a, b))], to = _shape.points[size_t(std::max(a, b))];
            known = {int(_shape.points.size()), border(from.at, to.at)};
            _shape.points.push_back(mix(from, to, known.along));
            _far.push_back(0);
        }
        return known;
    }

    float border(Vec3 from, Vec3 to) const {
        bool starts_inside = _solid(from) < 0;
        float low = 0, high = 1;
        for (int i = 0; i < 12; ++i) {
            // low stays on the side of from and high on the other; twelve halvings leave 1/4096 of
            // the edge.
            float half = (low + high) / 2;
            (starts_inside == (_solid(engine::mix(from, to, half)) < 0) ? low : high) = half;
        }
        // The distances in measure only estimate where the border crosses, so the true place may
        // still be too close to an end.
        return std::clamp(low, NEAR, 1 - NEAR);
    }

    Shape& _shape;
    const Solid& _solid;
    std::vector<float> _far;  // how far each point lies outside
    Edges<Crossing> _crossings;
    std::vector<bool> _within;  // for each face
};

std::vector<bool> cut(Shape& shape, const Solid& solid) {
    // Comes before Cut, which measures the points once and would miss later changes.
    refine_along(shape, solid);
    return Cut(shape, solid).run();
}

void keep_only(Shape& shape, const std::vector<bool>& which, bool wanted) {
    std::vector<Face> kept;
    // Entry i must speak of face i, which holds for what cut returns as long as the faces are not
    // touched in between.
    for (size_t i = 0; i < which.size(); ++i) {
        if (which[i] == wanted) {
            kept.push_back(shape.faces[i]);
        }
    }
    shape.faces = std::move(kept);
    shape.drop_loose_points();
}

}  // namespace

Shape& Shape::paint(const Paint& paint, const Solid& within) {
    std::vector<bool> inside = cut(*this, within);
    for (size_t i = 0; i < inside.size(); ++i) {
        faces[i].paint = inside[i] ? paint : faces[i].paint;
    }
    return *this;
}

Shape& Shape::keep(const Solid& within) {
    keep_only(*this, cut(*this, within), true);
    return *this;
}

Shape& Shape::remove(const Solid& within) {
    keep_only(*this, cut(*this, within), false);
    return *this;
}

}  // namespace assets
