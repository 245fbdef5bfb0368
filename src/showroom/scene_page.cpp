/*
 * Gives a page its 3D world, a camera that circles a point, and a column with notes above a row of
 * view buttons. Derived pages add views and call look_at; the Sight kept here is then changed by
 * pointer, and aim turns it into the camera's placement. Views are called by index, from their
 * buttons or through show_view.
 */
#include "showroom/scene_page.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/os/device.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"

#include <cmath>

namespace showroom {

ScenePage::ScenePage() : _world(add<Node3D>()), _camera(_world.add<CameraNode>()) {
    set_anchors(Anchors::fill());
    _camera.make_current();
    auto& column = add<Column>(4);
    column.set_anchors({0, 1, 1, 1, 12, -64, -12, -10});
    _notes = &column.add<Label>("", 11.f);
    _notes->set_outline(2, {0, 0, 0, 0.6f});
    _notes->set_overflow(Overflow::ELLIPSIS);
    _notes->set_share(1);
    _buttons = &column.add<Row>(6);
}

void ScenePage::add_view(std::string title, std::function<void()> show) {
    if (!title.empty()) {
        // The index is taken before the push below and counts views without a button too.
        add_button(title, [this, view = _views.size()] { show_view(view); });
    }
    _views.push_back({std::move(title), std::move(show)});
}

void ScenePage::add_button(std::string_view title, std::function<void()> press) {
    _buttons->add<Button>(std::string(title), 11.f).pressed.connect(life, std::move(press));
}

void ScenePage::add_ground() {
    auto grass = std::make_shared<Material>();
    grass->base_color = "#9db56c"_color;
    grass->lit = false;
    _world.add<MeshNode>(make_mesh(plane_shape({1600, 1600}), grass));
}

// The index isn't checked here; it must be below view_count().
void ScenePage::show_view(size_t view) { _views[view].show(); }

void ScenePage::set_tier(int tier, const Value& map_record) {
    // Without a map the light is that of the first one.
    const Value& first = at(at(tables().record("data/maps.json"), "maps"), size_t(0));
    ::engine::View& view = Stage::main().view;
    Gfx::apply_viewport(view, tier);
    Gfx::apply_env(view.environment, _camera, map_record.is_null() ? first : map_record, tier);
    Gfx::sun(_world, tier == 3);
}

void ScenePage::lacks(std::string_view what) {
    // A thing is named once, however often a view reports it.
    if (std::ranges::find(_missing, what) == _missing.end()) {
        _missing.emplace_back(what);
        _notes->set_text("ยังไม่มี " + join(_missing, ", "));
    }
}

std::string ScenePage::report() const {
    return std::to_string(Stage::main().view.statistics().draw_calls) + " draw calls";
}

// ---- the camera

void ScenePage::look_at(const Sight& sight) {
    _sight = sight;
    // Added here and not in aim, or every drag would add it again.
    _sight.turn += float(real_number(environment("VK_TURN")));
    aim();
}

void ScenePage::aim() {
    // Points from the middle towards the camera. With turn and above at 0 it is +z, so the camera
    // stands at middle + (0, 0, away).
    Vec3 way = Placement::turned(Vec3{radians(-_sight.above), radians(_sight.turn), 0}).direction({0, 0, 1});
    _camera.angle = radians(_sight.angle);
    _camera.look(_sight.middle + way * _sight.away, _sight.middle);
}

void ScenePage::pointer(PointerEvent& event) {
    if (event.kind == PointerKind::MOTION) {
        _sight.turn -= event.movement.x * 0.4f;
        _sight.above = std::clamp(_sight.above + event.movement.y * 0.3f, -10.f, 85.f);
        aim();
    } else if (event.kind == PointerKind::WHEEL) {
        // A step multiplies, so it changes the picture alike near and far: from 95, one notch goes
        // to 106.4 or to 84.8.
        _sight.away = std::clamp(_sight.away * std::pow(1.12f, event.wheel.y), 10.f, 1500.f);
        event.handled = true;
        aim();
    }
}

}  // namespace showroom
