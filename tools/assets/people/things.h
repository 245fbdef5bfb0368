// What fits everybody: hats, weapons, wings, the board.
#pragma once

#include "assets/people/parts.h"

namespace assets {

void make_hats(const Folder& folder);
void make_weapons(const Folder& folder);
void make_wings(const Folder& folder);
void make_board(const Folder& folder);

}  // namespace assets
