#include "assets/maps/scenery.h"

#include "assets/kit/painting.h"
#include "assets/kit/webp.h"
#include "assets/maps/overview.h"
#include "engine/scene/glb_writer.h"
#include "models/map_marks.h"

#include <fstream>

namespace maps {

Placement standing(Vec3 at, float turn, float size) {
    return Placement::turned(Vec3{0, radians(turn), 0}).scaled({size, size, size}).at(at);
}

Scenery::Scenery(std::string called, const Land& on, Mood mood)
    : name(std::move(called)), land(on), footing(on), model(name), _mood(std::move(mood)) {
    _built_material = model.painted_material({.name = "built"});
    // Always in the same light, whatever falls on it.
    constexpr float GLOW = 1.35f;
    float bright = to_srgb(GLOW / velkor::LM_LEVEL);
    Image steady(4, 4);
    for (int i = 0; i < 16; ++i) {
        steady.set(i % 4, i / 4, {bright, bright, bright});
    }
    _glow_material = model.painted_material({.name = "glow"});
    model.set_light_picture(_glow_material, steady);
}

void Scenery::build(const Thing& thing, const Placement& at) {
    _built.add(thing.matte, at);
    _glow.add(thing.glow, at);
    _shady.add(thing.matte, at);
}

int Scenery::add_kind(const std::string& kind, const Thing& thing, bool shady) {
    int mesh = model.mesh(kind, thing.matte);
    if (!thing.glow.faces.empty()) {
        model.add_surface(mesh, thing.glow, _glow_material);
    }
    _kinds.push_back({mesh, shady ? thing.matte : Shape()});
    return int(_kinds.size()) - 1;
}

void Scenery::plant(int kind, const Placement& at) {
    const Kind& what = _kinds[size_t(kind)];
    model.place(what.mesh, model.parts.meshes[size_t(what.mesh)].mesh->name, at);
    _shady.add(what.shade, at);
}

void Scenery::block(const Placement& at, Vec2 size) {
    std::vector<Vec2> corners;
    for (Vec2 corner : {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        Vec3 place = at * Vec3{corner.x * size.x / 2, 0, corner.y * size.y / 2};
        corners.push_back({place.x, place.z});
    }
    footing.block(std::move(corners));
}

// ---- at the end

int Scenery::add_picture(const Image& image, std::string called) {
    return model.parts.add(ModelPicture{std::move(called), std::make_shared<std::string>(encode_png(image))});
}

int Scenery::ground_material(const std::string& called, const Image& light, int grass, int earth) {
    ModelMaterial material;
    material.look.name = called;
    material.look.family = velkor::MAP_FAMILY;
    material.features = {std::string(velkor::TEXTURED), std::string(velkor::LIGHTMAP), std::string(velkor::PATHS)};
    material.values.emplace_back("lm_level", Vec4{velkor::LM_LEVEL, 0, 0, 0});
    material.textures.emplace_back("tex", ModelTexture{grass});
    material.textures.emplace_back("paths", ModelTexture{earth});
    ModelTexture lm{add_picture(light, called + "_light"), TextureOptions::surface(Filter::SMOOTH, Wrap::CLAMP)};
    material.textures.emplace_back("lm", lm);
    return model.parts.add(std::move(material));
}

Image Scenery::add_ground(const Daylight& daylight, const Ground& ground) {
    float reach = land.reach();
    Net net(int(2 * reach * NET_SCALE));
    ReliefOptions options;
    options.error = [&](Vec2 at) {
        return 0.25f + std::max(0.f, std::max(std::abs(at.x), std::abs(at.y)) - 900) / 200;
    };
    options.most = 30000;
    follow(net, reach, [&](Vec2 at) { return land.height(at); }, options);

    Shape near, far;
    for (Shape* part : {&near, &far}) {
        for (Net::Place point : net.points) {
            part->add_point(land.place(from_net(point, reach)));
        }
    }
    float half = ground.close_up / 2;
    auto is_near = [&](int point) {
        Vec3 at = near.points[size_t(point)].at;
        return std::max(std::abs(at.x), std::abs(at.z)) < half;
    };
    for (const Net::Triangle& t : net.triangles) {
        auto [a, b, c] = t.points;
        bool close = is_near(a) && is_near(b) && is_near(c);
        Shape& part = close ? near : far;
        Face& face = part.add_face(a, c, b);
        for (size_t i = 0; i < 3; ++i) {
            Vec3 at = part.points[size_t(face.corners[i].point)].at;
            face.corners[i].uv = Vec2{at.x, at.z} / ground.tile;
            face.corners[i].uv2 = Vec2{at.x, at.z} / (close ? 2 * half : 2 * reach) + Vec2{0.5f, 0.5f};
        }
    }
    int grass = add_picture(ground.grass, "grass"), earth = add_picture(ground.earth, "earth");
    auto add = [&](Shape& part, const std::string& called, float width) {
        Image light = ground_picture(daylight, _mood, land, {}, width, 1024, ground.cover);
        int material = ground_material(called, light, grass, earth);
        model.place(model.mesh(called, part.crease(180).drop_loose_points(), material), called);
        return light;
    };
    add(near, "ground_near", 2 * half);
    return add(far, "ground_far", 2 * reach);
}

Image Scenery::minimap(const Ground& ground, const Image& light) const {
    auto mean = [](const Image& image) { return Painting(scaled(image, 1, 1)).pixel(0, 0); };
    Color grass = mean(ground.grass), earth = mean(ground.earth);
    Painting lit(light);
    Overview overview({}, ground.minimap, 1024);
    overview.ground([&](Vec2 at) {
        Color there = lit.at(at / (2 * land.reach()) + Vec2{0.5f, 0.5f});
        Color color = mix(grass, earth, smooth_step(0.35f, 0.65f, there.a));
        auto channel = [&](float Color::* c) {
            return to_srgb(std::min(1.f, to_linear(color.*c) * to_linear(there.*c) * velkor::LM_LEVEL));
        };
        return Color{channel(&Color::r), channel(&Color::g), channel(&Color::b)};
    });
    overview.add(_shady);
    return overview.image();
}

void Scenery::add_built(const Daylight& daylight) {
    if (!_built.faces.empty()) {
        daylight.fall_on(_built);
        model.set_light_picture(_built_material, daylight.gradient());
        model.place(model.mesh("built", _built, _built_material), "built");
    }
    if (!_glow.faces.empty()) {
        model.place(model.mesh("glow", _glow, _glow_material), "glow");
    }
}

void Scenery::save(const std::filesystem::path& folder, const Ground& ground, Vec2 start) {
    std::filesystem::create_directories(folder);
    std::string ways = write_glb(footing.make(start));
    std::ofstream(folder / "nav.glb", std::ios::binary) << ways;
    Daylight daylight(land, _shady, _mood, lamps);
    add_built(daylight);
    Image light = add_ground(daylight, ground);
    save_webp(folder / "minimap.webp", minimap(ground, light));
    model.save(folder / "map.glb");
}

}  // namespace maps
