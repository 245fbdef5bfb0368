/*
 * Builds, joins, bends and questions meshes of numbered points and faces with three or four
 * corners. Faces know their points by number alone, so every step that drops, merges or appends
 * points must also renumber corners. The order of a face's corners decides which way its normal
 * points, and steps that mirror the shape turn that order round to keep it facing outwards. Steps
 * that go by normals work them out before they change a point. Changes happen in place and return
 * the shape, so that calls can be chained.
 */
#include "assets/kit/shape.h"

#include "assets/kit/edges.h"

#include <map>
#include <numeric>
#include <tuple>

namespace assets {
namespace {

// Its length is twice the area.
Vec3 wide_normal(const Shape& shape, const Face& face) {
    auto at = [&](int corner) { return shape.points[size_t(face.point(corner))].at; };
    // For four corners the cross product of the diagonals also has twice the area, and gives a
    // mean direction when the face isn't flat. A unit square has the diagonals (1, 1) and (-1, 1),
    // which give 2.
    return face.size() == 3 ? cross(at(1) - at(0), at(2) - at(0)) : cross(at(2) - at(0), at(3) - at(1));
}

float angle_at(const Shape& shape, const Face& face, int corner) {
    int n = face.size();
    Vec3 here = shape.points[size_t(face.point(corner))].at;
    Vec3 a = normalized(shape.points[size_t(face.point((corner + 1) % n))].at - here);
    Vec3 b = normalized(shape.points[size_t(face.point((corner + n - 1) % n))].at - here);
    // Rounding can push the product of two unit vectors just past 1, where acos is undefined.
    return std::acos(std::clamp(dot(a, b), -1.f, 1.f));
}

// Reverses just the corners in use, so that the empty fourth one of a triangle stays last.
void turn_round(Face& face) { std::reverse(face.corners.begin(), face.corners.begin() + face.size()); }

// Drops corners that have become the same; false when less than a triangle remains.
bool tidy(Face& face) {
    std::array<Corner, 4> kept;
    int count = 0;
    for (int i = 0; i < face.size(); ++i) {
        // Of equal corners in a row the last is kept: 5, 5, 7, 9 becomes the triangle 5, 7, 9.
        // Comparing with the next corner in a circle catches the last and the first too.
        if (face.point(i) != face.point((i + 1) % face.size())) {
            kept[size_t(count++)] = face.corners[size_t(i)];
        }
    }
    face.corners = kept;
    // Four corners with the same point at opposite ends are a face folded onto itself, which has
    // no use as a surface.
    return count == 4 ? face.point(0) != face.point(2) && face.point(1) != face.point(3) : count == 3;
}

// A face that meets others at a point.
struct Around {
    size_t face;
    int corner;
    int group;  // equal for those that look like one surface
};

// Whether two faces around the same point are neighbours, with an edge between them that doesn't show.
bool smooth(const std::vector<Face>& faces, const std::vector<Vec3>& normals, const Around& a, const Around& b) {
    const Face &one = faces[a.face], &two = faces[b.face];
    int n = one.size(), m = two.size();
    int next = one.point((a.corner + 1) % n), last = one.point((a.corner + n - 1) % n);
    // Two faces that wind the same way run along their common edge in opposite directions, so the
    // next point of one is the last point of the other.
    bool neighbours = next == two.point((b.corner + m - 1) % m) || last == two.point((b.corner + 1) % m);
    float same = dot(normalized(normals[a.face]), normalized(normals[b.face]));
    // The smaller crease decides: at an angle of 45 degrees, creases of 30 and 60 leave the edge
    // visible.
    return neighbours && degrees(std::acos(std::clamp(same, -1.f, 1.f))) <= std::min(one.crease, two.crease);
}

void join_smooth(const std::vector<Face>& faces, const std::vector<Vec3>& normals, std::vector<Around>& list) {
    for (size_t a = 0; a < list.size(); ++a) {
        for (size_t b = a + 1; b < list.size(); ++b) {
            int from = list[b].group, to = list[a].group;
            if (from == to || !smooth(faces, normals, list[a], list[b])) {
                continue;
            }
            // The whole group changes over, not just one face. So faces can be joined through
            // those between them, even when the first and the last meet at a steep angle.
            for (Around& one : list) {
                one.group = one.group == from ? to : one.group;
            }
        }
    }
}

}  // namespace

// ---- by hand

int Shape::add_point(Vec3 at, float tone) {
    points.push_back({.at = at, .tone = tone, .weights = {}});
    return int(points.size()) - 1;
}

Face& Shape::add_face(int a, int b, int c, int d) {
    // The returned reference holds until the next face is added, as the list may then move.
    Face& face = faces.emplace_back();
    face.corners[0].point = a;
    face.corners[1].point = b;
    face.corners[2].point = c;
    face.corners[3].point = d;
    return face;
}

// ---- joining

Shape& Shape::add(const Shape& other) {
    // Numbers of the other shape are shifted by the points already here: after 8 points its point
    // 3 becomes 11. The loop below shifts just the corners in use.
    int first = int(points.size());
    size_t first_face = faces.size();
    points.insert(points.end(), other.points.begin(), other.points.end());
    faces.insert(faces.end(), other.faces.begin(), other.faces.end());
    for (size_t i = first_face; i < faces.size(); ++i) {
        for (int k = 0; k < faces[i].size(); ++k) {
            faces[i].corners[size_t(k)].point += first;
        }
    }
    return *this;
}

Shape& Shape::add(const Shape& other, const Placement& at) { return add(Shape(other).place(at)); }

// Merges points that lie within the given distance, which must be above 0. The first point at a
// place stays, with its tone and weights, and later ones give way to it.
Shape& Shape::weld(float within) {
    using Place = std::tuple<int, int, int>;
    std::map<Place, std::vector<int>> near;
    std::vector<int> now(points.size());
    std::vector<Point> kept;
    auto place = [&](Vec3 p) {
        // Cells are as wide as the reach, so whatever is near enough lies in the same cell or one
        // of the 26 around it. With 0.1, places at 0.25 and 0.34 fall into cells 2 and 3 and still
        // find each other.
        return Place{int(std::floor(p.x / within)), int(std::floor(p.y / within)), int(std::floor(p.z / within))};
    };
    auto find = [&](Vec3 p) {
        auto [x, y, z] = place(p);
        for (int i = 0; i < 27; ++i) {
            auto there = near.find({x + i % 3 - 1, y + i / 3 % 3 - 1, z + i / 9 - 1});
            for (int k : there == near.end() ? std::vector<int>() : there->second) {
                // Comparing with kept points alone stops a chain from creeping together. With a
                // reach of 0.1, a point at 0.08 joins the one at 0, but 0.16 is kept.
                if (distance(kept[size_t(k)].at, p) <= within) {
                    return k;
                }
            }
        }
        return -1;
    };
    for (size_t i = 0; i < points.size(); ++i) {
        now[i] = find(points[i].at);
        if (now[i] < 0) {
            now[i] = int(kept.size());
            near[place(points[i].at)].push_back(now[i]);
            kept.push_back(points[i]);
        }
    }
    points = std::move(kept);
    std::erase_if(faces, [&](Face& face) {
        for (int i = 0; i < face.size(); ++i) {
            face.corners[size_t(i)].point = now[size_t(face.point(i))];
        }
        // Merging can make corners of a face equal, and what is less than a triangle goes.
        return !tidy(face);
    });
    return *this;
}

// Adds the other half across x = 0. Tone and weights are copied as they are, so the new half hangs
// on the same bones; the mirror that takes a rig changes those over.
Shape& Shape::mirror() {
    constexpr float SEAM = 0.001f;
    auto on_seam = [&](int point) { return std::abs(points[size_t(point)].at.x) < SEAM; };
    // A face lying wholly in the middle plane would end up as a wall inside the finished shape,
    // and twice.
    std::erase_if(faces, [&](const Face& face) {
        return on_seam(face.point(0)) && on_seam(face.point(1)) && on_seam(face.point(2)) &&
               (face.size() == 3 || on_seam(face.point(3)));
    });
    std::vector<int> twins(points.size());
    size_t count = points.size(), face_count = faces.size();
    for (size_t i = 0; i < count; ++i) {
        if (on_seam(int(i))) {
            // Put exactly on the plane, the point can serve both halves, and the seam stays
            // closed.
            points[i].at.x = 0;
            twins[i] = int(i);
            continue;
        }
        twins[i] = int(points.size());
        Point twin = points[i];
        twin.at.x = -twin.at.x;
        points.push_back(twin);
    }
    for (size_t i = 0; i < face_count; ++i) {
        Face face = faces[i];
        for (int k = 0; k < face.size(); ++k) {
            face.corners[size_t(k)].point = twins[size_t(face.point(k))];
        }
        // Mirroring alone would leave the new faces looking inwards.
        turn_round(face);
        faces.push_back(face);
    }
    return *this;
}

// ---- placing

Shape& Shape::place(const Placement& at) {
    form([&](Vec3 p) { return at * p; });
    // A negative determinant means that the placement mirrors, as a scale of {-1, 1, 1} does, so
    // the corners are turned round to match.
    return at.determinant() < 0 ? flip() : *this;
}

Shape& Shape::move(Vec3 by) { return place(Placement::moved(by)); }
Shape& Shape::turn(Vec3 by) { return place(Placement::turned(Vec3{radians(by.x), radians(by.y), radians(by.z)})); }
Shape& Shape::scale(Vec3 by) { return place(Placement::sized(by)); }

// ---- forming

Shape& Shape::form(const std::function<Vec3(Vec3)>& to) {
    for (Point& point : points) {
        point.at = to(point.at);
    }
    return *this;
}

Shape& Shape::push(const std::function<float(Vec3 at, Vec3 normal)>& by) {
    // Taken before the first point moves, so the result doesn't depend on the order of the points.
    std::vector<Vec3> directions = normals();
    for (size_t i = 0; i < points.size(); ++i) {
        points[i].at += directions[i] * by(points[i].at, directions[i]);
    }
    return *this;
}

// Equal places move equally, so that pieces which only touch don't come apart.
Shape& Shape::rough(float strength, float size, uint32_t seed) {
    return form([=](Vec3 p) {
        Vec3 at = p / size;
        // Three seeds in a row make x, y and z independent of each other. Seeds that lie next to
        // each other share patterns: what moves y for seed 7 moves x for seed 8. A larger size
        // makes broader bumps.
        return p + Vec3{noise(at, seed), noise(at, seed + 1), noise(at, seed + 2)} * strength;
    });
}

Shape& Shape::flip() {
    for (Face& face : faces) {
        turn_round(face);
    }
    return *this;
}

Shape& Shape::remove(const std::function<bool(Vec3 middle, Vec3 normal)>& which) {
    std::erase_if(faces, [&](const Face& face) { return which(middle(face), normal(face)); });
    return drop_loose_points();
}

Shape& Shape::drop_loose_points() {
    // -1 stands for a point no face has asked for yet. Points are numbered anew in the order in
    // which faces use them, so numbers noted earlier are no longer valid.
    std::vector<int> now(points.size(), -1);
    std::vector<Point> kept;
    for (Face& face : faces) {
        for (int i = 0; i < face.size(); ++i) {
            int& point = face.corners[size_t(i)].point;
            if (now[size_t(point)] < 0) {
                now[size_t(point)] = int(kept.size());
                kept.push_back(points[size_t(point)]);
            }
            point = now[size_t(point)];
        }
    }
    points = std::move(kept);
    return *this;
}

// Gives a sheet a second skin, moved by this much against its normals and facing the other way,
// and closes the open borders between the two.
Shape& Shape::thicken(float by) {
    Shape inner = *this;
    inner.push([&](Vec3, Vec3) { return -by; }).flip();
    int second = int(points.size());
    Edges<int> sides;
    for (const Face& face : faces) {
        for (int i = 0; i < face.size(); ++i) {
            // An edge met once is an open border and gets a rim. A closed shape has none and ends
            // up as two separate skins.
            ++sides[edge_key(face.point(i), face.point((i + 1) % face.size()))];
        }
    }
    // Counted before the inner skin is added, so that neither its faces nor the new rims are gone
    // through below.
    size_t count = faces.size();
    add(inner);
    for (size_t f = 0; f < count; ++f) {
        for (int i = 0; i < faces[f].size(); ++i) {
            Corner a = faces[f].corners[size_t(i)], b = faces[f].corners[size_t((i + 1) % faces[f].size())];
            if (sides[edge_key(a.point, b.point)] == 1) {
                Face rim = faces[f];
                // Runs from b to a, against the outer face, and back along the inner skin, so the
                // rim winds like its neighbours on both sides. Being a copy of the outer face, it
                // keeps that face's paint and crease.
                rim.corners = {b, a, a, b};
                rim.corners[2].point += second;
                rim.corners[3].point += second;
                faces.push_back(rim);
            }
        }
    }
    return *this;
}

// ---- edges and colours

Shape& Shape::crease(float degrees) {
    for (Face& face : faces) {
        face.crease = degrees;
    }
    return *this;
}

Shape& Shape::paint(const Paint& paint) {
    for (Face& face : faces) {
        face.paint = paint;
    }
    return *this;
}

Shape& Shape::tone(const std::function<float(Vec3 at, Vec3 normal)>& tone) {
    std::vector<Vec3> directions = normals();
    for (size_t i = 0; i < points.size(); ++i) {
        points[i].tone = std::clamp(tone(points[i].at, directions[i]), 0.f, 1.f);
    }
    return *this;
}

Shape& Shape::tone_along(Vec3 from, Vec3 to) {
    Vec3 way = to - from;
    for (Point& point : points) {
        // The share of the way covered: from y = 2 to y = 6, a point at y = 3 gets 4 / 16 = 0.25.
        // Points beyond the ends get 0 or 1. The two ends must differ, or the division has nothing
        // to divide by.
        point.tone = std::clamp(dot(point.at - from, way) / dot(way, way), 0.f, 1.f);
    }
    return *this;
}

// ---- questions

Box Shape::box() const {
    Box box;
    for (const Point& point : points) {
        box.add(point.at);
    }
    return box;
}

Vec3 Shape::middle(const Face& face) const {
    Vec3 sum;
    for (int i = 0; i < face.size(); ++i) {
        sum += points[size_t(face.point(i))].at;
    }
    return sum / float(face.size());
}

Vec3 Shape::normal(const Face& face) const { return normalized(wide_normal(*this, face)); }

// Large faces count for more, so that they look flat beside their bevels.
std::vector<Vec3> Shape::normals() const {
    std::vector<Vec3> result(points.size());
    for (const Face& face : faces) {
        Vec3 wide = wide_normal(*this, face);
        for (int i = 0; i < face.size(); ++i) {
            // Weighted by area and by the angle the face takes up at the point, so a narrow tip
            // counts for little.
            result[size_t(face.point(i))] += wide * angle_at(*this, face, i);
        }
    }
    for (Vec3& normal : result) {
        normal = normalized(normal);
    }
    return result;
}

// Gives each corner of a face its own normal, so that one point can look smooth on one side and
// sharp on the other. The faces around a point are grouped by join_smooth, and each group shares
// one sum. At a cube's corner, a crease of 30 leaves three groups with the three flat normals; one
// of 120 makes a single slanted normal. The entry for a triangle's missing fourth corner isn't
// filled.
std::vector<std::array<Vec3, 4>> Shape::corner_normals() const {
    std::vector<std::vector<Around>> around(points.size());
    std::vector<Vec3> wide;
    for (size_t f = 0; f < faces.size(); ++f) {
        wide.push_back(wide_normal(*this, faces[f]));
        for (int i = 0; i < faces[f].size(); ++i) {
            auto& list = around[size_t(faces[f].point(i))];
            // Each corner starts as a group of its own, numbered by its place in the list, so
            // group numbers always fit as indices into the sums.
            list.push_back({f, i, int(list.size())});
        }
    }
    std::vector<std::array<Vec3, 4>> result(faces.size());
    for (auto& list : around) {
        join_smooth(faces, wide, list);
        std::vector<Vec3> sums(list.size());
        for (const Around& one : list) {
            sums[size_t(one.group)] += wide[one.face] * angle_at(*this, faces[one.face], one.corner);
        }
        for (const Around& one : list) {
            result[one.face][size_t(one.corner)] = normalized(sums[size_t(one.group)]);
        }
    }
    return result;
}

int Shape::triangle_count() const {
    return std::accumulate(faces.begin(), faces.end(), 0,
                           [](int sum, const Face& face) { return sum + face.size() - 2; });
}

bool Shape::closed() const {
    Edges<int> balance;
    for (const Face& face : faces) {
        for (int i = 0; i < face.size(); ++i) {
            int a = face.point(i), b = face.point((i + 1) % face.size());
            // Faces that wind alike cross a common edge once each way, which adds up to 0: 3 to 7
            // gives 1, and 7 to 3 gives -1. An open border leaves 1 or -1, and two neighbours
            // facing opposite ways leave 2 or -2. Numbers count here, not places, so pieces that
            // merely touch must be welded first to pass as joined.
            balance[edge_key(a, b)] += a < b ? 1 : -1;
        }
    }
    return std::all_of(balance.begin(), balance.end(), [](const auto& edge) { return edge.second == 0; });
}

}  // namespace assets
