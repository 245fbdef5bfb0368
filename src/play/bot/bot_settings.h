// How the bot plays. All of it is the player's choice, kept in a file of his device.
//
//     BotSettings s;
//     s.load();
//     s.radius = 200;
//     s.save();
#pragma once

#include "engine/base/value.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

struct BotSettings {
    // For HP, MP and SP: drinks what lies in a potion slot once less than so many percent are left.
    struct Potion {
        bool on;
        int pct, slot;
    };
    std::array<Potion, 3> pot{{{true, 50, 0}, {true, 30, 1}, {false, 30, 2}}};

    bool pick_item = true, pick_money = true;
    bool pick_q = true;  // boxes with a surprise, whatever becomes of other items...
    bool qlock = false;  // ... and nobody takes one of them, not even the player himself
    // The groups of those that stay on the ground. It isn't in the file before the player chose.
    std::vector<std::string> q_off{"bomb", "mob"};
    bool q_chosen = false;

    bool hunt = true;
    int radius = 150;               // around the place where it began
    bool home = true;               // it waits there for monsters
    bool no_melee = false;          // only skills
    std::vector<std::string> mobs;  // names; none means all

    bool skills = true;
    int atk_tab = 0;      // the page of skills for attacks...
    int atk_mask = 1023;  // ... and which of its ten
    // What it keeps up: page * 10 + place.
    struct Buff {
        bool on;
        int slot;
    };
    std::array<Buff, 3> buffs{{{false, 9}, {false, 8}, {false, 7}}};
    int buff_sec = 120;

    int hours = 0;  // then it stops; 0 is never
    enum AfterDeath { STOP, AT_THE_START, WITH_AN_ITEM };
    int death = AT_THE_START;
    int death_cap = 2;  // in DEATH_CAPS
    static constexpr std::array DEATH_CAPS{3, 5, 10, 0};
    // When another player attacks.
    enum WhenAttacked { HUNT_ON, STOP_HUNTING, GO_TO_TOWN };
    int pvp = STOP_HUNTING;

    bool keep_on = true;  // the screen
    bool saver = true;    // a dark one once nobody has touched it for a while

    // Whether the player has chosen anything yet, or started the bot.
    static bool exist();
    // What the file lacks, or what makes no sense in it, is as above.
    void load();
    void save() const;

private:
    void read(const Value& file);
    Record _file;  // with what other versions keep in it
};

}  // namespace velkor
