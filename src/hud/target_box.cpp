#include "hud/target_box.h"

#include "style/fit_text.h"
#include "style/sizes.h"
#include "windows/free_place.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr Vec2 OTHERWISE{100, 21};

}  // namespace

void TargetBox::build() {
    constexpr float NAME_SIZE = 12, READABLE = Sizes::LEAST / NAME_SIZE;
    HudAtlas& atlas = frame().atlas;
    Rect plate = atlas.place("BASIC_TARGETINFO_LINE_BOX", {0, 0, OTHERWISE.x, OTHERWISE.y});
    stand({0, 0, plate.w, plate.h}, std::max(frame().panel_scale(), READABLE));

    auto add_picture = [&](std::string_view key, Rect rect) {
        auto& box = add<PictureBox>(atlas.region(key), Vec2{1, 1});  // what is left of a life may be that narrow
        box.set_picture_fit(PictureFit::STRETCH);
        box.set_pointer_mode(PointerMode::IGNORE);
        box.set_rect(rect);
        return &box;
    };
    add_picture("BASIC_LINE_BOX_EX_BODY_TARGETINFO", {0, 0, plate.w, plate.h});
    _bar = atlas.place("TARGETINFO_HP", {2, 15, 96, 5});
    _back = add_picture("TARGETINFO_HP", _bar);
    _fill = add_picture("TARGETINFO_HP_OVERIMAGE_ENEMY", _bar);
    Rect room = atlas.place("TARGETINFO_NAMEBOX", {2, 2, 96, 12});
    _room = {room.x, room.y - 1, room.w, room.h + 2};
    _name = &add_text(*this, _room, "", NAME_SIZE, _shown.color, TextAlign::CENTRE);
    if (visible()) {
        show(_shown);
    }
}

void TargetBox::show(const ShownTarget& target) {
    _shown = target;
    set_visible(true);
    if (!_name) {
        return;
    }
    _name->set_text(target.name);
    if (_name->paint().color != target.color) {
        _name->set_color(target.color);
    }
    // An empty bar would say that somebody is nearly dead.
    _back->set_visible(target.hp.has_value());
    _fill->set_visible(target.hp.has_value());
    _name->set_rect({_room.x, target.hp ? _room.y : std::round((size().y - _room.h) / 2), _room.w, _room.h});
    if (target.hp) {
        _fill->set_rect({_bar.x, _bar.y, _bar.w * std::clamp(*target.hp, 0.f, 1.f), _bar.h});
    }
    place();
}

// Centred over the point, with a little room between them. It only gives way downwards: beside its target it would seem
// to belong to another.
void TargetBox::place() {
    constexpr float GAP = 4;
    constexpr AsideCosts DOWN{.up = 1e6f, .sideways = 1e6f};
    Vec2 point = static_cast<Control*>(parent())->to_screen().inverse() * _shown.pixel;
    Vec2 shown = size() * scale();
    Rect plate{std::round(point.x - shown.x / 2), std::round(point.y - shown.y - GAP), shown.x, shown.y};
    Vec2 corner = free_place(plate, _shown.boxes, frame().css, DOWN).value_or(plate.position());
    stand({corner.x, corner.y, size().x, size().y}, scale().x);
}

}  // namespace velkor
