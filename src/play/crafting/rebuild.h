// New random options for a piece of equipment, for a card and money each time. Another card can keep some of them, and
// the last throw can be taken back. All that counts is decided by the server; this is what it has said so far.
//
//     auto& rebuild = game.part<Rebuild>();
//     rebuild.open(card);                                      // `shown` once the server has taken the card
//     rebuild.put(piece);
//     co_await rebuild.roll();
//     rebuild.close();
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "items/item.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor {

class Rebuild {
public:
    using Options = std::vector<OwnedItem::Random>;

    explicit Rebuild(GameHost& game);
    Rebuild(const Rebuild&) = delete;
    Rebuild& operator=(const Rebuild&) = delete;

    bool is_open() const { return _state.is_open; }
    void open(const BagSpot& card);
    void close();

    // ---- the piece
    // Equipment with random options, and some that may get its first ones.
    static bool can_change(const OwnedItem& item);
    Task<> put(BagSpot piece);
    void take_out();
    // None when nothing lies there.
    OwnedItem piece() const { return lying(_state.item); }
    int64_t cost() const { return _state.cost; }
    // How many throws are left in the bag.
    int64_t cards() const;
    bool can_pay() const;

    // ---- what chance gave it
    const Options& before() const { return _state.before; }
    Options current() const;
    static std::string written(const OwnedItem::Random& option);
    // Says it when too few options are locked.
    Task<> roll();
    bool can_go_back() const { return _state.last || _state.can_go_back; }
    void go_back();

    // ---- the card that keeps some
    OwnedItem stamp() const { return lying(_state.stamp); }
    // The piece or that card.
    bool holds(BagCell cell) const;
    void put_stamp();
    void take_stamp();
    size_t most_locks() const;
    const std::set<int>& locks() const { return _state.locks; }
    void lock_or_unlock(int option);

    Event<> shown, changed, ended;

private:
    // Its fields are what one window's visit knows.
    struct State {
        bool is_open = false, is_busy = false, can_go_back = false;
        BagSpot item, stamp;
        int64_t cost = 0;
        Options before;
        std::optional<Options> last;    // of the last throw, when the server sent them
        std::optional<Options> rolled;  // what is being thrown anew
        std::set<int> locks;
        size_t kept = 0;  // locks of the last throw
    };

    OwnedItem lying(const BagSpot& spot) const;
    void take_card_answer(const Value& m);
    void take_move(const Value& m);
    void take_cost(const Value& m);
    void take_result(const Value& m);
    void tell_options(const Options& options);
    void end();

    GameHost& _game;
    State _state;
    Event<> _answered;
    Life _life;
};

}  // namespace velkor
