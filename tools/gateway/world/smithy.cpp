// Better pieces: stones that raise their grade, and cards that throw their options anew.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <map>
#include <set>

namespace gateway {
namespace {

bool is_gear(const Record* item) { return is_of(item, 0); }

bool is_weapon(const Record& item) {
    constexpr int64_t WEAPON = 5;
    return kind_of(at(item, "id")).suit == WEAPON;
}

void tell(Hero& hero, const Record& item) {
    hero.say({{"t", "itemUpd"},
              {"x", at(item, "x")},
              {"y", at(item, "y")},
              {"id", at(item, "id")},
              {"dmg", integer(item, "dmg")},
              {"def", integer(item, "def")},
              {"ro", list(item, "ro")}});
}

// ---- stones

enum class Fate { BETTER, SAME, PLAIN, BROKEN };

// The first steps always succeed, and only high grades are in danger.
Fate throw_dice(int64_t grade) {
    constexpr int64_t SAFE = 3, CAN_FALL = 6, CAN_BREAK = 9, HIGHEST = 15;
    if (grade >= HIGHEST) {
        return Fate::SAME;
    }
    if (grade < SAFE || random_real() < 0.9 - 0.06 * double(grade)) {
        return Fate::BETTER;
    }
    double luck = random_real();
    return grade >= CAN_BREAK && luck < 0.15 ? Fate::BROKEN
           : grade >= CAN_FALL && luck < 0.4 ? Fate::PLAIN
                                             : Fate::SAME;
}

void grind(Hero& hero, const Value& command) {
    constexpr int64_t STONE = 6;
    Bag bag(hero);
    Cell cell = cell_in(command), stone = cell_in(command, "sx", "sy");
    const Record* used = bag.at(stone);
    if (!is_gear(bag.at(cell)) || !is_of(used, STONE)) {
        return hero.say({{"t", "grindFb"}, {"fb", 0}, {"cur", 0}, {"prev", 0}});
    }
    bag.take(stone);
    Record& item = *bag.at(cell);
    int64_t before = grade_of(item);
    Fate fate = throw_dice(before);
    int64_t now = fate == Fate::BETTER ? before + 1 : fate == Fate::SAME ? before : 0;
    hero.say({{"t", "grindFb"},
              {"fb", fate == Fate::BETTER ? 1 : 0},
              {"term", fate == Fate::BROKEN},
              {"reset", fate == Fate::PLAIN},
              {"cur", now},
              {"prev", before}});
    if (fate == Fate::BROKEN) {
        bag.take_out(cell);
    } else {
        item[is_weapon(item) ? "dmg" : "def"] = now;
        tell(hero, item);
    }
}

// ---- cards for new options

List roll_options(const List& old, const std::set<int64_t>& kept) {
    constexpr size_t LEAST = 2, MOST = 4;
    const Record& names = record(tables().record("data/itemtxt.json"), "ro");
    std::vector<int64_t> types;
    for (const auto& [type, name] : names) {
        types.push_back(whole_number(type));
    }
    List rolled;
    for (const Value& option : old) {
        if (int64_t type = as_integer(at(option, size_t(0))); kept.contains(type)) {
            rolled.push_back(option);
            std::erase(types, type);
        }
    }
    std::shuffle(types.begin(), types.end(), RandomBits());
    auto wanted = std::max(rolled.size(), size_t(random_integer(LEAST, MOST)));
    for (size_t i = 0; rolled.size() < wanted && i < types.size(); ++i) {
        // The first types are rates, counted in hundredths of a per cent.
        constexpr int64_t LAST_RATE = 4;
        rolled.push_back({types[i], random_integer(1, 12) * (types[i] <= LAST_RATE ? 100 : 1)});
    }
    return rolled;
}

struct Rebuild {
    std::optional<Cell> item, stamp;
    std::optional<List> before;  // what can come back
    int rolls = 0;
};

class Smithy {
public:
    explicit Smithy(World& world) {
        world.on("grind", grind);
        world.on("remodelOpen", this, &Smithy::open);
        world.on("rebuildMove", this, &Smithy::move);
        world.on("rebuildResult", this, &Smithy::go_on);
        world.on("rebuildInput", [](Hero&, const Value&) {});  // the fee is taken with each roll
    }

private:
    void open(Hero& hero, const Value& command) {
        constexpr int DONE = 1, NO_CARD = 2;
        bool has_card = is_type(hero, cell_in(command), CARD);
        if (has_card) {
            _open[hero.number] = {};
        }
        hero.say({{"t", "remodelFb"}, {"fb", has_card ? DONE : NO_CARD}});
    }

    // A piece or a lock card into its slot; without a cell out of it.
    void move(Hero& hero, const Value& command) {
        constexpr int64_t NOWHERE = 65535;
        auto found = _open.find(hero.number);
        if (found == _open.end()) {
            return;
        }
        bool is_stamp = truth(command, "stamp");
        Cell cell = cell_in(command);
        bool fits = is_stamp ? is_type(hero, cell, STAMP) : can_be_rebuilt(Bag(hero).at(cell));
        std::optional<Cell>& slot = is_stamp ? found->second.stamp : found->second.item;
        slot = fits ? std::optional(cell) : std::nullopt;
        hero.say({{"t", "rebuildMove"}, {"x", fits ? cell.x : NOWHERE}, {"y", fits ? cell.y : 0}, {"stamp", is_stamp}});
        if (!is_stamp) {
            found->second.before.reset();
        }
        if (fits && !is_stamp) {
            hero.say({{"t", "rebuildCost"}, {"cost", cost(*Bag(hero).at(cell))}});
        }
    }

    void go_on(Hero& hero, const Value& command) {
        enum Wish { CLOSE = 5, ROLL = 6, BACK = 15 };
        auto found = _open.find(hero.number);
        if (found == _open.end()) {
            return;
        }
        switch (integer(command, "result")) {
            case CLOSE:
                _open.erase(found);
                return;
            case ROLL:
                return roll(hero, found->second, list(command, "fix"));
            case BACK:
                return go_back(hero, found->second);
            default:
                return;
        }
    }

    static constexpr int64_t CARD = 44, STAMP = 73;

    enum Result { FAILED = 0, NEW_ONE = 2, NO_MONEY = 4, OLD_ONE = 14, WENT_BACK = 16, NO_WAY_BACK = 17 };

    static bool is_type(Hero& hero, Cell cell, int64_t type) { return is_of(Bag(hero).at(cell), type); }
    static bool can_be_rebuilt(const Record* item) {
        if (!is_gear(item)) {
            return false;
        }
        const Value& id = at(*item, "id");
        const List& others =
            list(tables().record("data/rebuildok.json"), std::to_string(as_integer(at(id, size_t(0)))));
        return !list(*item, "ro").empty() ||
               std::ranges::any_of(others, [&](const Value& sub) { return same(sub, at(id, 1)); });
    }
    static int64_t cost(const Record& item) { return 50 + 10 * kind_of(at(item, "id")).level; }
    // So many options a lock card keeps, as its name says.
    static size_t locks_of(const Record& stamp) {
        std::string_view name = kind_of(at(stamp, "id")).name, word = "ล็อค ";
        size_t place = name.find(word);
        return place == name.npos ? 1 : size_t(whole_number(name.substr(place + word.size(), 1), 1));
    }

    static void answer(Hero& hero, Result result, const Value& item = nullptr, bool stamp = false) {
        hero.say({{"t", "rebuildResult"}, {"result", int(result)}, {"item", item}, {"stamp", stamp}});
    }

    // Each costs a card and money. The client is told the old piece and the new one in turn.
    static void roll(Hero& hero, Rebuild& rebuild, const List& fix) {
        Bag bag(hero);
        Record* item = rebuild.item ? bag.at(*rebuild.item) : nullptr;
        const Record* stamp = rebuild.stamp ? bag.at(*rebuild.stamp) : nullptr;
        auto card =
            std::ranges::find_if(bag.items(), [](const Value& other) { return kind_of(at(other, "id")).type == CARD; });
        std::set<int64_t> kept;
        for (const Value& type : fix) {
            kept.insert(as_integer(type));
        }
        bool may_lock = kept.empty() || (stamp && kept.size() == locks_of(*stamp));
        if (!can_be_rebuilt(item) || card == bag.items().end() || !may_lock) {
            return answer(hero, FAILED);
        }
        if (!bag.pay(cost(*item))) {
            return answer(hero, NO_MONEY);
        }
        bag.take(cell_in(*card));
        if (!kept.empty()) {
            bag.take(*rebuild.stamp);
        }
        Record& changed = *bag.at(*rebuild.item);
        Record old = changed;
        rebuild.before = list(old, "ro");
        changed["ro"] = roll_options(*rebuild.before, kept);
        tell(hero, changed);
        bool tells_old = rebuild.rolls++ % 2 == 0;
        answer(hero, tells_old ? OLD_ONE : NEW_ONE, tells_old ? old : changed, !kept.empty());
    }

    static void go_back(Hero& hero, Rebuild& rebuild) {
        Record* item = rebuild.item ? Bag(hero).at(*rebuild.item) : nullptr;
        if (!item || !rebuild.before) {
            return answer(hero, NO_WAY_BACK);
        }
        (*item)["ro"] = *rebuild.before;
        rebuild.before.reset();
        tell(hero, *item);
        answer(hero, WENT_BACK);
    }

    std::map<int64_t, Rebuild> _open;  // by the hero's number
};

const WorldPart<Smithy> MADE;

}  // namespace
}  // namespace gateway
