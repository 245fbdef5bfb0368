#include "world/movement.h"

#include "app_core/net.h"
#include "engine/base/time.h"
#include "ui_toolkit/item_db.h"

#include <cmath>

namespace velkor {

Movement::Movement(WorldBase& base, WorldMap& map, const CameraRig& camera, const Actors& actors)
    : bonus(base.bonus), _base(base), _map(map), _camera(camera), _actors(actors) {
    for (const char* type : {"myputon", "vehicleFb"}) {
        base.events.on(base.life, type, [this](const Value&) { update_speed(); });
    }
    // The server put it elsewhere, where its way doesn't begin.
    base.events.on(base.life, "jump", [this](const Value& m) {
        if (_actors.actor_of(Actor::PC, integer(m, "gaea")) == _actors.player) {
            halt();
        }
    });
    base.events.on(base.life, "mygoto", [this](const Value& m) {
        if (at(m, "tar").is_array() && !_actors.dead()) {
            be_led_to(_map.scene_point(at(m, "tar")));
        }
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
    if (still) {
        refuse();
        return true;
    }
    _path.clear();
    click_stop();
    _moved_at = now();
    steered();

    step_towards(direction, pace() * float(seconds));
    show_walk(player().position() + direction * 10);
    _send_t -= seconds;
    if (_send_t <= 0) {
        _send_t = 0.25;
        tell_ahead(direction);
    }
    _was_moving = true;
    return true;
}

void Movement::refuse() {
    constexpr double PAUSE = 2.5;
    if (now() - _refused_at >= PAUSE) {
        _refused_at = now();
        _base.signals.sys_msg("กำลังเปิดร้านอยู่ — กด \"ปิดร้าน\" ก่อนจึงจะเดินได้");
    }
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

// Down it goes from any height, up only as far as legs reach.
void Movement::step_towards(Vec3 direction, float length) {
    Vec3 from = player().position();
    Vec3 to = from + direction * length;
    std::optional<float> ground = _map.ground_y(to.x, to.z, from.y);
    if (ground && *ground - from.y < player().height * 0.6f) {
        player().set_position({to.x, *ground, to.z});
    }
    player().turn(direction);
}

// The server walks the character on until the next message, and a little longer.
void Movement::tell_ahead(Vec3 direction) {
    constexpr float SECONDS_AHEAD = 0.9f, AT_AN_EDGE = 8;
    Vec3 from = player().position();
    for (float ahead : {pace() * SECONDS_AHEAD, AT_AN_EDGE}) {
        Vec3 to = from + direction * ahead;
        if (std::optional<float> ground = _map.ground_y(to.x, to.z, from.y)) {
            send_move({to.x, *ground, to.z});
            return;
        }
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

void Movement::send_to(Vec3 place) {
    if (_actors.player && !_actors.dead()) {
        steered();
        walk_to(place);
    }
}

void Movement::click_fx(Vec3 place) {
    constexpr Vec3 ABOVE_GROUND{0, 0.4f, 0};
    constexpr double LONGEST = 1.5;
    click_stop();
    _click_h = _base.wfx.play("move.egp", {.pos = g2w(place + ABOVE_GROUND)}, LONGEST);
}

void Movement::walk_to(Vec3 place) {
    if (still || !_actors.player) {
        return;
    }
    find_way(place);
    _untold = held();
    if (!_untold) {
        send_move(_path.back());
    }
}

void Movement::be_led_to(Vec3 place) {
    if (_actors.player) {
        find_way(place);
        _untold = false;
    }
}

void Movement::find_way(Vec3 place) {
    click_stop();
    _path = _map.find_path(player().position(), place);
    _path_i = 1;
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

void Movement::walk_near(Vec3 place, float left) {
    if (!_actors.player) {
        return;
    }
    Vec3 back = player().position() - place;
    float far = flat(back, {});
    if (far > left) {
        walk_to(place + back * (left / far));
    }
}

void Movement::follow_path(double seconds) {
    if (_path.empty() || held()) {
        return;
    }
    if (_untold) {
        walk_to(Vec3(_path.back()));  // from where it stands by now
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
    } else {
        halt();
    }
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
    click_stop();
    if (_actors.player) {
        player().tar.reset();
        player().play_state();
    }
}

bool Movement::stop_here() {
    constexpr double A_MOMENT = 0.45;
    if (!_actors.player || (_path.empty() && now() - _moved_at >= A_MOMENT)) {
        return false;
    }
    halt();
    _moved_at = -1e9;
    send_move(player().position());
    return true;
}

}  // namespace velkor
