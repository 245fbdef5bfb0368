/*
 * Builds the surfaces of water and the material they share. Lakes and rivers are cut from a grid
 * by the height of the land, pools are plain rectangles, and falls are bands along a line. Each of
 * them stores the flow in `uv` and the depth and foam in `uv2`, then goes through `add` into the
 * model and onto the minimap. The number from `water_material` has to be there before any surface
 * is added.
 */
#include "assets/maps/water.h"

#include "assets/kit/forms.h"
#include "assets/kit/painting.h"

namespace maps {
namespace {

constexpr float CELL = 8;

// As the shader of water has them.
constexpr float RIPPLES_WIDTH = 52;
constexpr float TURNS = 0.3f;

// Short bright lines in some places, as wind draws them on water.
Image ripples_picture() {
    constexpr int SIZE = 256, ACROSS = 6;
    Painting picture(SIZE, SIZE);
    // The picture repeats across the water, so each pattern below also repeats after as many steps
    // as it is scaled by: 5 for the bending, 6 for the cells, 4 and 6 for the clouds. Change a
    // scale and its period together, or seams appear.
    picture.wraps = true;
    picture.fill([](Vec2 at) {
        Vec2 bent = at * ACROSS + Vec2{noise(at * 5, 1, 5), noise(at * 5, 2, 5)} * 0.5f;
        float line = 1 - smooth_step(0.01f, 0.16f, cells(bent, 3, ACROSS).edge);
        float some = smooth_step(-0.05f, 0.4f, clouds(at * 4, 2, 5, 4));
        float v = 0.42f + 0.22f * clouds(at * 6, 2, 4, 6) + 0.5f * line * some;
        return Color{v, v, v};
    });
    return picture.blur(0.005f).image();
}

// The flat colour is for the minimap, so it is put on after the mesh is made.
void add(Scenery& map, int material, Shape& shape) {
    map.model.place(map.model.mesh("water", shape, material), "water");
    map.add_to_minimap(shape.paint("#6fb3ab"_color));
}

}  // namespace

int water_material(Scenery& map, const WaterLook& look) {
    auto value = [](Color c) { return Vec4{c.r, c.g, c.b, c.a}; };
    ModelMaterial material;
    material.look.name = "water";
    material.look.family = "water";
    material.look.transparency = Transparency::BLEND;
    material.values = {{"shallow", value(look.shallow)},
                       {"deep", value(look.deep)},
                       {"foam", value(look.foam)},
                       {"sky", value(look.sky)}};
    ModelTexture ripples{map.add_picture(ripples_picture(), "ripples"), TextureOptions::values()};
    material.textures.emplace_back("ripples", ripples);
    return map.model.parts.add(std::move(material));
}

// `water.inside` has no default and must be set, since calling an empty `std::function` throws.
void add_water(Scenery& map, int material, const Water& water) {
    float reach = map.land.reach();
    int side = int(2 * reach / CELL);
    auto place = [&](int x, int y) { return Vec2{float(x), float(y)} * CELL - Vec2{reach, reach}; };
    Shape shape;
    std::unordered_map<int, int> known;
    auto point = [&](int x, int y) {
        // The new index is the count of points so far, so the point has to be added right away.
        // Rows are `side + 1` long because a row of cells has one more corner than cells.
        auto [at, is_new] = known.try_emplace(y * (side + 1) + x, int(shape.points.size()));
        if (is_new) {
            Vec2 p = place(x, y);
            shape.add_point({p.x, water.surface, p.y});
        }
        return at->second;
    };
    // The margin of 0.8 carries the surface a little into the shore, so that no gap shows at its
    // edge.
    auto is_wet = [&](int x, int y) { return map.land.height(place(x, y)) < water.surface + 0.8f; };
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // `inside` is asked for one corner only, but a single wet corner keeps the cell.
            if (water.inside(place(x, y)) &&
                (is_wet(x, y) || is_wet(x + 1, y) || is_wet(x, y + 1) || is_wet(x + 1, y + 1))) {
                shape.add_face(point(x, y), point(x, y + 1), point(x + 1, y + 1), point(x + 1, y));
            }
        }
    }
    for (Face& face : shape.faces) {
        for (Corner& corner : face.corners) {
            Vec3 p = shape.points[size_t(corner.point)].at;
            // Units a second become what the shader expects: divided by 52 * 0.3 = 15.6, a current
            // of (2, 1) is stored as about (0.13, 0.06).
            corner.uv = water.current({p.x, p.z}) / (RIPPLES_WIDTH * TURNS);
            // Negative at corners where the land rises above the surface.
            corner.uv2 = {water.surface - map.land.height({p.x, p.z}), 0};
        }
    }
    add(map, material, shape);
}

void add_pool(Scenery& map, int material, Vec3 middle, Vec2 half) {
    Shape shape = grid(half * 2, 4, 1).move(middle);
    for (Face& face : shape.faces) {
        for (Corner& corner : face.corners) {
            // Flow and depth are fixed, so the land below is never measured.
            corner.uv = {0.1f, 0.04f};
            corner.uv2 = {4.2f, 0};
        }
    }
    add(map, material, shape);
}

void add_falls(Scenery& map, int material, const std::vector<Vec3>& line, float width) {
    constexpr int ACROSS = 4;
    Shape shape;
    std::vector<Vec2> flows;
    std::vector<float> foams;
    for (size_t i = 0; i < line.size(); ++i) {
        // From the point before to the point after, which bends the band evenly; the first and
        // last point use their only neighbour.
        Vec3 way = line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0];
        Vec2 flat = normalized(Vec2{way.x, way.z});
        // 0 on the level, 1 straight down. A drop of 10 over 10 gives 0.71, thus a flow of about
        // 35 units a second and foam of 0.77.
        float steep = std::min(1.f, -way.y / std::max(1.f, length(way)));
        for (int k = 0; k <= ACROSS; ++k) {
            float aside = (float(k) / ACROSS - 0.5f) * width;
            shape.add_point(line[i] + Vec3{-flat.y * aside, 0, flat.x * aside});
            flows.push_back(flat * ((14 + 30 * steep) / (RIPPLES_WIDTH * TURNS)));
            // The two borders are white even where the water is calm.
            foams.push_back(std::max(0.35f + 0.6f * steep, k == 0 || k == ACROSS ? 0.9f : 0));
        }
    }
    for (int i = 0; i + 1 < int(line.size()); ++i) {
        for (int k = 0; k < ACROSS; ++k) {
            int a = i * (ACROSS + 1) + k;
            shape.add_face(a, a + 1, a + ACROSS + 2, a + ACROSS + 1);
        }
    }
    for (Face& face : shape.faces) {
        for (Corner& corner : face.corners) {
            corner.uv = flows[size_t(corner.point)];
            corner.uv2 = {4, foams[size_t(corner.point)]};
        }
    }
    // Which side the faces show depends on how they were wound, so the first one decides for all.
    // This needs a line of at least two points.
    if (shape.normal(shape.faces[0]).y < 0) {
        shape.flip();
    }
    add(map, material, shape);
}

}  // namespace maps
