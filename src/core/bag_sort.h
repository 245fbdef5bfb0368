// Sorts the bag. The client works out who goes where, the server agrees, and then the same moves are made here: with
// what the bag holds by that time, so that nothing is lost that came or went meanwhile.
//
//     bag_sort.sort();                                            // the button; it says by itself how it went
//
// Until the answer comes nobody here knows where anything lies: the server may have sorted already. No command that
// names a cell leaves meanwhile, whoever sends it. When none comes, or something was found that lay in the way, only
// the server can tell. It tells the whole bag to those who enter: so the game comes back on a new line.
#pragma once

#include "core/bag.h"

#include <optional>
#include <string>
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

    using Moves = std::vector<std::pair<int, int>>;  // from a cell to another, by their index
    struct Plan {
        Moves moves;
        bool pile = false;  // some stacks can be put together
    };
    // How the bag would be sorted now.
    Plan plan() const;

private:
    struct Request {
        Moves moves;
        bool is_trial = false;  // it moves nothing, and only shows whether the server answers
    };

    Task<> wait_for_answer();
    Task<> read_anew(std::string why);
    std::optional<Request> take_request();
    void finish(const Value& m);
    void fail();
    bool holds_back(const Value& command) const;

    Bag& _bag;
    Notices& _notices;
    std::optional<Request> _request;  // that the server hasn't answered
    bool _was_silent = false;         // the last time
    Life _waiting;                    // for its answer
    Life _life;
};

}  // namespace velkor
