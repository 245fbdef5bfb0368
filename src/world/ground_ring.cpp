#include "world/ground_ring.h"

#include "world/world_map.h"

#include <cmath>
#include <numbers>

namespace velkor {
namespace {

// Bright in the middle, and nothing at both ends.
Image glow() {
    constexpr int WIDTH = 32, HEIGHT = 8;
    Image image(WIDTH, HEIGHT);
    for (int x = 0; x < WIDTH; ++x) {
        float from_middle = std::abs(2 * (float(x) + 0.5f) / WIDTH - 1);
        for (int y = 0; y < HEIGHT; ++y) {
            image.set(x, y, {1, 1, 1, 1 - from_middle});
        }
    }
    return image;
}

MeshPtr piece() {
    auto light = std::make_shared<Material>();
    light->base_color = {1, 0.45f, 0.25f, 0.9f};
    light->base_texture = make_texture(glow(), TextureOptions::surface(Filter::SMOOTH, Wrap::CLAMP));
    light->transparency = Transparency::BLEND;
    light->blending = Blending::ADD;
    light->two_sided = true;
    light->lit = false;
    return make_mesh(quad_shape({16, 14}), light);
}

std::vector<Placement> circle(const WorldMap& map, Vec3 middle, float radius, float height) {
    constexpr int PIECES = 24;
    constexpr float ABOVE_GROUND = 7, PI = std::numbers::pi_v<float>;
    std::vector<Placement> places;
    for (int i = 0; i < PIECES; ++i) {
        float angle = 2 * PI * float(i) / PIECES;
        Vec3 place = middle + Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
        place.y = map.ground_y(place.x, place.z, height).value_or(height) + ABOVE_GROUND;
        places.push_back(Placement::turned(Vec3{0, PI / 2 - angle, 0}).at(place));
    }
    return places;
}

}  // namespace

MeshNode& add_ground_ring(Node& to, const WorldMap& map, Vec3 middle, float radius, float height) {
    auto& ring = to.add<MeshNode>(piece());
    ring.set_copies(circle(map, middle, radius, height));
    return ring;
}

}  // namespace velkor
