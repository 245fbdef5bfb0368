// Sorts the bag. The client works out who goes where, the server agrees, and then the same moves are made here: with
// what the bag holds by that time, so that nothing is lost that came or went meanwhile.
//
//     bag_sort.sort();                                            // the button; it says by itself how it went
//
// Until the answer comes nobody here knows where anything lies: the server may have sorted already. No command that
// names a cell leaves meanwhile, whoever sends it.
#pragma once

#include "core/bag.h"

#include <deque>

namespace velkor {

class BagSort {
public:
    BagSort(Dispatcher& dispatcher, Bag& bag, Notices& notices);
    ~BagSort();
    BagSort(const BagSort&) = delete;
    BagSort& operator=(const BagSort&) = delete;

    void sort();
    // The server was asked and may still answer in time.
    bool asked() const;

    struct Plan {
        std::vector<std::pair<int, int>> moves;  // from a cell to another, by their index
        bool pile = false;                       // some stacks can be put together
    };
    // How the bag would be sorted now.
    Plan plan() const;

private:
    struct Request {
        std::vector<std::pair<int, int>> moves;
        double sent;
    };

    bool holds_back(const Value& command);
    void forget_old();
    void finish(const Value& m);
    void fail();
    Task<> lose_patience(double sent);

    Bag& _bag;
    Notices& _notices;
    std::deque<Request> _requests;  // that the server hasn't answered, oldest first
    Life _life;
};

}  // namespace velkor
