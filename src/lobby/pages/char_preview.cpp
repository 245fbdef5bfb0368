#include "lobby/pages/char_preview.h"

#include "engine/base/text.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/light_node.h"
#include "engine/scene/mesh_node.h"
#include "lobby/pages/lobby_paint.h"
#include "models/pc_model.h"
#include "style/vk_theme.h"

#include <cmath>
#include <numbers>

namespace velkor {
namespace {

constexpr float HEIGHT = 17;
constexpr float FIRST_YAW = 0.35f;
constexpr float TURN = 0.012f;  // for each pixel under the finger

void add_light(SceneView& to, Vec2 degrees, float energy, Color color) {
    to.add<LightNode>(color, energy).set_placement(Placement::turned(Vec3{radians(degrees.x), radians(degrees.y), 0}));
}

}  // namespace

CharPreview::CharPreview() {
    set_pointer_mode(PointerMode::PASS);
    stage().view.samples = 2;
    Environment& environment = stage().view.environment;
    environment.background = Background::TRANSPARENT;
    environment.ambient_color = {0.75f, 0.78f, 0.9f};
    environment.ambient_energy = 0.9f;
    environment.tone_mapping = ToneMapping::FILMIC;
    add_light(*this, {-35, 30}, 1.25f, {1, 0.95f, 0.88f});
    add_light(*this, {-15, 200}, 0.7f, {0.6f, 0.75f, 1});
    _camera = &add<CameraNode>();
    _camera->angle = radians(30);
    _holder = &add<Node3D>();
    _floor = &add<MeshNode>(make_mesh(plane_shape({17, 17})));
    resized.connect([this] { frame_cam(); });
    set_updating(true);
}

void CharPreview::show_look(const Look& look) {
    if (look == _look) {
        return;
    }
    _look = look;
    if (look.cls > 0 && PcModel::available()) {
        _maker.dress(look);
    } else {
        _maker = {};
        _holder->free_children();
    }
}

void CharPreview::show_figure(Own<Node3D> model) {
    _holder->free_children();
    if (!model) {
        return;
    }
    if (auto* player = model->first<AnimationPlayer>()) {
        player->play("stay") || player->play("idle");
    }
    _holder->add(std::move(model));
    _yaw = FIRST_YAW;
}

// A circle of light to stand on.
void CharPreview::paint_floor() {
    if (_theme == VkTheme::t().id) {
        return;
    }
    _theme = VkTheme::t().id;
    auto light = std::make_shared<Material>();
    light->base_texture = lobby_svg("floor.svg", {512, 512}).texture;
    light->transparency = Transparency::BLEND;
    light->lit = false;
    _floor->set_material(std::move(light));
}

// The character fills three quarters of the height, or what the width allows; the floor needs the rest.
void CharPreview::frame_cam() {
    constexpr float HIGH = HEIGHT * 1.36f, WIDE = HEIGHT * 1.05f;
    float shape = size().x / std::max(1.f, size().y);
    float seen = std::max(HIGH, WIDE / std::max(0.1f, shape));
    float distance = seen / 2 / std::tan(_camera->angle / 2);
    _camera->look({0, 0.52f * HEIGHT, distance}, {0, 0.47f * HEIGHT, 0});
}

void CharPreview::update(double seconds) {
    if (!visible_in_tree()) {
        return;
    }
    if (std::optional<Own<Node3D>> made = _maker.made()) {
        show_figure(std::move(*made));
    }
    paint_floor();
    turn_back(seconds);
    _holder->set_placement(Placement::turned(Vec3{0, _yaw, 0}));
}

// The shorter way round.
void CharPreview::turn_back(double seconds) {
    if (!_held) {
        float away = std::remainder(_yaw, 2 * std::numbers::pi_v<float>);
        _yaw = away * (1 - std::min(1.f, 0.8f * float(seconds)));
    }
}

void CharPreview::pointer(PointerEvent& event) {
    if (event.kind == PointerKind::MOTION && event.button == MouseButton::LEFT) {
        _yaw += event.screen_movement.x * TURN;
    }
    if (event.left_press()) {
        _held = true;
    } else if (event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL) {
        _held = false;
    }
}

std::string CharPreview::debug() const {
    size_t models = _holder->children().size();
    return format("box %s vp %s n %d h %s cam %s", size(), size() * screen_scale(), models,
                  models > 0 ? number_text(HEIGHT) : "-", _camera->position());
}

}  // namespace velkor
