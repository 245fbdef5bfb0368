/*
 * Moves and draws two kinds of parts, each a single quad whose size, opacity and colour follow
 * curves over its life. The constructors build these curves, update steps them, and draw hands the
 * quad to the batch of its texture anew for each picture. Both draw methods return a placement
 * even when there is nothing to see, so the caller can rely on it while the part waits or is faded
 * out.
 */
#include "models/effects/nodes/sprites.h"

#include "models/effects/fx.h"
#include "models/effects/fx_inst.h"

namespace velkor {

// ---- sprites

NSeq::NSeq(const EffectPart& part, const SpriteDef& its_def, FxInst& its_effect) : FxShape(part, its_def, its_effect) {
    if (has(SpriteDef::ANY_LIFE)) {
        // Before all that follows, since curves, tint and motion are measured by the life. A
        // random part of 0.5 leaves it as it is.
        life *= 0.7f + 0.6f * random_part();
    }
    if (!_def.texture.empty()) {
        _batch = &player().batch(_def.texture, ac(_def.blend));
    }
    // Half of what the curve says.
    _size = Kv(begin, life, _def.size, 0.5f, _def.size.start / 2);
    _alpha = Kv::opacity(begin, life, _def.opacity);
    _anim = Seq(_def.sheet, has(SpriteDef::BACK_AND_FORTH));
    _tint = FxTint(_def.color, _def.end_color, life);
    start_motion();
}

void NSeq::start_motion() {
    _vloc = {};
    _vel = _def.motion.velocity;
    _grav = _def.motion.force_start;
    // The force goes evenly from its start to its end value over one life.
    _grav_d = (_def.motion.force_end - _def.motion.force_start) / life;
}

void NSeq::on_loop() {
    FxShape::on_loop();
    // Without the flag the sprite keeps its place and speed from one loop to the next; only size
    // and opacity begin again.
    if (has(SpriteDef::MOVES_AGAIN)) {
        start_motion();
    }
}

void NSeq::restart() {
    FxShape::restart();
    start_motion();
    _tex_rot = 0;
}

void NSeq::update(float dt) {
    _vloc += _vel * dt;
    // The floor here is height 0 of the sprite's own space; the real ground isn't asked. Seven
    // tenths of the speed are kept.
    if (has(SpriteDef::BOUNCE) && _vloc.y < 0) {
        _vel.y *= -0.7f;
        _vloc.y += _vel.y * dt;
    }
    _vel += _grav * dt;
    _grav += _grav_d * dt;
    grow(dt);
    if (has(SpriteDef::SHEET)) {
        _anim.tick();
    }
}

std::array<Vec2, 4> NSeq::offsets(const FxView& view, float away) {
    // SAME_ON_SCREEN grows with the distance to make up for perspective, and leaves out the
    // effect's scale: a size of 2 gives a side of 2 at 50 away and 4 at 100.
    float side = has(SpriteDef::SAME_ON_SCREEN) ? _size.v * away * 0.02f : _size.v * g.o.scale;
    Vec2 factors{_def.width, _def.height};
    if (!has(SpriteDef::TURNING)) {
        Vec2 half = factors * (side / 2);
        return {{{-half.x, half.y}, {half.x, half.y}, {-half.x, -half.y}, {half.x, -half.y}}};
    }
    // A square that stands on a corner, each of them `side` away from the middle.
    _tex_rot += _def.turn * view.dt;
    auto corner = [&](float quarters) {
        float angle = _tex_rot + quarters * PI / 2;
        return Vec2{std::sin(angle), std::cos(angle)} * factors * side;
    };
    // Top, right, left, bottom: the same order as the corners of the straight square, so the
    // picture's corners still fit.
    return {corner(0), corner(1), corner(3), corner(2)};
}

Placement NSeq::draw(const FxView& view, const Placement& frame) {
    // Runs from the first frame on, also while the sprite waits.
    fade(view.dt);
    Placement above = has(SpriteDef::ONLY_PLACE) ? Placement::moved(frame.origin) : frame;
    Placement own = above * closing(has(SpriteDef::CLOSING));
    Vec3 middle = own * _vloc;
    Placement below = Placement::moved(middle);
    if (!playing() || _size.v <= 0 || _alpha.v <= 0 || !_batch) {
        return below;
    }
    Vec3 to_camera = view.cam_pos - middle;
    std::array<Vec2, 4> offset = offsets(view, length(to_camera));
    // Brings the quad nearer to the camera without changing the placement that is returned.
    Vec3 shift = normalized(to_camera) * _def.towards_camera;
    FxQuad quad;
    if (has(SpriteDef::TO_TARGET)) {
        Vec3 way = g.target_pos.value_or(Vec3{}) - local.origin;
        // Without a target the way leads to the origin of the space. A way of zero has no
        // direction, so the sprite's own turn is kept.
        Placement plane = way == Vec3{} ? own : yr(y0(way), own);
        std::ranges::transform(offset, quad.begin(), [&](Vec2 at) { return plane * Vec3{at.x, at.y, 0} + shift; });
    } else {
        // NOT_UPRIGHT wins when both flags are set.
        bool upright = has(SpriteDef::UPRIGHT) && !has(SpriteDef::NOT_UPRIGHT);
        Vec3 across = upright ? normalized(Vec3{view.right.x, 0, view.right.z}) : view.right;
        Vec3 up = upright ? Vec3{0, 1, 0} : view.up;
        std::ranges::transform(offset, quad.begin(),
                               [&](Vec2 at) { return middle + shift + across * at.x + up * at.y; });
    }
    _batch->quad(quad, has(SpriteDef::SHEET) ? co(_def.sheet, _anim.frame()) : OC, _tint.at(age - begin, _alpha.v));
    return below;
}

// ---- squares on the ground

NGround::NGround(const EffectPart& part, const GroundDef& its_def, FxInst& its_effect)
    : FxShape(part, its_def, its_effect) {
    if (!_def.texture.empty()) {
        _batch = &player().batch(_def.texture, ac(_def.blend, 0.5f));
    }
    // An area of 0 counts as 1. The size is halved because the quad reaches that far to both
    // sides: a decal of size 3 and area 2 gets 3 each way, 6 in all.
    float factor = _def.decal && _def.area != 0 ? _def.area : 1;
    _size = Kv(begin, life, _def.size, 0.5f * factor, _def.size.start * factor / 2);
    _alpha = Kv::opacity(begin, life, _def.opacity);
    _height = Kv(begin, life, _def.height, 1, _def.height.start);
    _anim = Seq(_def.sheet, has(GroundDef::BACK_AND_FORTH));
    _tint = FxTint(_def.color, _def.end_color, life);
}

void NGround::on_loop() {
    FxShape::on_loop();
    _height.reset();
}

void NGround::restart() {
    FxShape::restart();
    _rot = 0;
}

void NGround::update(float dt) {
    _rot += _def.turn * dt;
    grow(dt);
    _height.step(age, dt);
    fade(dt);
    if (has(GroundDef::SHEET) || _def.decal) {
        _anim.tick();
    }
}

bool NGround::lift(Placement& frame) const {
    constexpr float ABOVE = 0.3f;  // so that the ground doesn't flicker through
    Vec3& at = frame.origin;
    if (!has(GroundDef::ON_GROUND)) {
        at.y += ABOVE + (has(GroundDef::LIFTED) ? _height.v : 0);
        return true;
    }
    const auto& ask = player().ground_cb;
    std::optional<float> ground = ask ? ask(at.x, at.z, at.y + ABOVE) : std::nullopt;
    // Without a ground the height stays as it was, and false keeps the square from being drawn.
    at.y = ground ? *ground + ABOVE : at.y;
    return ground.has_value();
}

Placement NGround::draw(const FxView&, const Placement& frame) {
    bool turns = has(GroundDef::TURNING) || _def.decal;
    Placement own = frame * (turns ? yr(m_ry(radians(_rot)), local) : local);
    // The lift stands first because it changes the placement: what is returned lies at the lifted
    // height also when nothing is drawn.
    if (!lift(own) || !playing() || _size.v <= 0 || _alpha.v <= 0 || !_batch) {
        return own;
    }
    float h = _size.v;
    FxQuad quad{own * Vec3{-h, 0, h}, own * Vec3{h, 0, h}, own * Vec3{-h, 0, -h}, own * Vec3{h, 0, -h}};
    FxCorners uv = has(GroundDef::SHEET) || _def.decal ? co(_def.sheet, _anim.frame()) : OC;
    if (has(GroundDef::QUARTER_TURN)) {
        // Moves the picture once round: corner 0 takes what belonged to 1, 1 takes 3, 3 takes 2
        // and 2 takes 0.
        uv = {uv[1], uv[3], uv[0], uv[2]};
    }
    _batch->quad(quad, uv, _tint.at(age - begin, _alpha.v));
    return own;
}

}  // namespace velkor
