// Cards that the player uses up, and what the server says to that.
//
//     auto& orders = game.part<CardOrders>();
//     orders.lay("cleanser", card, garment);                        // on another piece of the bag
//     orders.use("school", card, {{"school", 1}});                  // by itself
//
// The pieces are those that the player saw when he chose: nothing is sent when one of them is gone, wherever another
// may lie now. A success is seen at once in the bag, on the piece that the answer is about.
#pragma once

#include "core/answers.h"
#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/listed.h"
#include "engine/base/value.h"

#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

class CardOrders {
public:
    explicit CardOrders(GameHost& game);
    CardOrders(const CardOrders&) = delete;
    CardOrders& operator=(const CardOrders&) = delete;

    // False when nothing was sent: something of it isn't in the bag any more, or the card's last use is on its way.
    bool lay(std::string_view op, const BagSpot& card, const BagSpot& piece, const Record& more = {});
    bool use(std::string_view op, const BagSpot& card, const Record& more = {});
    // For a card that says in its own way where things lie.
    bool send(std::string_view op, const BagSpot& card, Record command, const BagSpot& piece = {});

private:
    struct Order {
        Record command;
        BagSpot piece;
        double sent = 0;
        bool answered = false;
    };

    void take(const Value& m);
    std::optional<Order> order_of(std::string_view kind);
    void change_piece(const Order& order);
    void change_school(const Order& order);
    static Task<> know_rent(GameHost& game, BagSpot garment, Value stats);
    bool missing();

    GameHost& _game;
    std::deque<Order> _orders;  // all of one kind
    Life _life;
};

// For cards that aren't laid on anything and whose answers are heard by those who use them. False when nothing was
// sent, as above.
bool send_card(GameHost& game, std::string_view op, const BagSpot& card, const Record& more = {});

// Where such an answer only has to be said:
//
//     const CardAnswer SAID{"taxi", CALLED};
class CardAnswer : public Listed<CardAnswer> {
public:
    CardAnswer(const char* to, Answers how) : op(to), answers(how) {}

    const char* const op;
    const Answers answers;
};

}  // namespace velkor
