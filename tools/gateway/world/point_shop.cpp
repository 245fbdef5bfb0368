// The shop for points. They are of three kinds, of which the first two are one to the player.
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// Sells the offers below for points kept with the hero. Opening the shop sends the offers and then
// the points. Buying checks everything else before it pays, and puts the thing into the bag last.
// Point cards add to the first purse. All of them reach the purses through points, which fills
// them at first use, so nothing should read the kept list directly.
enum Currency : int64_t { CASH = 1, VOTES = 2 };

// A thing is named by the pair of mid and sid, and buy takes the first offer with that pair.
struct Offer {
    int64_t mid, sid, price;
    Currency currency;
};
constexpr std::array<Offer, 17> OFFERS{{{200, 17, 90, CASH},
                                        {200, 31, 150, CASH},
                                        {200, 32, 80, CASH},
                                        {200, 33, 60, CASH},
                                        {200, 49, 200, CASH},
                                        {200, 53, 80, CASH},
                                        {200, 44, 30, CASH},
                                        {200, 73, 70, CASH},
                                        {200, 19, 20, CASH},
                                        {200, 21, 20, CASH},
                                        {200, 71, 10, CASH},
                                        {200, 28, 10, VOTES},
                                        {200, 22, 5, VOTES},
                                        {1, 40, 3, VOTES},
                                        {6, 1, 15, CASH},
                                        {51, 5, 400, CASH},
                                        {183, 272, 600, CASH}}};

List& points(Hero& hero) {
    List& all = list_in(hero.kept(), "points");
    // Only a list with no entries gets the starting points. Purses that were spent stay in it as
    // zeros, so they aren't filled again.
    if (all.empty()) {
        all = {800, 200, 30};
    }
    return all;
}

void tell_points(Hero& hero) { hero.say({{"t", "psPoint"}, {"p", points(hero)}}); }

void open_shop(Hero& hero, const Value&) {
    List items;
    for (const Offer& offer : OFFERS) {
        items.push_back({offer.mid, offer.sid, offer.price, int64_t(offer.currency)});
    }
    hero.say({{"t", "psList"}, {"items", std::move(items)}});
    tell_points(hero);
}

// False when there are too few.
bool pay(Hero& hero, const Offer& offer) {
    List& all = points(hero);
    int64_t left = offer.price;
    // Votes come from the third purse alone. Cash comes from the first and, when that runs out,
    // from the second.
    std::vector<size_t> purses = offer.currency == VOTES ? std::vector<size_t>{2} : std::vector<size_t>{0, 1};
    int64_t there = 0;
    for (size_t purse : purses) {
        there += as_integer(at(all, purse));
    }
    // The sum is compared before any purse is touched, so a refused payment takes nothing.
    if (there < left) {
        return false;
    }
    for (size_t purse : purses) {
        // With 800 and 200, a price of 600 leaves 200 and 200. A price of 400 then takes 200 from
        // each and leaves both at 0.
        int64_t part = std::min(left, as_integer(all[purse]));
        all[purse] = as_integer(all[purse]) - part;
        left -= part;
    }
    return true;
}

void buy(Hero& hero, const Value& command) {
    enum { DONE, NO_POINTS, NOT_MADE, NOT_SOLD, NOT_THERE, BAG_FULL };
    Value id{integer(command, "mid", -1), integer(command, "sid", -1)};
    auto offer = std::ranges::find_if(OFFERS, [&](const Offer& o) { return same(id, List{o.mid, o.sid}); });
    Bag bag(hero);
    Record thing = piece(id);
    // The first condition that holds ends the chain. Paying stands last, so points are spent only
    // when the offer exists, its kind is known and the bag has room.
    int answer = offer == OFFERS.end()            ? NOT_SOLD
                 : !kind_of(id).known             ? NOT_THERE
                 : !bag.has_room_for({&thing, 1}) ? BAG_FULL
                 : !pay(hero, *offer)             ? NO_POINTS
                                                  : DONE;
    hero.say({{"t", "psBuyFb"}, {"r", answer}, {"id", id}});
    if (answer == DONE) {
        tell_points(hero);
        bag.put_in(thing);
    }
}

// A card, which only the next look at the shop tells of.
void add_points(Hero& hero, const Value& command) {
    Bag bag(hero);
    const Record* card = bag.at(cell_in(command));
    std::string key = card ? key_of(at(*card, "id")) : "";
    // The amount is read while the card is still in the bag, because the pointer can't be relied
    // on once it is taken.
    int64_t more = integer(at(tables().record("data/itemextra.json"), "cure"), key);
    bool is_card = is_of(card, 67) || is_of(card, 68);
    // Points are added only if the card could really be taken.
    if (is_card && bag.take(cell_in(command))) {
        Value& cash = points(hero)[0];
        cash = as_integer(cash) + more;
    }
}

struct PointShop {
    explicit PointShop(World& world) {
        world.on("x42/pointCard", add_points);
        world.on("psOpen", open_shop);
        world.on("psBuy", buy);
    }
};
const WorldPart<PointShop> MADE;

}  // namespace
}  // namespace gateway
