// Loose quads in the world, such as sparks, trails and bolts of light, made anew by their owner in every frame. They
// are given in world coordinates, wherever the node hangs.
//
//     QuadsNode& sparks = effect.add<QuadsNode>(material);
//     sparks.clear();
//     for (const Spark& s : live) sparks.add(s.corners, WHOLE_TEXTURE, s.color);
#pragma once

#include "engine/scene/visual_node.h"

namespace engine {

class QuadsNode : public VisualNode {
public:
    explicit QuadsNode(MaterialPtr material) : _material(std::move(material)) {}

    void set_material(MaterialPtr material);
    const MaterialPtr& material() const { return _material; }

    // Outside of the tree nothing is kept.
    void clear() { _thing ? _thing.clear() : void(); }
    // Corners in the order top left, top right, bottom left, bottom right.
    void add(const Vec3 (&corners)[4], const Vec2 (&uv)[4], Color color) {
        _thing ? _thing.add(corners, uv, color) : void();
    }
    // Room for so many quads, four corners each, to be filled at once; empty outside of the tree.
    std::span<Quads::Corner> add(size_t quads) { return _thing ? _thing.add(quads) : std::span<Quads::Corner>(); }
    size_t size() const { return _thing ? _thing.size() : 0; }

    Own<Node> copy_self() const override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override { _thing = {}; }
    Visible* thing() override { return _thing ? &_thing : nullptr; }

private:
    MaterialPtr _material;
    Quads _thing;
};

}  // namespace engine
