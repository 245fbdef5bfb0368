#include "assets/maps/divide.h"

#include "assets/kit/edges.h"

namespace maps {
namespace {

// Cuts every edge that is too long once, and the faces beside it.
class Round {
public:
    Round(Shape& shape, float longest) : _shape(shape), _longest(longest) {}

    // False when there was nothing to cut.
    bool run() {
        bool cut = false;
        std::vector<Face> before = std::move(_shape.faces);
        _shape.faces.clear();
        for (const Face& face : before) {
            std::array<int, 4> halves{-1, -1, -1, -1};
            for (int i = 0; i < face.size(); ++i) {
                halves[size_t(i)] = half(face.point(i), face.point((i + 1) % face.size()));
            }
            int count = int(std::count_if(halves.begin(), halves.end(), [](int point) { return point >= 0; }));
            cut |= count > 0;
            if (count == 0) {
                _shape.faces.push_back(face);
            } else if (face.size() != 4 || !cut_square(face, halves, count)) {
                cut_fan(face, halves);
            }
        }
        return cut;
    }

private:
    // The point in the middle of an edge; -1 when it is short enough.
    int half(int a, int b) {
        if (distance(_shape.points[size_t(a)].at, _shape.points[size_t(b)].at) <= _longest) {
            return -1;
        }
        auto [known, is_new] = _halves.try_emplace(edge_key(a, b), -1);
        if (is_new) {
            known->second = add_middle({a, b});
        }
        return known->second;
    }

    int add_middle(const std::vector<int>& of) {
        Point middle = _shape.points[size_t(of[0])];
        middle.at = {};
        middle.tone = 0;
        for (int point : of) {
            middle.at += _shape.points[size_t(point)].at / float(of.size());
            middle.tone += _shape.points[size_t(point)].tone / float(of.size());
        }
        _shape.points.push_back(middle);
        return int(_shape.points.size()) - 1;
    }

    void add(Face like, std::initializer_list<int> points) {
        like.corners = {};
        size_t i = 0;
        for (int point : points) {
            like.corners[i++].point = point;
        }
        _shape.faces.push_back(like);
    }

    // Into two or four squares again, when opposite edges are cut alike.
    bool cut_square(const Face& face, const std::array<int, 4>& halves, int count) {
        int a = face.point(0), b = face.point(1), c = face.point(2), d = face.point(3);
        auto [ab, bc, cd, da] = halves;
        if (count == 4) {
            int middle = add_middle({a, b, c, d});
            add(face, {a, ab, middle, da});
            add(face, {ab, b, bc, middle});
            add(face, {middle, bc, c, cd});
            add(face, {da, middle, cd, d});
        } else if (count == 2 && ab >= 0 && cd >= 0) {
            add(face, {a, ab, cd, d});
            add(face, {ab, b, c, cd});
        } else if (count == 2 && bc >= 0 && da >= 0) {
            add(face, {a, b, bc, da});
            add(face, {da, bc, c, d});
        } else {
            return false;
        }
        return true;
    }

    // Into triangles around one of the new points.
    void cut_fan(const Face& face, const std::array<int, 4>& halves) {
        std::vector<int> border;
        size_t start = 0;
        for (int i = 0; i < face.size(); ++i) {
            border.push_back(face.point(i));
            if (halves[size_t(i)] >= 0) {
                start = border.size();
                border.push_back(halves[size_t(i)]);
            }
        }
        auto at = [&](size_t i) { return border[(start + i) % border.size()]; };
        for (size_t i = 1; i + 1 < border.size(); ++i) {
            add(face, {at(0), at(i), at(i + 1)});
        }
    }

    Shape& _shape;
    float _longest;
    Edges<int> _halves;
};

}  // namespace

void divide(Shape& shape, float longest) {
    while (Round(shape, longest).run()) {
    }
}

}  // namespace maps
