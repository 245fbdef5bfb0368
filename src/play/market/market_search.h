// Looks through the shops of all players for something to buy, and buys it from afar. Until a card was used for it, it
// is locked; after that it stays open for as long as the program runs.
//
//     auto& market = game.part<MarketSearch>();
//     market.query.name = "หินตีบวก";
//     market.search();
//     for (const MarketSearch::Offer& offer : market.offers()) ...
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <string>
#include <vector>

namespace velkor {

class MarketSearch {
public:
    explicit MarketSearch(GameHost& game);
    MarketSearch(const MarketSearch&) = delete;
    MarketSearch& operator=(const MarketSearch&) = delete;

    static constexpr int64_t ON_A_PAGE = 8;

    struct Query {
        std::string name;
        int type = 0;   // of items, as the server counts them; 0 is all
        int money = 0;  // 0 all, 1 gold, 2 points
        int sort = 0;   // 0 by name, 1 by price
        int dir = 0;    // 1 from the highest down
        int64_t page = 1;
    };
    Query query;

    struct Offer {
        Value guid;  // by which the server knows it
        Value currency;
        OwnedItem item;  // with how many there are
        int64_t price = 0;
        std::string seller;
        Id map;

        // Points, or else gold.
        bool costs_points() const;
        std::string_view unit() const { return costs_points() ? "Point" : "ทอง"; }
    };

    bool unlocked() const { return _unlocked; }
    bool busy() const { return _busy; }
    const std::vector<Offer>& offers() const { return _offers; }
    int64_t total() const { return _total; }
    int64_t pages() const;
    // In place of offers.
    const std::string& message() const { return _message; }

    // Only in towns and where markets are; one may search everywhere.
    bool can_buy_here() const;

    void use_card(const BagSpot& card);
    void search(int64_t page = 1);
    void buy(const Offer& offer, int64_t n);

    Event<> changed;
    Event<> opened;  // a card was accepted

private:
    void ask();
    void take_card(const Value& m);
    void take_wait(const Value& m);
    void take_count(const Value& m);
    void take_offer(const Value& m);
    void take_bought(const Value& m);
    void end(std::string message);

    GameHost& _game;
    bool _unlocked = false, _busy = false;
    int _searches = 0;          // so that the patience with one doesn't end the next
    bool _tries_again = false;  // once, when the server is in no hurry
    int64_t _total = 0;
    std::vector<Offer> _offers;
    std::string _message;
    Life _life;
};

}  // namespace velkor
