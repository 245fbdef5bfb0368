// Cards for what lies in the bag, and for the hero's school. Clients hear only how it went: what a card
// changes on a piece they know by themselves.
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/clubs.h"
#include "gateway/world/travel.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <functional>

namespace gateway {
namespace {

enum Type : int64_t {
    GARMENT = 0,
    CLEANSER = 13,
    ROCKET = 15,
    LOCKER = 18,
    DISJUNCTION = 23,
    PET_CARD = 35,
    VEHICLE = 45,
    BATTERY = 46,
    VEHICLE_PAINT = 62,
    DYE = 65,
    LOCKED_BOX = 79,
    KEY = 80,
    WRAPPING = 81,
    WRAPPED = 82,
    // School n has the card type 83 + n, so school 2 has 85; change_school counts on this.
    FIRST_SCHOOL = 83,
    RENT = 87,
    RELEASE = 89,
    PRESS = 92,
    CAPSULE = 93,
    ORE = 94,
};
// Shared by the cards; what a card adds of its own stands beside its code. DONE is what makes lay
// and use take the card away.
constexpr int FAILED = 0, DONE = 1, NOT_FOUND = 2;

void answer(Hero& hero, std::string_view kind, int code) { hero.say({{"t", "x44"}, {"k", kind}, {"fb", code}}); }

bool is_costume(const Value& id) {
    const List& all = list(tables().record("data/itemextra.json"), "disg");
    return std::ranges::any_of(all, [&id](const Value& costume) { return same(costume, id); });
}

// ---- on another piece: each says with its code whether it is used up

// A costume is laid on a garment, and leaves the bag.
int disguise(Hero&, Record& garment, const Record& costume) {
    enum { NO_COSTUME = 3, NOT_WORN = 4, OTHER_KIND = 5, HAS_ONE = 6 };
    ItemKind kind = kind_of(at(garment, "id")), over = kind_of(at(costume, "id"));
    if (!is_costume(at(costume, "id"))) {
        return NO_COSTUME;
    }
    // One test for both refusals, then the code tells them apart: what is no garment gets
    // NOT_WORN, a garment of another suit OTHER_KIND.
    if (kind.type != GARMENT || kind.suit != over.suit) {
        return kind.type != GARMENT ? NOT_WORN : OTHER_KIND;
    }
    if (at(garment, "dis").is_array()) {
        return HAS_ONE;
    }
    // The id is all that stays of the costume; take_apart makes a new piece from it.
    garment["dis"] = at(costume, "id");
    return DONE;
}

int clean(Hero&, Record& garment, const Record&) {
    constexpr int HAS_NONE = 4;
    // The costume is lost here, while take_apart gives it back.
    return remove(garment, "dis") ? DONE : HAS_NONE;
}

int take_apart(Hero& hero, Record& garment, const Record&) {
    constexpr int BAG_FULL = 3, HAS_NONE = 4;
    if (!at(garment, "dis").is_array()) {
        return HAS_NONE;
    }
    // Kept before the bag changes: the garment is found by its cell again below, not by a
    // reference that put_in may have left stale.
    Cell cell = cell_in(garment);
    Bag bag(hero);
    // Goes first, so that a full bag leaves the garment as it was.
    if (!bag.put_in(piece(at(garment, "dis")))) {
        return BAG_FULL;
    }
    remove(*bag.at(cell), "dis");
    return DONE;
}

// The paper becomes the present, which knows what is in it.
int wrap(Hero& hero, Record& thing, const Record&) {
    ItemKind kind = kind_of(at(thing, "id"));
    // A present cannot hold paper, another present or a pet card, so presents do not nest.
    if (kind.type == WRAPPING || kind.type == WRAPPED || kind.type == PET_CARD) {
        return NOT_FOUND;
    }
    Cell cell = cell_in(thing);
    Bag bag(hero);
    Record present = piece({200, 82});
    // The whole record moves into the present, with all that was done to the thing, and unwrap
    // takes it from there. The cell was read before, since the thing leaves the bag here.
    present["holds"] = bag.take_out(cell);
    bag.put_at(cell, std::move(present));
    return DONE;
}

int unlock(Hero&, Record& box, const Record&) {
    constexpr int IS_OPEN = 2, OTHER_KEY = 3;
    if (kind_of(at(box, "id")).type != LOCKED_BOX) {
        return OTHER_KEY;
    }
    // Opens the box and learns in one step whether it was open: the old value is null the first
    // time. A second key gets IS_OPEN and is kept.
    return std::exchange(box["open"], true).is_null() ? DONE : IS_OPEN;
}

int rent_stats(Hero&, Record& garment, const Record&) {
    constexpr int NO_COSTUME = 3;
    // Checks and no more: lay writes the stats, because it has the command that names them.
    return is_costume(at(garment, "id")) || at(garment, "dis").is_array() ? DONE : NO_COSTUME;
}

int release_stats(Hero&, Record& garment, const Record&) {
    constexpr int HAS_NONE = 3;
    return remove(garment, "cs") ? DONE : HAS_NONE;
}

int grind_for_a_while(Hero& hero, Record& thing, const Record&) {
    constexpr int NOT_FOR_IT = 3, HAS_SOME = 4;
    constexpr int64_t WEAPON = 5, STEPS = 3;
    ItemKind kind = kind_of(at(thing, "id"));
    // Suit 3 with a tl gets HAS_SOME, suit 7 gets NOT_FOR_IT, and so does whatever is no garment.
    if (kind.type != GARMENT || kind.suit > WEAPON || thing.contains("tl")) {
        return kind.type == GARMENT && kind.suit <= WEAPON ? HAS_SOME : NOT_FOR_IT;
    }
    std::string_view grade = kind.suit == WEAPON ? "dmg" : "def";
    thing["tl"] = int64_t(unix_time()) + 3600;
    thing[grade] = integer(thing, grade) + STEPS;
    // A copy, so that the t of the message does not end up in the stored piece.
    Record news = thing;
    news["t"] = "itemUpd";
    hero.say(news);
    return DONE;
}

struct Card {
    std::string_view op, reply;
    int64_t type;
    int (*use)(Hero& hero, Record& piece, const Record& card);
};
constexpr Card CARDS[] = {{"disguise", "disguise", GARMENT, disguise},
                          {"cleanser", "cleanser", CLEANSER, clean},
                          {"disjunction", "disjunction", DISJUNCTION, take_apart},
                          {"wrap", "wrap", WRAPPING, wrap},
                          {"lockkey", "lockbox", KEY, unlock},
                          {"cstat", "cstat", RENT, rent_stats},
                          {"csrel", "csrel", RELEASE, release_stats},
                          {"tlGrind", "tlGrind", ORE, grind_for_a_while}};

void lay(Hero& hero, const Value& command, const Card& card) {
    Bag bag(hero);
    Cell from = cell_in(command, "hx", "hy"), to = cell_in(command);
    const Record* used = bag.at(from);
    Record* piece = bag.at(to);
    if (!is_of(used, card.type) || !piece || from == to) {
        return answer(hero, card.reply, NOT_FOUND);
    }
    // The card is handed over as a copy because use may rearrange the bag that used points into.
    int code = card.use(hero, *piece, Record(*used));
    if (code == DONE && card.op == "cstat") {
        constexpr int64_t A_MONTH = 30 * 24 * 3600;
        (*bag.at(to))["cs"] = {{"l", at(command, "inv")}, {"end", int64_t(unix_time()) + A_MONTH}};
    }
    if (code == DONE) {
        bag.take(from);
    }
    answer(hero, card.reply, code);
}

void charge(Hero& hero, const Value& command) {
    // Here 0 is the good answer, unlike FAILED among the shared codes.
    constexpr int CHARGED = 0, NO_BATTERY = 2, NO_VEHICLE = 3;
    Bag bag(hero);
    Cell from = cell_in(command, "hx", "hy");
    int code = !is_of(bag.at(from), BATTERY)               ? NO_BATTERY
               : !is_of(bag.at(cell_in(command)), VEHICLE) ? NO_VEHICLE
                                                           : CHARGED;
    if (code == CHARGED) {
        bag.take(from);
    }
    answer(hero, "battery", code);
}

void unwrap(Hero& hero, const Value& command) {
    Bag bag(hero);
    Cell cell = cell_in(command);
    if (!is_of(bag.at(cell), WRAPPED)) {
        return answer(hero, "unwrap", FAILED);
    }
    // Empties the cell that the thing then takes, so unwrapping needs no room elsewhere.
    Record present = bag.take_out(cell);
    // One that a merchant wrapped.
    Record thing = at(present, "holds").is_object() ? at(present, "holds").as_object() : piece({1, 19}, 3);
    bag.put_at(cell, std::move(thing));
    answer(hero, "unwrap", DONE);
}

// ---- by themselves

using Use = std::function<int(Hero& hero, const Value& command)>;

void use(Hero& hero, const Value& command, std::string_view kind, int64_t type, const Use& what) {
    // With an x in the command the card is at its plain cell, without one at hx and hy.
    bool names_only_itself = at(command, "x").is_null();
    Cell cell = names_only_itself ? cell_in(command, "hx", "hy") : cell_in(command);
    // The call may change the bag, so no Bag is held across it; a new one takes the card from its
    // cell.
    int code = is_of(Bag(hero).at(cell), type) ? what(hero, command) : NOT_FOUND;
    if (code == DONE) {
        Bag(hero).take(cell);
    }
    answer(hero, kind, code);
}

int dye(Hero&, const Value& command) {
    constexpr int TOO_BRIGHT = 6;
    constexpr int64_t LIGHTEST = 0xf0;
    int64_t color = integer(command, "main", integer(command, "main1"));
    // Looks at the lowest byte: 0xf0 passes, 0xf1 is too bright. The color is not kept here.
    return (color & 255) > LIGHTEST ? TOO_BRIGHT : DONE;
}

int press_experience(Hero& hero, const Value&) {
    constexpr int TOO_LITTLE = 4;
    int64_t known = as_integer(at(at(hero.character, "exp"), size_t(0)));
    // Asked in this order, a hero with nothing to press gets no capsule. Experience goes after the
    // capsule is in the bag, so a failed put_in costs him none.
    if (known <= 0 || !Bag(hero).put_in(piece({200, 93}))) {
        return TOO_LITTLE;
    }
    hero.learn(-known);
    return DONE;
}

int learn_from_capsule(Hero& hero, const Value&) {
    // Depends on the level of whoever opens it, not on what was pressed: where 9000 are needed, it
    // gives 3000.
    hero.learn(exp_needed(hero.class_bit(), hero.level()) / 3);
    return DONE;
}

void change_school(World& world, Hero& hero, const Value& command) {
    constexpr int SAME_ONE = 6, IN_A_CLUB = 7;
    int64_t school = integer(command, "school", -1);
    bool goes = false;
    use(hero, command, "school", FIRST_SCHOOL + school, [&](Hero&, const Value&) {
        goes = school != integer(hero.character, "school") && !club_of(world, hero);
        // A member of a club gets IN_A_CLUB even when the school is already his own.
        return goes ? DONE : club_of(world, hero) ? IN_A_CLUB : SAME_ONE;
    });
    // Waits until use has taken the card and answered; goes stays false when the card was not
    // there.
    if (goes) {
        hero.character["school"] = school;
        hero.refresh();
        go_home(world, hero);
    }
}

struct TargetCards {
    explicit TargetCards(World& world) {
        for (const Card& card : CARDS) {
            // The reference stays valid because CARDS lasts as long as the program.
            world.on("x44/" + std::string(card.op), [&card](Hero& hero, const Value& m) { lay(hero, m, card); });
        }
        auto on = [&world](std::string_view kind, int64_t type, Use what) {
            world.on("x44/" + std::string(kind), [kind, type, what = std::move(what)](Hero& hero, const Value& m) {
                use(hero, m, kind, type, what);
            });
        };
        // For cards that need no more than to be used up and answered.
        auto nothing_more = [](Hero&, const Value&) { return DONE; };
        on("firecracker", ROCKET, nothing_more);
        on("storageCard", LOCKER, nothing_more);
        on("costumeColor", DYE, dye);
        on("vehColor", VEHICLE_PAINT, dye);
        on("expCompressor", PRESS, press_experience);
        on("expCapsule", CAPSULE, learn_from_capsule);
        world.on("x44/battery", charge);
        world.on("x44/school", change_school);
        world.on("invUse/unwrap", unwrap);
    }
};
const WorldPart<TargetCards> MADE;

}  // namespace
}  // namespace gateway
