// A page about something in the 3D world. The finger goes round it, the wheel comes closer, and buttons at the lower
// edge choose between its views. What it lacks is written above them.
//
//     add_view("วิ่ง", [this] { play("run"); });
//     look_at({.middle = {0, 9, 0}, .away = 60});
#pragma once

#include "engine/scene/camera_node.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "models/gfx.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace showroom {

using namespace velkor;

class ScenePage : public Control {
public:
    size_t view_count() const { return _views.size(); }
    void show_view(size_t view);

    // False while something is still being loaded.
    virtual bool complete() const = 0;
    // What it is drawn with, for the log.
    virtual std::string report() const;
    const std::vector<std::string>& missing() const { return _missing; }

protected:
    struct Sight {
        Vec3 middle;
        float away = 95;
        float turn = 0;    // degrees: 0 looks from +z
        float above = 20;  // degrees
        float angle = 55;  // that the camera sees from top to bottom; rows of people lean less in a small one
    };

    ScenePage();

    // Without a title there is no button for it; then it is only seen when it is asked for.
    void add_view(std::string title, std::function<void()> show);
    void add_button(std::string_view title, std::function<void()> press);
    // A meadow at height 0.
    void add_ground();
    void look_at(const Sight& sight);
    // Light, sky and everything else of a graphics tier, in the colours of a map.
    void set_tier(int tier, const Value& map_record = {});
    void lacks(std::string_view what);

    void pointer(PointerEvent& event) override;

    Node3D& _world;

private:
    struct View {
        std::string title;
        std::function<void()> show;
    };

    void aim();

    CameraNode& _camera;
    Sight _sight;
    std::vector<View> _views;
    std::vector<std::string> _missing;
    Label* _notes;
    Row* _buttons;
};

}  // namespace showroom
