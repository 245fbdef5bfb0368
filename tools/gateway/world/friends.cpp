// Friends: both have to want it. A hero knows the names of his, and of those from whom he wants to hear nothing.
#include "gateway/accounts.h"
#include "gateway/characters.h"
#include "gateway/world/friend_groups.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

// These numbers go out as "fb", so their values are part of the messages. FAILED is 0 and DONE is
// 1 by their order.
enum Answer { FAILED, DONE, OFFLINE = 3, FULL = 4 };

// Limits each list by itself: ask counts the friends, block counts the blocked.
constexpr size_t MOST = 100;

// Both give the list inside the hero's own data, not a copy, so whatever is added or erased
// through them is kept there.
List& friends(Hero& hero) { return list_in(hero.character, "friends"); }
List& blocked(Hero& hero) { return list_in(hero.kept(), "blocked"); }

bool has(const List& names, std::string_view name) {
    return std::ranges::any_of(names, [name](const Value& known) { return as_text(known) == name; });
}

// Takes out the first match only, which is enough because names are added after a check with has.
// The result tells whether there was one.
bool forget(List& names, std::string_view name) {
    auto found = std::ranges::find_if(names, [name](const Value& known) { return as_text(known) == name; });
    if (found == names.end()) {
        return false;
    }
    names.erase(found);
    return true;
}

class Friends {
public:
    explicit Friends(World& world) : _world(world) {
        world.on("friendList", this, &Friends::show_list);
        world.on("friendAdd", this, &Friends::ask);
        world.on("friendAnswer", this, &Friends::answer);
        world.on("friendDel", remove);
        world.on("friendBlock", this, &Friends::block);
        world.landed.connect([this](Hero& hero) { arrive(hero); });
        _life.start(keep_looking());
    }

private:
    // Friends and blocked names go out in one list. A blocked one is known by its flag of -1 and
    // gets no group.
    void show_list(Hero& hero) {
        List all;
        for (const Value& name : friends(hero)) {
            Record one = entry(as_text(name));
            one["group"] = friend_group(hero, integer(one, "db"));
            all.push_back(std::move(one));
        }
        for (const Value& name : blocked(hero)) {
            constexpr int BLOCKED = -1;
            Record one = entry(as_text(name));
            one["flag"] = BLOCKED;
            all.push_back(std::move(one));
        }
        hero.say({{"t", "friends"}, {"list", std::move(all)}});
    }

    // Only passes the question on. Nothing is stored until the other one agrees in answer.
    void ask(Hero& hero, const Value& command) {
        std::string_view name = text(command, "name");
        Hero* other = _world.hero(name);
        if (other && other != &hero && friends(hero).size() < MOST && !other->turns_away(hero)) {
            other->say({{"t", "friendLure"}, {"name", hero.name()}});
            return;
        }
        // The first reason that fits is told: with a full list and a name that isn't in the world
        // it is OFFLINE. FAILED remains for asking oneself and for one who turns him away.
        int why = !other ? OFFLINE : friends(hero).size() >= MOST ? FULL : FAILED;
        hero.say({{"t", "friendAddFb"}, {"fb", why}, {"name", name}});
    }

    void answer(Hero& hero, const Value& command) {
        Hero* asked = _world.hero(text(command, "name"));
        if (!asked || asked == &hero) {
            return;
        }
        // A yes is written on both sides, and both hear of it. A no is told only to the one who
        // asked.
        if (truth(command, "ok")) {
            befriend(*asked, hero);
            befriend(hero, *asked);
        } else {
            asked->say({{"t", "friendAddFb"}, {"fb", int(FAILED)}, {"name", hero.name()}});
        }
    }

    // Also one from whom he wanted to hear nothing.
    static void remove(Hero& hero, const Value& command) {
        std::string_view name = text(command, "name");
        // Both lists must be searched, so the calls stand apart. Joined by || the second would be
        // skipped whenever the first found something.
        bool was_friend = forget(friends(hero), name), was_blocked = forget(blocked(hero), name);
        hero.say({{"t", "friendDelFb"}, {"fb", was_friend || was_blocked ? DONE : FAILED}, {"name", name}});
    }

    // Nor are they friends any more, on neither side.
    void block(Hero& hero, const Value& command) const {
        std::string_view name = text(command, "name");
        // An empty name, his own, one already blocked or a full list changes nothing and is
        // answered with FAILED.
        bool may_be = !name.empty() && name != hero.name() && !has(blocked(hero), name) && blocked(hero).size() < MOST;
        if (may_be) {
            forget(friends(hero), name);
            // The record comes from the accounts, so the friendship also ends for one who isn't in
            // the world. A name without a character is blocked all the same.
            if (Record* other = _world.accounts().character(name)) {
                forget(list_in(*other, "friends"), hero.name());
            }
            blocked(hero).push_back(Value(name));
        }
        hero.say({{"t", "friendBlockFb"}, {"fb", may_be ? DONE : FAILED}, {"name", name}});
    }

    void arrive(Hero& hero) {
        _here.emplace_back(&hero);
        // The name is new only when he wasn't here lately. After a change of map it is still in
        // _gone_for, emplace does nothing, and his friends hear no second greeting.
        if (_gone_for.emplace(hero.name(), 0).second) {
            tell_friends(std::string(hero.name()), true);
        }
    }

    // One direction only, so answer calls it twice. The message goes out even if the name was
    // already there.
    static void befriend(Hero& hero, const Hero& other) {
        if (!has(friends(hero), other.name())) {
            friends(hero).emplace_back(other.name());
        }
        hero.say({{"t", "friendAddFb"}, {"fb", int(DONE)}, {"name", other.name()}});
    }

    // Prefers the character of a hero in the world to the stored one. "map" and "ch" are set only
    // for one who is here, "db" and "lv" only when a character is found.
    Record entry(std::string_view name) const {
        Record one{{"name", name}, {"flag", 0}, {"online", false}};
        const Hero* other = _world.hero(name);
        if (const Record* known = other ? &other->character : _world.accounts().character(name)) {
            one["db"] = at(*known, "id");
            one["lv"] = integer(*known, "level", 1);
        }
        if (other) {
            one["online"] = true;
            one["map"] = other->area->id;
            one["ch"] = other->player ? other->player->channel : 1;
        }
        return one;
    }

    // Tells everybody whose friends left. Changing the map takes a moment, and is no farewell.
    Task<> keep_looking() {
        constexpr int LONG_GONE = 10;
        while (true) {
            co_await seconds(1);
            std::erase_if(_here, [](const Ref<Hero>& hero) { return !hero || hero->gone; });
            for (auto& [name, ticks] : _gone_for) {
                bool is_here = std::ranges::any_of(_here, [&](const Ref<Hero>& hero) { return hero->name() == name; });
                // Being seen once sets the count back to 0. One who stays away counts 1, 2 and so
                // on, and at 10, after about ten seconds, his friends are told.
                ticks = is_here ? 0 : ticks + 1;
                if (ticks == LONG_GONE) {
                    tell_friends(name, false);
                }
            }
            // Erased only after the loop, which still walks the map. As the name is dropped in the
            // same round, the farewell is told once, and a later arrival counts as new.
            std::erase_if(_gone_for, [](const auto& one) { return one.second >= LONG_GONE; });
        }
    }

    void tell_friends(const std::string& name, bool is_here) {
        Record one = entry(name);
        for (const Ref<Hero>& hero : _here) {
            // The list of the one who hears it decides, not that of the one who came or left.
            if (hero && !hero->gone && has(friends(*hero), name)) {
                hero->say({{"t", "friendState"}, {"name", name}, {"flag", 0}, {"online", is_here}, {"ch", one["ch"]}});
            }
        }
    }

    const World& _world;
    std::vector<Ref<Hero>> _here;
    std::map<std::string, int> _gone_for;  // seconds, by name
    Life _life;
};

const WorldPart<Friends> MADE;

}  // namespace
}  // namespace gateway
