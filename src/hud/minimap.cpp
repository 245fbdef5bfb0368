#include "hud/minimap.h"

#include "engine/base/prof.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr double BETWEEN_DRAWINGS = 0.1;
constexpr float ZOOM = 3.2f;  // of the whole map, nearly a third is seen

}  // namespace

Vec2 MinimapView::on_picture(Vec3 place) const {
    return {(place.x - origin.x) / extent.x, 1 - (-place.z - origin.y) / extent.y};
}

Minimap::Minimap(const MinimapView& view) : _view(view) {
    set_pointer_mode(PointerMode::IGNORE);
    set_clips(true);
    set_updating(true);
}

void Minimap::update(double seconds) {
    Prof::Span span("minimap");
    _since_drawn += seconds;
    if (_since_drawn >= BETWEEN_DRAWINGS) {
        _since_drawn = 0;
        redraw();
    }
}

void Minimap::draw(Canvas& canvas) {
    Vec2 centre = size() / 2;
    canvas.disc(centre, size().x / 2, "#0d1525"_color);
    auto* world = static_cast<World*>(_view.world.get());
    if (!world || !world->actors.player || _view.extent.x <= 0 || _view.extent.y <= 0) {
        return;
    }
    const Actor& player = *world->actors.player;
    _middle = _view.on_picture(player.global_position());
    draw_land(canvas);
    draw_marks(canvas, true);
    draw_actors(canvas, world->actors);
    draw_marks(canvas, false);
    draw_player_arrow(canvas, centre, player);
}

Vec2 Minimap::on_disc(Vec3 place) const { return size() / 2 + (_view.on_picture(place) - _middle) * (ZOOM * size().x); }

bool Minimap::inside(Vec2 point) const { return distance(point, size() / 2) < size().x / 2 - 2; }

void Minimap::draw_land(Canvas& canvas) const {
    if (!_view.picture) {
        return;
    }
    constexpr size_t CORNERS = 32;
    std::array<Vec2, CORNERS> points, places;
    float radius = size().x / 2;
    for (size_t i = 0; i < CORNERS; ++i) {
        float angle = TAU * float(i) / CORNERS;
        Vec2 from_middle = Vec2{std::cos(angle), std::sin(angle)} * radius;
        points[i] = size() / 2 + from_middle;
        places[i] = _middle + from_middle / (ZOOM * size().x);
    }
    canvas.polygon(points, places, {_view.picture});
}

// Areas lie below everybody. Points often mark somebody who stands there.
void Minimap::draw_marks(Canvas& canvas, bool areas) const {
    for (const MapMark& mark : _view.marks) {
        if ((mark.radius > 0) == areas) {
            draw_mark(canvas, mark);
        }
    }
}

void Minimap::draw_mark(Canvas& canvas, const MapMark& mark) const {
    Vec2 point = on_disc(mark.place);
    if (mark.radius > 0) {
        float radius = std::max(3.f, mark.radius / std::max(1.f, _view.extent.x) * ZOOM * size().x);
        canvas.disc(point, radius, mark.fill);
        canvas.ring(point, radius, mark.color.value_or(Color{1, 0.82f, 0.25f, 0.95f}), 2);
    } else if (inside(point) && !mark.glyph.empty()) {
        canvas.ring(point, mark.size + 1, mark.color.value_or(Color()), 1.6f);  // around the dot of who stands there
    } else if (inside(point)) {
        canvas.disc(point, mark.size, mark.color.value_or(Color()));
        if (mark.ring) {
            canvas.ring(point, mark.size + 1.5f, {0, 0, 0, 1}, 1);
        }
    }
}

void Minimap::draw_actors(Canvas& canvas, const Actors& actors) const {
    auto dot = [&](const Actor& actor, Color color) {
        if (Vec2 point = on_disc(actor.global_position()); inside(point)) {
            canvas.disc(point, 2, color);
        }
    };
    for (const Actor* crow : actors.crows.all()) {
        dot(*crow, crow->kind == Actor::NPC ? "#5fc4ff"_color : "#ff5a66"_color);
    }
    for (const Actor* other : actors.pcs.all()) {
        if (!other->unseen) {
            dot(*other, {});
        }
    }
}

void draw_player_arrow(Canvas& canvas, Vec2 centre, const Actor& player, float size) {
    Vec3 ahead = player.global().z;
    Vec2 d = normalized(Vec2{ahead.x, ahead.z}) * size, e{d.y, -d.x};
    std::array<Vec2, 4> corners{centre + d * 7.2f, centre - d * 5.6f + e * 4.8f, centre - d * 2.4f,
                                centre - d * 5.6f - e * 4.8f};
    canvas.polygon(corners, "#ff2338"_color);
    canvas.path(corners, {}, 1.2f * size, true);
}

}  // namespace velkor
