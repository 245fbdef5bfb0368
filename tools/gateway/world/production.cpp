// Making things: recipes of data/recipes.json, run by run, for those who studied their kind.
#include "engine/base/random.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <map>

namespace gateway {
namespace {

// As clients know what happens to a batch.
enum Status {
    TOO_LITTLE = 0,
    NO_RECIPE = 3,
    TOO_MANY = 4,
    NO_MONEY = 5,
    BAG_FULL = 6,
    FAILED = 7,
    NOT_STUDIED = 8,
    LEVEL_TOO_LOW = 10,
    BEGINS = 13,
    GOES_ON = 14,
    HAS_OPTIONS = 15,
    STOPPED = 16,
    MADE = 17,
    OVER = 19,
};
// The first goes out in place of a recipe's key when a batch is cancelled. The second, in a
// recipe's row, means that it asks for no level.
constexpr int64_t END_OF_BATCH = 4'294'967'295, NO_LEVEL = 65535;

struct Recipe {
    int64_t key = -1;
    std::vector<Record> materials;
    Record result;
    int64_t chance = 0, price = 0;
    double seconds = 1;
    bool is_secret = false;  // stands in a book
    int64_t level = 0, type = 0;
};

// Rows are searched in order for the key in column 0. Columns 1 to 8 are materials, result,
// chance, price, seconds, secrecy, level and type.
std::optional<Recipe> recipe(int64_t key) {
    for (const Value& row : list(tables().record("data/recipes.json"), "r")) {
        if (as_integer(at(row, size_t(0)), -1) != key) {
            continue;
        }
        // A thing is a row of mid, sid and count, with a count of 1 when none is given.
        auto thing = [](const Value& v) { return piece({at(v, size_t(0)), at(v, 1)}, as_integer(at(v, 2), 1)); };
        Recipe found{.key = key, .materials = {}, .result = thing(at(row, 2)), .chance = as_integer(at(row, 3))};
        for (const Value& material : as_list(at(row, 1))) {
            // Entries without a count above 0 are left out, so problem and make don't see them.
            if (as_integer(at(material, 2)) > 0) {
                found.materials.push_back(thing(material));
            }
        }
        found.price = as_integer(at(row, 4));
        // No run is shorter than this, so a row with 0 seconds still waits between runs.
        found.seconds = std::max(0.2, as_real(at(row, 5)));
        found.is_secret = as_truth(at(row, 6));
        found.level = as_integer(at(row, 7)) == NO_LEVEL ? 0 : as_integer(at(row, 7));
        found.type = as_integer(at(row, 8));
        return found;
    }
    return std::nullopt;
}

// ---- what a hero knows

List& studied(Hero& hero) { return list_in(hero.kept(), "studied"); }
List& secrets(Hero& hero) { return list_in(hero.kept(), "recipes"); }

bool has(const List& numbers, int64_t number) {
    return std::ranges::any_of(numbers, [number](const Value& known) { return as_integer(known, -1) == number; });
}

const Record& rules() { return tables().record("data/prodcfg.json"); }

// Types 0 and 10 are public unless the rules have a list of their own, which then replaces them
// entirely.
bool is_public(int64_t type) {
    static const List USUAL{0, 10};
    return has(at(rules(), "pub").is_array() ? list(rules(), "pub") : USUAL, type);
}

void tell_lists(Hero& hero, const Value&) {
    hero.say({{"t", "productTypes"}, {"list", studied(hero)}});
    hero.say({{"t", "productBooks"}, {"list", secrets(hero)}});
}

void study(Hero& hero, const Value& command) {
    constexpr int64_t TYPES = 12;
    int64_t type = integer(command, "type", -1), points = integer(rules(), "points", 4);
    // Public types cost no point, so those in the list aren't counted as spent.
    auto spent = std::ranges::count_if(studied(hero), [](const Value& known) { return !is_public(as_integer(known)); });
    // With 4 points, a hero who has spent 3 may study one more type, and then no other until he
    // forgets one.
    bool may = type >= 0 && type < TYPES && spent < points && !has(studied(hero), type) && !is_public(type) &&
               !has(list(rules(), "unable"), type);
    if (may) {
        studied(hero).push_back(type);
    }
    hero.say({{"t", "productTypeAdd"}, {"ok", may}, {"type", type}});
}

void forget(Hero& hero, const Value& command) {
    constexpr int64_t CARD = 70;
    const Record* card = Bag(hero).at(cell_in(command));
    List kept, gone;
    // Types are only sorted here. Those he never studied can't get into either list, so naming
    // them in the command has no effect.
    for (const Value& type : studied(hero)) {
        (has(list(command, "types"), as_integer(type, -1)) ? gone : kept).push_back(type);
    }
    // The card is used up only if at least one studied type goes.
    bool may = is_of(card, CARD) && !gone.empty();
    if (may) {
        studied(hero) = std::move(kept);
        Bag(hero).take(cell_in(command));
    }
    hero.say({{"t", "productTypeDel"}, {"ok", may}, {"types", may ? gone : List()}});
}

// A book has the next recipe that its reader doesn't know.
void read_book(Hero& hero, const Value& command) {
    constexpr int64_t BOOK = 69;
    const Record* book = Bag(hero).at(cell_in(command));
    if (!is_of(book, BOOK)) {
        return;
    }
    // Taken now because the book is gone from the bag when the answer is sent.
    int64_t id = packed(at(*book, "id"));
    for (const Value& row : list(tables().record("data/recipes.json"), "r")) {
        int64_t key = as_integer(at(row, size_t(0)));
        // The order of the table decides what comes next. If he knows all the secret ones, the
        // book stays in the bag and nothing is said.
        if (as_truth(at(row, 6)) && !has(secrets(hero), key)) {
            secrets(hero).push_back(key);
            Bag(hero).take(cell_in(command));
            return hero.say({{"t", "productLearnFb"}, {"item", id}});
        }
    }
}

// ---- batches

// None when the next run can be made.
std::optional<Status> problem(Hero& hero, const Recipe& wanted) {
    // The checks run in a fixed order and the first that fails names the status. Nothing is taken
    // here, so it can be asked before a batch and again before each run.
    Bag bag(hero);
    if (!is_public(wanted.type) && !has(studied(hero), wanted.type)) {
        return NOT_STUDIED;
    }
    if (wanted.is_secret && !has(secrets(hero), wanted.key)) {
        return NO_RECIPE;
    }
    if (hero.level() < wanted.level) {
        return LEVEL_TOO_LOW;
    }
    if (wanted.price <= 0 || bag.money() < wanted.price) {
        return NO_MONEY;
    }
    // Materials are counted for a single run, not for the batch: 10 runs may begin with enough for
    // 3 and end with TOO_LITTLE at the fourth.
    bool has_all = std::ranges::all_of(wanted.materials,
                                       [&](const Record& m) { return bag.count(at(m, "id")) >= integer(m, "n"); });
    if (!has_all) {
        return TOO_LITTLE;
    }
    return bag.has_room_for({&wanted.result, 1}) ? std::nullopt : std::optional(BAG_FULL);
}

// True if an item in the bag has a filled "ro" list and is of the same kind as a material, so that
// it might be used up.
bool has_options(Hero& hero, const Recipe& wanted) {
    return std::ranges::any_of(Bag(hero).items(), [&](const Value& item) {
        return !list(item, "ro").empty() && std::ranges::any_of(wanted.materials, [&](const Record& material) {
            return same(at(material, "id"), at(item, "id"));
        });
    });
}

// Makes things in batches, at most one for each hero. begin checks the request, asks about items
// with options, gives the batch a number and starts run on the hero's life. run waits, checks
// again and makes one piece at a time. cancel doesn't touch the running task: it erases the
// number, and the task finds that out after its wait.
class Workshop {
public:
    explicit Workshop(World& world) {
        world.on("productLists", tell_lists);
        world.on("productTypeAdd", study);
        world.on("productTypeDel", forget);
        world.on("productLearn", read_book);
        world.on("productReq", this, &Workshop::begin);
        world.on("productCancel", this, &Workshop::cancel);
    }

private:
    void begin(Hero& hero, const Value& command) {
        constexpr int64_t MOST = 99;
        std::optional<Recipe> wanted = recipe(integer(command, "key", -1));
        int64_t times = integer(command, "n", 1);
        // problem is asked only once the recipe is known to exist and the count is from 1 to 99.
        std::optional<Status> why = !wanted                     ? std::optional(NO_RECIPE)
                                    : times < 1 || times > MOST ? std::optional(TOO_MANY)
                                                                : problem(hero, *wanted);
        if (why) {
            return say(hero, *why, integer(command, "key", -1));
        }
        // Asked once; who sends the same again wants it.
        int64_t& asked = _asked[hero.number];
        // The exchange stores the key and gives back the one before. A first request for recipe 12
        // finds another number and asks; the second finds 12 and goes on. Asking for a different
        // recipe in between starts this over.
        if (has_options(hero, *wanted) && std::exchange(asked, wanted->key) != wanted->key) {
            return say(hero, HAS_OPTIONS, wanted->key);
        }
        // Cleared so that the next batch asks again.
        asked = -1;
        // A new number takes the place of the old one, so a batch still waiting finds that it
        // isn't the present one and ends.
        int64_t batch = _batches[hero.number] = new_number();
        hero.life.start(run(hero, *wanted, times, batch));
    }

    void cancel(Hero& hero) {
        // Says STOPPED only if there was a batch to stop.
        if (_batches.erase(hero.number) > 0) {
            say(hero, STOPPED, END_OF_BATCH);
        }
        _asked.erase(hero.number);
    }

    static void say(Hero& hero, Status status, int64_t key) {
        hero.say({{"t", "productFb"}, {"st", int(status)}, {"key", key}});
    }
    bool goes_on(const Hero& hero, int64_t batch) const {
        auto present = _batches.find(hero.number);
        return present != _batches.end() && present->second == batch && hero.alive();
    }

    // Runs on the hero's own life.
    Task<> run(Hero& hero, Recipe wanted, int64_t times, int64_t batch) {
        for (int64_t i = 0; i < times; ++i) {
            say(hero, i == 0 ? BEGINS : GOES_ON, wanted.key);
            co_await seconds(wanted.seconds);
            // The entry isn't erased here, since it may already belong to a newer batch. After a
            // cancel, STOPPED has been sent, so nothing more is said.
            if (!goes_on(hero, batch)) {
                co_return;
            }
            // What was there at the beginning may be gone.
            if (std::optional<Status> why = problem(hero, wanted)) {
                // Erased before the batch ends, so that a later cancel doesn't report it as
                // stopped.
                _batches.erase(hero.number);
                say(hero, *why, wanted.key);
                co_return;
            }
            say(hero, make(hero, wanted) ? MADE : FAILED, wanted.key);
        }
        _batches.erase(hero.number);
        say(hero, OVER, wanted.key);
    }

    static bool make(Hero& hero, const Recipe& wanted) {
        Bag bag(hero);
        // Materials and price are spent before the roll, so a failed run costs as much as a good
        // one.
        for (const Record& material : wanted.materials) {
            bag.take_kind(at(material, "id"), integer(material, "n"));
        }
        bag.pay(wanted.price);
        // A roll up to the chance succeeds: with a chance of 30, a roll of 30 does and 31 doesn't.
        bool succeeds = random_integer(1, 100) <= wanted.chance;
        if (succeeds) {
            bag.put_in(wanted.result);
        }
        return succeeds;
    }

    // Holds the number of the batch that may go on. goes_on compares it with the number that run
    // was started with.
    std::map<int64_t, int64_t> _batches;  // by the hero's number
    std::map<int64_t, int64_t> _asked;    // the recipe whose question he was asked
};

const WorldPart<Workshop> WORKSHOP;

}  // namespace
}  // namespace gateway
