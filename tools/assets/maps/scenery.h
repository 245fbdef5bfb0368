// A map in the making: the land, what stands on it, and where one can walk.
//
//     Scenery village("village", land, mood);
//     village.build(house(), Placement::moved({0, 0, -200}));  // stands once, with its own light and shadows
//     int oak = village.add_kind("oak", oak_tree());           // many times, drawn in one go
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

// Something with leaves that are seen from both sides, with parts that shine by themselves, or with a room that is only
// seen while its roof is lifted off.
struct Thing {
    Shape matte, leaves, glow, inside;

    Thing() = default;
    Thing(Shape shape) : matte(std::move(shape)) {}
    Thing& add(const Thing& other, const Placement& at = {}) {
        matte.add(other.matte, at);
        leaves.add(other.leaves, at);
        glow.add(other.glow, at);
        inside.add(other.inside, at);
        return *this;
    }
};

Placement standing(Vec3 at, float degrees = 0, float size = 1);

class Scenery {
public:
    static constexpr int NO_HOUSE = 0;

    Scenery(std::string name, const Land& land, Mood mood);

    const std::string name;
    const Land& land;
    Footing footing;
    SourceModel model;
    std::vector<Lamp> lamps;

    // ---- once
    // A house gives way as a whole when somebody would be hidden behind it: `build` takes its number.
    int add_house(const Placement& at);
    void build(const Thing& thing, const Placement& at = {}, int house = NO_HOUSE);
    // The same for ropes and the like, which throw no shadows.
    void hang(const Shape& shape) { _built[NO_HOUSE].matte.add(shape); }
    // Woods and rocks far away, which are lit more simply.
    void build_far(const Shape& shape) { _far.add(shape); }
    // ---- many times. What throws no shadow is small, or flat on the ground.
    int add_kind(const std::string& name, const Thing& thing, bool shady = true);
    // Grass and the like: seen from both sides, and as bright as the ground that it grows from.
    int add_grass(const std::string& kind, const Shape& shape) { return add_green(kind, shape, _grass_material); }
    // The same of what there is by the thousand: it is seen from nearby.
    int add_meadow(const std::string& kind, const Shape& shape) { return add_green(kind, shape, _meadow_material); }
    void plant(int kind, const Placement& at);
    void plant(int kind, Vec2 at, float degrees = 0, float size = 1) {
        plant(kind, standing(land.place(at), degrees, size));
    }

    // ---- walking
    // Nobody walks through a rectangle that stands here.
    void block(const Placement& at, Vec2 size);
    // The two trees of a lantern gate, and an end of the way so far behind them: whoever runs on stays in the gate.
    void block_gate(const Placement& at, float behind);
    // One walks on a rectangle, this far above the foot of its placement.
    void floor(const Placement& at, Vec2 middle, Vec2 size, float above);

    // ---- for surfaces with a look of their own, which are placed in the model by hand
    int add_picture(const Image& image, std::string name);
    // Lies on the ground close to the middle of the map, and in the same light.
    void pave(const std::string& called, const Shape& shape, const Image& picture);
    void add_to_minimap(const Shape& shape) { _flat.add(shape); }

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
    void add_built(const Daylight& daylight);
    std::array<Shape, 2> land_shapes(const Ground& ground) const;
    void add_ground(Shape& shape, const std::string& name, float width, int material);
    // Gives the light on all of it.
    Image add_ground(const Daylight& daylight, const Ground& ground);
    Image minimap(const Ground& ground, const Image& light) const;
    int ground_material(const std::string& name, int light, int picture, int paths = -1);

    int add_green(const std::string& kind, const Shape& shape, int material);
    // In the same light everywhere.
    int steady_material(MaterialData look, Color light);

    // What is lit for good where it stands.
    struct Built {
        Placement at;
        Shape matte, glow, inside;
    };

    Mood _mood;
    int _built_material, _leaf_material, _glow_material, _grass_material, _meadow_material;
    std::vector<Built> _built{1};  // the first is no house
    Shape _far;
    std::vector<Kind> _kinds;
    struct Paving {
        std::string name;
        Shape shape;
        int picture;
    };
    std::vector<Paving> _pavings;
    Shape _shady;  // all that throws shadows
    Shape _flat;   // all else that is seen from above
};

}  // namespace maps
