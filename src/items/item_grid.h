// Cells with items in them: a bag, a shop, a locker. It scrolls, and says which cell was tapped.
//
//     auto& bag = window.add<ItemGrid>();
//     bag.name = "bag";                       // keeps its place when the window is built anew
//     bag.set_cells(cells, chosen);
//     bag.tapped.connect(life, [this](int i) { choose(i); });
//     bag.double_tapped.connect(life, [this](int i) { use(i); });
#pragma once

#include "engine/ui/scroll.h"
#include "items/id.h"

#include <string>
#include <vector>

namespace velkor {

struct ItemCell {
    Id id;             // none: an empty slot
    int g = 0;         // how often it was upgraded
    int64_t n = 1;     // how many
    uint32_t cls = 0;  // whoever wears it; none: the own character
};

class ItemGrid : public ScrollArea {
public:
    ItemGrid();

    // The second of two taps on a cell is a double tap, and no tap.
    Event<int> tapped, double_tapped;

    // `selected` is -1 for none.
    void set_cells(std::vector<ItemCell> cells, int selected = -1);
    const std::vector<ItemCell>& cells() const;
    // Always so many, narrower ones if need be; 0 is as many as fit.
    void set_columns(int columns);
    // So many are in view at once: lower ones, if need be. 0 scrolls.
    void set_rows(int rows);
    // Where a cell lies, in pixels of the screen: for whoever points at it.
    Rect cell_on_screen(int cell) const;
    // So many cells fit into what is shown: bare frames follow the last item.
    void set_room(size_t cells);
    // Stands there when there are no cells at all.
    void set_empty_text(std::string text);

private:
    class Cells;
    Cells* _cells;
};

}  // namespace velkor
