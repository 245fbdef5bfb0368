/*
 * Lets a pet appear beside its owner, passes on the moves his client sends, makes it hungrier and
 * puts it away. The pet in the area is short-lived: what it is like is kept with the owner under
 * the key of its card, and outlasts it. Using a card notes it as "petCard", sets "petOut" and
 * calls the pet out; landing on a map calls it out again from these two. Ticks end it when the
 * owner is gone, the card leaves his bag or the pet is starved.
 */
#include "gateway/world/pet.h"

#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// Owner 17 has pet 2000017. This makes the pet easy to find by its owner, and allows just one for
// each; card() takes the sum apart again for "dbnum".
constexpr int64_t NUMBERS = 2'000'000;  // added to the owner's
constexpr std::string_view FIRST_CARD = "142,3";
const Value ELEPHANT{64, 2}, FETCHES_EVERYTHING{26, 6}, NOTHING{65535, 65535};

// Some cards hold a pet of another type, which decides what it eats and wears.
constexpr std::array<std::pair<std::string_view, int>, 6> TYPES{
    {{"142,188", 3}, {"143,60", 4}, {"143,62", 5}, {"143,171", 9}, {"143,172", 10}, {"143,173", 11}}};

int type_of(std::string_view card) {
    auto found = std::ranges::find(TYPES, card, &std::pair<std::string_view, int>::first);
    return found == TYPES.end() ? 0 : found->second;
}

// A card is called after the creature in it.
Value creature_in(std::string_view card) {
    std::string_view name = kind_of(id_of(card)).name;
    for (const auto& [key, creature] : tables().record("data/crows.json")) {
        // Creatures without a name must be skipped, since every text ends with an empty one. The
        // first match wins, and a card that matches none holds the elephant.
        if (std::string_view called = text(creature, "n"); !called.empty() && name.ends_with(called)) {
            return id_of(key);
        }
    }
    return ELEPHANT;
}

}  // namespace

Record& kept_pet(Hero& owner, const std::string& card_key) {
    Record& pet = record_in(record_in(owner.kept(), "pets"), card_key);
    // A card used for the first time gets its pet's beginnings here. They are stored with the
    // owner, so later changes through the reference last.
    if (pet.empty()) {
        pet = {{"full", 320},      {"type", type_of(card_key)},
               {"style", 0},       {"color", -1},
               {"maxSlot", 1},     {"act", {FETCHES_EVERYTHING, NOTHING}},
               {"skills", List()}, {"puton", {nullptr, nullptr}}};
        pet["skills"].as_array().push_back({FETCHES_EVERYTHING, 0});
    }
    return pet;
}

// Remembers whether the card was there at the start. A pet called out without one, such as that of
// the first card, is therefore not put away for lacking it. has_card() needs both the owner and
// the key to be set already.
Pet::Pet(Hero& whose, std::string card)
    : Thing(PET, NUMBERS + whose.number, whose.place),
      owner(&whose),
      card_key(std::move(card)),
      _had_card(has_card()) {}

bool Pet::has_card() const { return Bag(*owner).find(id_of(card_key)); }

Record& Pet::kept() const { return kept_pet(*owner, card_key); }

std::vector<Value> Pet::look() const {
    // card() reads the owner, so it must not be called without one.
    if (!owner) {
        return {};
    }
    Record any = card();
    any["t"] = "petAny";
    any["flag"] = 0;
    return {std::move(any)};
}

Record Pet::card() const {
    Value id = creature_in(card_key);
    const Value& creature = creature_kind(id);
    Record all{{"t", "petMe"},
               {"guid", number},
               {"dbnum", number - NUMBERS},
               {"petId", id},
               {"owner", owner->number},
               {"name", at(creature, "n")},
               {"skin", ""},
               {"walk", at(creature, "wv")},
               {"run", at(creature, "rv")},
               {"pos", triple(place)}};
    // Copied last, so a kept quality replaces one of the same name from above.
    for (const auto& [quality, value] : kept()) {
        all[quality] = value;
    }
    return all;
}

void Pet::tick(double seconds) {
    constexpr double EVERY = 60;
    if (!owner || owner->gone) {
        vanish();
        return;
    }
    // Whoever has the card now has the pet.
    bool has = has_card();
    // Only the step from having the card to not having it counts. The exchange comes first so that
    // the memory is renewed on every tick.
    if (std::exchange(_had_card, has) && !has) {
        return put_away(*owner);
    }
    _until_hungrier -= seconds;
    if (_until_hungrier > 0) {
        return;
    }
    _until_hungrier = EVERY;
    // Five less each minute and never below 0: a fresh pet with 320 lasts 64 such steps. At 0 it
    // is put away, and its card is refused as hungry until "full" has risen again.
    int64_t full = std::max<int64_t>(0, integer(kept(), "full") - 5);
    kept()["full"] = full;
    owner->say({{"t", "petFull"}, {"full", full}});
    if (full == 0) {
        put_away(*owner);
    }
}

void Pet::go(Vec3 from, Vec3 to, int64_t how) {
    place = from;
    tell({{"t", "petGoto"}, {"guid", number}, {"pos", triple(from)}, {"tar", triple(to)}, {"flag", how}});
    // The target counts as its place at once, without following the walk. If it halts on the way,
    // stop() sets the place right.
    place = to;
}

void Pet::stop(Vec3 where) {
    place = where;
    tell({{"t", "petStop"}, {"guid", number}, {"pos", triple(where)}});
}

// After a broken connection the old one may still be there, which belongs to the hero who left.
Pet* pet_of(const Hero& hero) {
    Pet* pet = hero.area->find<Pet>(Thing::PET, NUMBERS + hero.number);
    if (pet && pet->owner.get() != &hero) {
        pet->vanish();
        return nullptr;
    }
    return pet;
}

void put_away(Hero& owner) {
    // Cleared even if no pet is found, or the next landing would bring it back.
    owner.character["petOut"] = false;
    if (Pet* pet = pet_of(owner)) {
        owner.say({{"t", "petGone"}, {"guid", pet->number}});
        pet->vanish();
    }
}

// ---- commands

namespace {

void call_out(Hero& hero) {
    // If the pet is already out, its card is just sent again and no second one is added.
    Pet* pet = pet_of(hero);
    hero.say((pet ? *pet : hero.area->add<Pet>(hero, std::string(text(hero.kept(), "petCard", FIRST_CARD)))).card());
}

void call_from_card(Hero& hero, const Value& command) {
    constexpr int64_t CARD = 35;
    constexpr int FAILED = 0, HUNGRY = 4;
    const Record* item = Bag(hero).at(cell_in(command));
    std::string card = item ? key_of(at(*item, "id")) : "";
    bool is_card = is_of(item, CARD);
    // The test for a card comes first, because kept_pet() would otherwise make a pet's record for
    // any item, or for an empty cell.
    if (!is_card || integer(kept_pet(hero, card), "full") == 0) {
        return hero.say({{"t", "petFail"}, {"fb", is_card ? HUNGRY : FAILED}});
    }
    hero.character["petOut"] = true;
    // Must be set before call_out(), which reads from it which card to use.
    hero.kept()["petCard"] = card;
    call_out(hero);
}

struct Pets {
    explicit Pets(World& world) {
        world.on("petUse", call_from_card);
        world.on("petUnuse", [](Hero& hero, const Value&) { put_away(hero); });
        world.on("petGoto", [](Hero& hero, const Value& m) {
            if (Pet* pet = pet_of(hero)) {
                pet->go(place_in(at(m, "pos")), place_in(at(m, "tar")), integer(m, "flag"));
            }
        });
        world.on("petStop", [](Hero& hero, const Value& m) {
            if (Pet* pet = pet_of(hero)) {
                pet->stop(place_in(at(m, "pos")));
            }
        });
        // It comes along to other maps.
        world.landed.connect([](Hero& hero) {
            // Counts as out when nothing is noted yet, so a new character lands with the pet of
            // the first card.
            if (truth(hero.character, "petOut", true)) {
                call_out(hero);
            }
        });
    }
};
const WorldPart<Pets> MADE;

}  // namespace
}  // namespace gateway
