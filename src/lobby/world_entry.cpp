#include "lobby/world_entry.h"

#include "core/own_character.h"
#include "core/settings.h"
#include "core/tables.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/os/heap.h"
#include "engine/ui/text_style.h"
#include "lobby/ld_screen.h"
#include "lobby/screens.h"
#include "service/net.h"
#include "world/fight_events.h"
#include "world/movement.h"
#include "world/weather.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

constexpr const char* SUBSTITUTE = "  (แมพจริงยังไม่อยู่ในแอปทดลอง — แสดงแมพแทน ไม่ส่งการเดิน)";

}  // namespace

WorldEntry::WorldEntry(const Neighbours& n) : _at(n), _download({n.tables, n.notices, n.screens, n.packs}) {
    _download.progress.connect(_life, [this](double part, const std::string& step) { show_step(part, step); });
    Dispatcher& dispatcher = _at.dispatcher;
    dispatcher.on(_life, "resurrect", this, &WorldEntry::live_again);
    dispatcher.on(_life, "gateout", this, &WorldEntry::go_through_gate);
    // They hold for the worlds to come as well.
    dispatcher.on(_life, "weather", Weather::hear);
    dispatcher.on(_life, "mapweather", Weather::hear);
    dispatcher.chain(_life, [this](const Value& m) { return take(m); });
}

// ---- the way in

void WorldEntry::enter_world() {
    enter_map();
    _entry.start(lie_dead());
}

// Whoever comes back dead is told so by his record alone.
Task<> WorldEntry::lie_dead() {
    constexpr double TO_WAKE_HIM = 1;
    co_await _at.now.entered;
    co_await seconds(TO_WAKE_HIM);
    const Value& hp = at(_at.own_character.me, "hp");
    if (as_integer(at(hp, size_t(0)), 1) <= 0 && as_integer(at(hp, 1)) > 0) {
        _at.now.world->fights.me_dead();
    }
}

void WorldEntry::enter_map() {
    leave_world();
    _at.screens.say("");  // whatever was said in the last world
    _has_map = true;
    const Value& map = _at.tables.map_for(_at.own_character.map());
    _map_name = text(map, "name");
    _at.screens.show(Screen::LOADING);
    _at.screens.ldscr->begin(map);
    after(_entry, 1.5, [] { net().send({{"c", "friendList"}}); });
    _entry.start(enter());
}

void WorldEntry::leave_world() {
    _entry.cut();
    _pending_ev.clear();
    _at.now.in_world = false;
    if (_at.now.world) {
        _at.now.world->free();
    }
    if (std::exchange(_has_map, false)) {
        _at.now.left();
    }
}

Task<> WorldEntry::enter() {
    co_await frames(2);
    return_free_memory();  // what the last map left, while nobody plays
    Value map = co_await _download.bring(_at.tables.map_for(_at.own_character.map()));
    bool substitute = map.is_null();
    if (substitute) {
        map = at(_at.tables.maps(), size_t(0));
        _map_name = text(map, "name");
    }
    _at.screens.ldscr->set_progress(0, _map_name + (substitute ? SUBSTITUTE : ""));
    double began = real_now();
    World& world = make_world(map);
    world.setup(map, substitute, default_font());
    co_await world.signals.loaded;
    if (!substitute && _download.drop_damaged(map)) {
        enter_map();
        co_return;
    }
    arrive((real_now() - began) * 1000);
}

World& WorldEntry::make_world(const Value& map) {
    auto& world = _parent->add<World>(_at.own_character.me);
    _at.now.world = &world;
    _at.settings.to_world(world);
    world.tables.gates = at(_at.tables.gates_tab(), Id::of_map(map).key());
    world.signals.load_progress.connect(_entry, [this](double part, std::string_view step) { show_step(part, step); });
    _at.now.created(world);
    return world;
}

void WorldEntry::arrive(double milliseconds) {
    _at.now.in_world = true;
    _at.now.entered(milliseconds);
    _at.screens.show(Screen::GAME);
    net().send({{"c", "landin"}});
    for (const Value& m : std::exchange(_pending_ev, {})) {
        if (_at.now.world) {
            _at.now.world->on_event(m);
        }
    }
}

void WorldEntry::show_step(double part, std::string_view step) {
    _at.screens.ldscr->set_progress(part, _map_name + " — " + std::string(step));
}

// ---- messages

bool WorldEntry::take(const Value& m) {
    if (!_at.now.world) {
        return false;
    }
    if (_at.now.in_world) {
        return _at.now.world->on_event(m);
    }
    _pending_ev.push_back(keep(m));
    return true;
}

void WorldEntry::live_again(const Value& m) {
    const Value& map = at(m, at(m, "gmap").is_null() ? "map" : "gmap");
    if (map.is_array() && is_elsewhere(map)) {
        go_to_map(map, at(m, "pos"));
    } else if (_at.now.world) {
        _at.now.world->on_event(m);
    }
}

void WorldEntry::go_through_gate(const Value& m) {
    if (!_at.now.in_world || !truth(m, "ok", true) || at(m, "map").is_null()) {
        return;
    }
    if (is_elsewhere(at(m, "map"))) {
        go_to_map(at(m, "map"), at(m, "pos"));
        return;
    }
    set_place(at(m, "pos"));
    World& world = *_at.now.world;
    world.movement.put_at(world.map.standing_at(at(_at.own_character.me, "pos")));
    net().send({{"c", "landin"}});
}

bool WorldEntry::is_elsewhere(const Value& map) const { return Id::from(map) != _at.own_character.map(); }

void WorldEntry::go_to_map(const Value& map, const Value& place) {
    _at.own_character.write({{"map", map}});
    set_place(place);
    enter_map();
}

void WorldEntry::set_place(const Value& place) {
    if (place.is_array()) {
        _at.own_character.write({{"pos", place}});
    }
}

}  // namespace velkor
