#include "engine/render/mesh.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

float six_volumes(const MeshArrays& a) {
    float sum = 0;
    std::vector<uint32_t> corners = Surface(a, nullptr).triangles();
    for (size_t i = 0; i < corners.size(); i += 3) {
        sum += dot(a.positions[corners[i]], cross(a.positions[corners[i + 1]], a.positions[corners[i + 2]]));
    }
    return sum;
}

TEST(Mesh, gives_back_what_it_was_made_from) {
    MeshArrays a = quad_shape({2, 4});
    a.uv2 = {{0, 0}, {0.5f, 0}, {0, 0.5f}, {7, -3}};
    a.colors = {{1, 0, 0}, {0, 1, 0, 0.2f}, {}, {}};
    a.weights.assign(4, {{3, 200, 0, 0}, {0.75f, 0.75f}});
    a.tangents.assign(4, {1, 0, 0, -1});
    Surface surface(a, nullptr);
    EXPECT_EQ(surface.format.size(), surface.vertices.size() / 4);
    EXPECT_EQ(surface.box.low, Vec3(-1, -2, 0));
    EXPECT_TRUE(surface.sound());
    MeshArrays b = surface.arrays();
    EXPECT_EQ(b.positions, a.positions);
    EXPECT_EQ(b.normals, a.normals);
    EXPECT_EQ(b.uv, a.uv);
    EXPECT_EQ(b.uv2, a.uv2);
    EXPECT_EQ(b.indices, a.indices);
    EXPECT_EQ(b.colors[1], (Color{0, 1, 0, 0.2f}));
    EXPECT_EQ(b.tangents[0], (Vec4{1, 0, 0, -1}));
    EXPECT_EQ(b.weights[2].binds[1], 200);
    // Together they always make one whole.
    EXPECT_EQ(b.weights[2].weights[0] + b.weights[2].weights[1], 1);

    surface.indices.back() = 4;
    EXPECT_FALSE(surface.sound());
}

TEST(Mesh, ready_made_shapes_face_outwards) {
    EXPECT_NEAR(six_volumes(box_shape({2, 3, 4})), 6 * 24, 1e-3f);
    EXPECT_NEAR(six_volumes(capsule_shape(1, 4, 64, 32)), 6 * PI * (2 + 4.f / 3), 0.2f);
    EXPECT_NEAR(six_volumes(torus_shape(2, 4, 64, 64)), 6 * TAU * 3 * PI, 2);
    for (const MeshArrays& a : {box_shape({2, 3, 4}), capsule_shape(1, 4)}) {
        for (size_t i = 0; i < a.normals.size(); ++i) {
            EXPECT_GT(dot(a.normals[i], a.positions[i]), 0);
        }
    }
}

TEST(Mesh, strips_become_triangles_of_one_turn) {
    MeshArrays strip{.positions = {{0, 1, 0}, {0, 0, 0}, {1, 1, 0}, {1, 0, 0}, {2, 1, 0}},
                     .primitive = Primitive::STRIP};
    strip.compute_normals();
    for (Vec3 normal : strip.normals) {
        EXPECT_EQ(normal, Vec3(0, 0, 1));
    }
}

}  // namespace
}  // namespace engine
