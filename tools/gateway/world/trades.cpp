// Trades between two heroes: both lay things and money on the table, lock their side, and agree.
#include "engine/base/time.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>
#include <list>
#include <vector>

namespace gateway {
namespace {

// As clients know why a trade ended.
enum Reason { OWN_WISH, OTHERS_WISH, BAG_FULL, OTHERS_BAG_FULL, IMPOSSIBLE };

constexpr int64_t LINES = 2;

// One thing on the table. It stays in the bag until the end.
struct Offer {
    Cell cell;  // on the table
    Cell from;  // in the bag
    Record item;
};

struct Side {
    Ref<Hero> hero;
    Ref<Player> player;  // who must be told even when his hero is gone
    int64_t gaea = 0;
    std::vector<Offer> offers;
    int64_t money = 0;
    bool is_locked = false, agrees = false;

    explicit Side(Hero& who) : hero(&who), player(who.player), gaea(who.number) {}

    void say(const Value& event) const {
        if (hero && !hero->gone) {
            hero->say(event);
        } else if (player) {
            player->say(event);
        }
    }
    bool is_here() const { return hero && !hero->gone && hero->alive(); }
    // Everything that was offered is still what it was.
    bool can_pay() const {
        Bag bag(*hero);
        return money <= bag.money() && std::ranges::all_of(offers, [&](const Offer& offer) {
                   const Record* item = bag.at(offer.from);
                   return item && *item == offer.item;
               });
    }
    std::vector<Record> things() const {
        std::vector<Record> all;
        for (const Offer& offer : offers) {
            Record item = offer.item;
            remove(item, "x");
            remove(item, "y");
            all.push_back(std::move(item));
        }
        return all;
    }
};

struct Trade {
    std::array<Side, 2> sides;
    double changed = -1e9;  // when

    Trade(Hero& a, Hero& b) : sides{Side(a), Side(b)} {}

    void tell(const Value& event) const {
        for (const Side& side : sides) {
            side.say(event);
        }
    }
    size_t index_of(const Hero& hero) const { return sides[0].hero.get() == &hero ? 0 : 1; }
    // Nobody has agreed to what is new.
    void change() {
        changed = now();
        for (Side& side : sides) {
            side.agrees = false;
        }
    }
};

class Trades {
public:
    explicit Trades(World& world) {
        world.on("tradeReq", this, &Trades::ask);
        world.on("tradeAns", this, &Trades::answer);
        world.on("tradePut", this, &Trades::put);
        world.on("tradeTake", this, &Trades::take);
        world.on("tradeMoney", this, &Trades::set_money);
        world.on("tradeLock", this, &Trades::lock);
        world.on("tradeAgree", this, &Trades::agree);
        world.on("tradeCancel", this, &Trades::cancel);
        _life.start(look_after());
    }

private:
    void ask(Hero& hero, const Value& command) {
        auto* other = hero.area->find<Hero>(Thing::PLAYER, integer(command, "id"));
        if (!other || other == &hero || find(hero) || find(*other) || !other->alive() || !hero.alive() ||
            other->turns_away(hero)) {
            return refuse(hero, other);
        }
        _asked[other->number] = &hero;
        other->say({{"t", "tradeAsk"}, {"name", hero.name()}});
    }

    void answer(Hero& hero, const Value& command) {
        auto question = _asked.find(hero.number);
        if (question == _asked.end()) {
            return;
        }
        Ref<Hero> asks = question->second;
        _asked.erase(question);
        if (!asks || asks->gone) {
            return;
        }
        if (!truth(command, "ok") || find(*asks) || find(hero) || asks->area != hero.area) {
            return refuse(*asks, &hero);
        }
        _trades.emplace_back(*asks, hero);
        for (const auto& [one, other] : {std::pair{asks.get(), &hero}, std::pair{&hero, asks.get()}}) {
            one->say({{"t", "tradeFb"}, {"ans", 0}, {"tar", other->number}, {"name", other->name()}});
        }
    }

    void put(Hero& hero, const Value& command) {
        Trade* trade = find(hero);
        Side* side = open_side(trade, hero);
        Cell cell = cell_in(command), from = cell_in(command, "ix", "iy");
        const Record* item = Bag(hero).at(from);
        bool fits = cell.x >= 0 && cell.x < Shelf::COLUMNS && cell.y >= 0 && cell.y < LINES;
        if (!side || !item || !fits || std::ranges::any_of(side->offers, [&](const Offer& offer) {
                return offer.cell == cell || offer.from == from;
            })) {
            return;
        }
        side->offers.push_back({cell, from, *item});
        trade->change();
        trade->tell({{"t", "tradeItem"},
                     {"gaea", side->gaea},
                     {"x", cell.x},
                     {"y", cell.y},
                     {"id", at(*item, "id")},
                     {"n", integer(*item, "n", 1)},
                     {"dmg", integer(*item, "dmg")},
                     {"def", integer(*item, "def")}});
    }

    void take(Hero& hero, const Value& command) {
        Trade* trade = find(hero);
        Side* side = open_side(trade, hero);
        Cell cell = cell_in(command);
        if (side && std::erase_if(side->offers, [&](const Offer& offer) { return offer.cell == cell; }) > 0) {
            trade->change();
            trade->tell({{"t", "tradeItemDel"}, {"gaea", side->gaea}, {"x", cell.x}, {"y", cell.y}});
        }
    }

    void set_money(Hero& hero, const Value& command) {
        Trade* trade = find(hero);
        Side* side = open_side(trade, hero);
        int64_t money = integer(command, "v", -1);
        if (side && money >= 0 && money <= Bag(hero).money()) {
            side->money = money;
            trade->change();
            trade->tell({{"t", "tradeMoney"}, {"gaea", side->gaea}, {"money", money}});
        }
    }

    void lock(Hero& hero) {
        Trade* trade = find(hero);
        if (Side* side = open_side(trade, hero)) {
            side->is_locked = true;
            trade->tell({{"t", "tradeLock"}, {"gaea", side->gaea}});
        }
    }

    void agree(Hero& hero) {
        constexpr int AGREED = 0, TOO_SOON = 2;
        constexpr double TIME_TO_LOOK = 2;
        Trade* trade = find(hero);
        if (!trade || !std::ranges::all_of(trade->sides, &Side::is_locked)) {
            return;
        }
        Side& side = trade->sides[trade->index_of(hero)];
        if (now() - trade->changed < TIME_TO_LOOK) {
            return hero.say({{"t", "tradeAgree"}, {"gaea", side.gaea}, {"fb", TOO_SOON}});
        }
        side.agrees = true;
        trade->tell({{"t", "tradeAgree"}, {"gaea", side.gaea}, {"fb", AGREED}});
        if (std::ranges::all_of(trade->sides, &Side::agrees)) {
            finish(*trade);
        }
    }

    void cancel(Hero& hero) {
        if (Trade* trade = find(hero)) {
            size_t own = trade->index_of(hero);
            end(*trade, own, OWN_WISH, OTHERS_WISH);
        }
    }

    // Whoever leaves, by whatever way, ends his trade.
    Task<> look_after() {
        while (true) {
            co_await seconds(0.3);
            for (auto trade = _trades.begin(); trade != _trades.end();) {
                look_after(*trade++);
            }
        }
    }

    Trade* find(const Hero& hero) {
        auto found = std::ranges::find_if(_trades, [&](const Trade& trade) {
            return std::ranges::any_of(trade.sides, [&](const Side& side) { return side.hero.get() == &hero; });
        });
        return found == _trades.end() ? nullptr : &*found;
    }
    // None once it is locked.
    static Side* open_side(Trade* trade, const Hero& hero) {
        Side* side = trade ? &trade->sides[trade->index_of(hero)] : nullptr;
        return side && !side->is_locked ? side : nullptr;
    }
    void look_after(Trade& trade) {
        constexpr float ARMS_LENGTH = 150;
        const auto& [one, other] = trade.sides;
        if (!one.is_here() || !other.is_here()) {
            end(trade, one.is_here() ? 1 : 0, OWN_WISH, OTHERS_WISH);
        } else if (ground_distance(one.hero->place, other.hero->place) > ARMS_LENGTH) {
            end(trade, 0, IMPOSSIBLE, IMPOSSIBLE);
        }
    }
    static void refuse(Hero& asks, const Hero* other) {
        Record answer{{"t", "tradeFb"}, {"ans", 1}};
        if (other) {
            answer["name"] = other->name();
        }
        asks.say(answer);
    }

    void end(Trade& trade, size_t by, Reason for_him, Reason for_the_other) {
        trade.sides[by].say({{"t", "tradeCancel"}, {"why", int(for_him)}});
        trade.sides[1 - by].say({{"t", "tradeCancel"}, {"why", int(for_the_other)}});
        _trades.remove_if([&](const Trade& other) { return &other == &trade; });
    }

    void finish(Trade& trade) {
        if (!std::ranges::all_of(trade.sides, [](const Side& side) { return side.is_here() && side.can_pay(); })) {
            return end(trade, 0, IMPOSSIBLE, IMPOSSIBLE);
        }
        const std::array things{trade.sides[0].things(), trade.sides[1].things()};
        for (Side& side : trade.sides) {
            Bag bag(*side.hero);
            for (const Offer& offer : side.offers) {
                bag.take_out(offer.from);
            }
        }
        for (size_t i : {size_t(0), size_t(1)}) {
            if (!Bag(*trade.sides[i].hero).has_room_for(things[1 - i])) {
                for (Side& side : trade.sides) {
                    for (const auto& offer : side.offers) {
                        Bag(*side.hero).put_at(offer.from, offer.item);
                    }
                }
                return end(trade, i, BAG_FULL, OTHERS_BAG_FULL);
            }
        }
        for (size_t i : {size_t(0), size_t(1)}) {
            Bag bag(*trade.sides[i].hero);
            for (const Record& thing : things[1 - i]) {
                bag.put_in(thing);
            }
            if (int64_t more = trade.sides[1 - i].money - trade.sides[i].money; more != 0) {
                bag.earn(more);
            }
        }
        trade.tell({{"t", "tradeDone"}});
        _trades.remove_if([&](const Trade& other) { return &other == &trade; });
    }

    std::list<Trade> _trades;
    std::map<int64_t, Ref<Hero>> _asked;  // who asks, by the number of who was asked
    Life _life;
};

const WorldPart<Trades> MADE;

}  // namespace
}  // namespace gateway
