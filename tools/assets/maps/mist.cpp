#include "assets/maps/mist.h"

#include "assets/kit/painting.h"

namespace maps {

int mist_material(Scenery& map, Color color, float strength) {
    Painting clouds_picture(128, 128);
    clouds_picture.fill([](Vec2 at) {
        float v = 0.5f + 0.9f * clouds(at * 4, 3, 8, 4);
        return Color{v, v, v};
    });
    ModelMaterial material;
    material.look.name = "mist";
    material.look.family = "mist";
    material.look.transparency = Transparency::BLEND;
    material.look.blending = Blending::ADD;
    material.look.two_sided = true;
    material.values = {{"glow", Vec4{color.r, color.g, color.b, 1}}, {"strength", Vec4{strength, 0, 0, 0}}};
    material.textures.emplace_back(
        "clouds", ModelTexture{map.add_picture(clouds_picture.image(), "mist"), TextureOptions::values()});
    return map.model.parts.add(std::move(material));
}

void add_mist(Scenery& map, int material, const Placement& at, Vec2 size) {
    Shape shape;
    for (Vec2 corner : {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        shape.add_point({corner.x * size.x / 2, corner.y * size.y / 2, 0});
    }
    Face& face = shape.add_face(0, 1, 2, 3);
    face.corners[0].uv = {0, 1};
    face.corners[1].uv = {1, 1};
    face.corners[2].uv = {1, 0};
    face.corners[3].uv = {0, 0};
    map.model.place(map.model.mesh("mist", shape, material), "mist", at);
}

int firefly_material(Scenery& map, Color color) {
    ModelMaterial material;
    material.look.name = "fireflies";
    material.look.family = "fireflies";
    material.look.transparency = Transparency::BLEND;
    material.look.blending = Blending::ADD;
    material.look.two_sided = true;
    material.values = {{"glow", Vec4{color.r, color.g, color.b, 1}}};
    return map.model.parts.add(std::move(material));
}

void add_fireflies(Scenery& map, int material, Dice& dice, Vec2 middle, float radius, int count, float height) {
    Shape shape;
    for (int i = 0; i < count; ++i) {
        Vec3 at = map.land.place(middle + dice.in_circle(radius), dice.real(6, height));
        Vec2 own{dice.real(), dice.real()};
        int first = int(shape.points.size());
        const Vec2 corners[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
        for (int k = 0; k < 4; ++k) {
            shape.add_point(at);
        }
        Face& face = shape.add_face(first, first + 1, first + 2, first + 3);
        for (size_t k = 0; k < 4; ++k) {
            face.corners[k].uv = corners[k];
            face.corners[k].uv2 = own;
        }
    }
    map.model.place(map.model.mesh("fireflies", shape, material), "fireflies");
}

}  // namespace maps
