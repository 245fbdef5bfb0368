// Sorts the bag. The client works out who goes where, the server agrees, and then the same moves are made here: with
// what the bag holds by that time, so that nothing is lost that came or went meanwhile.
//
//     bag_sort.sort();                                            // the button; it says by itself how it went
//
// Until the answer comes nobody here knows where anything lies: the server may have sorted already. No command that
// names a cell leaves meanwhile, whoever sends it. When none comes, or something was found that lay in the way, only
// the server can tell. It tells the whole bag to those who enter, so the game has to come back on a new line; when, is
// for the player to say (play/attention/closed_bag.cpp). Until then the bag stays closed, and a late answer still opens
// it.
//
//     if (bag_sort.is_open_to_bot()) net().send({{"c", "drug"}, ...});    // whatever acts without the player
#pragma once

#include "core/bag.h"

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

namespace velkor {

class BagSort {
public:
    BagSort(Dispatcher& dispatcher, Bag& bag, Notices& notices);
    ~BagSort();
    BagSort(const BagSort&) = delete;
    BagSort& operator=(const BagSort&) = delete;

    void sort();

    // On a new line, where the server tells the bag anew.
    void come_back();
    Event<> lost;           // where things lie
    Event<> missed;         // the player wants something of the bag all the same
    Event<> missed_by_bot;  // nobody else does
    Event<> known;          // again

    // What acts by itself asks this first, so that the player hears nothing of what he hasn't wanted.
    bool is_open_to_bot();

    using Moves = std::vector<std::pair<int, int>>;  // from a cell to another, by their index
    struct Plan {
        Moves moves;
        bool pile = false;  // some stacks can be put together
    };
    // How the bag would be sorted now.
    Plan plan() const;

private:
    enum class State : uint8_t {
        TRIAL,  // it moves nothing, and only shows whether the server answers
        ASKED,
        // Nobody here knows where things lie ...
        UNANSWERED,
        MIXED_UP,      // ... though the server has answered
        ON_A_NEW_LINE  // and is about to tell
    };
    struct Request {
        Moves moves;
        State state;
    };

    Task<> wait_for_answer();
    bool is_closed() const { return _request && _request->state != State::TRIAL; }
    bool is_lost() const { return _request && _request->state >= State::UNANSWERED; }
    void lose(State state);
    std::optional<Request> take_request();
    void finish(const Value& m);
    void fail();
    bool holds_back(const Value& command);

    Bag& _bag;
    Notices& _notices;
    std::optional<Request> _request;  // that the server hasn't answered
    bool _was_silent = false;         // the last time
    Life _waiting;                    // for its answer
    Life _life;
};

}  // namespace velkor
