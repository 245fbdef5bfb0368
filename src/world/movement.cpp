#include "world/movement.h"

#include "engine/base/time.h"
#include "items/item_db.h"
#include "service/net.h"

#include <cmath>

namespace velkor {

Movement::Movement(WorldBase& base, WorldMap& map, const CameraRig& camera, const Actors& actors)
    : bonus(base.bonus), _base(base), _map(map), _camera(camera), _actors(actors) {
    for (const char* type : {"myputon", "vehicleFb"}) {
        base.events.on(base.life, type, [this](const Value&) { update_speed(); });
    }
    base.events.on(base.life, "jump", [this](const Value& m) {
        const Actor* actor = _actors.actor_of(Actor::PC, integer(m, "gaea"));
        if (actor && actor == _actors.player && at(m, "pos").is_array()) {
            put_at(_map.standing_at(at(m, "pos")));
        }
    });
    base.events.on(base.life, "mygoto", [this](const Value& m) {
        if (at(m, "tar").is_array()) {
            send_to(_map.scene_point(at(m, "tar")));
        }
    });
    steered.connect(base.life, [this] {
        ++_way;
        _corrections = {};
    });
    base.life.start(keep_speed());
}

// ---- steering

Vec3 Movement::steered_direction() const {
    constexpr float LEAST = 0.15f;
    Vec2 stick = joy + _base.host.steering_keys();
    if (length(stick) < LEAST) {
        return {};
    }
    float yaw = _camera.cam_yaw;
    Vec3 forward{-std::sin(yaw), 0, -std::cos(yaw)};
    Vec3 right{std::cos(yaw), 0, -std::sin(yaw)};
    return normalized(right * stick.x - forward * stick.y);
}

bool Movement::steer(double seconds) {
    Vec3 direction = steered_direction();
    if (held()) {
        _was_moving = false;
        return direction != Vec3{};
    }
    if (direction == Vec3{}) {
        let_go();
        return false;
    }
    if (!may_leave()) {
        return true;
    }
    _path.clear();
    click_stop();
    _moved_at = now();
    steered();

    // No step leads through a fence, and a picture that came late is no leap.
    constexpr double LONGEST = 0.25, PAUSE = 0.25;
    constexpr float STEP = 2, SHOWN_AHEAD = 10;
    Vec3 way = direction;
    for (float left = pace() * float(std::min(seconds, LONGEST)); left > 0; left -= STEP) {
        way = step_towards(direction, std::min(left, STEP));
    }
    show_walk(player().position() + direction * SHOWN_AHEAD);
    _send_t -= seconds;
    if (_send_t <= 0) {
        _send_t = PAUSE;
        tell_ahead(way);
    }
    _was_moving = true;
    return true;
}

bool Movement::may_leave() {
    constexpr double PAUSE = 2.5;
    if (still) {
        say_rarely("กำลังเปิดร้านอยู่ — กด \"ปิดร้าน\" ก่อนจึงจะเดินได้", _refused_at, PAUSE);
    }
    return !still;
}

void Movement::let_go() {
    if (!std::exchange(_was_moving, false)) {
        return;
    }
    _send_t = 0;
    player().tar.reset();
    player().play_state();
    send_move(player().position());
}

// Down it goes from any height, up only as far as legs reach, and along whatever else is in the way: there the nearest
// ground to where he wants to be is beside it. So he also gets back who stands beside the ground.
Vec3 Movement::step_towards(Vec3 direction, float length) {
    constexpr float HIGHEST_STEP = 0.6f;  // of its own height
    player().turn(direction);
    Vec3 from = player().position(), to = from + direction * length;
    if (std::optional<float> ground = _map.ground_y(to.x, to.z, from.y);
        ground && *ground - from.y < player().height * HIGHEST_STEP) {
        player().set_position({to.x, *ground, to.z});
        return direction;
    }
    Vec3 way = _map.closest_ground(to).value_or(from) - from;
    float far = flat(way, {});
    if (far <= way.y) {
        return direction;  // no wall is climbed
    }
    player().set_position(from + way * std::min(1.f, length / far));
    return normalized(Vec3{way.x, 0, way.z});
}

// The server walks the character on until the next message, and a little longer. Who slides along the end of the ground
// has none ahead, and still gets on: without a word the server would soon take her back.
void Movement::tell_ahead(Vec3 direction) {
    constexpr float SECONDS_AHEAD = 0.9f, AT_AN_EDGE = 8;
    Vec3 from = player().position();
    for (float ahead : {pace() * SECONDS_AHEAD, AT_AN_EDGE}) {
        Vec3 to = from + direction * ahead;
        if (std::optional<float> ground = _map.ground_y(to.x, to.z, from.y)) {
            return send_move({to.x, *ground, to.z});
        }
    }
    if (std::optional<Vec3> here = _map.closest_ground(from)) {
        send_move(*here);  // right at the edge there may be none below
    }
}

void Movement::show_walk(Vec3 towards) {
    player().tar = towards;
    player().running = run;
    player().play_state();
}

void Movement::send_move(Vec3 to) const {
    if (_base.tables.move_ok) {
        net().send({{"c", "move"}, {"from", _map.v2g(player().position())}, {"to", _map.v2g(to)}, {"run", run}});
    }
}

// ---- walking to a place

bool Movement::send_to(Vec3 place) {
    if (!_actors.player || _actors.dead() || !may_leave()) {
        return false;
    }
    steered();
    walk_to(place);
    return true;
}

void Movement::click_fx(Vec3 place) {
    constexpr Vec3 ABOVE_GROUND{0, 0.4f, 0};
    constexpr double LONGEST = 1.5;
    click_stop();
    _click_h = _base.wfx.play("move.egp", {.pos = g2w(place + ABOVE_GROUND)}, LONGEST);
}

int Movement::walk_to(Vec3 place) {
    if (!_actors.player || !may_leave()) {
        return 0;
    }
    find_way(place);
    set_off();
    return ++_way;
}

int Movement::walk_near(Vec3 place, float left) {
    if (!_actors.player) {
        return 0;
    }
    Vec3 back = player().position() - place;
    float far = flat(back, {});
    if (far > left) {
        return walk_to(place + back * (left / far));
    }
    stop_here();
    _arrived = true;
    return ++_way;
}

Movement::Fate Movement::fate_of(int way) const {
    if (way != _way) {
        return LOST;
    }
    return !_path.empty() ? WALKS : _arrived ? ARRIVED : STOPPED;
}

void Movement::find_way(Vec3 place) {
    click_stop();
    _path = _map.find_path(player().position(), place);
    _path_i = 1;
    _arrived = false;
    if (_path.size() < 2) {
        _path = {player().position(), place};
    } else {
        // The way ends where the walk mesh does, and the place may lie a little beside it.
        constexpr float THERE = 2.5f, TOO_FAR = 60;
        float missing = flat(place, _path.back());
        if (missing > THERE && missing < TOO_FAR) {
            float height = _map.ground_y(place.x, place.z, _path.back().y).value_or(place.y);
            _path.push_back({place.x, height, place.z});
        }
    }
}

void Movement::set_off() {
    _untold = waits();
    if (!_untold) {
        send_move(_path.back());
    }
}

void Movement::follow_path(double seconds) {
    if (_path.empty() || waits()) {
        return;
    }
    if (_untold) {
        find_way(Vec3(_path.back()));
        set_off();
    }
    _moved_at = now();
    float left = pace() * float(seconds);
    while (_path_i < _path.size()) {
        Vec3 way = _path[_path_i] - player().position();
        float far = flat(way, {});
        if (far > left) {
            player().set_position(player().position() + way * (left / far));
            player().turn(way);
            break;
        }
        player().set_position(_path[_path_i++]);
        left -= far;
    }
    if (_path_i < _path.size()) {
        show_walk(_path.back());
        return;
    }
    halt();
    _arrived = true;
}

// ---- speed

// Much of it just runs out, and nobody says so.
Task<> Movement::keep_speed() {
    while (true) {
        update_speed();
        co_await seconds(0.5);
    }
}

void Movement::update_speed() {
    if (!_actors.player) {
        return;
    }
    Actors::Velocity base = Actors::velocity_of(Look::from(_base.me).cls);
    auto rate = float(move_rate(base.run));
    player().walk_v = base.walk * rate;
    player().run_v = base.run * rate;
}

double Movement::move_rate(double base_run) const {
    constexpr double LEAST = 0.1;
    const bool riding = _actors.riding();
    double flat_sum = 0, rate = _base.host.conditions().state_rate() + bonus.move_rate(riding);
    Worn puton = Worn::from(at(_base.me, "puton")), look = Worn::from(at(_base.me, "look"));
    for (int i = 0; i < SLOT_COUNT; ++i) {
        Slot slot = Slot(i);
        if (!puton[slot] || (slot == Slot::VEHICLE && !riding)) {
            continue;
        }
        for (Id id : {puton[slot], look[slot]}) {
            Item::Speed speed = item_db().get_def(id).speed.value_or(Item::Speed());
            flat_sum += speed.flat;
            rate += speed.rate;
        }
    }
    CombatRates::MoveLimits holds = _rates.own_move();
    rate = std::max(0.0, rate + holds.sum + flat_sum / base_run) * bonus.vehicle_factor(riding);
    return std::max(LEAST, std::min(std::max(rate, holds.floor), holds.ceiling));
}

// ---- stopping

bool Movement::held() const { return now() < _held_until || _base.host.conditions().stunned(); }

void Movement::halt() {
    _path.clear();
    _corrections = {};
    click_stop();
    if (_actors.player) {
        player().tar.reset();
        player().play_state();
    }
}

bool Movement::stop_here() {
    constexpr double A_MOMENT = 0.45;
    if (!_actors.player || _actors.dead() || (_path.empty() && now() - _moved_at >= A_MOMENT)) {
        return false;
    }
    halt();
    _moved_at = -1e9;
    send_move(player().position());
    return true;
}

void Movement::settle() {
    steered();
    stop_here();
}

void Movement::put_at(Vec3 place) {
    constexpr float CORRECTION = 45;  // farther away it was taken elsewhere
    const bool was_corrected = flat(player().position(), place) < CORRECTION;
    player().snap(place);
    if (!_path.empty()) {
        find_way(Vec3(_path.back()));
        if (!gets_nearer()) {
            say_rarely("เดินไปทางนั้นไม่ได้ เซิร์ฟเวอร์พาตัวละครกลับที่เดิม", _given_up_at, 30);
            halt();
            ++_way;
            blocked();
            return;
        }
    }
    if (!was_corrected) {
        // Some go on from there, such as who fights: that counts as the same way.
        Corrections so_far = _corrections;
        halt();
        ++_way;
        _corrections = so_far;
    } else if (!_path.empty()) {
        set_off();
    }
}

// By the way and not by the clock: on a slow line one correction may follow the other, and all the same it gets there.
bool Movement::gets_nearer() {
    constexpr float A_STEP = 2;
    constexpr int PATIENCE = 2;
    float left = 0;
    for (size_t i = 1; i < _path.size(); ++i) {
        left += flat(_path[i - 1], _path[i]);
    }
    if (left < _corrections.least_left - A_STEP) {
        _corrections = {left};
    } else {
        ++_corrections.in_vain;
    }
    return _corrections.in_vain < PATIENCE;
}

void Movement::say_rarely(std::string_view line, double& said_at, double pause) const {
    if (now() - said_at >= pause) {
        said_at = now();
        _base.signals.sys_msg(line);
    }
}

}  // namespace velkor
