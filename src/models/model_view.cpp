/*
 * Keeps one figure on the turntable and changes it when the maker hands over a new one. show_char
 * notes the look and gives it to the maker; update collects the result, notes it as shown and lets
 * stand put it up, start its idle clip and aim the camera. Between the two, _look can be ahead of
 * _shown.
 */
#include "models/model_view.h"

#include "engine/scene/animation_player.h"
#include "engine/scene/light_node.h"
#include "engine/scene/mesh_node.h"
#include "models/pc_model.h"

namespace velkor {
namespace {

void add_light(SceneView& to, Vec2 angles, float energy, Color color) {
    to.add<LightNode>(color, energy).set_placement(Placement::turned(Vec3{radians(angles.x), radians(angles.y), 0}));
}

}  // namespace

ModelView::ModelView(Vec2 least_size) : Turntable(least_size) {
    constexpr float SIDEWAYS = 0.35f;
    Environment& environment = stage().view.environment;
    environment.ambient_color = {0.75f, 0.78f, 0.9f};
    environment.ambient_energy = 0.9f;
    environment.tone_mapping = ToneMapping::FILMIC;
    add_light(*this, {-35, 30}, 1.2f, {});
    add_light(*this, {-15, 200}, 0.6f, {0.6f, 0.75f, 1});
    turn(SIDEWAYS);
}

void ModelView::show_char(const Look& look) {
    if (look == _look && !empty()) {
        return;
    }
    _look = look;
    bool somebody = look.cls > 0 && PcModel::available();
    set_updating(somebody);
    if (!somebody) {
        _maker = {};
        _shown = {};
        return clear();
    }
    _maker.dress(look);
    // Asks at once, so that a figure the maker already has need not wait for the next frame.
    update(0);
}

void ModelView::update(double) {
    if (std::optional<Own<Node3D>> made = _maker.made()) {
        _shown = _look;
        stand(std::move(*made));
    }
}

void ModelView::stand(Own<Node3D> model) {
    if (!model) {
        return clear();
    }
    if (auto* player = model->first<AnimationPlayer>()) {
        player->play("idle");
    }
    // Taken before the move, which leaves model empty.
    const Node3D& figure = *model;
    show(std::move(model), 1);
    aim_camera(figure);
}

// Until its own figure is loaded, that of the old one stands there.
void ModelView::take_over(Control& old) {
    if (empty() && _maker.waits()) {
        _shown = static_cast<ModelView&>(old)._shown;
        stand(_shown.cls > 0 ? pc_model().build(_shown) : nullptr);
    }
    Turntable::take_over(old);
}

void ModelView::aim_camera(const Node3D& model) {
    constexpr float ROOM = 16.8f;  // hats are higher, and their brims closer
    float height = 0;
    for (const MeshNode* mesh : model.all<MeshNode>()) {
        height = std::max(height, mesh->visible() ? mesh->box().high.y : 0);
    }
    // Never nearer than for a height of 16.8. At 21 the factor is 1.25, which puts the camera at a
    // height of 11.25 and a distance of 45.
    float larger = std::max(1.f, height / ROOM);
    camera().look(Vec3{0, 9, 36} * larger, Vec3{0, 8.5f, 0} * larger);
}

}  // namespace velkor
