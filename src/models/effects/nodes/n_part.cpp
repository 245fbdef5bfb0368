/*
 * Runs an emitter and the sparks that it gives off. Each update moves the emitter, then ages and
 * moves the sparks, and works out how many births are owed; draw brings them into being, since
 * only there the frame and the camera are known, and then shows all that are alive. So _created
 * carries a number from update to draw, while _mat_rotate goes the other way: draw sets it and the
 * next update uses it. Attached sparks keep their places relative to the effect, the others in the
 * world.
 */
#include "models/effects/nodes/n_part.h"

#include "models/effects/fx.h"
#include "models/effects/fx_files.h"

namespace velkor {
namespace {

constexpr size_t MOST = 400, MOST_MESHES = 48;

Vec3 without_height(Vec3 v) { return {v.x, 0, v.z}; }
Placement only_turn(const Placement& p) { return p.at({}); }

}  // namespace

NPart::NPart(const EffectPart& part, const EmitterDef& its_def, FxInst& its_effect)
    : FxNode(part, its_effect), _def(its_def) {
    // Without a batch the sparks still live and move, but draw_quads shows none of them.
    if (!_def.texture.empty() && !has(EmitterDef::MESHES)) {
        _batch = &player().batch(_def.texture, pu(_def.blend, _def.gain));
    }
    // A life of 0 counts as 1, and the floor keeps the divisions by _nominal valid. The opacity
    // marks are percentages of it: with a life of 2 and at1 of 25, _opacity_1 is 0.5 seconds.
    _nominal = std::max(0.01f, _def.spark_life == 0 ? 1 : _def.spark_life);
    _opacity_1 = _nominal * _def.opacity.at1 / 100;
    _opacity_2 = _nominal * _def.opacity.at2 / 100;
    _opacity = slopes_of(_def.opacity, _opacity_1, _opacity_2 - _opacity_1, _nominal - _opacity_2, true);
    start_motion();
}

NPart::~NPart() { drop_all(); }

void NPart::start_motion() {
    _e_loc = _e_prev = {};
    _e_vel = _def.motion.velocity;
    _e_grav = _def.motion.force_start;
    _e_grav_d = (_def.motion.force_end - _def.motion.force_start) / life;
}

void NPart::restart() {
    FxNode::restart();
    drop_all();
    _residue = 0;
    start_motion();
    // Otherwise the first sparks after a restart would take the jump from the old place for a move
    // of the frame.
    _prev_comb.reset();
}

// ---- moving

void NPart::update(float dt) {
    move_emitter(dt);
    _seq_time += dt;
    // One clock for all sparks, so that they change pictures together, by one step at most in an
    // update; the time left over is dropped.
    bool next_frame = _seq_time > frame_time_of(_def.sheet);
    _seq_time = next_frame ? 0 : _seq_time;
    Vec3 pull = has(EmitterDef::ATTACHED) ? Vec3{} : g.now;
    std::erase_if(_parts, [&](Particle& p) { return !move(p, dt, pull, next_frame); });
    owe_births(dt);
}

void NPart::move_emitter(float dt) {
    if (!done) {
        _e_prev = _e_loc;
        _e_loc += _e_vel * dt;
        _e_vel += _e_grav * dt;
        _e_grav += _e_grav_d * dt;
    }
}

bool NPart::move(Particle& p, float dt, Vec3 pull, bool next_frame) {
    // A spark whose time is up stays while its effect runs. With WAITS_FOR_EFFECT it freezes: its
    // age isn't raised, so it is still drawn. Without the flag it moves on with an age past its
    // life, and drawing skips it.
    if (p.age + dt >= p.life) {
        if (!carries_effect(p)) {
            drop_effect(p);
            return false;
        }
        if (has(EmitterDef::WAITS_FOR_EFFECT)) {
            return true;
        }
    }
    bool first = p.age == 0;
    p.age += dt;
    p.prev = p.loc;
    // The force is added once per update, not per second, and fades with age: with _nominal 2 and
    // an age of 0.5, three quarters of it count. The first step goes without.
    p.loc += p.vel * dt + (first ? Vec3{} : p.force * (1 - p.age / _nominal));
    p.vel += _mat_rotate.direction({0, 9.8f, 0}) * (p.grav * dt);
    if (has(EmitterDef::PULLED) && p.age > 0.03f) {
        p.vel += normalized(pull - p.loc) * (25 * dt);
    }
    if (has(EmitterDef::BOUNCE) && p.vel.y < 0) {
        bounce(p, dt);
    }
    fade(p, dt);
    if (next_frame) {
        Seq::step(p.sprite, p.fwd, frames_of(_def.sheet), has(EmitterDef::BACK_AND_FORTH));
    }
    // The effect reads its place through this shared pointer, so writing here is enough to take it
    // along.
    if (p.sub) {
        *_followers[p.sub].place = p.loc;
    }
    return true;
}

void NPart::bounce(Particle& p, float dt) const {
    const auto& ask = player().ground_cb;
    std::optional<float> ground = ask ? ask(p.loc.x, p.loc.z, p.loc.y + 5) : std::nullopt;
    // Only a spark that came through the ground in this very step bounces, not one that was below
    // already. A fall of 10 becomes a rise of 7.
    if (ground && p.loc.y <= *ground && p.prev.y >= *ground) {
        p.vel.y *= -0.7f;
        p.loc.y += p.vel.y * dt;
    }
}

void NPart::fade(Particle& p, float dt) const {
    float slope = p.age < _opacity_1 ? _opacity.first : p.age < _opacity_2 ? _opacity.second : _opacity.third;
    // Alpha is summed up step by step, so without the clamp a long step could carry it past 0 or
    // 1.
    p.alpha = std::clamp(p.alpha + slope * dt, 0.f, 1.f);
    p.c = {p.c.r + p.dc.r * dt, p.c.g + p.dc.g * dt, p.c.b + p.dc.b * dt};
    p.size += p.dsize * dt;
    p.size = p.size <= 0 ? 0.01f : p.size;
    p.grav += p.dgrav * dt;
    p.rot_sum += p.rot_a * dt;
    p.ts += p.dts * dt;
}

void NPart::owe_births(float dt) {
    // Few sparks stay few, but none is too few.
    float rate = std::max(1.f, std::round(float(std::max(0, _def.rate)) * player().quality));
    // The cap on dt keeps a long frame from letting out a burst. Fractions are carried over: at a
    // rate of 20 and steps of 0.02, each owes 0.4, so the third comes to 1.2, which gives one
    // birth and leaves 0.2.
    float owed = rate * std::min(dt, 0.0333f) + _residue;
    float whole = std::min(std::floor(owed), rate);
    _residue = owed - whole;
    _created = done ? 0 : int(std::min(whole, float(MOST)));
}

// ---- being born

void NPart::give_birth(const FxView& view, const Placement& frame) {
    // A last place of exactly zero counts as unknown too, and then the frame hasn't moved.
    bool known = _prev_comb && *_prev_comb != Vec3{};
    Vec3 move = known ? frame.origin - *_prev_comb : Vec3{};
    // One birth for each sixtieth of a second, so 3 for a frame of 0.05. What is owed beyond that
    // is forgotten below, not put off.
    int most = std::max(1, int(std::lround(view.dt * 60)));
    int births = has(EmitterDef::SILENT) ? 0 : std::min(_created, most);
    bool fivefold = has(EmitterDef::FIVEFOLD);
    // Fivefold births differ in their fraction: for i from 5 down to 1 it is 1, 0.2, 0.4, 0.6 and
    // 0.8, which spreads the five along the way of the effect.
    for (int i = births * (fivefold ? 5 : 1); i > 0 && !done && _parts.size() < MOST; --i) {
        add_particle({frame, move, std::max(0.001f, view.dt), fivefold ? 1 - float(i % 5) / 5 : 1});
    }
    _created = 0;
    _e_prev = _e_loc;
}

Vec3 NPart::within_area() const {
    Vec3 area = _def.area;
    Vec3 at = area * Vec3{random_part() - 0.5f, random_part() - 0.5f, random_part() - 0.5f};
    bool round = has(EmitterDef::ROUND);
    // Points outside the circle are pulled in, not drawn again: with an area 4 wide, (1.8, 1.8)
    // lies beyond the radius of 2 and becomes (0.9, 0.9). The height is halved with them.
    if (round && at.x * at.x + at.z * at.z > area.x * area.x / 4) {
        at *= 0.5f;
    }
    if (_def.hollow <= 0) {
        return at;
    }
    Vec3 inner = area * (_def.hollow / 2);
    bool inside = round ? length(at) < inner.x
                        : std::abs(at.x) <= inner.x && std::abs(at.y) <= inner.y && std::abs(at.z) <= inner.z;
    // Pushed out along the axis on which the way is shortest.
    constexpr float FAR = 1e6f;
    float factor = FAR;
    for (auto [edge, n] : {std::pair(inner.x, at.x), std::pair(inner.y, at.y), std::pair(inner.z, at.z)}) {
        // An axis on which the point lies at 0 has no say. If all are 0, the factor stays FAR and
        // the point is left where it is.
        factor = n != 0 ? std::min(factor, std::abs(edge / n)) : factor;
    }
    // With an area of 4 each way and a hollow of 0.5, the inner edge is at 1. The point (0.5, 0,
    // 0.25) gets the factor 2, plus 0.5, and lands at (1.25, 0, 0.625).
    return inside && factor < FAR ? at * (factor + 1 - _def.hollow) : at;
}

Vec3 NPart::birth_point() const {
    Vec3 at = _e_prev + (_e_loc - _e_prev) * rr();
    return has(EmitterDef::AREA) ? at + within_area() : at;
}

Vec3 NPart::direction(Vec3 from, float its_life) const {
    Vec3 way;
    if (has(EmitterDef::INWARD)) {
        Vec3 middle = has(EmitterDef::ATTACHED) ? Vec3{} : g.now;
        // Measured so that a speed factor of 1 brings the spark to the middle just as its life
        // ends: 6 away with a life of 2 makes 3 a second.
        way = (middle + Vec3{0, g.def->height, 0} - from) / its_life;
    } else {
        float around = random_part() * TAU, tilt = random_part() * radians(_def.cone) / 2;
        float out = has(EmitterDef::LEVEL) ? 1 : std::sin(tilt), up = has(EmitterDef::LEVEL) ? 0 : std::cos(tilt);
        // The wind is part of the direction, so the speed that add_particle multiplies by
        // strengthens it as well.
        way = (Vec3{out * std::cos(around), up, out * std::sin(around)} + _def.wind) * g.o.scale;
    }
    return _mat_rotate.direction(way);
}

void NPart::look_of(Particle& p) const {
    auto channel = [](float n, float spread) { return std::clamp(n + rr() * spread, 0.f, 1.f); };
    const Color& from = _def.color;
    p.c = {channel(from.r, _def.color_spread.x), channel(from.g, _def.color_spread.y),
           channel(from.b, _def.color_spread.z)};
    // Without an end colour the goal is the plain colour, so what the spread has changed wears off
    // over the life.
    p.dc = FxTint(p.c, _def.end_color.value_or(from), p.life).change;
    p.alpha = _def.opacity.start;
    float size = std::clamp(_def.size + rr() * _def.size_spread, 0.5f, 100.f);
    p.size = size * g.o.scale;
    p.dsize = (_def.end_size - size) / p.life * g.o.scale;
    p.rot_a = _def.turn + rr();
    p.rot_sum = rr();
    p.ts = _def.stretch;
    // Measured by the nominal life, not by the spark's own: one that dies early never reaches the
    // end stretch.
    p.dts = (_def.end_stretch - _def.stretch) / _nominal;
    p.turn = random_part() * TAU;
}

void NPart::add_particle(const Birth& birth) {
    Particle p;
    // Must be set before look_of, which divides by it; the lower limit keeps that valid.
    p.life = std::clamp(_def.spark_life + rr() * _def.life_spread, 0.1f, 10.f);
    look_of(p);

    float gravity = std::clamp(9.8f * (_def.gravity + rr() * _def.gravity_spread), -49.f, 49.f);
    p.grav = gravity * g.o.scale;
    p.dgrav = (9.8f * _def.end_gravity - gravity) / p.life * g.o.scale;

    Placement frame = has(EmitterDef::ATTACHED) ? local : birth.frame * local;
    if (has(EmitterDef::TURNED_TWICE)) {
        // Applies the frame's turn once more, but leaves the origin in place.
        frame = (only_turn(birth.frame) * frame).at(frame.origin);
    }
    p.loc = p.prev = frame * birth_point() - g.delta * (birth.seconds * birth.fraction);

    float speed = has(EmitterDef::INWARD) ? rr() : _def.speed + rr() * _def.speed_spread;
    p.vel = direction(p.loc, p.life) * std::clamp(speed == 0 ? 0.01f : speed, 0.f, 250.f);
    if (!has(EmitterDef::ATTACHED)) {
        // TARGETPOS wins over TARGETID, and other effects drag nothing along. As the force is
        // added per update, a long frame is scaled down: a move of 2 at part 0.5 over 0.06 seconds
        // gives 0.5.
        float part = g.def->flags & EffectFile::TARGETPOS ? 0.1f : g.def->flags & EffectFile::TARGETID ? 0.5f : 0;
        p.force = birth.move * (part * std::min(1.f, 0.03f / birth.seconds));
    }
    if (has(EmitterDef::WITH_EFFECT) && !_def.effect.empty()) {
        // Before the push, because the list gets a copy, which has to hold the follower's number
        // already.
        start_effect(p);
    }
    _parts.push_back(p);
}

// ---- effects that follow a particle

void NPart::start_effect(Particle& p) {
    // Shared with the effect and not a pointer into _parts, since sparks change their address when
    // the list grows or others are erased.
    auto place = std::make_shared<std::optional<Vec3>>(p.loc);
    Ref<FxInst> effect = g.follow_up(_def.effect, {.pos = [place] { return *place; }, .rot_y = PI});
    if (effect) {
        p.sub = ++_last_follower;
        _followers[p.sub] = {effect, place};
    }
}

bool NPart::carries_effect(const Particle& p) const { return p.sub && _followers.at(p.sub).effect; }

void NPart::drop_effect(Particle& p) {
    // A spark without an effect has the number 0, which is never given out, so nothing is found.
    // The place is emptied before the effect is stopped, and the entry goes last because it holds
    // the reference.
    auto found = _followers.find(p.sub);
    if (found != _followers.end()) {
        found->second.place->reset();
        player().stop(found->second.effect);
        _followers.erase(found);
    }
}

void NPart::drop_all() {
    std::ranges::for_each(_parts, [this](Particle& p) { drop_effect(p); });
    _parts.clear();
}

// ---- drawing

Placement NPart::draw(const FxView& view, const Placement& frame) {
    // Has to come before the births, whose direction is turned by it.
    _mat_rotate = has(EmitterDef::WITH_FRAME) ? only_turn(frame) : Placement();
    if (playing()) {
        give_birth(view, frame);
        has(EmitterDef::MESHES) ? draw_meshes(frame) : draw_quads(view, frame);
    } else {
        // Mesh copies stay in the world until hidden, while quads are handed over anew for each
        // picture.
        hide_meshes(0);
    }
    _prev_comb = frame.origin;
    return frame;
}

NPart::Axes NPart::axes_for(const Particle& p, Vec3 at, const Axes& usual) const {
    if (!has(EmitterDef::STRETCHED) || !has(EmitterDef::ALONG_MOTION)) {
        return usual;
    }
    Placement along = oo(has(EmitterDef::ATTACHED) ? at - g.mat_world.origin : p.loc - p.prev);
    return {along.x, along.y};
}

FxQuad NPart::quad_of(const Particle& p, Vec3 at, const Axes& axes) const {
    if (has(EmitterDef::STRETCHED)) {
        Vec3 across = axes.a * (p.size * 0.25f * p.ts.x), up = axes.b * (p.size * 0.25f * p.ts.y);
        // At anchor 0 the top edge lies on the spark's place, at 2 the bottom edge, otherwise the
        // middle.
        Vec3 middle = _def.anchor == 0 ? at - up : _def.anchor == 2 ? at + up : at;
        return {middle - across + up, middle + across + up, middle - across - up, middle + across - up};
    }
    Vec3 across = axes.a * (p.size * 0.25f), up = axes.b * (p.size * 0.25f);
    if (has(EmitterDef::TURNING)) {
        // The doubling makes turning quads twice as wide: a size of 4 gives 2 across without
        // TURNING and 4 with it.
        float s = std::sin(p.rot_sum) * 2, c = std::cos(p.rot_sum) * 2;
        Vec3 turned = across * c + up * s;
        up = up * c - across * s;
        across = turned;
    }
    return {at - across + up, at + across + up, at - across - up, at + across - up};
}

void NPart::draw_quads(const FxView& view, const Placement& frame) {
    if (!_batch) {
        return;
    }
    Axes usual{view.right, view.up};
    if (has(EmitterDef::UPRIGHT)) {
        usual = {normalized(without_height(view.right)), {0, 1, 0}};
    } else if (has(EmitterDef::FLAT)) {
        usual = {{1, 0, 0}, {0, 0, 1}};
    }
    // Attached sparks get only the frame's origin added, not its turn.
    Vec3 from = has(EmitterDef::ATTACHED) ? frame.origin : Vec3{};
    bool sheet = has(EmitterDef::SHEET);
    for (const Particle& p : _parts) {
        if (p.age < p.life) {
            Vec3 at = p.loc + from;
            _batch->quad(quad_of(p, at, axes_for(p, at, usual)), sheet ? co(_def.sheet, p.sprite) : OC,
                         p.c.with_alpha(p.alpha));
        }
    }
}

void NPart::draw_meshes(const Placement& frame) {
    Vec3 from = has(EmitterDef::ATTACHED) ? frame.origin : Vec3{};
    std::string_view texture = has(EmitterDef::OWN_TEXTURE) ? std::string_view(_def.texture) : std::string_view();
    SheetDef sheet = has(EmitterDef::SHEET) ? _def.sheet : SheetDef();
    size_t used = 0;
    for (const Particle& p : _parts) {
        // Copies belong to a position in the pool, not to a spark, so visibility, place and colour
        // are set anew for each picture.
        if (p.age >= p.life || used == MOST_MESHES) {
            continue;
        }
        if (used == _mesh_pool.size()) {
            ModelPtr scene = fx_files().mesh_scene(_def.mesh);
            if (!scene) {
                break;
            }
            _mesh_pool.push_back(FxMeshCopy::make(player(), *scene, texture, pu(_def.blend, _def.gain), sheet));
        }
        FxMeshCopy& copy = _mesh_pool[used++];
        float size = p.size * 0.2f;
        copy.set_visible(size >= 0.00001f);
        Placement turn = has(EmitterDef::ALONG_MOTION) ? oo(p.loc - p.prev) : m_ry(p.turn);
        copy.set_world((turn * m_s(size)).at(p.loc + from));
        copy.set_params(p.c.with_alpha(p.alpha), sheet_frame(sheet, p.sprite).position());
    }
    // Copies left from a picture with more sparks would otherwise stay where they were. This also
    // covers the case where no scene was there.
    hide_meshes(used);
}

void NPart::hide_meshes(size_t from) {
    for (size_t i = from; i < _mesh_pool.size(); ++i) {
        _mesh_pool[i].set_visible(false);
    }
}

}  // namespace velkor
