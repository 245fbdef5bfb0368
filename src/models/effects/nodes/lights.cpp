/*
 * Draws bolts and trails as strips of quads handed to a batch that the player keeps for a texture
 * and a blend. A bolt is made anew in every frame from its two ends, with nothing kept but its
 * opacity. A trail remembers where its head has been: drawing adds a point, ages all of them,
 * drops the old ones and then joins the rest into a ribbon.
 */
#include "models/effects/nodes/lights.h"

#include "models/effects/fx.h"
#include "models/effects/fx_inst.h"

namespace velkor {
namespace {

constexpr int MOST_BOLTS = 32;
constexpr size_t MOST_POINTS = 256;

}  // namespace

// ---- lightning

NLight::NLight(const EffectPart& part, const BoltDef& its_def, FxInst& its_effect)
    : FxNode(part, its_effect), _def(its_def), _alpha(Kv::opacity(begin, life, its_def.opacity)) {
    // Without a texture there is no batch, and the node draws nothing but still gives its frame.
    if (!_def.texture.empty()) {
        _batch = &player().batch(_def.texture, ac(_def.blend));
    }
}

void NLight::update(float dt) {
    _alpha.step(age, dt);
    _alpha.hold(0, 1);
}

Placement NLight::draw(const FxView& view, const Placement& frame) {
    Placement own = frame * local;
    if (!playing() || _alpha.v <= 0 || !_batch) {
        return own;
    }
    float length = _def.length == 0 ? 30 : _def.length;
    // Without a target the bolt goes straight up, by 30 if no length is given.
    Vec3 to = g.target().value_or(own.origin + Vec3{0, length, 0});
    for (int i = std::clamp(_def.bolts, 1, MOST_BOLTS); i > 0; --i) {
        draw_bolt(view, own.origin, to);
    }
    return own;
}

void NLight::draw_bolt(const FxView& view, Vec3 from, Vec3 to) {
    int pieces = std::clamp(_def.pieces, 2, 16);
    // Inner points stray by up to 6% of the whole way on each axis: by 3 for a bolt 50 long.
    float half = std::max(0.5f, _def.width) / 2, jitter = 0.06f * distance(from, to);
    Vec3 a = from;
    for (int k = 1; k <= pieces; ++k) {
        Vec3 b = mix(from, to, float(k) / float(pieces));
        // The last point isn't moved, so that the bolt ends exactly at `to`.
        if (k < pieces) {
            b += Vec3{rr(), rr(), rr()} * jitter;
        }
        // At right angles to both the piece and the line to the camera, which turns the flat strip
        // towards the viewer.
        Vec3 side = normalized(cross(b - a, view.cam_pos - a)) * half;
        _batch->quad({a + side, b + side, a - side, b - side}, OC, _def.color.with_alpha(_alpha.v));
        a = b;
    }
}

// ---- trails

NBlur::NBlur(const EffectPart& part, const TrailDef& its_def, FxInst& its_effect)
    : FxNode(part, its_effect), _def(its_def) {
    if (!_def.texture.empty()) {
        _batch = &player().batch(_def.texture, ac(_def.blend));
    }
    // The floor also keeps the divisions by it below from blowing up.
    _point_life = std::max(0.05f, _def.point_life == 0 ? 0.3f : _def.point_life);
    _new.len = _def.width;
    _new.c = _def.color.with_alpha(_def.opacity.value_or(_def.color.a));
    _len_change = (_def.end_width - _def.width) / _point_life;
    _color_change = FxTint(_def.color, _def.end_color, _point_life).change;
    // Set after the tint's change has been copied, since that one has 0 for opacity.
    _color_change.a = (_def.end_opacity - _new.c.a) / _point_life;
}

void NBlur::restart() {
    FxNode::restart();
    _pts.clear();
    _clock = 0;
}

void NBlur::add_point(Vec3 head) {
    constexpr float STEP = 0.1f;
    // A head that stands still adds no points, so its trail shortens as the old ones die.
    if (!_pts.empty() && distance(_pts.back().p, head) <= STEP) {
        return;
    }
    if (_pts.size() == MOST_POINTS) {
        _pts.erase(_pts.begin());
    }
    Point& point = _pts.emplace_back(_new);
    point.p = head;
    point.t = _clock;
}

void NBlur::age_points(float dt) {
    for (Point& point : _pts) {
        point.len += _len_change * dt;
        point.c = {point.c.r + _color_change.r * dt, point.c.g + _color_change.g * dt, point.c.b + _color_change.b * dt,
                   point.c.a + _color_change.a * dt};
    }
    // Points are in order of birth, so all that are too old stand before the first young one.
    auto young = std::ranges::find_if(_pts, [&](const Point& point) { return _clock - point.t <= _point_life; });
    _pts.erase(_pts.begin(), young);
}

Placement NBlur::draw(const FxView& view, const Placement& frame) {
    _clock += view.dt;
    // Once `done`, no points are added; the rest age away, and when none is left `frame_move` ends
    // the node.
    if (playing() && !done) {
        add_point(frame * local.origin);
    }
    age_points(view.dt);
    if (_pts.size() >= 2 && _batch && playing()) {
        draw_ribbon(view.look);
    }
    // What hangs in a trail stands in the frame given to it, without the trail's own offset.
    return frame;
}

void NBlur::draw_ribbon(Vec3 look) {
    // Fades over the last fifth of its life.
    float clear = g.never_die() ? 0 : std::max(0.f, part_of_life() - 0.8f) * 5;
    float count = float(_pts.size());
    for (size_t k = 1; k < _pts.size(); ++k) {
        const Point &a = _pts[k - 1], &b = _pts[k];
        Vec3 side = normalized(cross(b.p - a.p, look));
        // The texture runs from 1 at the oldest point towards the head: with three points the
        // quads span 1 to 2/3 and 2/3 to 1/3. Each quad has the colour of its newer point.
        float far = (count - float(k) + 1) / count, near = (count - float(k)) / count;
        _batch->quad({a.p + side * a.len, a.p - side * a.len, b.p + side * b.len, b.p - side * b.len},
                     {{{0, far}, {1, far}, {0, near}, {1, near}}},
                     b.c.with_alpha(std::clamp(b.c.a, 0.f, 1.f) * (1 - clear)));
    }
}

}  // namespace velkor
