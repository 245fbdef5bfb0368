#include "import/thinning.h"

#include <gtest/gtest.h>

namespace packaging {
namespace {

// A trunk, and so many leaves that hang free around it.
MeshArrays tree(size_t leaves) {
    MeshArrays arrays = box_shape({1, 30, 1});
    for (size_t i = 0; i < leaves; ++i) {
        for (Vec3 corner : {Vec3{2, 20, 0}, Vec3{3, 20, 0}, Vec3{2, 21, 0}}) {
            arrays.indices.push_back(uint32_t(arrays.positions.size()));
            arrays.positions.push_back(corner + Vec3{0, 0, float(i) * 2});
            arrays.normals.push_back({0, 1, 0});
            arrays.uv.emplace_back();
        }
    }
    return arrays;
}

TEST(ThinningTest, FromAfarEverySecondLeafIsEnough) {
    constexpr size_t TRUNK = 12;
    struct {
        size_t leaves, copies, coarse;
    } const table[] = {{40, 12, TRUNK + 20}, {40, 0, 0}, {6, 12, 0}};
    for (const auto& row : table) {
        ModelParts map;
        map.add(ModelMesh{make_mesh(tree(row.leaves)), {-1}});
        map.add(ModelNode{.name = "oak", .mesh = 0, .copies = std::vector<Placement>(row.copies)});
        thin_plants(map);
        const Surface& surface = map.meshes[0].mesh->surface(0);
        EXPECT_EQ(surface.indices.size() / 3, TRUNK + row.leaves);
        EXPECT_EQ(surface.coarse.size() / 3, row.coarse) << row.leaves << " leaves, " << row.copies << " copies";
        EXPECT_TRUE(surface.sound());
        if (row.coarse > 0) {
            Box fine, coarse;
            for (size_t i = 0; i < 6; ++i) {
                fine.add(surface.position(surface.indices[TRUNK * 3 + i]));
            }
            for (size_t i = 0; i < 3; ++i) {
                coarse.add(surface.position(surface.coarse[TRUNK * 3 + i]));
            }
            EXPECT_GT(coarse.size().x, 1.2f * fine.size().x) << "larger than each of the two that it stands for";
            EXPECT_NEAR(coarse.centre().z, fine.centre().z, 0.01f) << "and between them";
        }
    }
}

}  // namespace
}  // namespace packaging
