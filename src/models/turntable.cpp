#include "models/turntable.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/scene/animation_player.h"

#include <algorithm>

namespace velkor {
namespace {

// Empty for a figure that can't stand about.
std::string standing_clip(const AnimationPlayer& player) {
    std::vector<std::string> clips = player.clips();
    auto found = std::ranges::find_if(
        clips, [](const std::string& clip) { return clip.starts_with("stay") || clip.ends_with("_stay"); });
    return found == clips.end() ? std::string() : *found;
}

}  // namespace

Turntable::Turntable(Vec2 least_size) {
    keep_state();
    set_least_size(least_size);
    set_pointer_mode(PointerMode::STOP);
    _camera = &add<CameraNode>();
    _camera->angle = radians(30);
    _holder = &add<Node3D>();
}

void Turntable::show(Own<Node3D> figure, float height) {
    clear();
    // In the world, players are moved by those who know how near they are.
    if (auto* player = figure->first<AnimationPlayer>()) {
        player->set_self_running(true);
        player->play(standing_clip(*player), 0);
        player->advance(0);
        _clip_began = now();
    }
    _camera->look(Vec3{0, 0.5f, 3} * height, {0, 0.47f * height, 0});
    _holder->add(std::move(figure));
}

void Turntable::clear() { _holder->free_children(); }

void Turntable::turn(float by) {
    _yaw += by;
    _holder->set_placement(Placement::turned(Vec3{0, _yaw, 0}));
}

void Turntable::pointer(PointerEvent& event) {
    constexpr float PER_UNIT = 0.012f;
    if (event.kind == PointerKind::MOTION && event.button == MouseButton::LEFT) {
        turn(event.movement.x * PER_UNIT);
    }
    // Nothing around it scrolls meanwhile.
    event.captured |= event.left_press();
}

// The figure breathes on as if nothing had happened.
void Turntable::take_over(Control& old) {
    SceneView::take_over(old);
    const auto& before = static_cast<Turntable&>(old);
    turn(before._yaw - _yaw);
    if (auto* player = _holder->first<AnimationPlayer>(); player && before._clip_began > 0) {
        player->advance(_clip_began - before._clip_began);
        _clip_began = before._clip_began;
    }
}

}  // namespace velkor
