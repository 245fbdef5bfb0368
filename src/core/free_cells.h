// Finds free cells for things that are on their way into a bag, a locker or a trade. A cell that it has named stays
// reserved until something lies there or two seconds have passed, so five quick taps go to five cells.
//
//     std::optional<BagCell> to = _free.next(4, [this](BagCell cell) { return _items.contains(cell.key()); });
//     if (!to) return say("คลังช่องนี้เต็มแล้ว");
//
// The bag has its own: `bag.free_cell()`.
#pragma once

#include "core/bag_cell.h"

#include <functional>
#include <map>

namespace velkor {

class FreeCells {
public:
    // Row by row, in the first so many. `holds` says whether something lies in a cell.
    std::optional<BagCell> next(int rows, const std::function<bool(BagCell)>& holds);
    // What was on its way won't come.
    void forget() { _reserved.clear(); }

private:
    std::map<BagCell, double> _reserved;  // until when
};

}  // namespace velkor
