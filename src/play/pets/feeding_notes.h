// What automatic feeding remembers on this device: how the player wants it, what each food was seen to do, and which
// meals there were.
//
//     FeedingNotes notes;
//     notes.load();
//     notes.pct = 40;
//     notes.save();
#pragma once

#include "core/bag_cell.h"
#include "engine/base/value.h"
#include "items/id.h"

#include <deque>
#include <optional>
#include <string>

namespace velkor {

using namespace engine;

struct FeedingNotes {
    bool on = false;
    int pct = 30;    // it is hungry below
    int target = 2;  // where a series of meals ends, see PetAuto::TARGETS
    Id food;         // the only one to use, or none
    bool waste = true;
    bool limited = true;    // what will expire goes first
    bool card_feed = true;  // in its card, when it is too hungry to come out ...
    bool recall = true;     // ... and then call it
    int warn = 3;           // when so many portions are left; 0 is never
    bool notify = true;
    struct Card {
        BagCell cell;
        Id kind;
    };
    std::optional<Card> card;  // where the bag holds several

    Record learned;  // percent of a portion, by food

    struct Meal {
        double time = 0;     // seconds since 1970
        std::string food;    // its name
        double before = -1;  // in percent; -1 when nobody knows
        double after = 0;
        std::string how;  // "auto", "card" or "manual"
    };
    static constexpr size_t MOST_MEALS = 40;
    std::deque<Meal> log;  // the newest first

    struct Day {
        std::string date;
        int64_t meals = 0;
        Record used;  // portions by food
    };
    // Today's.
    Day& day();

    void load();
    void save() const;

private:
    Day _day;
};

}  // namespace velkor
