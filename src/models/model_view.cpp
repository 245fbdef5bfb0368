#include "models/model_view.h"

#include "engine/scene/light_node.h"
#include "models/pc_model.h"

namespace velkor {
namespace {

void add_light(SceneView& to, Vec2 angles, float energy, Color color) {
    to.add<LightNode>(color, energy).set_placement(Placement::turned(Vec3{radians(angles.x), radians(angles.y), 0}));
}

}  // namespace

ModelView::ModelView(Vec2 least_size) {
    set_least_size(least_size);
    set_pointer_mode(PointerMode::STOP);
    stage().view.samples = 2;
    Environment& environment = stage().view.environment;
    environment.background = Background::TRANSPARENT;
    environment.ambient_color = {0.75f, 0.78f, 0.9f};
    environment.ambient_energy = 0.9f;
    environment.tone_mapping = ToneMapping::FILMIC;
    add_light(*this, {-35, 30}, 1.2f, {});
    add_light(*this, {-15, 200}, 0.6f, {0.6f, 0.75f, 1});

    _camera = &add<CameraNode>();
    _camera->angle = radians(30);
    _holder = &add<Node3D>();
    turn(0);
}

void ModelView::show_char(const Look& look) {
    if (look == _look && !_holder->children().empty()) {
        return;
    }
    _look = look;
    bool somebody = look.cls > 0 && PcModel::available();
    if (!somebody) {
        _holder->free_children();
    }
    set_updating(somebody);
}

void ModelView::update(double) {
    if (!pc_model().ready(_look)) {
        return;
    }
    set_updating(false);
    _holder->free_children();
    Own<Node3D> model = pc_model().build(_look);
    if (!model) {
        return;
    }
    if (auto* player = model->first<AnimationPlayer>()) {
        player->play("stay") || player->play("idle");
    }
    aim_camera(*model);
    _holder->add(std::move(model));
}

void ModelView::aim_camera(const Node3D& model) {
    constexpr float ROOM = 18.5f;  // hats may be higher
    float height = 0;
    for (const MeshNode* mesh : model.all<MeshNode>()) {
        height = std::max(height, mesh->visible() ? mesh->box().high.y : 0);
    }
    float larger = std::max(1.f, height / ROOM);
    _camera->look(Vec3{0, 9, 36} * larger, Vec3{0, 8.5f, 0} * larger);
}

void ModelView::turn(float by) {
    _yaw += by;
    _holder->set_placement(Placement::turned(Vec3{0, _yaw, 0}));
}

void ModelView::pointer(PointerEvent& event) {
    constexpr float PER_UNIT = 0.012f;
    if (event.kind == PointerKind::MOTION && event.button == MouseButton::LEFT) {
        turn(event.movement.x * PER_UNIT);
    }
    // Nothing around it scrolls meanwhile.
    event.captured |= event.left_press();
}

}  // namespace velkor
