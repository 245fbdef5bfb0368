#include "hud/minimap_frame.h"

#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "style/fit_text.h"
#include "style/sizes.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {

void MinimapFrame::show_map(World* world, TexturePtr picture, const Record& extent) {
    auto part = [&](std::string_view axis, size_t i) { return float(as_real(at(list(extent, axis), i))); };
    _view.world = world;
    _view.picture = std::move(picture);
    _view.origin = {part("x", 0), part("z", 0)};
    _view.extent = {part("x", 1), part("z", 1)};
    redraw_map();
}

void MinimapFrame::set_marks(std::vector<MapMark> marks) { _view.marks = std::move(marks); }

void MinimapFrame::set_info(std::string_view place, int x, int z, std::string_view time) {
    _place = place;
    _cell = format(" %d/%d", x, z);
    _time = time;
    show_info();
}

Rect MinimapFrame::grip() const {
    Rect all = area();
    float beside = _map ? _map->rect().x * scale().x : 0;
    return {all.x + beside, all.y, all.w - beside, all.h};
}

void MinimapFrame::build() {
    HudAtlas& atlas = frame().atlas;
    float scale = frame().panel_scale();
    constexpr float WIDTH = 340;
    stand({frame().css.x - WIDTH * scale, 0, WIDTH, 142}, scale);

    Rect round = atlas.place("MINIMAP_BACK", {216, 21, 98, 97});
    auto add_picture = [&](std::string_view key, Rect rect) {
        if (Picture picture = atlas.region(key)) {
            auto& box = add<PictureBox>(picture, rect.size());
            box.set_picture_fit(PictureFit::STRETCH);
            box.set_pointer_mode(PointerMode::IGNORE);
            box.set_rect(rect);
        }
    };
    add_picture("MINIMAP_BACK", round);
    _map = &add<Minimap>(_view);
    _map->set_rect({round.x + 2, round.y + 2, round.w - 4, round.h - 4});
    add_hit(*_map, "bigmap");
    for (std::string_view key : {"MINIMAP_CENTER_POINT", "MINIMAP_FULLSCREEN"}) {
        add_picture(key, atlas.place(key, {}));
    }

    // On a phone the map is small, and what stands around it must still be read.
    constexpr float USUAL = 12, MOST = 14;
    _font_size = std::clamp(Sizes::LEAST / scale, USUAL, MOST);
    Rect info = atlas.place("MINIMAP_INFO", {128, 3, 202, 14});
    float beside_menu = std::max(info.x, WIDTH - frame().map_width() / scale);
    Rect clock = atlas.place("MINIMAP_TIME_TEXT", {215, 123, 115, 14});
    _info_lbl = &add_text(*this, {beside_menu, info.y, info.right() - beside_menu, info.h + 2}, "", _font_size, {},
                          TextAlign::RIGHT);
    _time_lbl = &add_text(*this, {clock.x, clock.y, clock.w, clock.h + 2}, "", _font_size, {}, TextAlign::CENTRE);
    show_info();
}

void MinimapFrame::redraw_map() {
    if (_map) {
        _map->redraw();
    }
}

void MinimapFrame::show_info() {
    if (_info_lbl) {
        constexpr float LEAST_PART = 0.8f;  // of its size, before a long name is cut
        _info_lbl->set_text(cut_name(_place, _cell, LEAST_PART * _font_size, _info_lbl->size().x));
        _time_lbl->set_text(_time);
    }
}

}  // namespace velkor
