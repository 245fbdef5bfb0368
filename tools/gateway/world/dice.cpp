// Parties that roll dice for what their monsters leave: a quarter of a minute for everyone to roll, and the most wins.
#include "engine/base/random.h"
#include "engine/base/timers.h"
#include "gateway/world/bag.h"
#include "gateway/world/drop.h"
#include "gateway/world/parties.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

struct Roll {
    int64_t id, party;
    Record item;
    std::vector<std::pair<int64_t, int64_t>> dice = {};  // points, and who rolled them
};

class Dice {
public:
    explicit Dice(World& world) : _parties(world.part<Parties>()) {
        world.on("x45/tender", this, &Dice::roll);
        world.on("x45/junk", this, &Dice::throw_away);
        world.landed.connect(
            [this](Hero& hero) { hero.shares_find = [this, &hero](const Record& item) { return offer(hero, item); }; });
    }

private:
    bool offer(const Hero& finder, const Record& item) {
        Group* group = _parties.of(finder);
        if (!group || !group->rolls_dice()) {
            return false;
        }
        Roll roll{new_number(), group->id, item};
        group->tell({{"t", "x45"}, {"k", "tenderAdd"}, {"id", roll.id}, {"item", item}});
        _life.start(end(roll.id));
        _rolls.push_back(std::move(roll));
        return true;
    }

    void roll(Hero& hero, const Value& command) {
        constexpr int64_t MOST = 100;
        Group* group = _parties.of(hero);
        List rolled;
        for (const Value& id : list(command, "ids")) {
            Roll* one = find(as_integer(id), group);
            if (one && std::ranges::count(one->dice, hero.number, [](auto& entry) { return entry.second; }) == 0) {
                one->dice.emplace_back(random_integer(1, MOST), hero.number);
                rolled.push_back(id);
            }
        }
        if (!rolled.empty()) {
            group->tell({{"t", "x45"}, {"k", "tenderBid"}, {"ids", std::move(rolled)}, {"gaea", hero.number}});
        }
    }

    void throw_away(Hero& hero, const Value& command) {
        Group* group = _parties.of(hero);
        if (const Roll* roll = find(integer(command, "id"), group); roll && group->master == hero.number) {
            group->tell({{"t", "x45"}, {"k", "junk"}, {"id", roll->id}, {"name", name_of(*roll)}});
            forget(roll->id);
        }
    }

    static std::string_view name_of(const Roll& roll) { return kind_of(at(roll.item, "id")).name; }

    Roll* find(int64_t id, Group* group) {
        auto found = std::ranges::find(_rolls, id, &Roll::id);
        return found == _rolls.end() || !group || found->party != group->id ? nullptr : &*found;
    }
    void forget(int64_t id) {
        std::erase_if(_rolls, [id](const Roll& roll) { return roll.id == id; });
    }

    Task<> end(int64_t id) {
        constexpr double TO_ROLL = 15;
        constexpr int64_t NOBODY = 0xFFFFFFFF;
        co_await seconds(TO_ROLL);
        auto found = std::ranges::find(_rolls, id, &Roll::id);
        if (found == _rolls.end()) {
            co_return;
        }
        Roll roll = std::move(*found);
        _rolls.erase(found);
        Group* group = _parties.find(roll.party);
        if (!group) {
            co_return;
        }
        std::ranges::sort(roll.dice, std::greater());
        List dice;
        for (auto [points, player] : roll.dice) {
            dice.push_back({player, points});
        }
        int64_t owner = roll.dice.empty() ? NOBODY : roll.dice.front().second;
        group->tell({{"t", "x45"},
                     {"k", "tenderFb"},
                     {"id", id},
                     {"name", name_of(roll)},
                     {"dice", std::move(dice)},
                     {"owner", owner}});
        if (group->has(owner)) {
            give(group->find(owner)->hero.get(), roll.item);
        }
    }

    // What finds no room in the bag lies at his feet.
    static void give(Hero* to, const Record& item) {
        if (to && !Bag(*to).put_in(item, true)) {
            to->area->add<Drop>(to->place, item);
        }
    }

    Parties& _parties;
    std::vector<Roll> _rolls;
    Life _life;
};

const WorldPart<Dice> MADE;

}  // namespace
}  // namespace gateway
