// What pets eat, learn and wear, and how they can be changed.
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "gateway/world/bag.h"
#include "gateway/world/pet.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <cstring>

namespace gateway {
namespace {

// Handlers here answer what a client asks for a pet. Each finds the pet that is out and the item
// in the bag cell the command names, checks both, changes the pet's kept record and then reports
// to the owner. Changes that others can see are also told through the pet itself. Checks come
// before changes, so a refused command costs no item and leaves the record as it was. Feeding also
// reaches a pet that is still in its card; the others need it out. PetCare ties commands to
// handlers, and the numbers below are the item types they ask for.
enum Type : int64_t {
    CARD = 35,
    FOOD = 36,
    NAME = 37,
    COLOURS = 38,
    PATTERNS = 39,
    LESSON = 40,
    SKIN = 52,
    TWO_SKILLS = 59
};

// A pair of these in an "act" slot means that no skill is chosen there.
constexpr int64_t NOBODY = 65535;

// The kind of what lies in a cell, if it is of that type.
std::optional<Value> thing_of(Hero& hero, Cell cell, Type type) {
    // Callers test the presence and the type of an item at once with this. The id is a copy, so it
    // stays usable after the item has left the bag.
    const Record* item = Bag(hero).at(cell);
    return is_of(item, type) ? std::optional(at(*item, "id")) : std::nullopt;
}

// As its text says: "อาหารสัตว์เลี้ยง เพิ่มความอิ่ม 20%".
int64_t portion(const Value& food) {
    // The number is read between this word and the next percent sign. Fullness runs to 1000, so a
    // percent is worth 10: "20%" gives 200. A text without the word gives 100, a tenth of the
    // whole.
    constexpr std::string_view FILLS = "อิ่ม ";
    constexpr int64_t UNKNOWN = 100;
    std::string_view about = text(tables().record("data/itemdesc.json"), key_of(food));
    size_t word = about.find(FILLS);
    return word == about.npos ? UNKNOWN : 10 * whole_number(split(about.substr(word + FILLS.size()), "%").front());
}

void feed(Hero& hero, const Value& command) {
    constexpr int FED = 0, IS_FULL = 2, NO_FOOD = 4;
    constexpr int64_t FULL = 1000;
    Pet* pet = pet_of(hero);
    // The card's cell matters only when no pet is out; a pet that is out is fed whatever this cell
    // holds.
    std::optional<Value> card = thing_of(hero, cell_in(command, "cx", "cy"), CARD);
    std::optional<Value> food = thing_of(hero, cell_in(command), FOOD);
    if (!food || (!pet && !card)) {
        return hero.say({{"t", "petFoodFb"}, {"fb", NO_FOOD}, {"full", -1}});
    }
    // This refers to the kept record itself, so the new fullness set below stays with the owner.
    Record& fed = pet ? pet->kept() : kept_pet(hero, key_of(*card));
    int64_t full = integer(fed, "full");
    // Asked before the food is taken, so a full pet doesn't use any up.
    if (full >= FULL) {
        return hero.say({{"t", "petFoodFb"}, {"fb", IS_FULL}, {"full", full}});
    }
    // What goes beyond the limit is lost: 900 and a portion of 200 make 1000.
    full = std::min(FULL, full + portion(*food));
    fed["full"] = full;
    Bag(hero).take(cell_in(command));
    hero.say({{"t", "petFoodFb"}, {"fb", FED}, {"full", full}});
}

// ---- skills

void learn(Hero& hero, const Value& command) {
    constexpr int DONE = 0, FAILED = 1, KNOWN = 2;
    Pet* pet = pet_of(hero);
    std::optional<Value> card = thing_of(hero, cell_in(command), LESSON);
    const Value finds_rare_things{26, 7};
    Value skill = card ? skill_taught_by(*card) : nullptr;
    // A lesson for which no skill pair is found teaches this one instead. The refusal below
    // therefore means that no pet is out or that the cell holds no lesson.
    if (card && !skill.is_array()) {
        skill = finds_rare_things;
    }
    if (!pet || !skill.is_array()) {
        return hero.say({{"t", "petLearnFb"}, {"fb", FAILED}});
    }
    List& skills = pet->kept()["skills"].as_array();
    // Each entry is a list with the skill pair first, so only that first element is compared. A
    // known skill leaves the lesson in the bag.
    if (std::ranges::any_of(skills, [&](const Value& known) { return same(at(known, size_t(0)), skill); })) {
        return hero.say({{"t", "petLearnFb"}, {"fb", KNOWN}});
    }
    skills.push_back(List{skill, 0});
    Bag(hero).take(cell_in(command));
    hero.say({{"t", "petLearnFb"}, {"fb", DONE}});
    // The whole card is sent again because the short answer above doesn't name the new skill.
    hero.say(pet->card());
}

void choose_skill(Hero& hero, const Value& command) {
    constexpr int FAILED = 1;
    Pet* pet = pet_of(hero);
    int64_t slot = integer(command, "slot", -1);
    // Slots count from 0 and "maxSlot" is 1 unless kept otherwise, so slot 1 opens only once
    // petDual has set it to 2.
    if (!pet || slot < 0 || slot >= integer(pet->kept(), "maxSlot", 1)) {
        return hero.say({{"t", "petSkFb"}, {"fb", FAILED}});
    }
    Value& chosen = pet->kept()["act"].as_array()[size_t(slot)];
    // A command without "mid" empties the slot, which needs no learned skill.
    if (at(command, "mid").is_null()) {
        chosen = {NOBODY, NOBODY};
        return hero.say({{"t", "petFactOff"}, {"slot", slot}});
    }
    Value skill{integer(command, "mid"), integer(command, "sid")};
    // Only a learned skill may be chosen. The slot is written after this check, so a refusal keeps
    // the earlier choice.
    if (std::ranges::none_of(list(pet->kept(), "skills"),
                             [&](const Value& known) { return same(at(known, size_t(0)), skill); })) {
        return hero.say({{"t", "petSkFb"}, {"fb", FAILED}});
    }
    chosen = skill;
    hero.say({{"t", "petFact"}, {"f", List{Record{{"i", slot}, {"id", skill}}}}});
}

// ---- what it wears

constexpr int64_t FIRST_SUIT = 9, SECOND_SUIT = 10;

// A null item tells that the suit was taken off.
void tell_others(const Pet& pet, int64_t suit, const Value& item) {
    pet.tell({{"t", "petAcc"}, {"guid", pet.number}, {"own", false}, {"suit", suit}, {"item", item}});
}

// The command has the slot in its lower half, and beside it whether it was free.
int64_t suit_in(const Value& command) { return integer(command, "suit") & 255; }

void dress(Hero& hero, const Value& command) {
    constexpr int FAILED = 2, DONE = 1;
    Pet* pet = pet_of(hero);
    Bag bag(hero);
    Cell cell = cell_in(command);
    const Record* item = bag.at(cell);
    int64_t suit = suit_in(command);
    // The order matters: the item is read only once it is known to be there. Its kind must belong
    // to the very suit that the command names.
    bool fits = pet && item && (suit == FIRST_SUIT || suit == SECOND_SUIT) && kind_of(at(*item, "id")).suit == suit;
    if (fits) {
        // A number in this table binds the item to one type of pet; without a number it fits all
        // of them.
        const Value& for_type = at(tables().record("data/petacc.json"), key_of(at(*item, "id")));
        fits = !for_type.is_number() || as_integer(for_type) == integer(pet->kept(), "type");
    }
    if (!fits) {
        return hero.say({{"t", "petSlot"}, {"suit", suit}, {"fb", FAILED}, {"item", nullptr}});
    }
    // Suits 9 and 10 are kept at places 0 and 1 of "puton".
    Value& worn = pet->kept()["puton"].as_array()[size_t(suit - FIRST_SUIT)];
    // The new id is copied out of the bag before its cell is emptied, since the item pointer must
    // not be used after that.
    Value old = std::exchange(worn, at(*item, "id"));
    bag.take_out(cell);
    // The old piece goes into the cell just freed, so a swap needs no other room. It is made anew
    // from its id, which is all that is kept while it is worn.
    if (old.is_array()) {
        bag.put_at(cell, piece(old));
    }
    hero.say({{"t", "petSlot"}, {"suit", suit}, {"fb", DONE}, {"item", worn}});
    tell_others(*pet, suit, worn);
}

void undress(Hero& hero, const Value& command) {
    constexpr int DONE = 0, FAILED = 2;
    Pet* pet = pet_of(hero);
    int64_t suit = suit_in(command);
    if (!pet || (suit != FIRST_SUIT && suit != SECOND_SUIT)) {
        return;
    }
    Value& worn = pet->kept()["puton"].as_array()[size_t(suit - FIRST_SUIT)];
    // The piece is put into the bag as part of the test, and the slot is cleared only if that
    // worked. Otherwise it stays worn, and the answer names it again.
    if (!worn.is_array() || !Bag(hero).put_in(piece(worn))) {
        return hero.say({{"t", "petSlot"}, {"suit", suit}, {"fb", FAILED}, {"item", worn}});
    }
    worn = nullptr;
    hero.say({{"t", "petSlot"}, {"suit", suit}, {"fb", DONE}, {"item", nullptr}});
    tell_others(*pet, suit, nullptr);
}

// ---- how it looks

void refuse(Hero& hero, const Value& command, int code) {
    hero.say({{"t", "x44"}, {"k", text(command, "op")}, {"fb", code}});
}

// One of the cards that change it. The answer has the qualities of the pet that it names.
void change(Hero& hero, const Value& command, Type type, std::string_view quality, int64_t value) {
    constexpr int FAILED = 0, DONE = 1, COLOURED = 2;
    Pet* pet = pet_of(hero);
    // Callers turn a value out of range into -1, so the range check for every quality ends here.
    if (!pet || value < 0 || !thing_of(hero, cell_in(command), type)) {
        return refuse(hero, command, FAILED);
    }
    pet->kept()[quality] = value;
    Bag(hero).take(cell_in(command));
    Record answer{{"t", "x44"}, {"k", text(command, "op")}, {"fb", type == COLOURS ? COLOURED : DONE}};
    Record look{{"t", "petLook"}, {"guid", pet->number}};
    // Both messages are filled from the record after the change, so they carry the new value along
    // with the two qualities that stayed.
    for (std::string_view known : {"style", "color", "maxSlot"}) {
        answer[known] = look[known] = at(pet->kept(), known);
    }
    hero.say(answer);
    pet->tell(look);
}

// The count is also the first style number that is too high: with 5 patterns, 0 to 4 are allowed.
// Without a pet the result doesn't matter, as change refuses then.
int64_t patterns(Hero& hero) {
    Pet* pet = pet_of(hero);
    std::string type = std::to_string(pet ? integer(pet->kept(), "type") : -1);
    return int64_t(list(at(tables().record("data/petpart.json"), "sty"), type).size());
}

void rename_pet(Hero& hero, const Value& command) {
    constexpr int DONE = 1, NOT_FOUND = 2, TOO_SHORT = 4, FORBIDDEN = 9;
    // These are sizes in bytes, both ends allowed.
    constexpr size_t SHORTEST = 4, LONGEST = 12;
    Pet* pet = pet_of(hero);
    std::string_view name = text(command, "name");
    Cell cell = cell_in(command);
    // The first condition that holds decides the answer. TOO_SHORT stands for each wrong length
    // and for spaces too, so a name of 13 bytes gets it as well.
    int code = !pet || !is_of(Bag(hero).at(cell), NAME)                                 ? NOT_FOUND
               : name.size() < SHORTEST || name.size() > LONGEST || contains(name, " ") ? TOO_SHORT
               : contains_letters(name, {"หยาบ", "admin"})                              ? FORBIDDEN
                                                                                        : DONE;
    if (code != DONE) {
        return refuse(hero, command, code);
    }
    pet->kept()["name"] = name;
    Bag(hero).take(cell);
    hero.say({{"t", "x44"}, {"k", "petRename"}, {"fb", DONE}, {"name", name}});
    pet->tell({{"t", "petLook"}, {"guid", pet->number}, {"name", name}});
}

// It becomes a ball of fluff, and with the next card an elephant again.
void change_skin(Hero& hero, const Value& command) {
    constexpr int FAILED = 0, NOT_OUT = 1, CHANGED = 2;
    // A skin is 24 bytes: the creature in the first four, its size as a float from byte 4, and a
    // mark at byte 12. The rest stays zero.
    constexpr size_t LENGTH = 24, SCALE = 4, IN_USE = 12;
    Pet* pet = pet_of(hero);
    Bag bag(hero);
    Cell from = cell_in(command, "hx", "hy");
    // Two cells are named: "hx" and "hy" hold the skin card, which is used up, and the usual pair
    // holds the pet's own card, which is only compared.
    const Record* card = bag.at(cell_in(command));
    if (!is_of(bag.at(from), SKIN)) {
        return refuse(hero, command, FAILED);
    }
    if (!pet || !card || key_of(at(*card, "id")) != pet->card_key) {
        return refuse(hero, command, NOT_OUT);
    }
    std::string skin(LENGTH, '\0');
    // An empty kept text means no skin, so each use switches between the two states. Clients get
    // the full 24 bytes in hex both times, all zero when the skin comes off.
    if (text(pet->kept(), "skin").empty()) {
        constexpr float HALF_AS_LARGE = 0.5f;
        auto creature = uint32_t(packed({0, 1}));
        std::memcpy(skin.data(), &creature, sizeof creature);
        std::memcpy(skin.data() + SCALE, &HALF_AS_LARGE, sizeof HALF_AS_LARGE);
        skin[IN_USE] = 1;
        pet->kept()["skin"] = to_hex(skin);
    } else {
        pet->kept()["skin"] = "";
    }
    bag.take(from);
    hero.say({{"t", "x44"}, {"k", "petSkin"}, {"fb", CHANGED}, {"skin", to_hex(skin)}});
    pet->tell({{"t", "petLook"}, {"guid", pet->number}, {"skin", to_hex(skin)}});
}

struct PetCare {
    explicit PetCare(World& world) {
        world.on("petFood", feed);
        world.on("petLearn", learn);
        world.on("petSkill", choose_skill);
        world.on("petEquip", dress);
        world.on("petUnequip", undress);
        world.on("x44/petStyle", [](Hero& hero, const Value& m) {
            int64_t style = integer(m, "style", -1);
            // A style past the last pattern becomes -1 so that change refuses it; a missing one is
            // -1 already.
            change(hero, m, PATTERNS, "style", style < patterns(hero) ? style : -1);
        });
        world.on("x44/petColor", [](Hero& hero, const Value& m) {
            constexpr int64_t MOST = 32767;
            int64_t colour = integer(m, "color", -1);
            change(hero, m, COLOURS, "color", colour <= MOST ? colour : -1);
        });
        // The value is fixed here and not read from the command.
        world.on("x44/petDual", [](Hero& hero, const Value& m) { change(hero, m, TWO_SKILLS, "maxSlot", 2); });
        world.on("x44/petRename", rename_pet);
        world.on("x44/petSkin", change_skin);
    }
};
const WorldPart<PetCare> MADE;

}  // namespace
}  // namespace gateway
