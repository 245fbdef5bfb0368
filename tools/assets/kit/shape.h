// A shape under construction: points, and faces with three or four corners between them.
//
//     Shape post = box({1.2f, 14, 1.2f}, 0.15f).move({0, 7, 0}).paint("#8a6242"_color);
//     Shape lamp = lathe({{0, 0}, {1.6f, 0.4f}, {1.4f, 3}, {0, 3.6f}}, 10);
//     post.add(lamp.paint({"#ffcf70"_color, "#fff3c4"_color}).move({2, 11, 0}));
//     light(post);
//
// forms.h and solid.h make them, this file changes and joins them, light.h lets light fall on them, source_model.h
// writes them. All functions that change a shape return it, so that they can be strung together. Sizes are in the
// game's units (a character is 18 tall), angles in degrees, y is up, +z is forward, -x is the right hand of a figure.
#pragma once

#include "assets/kit/chance.h"
#include "engine/render/mesh.h"

#include <array>
#include <functional>
#include <vector>

namespace assets {

class Solid;

// What a face is covered with: one colour, or a gradient between two along the `tone` of the points.
struct Paint {
    Color from, to;

    Paint(Color color = {}) : from(color), to(color) {}
    Paint(Color at_0, Color at_1) : from(at_0), to(at_1) {}
    bool operator==(const Paint&) const = default;
    Color at(float tone) const { return mix(from, to, tone); }
};

struct Point {
    Vec3 at;
    float tone = 0;       // where in the gradients of its faces, from 0 to 1
    BoneWeights weights;  // numbers of bones in the rig, see rig.h
};

struct Corner {
    int point = -1;
    float light = 1;  // how much arrives, from 0 to 1
    Vec2 uv, uv2;     // only for shapes with a picture of their own
};

struct Face {
    std::array<Corner, 4> corners;  // counter-clockwise from outside; triangles have three
    Paint paint;
    float crease = 50;  // an edge that bends by more than this is sharp

    int size() const { return corners[3].point < 0 ? 3 : 4; }
    int point(int corner) const { return corners[size_t(corner)].point; }
};

class Shape {
public:
    std::vector<Point> points;
    std::vector<Face> faces;

    // ---- by hand; points and faces are known by their numbers
    int add_point(Vec3 at, float tone = 0);
    // Triangles leave out the last one.
    Face& add_face(int a, int b, int c, int d = -1);

    // ---- joining
    Shape& add(const Shape& other);
    Shape& add(const Shape& other, const Placement& at);
    // Points closer than this become one; faces that fall flat go.
    Shape& weld(float within = 0.001f);
    // Adds the same on the other side (x becomes -x), and closes the seam between them.
    Shape& mirror();

    // ---- placing
    Shape& place(const Placement& at);
    Shape& move(Vec3 by);
    // In degrees about the axes: first z, then x, then y.
    Shape& turn(Vec3 degrees);
    Shape& scale(Vec3 by);
    Shape& scale(float by) { return scale({by, by, by}); }

    // ---- forming
    // Any change of places.
    Shape& form(const std::function<Vec3(Vec3)>& to);
    // Pushes points in and out along their normals.
    Shape& push(const std::function<float(Vec3 at, Vec3 normal)>& by);
    // Uneven by hand: noise of this size and strength.
    Shape& rough(float strength, float size, uint32_t seed = 0);
    // Rounds off: each time four faces for one, pulled towards each other (Catmull-Clark). Borders stay sharp.
    Shape& subdivide(int times = 1);
    // Faces look the other way.
    Shape& flip();
    // Takes away faces: by their middles, or with a clean border all that lies within a solid, or outside of it.
    Shape& remove(const std::function<bool(Vec3 middle, Vec3 normal)>& which);
    Shape& remove(const Solid& within);
    Shape& keep(const Solid& within);
    // Those that no face uses.
    Shape& drop_loose_points();
    // Gives thin things a second side, so that they can be seen from both.
    Shape& thicken(float by);

    // ---- edges: 0 is a gem, 180 a pebble
    Shape& crease(float degrees);

    // ---- colours
    Shape& paint(const Paint& paint);
    // Only within the solid. Faces are cut along its border, so that the line is sharp however few they are.
    Shape& paint(const Paint& paint, const Solid& within);
    Shape& tone(const std::function<float(Vec3 at, Vec3 normal)>& tone);
    // From 0 at one place to 1 at the other.
    Shape& tone_along(Vec3 from, Vec3 to);

    // ---- questions
    Box box() const;
    Vec3 middle(const Face& face) const;
    // With the length 1.
    Vec3 normal(const Face& face) const;
    // Of each point, smooth; and of each corner of each face, with sharp edges.
    std::vector<Vec3> normals() const;
    std::vector<std::array<Vec3, 4>> corner_normals() const;
    int triangle_count() const;
    // Without borders, holes and seams.
    bool closed() const;
};

}  // namespace assets
