/*
 * Checks the simple shapes that are added to skinned models for drawing crowds. A ball with a
 * two-coloured picture goes through add_crowd_shapes and then optimize_meshes, and the second
 * surface of its mesh is compared with the first in size, height and colours. A mesh without a
 * skin must stay as it was.
 */
#include "import/crowd.h"

#include "import/packing.h"

#include <gtest/gtest.h>

namespace packaging {
namespace {

// A ball on a bone, red above and blue below.
ModelParts ball() {
    Image image(2, 2);
    for (int x : {0, 1}) {
        image.set(x, 0, {1, 0, 0});
        image.set(x, 1, {0, 0, 1});
    }
    MeshArrays arrays = capsule_shape(5, 12, 48, 24);
    for (size_t i = 0; i < arrays.positions.size(); ++i) {
        // 0.25 and 0.75 are the middles of the two rows of the picture, so no colour is mixed with
        // the other.
        arrays.uv[i] = {0.5f, arrays.positions[i].y > 0 ? 0.25f : 0.75f};
    }
    arrays.weights.assign(arrays.positions.size(), {{0}, {1}});
    ModelParts parts;
    // The parts refer to each other by index, here 0 throughout.
    parts.add(ModelPicture{"paint", std::make_shared<std::string>(encode_png(image))});
    parts.add(ModelMaterial{.textures = {{"base_texture", {0}}}});
    MeshPtr mesh = make_mesh(arrays);
    mesh->skin = std::make_shared<Skin>(Skin{{{"root", {}}}});
    parts.add(ModelMesh{mesh, {0}});
    parts.add(ModelNode{.name = "ball", .mesh = 0});
    return parts;
}

TEST(CrowdShapesTest, HaveFewTrianglesInTheColoursOfThePicture) {
    ModelParts parts = ball();
    add_crowd_shapes(parts, 0.4f);
    optimize_meshes(parts);
    const Mesh& mesh = *parts.meshes[0].mesh;
    ASSERT_EQ(mesh.surfaces().size(), 2u);
    EXPECT_EQ(parts.meshes[0].materials, (std::vector{0, 0}));
    const Surface &whole = mesh.surface(0), &crowd = mesh.surface(1);
    EXPECT_EQ(crowd.format, CROWD_FORMAT);
    EXPECT_LT(crowd.indices.size(), whole.indices.size() / 3);
    // `coarse` is a second, still rougher list of corners; more than 30 means more than ten
    // triangles.
    EXPECT_LT(crowd.coarse.size(), whole.indices.size() / 6);
    EXPECT_GT(crowd.coarse.size(), 30u);
    EXPECT_NEAR(crowd.box.size().y, 12, 0.8f);
    MeshArrays arrays = crowd.arrays();
    for (size_t i = 0; i < arrays.positions.size(); ++i) {
        EXPECT_EQ(arrays.colors[i], arrays.positions[i].y > 0 ? Color(1, 0, 0) : Color(0, 0, 1)) << i;
    }
    // So that nothing else has to be read for them.
    std::vector<uint32_t> coarse = crowd.coarse;
    // Sorted and without repetitions, the indices have no gap if the last plus one equals their
    // count: 0, 1, 2 passes, 0, 1, 4 doesn't.
    std::ranges::sort(coarse);
    coarse.erase(std::ranges::unique(coarse).begin(), coarse.end());
    EXPECT_EQ(coarse.back() + 1, coarse.size());
}

TEST(CrowdShapesTest, StiffMeshesHaveNone) {
    ModelParts parts = ball();
    parts.meshes[0].mesh->skin = nullptr;
    add_crowd_shapes(parts, 0.4f);
    EXPECT_EQ(parts.meshes[0].mesh->surfaces().size(), 1u);
}

}  // namespace
}  // namespace packaging
