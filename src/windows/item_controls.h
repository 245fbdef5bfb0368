// What windows about items are written with.
//
//     add_item_head(card, cell, "ราคา 1,250");
//     add_item_tips(card, game, item);
//     grid.add(item_btn(cell, name, "Lv.20", chosen, [this] { choose(); }));
//     add_quantity(card, _count, most, [this](int64_t n) { _count = n; });
//     add_swatches(card, colors, _chosen, [this](int i) { _chosen = i; });
#pragma once

#include "engine/ui/containers.h"
#include "items/item.h"
#include "items/item_grid.h"
#include "items/item_tips.h"
#include "style/ui_kit.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

struct GameHost;

ItemCell cell_of(const OwnedItem& item);
// With " +7" when it was upgraded.
std::string item_title(const OwnedItem& item);

// Its picture, its name in the colour of its rank, how many, and a line below.
void add_item_head(Control& to, const ItemCell& item, std::string about = {});
void add_item_head(Control& to, const OwnedItem& item, std::string about = {});

// All that a player may want to know about it: see items/item_tips.h.
void add_item_tips(Control& to, GameHost& game, const OwnedItem& item, std::optional<ItemPrice> price = {});

// To choose an item from a grid.
Own<Button> item_btn(const ItemCell& item, std::string text, std::string about, bool on, std::function<void()> pressed);

// −10 −1 +1 +10, and all with `most`. The number stands between them; at least 1.
void add_quantity(Control& to, int64_t count, int64_t most, std::function<void(int64_t)> changed);

// As large as a thumb; the chosen one has a ring.
void add_swatches(Control& to, const std::vector<Color>& colors, int chosen, std::function<void(int)> changed);

}  // namespace velkor
