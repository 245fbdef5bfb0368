#include "play/guide/big_map.h"

#include "engine/ui/text_style.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr double BETWEEN_DRAWINGS = 0.2;

}  // namespace

BigMap::BigMap(const MinimapView& view) : _view(view) {
    set_clips(true);
    set_updating(true);
}

void BigMap::update(double seconds) {
    _since_drawn += seconds;
    if (_since_drawn > BETWEEN_DRAWINGS) {
        _since_drawn = 0;
        redraw();
    }
}

Rect BigMap::land() const {
    float side = std::min(size().x, size().y);
    return {(size().x - side) / 2, (size().y - side) / 2, side, side};
}

Vec2 BigMap::on_land(Vec3 place) const {
    Rect square = land();
    return Vec2{square.x, square.y} + _view.on_picture(place) * square.w;
}

void BigMap::pointer(PointerEvent& event) {
    Rect square = land();
    if (!event.left_press() || !has_land() || !square.contains(event.position)) {
        return;
    }
    Vec2 part = (event.position - Vec2{square.x, square.y}) / square.w;
    tapped({_view.origin.x + part.x * _view.extent.x, _view.origin.y + (1 - part.y) * _view.extent.y});
}

// ---- how it looks

void BigMap::draw(Canvas& canvas) {
    constexpr float ARROW = 1.4f, END = 4;
    canvas.fill({0, 0, size().x, size().y}, "#0d1525"_color);
    auto* world = static_cast<World*>(_view.world.get());
    if (!world || !world->actors.player || !has_land()) {
        return;
    }
    if (_view.picture) {
        canvas.picture({_view.picture}, land());
    }
    draw_actors(canvas, *world);
    for (const MapMark& mark : _view.marks) {
        draw_mark(canvas, mark);
    }
    const Actor& player = *world->actors.player;
    draw_player_arrow(canvas, on_land(player.global_position()), player, ARROW);
    if (const std::vector<Vec3>& path = world->movement.path(); path.size() > 1) {
        canvas.ring(on_land(path.back()), END, "#ffe066"_color, 2);
    }
}

void BigMap::draw_actors(Canvas& canvas, const World& world) const {
    for (const Actor* crow : world.actors.crows.all()) {
        bool talks = crow->kind == Actor::NPC;
        canvas.disc(on_land(crow->global_position()), talks ? 4 : 2, talks ? "#5fc4ff"_color : "#ff5a66"_color);
    }
    for (const Actor* other : world.actors.pcs.all()) {
        if (!other->unseen && other != world.actors.player) {
            canvas.disc(on_land(other->global_position()), 2.5f, {});
        }
    }
}

void BigMap::draw_mark(Canvas& canvas, const MapMark& mark) const {
    constexpr float RADIUS = 8, LETTERS = 15;
    Vec2 at = on_land(mark.place);
    Color color = mark.color.value_or(Color());
    if (mark.radius > 0) {
        float radius = std::max(RADIUS, mark.radius / _view.extent.x * land().w);
        canvas.disc(at, radius, mark.fill);
        canvas.ring(at, radius, mark.color.value_or("#ffd140"_color), 2);
    } else if (mark.glyph.empty()) {
        canvas.disc(at, mark.size * 1.5f, color);
    } else {
        canvas.disc(at, RADIUS, {0, 0, 0, 0.65f});
        canvas.ring(at, RADIUS, color, 2);
        if (default_font()) {
            canvas.text(*default_font(), LETTERS, mark.glyph, {at.x - RADIUS, at.y + LETTERS * 0.36f}, {.color = color},
                        TextAlign::CENTRE, 2 * RADIUS);
        }
    }
}

}  // namespace velkor
