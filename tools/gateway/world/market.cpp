#include "gateway/world/market.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"

#include <algorithm>
#include <map>

namespace gateway {
namespace {

void answer(Hero& hero, std::string_view kind, Record more) { hero.say(family_news("x42", kind, std::move(more))); }

bool is_market(const Value& map) {
    const List& maps = list(tables().record("data/itemextra.json"), "pmMaps");
    return std::ranges::any_of(maps, [&map](const Value& one) { return same(one, map); });
}

// By the number that the client has for a sort of things.
bool is_sort(const ItemKind& kind, int64_t wanted) {
    enum { ALL, WEAPONS, CLOTHES, PET_CARDS = 6, USEFUL = 8, FASHION = 9 };
    constexpr int64_t GARMENT = 0, HAND = 5, FOOD = 36;
    bool worn = kind.type == GARMENT;
    return wanted == ALL || (wanted == WEAPONS && worn && kind.suit == HAND) ||
           ((wanted == CLOTHES || wanted == FASHION) && worn && kind.suit != HAND) ||
           (wanted == PET_CARDS && kind.type == FOOD) || (wanted == USEFUL && !worn);
}

// For clients one word, which says where it is.
std::string guid_of(const Market::Offer& offer) {
    return format("%d-%d-%d", offer.seller->number, offer.slot.x, offer.slot.y);
}

class MarketSearch {
public:
    explicit MarketSearch(World& world) : _market(market(world)) {
        world.on("x42/pmCard", unlock);
        world.on("x42/pmSearch", this, &MarketSearch::search);
        world.on("x42/pmBuy", this, &MarketSearch::buy);
    }

private:
    static void unlock(Hero& hero, const Value& command) {
        constexpr int DONE = 1, NO_CARD = 2, NOT_HERE = 4;
        constexpr int64_t CARD = 71;
        Bag bag(hero);
        const Record* card = bag.at(cell_in(command));
        bool has_one = is_of(card, CARD);
        int code = !has_one ? NO_CARD : !is_market(hero.area->id) ? NOT_HERE : DONE;
        answer(hero, "pmCard", {{"fb", code}});
        if (code == DONE) {
            bag.take(cell_in(command));
        }
    }

    void search(Hero& hero, const Value& command) {
        constexpr double PAUSE = 0.3;
        constexpr size_t ON_A_PAGE = 8;
        double& last = _searched[hero.id()];
        if (now() - last < PAUSE) {
            return answer(hero, "pmWait", {{"ms", 1000}});
        }
        last = now();
        const Value& wish = at(command, "q");
        std::vector<Market::Offer> found = matching(wish);
        auto from = size_t(std::max<int64_t>(integer(wish, "page", 1) - 1, 0)) * ON_A_PAGE;
        size_t to = std::min(found.size(), from + ON_A_PAGE);
        answer(hero, "pmTotal", {{"n", found.size()}});
        answer(hero, "pmNum", {{"n", to > from ? to - from : 0}});
        for (size_t i = from; i < to; ++i) {
            const Market::Offer& offer = found[i];
            answer(hero, "pmItem",
                   {{"guid", guid_of(offer)},
                    {"id", at(offer.item, "id")},
                    {"dmg", integer(offer.item, "dmg")},
                    {"def", integer(offer.item, "def")},
                    {"price", offer.price},
                    {"sellType", 1},
                    {"name", offer.seller->name()},
                    {"map", packed(offer.seller->area->id)},
                    {"n", offer.left}});
        }
        answer(hero, "pmEnd", {});
    }

    void buy(Hero& hero, const Value& command) {
        constexpr int DONE = 300, CLOSED = 304, SOLD = 305, TOO_MANY = 306, NO_MONEY = 310, OWN = 327, NOT_HERE = 329;
        std::vector<Market::Offer> all = _market.offers();
        auto offer = std::ranges::find(all, text(command, "guid"), guid_of);
        auto refuse = [&hero](int code) { answer(hero, "pmFb", {{"fb", code}}); };
        if (!is_market(hero.area->id)) {
            return refuse(NOT_HERE);
        }
        if (offer == all.end() || offer->price != integer(command, "price")) {
            return refuse(SOLD);
        }
        if (offer->seller == &hero) {
            return refuse(OWN);
        }
        switch (_market.sell(offer->seller->number, offer->slot, hero, integer(command, "n"))) {
            case Market::DONE:
                return refuse(DONE);
            case Market::CLOSED:
                return refuse(CLOSED);
            case Market::NO_MONEY:
                return refuse(NO_MONEY);
            case Market::WRONG_NUMBER:
                return refuse(TOO_MANY);
            default:
                return refuse(SOLD);
        }
    }

    std::vector<Market::Offer> matching(const Value& wish) const {
        constexpr int64_t POINTS = 2, BY_PRICE = 1;
        std::vector<Market::Offer> found = _market.offers();
        std::string name = trimmed(text(wish, "name"));
        std::erase_if(found, [&](const Market::Offer& offer) {
            ItemKind kind = kind_of(at(offer.item, "id"));
            return integer(wish, "money") == POINTS || !contains_letters(kind.name, name) ||
                   !is_sort(kind, integer(wish, "type"));
        });
        bool by_price = integer(wish, "sort") == BY_PRICE;
        std::ranges::sort(found, {}, [by_price](const Market::Offer& offer) {
            return std::tuple(by_price ? offer.price : 0, kind_of(at(offer.item, "id")).name, guid_of(offer));
        });
        if (integer(wish, "dir") == 1) {
            std::ranges::reverse(found);
        }
        return found;
    }

    Market& _market;
    std::map<int64_t, double> _searched;  // when, by character
};

const WorldPart<MarketSearch> MADE;

}  // namespace
}  // namespace gateway
