// A trade with another player: what both have laid on the table, and how far they agree. All of it is what the server
// says; what the player does is only sent.
//
//     if (trade.is_open()) trade.put(BagSpot(bag, cell));
//     for (const auto& [cell, piece] : trade.theirs().pieces) ...
//     trade.changed.connect(life, [this] { show(); });
//
// It goes on while its window is closed.
#pragma once

#include "core/bag_spot.h"
#include "core/free_cells.h"
#include "core/game_host.h"
#include "engine/base/event.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace velkor {

class Trade {
public:
    static constexpr int ROWS = 2;  // of six cells, for each side

    explicit Trade(GameHost& game);
    Trade(const Trade&) = delete;
    Trade& operator=(const Trade&) = delete;

    struct Piece {
        OwnedItem item;
        BagSpot from;  // of one's own: where in the bag it lies
    };
    struct Side {
        std::map<BagCell, Piece> pieces;
        int64_t money = 0;
        bool is_locked = false, agrees = false;
        std::optional<BagCell> news;  // what changed last
        bool is_money_new = false;    // or that did
    };
    bool is_open() const { return _is_open; }
    const std::string& partner() const { return _partner; }
    // Whether something of the bag lies on the table, or is on its way there.
    bool offers(BagCell cell) const;
    const Side& mine() const { return _mine; }
    const Side& theirs() const { return _theirs; }

    // What the other one offered since the player locked his side, and has taken away again. From then on one may look
    // only at the button that agrees.
    struct Missing {
        std::vector<OwnedItem> pieces;
        int64_t money = 0;
        bool any() const { return money > 0 || !pieces.empty(); }
    };
    Missing missing() const { return {_missing, std::max<int64_t>(_most_money - _theirs.money, 0)}; }

    // ---- the player's wishes
    void ask(int64_t gaea, const std::string& name);
    void put(const BagSpot& piece);
    void take_back(BagCell cell);
    // At most what the player has.
    void offer_money(int64_t money);
    void lock();
    void do_without_missing();
    void agree();
    void cancel();
    // The server ends the trade of who walks away.
    void stay();

    Event<> opened, changed, ended;
    Event<> wanted;  // the player does something with it and should see it

private:
    void take_question(const Value& m);
    void take_answer(const Value& m);
    void take_piece(const Value& m);
    void take_removal(const Value& m);
    void take_money(const Value& m);
    void take_lock(const Value& m);
    void take_agreement(const Value& m);
    void finish();
    void break_off(const Value& m);

    void open(const std::string& partner);
    void reset();
    bool may_change() const { return _is_open && !_mine.is_locked; }
    Side& side_of(const Value& m);
    void miss(const Side& side, const OwnedItem& piece);
    void find_again(const Side& side, const OwnedItem& piece);
    void tell_taken_back(const Side& side, const std::string& what) const;
    // Nobody has agreed to what is new.
    void withdraw_agreements();

    GameHost& _game;
    bool _is_open = false;
    std::string _partner;
    std::string _asked_by;
    bool _may_be_done = false;  // the player has agreed, and nothing has changed since
    Side _mine, _theirs;
    std::vector<OwnedItem> _missing;
    int64_t _most_money = 0;
    // Sent and not yet confirmed, by the cell of the table.
    struct Sent {
        BagSpot piece;
        double until;  // then the player may try again
    };
    std::map<BagCell, Sent> _sent;
    FreeCells _free;
    Life _life;
};

}  // namespace velkor
