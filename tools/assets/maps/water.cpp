#include "assets/maps/water.h"

#include "assets/kit/painting.h"

namespace maps {
namespace {

constexpr float CELL = 8;

// As the shader of water has them.
constexpr float RIPPLES_WIDTH = 52;
constexpr float TURNS = 0.3f;

// Soft patches between bright lines, as light draws them on shallow ground.
Image ripples_picture() {
    constexpr int SIZE = 256, ACROSS = 5;
    Painting picture(SIZE, SIZE);
    picture.wraps = true;
    picture.fill([](Vec2 at) {
        Vec2 bent = at * ACROSS + Vec2{noise(at * 4, 1, 4), noise(at * 4, 2, 4)} * 0.35f;
        Cell cell = cells(bent, 3, ACROSS);
        float line = 1 - smooth_step(0.02f, 0.2f, cell.edge);
        float v = 0.38f + 0.25f * clouds(at * 6, 2, 4, 6) + 0.42f * line;
        return Color{v, v, v};
    });
    return picture.blur(0.004f).image();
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

void add_water(Scenery& map, int material, const Water& water) {
    float reach = map.land.reach();
    int side = int(2 * reach / CELL);
    auto place = [&](int x, int y) { return Vec2{float(x), float(y)} * CELL - Vec2{reach, reach}; };
    Shape shape;
    std::unordered_map<int, int> known;
    auto point = [&](int x, int y) {
        auto [at, is_new] = known.try_emplace(y * (side + 1) + x, int(shape.points.size()));
        if (is_new) {
            Vec2 p = place(x, y);
            shape.add_point({p.x, water.surface, p.y});
        }
        return at->second;
    };
    auto is_wet = [&](int x, int y) { return map.land.height(place(x, y)) < water.surface + 0.8f; };
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            if (water.inside(place(x, y)) &&
                (is_wet(x, y) || is_wet(x + 1, y) || is_wet(x, y + 1) || is_wet(x + 1, y + 1))) {
                shape.add_face(point(x, y), point(x, y + 1), point(x + 1, y + 1), point(x + 1, y));
            }
        }
    }
    for (Face& face : shape.faces) {
        for (Corner& corner : face.corners) {
            Vec3 p = shape.points[size_t(corner.point)].at;
            corner.uv = water.current({p.x, p.z}) / (RIPPLES_WIDTH * TURNS);
            corner.uv2 = {water.surface - map.land.height({p.x, p.z}), 0};
        }
    }
    map.model.place(map.model.mesh("water", shape, material), "water");
    map.add_to_minimap(shape.paint("#6fb3ab"_color));
}

}  // namespace maps
