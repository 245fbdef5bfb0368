/*
 * Builds basic shapes: boxes, balls, turned forms, flat plates, and bodies drawn along a line.
 * Many of them are rings of points that skin joins with quads: lathe and ring turn theirs around
 * an axis, sweep carries an outline along a line, and loft closes the ends. Rings joined together
 * must have equally many points. Points may be laid down twice where sides or seams meet, and weld
 * then joins them. Flat outlines run counter-clockwise, which decides where faces look and which
 * way is inwards.
 */
#include "assets/kit/forms.h"

#include <numeric>

namespace assets {
namespace {

// Triangles of a flat outline, which may bend inwards: cuts off one corner after the other.
std::vector<std::array<int, 3>> fill(const std::vector<Vec2>& outline) {
    std::vector<int> left(outline.size());
    std::iota(left.begin(), left.end(), 0);
    auto at = [&](size_t i) { return outline[size_t(left[i % left.size()])]; };
    auto is_ear = [&](size_t i) {
        Vec2 a = at(i), b = at(i + 1), c = at(i + 2);
        // A corner that is straight or bends inwards cannot be cut off.
        if (cross(b - a, c - b) <= 0) {
            return false;
        }
        // The three corners themselves are 0 to 2, so the others start at 3. One that lies in the
        // triangle or on its rim forbids the cut.
        for (size_t k = 3; k < left.size(); ++k) {
            Vec2 p = at(i + k);
            if (cross(b - a, p - a) >= 0 && cross(c - b, p - b) >= 0 && cross(a - c, p - c) >= 0) {
                return false;
            }
        }
        return true;
    };
    std::vector<std::array<int, 3>> triangles;
    while (left.size() >= 3) {
        size_t best = 0;
        while (best < left.size() && !is_ear(best)) {
            ++best;
        }
        // If no corner qualifies, best has run to the end and becomes 0. Cutting there anyway
        // makes sure that the loop ends.
        best %= left.size();  // an outline that crosses itself is filled somehow
        triangles.push_back({left[best], left[(best + 1) % left.size()], left[(best + 2) % left.size()]});
        // Only the middle corner goes, so n corners give n - 2 triangles.
        left.erase(left.begin() + long((best + 1) % left.size()));
    }
    return triangles;
}

// Every side moves inwards.
std::vector<Vec2> inset(const std::vector<Vec2>& outline, float by) {
    std::vector<Vec2> result;
    size_t n = outline.size();
    for (size_t i = 0; i < n; ++i) {
        Vec2 before = normalized(outline[i] - outline[(i + n - 1) % n]);
        Vec2 after = normalized(outline[(i + 1) % n] - outline[i]);
        // Halfway between the left-hand normals of both sides, which point inwards on a
        // counter-clockwise outline.
        Vec2 inwards = normalized(Vec2{-before.y, before.x} + Vec2{-after.y, after.x});
        // The corner has to move further than the sides: at a right angle by 1 / 0.707, about 1.41
        // times as far. The limit of 0.4 holds sharp corners to 2.5 times.
        float slant = std::max(0.4f, dot(inwards, {-after.y, after.x}));
        result.push_back(outline[i] + inwards * (by / slant));
    }
    return result;
}

std::vector<Vec3> at_depth(const std::vector<Vec2>& outline, float z) {
    std::vector<Vec3> result;
    result.reserve(outline.size());
    for (Vec2 p : outline) {
        result.push_back({p.x, p.y, z});
    }
    return result;
}

// A skin between rings, without ends.
Shape skin(const std::vector<std::vector<Vec3>>& rings) {
    Shape shape;
    int around = int(rings[0].size()), last = int(rings.size()) - 1;
    for (int j = 0; j <= last; ++j) {
        for (Vec3 at : rings[size_t(j)]) {
            // Tone grows from 0 at the first ring to 1 at the last; a single ring gets 0.
            shape.add_point(at, float(j) / float(std::max(1, last)));
        }
    }
    for (int j = 0; j < last; ++j) {
        for (int i = 0; i < around; ++i) {
            int next = (i + 1) % around, low = j * around, high = low + around;
            Face& face = shape.add_face(low + i, low + next, high + next, high + i);
            // Counted from i and not from next, so the last face around ends at 1 instead of
            // running back to 0: with eight faces it covers 0.875 to 1.
            Vec2 step{1 / float(around), 1 / float(last)}, uv{float(i) * step.x, 1 - float(j) * step.y};
            face.corners[0].uv = uv;
            face.corners[1].uv = uv + Vec2{step.x, 0};
            face.corners[2].uv = uv + Vec2{step.x, -step.y};
            face.corners[3].uv = uv + Vec2{0, -step.y};
        }
    }
    return shape;
}

void close_end(Shape& shape, const std::vector<Vec3>& ring, float tone, bool front) {
    // The end is a fan around the middle of the ring, which therefore has to see every side of it.
    Vec3 middle = std::accumulate(ring.begin(), ring.end(), Vec3()) / float(ring.size());
    Shape cap;
    int centre = cap.add_point(middle, tone);
    for (Vec3 at : ring) {
        cap.add_point(at, tone);
    }
    for (int i = 0; i < int(ring.size()); ++i) {
        cap.add_face(centre, 1 + i, 1 + (i + 1) % int(ring.size()));
    }
    // The first end of a body looks against the direction of its rings, so it is flipped.
    shape.add(front ? cap : cap.flip());
}

// Which way a line goes at each of its points.
std::vector<Vec3> directions(const std::vector<Vec3>& line) {
    std::vector<Vec3> result;
    for (size_t i = 0; i < line.size(); ++i) {
        // The ends have only one neighbour; the missing side counts as zero and leaves the
        // direction to the other.
        Vec3 before = i > 0 ? normalized(line[i] - line[i - 1]) : Vec3();
        Vec3 after = i + 1 < line.size() ? normalized(line[i + 1] - line[i]) : Vec3();
        result.push_back(normalized(before + after));
    }
    return result;
}

// At a corner the outline must be wider, or the line would get thinner there. Gives by how much more, and whereto.
Vec3 widening(const std::vector<Vec3>& line, size_t at) {
    if (at == 0 || at + 1 == line.size()) {
        return {};
    }
    Vec3 before = normalized(line[at] - line[at - 1]), after = normalized(line[at + 1] - line[at]);
    constexpr float MOST = 0.6f;
    // Straight lines may come out a tiny bit straighter than that.
    float bend = std::clamp(dot(normalized(before + after), after), MOST, 1.f);
    // sweep adds this vector times its dot product with the offset, which stretches by 1 plus its
    // squared length, or 1 / bend. A right-angled turn gives about 1.41.
    return normalized(after - before) * std::sqrt(1 / bend - 1);
}

constexpr float TIP = 1e-4f;

// Only the corners in use are reversed, so the empty fourth one of a triangle stays last.
void turn_round(Face& face) { std::reverse(face.corners.begin(), face.corners.begin() + face.size()); }

}  // namespace

Shape box(Vec3 size, float bevel) {
    Vec3 half = size / 2, in = half - Vec3{bevel, bevel, bevel};
    Shape shape;
    // Each corner of the box is one point for each of the three sides that meet there.
    for (int corner = 0; corner < 8; ++corner) {
        // Bits 1, 2 and 4 stand for the upper side in x, y and z: corner 5 is right, low and
        // front, with signs 1, -1, 1.
        Vec3 side{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
        shape.add_point({side.x * half.x, side.y * in.y, side.z * in.z});
        shape.add_point({side.x * in.x, side.y * half.y, side.z * in.z});
        shape.add_point({side.x * in.x, side.y * in.y, side.z * half.z});
        shape.add_face(corner * 3, corner * 3 + 1, corner * 3 + 2);
    }
    for (int axis = 0; axis < 3; ++axis) {
        int w = 1 << axis, a = (axis + 1) % 3, b = (axis + 2) % 3, u = 1 << a, v = 1 << b;
        for (int side : {0, w}) {
            // Point corner * 3 + axis lies on the side that looks along that axis, as the order of
            // add_point above sets it.
            auto point = [&](int corner) { return (corner | side) * 3 + axis; };
            shape.add_face(point(0), point(u), point(u | v), point(v));
        }
        // The four edges along this axis.
        for (int corner : {0, u, v, u | v}) {
            // Joins the two sides that meet at this edge. The faces become strips as wide as the
            // bevel cuts.
            int low = corner * 3, high = (corner | w) * 3;
            shape.add_face(low + a, high + a, high + b, low + b);
        }
    }
    for (Face& face : shape.faces) {
        // The faces are made without regard to their direction. The box lies around the origin, so
        // a face whose normal points back towards it is turned.
        if (dot(shape.normal(face), shape.middle(face)) < 0) {
            turn_round(face);
        }
    }
    return shape.weld(TIP);
}

Shape ball(float radius, int detail) {
    Shape shape;
    for (int side = 0; side < 6; ++side) {
        // Six grids make a cube from -1 to 1: four of them are turned around x, the last two
        // around z.
        Shape face = grid({2, 2}, detail, detail).move({0, 1, 0});
        face.turn(side < 4 ? Vec3{float(side) * 90, 0, 0} : Vec3{0, 0, side == 4 ? 90.f : -90.f});
        shape.add(face);
    }
    // Even squares: angles grow evenly, not lengths.
    auto even = [](float x) { return std::tan(x * PI / 4); };
    shape.weld(TIP).form([&](Vec3 p) { return normalized(Vec3{even(p.x), even(p.y), even(p.z)}) * radius; });
    return shape.crease(180);
}

Shape cylinder(float radius, float height, int segments, float bevel) {
    if (bevel <= 0) {
        // The outline begins and ends on the axis, and that closes the bottom and the top.
        return lathe({{0, 0}, {radius, 0}, {radius, height}, {0, height}}, segments);
    }
    return lathe(
        {{0, 0}, {radius - bevel, 0}, {radius, bevel}, {radius, height - bevel}, {radius - bevel, height}, {0, height}},
        segments);
}

Shape cone(float radius, float height, int segments) { return lathe({{0, 0}, {radius, 0}, {0, height}}, segments); }

Shape ring(float radius, float thickness, int segments, int around) {
    std::vector<std::vector<Vec3>> rings;
    // The last ring repeats the first, so that the uv runs on to the end instead of jumping back;
    // weld closes the seam.
    for (int j = 0; j <= segments; ++j) {
        float turn = TAU * float(j) / float(segments);
        auto& points = rings.emplace_back();
        for (int i = 0; i < around; ++i) {
            float angle = TAU * float(i) / float(around), out = radius + thickness * std::cos(angle);
            points.push_back({std::sin(turn) * out, thickness * std::sin(angle), std::cos(turn) * out});
        }
    }
    // These rings wind the other way than those of lathe, so the skin comes out facing inwards and
    // has to be flipped.
    return skin(rings).weld(TIP).flip().crease(180);
}

// Points of the outline are radius and height. It has to go upwards on the outer side for the
// faces to look outwards, as in cylinder and cone.
Shape lathe(const std::vector<Vec2>& outline, int segments) {
    std::vector<std::vector<Vec3>> rings;
    for (Vec2 p : outline) {
        auto& points = rings.emplace_back();
        for (int i = 0; i < segments; ++i) {
            float angle = TAU * float(i) / float(segments);
            points.push_back({std::sin(angle) * p.x, p.y, std::cos(angle) * p.x});
        }
    }
    return skin(rings).weld(TIP);
}

// ---- flat outlines

Shape sheet(const std::vector<Vec2>& outline) {
    Shape shape;
    for (Vec2 p : outline) {
        shape.add_point({p.x, p.y, 0});
    }
    for (auto [a, b, c] : fill(outline)) {
        shape.add_face(a, b, c);
    }
    return shape;
}

Shape plate(const std::vector<Vec2>& outline, float thickness, float bevel) {
    std::vector<Vec2> small = bevel > 0 ? inset(outline, bevel) : outline;
    float half = thickness / 2;
    // The sheet looks towards +z, so the one at the back is flipped.
    Shape shape = sheet(small).flip().move({0, 0, -half}).add(sheet(small).move({0, 0, half}));
    // From back to front, with the bevel between the outer pair on each side: a thickness of 1 and
    // a bevel of 0.1 give -0.5, -0.4, 0.4 and 0.5. The bevel must stay below half the thickness.
    std::vector<std::vector<Vec3>> rings{at_depth(outline, bevel - half), at_depth(outline, half - bevel)};
    if (bevel > 0) {
        rings.insert(rings.begin(), at_depth(small, -half));
        rings.push_back(at_depth(small, half));
    }
    shape.add(skin(rings)).weld(TIP);
    for (Point& point : shape.points) {
        // The skin has given a tone that rises from back to front, which a plate does not want.
        point.tone = 0;
    }
    return shape;
}

Shape grid(Vec2 size, int columns, int rows) {
    Shape shape;
    for (int j = 0; j <= rows; ++j) {
        for (int i = 0; i <= columns; ++i) {
            Vec2 share{float(i) / float(columns), float(j) / float(rows)};
            shape.add_point({(share.x - 0.5f) * size.x, 0, (share.y - 0.5f) * size.y});
        }
    }
    for (int j = 0; j < rows; ++j) {
        for (int i = 0; i < columns; ++i) {
            // Each row holds columns + 1 points. Going first along z and then along x makes the
            // faces look up.
            int a = j * (columns + 1) + i, b = a + columns + 1;
            Face& face = shape.add_face(a, b, b + 1, a + 1);
            for (int k = 0; k < 4; ++k) {
                Vec3 at = shape.points[size_t(face.point(k))].at;
                face.corners[size_t(k)].uv = {at.x / size.x + 0.5f, at.z / size.y + 0.5f};
            }
        }
    }
    return shape;
}

// ---- along a curve

Shape loft(const std::vector<std::vector<Vec3>>& rings, bool close_ends) {
    Shape shape = skin(rings);
    if (close_ends) {
        // Same tones as the skin has at its ends, 0 and 1.
        close_end(shape, rings.front(), 0, false);
        close_end(shape, rings.back(), 1, true);
    }
    return shape.weld(TIP);
}

Shape tube(const std::vector<Vec3>& line, const std::vector<float>& radii, int segments) {
    std::vector<Vec2> round;
    for (int i = 0; i < segments; ++i) {
        float angle = TAU * float(i) / float(segments);
        round.push_back({std::cos(angle), std::sin(angle)});
    }
    auto size = [&](float along) {
        float radius = spread(radii, along);
        return Vec2{radius, radius};
    };
    // The up direction must not run along the line, or nothing remains of it at right angles. From
    // about 26 degrees beside the vertical, z takes the place of y.
    Vec3 start = directions(line)[0];
    return sweep(round, line, std::abs(start.y) > 0.9f ? Vec3{0, 0, 1} : Vec3{0, 1, 0}, size);
}

Shape sweep(const std::vector<Vec2>& outline, const std::vector<Vec3>& line, Vec3 up,
            const std::function<Vec2(float along)>& size) {
    std::vector<std::vector<Vec3>> rings;
    std::vector<Vec3> ways = directions(line);
    for (size_t j = 0; j < line.size(); ++j) {
        // Turns along with the line, so that nothing twists.
        up = normalized(up - ways[j] * dot(up, ways[j]));
        Vec3 right = cross(up, ways[j]);
        // Counts points, not length, so unevenly spaced points also space the sizes unevenly. The
        // line needs at least two points.
        Vec2 s = size ? size(float(j) / float(line.size() - 1)) : Vec2{1, 1};
        auto& ring = rings.emplace_back();
        Vec3 wider = widening(line, j);
        for (Vec2 p : outline) {
            Vec3 away = right * (p.x * s.x) + up * (p.y * s.y);
            // Only the part of the offset that lies in the plane of the bend is stretched; the
            // rest keeps its size.
            ring.push_back(line[j] + away + wider * dot(away, wider));
        }
    }
    return loft(rings);
}

Shape ribbon(const std::vector<Vec3>& line, const std::vector<float>& widths, Vec3 up, int across) {
    Shape shape;
    std::vector<Vec3> ways = directions(line);
    int last = int(line.size()) - 1;
    for (int j = 0; j <= last; ++j) {
        float along = float(j) / float(last);
        // Here up stays the same all along, unlike in sweep, so the line must nowhere run parallel
        // to it.
        Vec3 side = normalized(cross(ways[size_t(j)], up)) * spread(widths, along);
        for (int i = 0; i <= across; ++i) {
            // The line itself runs through the middle of the ribbon: shares from 0 to 1 become
            // -0.5 to 0.5 of its width.
            shape.add_point(line[size_t(j)] + side * (float(i) / float(across) - 0.5f), along);
        }
    }
    for (int j = 0; j < last; ++j) {
        for (int i = 0; i < across; ++i) {
            int a = j * (across + 1) + i, b = a + across + 1;
            Face& face = shape.add_face(a, a + 1, b + 1, b);
            Vec2 step{1 / float(across), 1 / float(last)}, uv{float(i) * step.x, 1 - float(j) * step.y};
            face.corners[0].uv = uv;
            face.corners[1].uv = uv + Vec2{step.x, 0};
            face.corners[2].uv = uv + Vec2{step.x, -step.y};
            face.corners[3].uv = uv + Vec2{0, -step.y};
        }
    }
    return shape.weld(TIP).crease(180);
}

}  // namespace assets
