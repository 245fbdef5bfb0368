// Everything that a camera sees of a space, in the order in which it is drawn. All views share one, in turn.
//
//     list.gather(space, camera, size);       // finds what is visible, sorts it, and puts equal things together
//     list.upload(view_block);                // once for all
//     list.draw(DrawPass::SOLID);
//     draw_sky();
//     list.draw(DrawPass::TRANSPARENT);
#pragma once

#include "engine/render/crowd_store.h"
#include "engine/render/gl.h"
#include "engine/render/mesh_on_card.h"
#include "engine/render/placement_store.h"
#include "engine/render/prepared_material.h"
#include "engine/render/quad_store.h"
#include "engine/render/space_arrays.h"
#include "engine/render/view.h"

#include <span>
#include <vector>

namespace engine {

// LAYER: further passes over solid things, at the very same depth.
enum class DrawPass : uint8_t { SOLID, LAYER, PREPASS, TRANSPARENT };

class DrawList {
public:
    void gather(SpaceArrays& space, const Camera& camera, Vec2 size);
    // `view` is what all shaders read of it.
    void upload(std::span<const std::byte> view);
    void draw(DrawPass stage);

    int draw_calls() const { return int(_batches.size()); }
    int primitives() const { return _primitives; }
    int visible() const { return _visible; }

private:
    // One pass over one thing.
    struct Item {
        Material::Prepared* material = nullptr;
        // One of these three.
        const SpaceArrays::MeshThing* mesh = nullptr;
        const SpaceArrays::QuadsThing* quads = nullptr;
        const SpaceArrays::SpritesThing* sprites = nullptr;
        SurfaceOnCard* surface = nullptr;  // of the mesh
        bool far = false;
        DrawPass stage = DrawPass::SOLID;
        int pass = 0;  // how many lie below it
    };
    struct Order {
        uint64_t key;
        uint32_t item;
    };
    // One drawing call: equal passes over equal shapes, neighbouring quads of one material, or the crowd.
    struct Batch {
        Material::Prepared* material = nullptr;
        ShaderProgram* program = nullptr;
        SurfaceOnCard* surface = nullptr;  // none: quads
        DrawPass stage = DrawPass::SOLID;
        bool far = false;
        bool mirrored = false;
        bool two_sided = false;
        int first = 0;  // where its first thing or quad lies
        int count = 0;  // none: the crowd

        bool continues(const Batch& o) const {
            return material == o.material && program == o.program && surface == o.surface && far == o.far &&
                   stage == o.stage && mirrored == o.mirrored && two_sided == o.two_sided;
        }
    };

    // Something that may join the crowd.
    struct FigurePart {
        const SpaceArrays::MeshThing* thing;
        const SpaceArrays::Bounds* bounds;
        int triangles;  // in a large crowd
        bool joins = false;
        bool coarse = true;
    };

    void look_through(const Camera& camera, Vec2 size);
    bool is_coarse(const SpaceArrays::MeshThing& thing, const SpaceArrays::Bounds& bounds) const;
    bool in_sight(const SpaceArrays::Bounds& bounds) const;

    void gather_meshes(SpaceArrays& space);
    void add_figures();
    void add_mesh(const SpaceArrays::MeshThing& thing, const SpaceArrays::Bounds& bounds);
    void add_crowd(std::span<const Order> crowd);
    void add_to_crowd(const SpaceArrays::MeshThing& thing, bool coarse);
    void spend(int triangles, int draw_calls);
    float distance_to_figure(Vec3 place) const;
    void gather_quads(SpaceArrays& space);
    void gather_sprites(SpaceArrays& space);
    // A material and those that follow it. The thing's middle decides about the order of transparent ones.
    void add_passes(const Material* material, Item item, Vec3 middle);
    void add(const Item& item, float distance);
    uint64_t solid_key(const Item& item);
    uint64_t transparent_key(const Item& item, float distance);
    void sort(std::vector<Order>& order);

    void make_batches();
    Batch batch_of(const Item& item) const;
    int add_things(const SpaceArrays::MeshThing& thing);
    void write_blocks(std::span<const std::byte> view);
    void set_state(const Batch& batch) const;

    // ---- the camera
    Placement _camera;
    uint32_t _layers = 0;
    float _coarse_from = 0;
    Vec3 _subject;
    Vec4 _planes[5];  // their normals point into the view
    uint64_t _view = 0;

    // What this picture may still cost.
    int _triangles_left = 0, _draw_calls_left = 0;
    std::vector<FigurePart> _figures;
    std::vector<Order> _nearest;  // of them; all that a figure consists of is equally far away
    int _crowd_at = 0;            // the first of its placements

    std::vector<Item> _items;
    std::vector<Order> _order, _half_sorted;
    std::vector<Batch> _batches;
    int _primitives = 0;
    int _visible = 0;

    PlacementStore _placements;
    QuadStore _quads;
    CrowdStore _crowd;
    gl::Stream _blocks{1 << 17};
    size_t _blocks_at = 0;
};

}  // namespace engine
