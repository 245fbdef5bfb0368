// All icons of the game: what is in a bag, and what one can do. Each is drawn by a function of its own, 100 wide and
// high, in the order in which they lie on their sheet.
#pragma once

#include "assets/icons/relief.h"

#include <functional>
#include <vector>

namespace assets {

using Draw = std::function<void(Relief& icon)>;
using Row = std::vector<Draw>;

// ---- data/itemicon/gear.webp
Row large_weapons();
Row small_weapons();
Row clothes();
Row trinkets();
// Clothes as those wear them for whom they are cut differently, see data/pc/cuticon.json.
Row cuts();
// ---- data/itemicon/goods.webp
Row supplies();
Row finds();
Row companions();
Row scooter_parts();
Row brews();
Row surprises();
// ---- data/itemicon/cards.webp
std::vector<Row> cards();

// ---- ui/skillicon/skills.webp, a row for each class, and one for pets
std::vector<Row> skills();
Row pet_skills();

}  // namespace assets
