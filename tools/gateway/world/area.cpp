/*
 * Holds the things of one map and decides which of them a player hears about. A tick first drops
 * what is marked as gone, then lets the things act, and then has the heroes look around, so that
 * they see the places of this same tick. What a hero has been shown is kept in its seen set:
 * look_around updates it, and tell sends an event about a thing just to those who have that thing
 * in it.
 */
#include "gateway/world/area.h"

#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/player.h"
#include "gateway/world/hero.h"

#include <algorithm>
#include <map>

namespace gateway {
namespace {

// Things come into view a little nearer than they leave it, so that nobody flickers at the border.
constexpr float SIGHT = 380, OUT_OF_SIGHT = 430;

}  // namespace

const Value* map_record(const Value& id) {
    for (const Value& map : list(tables().record("data/maps.json"), "maps")) {
        if (same(at(id, size_t(0)), at(map, "mid")) && same(at(id, 1), at(map, "sid"))) {
            return &map;
        }
    }
    return nullptr;
}

// The ground is found by name, so name must stay declared before _ground in the class: members are
// initialized in the order of declaration.
Area::Area(const Value& map, bool fights)
    : id{integer(map, "mid"), integer(map, "sid")},
      start(place_in(at(map, "spawn"))),
      name(text(map, "id")),
      player_fights(fights),
      _ground(ground_of(name)) {}

Area::~Area() = default;

Thing* Area::find_thing(int64_t kind, int64_t number) const {
    auto found = std::ranges::find_if(
        _things, [=](const auto& thing) { return thing->kind == kind && thing->number == number && !thing->gone; });
    return found == _things.end() ? nullptr : found->get();
}

Hero* Area::hero(std::string_view called) const {
    for (Hero* hero : all<Hero>()) {
        if (hero->name() == called) {
            return hero;
        }
    }
    return nullptr;
}

bool Area::is_awake() const {
    return std::ranges::any_of(_things, [](const auto& thing) {
        auto* hero = dynamic_cast<const Hero*>(thing.get());
        return hero && hero->player && !hero->gone;
    });
}

void Area::tick(double seconds) {
    std::erase_if(_things, [](const auto& thing) { return thing->gone; });
    if (!is_awake()) {
        return;
    }
    // Things may be added meanwhile, and have their first turn in the next tick.
    for (size_t i = 0, count = _things.size(); i < count; ++i) {
        // By index, because a thing may add others during its turn, and the vector may then move
        // its storage.
        _things[i]->tick(seconds);
    }
    for (Hero* hero : all<Hero>()) {
        look_around(*hero);
    }
}

void Area::tell(const Thing& about, const Value& event) const {
    for (const auto& thing : _things) {
        auto* hero = dynamic_cast<Hero*>(thing.get());
        if (hero && hero->player && hero->seen.contains({about.kind, about.number})) {
            hero->player->say(event);
        }
    }
}

void Area::show_everything(Hero& to) const {
    // With nothing seen, whatever is near counts as new and is shown again, and no "out" is sent
    // for what was seen before.
    to.seen.clear();
    look_around(to);
}

void Area::look_around(Hero& hero) const {
    if (!hero.player) {
        return;
    }
    std::map<Hero::Key, const Thing*> visible;
    for (const auto& thing : _things) {
        Hero::Key key{thing->kind, thing->number};
        // A thing at a distance of 400 stays in view if it was seen already, but doesn't come into
        // view if it wasn't.
        float sight = hero.seen.contains(key) ? OUT_OF_SIGHT : SIGHT;
        if (thing->is_there() && !thing->gone && !hero.owns(*thing) &&
            ground_distance(thing->place, hero.place) < sight) {
            visible[key] = thing.get();
        }
    }
    List left;
    std::erase_if(hero.seen, [&](const Hero::Key& key) {
        bool leaves = !visible.contains(key);
        if (leaves) {
            left.push_back({key.first, key.second});
        }
        return leaves;
    });
    if (!left.empty()) {
        hero.player->say({{"t", "out"}, {"ids", std::move(left)}});
    }
    for (const auto& [key, thing] : visible) {
        // The insertion succeeds just for keys that weren't there, so a thing is described once
        // when it comes into view.
        if (hero.seen.insert(key).second) {
            for (const Value& message : thing->look()) {
                hero.say(message);
            }
        }
    }
}

}  // namespace gateway
