#include "engine/scene/bone_follower.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/scene_view.h"
#include "engine/ui/ui.h"
#include "stand.h"

namespace engine {
namespace {

class Node3DTest : public StandTest {
protected:
    const Placement UNEVEN = Placement::sized({2, 0.5f, -3}).at({10, 0, 0});  // mirrored, too
};

TEST_F(Node3DTest, PlacementsPassThroughUnchanged) {
    Node3D& outer = world.add<Node3D>();
    Node3D& inner = outer.add<Node3D>();
    const Placement flat{{1, 0, 0}, {0, 0, 0}, {0, 0.5f, 1}, {1, 2, 3}};
    outer.set_placement(UNEVEN);
    inner.set_placement(flat);
    EXPECT_EQ(inner.placement(), flat);
    EXPECT_EQ(inner.global(), UNEVEN * flat);
    inner.set_global(Placement::moved({1, 1, 1}));
    EXPECT_THAT(inner.global(), Near(Placement::moved({1, 1, 1})));
    EXPECT_THAT(inner.seen_from(outer), Near(UNEVEN.inverse() * Placement::moved({1, 1, 1})));
}

// Whoever moves, is hung elsewhere or hidden takes the picture of all below along.
TEST_F(Node3DTest, PicturesFollow) {
    Node3D& cart = world.add<Node3D>();
    Node& plain = cart.add<Node>();
    Shown& load = plain.add<Shown>(cube());
    Node3D& elsewhere = world.add<Node3D>();
    elsewhere.set_position({0, 0, 100});
    frame();
    auto shown_at = [&] {
        frame();
        return load.instance().placement().origin;
    };
    cart.set_position({5, 0, 0});
    EXPECT_EQ(shown_at(), Vec3(5, 0, 0));
    cart.set_position({6, 0, 0});
    EXPECT_EQ(load.global_position(), Vec3(6, 0, 0)) << "at once for those who ask";
    cart.set_position({7, 0, 0});
    EXPECT_EQ(shown_at(), Vec3(7, 0, 0)) << "moved twice in a frame, read in between";
    cart.move_under(elsewhere);
    EXPECT_EQ(shown_at(), Vec3(7, 0, 100));
    load.set_world_fixed(true);
    EXPECT_EQ(shown_at(), Vec3(0, 0, 0));
    elsewhere.hide();
    EXPECT_FALSE(load.instance().visible());
    cart.hide();
    elsewhere.show();
    EXPECT_FALSE(load.instance().visible());
    cart.show();
    EXPECT_TRUE(load.instance().visible());
}

TEST_F(Node3DTest, MaterialsOfAMeshNode) {
    auto own = std::make_shared<Material>(), all = std::make_shared<Material>(), one = std::make_shared<Material>();
    MeshPtr mesh = make_mesh(box_shape({1, 1, 1}), own);
    Shown& node = world.add<Shown>(mesh);
    EXPECT_EQ(node.shown_material(0), own);
    node.set_material(all);
    EXPECT_EQ(node.shown_material(0), all);
    node.set_surface_material(0, one);
    EXPECT_EQ(node.shown_material(0), one);
    EXPECT_EQ(node.instance().surface_material(0), one);
    node.set_surface_material(0, nullptr);
    node.set_material(nullptr);
    EXPECT_EQ(node.shown_material(0), own);
    EXPECT_EQ(node.shown_material(7), nullptr);
}

TEST_F(Node3DTest, CamerasOfTwoWorlds) {
    CameraNode& first = world.add<CameraNode>();
    CameraNode& second = world.add<CameraNode>();
    SceneView& view = Ui::main().root().add<SceneView>();
    CameraNode& inner = view.add<CameraNode>();
    EXPECT_EQ(Stage::main().camera(), &first);
    second.make_current();
    EXPECT_EQ(Stage::main().camera(), &second);
    EXPECT_EQ(view.stage().camera(), &inner);
    second.free();
    EXPECT_EQ(Stage::main().camera(), nullptr);

    Stage::main().resize({800, 400});
    first.look({0, 0, 100}, {});
    EXPECT_EQ(first.project({}), Vec2(400, 200));
    EXPECT_TRUE(first.behind({0, 0, 101}));
    EXPECT_THAT(first.ray({400, 200}), Near(Vec3{0, 0, -1}));
    Vec3 point{7, -3, 20};
    EXPECT_THAT(first.ray(first.project(point)), Near(normalized(point - Vec3{0, 0, 100})));
    view.free();
}

}  // namespace
}  // namespace engine
