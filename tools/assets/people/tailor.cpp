/*
 * Makes clothes by asking solids how far away they are: above 0 is outside, below is inside.
 * Regions are solids as well, to be combined and then given to cut_out or hem. Bands and sheets
 * come from rays that start outside and run inwards through meet until they touch the solid; what
 * they find becomes rings, which loft joins. Strips have no rays: their points slide to the
 * surface along the slope of the distance. Edges and bindings are changed in the given shape
 * itself, and leaving out the forearms makes sense only once the shape is bound.
 */
#include "assets/people/tailor.h"

#include "assets/kit/edges.h"
#include "assets/kit/forms.h"

namespace assets {

// ---- regions

Solid above(float height) { return Solid::behind({0, height, 0}, {0, -1, 0}); }
// The direction is that of the outside: the solid is what lies behind the plane, so the one that
// keeps the lower part faces up.
Solid below(float height) { return Solid::behind({0, height, 0}, {0, 1, 0}); }

// x runs along the left arm in the space of the hand, so a negative one ends before it. The second
// plane is the first mirrored, for the right arm.
Solid up_to_hands(const Body& body, float x) {
    Vec3 end = body.hand * Vec3{x, 0, 0}, out = body.hand.x;
    Solid both = Solid::behind(end, out).within(Solid::behind({-end.x, end.y, end.z}, {-out.x, out.y, out.z}));
    // The slanted planes would take the hips along, which are wider than the chest.
    return both.blend(Solid::block({}, {4.3f, 50, 50})).blend(Solid::block({}, {6, 16, 50}));
}

Solid round_neck(const Body& body, float away) { return body.neck.grown(away); }

// Both in degrees: (0, 0) is +z, (90, 0) is +x and any direction with 90 up is +y.
Vec3 direction(float around, float up) {
    around = radians(around);
    up = radians(up);
    return {std::sin(around) * std::cos(up), std::sin(up), std::cos(around) * std::cos(up)};
}

// ---- pieces

Shape cut_out(const Solid& solid, const Solid& region, float edge) {
    // What lies further outside needs no skin: it would only be cut away.
    Shape shape = surface(solid.within(region.grown(edge)), {.edge = edge, .finest = 0.8f}).keep(region);
    return shape.drop_loose_points();
}

// Goes on by what the solid says is free. Four fifths of it leave room where blended solids are
// not exact. Straight towards a surface 6 away, 1.2, 0.24, 0.048, 0.0096 and 0.0019 are left, so
// five steps do.
Vec3 meet(const Solid& solid, Vec3 from, Vec3 way) {
    way = normalized(way);
    // A ray that misses ends after 200 steps, and the place it got to is returned. A start inside
    // is returned unchanged.
    for (int step = 0; step < 200; ++step) {
        float far = solid(from);
        if (far < 0.002f) {
            break;
        }
        from += way * (far * 0.8f);
    }
    return from;
}

// Starts at z = 8, so the solid has to lie behind that. The lift goes straight ahead, not along
// the slope of the surface.
Vec3 on_front(const Solid& solid, Vec2 at, float lift) {
    Vec3 place = meet(solid, {at.x, at.y, 8}, {0, 0, -1});
    return place + Vec3{0, 0, lift};
}

Shape wrap(const Solid& solid, const std::vector<Turn>& turns, int segments) {
    constexpr float FAR = 6;
    std::vector<std::vector<Vec3>> rings;
    for (const Turn& turn : turns) {
        Vec3 axis = normalized(turn.axis);
        // Any direction but that of the axis will do as a start; for an axis near z it is y. An
        // upright turn starts in front and goes to the left.
        Vec3 front = std::abs(axis.z) > 0.9f ? Vec3{0, 1, 0} : Vec3{0, 0, 1};
        Vec3 right = normalized(cross(axis, front));
        front = cross(right, axis);
        auto& ring = rings.emplace_back();
        for (int i = 0; i < segments; ++i) {
            float angle = TAU * float(i) / float(segments);
            Vec3 out = front * std::cos(angle) + right * std::sin(angle);
            // Starts 6 away from `at`, so the solid must not reach further there. The lift goes
            // back along the ray.
            ring.push_back(meet(solid, turn.at + out * FAR, -out) + out * turn.lift);
        }
    }
    return loft(rings, false);
}

Shape strip(const Solid& solid, const std::vector<Vec3>& line, const std::vector<float>& widths, float lift) {
    // The slope of the distance, measured over 0.05 to both sides along x, y and z, points
    // straight away from the surface.
    auto outwards = [&](Vec3 p) {
        constexpr float STEP = 0.05f;
        return normalized(Vec3{solid(p + Vec3{STEP, 0, 0}) - solid(p - Vec3{STEP, 0, 0}),
                               solid(p + Vec3{0, STEP, 0}) - solid(p - Vec3{0, STEP, 0}),
                               solid(p + Vec3{0, 0, STEP}) - solid(p - Vec3{0, 0, STEP})});
    };
    std::vector<std::vector<Vec3>> rings;
    for (size_t i = 0; i < line.size(); ++i) {
        Vec3 out = outwards(line[i]), at = line[i] - out * solid(line[i]);
        // From the neighbour before to the one after; at the ends the point itself stands in for
        // the one that is not there. A line needs two points or more.
        Vec3 way = line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0];
        Vec3 side = normalized(cross(out, way)) * (spread(widths, float(i) / float(line.size() - 1)) / 2);
        // Bends with the surface.
        auto edge = [&](Vec3 p, float high) { return p - outwards(p) * (solid(p) - high); };
        // The outer points lie 0.05 under the surface and hide the border; the inner ones, nine
        // tenths of the way out, carry the lift.
        rings.push_back({edge(at + side, -0.05f), edge(at + side * 0.9f, lift), edge(at - side * 0.9f, lift),
                         edge(at - side, -0.05f)});
    }
    return loft(rings, false).crease(60);
}

Shape drape(const Solid& solid, Vec3 from, int around, int rings, const std::function<Spot(float, float)>& where) {
    constexpr float FAR = 7;
    std::vector<std::vector<Vec3>> lines;
    // From the lowest ring up, the order that wrap needs too for its outside to be outside.
    for (int ring = rings; ring >= 0; --ring) {
        auto& line = lines.emplace_back();
        for (int i = 0; i < around; ++i) {
            float angle = 360 * float(i) / float(around);
            // Asked with angles from 0 to less than 360, and with 0 to 1 from the top ring to the
            // lowest.
            Spot spot = where(angle, float(ring) / float(rings));
            Vec3 out = direction(angle, spot.up);
            line.push_back(meet(solid, from + out * FAR, -out) + out * spot.lift);
        }
    }
    return loft(lines, false).crease(180);
}

Shape& hem(Shape& shape, const Solid& where, float thickness, float depth) {
    // Edges that only one face has.
    Edges<int> count;
    for (const Face& face : shape.faces) {
        for (int i = 0; i < face.size(); ++i) {
            ++count[edge_key(face.point(i), face.point((i + 1) % face.size()))];
        }
    }
    // Taken before points are added, as they have to be those of the bare surface.
    std::vector<Vec3> normals = shape.normals();
    // Which way the surface goes on beyond its border, from all faces there.
    std::vector<Vec3> inwards(shape.points.size());
    for (const Face& face : shape.faces) {
        for (int i = 0; i < face.size(); ++i) {
            int a = face.point(i), b = face.point((i + 1) % face.size());
            if (count[edge_key(a, b)] == 1) {
                Vec3 along = normalized(shape.points[size_t(b)].at - shape.points[size_t(a)].at);
                // Across the edge and within the face, so it leads from the border into the cloth.
                Vec3 in = normalized(cross(shape.normal(face), along));
                inwards[size_t(a)] += in;
                inwards[size_t(b)] += in;
            }
        }
    }
    // Two new points for a border point, made when first asked for, so that neighbouring faces of
    // the hem share them.
    std::vector<std::array<int, 2>> inner(shape.points.size(), {-1, -1});
    auto add = [&](int point) {
        std::array<int, 2>& rings = inner[size_t(point)];
        if (rings[0] < 0) {
            // A copy, since adding points can move the list. The new points also keep everything
            // else of it, such as its weights.
            Point from = shape.points[size_t(point)];
            Vec3 in = normals[size_t(point)] * -thickness;
            Point ring = from;
            ring.at += in;
            shape.points.push_back(ring);
            // With the usual 0.12 and 0.3 the first point lies 0.12 under the surface, the second
            // 0.3 further into the cloth and 0.156 deep.
            ring.at += normalized(inwards[size_t(point)]) * depth + in * 0.3f;
            shape.points.push_back(ring);
            rings = {int(shape.points.size()) - 2, int(shape.points.size()) - 1};
        }
        return rings;
    };
    // Counted before: the new faces have open borders themselves and must not get a hem.
    size_t faces = shape.faces.size();
    for (size_t f = 0; f < faces; ++f) {
        for (int i = 0; i < shape.faces[f].size(); ++i) {
            int a = shape.faces[f].point(i), b = shape.faces[f].point((i + 1) % shape.faces[f].size());
            // The first point of an edge decides for the whole edge.
            if (count[edge_key(a, b)] != 1 || where(shape.points[size_t(a)].at) > 0) {
                continue;
            }
            auto [a1, a2] = add(a);
            auto [b1, b2] = add(b);
            Paint paint = shape.faces[f].paint;
            // Runs along the edge the other way round than its neighbour, as faces that look to
            // the same side do.
            shape.add_face(b, a, a1, b1).paint = paint;
            if (depth > 0) {
                shape.add_face(b1, a1, a2, b2).paint = paint;
            }
        }
    }
    return shape;
}

void leave_forearms(Shape& shape, const Body& body) {
    for (std::string side : {"L", "R"}) {
        auto forearm = uint8_t(body.bones.at("Bip01_" + side + "_Forearm"));
        auto upper_arm = uint8_t(body.bones.at("Bip01_" + side + "_UpperArm"));
        for (Point& point : shape.points) {
            // Only the names of the bones change, the shares stay; so this has to come after
            // binding.
            std::ranges::replace(point.weights.binds, forearm, upper_arm);
        }
    }
}

// Made standing on y and then turned so that y becomes the normal; `at` is the middle of its flat
// side.
Shape button(Vec3 at, Vec3 normal, float radius, float height, int segments) {
    Shape shape = lathe({{radius, 0}, {radius * 0.85f, height * 0.8f}, {0, height}}, segments).crease(60);
    return shape.place(Placement::turned(Quat::between({0, 1, 0}, normalized(normal))).at(at));
}

}  // namespace assets
