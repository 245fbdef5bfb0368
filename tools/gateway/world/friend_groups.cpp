/*
 * Lets a player sort others into named groups. Everything lies in the hero's kept record under
 * "friendGroups": "names" maps a group number to its name, "of" a character to a group number, and
 * 0 means no group. Each accepted command changes that record first and then tells the hero, while
 * a refused one is dropped silently. On landing the names are told again, and friend_group() gives
 * other code the group of a character.
 */
#include "gateway/world/friend_groups.h"

#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/world/world.h"

#include <vector>

namespace gateway {
namespace {

// {"names": {"1": "ว่าว"}, "of": {"<character>": 1}}
Record& groups(Hero& hero) { return record_in(hero.kept(), "friendGroups"); }
Record& names(Hero& hero) { return record_in(groups(hero), "names"); }
Record& members(Hero& hero) { return record_in(groups(hero), "of"); }

std::string name_in(const Value& command) {
    constexpr size_t LONGEST = 16;
    return text_cut(trimmed(text(command, "name")), LONGEST);
}

void tell(Hero& hero, int64_t group, std::string_view event) {
    hero.say(
        {{"t", "x43"}, {"k", "fg"}, {"n", group}, {"name", at(names(hero), std::to_string(group))}, {"ev", event}});
}

void add(Hero& hero, const Value& command) {
    constexpr int64_t MOST = 10;
    std::string name = name_in(command);
    int64_t group = 1;
    // The lowest free number is taken: with 1 and 3 in use the new group becomes 2. With ten
    // groups the search ends at 11, and nothing is added.
    while (names(hero).contains(std::to_string(group))) {
        ++group;
    }
    if (!name.empty() && group <= MOST) {
        names(hero)[std::to_string(group)] = name;
        tell(hero, group, "new");
    }
}

void rename(Hero& hero, const Value& command) {
    std::string name = name_in(command), group = std::to_string(integer(command, "n"));
    if (!name.empty() && names(hero).contains(group)) {
        names(hero)[group] = name;
        tell(hero, whole_number(group), "name");
    }
}

void end(Hero& hero, const Value& command) {
    int64_t group = integer(command, "n");
    if (!remove(names(hero), std::to_string(group))) {
        return;
    }
    // Numbers are used again, so the members must be set to 0 here. Otherwise they would turn up
    // in the next group that gets this number.
    for (auto& [character, of] : members(hero)) {
        of = as_integer(of) == group ? 0 : as_integer(of);
    }
    hero.say({{"t", "x43"}, {"k", "fgDel"}, {"n", group}});
}

void move(Hero& hero, const Value& command) {
    int64_t character = integer(command, "db"), group = integer(command, "n");
    // Group 0 has no name but is allowed, as it takes a character out of his group.
    if (character != 0 && (group == 0 || names(hero).contains(std::to_string(group)))) {
        members(hero)[std::to_string(character)] = group;
        hero.say({{"t", "x43"}, {"k", "fgSet"}, {"db", character}, {"n", group}});
    }
}

struct FriendGroups {
    explicit FriendGroups(World& world) {
        world.on("x43/fgNew", add);
        world.on("x43/fgRen", rename);
        world.on("x43/fgDel", end);
        world.on("x43/fgSet", move);
        world.landed.connect([](Hero& hero) {
            for (const auto& [group, name] : names(hero)) {
                tell(hero, whole_number(group), "");
            }
        });
    }
};
const WorldPart<FriendGroups> MADE;

}  // namespace

int64_t friend_group(Hero& hero, int64_t character) { return integer(members(hero), std::to_string(character)); }
}  // namespace gateway
