// Cards for the hero: points of stats back, a present of his choice, a word to everybody, and a taxi.
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

const Value& extra(std::string_view table, const Value& id) {
    return at(at(tables().record("data/itemextra.json"), table), key_of(id));
}

void answer(Hero& hero, std::string_view kind, int code) { hero.say({{"t", "x42"}, {"k", kind}, {"fb", code}}); }

// ---- stats and skills

// So much of each is taken, and never more than the potion is worth.
List shares(const List& stats, const Value& command, int64_t amount, bool chosen) {
    int64_t total = 0, left = amount;
    for (const Value& stat : stats) {
        total += as_integer(stat);
    }
    List less;
    for (size_t i = 0; i < stats.size(); ++i) {
        int64_t stat = as_integer(stats[i]);
        int64_t wish = chosen            ? as_integer(at(list(command, "stats"), i))
                       : amount >= total ? stat
                                         : stat * amount / std::max<int64_t>(total, 1);
        int64_t taken = std::clamp<int64_t>(wish, 0, std::min(stat, left));
        less.push_back(taken);
        left -= taken;
    }
    return less;
}

int64_t forget_skills(Hero& hero) {
    int64_t points = 0;
    for (Value& skill : list_in(hero.character, "skills")) {
        Value& level = skill.as_array()[2];
        points += as_integer(level);
        level = 0;
    }
    return points;
}

void reset(Hero& hero, const Value& command) {
    constexpr int DONE = 1, NO_POTION = 2;
    constexpr int64_t EVEN = 11, CHOSEN = 64;
    Bag bag(hero);
    const Record* potion = bag.at(cell_in(command));
    if (!is_of(potion, EVEN) && !is_of(potion, CHOSEN)) {
        return answer(hero, "reset", NO_POTION);
    }
    List& stats = list_in(hero.character, "stats");
    int64_t amount = as_integer(extra("cure", at(*potion, "id")));
    List less = shares(stats, command, amount, is_of(potion, CHOSEN));
    int64_t points = 0, skills = forget_skills(hero);
    for (size_t i = 0; i < stats.size(); ++i) {
        stats[i] = as_integer(stats[i]) - as_integer(less[i]);
        points += as_integer(less[i]);
    }
    hero.character["statPoint"] = integer(hero.character, "statPoint") + points;
    hero.character["skillPoint"] = integer(hero.character, "skillPoint") + skills;
    bag.take(cell_in(command));
    hero.say({{"t", "x42"}, {"k", "reset"}, {"fb", DONE}, {"stats", points}, {"skills", skills}, {"reset", less}});
    hero.follow_stats();
    hero.say({{"t", "skills"}, {"list", list(hero.character, "skills")}});
    hero.say({{"t", "skp"}, {"point", hero.character["skillPoint"]}});
}

// ---- others

void choose_from_box(Hero& hero, const Value& command) {
    constexpr int FAILED = 0, DONE = 1, BAG_FULL = 2;
    constexpr int64_t BOX = 91;
    Bag bag(hero);
    const Record* box = bag.at(cell_in(command));
    const Value& thing =
        is_of(box, BOX) ? at(extra("box", at(*box, "id")), size_t(integer(command, "sel", -1))) : at(command, "");
    if (!thing.is_array()) {
        return answer(hero, "selbox", FAILED);
    }
    bool has_room = bag.put_in(piece({at(thing, size_t(0)), at(thing, 1)}, as_integer(at(thing, 2), 1)), true);
    if (has_room) {
        bag.take(cell_in(command));
    }
    answer(hero, "selbox", has_room ? DONE : BAG_FULL);
}

void shout(World& world, Hero& hero, const Value& command) {
    constexpr int DONE = 1, NO_LOUDSPEAKER = 2, YELL = 10;
    constexpr int64_t LOUDSPEAKER = 14;
    if (!is_of(Bag(hero).at(cell_in(command)), LOUDSPEAKER)) {
        return answer(hero, "loud", NO_LOUDSPEAKER);
    }
    Bag(hero).take(cell_in(command));
    answer(hero, "loud", DONE);
    world.say_all({{"t", "chat"}, {"type", YELL}, {"name", hero.name()}, {"text", text(command, "text")}});
}

void call_taxi(World& world, Hero& hero, const Value& command) {
    enum { DONE = 1, NO_CARD = 2, NO_MONEY = 3, NOT_NOW = 4, NO_MAP = 5, NO_STOP = 6 };
    constexpr int64_t CARD = 54;
    const Value& map = at(list(tables().record("data/itemextra.json"), "taxi"), size_t(integer(command, "map", -1)));
    const Value& stop = at(list(map, "st"), size_t(integer(command, "stop", -1)));
    Value id{integer(map, "map", -1), 0};
    Bag bag(hero);
    Area* there = hero.player ? world.area(hero.player->channel, id) : nullptr;
    int code = !is_of(bag.at(cell_in(command)), CARD) ? NO_CARD
               : !hero.alive() || hero.rides()        ? NOT_NOW
               : !there                               ? NO_MAP
               : !as_truth(at(stop, 5))               ? NO_STOP
               : !bag.pay(as_integer(at(stop, 3)))    ? NO_MONEY
                                                      : DONE;
    answer(hero, "taxi", code);
    if (code == DONE) {
        bag.take(cell_in(command));
        world.send_to(hero, id, there->ground().nearest(place_in(stop)));
    }
}

struct HeroCards {
    explicit HeroCards(World& world) {
        world.on("x42/reset", reset);
        world.on("x42/selbox", choose_from_box);
        world.on("x42/loud", shout);
        world.on("x42/taxi", call_taxi);
    }
};
const WorldPart<HeroCards> MADE;

}  // namespace
}  // namespace gateway
