// A place for 3D nodes without a window, and meshes that tell where they are shown.
#pragma once

#include "engine/base/time.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ostream>

namespace engine {

inline std::ostream& operator<<(std::ostream& out, Vec3 v) {
    return out << "(" << v.x << ", " << v.y << ", " << v.z << ")";
}
inline std::ostream& operator<<(std::ostream& out, const Placement& p) {
    return out << "x " << p.x << " y " << p.y << " z " << p.z << " at " << p.origin;
}

inline bool close(Vec3 a, Vec3 b) { return distance(a, b) < 1e-4f; }
inline bool close(const Placement& a, const Placement& b) {
    return close(a.x, b.x) && close(a.y, b.y) && close(a.z, b.z) && close(a.origin, b.origin);
}
MATCHER_P(Near, wanted, "") { return close(arg, wanted); }

class Shown : public MeshNode {
public:
    using MeshNode::MeshNode;

    const MeshInstance& instance() { return static_cast<MeshInstance&>(*thing()); }
    // Where a point of the mesh is seen that hangs on one bind only.
    Vec3 seen(Vec3 point, size_t bind) {
        return instance().placement() * (instance().palette()->bones.at(bind) * point);
    }
};

class StandTest : public testing::Test {
protected:
    ~StandTest() override { Tree::main().clear(); }

    void frame(double seconds = 1.0 / 64) {
        step_clock(seconds);
        Tree::main().update(seconds);
        settle_scenes();
        Tree::main().end_frame();
    }

    static MeshPtr cube() { return make_mesh(box_shape({2, 2, 2})); }
    // A mesh with one bind for each bone; all of them were modelled at the origin.
    static MeshPtr skinned(std::initializer_list<const char*> bones) {
        auto skin = std::make_shared<Skin>();
        for (const char* bone : bones) {
            skin->binds.push_back({bone, {}});
        }
        MeshPtr mesh = cube();
        mesh->skin = skin;
        return mesh;
    }

    Node3D& world = Tree::main().root().add<Node3D>();
};

}  // namespace engine
