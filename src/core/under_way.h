// Things that were sent to another place, until the server has moved them. Whoever taps one again meanwhile means it
// only once.
//
//     if (_under_way.begin("bag " + cell.key())) net().send(...);
#pragma once

#include "core/bag_cell.h"
#include "engine/base/time.h"
#include "items/item.h"

#include <map>
#include <string>

namespace velkor {

class UnderWay {
public:
    // False when it is on its way already. After two seconds it can be sent again.
    bool begin(const std::string& what) {
        constexpr double PATIENCE = 2;
        std::erase_if(_until, [](const auto& one) { return one.second <= engine::now(); });
        return _until.emplace(what, engine::now() + PATIENCE).second;
    }
    // It has gone, or something else lies there.
    void end(const std::string& what) { _until.erase(what); }
    void forget() { _until.clear(); }

private:
    std::map<std::string, double> _until;
};

// Whether all of it still lies there, and nothing else.
inline bool has_stayed(const std::map<BagCell, OwnedItem>& items, BagCell cell, const OwnedItem& item) {
    auto there = items.find(cell);
    return there != items.end() && there->second.is_piece(item) && there->second.n == item.n;
}

}  // namespace velkor
