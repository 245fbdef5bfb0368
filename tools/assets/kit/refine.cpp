/*
 * Splits the edges of a shape near the border of a solid where that border bends, and rebuilds the
 * faces around them. Each pass measures the solid at the points, decides about every edge and then
 * divides the faces. Faces that share an edge also share the decision and the new point, so no
 * gaps open between them.
 */
#include "assets/kit/refine.h"

#include "assets/kit/blends.h"
#include "assets/kit/edges.h"

namespace assets {
namespace {

class Refinement {
public:
    Refinement(Shape& shape, const Solid& solid) : _shape(shape), _solid(solid) {}

    // False when nothing was too coarse.
    bool run() {
        for (const Point& point : _shape.points) {
            _far.push_back(_solid(point.at));
        }
        // A copy, since the shape's own list is emptied and refilled below.
        std::vector<Face> old = _shape.faces;
        bool any = false;
        for (const Face& face : old) {
            for (int i = 0; i < face.size(); ++i) {
                // The |= calls half even when something was already found, and it must: divide
                // expects an entry for every edge.
                any |= half(face.point(i), face.point((i + 1) % face.size())) >= 0;
            }
        }
        _shape.faces.clear();
        for (const Face& face : old) {
            divide(face);
        }
        return any;
    }

private:
    // The new point in the middle of an edge; -1 when it stays whole.
    int half(int a, int b) {
        // The key is the same in both directions, so the second face at an edge finds what the
        // first one decided.
        auto [known, is_new] = _halves.try_emplace(edge_key(a, b), -1);
        if (is_new && is_coarse(a, b)) {
            known->second = int(_shape.points.size());
            Point between = mix(_shape.points[size_t(a)], _shape.points[size_t(b)], 0.5f);
            _shape.points.push_back(between);
        }
        return known->second;
    }

    // The border comes near the middle, and not where one would expect it from the ends.
    bool is_coarse(int a, int b) const {
        Vec3 from = _shape.points[size_t(a)].at, to = _shape.points[size_t(b)].at;
        float far = _solid((from + to) / 2), expected = (_far[size_t(a)] + _far[size_t(b)]) / 2;
        float long_side = distance(from, to);
        // For an edge of length 1 with -0.5 and 0.5 at its ends, 0 is expected in the middle. A
        // measured 0.05 leaves it whole, 0.1 halves it.
        return std::abs(far) < long_side * 0.6f && std::abs(far - expected) > long_side * 0.07f;
    }

    void divide(const Face& face) {
        if (face.size() == 4) {
            bool whole = true;
            for (int i = 0; i < 4; ++i) {
                whole &= _halves.at(edge_key(face.point(i), face.point((i + 1) % 4))) < 0;
            }
            if (whole) {
                _shape.faces.push_back(face);
                return;
            }
            // The diagonal is no edge of this face and may lack an entry. Without the -1, the
            // lookup in add would create a 0 and take point 0 for its middle.
            _halves.try_emplace(edge_key(face.point(0), face.point(2)), -1);
            add(face, face.corners[0], face.corners[1], face.corners[2]);
            add(face, face.corners[0], face.corners[2], face.corners[3]);
        } else {
            add(face, face.corners[0], face.corners[1], face.corners[2]);
        }
    }

    // One triangle, or the two, three or four that its divided sides make of it.
    void add(const Face& from, const Corner& a, const Corner& b, const Corner& c) {
        int ab = _halves[edge_key(a.point, b.point)], bc = _halves[edge_key(b.point, c.point)],
            ca = _halves[edge_key(c.point, a.point)];
        int count = (ab >= 0) + (bc >= 0) + (ca >= 0);
        if (count == 0) {
            push(from, a, b, c);
        } else if (ab < 0 || (count == 2 && ca < 0)) {
            // Passing the corners on in a circle keeps the face's direction. If ca alone is
            // divided, two rounds bring it to the place of ab.
            add(from, b, c, a);  // until the divided sides come first: ab, or ab and ca
        } else if (count == 1) {
            Corner half = mix(a, b, 0.5f, ab);
            push(from, a, half, c);
            push(from, half, b, c);
        } else {
            Corner one = mix(a, b, 0.5f, ab), other = mix(c, a, 0.5f, ca);
            push(from, a, one, other);
            if (count == 3) {
                Corner third = mix(b, c, 0.5f, bc);
                push(from, one, b, third);
                push(from, other, third, c);
                push(from, one, third, other);
            } else {
                // The four-sided rest is cut from one to c. That cut lies inside the triangle, so
                // neighbours needn't know of it.
                push(from, one, b, c);
                push(from, one, c, other);
            }
        }
    }

    void push(const Face& from, const Corner& a, const Corner& b, const Corner& c) {
        Face part = from;
        // Paint and crease come from the old face; the empty fourth corner makes it a triangle.
        part.corners = {a, b, c, {}};
        _shape.faces.push_back(part);
    }

    Shape& _shape;
    const Solid& _solid;
    std::vector<float> _far;
    Edges<int> _halves;
};

}  // namespace

void refine_along(Shape& shape, const Solid& solid) {
    constexpr int MOST = 3;
    // Each pass needs a new Refinement, because its measurements and halves belong to the points
    // and edges of that pass. Three passes cut an edge into eight pieces at most.
    for (int time = 0; time < MOST && Refinement(shape, solid).run(); ++time) {
    }
}

}  // namespace assets
