// All that flashes and flies in the sample world. Names are those by which tables and the program ask for them.
#pragma once

#include "assets/effects/show.h"

namespace assets {

// ---- data/fx/efftex, data/fx/effmesh
void make_shapes(const Folder& folder);   // white on nothing; effects give them their colours
void make_sheets(const Folder& folder);   // smoke and lightning, frame by frame
void make_emblems(const Folder& folder);  // what strengthens somebody, in its own colours
void make_flyers(const Folder& folder);   // models of what is shot and thrown

// ---- data/fx/eff
void make_hits(const Folder& folder);
void make_strikes(const Folder& folder);    // around the one who strikes
void make_shots(const Folder& folder);      // what flies, and what it does where it arrives
void make_blessings(const Folder& folder);  // what strengthens
void make_events(const Folder& folder);     // levels, quests, crafts
void make_marks(const Folder& folder);      // without end: gates, targets, illnesses, dear things

}  // namespace assets
