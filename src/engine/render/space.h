// The content of one 3D world, ready for drawing. The nodes of the scene keep their part of it up to date through the
// handles below: a handle's thing is in the space as long as the handle lives. Nothing here knows nodes.
//
//     SpacePtr space = make_space();
//     MeshInstance house(space, house_mesh);
//     house.place(Placement::moved({40, 0, 12}));
//     house.set_range(850);
//
//     auto pose = std::make_shared<Palette>();
//     MeshInstance hero(space, hero_mesh), cape(space, cape_mesh);
//     hero.set_palette(pose);
//     cape.set_palette(pose);                          // equal binds, one palette
//     pose->bones[i] = bone_pose[i] * bind[i].inverse; // every frame, as it moves
//
// All of it belongs to the main thread.
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"

#include <memory>
#include <span>
#include <vector>

namespace engine {

class SpaceArrays;
struct Showing;
using SpacePtr = std::shared_ptr<SpaceArrays>;

SpacePtr make_space();

// Where the binds of a skin stand now, in the space of the skeleton. Change it freely between frames.
struct Palette {
    std::vector<Placement> bones;

    // Where the copy for the view that was drawn last lies on the card.
    mutable uint64_t view = 0;
    mutable int at = 0;
};
using PalettePtr = std::shared_ptr<Palette>;

using Placements = std::shared_ptr<const std::vector<Placement>>;

// A place in the arrays of a space, freed with its owner.
class SpaceSlot {
public:
    explicit operator bool() const { return _space != nullptr; }
    const SpacePtr& space() const { return _space; }

protected:
    enum Kind : uint8_t { MESH, QUADS, SPRITES, LIGHT };

    SpaceSlot() = default;
    SpaceSlot(SpacePtr space, Kind kind, int number) : _space(std::move(space)), _kind(kind), _number(number) {}
    SpaceSlot(SpaceSlot&& o) noexcept : _space(std::move(o._space)), _kind(o._kind), _number(o._number) {}
    SpaceSlot& operator=(SpaceSlot&& o) noexcept;
    ~SpaceSlot();

    SpacePtr _space;
    Kind _kind = MESH;
    int _number = 0;
};

// Whether and when a thing is drawn; common to everything that can be seen.
class Visible : public SpaceSlot {
public:
    void set_visible(bool on);
    // A view draws what shares a layer with its camera. 0: none at all.
    void set_layers(uint32_t layers);
    // Not drawn when its middle is farther from the camera than this; 0 is at any distance.
    void set_range(float range);
    // Widens the box by which it is found to be out of sight.
    void set_margin(float margin);

    bool visible() const;

protected:
    using SpaceSlot::SpaceSlot;
    void changed();

private:
    Showing& showing() const;
};

class MeshInstance : public Visible {
public:
    MeshInstance() = default;
    MeshInstance(SpacePtr space, MeshPtr mesh);

    void place(const Placement& placement);
    void set_mesh(MeshPtr mesh);
    // For meshes with a skin: `place` then says where the skeleton stands. As many bones as the skin has binds.
    void set_palette(PalettePtr palette);
    // Instead of once, the mesh is drawn at each of these, seen from `place`. None: once again.
    void set_copies(Placements copies);

    // In this order: the override of a surface, the material for everything, the mesh's own.
    void set_surface_material(size_t surface, MaterialPtr material);
    void set_material(MaterialPtr material);
    // Drawn once more over all surfaces.
    void set_overlay(MaterialPtr material);
    // Three numbers for the shader: what many things with one material differ in.
    void set_numbers(Vec3 numbers);

    const Placement& placement() const;
    const MeshPtr& mesh() const;
    const PalettePtr& palette() const;
    const MaterialPtr& surface_material(size_t surface) const;

private:
    void measure();
};

// Loose quads in the world, such as sparks, trails and bolts of light. They stay until they are replaced; whoever
// moves them clears and adds them anew in every frame.
//
//     sparks.clear();
//     for (const Spark& s : live) sparks.add(s.corners, WHOLE_TEXTURE, s.color);
class Quads : public Visible {
public:
    struct Corner {
        Vec3 position;
        Vec2 uv;
        uint32_t color;  // bytes in the order red, green, blue, opacity
    };

    Quads() = default;
    Quads(SpacePtr space, MaterialPtr material);

    // Corners in the order top left, top right, bottom left, bottom right.
    void add(const Vec3 (&corners)[4], const Vec2 (&uv)[4], Color color) {
        Corner* to = add(1).data();
        uint32_t bits = bytes_of(color);
        for (int i = 0; i < 4; ++i) {
            to[i] = {corners[i], uv[i], bits};
        }
    }
    // Room for so many quads, to be filled by the caller at once.
    std::span<Corner> add(size_t quads) {
        size_t at = _list->count;
        _list->count += quads * 4;
        if (_list->count > _list->corners.size()) {
            _list->corners.resize(_list->count * 2);
        }
        return {_list->corners.data() + at, quads * 4};
    }
    void clear() { _list->count = 0; }
    size_t size() const { return _list->count / 4; }

    void set_material(MaterialPtr material);

    static uint32_t bytes_of(Color c) {
        auto byte = [](float v) { return uint32_t(std::clamp(v, 0.f, 1.f) * 255 + 0.5f); };
        return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
    }
    struct List {
        std::vector<Corner> corners;  // of which the first `count` are in use
        size_t count = 0;
    };

private:
    List* _list = nullptr;
};

// A flat picture that turns towards whoever looks at it.
struct Sprite {
    Vec3 place;
    Vec2 size{1, 1};
    Vec2 offset;     // of its middle, across and up as the viewer sees it
    float turn = 0;  // in radians, counter-clockwise
    Rect uv{0, 0, 1, 1};
    Color color;
};

enum class Facing : uint8_t {
    CAMERA,
    UPRIGHT,  // only turns about the vertical axis
};

// Weather, auras, marks over heads, the letters of a name (label.h): all of them are sprites.
class Sprites : public Visible {
public:
    Sprites() = default;
    Sprites(SpacePtr space, MaterialPtr material, Facing facing = Facing::CAMERA);

    // Change them freely.
    std::vector<Sprite>& sprites();
    // Their places are seen from here.
    void place(Vec3 origin);
    void set_material(MaterialPtr material);
};

// Light from far away, without shadows. Of a space's lights the first four count.
struct Light {
    Vec3 direction{0, -1, 0};  // in which it shines
    Color color;
    float energy = 1;
    float specular = 0;   // how strongly smooth surfaces throw it back
    bool in_sky = false;  // also shows as a sun

    bool operator==(const Light&) const = default;
};

class LightInstance : public SpaceSlot {
public:
    LightInstance() = default;
    LightInstance(SpacePtr space, const Light& light);

    void set(const Light& light);
};

}  // namespace engine
