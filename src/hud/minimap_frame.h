// The upper right corner: the round map with its frame, the name of the place, and the time.
//
//     phone.minimap.show_map(&world, load_texture("data/maps/village/minimap.webp"), record(map, "minimap"));
//     phone.minimap.set_info("หมู่บ้านลานโคม", 12, 34, "18:05");
#pragma once

#include "hud/hud_part.h"
#include "hud/minimap.h"

namespace velkor {

class World;

class MinimapFrame final : public HudPart {
public:
    explicit MinimapFrame(HudFrame& frame) : HudPart(frame, "mini") {}

    // At each entry into a world. `extent` tells what part of the land the picture shows; without it the map is dark.
    void show_map(World* world, TexturePtr picture, const Record& extent);
    void set_marks(std::vector<MapMark> marks);
    // The same land and marks, for a larger map.
    const MinimapView& view() const { return _view; }
    // The cell of the map in which the player stands.
    void set_info(std::string_view place, int x, int z, std::string_view time);

    // Without the room for long names of places, which reaches over the menu's buttons.
    Rect grip() const override;

private:
    void build() override;
    void redraw_map();
    void show_info();

    MinimapView _view;
    Ref<Minimap> _map;
    Ref<FitText> _info_lbl, _time_lbl;
    float _font_size = 0;
    std::string _place, _cell, _time;
};

}  // namespace velkor
