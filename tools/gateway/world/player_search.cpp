// Who is online, what is known of him, where he is and what he wears. Some don't let others see that.
#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/items.h"
#include "gateway/world/clubs.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

// Lookups about heroes who are online, each asked for by a command of the x43 family and answered
// in the same family, to the asking hero alone. A search by name or map sends a count and then
// short rows. The others take one exact name and give his general facts, his place, or his clothes
// with his strength. Only the clothes view heeds the "hides" mark of a character. Nothing here
// changes a hero.
void answer(Hero& hero, std::string_view kind, Record more) { hero.say(family_news("x43", kind, std::move(more))); }

// What searches and equipment views have in common.
Record about(World& world, const Hero& hero) {
    // A hero may have no club; the name is then empty, so the field is always present.
    Club club = club_of(world, hero);
    return {{"name", hero.name()},
            {"lv", hero.level()},
            {"cls", hero.class_bit()},
            {"school", integer(hero.character, "school")},
            {"club", club ? club.name() : ""},
            {"title", ""},
            {"party", false},
            {"gaea", hero.number}};
}

void find(World& world, Hero& hero, const Value& command) {
    std::string_view name = text(command, "name");
    const Value& map = at(command, "map");
    // Gathered first because the count goes out ahead of the rows.
    std::vector<const Hero*> found;
    for (const Hero* other : world.heroes()) {
        // Without a map in the command every place matches. Otherwise it is compared with the
        // packed id of the area.
        bool is_there = map.is_null() || packed(other->area->id) == as_integer(map);
        if (is_there && contains_letters(other->name(), name)) {
            found.push_back(other);
        }
    }
    answer(hero, "msCount", {{"n", found.size()}});
    for (const Hero* other : found) {
        answer(hero, "msRow", {{"name", other->name()}, {"lv", other->level()}});
    }
}

void tell_about(World& world, Hero& hero, const Value& command) {
    // A name that isn't found here gets no answer at all.
    if (const Hero* other = world.hero(text(command, "name"))) {
        answer(hero, "msInfo", about(world, *other));
    }
}

void tell_place(World& world, Hero& hero, const Value& command) {
    if (const Hero* other = world.hero(text(command, "name"))) {
        answer(hero, "msPos", {{"name", other->name()}, {"map", packed(other->area->id)}});
    }
}

void show_clothes(World& world, Hero& hero, const Value& command) {
    constexpr int OFFLINE = 1, HIDDEN = 2;
    std::string_view name = text(command, "name");
    const Hero* other = world.hero(name);
    // From here on the hero is present and lets himself be seen, so the code below may use him
    // freely.
    if (!other || truth(other->character, "hides")) {
        // A hero found here can only have come this far by hiding. One who isn't here but plays
        // elsewhere is answered as HIDDEN too, which leaves OFFLINE for those found in neither
        // way.
        return answer(
            hero, "referFb",
            {{"name", name}, {"res", other || plays_elsewhere(world, at(command, "name")) ? HIDDEN : OFFLINE}});
    }
    const Record& character = other->character;
    List worn;
    // "puton" has the slot as a text key, and "grade" is read with that same key, so both must use
    // the same slot names.
    for (const auto& [slot, id] : record(character, "puton")) {
        worn.push_back(
            {{"slot", whole_number(slot)}, {"id", id}, {"dmg", integer(record(character, "grade"), slot)}, {"def", 0}});
    }
    answer(hero, "referPuton", {{"name", name}, {"list", std::move(worn)}});
    Record info = about(world, *other);
    Strength strength = other->strength();
    Vitals full = other->full();
    // These are added to the general facts from about, so one message holds both. None of the keys
    // occurs there already.
    for (auto& [key, value] : Record{{"atk", int64_t(strength.most)},
                                     {"def", int64_t(strength.defence)},
                                     {"hp", full.hp},
                                     {"mp", full.mp},
                                     {"sp", full.sp},
                                     {"stats", list(character, "stats")},
                                     {"crit", 0.05},
                                     {"move", 1},
                                     {"hair", integer(character, "hair")},
                                     {"face", integer(character, "face")},
                                     {"hairColor", integer(character, "hairColor")}}) {
        info[key] = value;
    }
    answer(hero, "referInfo", std::move(info));
}

struct PlayerSearch {
    explicit PlayerSearch(World& world) {
        world.on("x43/msName", find);
        world.on("x43/msInfo", tell_about);
        world.on("x43/msPos", tell_place);
        world.on("x43/refer", show_clothes);
    }
};
const WorldPart<PlayerSearch> MADE;

}  // namespace
}  // namespace gateway
