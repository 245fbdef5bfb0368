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

}  // namespace maps
