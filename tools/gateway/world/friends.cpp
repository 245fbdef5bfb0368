// Friends: both have to want it. A hero knows the names of his.
#include "gateway/characters.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

enum Answer { FAILED, DONE, OFFLINE = 3 };

List& names(Hero& hero) { return list_in(hero.character, "friends"); }

void befriend(Hero& hero, const Hero& other) {
    const Value& name = at(other.character, "name");
    if (std::ranges::find(names(hero), name) == names(hero).end()) {
        names(hero).push_back(name);
    }
    hero.say({{"t", "friendAddFb"}, {"fb", int(DONE)}, {"name", name}});
}

void show_list(Hero& hero) {
    List all;
    for (const Value& name : names(hero)) {
        Record entry{{"name", name}, {"flag", 0}, {"online", false}};
        if (const Hero* other = hero.area->hero(as_text(name))) {
            entry["online"] = true;
            entry["db"] = at(other->character, "id");
            entry["lv"] = other->level();
            entry["map"] = other->area->id;
            entry["ch"] = 1;
        }
        all.push_back(std::move(entry));
    }
    hero.say({{"t", "friends"}, {"list", std::move(all)}});
}

void ask(Hero& hero, const Value& command) {
    std::string_view name = text(command, "name");
    Hero* other = hero.area->hero(name);
    if (other && other != &hero) {
        other->say({{"t", "friendLure"}, {"name", at(hero.character, "name")}});
    } else {
        hero.say({{"t", "friendAddFb"}, {"fb", int(other ? FAILED : OFFLINE)}, {"name", name}});
    }
}

void answer(Hero& hero, const Value& command) {
    Hero* asked = hero.area->hero(text(command, "name"));
    if (!asked) {
        return;
    }
    if (truth(command, "ok")) {
        befriend(*asked, hero);
        befriend(hero, *asked);
    } else {
        asked->say({{"t", "friendAddFb"}, {"fb", int(FAILED)}, {"name", at(hero.character, "name")}});
    }
}

}  // namespace

void add_friends(World& world) {
    world.on("friendList", [](Hero& hero, const Value&) { show_list(hero); });
    world.on("friendAdd", ask);
    world.on("friendAnswer", answer);
}

}  // namespace gateway
