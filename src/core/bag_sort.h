// Sorts the bag. The client works out who goes where, the server agrees, and then the same moves are made here: with
// what the bag holds by that time, so that nothing is lost that came or went meanwhile.
//
//     bag_sort.sort();                                            // the button; it says by itself how it went
//
// Until the server has answered, or has come further without an answer, no command that names a cell leaves, whoever
// sends it: it may have sorted already.
#pragma once

#include "core/bag.h"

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

    using Moves = std::vector<std::pair<int, int>>;  // from a cell to another, by their index
    struct Plan {
        Moves moves;
        bool pile = false;  // some stacks can be put together
    };
    // How the bag would be sorted now.
    Plan plan() const;

private:
    Task<> wait_for_answer();
    std::optional<Moves> stop_waiting();
    void finish(const Value& m);
    bool holds_back(const Value& command) const;

    Bag& _bag;
    Notices& _notices;
    std::optional<Moves> _moves;  // that the server hasn't answered
    Life _waiting;                // for its answer
    Life _life;
};

}  // namespace velkor
