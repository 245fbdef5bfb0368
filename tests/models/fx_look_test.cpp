/*
 * Plays single-part effects from files in memory, draws them and compares the colour in the middle
 * of the picture. The effects live in the main stage's space, which the view is pointed at, and a
 * camera node takes over the view's placement so that both look from the same spot.
 */
#include "../engine/render/world.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/stage.h"
#include "models/effects/fx.h"
#include "wardrobe.h"

namespace velkor {
namespace {

// Effects as pixels: in front of the test's own camera, on black.
class FxLookTest : public WorldTest {
protected:
    FxLookTest() {
        resources().add_packaged(std::make_unique<FilesInMemory>());
        view.space = Stage::main().space();
        world.add<CameraNode>().set_global(view.camera.placement);
    }
    ~FxLookTest() override {
        Tree::main().clear();
        FilesInMemory::all().clear();
    }

    // Give a new name for each look, because effects once read are kept.
    Color color_of(const std::string& name, EffectPart part) {
        FilesInMemory::all()["data/fx/eff/" + name + ".json"] = write_effect({.parts = {std::move(part)}});
        Ref<FxInst> effect = fx.play(name, {});
        // Textures and meshes load in the background, so several rounds are needed. Their steps
        // add up to 0.02 seconds, which hardly ages a part that lives for one.
        for (int i = 0; i < 20; ++i) {
            finish_background_work();
            Tree::main().update(0.001);
            settle_scenes();
            draw();
        }
        Color color = middle();
        fx.stop(effect);
        return color;
    }

    Node& world = Tree::main().root().add<Node3D>();
    Fx& fx = world.add<Fx>();
};

TEST_F(FxLookTest, ColoursAreBrightenedAsPeopleSeeThem) {
    SpriteDef sprite{.texture = "none", .color = {0.5f, 0.2f, 0.8f}, .size = Curve::steady(8)};
    expect_color(color_of("plain", {.life = 1, .what = sprite}), {0.5f, 0.2f, 0.8f});
    sprite.blend = SpriteBlend::ADD_2;
    // ADD_2 doubles the colour and the screen cuts it off: 0.5 and 0.8 end at 1, 0.2 at 0.4.
    expect_color(color_of("bright", {.life = 1, .what = sprite}), {1, 0.4f, 1});
}

TEST_F(FxLookTest, MeshesHaveTheColourOfTheirPart) {
    ModelParts parts;
    // Green, so that the mesh's own colour would show if it were not replaced by the part's,
    // doubled by its gain.
    int material = parts.add(ModelMaterial{.look = {.base_color = {0, 1, 0}}});
    parts.add(ModelMesh{make_mesh(quad_shape({4, 4})), {material}});
    parts.add(ModelNode{.name = "leaf", .mesh = 0});
    FilesInMemory::all()["data/fx/effmesh/leaf.glb"] = write_glb(parts);
    SolidDef solid{.mesh = "leaf", .gain = Gain::TWICE, .color = {0.3f, 0.2f, 0.1f}};
    expect_color(color_of("solid", {.life = 1, .what = solid}), {0.6f, 0.4f, 0.2f}, 3 / 255.f);
}

}  // namespace
}  // namespace velkor
