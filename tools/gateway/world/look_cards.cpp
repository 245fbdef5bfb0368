// Cards that change who one is, and one that brings its owner to a friend.
#include "engine/base/random.h"
#include "gateway/accounts.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>
#include <utility>

namespace gateway {
namespace {

struct Card {
    std::string_view kind;
    int64_t type;              // of the item
    std::string_view quality;  // that it changes
    int64_t most;              // its highest value
    bool is_chosen;            // by the player, and not by chance
};
constexpr int64_t STYLES = 7, COLOURS = 32767;
constexpr std::array<Card, 7> CARDS{{{"hair", 24, "hair", STYLES, false},
                                     {"face", 25, "face", STYLES, false},
                                     {"hairstyle", 32, "hair", STYLES, true},
                                     {"facestyle", 53, "face", STYLES, true},
                                     {"haircolor", 33, "hairColor", COLOURS, true},
                                     {"rename", 31, "name", 0, true},
                                     {"gender", 49, "cls", 0, true}}};

// Clients know the result by the simple cards.
std::string_view result_of(const Card& card) {
    return card.kind == "hairstyle" ? "hair" : card.kind == "facestyle" ? "face" : card.kind;
}

// Every class has a bit for men and one for women.
int64_t other_sex(int64_t class_bit) {
    constexpr std::array<int64_t, 9> BOTH{65, 130, 260, 520, 48, 3072, 12288, 49152, 786432};
    auto both = std::ranges::find_if(BOTH, [class_bit](int64_t bits) { return (bits & class_bit) != 0; });
    return both == BOTH.end() ? class_bit : *both ^ class_bit;
}

// Friends know each other by their names, and so do those who want to hear nothing from somebody.
void pass_on(World& world, const Value& old_name, const Value& name) {
    auto change = [&](List& names) {
        std::ranges::replace_if(names, [&old_name](const Value& one) { return same(one, old_name); }, name);
    };
    for (const auto& [key, account] : world.accounts().all()) {
        for (Record& character : world.accounts().find(key)->characters) {
            change(list_in(character, "friends"));
            change(list_in(record_in(character, "kept"), "blocked"));
        }
    }
}

// A code that clients know.
int rename(World& world, Hero& hero, std::string_view name) {
    constexpr int DONE = 1, TAKEN = 2, LENGTH = 3, LETTERS = 4, TOO_SHORT_OR_LONG = 3;
    int problem = name_problem(name);
    if (problem != 0) {
        return problem == TOO_SHORT_OR_LONG ? LENGTH : LETTERS;
    }
    if (world.accounts().character(name)) {
        return TAKEN;
    }
    Value old_name = std::exchange(hero.character["name"], Value(name));
    pass_on(world, old_name, Value(name));
    return DONE;
}

void use(World& world, Hero& hero, const Value& command) {
    constexpr int FAILED = 0, DONE = 1;
    auto card = std::ranges::find(CARDS, text(command, "kind"), &Card::kind);
    Bag bag(hero);
    const Record* item = bag.at(cell_in(command));
    int64_t wish = integer(command, "a");
    if (card == CARDS.end() || !is_of(item, card->type) || wish < 0 || wish > std::max(card->most, int64_t(0))) {
        return hero.say({{"t", "lookFb"}, {"fb", FAILED}, {"what", text(command, "kind")}});
    }
    Record answer{{"t", "lookFb"}, {"fb", DONE}, {"what", result_of(*card)}};
    if (card->kind == "rename") {
        answer["fb"] = rename(world, hero, text(command, "name"));
        answer["name"] = hero.name();
    } else if (card->kind == "gender") {
        hero.character["cls"] = other_sex(hero.class_bit());
        for (std::string_view quality : {"hair", "face", "hairColor"}) {
            hero.character[quality] = 0;
        }
        for (std::string_view quality : {"cls", "hair", "face", "hairColor"}) {
            answer[quality] = hero.character[quality];
        }
    } else {
        hero.character[card->quality] = card->is_chosen ? wish : random_integer(0, card->most);
        answer["v"] = hero.character[card->quality];
    }
    if (as_integer(answer["fb"]) == DONE) {
        bag.take(cell_in(command));
        hero.come_anew();
    }
    hero.say(answer);
}

void warp(World& world, Hero& hero, const Value& command) {
    constexpr int FAILED = 0, DONE = 1, NO_CARD = 2, OTHER_CHANNEL = 7, NOT_NOW = 4, OFFLINE = 10;
    constexpr int64_t CARD = 28;
    Bag bag(hero);
    const Record* card = bag.at(cell_in(command));
    std::string_view name = text(command, "name");
    const Hero* other = world.hero(name);
    const List& friends = list(hero.character, "friends");
    bool is_friend = std::ranges::any_of(friends, [name](const Value& known) { return as_text(known) == name; });
    bool is_near = other && hero.player && (!other->player || other->player->channel == hero.player->channel);
    int answer = !is_of(card, CARD) ? NO_CARD
                 : !is_friend       ? FAILED
                 : !other           ? OFFLINE
                 : !hero.alive()    ? NOT_NOW
                 : !is_near         ? OTHER_CHANNEL
                                    : DONE;
    hero.say({{"t", "friendWarpFb"}, {"fb", answer}});
    if (answer == DONE) {
        bag.take(cell_in(command));
        world.send_to(hero, other->area->id, other->place);
    }
}

struct LookCards {
    explicit LookCards(World& world) {
        world.on("lookCard", use);
        world.on("x42/friendWarp", warp);
    }
};
const WorldPart<LookCards> MADE;

}  // namespace
}  // namespace gateway
