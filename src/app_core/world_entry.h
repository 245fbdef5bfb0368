// The way from the own character's record into the world, and out of it again.
#pragma once

#include "app_core/current_world.h"

namespace velkor {

class OwnCharacter;
class Screens;
class Tables;

class WorldEntry {
public:
    WorldEntry(CurrentWorld& now, const OwnCharacter& own_character, const Tables& tables, Screens& screens);

    // For the map in the own character's record.
    void enter_world();
    void leave_world();

private:
    CurrentWorld& _now;
    const OwnCharacter& _own_character;
    const Tables& _tables;
    Screens& _screens;
};

}  // namespace velkor
