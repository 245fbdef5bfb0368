/*
 * Leads into the world by way of the loading page, and announces the way out.
 */
#include "app_core/world_entry.h"

#include "app_core/ld_screen.h"
#include "app_core/own_character.h"
#include "app_core/screens.h"
#include "app_core/tables.h"

namespace velkor {

WorldEntry::WorldEntry(CurrentWorld& now, const OwnCharacter& own_character, const Tables& tables, Screens& screens)
    : _now(now), _own_character(own_character), _tables(tables), _screens(screens) {}

void WorldEntry::enter_world() {
    _screens.show(Screen::LOADING);
    _screens.ldscr->begin(_tables.map_for(Id::from(at(_own_character.me, "map"))));
}

void WorldEntry::leave_world() {
    // Cleared first, so that whatever left() sets off already finds the player out of the world.
    _now.in_world = false;
    _now.left();
}

}  // namespace velkor
