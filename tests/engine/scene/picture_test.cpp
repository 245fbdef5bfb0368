// What worlds look like on the screen and in the user interface.
#include "../render/screen.h"
#include "engine/render/astc.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/glb_writer.h"
#include "engine/scene/label_node.h"
#include "engine/scene/light_node.h"
#include "engine/scene/model.h"
#include "engine/scene/particles.h"
#include "engine/scene/scene_view.h"
#include "engine/scene/sprite_node.h"
#include "engine/ui/ui.h"
#include "stand.h"

namespace engine {
namespace {

MaterialPtr colored(Color color) {
    auto material = std::make_shared<Material>();
    material->base_color = color;
    return material;
}

// A post with an arm that can be raised.
class Figure : public Node3D {
public:
    explicit Figure(Color color) {
        skeleton.add_bone("body", -1, {});
        arm = skeleton.add_bone("arm", 0, Placement::moved({0, 14, 0}));
        MeshArrays shape = capsule_shape(3, 18, 16, 6);
        size_t body = shape.positions.size();
        shape.weights.assign(body, {{0}, {1}});
        MeshArrays limb = box_shape({10, 2, 2});
        for (size_t i = 0; i < limb.positions.size(); ++i) {
            shape.positions.push_back(limb.positions[i] + Vec3{6, 5, 0});
            shape.normals.push_back(limb.normals[i]);
            shape.weights.push_back({{1}, {1}});
        }
        for (uint32_t index : limb.indices) {
            shape.indices.push_back(index + uint32_t(body));
        }
        shape.uv.clear();
        MeshPtr mesh = make_mesh(shape, colored(color));
        mesh->skin = std::make_shared<Skin>(
            Skin{{{"body", Placement::moved({0, 9, 0})}, {"arm", Placement::moved({0, -5, 0})}}});
        auto& node = skeleton.add<MeshNode>(mesh);
        node.set_skeleton(&skeleton);
    }
    void raise_arm() { skeleton.set_local_pose(arm, {0, 14, 0}, Quat::around({0, 0, 1}, PI / 2)); }

    Skeleton& skeleton = add<Skeleton>();
    int arm;
};

class PictureTest : public ScreenTest {
protected:
    static constexpr Vec2 SIZE{640, 360};

    PictureTest() {
        Ui::main().resize(SIZE);
        Stage::main().view.environment = {.background_color = {0.4f, 0.55f, 0.7f}, .ambient_energy = 0.5f};
    }
    ~PictureTest() override { Tree::main().clear(); }

    Image draw(int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            set_drawing(i + 1 == frames);
            step_clock(1.0 / 60);
            Tree::main().update(1.0 / 60);
            settle_scenes();
            Ui::main().lay_out();
            prepare_graphics();
            begin_screen(SIZE, true);
            draw_scenes({0, 0, SIZE.x, SIZE.y});
            Ui::main().draw();
            Tree::main().end_frame();
        }
        return capture_screen();
    }

    Node3D& world = Tree::main().root().add<Node3D>();
};

bool reddish(Color c) { return c.r > c.g + 0.2f && c.r > c.b + 0.2f; }

TEST_F(PictureTest, BonesMirrorsAndPortraits) {
    auto& camera = world.add<CameraNode>();
    camera.look({0, 20, 70}, {0, 10, 0});
    world.add<LightNode>().set_placement(Placement::turned(Vec3{-0.7f, 0.4f, 0}));
    world.add<MeshNode>(make_mesh(plane_shape({400, 400}), colored({0.5f, 0.65f, 0.4f})));
    auto& raised = world.add<Figure>(Color{0.8f, 0.25f, 0.2f});
    raised.raise_arm();
    auto& mirrored = world.add<Figure>(Color{0.8f, 0.25f, 0.2f});
    mirrored.set_placement(Placement::sized({-1, 1, 1}).at({-20, 0, 0}));

    auto& portrait = Ui::main().root().add<SceneView>();
    portrait.set_rect({440, 20, 180, 240});
    portrait.add<CameraNode>().look({0, 9, 45}, {0, 9, 0});
    portrait.add<LightNode>().set_placement(Placement::turned(Vec3{-0.7f, 0.4f, 0}));
    portrait.add<Figure>(Color{0.85f, 0.6f, 0.2f});

    Image picture = draw(2);
    keep(picture, "scene_figures");
    auto color_of = [&](Vec3 point) {
        Vec2 at = camera.project(point);
        return color_at(picture, int(at.x), int(at.y));
    };
    EXPECT_TRUE(reddish(color_of({0, 23, 0}))) << "the raised arm";
    EXPECT_FALSE(reddish(color_of({9, 14, 0})));
    EXPECT_TRUE(reddish(color_of({-29, 14, 0}))) << "the arm of the mirrored figure";
    Color chest = color_at(picture, 530, 140), corner = color_at(picture, 445, 30);
    EXPECT_GT(chest.r, chest.b + 0.2f);
    EXPECT_GT(corner.b, corner.r) << "the world shows through";
    portrait.hide();
    Color there = color_at(draw(), 530, 140);
    EXPECT_GT(there.b + 0.05f, there.r);
}

class OneFile : public PackagedFiles {
public:
    OneFile(std::string path, std::string bytes) : _path(std::move(path)), _bytes(std::move(bytes)) {}
    bool exists(std::string_view path) const override { return path == _path; }
    std::optional<std::string> read(std::string_view path) const override {
        return exists(path) ? std::optional(_bytes) : std::nullopt;
    }
    std::vector<std::string> list(std::string_view) const override { return {_path}; }

private:
    std::string _path, _bytes;
};

// A compressed picture within a model file arrives on the card, and again after the device took everything away.
TEST_F(PictureTest, TexturesOfModelFiles) {
    Image green(16, 16);
    for (int i = 0; i < 256; ++i) {
        green.set(i % 16, i / 16, {0.1f, 0.8f, 0.2f, 1});
    }
    ModelParts parts;
    parts.add(ModelPicture{"grass", std::make_shared<std::string>(encode_astc(green, {.surface = true}))});
    parts.add(ModelMaterial{.look = {.lit = false}, .textures = {{"base_texture", {0}}}});
    parts.add(ModelMesh{make_mesh(quad_shape({20, 20})), {0}});
    parts.add(ModelNode{.name = "wall", .mesh = 0});
    resources().add_packaged(std::make_unique<OneFile>("wall.glb", write_glb(parts)));

    Loading<Model> loading = load_model("wall.glb");
    Loading<Model> missing = load_model("door.glb");
    EXPECT_TRUE(loading.in_progress());
    finish_background_work();
    ASSERT_TRUE(loading.result());
    EXPECT_EQ(missing.state(), LoadState::FAILED);
    world.add<CameraNode>().look({0, 0, 20}, {});
    world.add(loading.result()->instantiate());
    auto greenish = [&] {
        draw();
        finish_background_work();
        Color c = color_at(draw(2), 320, 180);
        return c.g > c.r + 0.4f && c.g > c.b + 0.4f;
    };
    EXPECT_TRUE(greenish());
    start_graphics();
    EXPECT_TRUE(greenish());
}

TEST_F(PictureTest, WeatherMarksAndNames) {
    auto& camera = world.add<CameraNode>();
    camera.look({0, 25, 90}, {0, 20, 0});
    auto flake = colored({1, 1, 1});
    flake->lit = false;
    flake->vertex_colors = true;
    flake->transparency = Transparency::BLEND;
    ParticleSettings snow{.amount = 600, .life = 2, .material = flake, .size = {1, 1}, .color = {1, 1, 1, 0.9f}};
    snow.ramp = {{0, {1, 1, 1, 0}}, {0.2f, {}}, {1, {0.6f, 0.7f, 1, 1}}};
    snow.box = {60, 5, 40};
    snow.spread = 0.4f;
    snow.speed_low = 18;
    snow.speed_high = 30;
    snow.spin_high = 3;
    auto& source = world.add<ParticleSource>(snow);
    source.set_position({0, 55, 0});

    Image arrow(16, 16);
    for (int y = 0; y < 16; ++y) {
        for (int x = y / 2; x < 16 - y / 2; ++x) {
            arrow.set(x, y, {1, 0.8f, 0.2f, 1});
        }
    }
    auto& mark = world.add<SpriteNode>(Picture{make_texture(arrow)});
    mark.set_width(8);
    mark.set_position({0, 30, 0});
    auto& name = world.add<LabelNode>(font(), "ปลาทอง น้ำฝน");
    name.set_look({.size = 36, .unit = 0.15f, .color = {1, 0.9f, 0.6f}, .outline = 5});
    name.set_position({0, 12, 0});

    Image picture = draw(100);
    keep(picture, "scene_weather");
    EXPECT_GT(source.count(), 450u);
    Vec2 at = camera.project({0, 32, 0});
    Color gold = color_at(picture, int(at.x), int(at.y));
    EXPECT_GT(gold.r, gold.b + 0.4f);
    EXPECT_GT(name.extent().x, 30);

    source.set_emitting(false);
    draw(60);
    EXPECT_GT(source.count(), 0u);
    draw(70);
    EXPECT_EQ(source.count(), 0u);
}

// Windows are made anew twice a second.
TEST_F(PictureTest, APortraitThatIsMadeAnewGoesOnInTheSamePicture) {
    struct Portrait : SceneView {
        Portrait() {
            keep_state();
            name = "portrait";
            set_rect({440, 20, 180, 240});
        }
        TexturePtr picture() { return stage().view.picture({180, 240}); }
    };
    auto& first = Ui::main().root().add<Portrait>();
    draw();
    TexturePtr picture = first.picture();
    first.free();
    auto& next = Ui::main().root().add<Portrait>();
    draw();
    EXPECT_EQ(next.picture(), picture);
}

}  // namespace
}  // namespace engine
