/*
 * Builds the 3D world: ground, a ring path with walkers, a wood around it, a fire and falling
 * blossoms. make_world() sets up the main stage's view, hangs everything under one node and gives
 * that to the caller. Walkers move by the time passed, while the fire is drawn anew from the clock
 * at each update and keeps nothing in between. Trees and figures are placed by formula and not by
 * chance, so they start alike at each run.
 */
#include "showroom/world_page.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/label_node.h"
#include "engine/scene/light_node.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/particles.h"
#include "engine/scene/quads_node.h"
#include "engine/scene/stage.h"
#include "engine/ui/text_style.h"
#include "showroom/figure.h"

#include <cmath>

namespace showroom {

using namespace engine;

namespace {

constexpr Color SKY_BLUE = "#7fb4e6"_color;
constexpr Color HAZE = "#cfe0ea"_color;

MaterialPtr plain(Color color) {
    auto material = std::make_shared<Material>();
    material->base_color = color;
    return material;
}

// ---- surroundings

void set_environment(Environment& environment) {
    environment.background = Background::SKY;
    // The horizon, the ground's edge and the fog share HAZE, so that far ground fades into the sky
    // without a seam.
    environment.sky = {.top = SKY_BLUE, .horizon = HAZE, .ground_horizon = HAZE, .ground_bottom = HAZE.darkened(0.3f)};
    environment.ambient_color = "#c8d4e8"_color;
    environment.ambient_energy = 0.65f;
    environment.fog = true;
    environment.fog_color = HAZE;
    environment.fog_density = 0.0016f;
    environment.glow = true;
}

// One mesh in two colours, and places for it all around, but not where people walk.
void plant_wood(Node3D& world) {
    MeshPtr tree = make_mesh(capsule_shape(1.6f, 16, 10, 2), plain("#8a6242"_color));
    for (float crown : {0.f, 1.f, 2.f}) {
        // Radii of 9, 6.6 and 4.2, with heights of twice that, give round balls.
        MeshArrays ball = capsule_shape(9 - crown * 2.4f, 18 - crown * 4.8f, 14, 6);
        for (Vec3& p : ball.positions) {
            // Flattened first and lifted after, or the lift would shrink too. The balls end up
            // around heights 13, 20 and 27.
            p.y = p.y * 0.8f + 13 + crown * 7;
        }
        tree->add(Surface(ball, plain(mix("#3f8f5a"_color, "#9ccf6a"_color, crown / 2))));
    }
    std::vector<Placement> places;
    for (int i = 0; i < 400; ++i) {
        // Each tree is turned by the golden angle from the last, so no rows form, and the square
        // root keeps the outer wood from thinning out. The distance runs from 90 for the first to
        // about 609 for the last, well outside the path.
        float angle = float(i) * 2.399963f, distance = 90 + 26 * std::sqrt(float(i));
        float size = 0.8f + 0.5f * std::abs(std::sin(float(i) * 12.9f));
        Vec3 place{std::sin(angle) * distance, 7 * size, std::cos(angle) * distance};
        places.push_back(Placement::sized({size, size, size}).at(place));
    }
    world.add<MeshNode>(tree).set_copies(std::move(places));
}

// A flat ring on which people walk.
void add_path(Node3D& world) {
    MeshArrays ring = torus_shape(24, 36, 64, 3);
    for (Vec3& p : ring.positions) {
        // All points go to one height just above the ground, so that the two surfaces do not fight
        // for the same depth. The torus's own normals no longer fit then and are replaced by
        // upward ones.
        p.y = 0.1f;
    }
    ring.normals.assign(ring.positions.size(), {0, 1, 0});
    world.add<MeshNode>(make_mesh(ring, plain("#e3cfa4"_color)));
}

// ---- people

class Walker : public Node3D {
public:
    // The phase also sets the starting angle: 0, 0.5, 1.1 and 1.7 give 0, 1.5, 3.3 and 5.1
    // radians, spread around the circle.
    Walker(const char* called, const FigureLook& look, float radius) : _radius(radius), _angle(float(look.phase) * 3) {
        add(make_figure(look));
        auto& plate = add<LabelNode>(default_font(), called);
        plate.set_position({0, 24, 0});
        plate.set_look({.size = 36, .unit = 0.09f, .color = "#ffe9a8"_color, .outline = 8});
        set_updating(true);
    }

protected:
    void update(double seconds) override {
        // Divided by the radius, the speed is 14 units a second on any circle; at radius 30 a
        // round takes about 13.5 seconds. The radius must not be 0.
        _angle += float(seconds) * 14 / _radius;
        Vec3 place{std::sin(_angle) * _radius, 0, std::cos(_angle) * _radius};
        // The way forward at this angle is (cos, -sin), which is a quarter turn on from the place
        // itself.
        set_placement(Placement::turned(Vec3{0, _angle + PI / 2, 0}).at(place));
    }

private:
    float _radius;
    float _angle;
};

void add_people(Node3D& world) {
    world.add<Walker>("ปลาทอง", FigureLook{"#e2725b"_color, "#3d6fb5"_color, 0}, 30.f);
    world.add<Walker>("น้ำฝน", FigureLook{"#5aa9a0"_color, {0, 0, 0, 0}, 0.5}, 30.f);
    world.add<Walker>("ภูผา", FigureLook{"#d9a441"_color, "#7a4a9c"_color, 1.1}, 30.f);
    world.add<Walker>("ข้าวปั้น", FigureLook{"#6f7fc9"_color, "#e9e2d0"_color, 1.7}, 30.f);
}

// ---- effects

TexturePtr soft_spot() {
    Image image(64, 64);
    for (int y = 0; y < 64; ++y) {
        for (int x = 0; x < 64; ++x) {
            float far = distance(Vec2{float(x), float(y)}, {31.5f, 31.5f}) / 31.5f;
            // Without the max, the corners, where far is about 1.41, would have a negative value
            // squared into a visible one. Halfway out the alpha is 0.25.
            image.set(x, y, Color{1, 1, 1, std::pow(std::max(0.f, 1 - far), 2.f)});
        }
    }
    return make_texture(std::move(image));
}

MaterialPtr glow(Blending blending) {
    auto material = std::make_shared<Material>();
    material->lit = false;
    material->vertex_colors = true;
    material->two_sided = true;
    material->transparency = Transparency::BLEND;
    material->blending = blending;
    material->base_texture = soft_spot();
    return material;
}

// Sparks that circle a fire, added to what lies behind, and smoke that takes light away.
class Fire : public Node3D {
public:
    Fire() : _smoke(add<QuadsNode>(glow(Blending::SUBTRACT))), _sparks(add<QuadsNode>(glow(Blending::ADD))) {
        set_updating(true);
    }

protected:
    void update(double) override {
        _sparks.clear();
        _smoke.clear();
        for (int i = 0; i < 60; ++i) {
            // A spark lives 2 seconds. Steps of 0.618 scatter the ages: 0, 0.618 and 0.236 for the
            // first three at time 0.
            float age = std::fmod(float(now()) * 0.5f + float(i) * 0.618f, 1.f);
            float angle = float(i) * 2.4f + float(now());
            Vec3 place{std::sin(angle) * (3 - age), 1 + age * 20, std::cos(angle) * (3 - age)};
            // Size and colour both fade to nothing at age 1, so the jump back to the start does
            // not show.
            add_spot(_sparks, place, 3.4f * (1 - age), mix("#ffb03a"_color, "#ff3a20"_color, age).faded(1 - age));
            if (i % 5 == 0) {
                add_spot(_smoke, place + Vec3{0, 14, 0}, 4 + 9 * age, Color{0.5f, 0.45f, 0.4f, 0.4f * (1 - age)});
            }
        }
    }

private:
    void add_spot(QuadsNode& to, Vec3 place, float size, Color color) {
        CameraNode* camera = stage().camera();
        // size is half the side, as the corners lie one right and one up from the middle. The quad
        // faces the camera as long as the fire's node is not turned itself.
        Vec3 right = camera ? camera->right() * size : Vec3{size, 0, 0};
        Vec3 up = camera ? camera->up() * size : Vec3{0, size, 0};
        to.add({place - right + up, place + right + up, place - right - up, place + right - up},
               {{0, 0}, {1, 0}, {0, 1}, {1, 1}}, color);
    }

    QuadsNode& _smoke;
    QuadsNode& _sparks;
};

void add_blossoms(Node3D& world) {
    ParticleSettings petals;
    petals.amount = 420;
    petals.life = 9;
    petals.material = glow(Blending::MIX);
    petals.size = {1.8f, 1.3f};
    petals.color = "#ff9fc0"_color;
    petals.box = {110, 4, 110};
    petals.direction = {0.3f, -1, 0.1f};
    petals.spread = 0.4f;
    petals.speed_low = 6;
    petals.speed_high = 11;
    petals.spin_low = -2;
    petals.spin_high = 2;
    world.add<ParticleSource>(petals).set_position({0, 62, 0});
}

}  // namespace

Own<Node3D> make_world() {
    auto world = make<Node3D>();
    // Changes the main stage at once, before the returned node hangs anywhere.
    set_environment(Stage::main().view.environment);
    Stage::main().view.samples = 4;

    auto& sun = world->add<LightNode>("#fff0d8"_color, 0.95f);
    sun.set_placement(Placement::turned(Vec3{radians(-48), radians(35), 0}));
    sun.set_in_sky(true);
    // Reaches 1500 units each way, far beyond the outermost trees.
    world->add<MeshNode>(make_mesh(plane_shape({3000, 3000}), plain("#8fc27a"_color)));
    add_path(*world);
    plant_wood(*world);
    add_people(*world);
    world->add<Fire>();
    add_blossoms(*world);

    auto& camera = world->add<CameraNode>();
    camera.look({18, 40, 92}, {0, 12, 0});
    camera.make_current();
    return world;
}

}  // namespace showroom
