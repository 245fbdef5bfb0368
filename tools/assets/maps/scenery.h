// A map in the making: the land, what stands on it, and where one can walk.
//
//     Scenery village("village", land, mood);
//     village.build(house(), Placement::moved({0, 0, -200}));              // stands once, with its own light and
//     shadows int oak = village.add_kind("oak", oak_tree());                        // many times, drawn in one go
//     village.plant(oak, {120, 40}, 30, 1.2f);
//     village.footing.block(plan(120, -40), 4);
//     village.save(folder);
#pragma once

#include "assets/kit/source_model.h"
#include "assets/maps/daylight.h"
#include "assets/maps/footing.h"

#include <filesystem>
#include <map>

namespace maps {

// Something with parts that shine by themselves.
struct Thing {
    Shape matte, glow;

    Thing() = default;
    Thing(Shape shape) : matte(std::move(shape)) {}
    Thing& add(const Thing& other, const Placement& at = {}) {
        matte.add(other.matte, at);
        glow.add(other.glow, at);
        return *this;
    }
};

Placement standing(Vec3 at, float degrees = 0, float size = 1);

class Scenery {
public:
    Scenery(std::string name, const Land& land, Mood mood);

    const std::string name;
    const Land& land;
    Footing footing;
    SourceModel model;
    std::vector<Lamp> lamps;

    // ---- once
    void build(const Thing& thing, const Placement& at = {});
    // ---- many times. What throws no shadow is small, or flat on the ground.
    int add_kind(const std::string& name, const Thing& thing, bool shady = true);
    void plant(int kind, const Placement& at);
    void plant(int kind, Vec2 at, float degrees = 0, float size = 1) {
        plant(kind, standing(land.place(at), degrees, size));
    }

    // ---- walking
    // Nobody walks through a rectangle that stands here.
    void block(const Placement& at, Vec2 size);

    // ---- at the end
    // What the ground looks like, and the pictures of its two layers.
    struct Ground {
        std::function<Cover(Vec2)> cover;
        Image grass, earth;
        float tile = 64;
        float close_up = 1000;  // so much around the middle has a finer picture of light
        float minimap = 2400;   // how much of the map it shows
    };
    void save(const std::filesystem::path& folder, const Ground& ground, Vec2 start);

private:
    struct Kind {
        int mesh;
        Shape shade;  // empty without shadows
    };
    int glowing_surface(Shape& shape);
    void add_built(const Daylight& daylight);
    // Gives the light on all of it.
    Image add_ground(const Daylight& daylight, const Ground& ground);
    Image minimap(const Ground& ground, const Image& light) const;
    int ground_material(const std::string& name, const Image& light, int grass, int earth);
    int add_picture(const Image& image, std::string name);

    Mood _mood;
    int _built_material, _glow_material;
    Shape _built, _glow;
    std::vector<Kind> _kinds;
    Shape _shady;  // all that throws shadows
};

}  // namespace maps
