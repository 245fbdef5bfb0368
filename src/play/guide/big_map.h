// The whole map, with everyone who is there, what there is to find, and the end of the way that the player walks.
//
//     auto& map = row.add<BigMap>(phone.minimap.view());
//     map.tapped.connect([this](Vec2 ground) { walk_to(ground); });
#pragma once

#include "engine/base/event.h"
#include "hud/minimap.h"

namespace velkor {

class World;

class BigMap final : public Control {
public:
    // The view outlives it.
    explicit BigMap(const MinimapView& view);

    // Where on the ground, in the server's coordinates. Beside the picture there is none.
    Event<Vec2> tapped;

protected:
    void draw(Canvas& canvas) override;
    void update(double seconds) override;
    void pointer(PointerEvent& event) override;

private:
    // As large a square as there is room for.
    Rect land() const;
    Vec2 on_land(Vec3 place) const;
    bool has_land() const { return _view.extent.x > 0 && _view.extent.y > 0; }

    void draw_actors(Canvas& canvas, const World& world) const;
    void draw_mark(Canvas& canvas, const MapMark& mark) const;

    const MinimapView& _view;
    double _since_drawn = 0;
};

}  // namespace velkor
