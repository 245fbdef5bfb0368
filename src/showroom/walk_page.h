// A character to walk about with, among those who live there: W, A, S and D or the arrow keys steer it, a tap sends it
// somewhere, the finger turns the camera and the wheel comes closer.
#pragma once

#include "hud/steering_keys.h"
#include "showroom/scene_page.h"
#include "world/weather.h"
#include "world/world.h"

namespace showroom {

class WalkPage : public ScenePage {
public:
    // The id of the map's folder.
    explicit WalkPage(std::string_view map);

    bool complete() const override;

protected:
    void pointer(PointerEvent& event) override;

private:
    Task<> enter(Value map_record);
    // Everyone stands where the table has them.
    void populate(const Value& map_record);
    void show_finds();
    void walk_to(Vec3 place_on_server);
    void ride(Id vehicle);
    void expect(Weather::Kind kind);
    void tap(Vec2 pixel);

    Record _me;
    World* _walked;
    SteeringKeys _keys;
    bool _entered = false;
    double _expected_at = 0;  // when all that was chosen can be seen
    float _dragged = 0;       // how far the finger came since it was put down
};

}  // namespace showroom
