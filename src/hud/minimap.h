// The round map itself: the land around the player, who is here, and marks of others.
#pragma once

#include "engine/ui/control.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

class Actor;
class Actors;

// Something to find on the map: an area when it has a radius, otherwise a point.
struct MapMark {
    Vec3 place;        // in the 3D world
    float radius = 0;  // of an area, in its units
    Color fill{1, 0.82f, 0.25f, 0.12f};
    std::optional<Color> color;  // without one, areas have a yellow edge and points are white
    float size = 2.6f;           // radius of a point, in units of the map
    bool ring = false;           // a black one around a point
    std::string glyph = {};      // "?" or "!": stands in it on the large map; the small one shows a ring
};

struct MinimapView {
    Ref<Node> world;  // a World
    TexturePtr picture;
    Vec2 origin, extent;  // of the land that the picture shows; nothing is shown without an extent
    std::vector<MapMark> marks;

    // Where a place of the 3D world lies on the picture, from 0 to 1.
    Vec2 on_picture(Vec3 place) const;
};

// The player, who looks that way: for every map on which he is.
void draw_player_arrow(Canvas& canvas, Vec2 centre, const Actor& player, float size = 1);

class Minimap final : public Control {
public:
    // The view belongs to the frame around the map and outlives it.
    explicit Minimap(const MinimapView& view);

protected:
    void draw(Canvas& canvas) override;
    void update(double seconds) override;

private:
    Vec2 on_disc(Vec3 place) const;
    bool inside(Vec2 point) const;

    void draw_land(Canvas& canvas) const;
    void draw_marks(Canvas& canvas, bool areas) const;
    void draw_mark(Canvas& canvas, const MapMark& mark) const;
    void draw_actors(Canvas& canvas, const Actors& actors) const;

    const MinimapView& _view;
    Vec2 _middle;  // the player's place on the map
    double _since_drawn = 0;
};

}  // namespace velkor
