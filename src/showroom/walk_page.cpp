/*
 * Drives a World by feeding it made-up events for crows, drops, a pet, weather and vehicles. The
 * constructor builds the character's record, adds the World, registers the views and starts
 * enter(), which waits for the map and then peoples it. Until that has set _entered, complete()
 * stays false and ride() does nothing. Views with a delayed effect also push _expected_at ahead,
 * which holds complete() back until there is something to see. Table places and those given to
 * walk_to() have z negated against the map's.
 */
#include "showroom/walk_page.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/vehicle.h"
#include "world/world_map.h"

namespace showroom {
namespace {

Record newcomer(const Value& map) {
    return {{"gaea", 1},
            {"name", "น้ำหวาน"},
            {"cls", 2},
            {"hair", 1},
            {"pos", at(map, "spawn")},
            {"puton", {{"1", {51, 4}}, {"2", {54, 4}}, {"3", {33, 4}}, {"4", {57, 4}}}}};
}

const Value& record_of(std::string_view id) {
    const List& maps = list(tables().record("data/maps.json"), "maps");
    auto found = std::ranges::find(maps, id, [](const Value& map) { return text(map, "id"); });
    // An unknown id asks at() for the index just past the last map, so that end() is not
    // dereferenced.
    return found == maps.end() ? at(maps, maps.size()) : *found;
}

}  // namespace

// _me is declared before _walked, so the record is finished when the World is made with it.
WalkPage::WalkPage(std::string_view map) : _me(newcomer(record_of(map))), _walked(&add<World>(_me)) {
    _walked->host.steering_keys = [this] { return _keys.direction(); };
    add_view("ยืน", [this] { _walked->movement.halt(); });
    add_view("ของบนพื้น", [this] { show_finds(); });
    add_view("ไปลานโคม", [this] { walk_to({0, 0, 0}); });
    add_view("สกูตเตอร์", [this] { ride({1, 1}); });
    add_view("บอร์ดใบบัว", [this] { ride({703, 658}); });
    add_view("ไปสะพาน", [this] { walk_to({-400, 0, 30}); });
    add_view("ทุ่งตะวันรอน", [this] {
        _walked->movement.halt();
        // These are map coordinates already, unlike those given to walk_to(); the height is 0
        // where no ground is found.
        _walked->actors.player->snap({560, _walked->map.ground_y(560, 20, 0).value_or(0), 20});
    });
    add_view("ฝน", [this] { expect(Weather::RAIN); });
    add_view("ใบไม้ร่วง", [this] { expect(Weather::LEAVES); });
    life.start(enter(record_of(map)));
}

// The record is taken by value: it then lives in the coroutine's frame and still holds for
// populate() after the wait. The crows need the loaded ground, and _entered comes last so that the
// page does not pass for ready halfway.
Task<> WalkPage::enter(Value map_record) {
    _walked->setup(map_record, false, default_font());
    co_await _walked->signals.loaded;
    populate(map_record);
    _entered = true;
}

void WalkPage::populate(const Value& map_record) {
    int64_t gid = 0;
    for (const auto& [key, places] : record(tables().record("data/crowpos.json"), Id::of_map(map_record).key())) {
        std::vector<std::string> cid = split(key, ",");
        // Makes sure that cid[0] and cid[1] exist, even for a key without a comma.
        cid.resize(2);
        for (const Value& place : as_list(places)) {
            double x = as_real(at(place, size_t(0))), z = as_real(at(place, size_t(1)));
            // A table place of {10, -20} asks for the ground at x 10, z 20, while the event keeps
            // z at -20.
            float y = _walked->map.ground_y(float(x), float(-z), 0).value_or(0);
            _walked->on_event({{"t", "crow"},
                               {"gid", ++gid},
                               {"cid", {whole_number(cid[0]), whole_number(cid[1])}},
                               {"pos", {x, y, z}}});
        }
    }
}

// A little of everything around the character, and its pet.
void WalkPage::show_finds() {
    constexpr Id SWORD{0, 4}, MOON_SWORD{0, 14}, POTION{1, 19}, SURPRISE{9, 0}, FLUFF{300, 1};
    Vec3 here = _walked->actors.player->position();
    int64_t gid = 0;
    auto put = [&](float right, float ahead, Record what) {
        what["t"] = "drop";
        what["gid"] = ++gid;
        what["pos"] = _walked->map.v2g(here + Vec3{right, 0, -ahead});
        _walked->on_event(what);
    };
    // right moves before it is used, so the items lie at -24, -8, 8, 24 and 40, and the money
    // comes back from there at 24, 8 and -8. Ahead means towards smaller z, whichever way the
    // character faces.
    float right = -40;
    for (Id item : {SWORD, MOON_SWORD, POTION, SURPRISE, FLUFF}) {
        put(right += 16, 12, {{"kind", "item"}, {"id", item.pair()}});
    }
    for (int amount : {40, 150, 1250}) {
        put(right -= 16, -12, {{"kind", "money"}, {"amount", amount}});
    }
    _walked->on_event({{"t", "petMe"},
                       {"guid", 1},
                       {"petId", {64, 2}},
                       {"name", "ใบบัว"},
                       {"puton", {{143, 1}, {143, 2}}},
                       {"pos", _walked->map.v2g(here + Vec3{36, 0, 6})}});
    _expected_at = now() + 1.5;
}

bool WalkPage::complete() const {
    if (!_entered || now() < _expected_at) {
        return false;
    }
    const Actor& player = *_walked->actors.player;
    // all_of is true for an empty list, so pets matter only once there are some.
    bool pets_there = std::ranges::all_of(_walked->actors.pets.all(), [](const Actor* pet) { return bool(pet->ap); });
    return player.ap && pets_there && (!player.riding || player.first<Vehicle>());
}

// It takes a while until something can be seen of it.
void WalkPage::expect(Weather::Kind kind) {
    _walked->on_event({{"t", "weather"}, {"w", int(kind)}});
    _expected_at = now() + (kind == Weather::RAIN ? 1 : 8);
}

void WalkPage::walk_to(Vec3 place_on_server) {
    Vec3 place{place_on_server.x, place_on_server.y, -place_on_server.z};
    // {-400, 0, 30} has become {-400, 0, -30} here; the given height goes into the search and is
    // then replaced by what it finds, or by 0.
    place.y = _walked->map.ground_y(place.x, place.z, place.y).value_or(0);
    _walked->movement.walk_to(place);
}

// Off it, when it rides that one already.
void WalkPage::ride(Id vehicle) {
    if (!_entered) {
        return;
    }
    Actor& player = *_walked->actors.player;
    // Worked out before any event goes out, because it compares with the ride as it was. Choosing
    // {1, 1} while on {1, 1} sends off twice; choosing {703, 658} instead sends off, changes the
    // record, then sends on.
    bool on = !player.riding || _walked->looks.worn(player)[Slot::VEHICLE] != vehicle;
    _walked->on_event({{"t", "vehicleFb"}, {"fb", 1}, {"on", false}});
    _me["puton"].as_object()["13"] = vehicle.pair();
    _walked->on_event({{"t", "vehicleFb"}, {"fb", 1}, {"on", on}});
}

void WalkPage::tap(Vec2 pixel) {
    constexpr float FAR = 2000;
    Vec3 eye = _walked->camera.cam.global_position();
    if (std::optional<Vec3> place = _walked->map.hit(eye, eye + _walked->camera.ray(pixel) * FAR)) {
        _walked->movement.walk_to(*place);
    }
}

void WalkPage::pointer(PointerEvent& event) {
    // The length of the whole way counts, not the distance from the start: 6 out and 6 back make
    // 12, which is no tap.
    constexpr float STILL = 11;
    if (event.kind == PointerKind::PRESS) {
        _dragged = 0;
    } else if (event.kind == PointerKind::MOTION) {
        _dragged += length(event.movement);
        _walked->camera.rotate_cam(event.movement.x, event.movement.y);
    } else if (event.kind == PointerKind::RELEASE && _dragged < STILL) {
        tap(event.screen_position);
    } else if (event.kind == PointerKind::WHEEL) {
        _walked->camera.zoom_cam(event.wheel.y < 0 ? 0.9f : 1.1f);
        event.handled = true;
    }
}

}  // namespace showroom
