// The own stall: the character stays where it stands, and others buy what it has laid out. The server keeps the stall
// and moves things and money; this is what it said, and the way there.
//
//     stall.set_up(card);                                      // the card of the bag that makes a stall
//     deeds.start("add", [&] { return stall.add(); });         // asks for a thing, its price and how many
//     for (const auto& [slot, good] : stall.goods()) ...
//     co_await stall.open();
//
// A good is a piece and not a cell: whatever has gone, or lies elsewhere by now, isn't sold at its price. What wasn't
// sold waits for the next time, until another character comes.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "play/market/stall_goods.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

class OwnStall {
public:
    explicit OwnStall(GameHost& game);
    OwnStall(const OwnStall&) = delete;
    OwnStall& operator=(const OwnStall&) = delete;

    struct Good {
        BagSpot piece;
        BagCell cell;  // where the server took it from
        int64_t price = 0, number = 0;

        OwnedItem item() const;  // as many as are for sale
    };
    const std::map<StallSlot, Good>& goods() const { return _goods; }
    bool is_open() const { return _is_open; }
    // Also while it opens.
    bool may_change() const { return !_is_open && !_opens; }
    bool is_offered(BagCell cell) const;

    // What others read over the character's head.
    std::string title() const;
    void set_title(std::string title);

    void set_up(const BagSpot& card);
    Task<> add();
    Task<> remove(StallSlot slot);
    Task<> open();
    Task<> close();

    Event<> changed;

private:
    void take_title(const Value& m);
    void take_good(const Value& m);
    void take_sale(const Value& m);
    void take_opening(const Value& m);
    void end();
    void forget();
    void put_by();

    void send_title();
    Task<BagSpot> choose();
    Task<std::optional<Good>> ask_for_price(BagSpot piece);
    void offer(Good good);
    Task<> wait_for_answers();
    Task<> lay_out_and_open();
    void take_back_what_moved();
    void say_gone(const BagSpot& piece);
    void keep_still(bool still);

    GameHost& _game;
    BagSpot _card;
    std::optional<std::string> _title;  // none before the player wrote one
    bool _title_is_new = false;         // the server doesn't know it
    std::map<StallSlot, Good> _goods;
    std::vector<Good> _offers;  // sent, and not answered yet
    bool _is_open = false, _opens = false;
    Event<> _answered;
    Life _life;
};

}  // namespace velkor
