#include "green.h"
#include "world/actors.h"
#include "world/drops.h"

#include <random>

namespace velkor {
namespace {

constexpr std::string_view TYPES[] = {
    "pc",       "crow",       "goto",      "cmove",     "jump",      "out",        "pcputon",    "pcPutUpd",
    "myputon",  "pmOpenBrd",  "drop",      "petMe",     "petAny",    "petGoto",    "petStop",    "petGone",
    "petFull",  "petFact",    "petLook",   "petFoodFb", "petAcc",    "attack",     "cattack",    "petFactOff",
    "skillfb",  "skillbrd",   "cskill",    "mydmg",     "dmg",       "cdmg",       "chp",        "action",
    "hp",       "vehicleBrd", "vehicleFb", "myavoid",   "resurrect", "weather",    "pmCloseBrd", "blow",
    "blowCure", "pushpull",   "mygoto",    "avoid",     "cavoid",    "skillDelay", "skillhold",  "skillholdRs"};
constexpr std::string_view FIELDS[] = {
    "gaea",   "gid",     "guid",  "id",    "cid",   "ids",    "pos",   "tar",   "dir",   "hp",   "act",   "kind",
    "amount", "cls",     "name",  "owner", "petId", "flag",   "skin",  "style", "f",     "slot", "suit",  "item",
    "puton",  "color",   "rel",   "fb",    "full",  "action", "tid",   "crow",  "tcrow", "dmg",  "scale", "on",
    "type",   "moveMap", "title", "blow",  "age",   "v1",     "speed", "inc",   "skill", "lv",   "reset"};

// What no honest server would send, and now and then what one would.
class OddMessages {
    template <class Things>
    const auto& one_of(const Things& things) {
        return things[_dice() % std::size(things)];
    }

public:
    Value message() {
        Record m{{"t", Value(one_of(TYPES))}};
        for (std::string_view field : FIELDS) {
            if (_dice() % 3) {
                m[field] = one_of(_values);
            }
        }
        return m;
    }

private:
    std::mt19937 _dice{7};
    const List _values{nullptr,
                       0,
                       1,
                       2,
                       -1,
                       INT64_MAX,
                       INT64_MIN,
                       4294967295,
                       1e300,
                       -0.5,
                       true,
                       "",
                       "money",
                       "\xff\xfe",
                       std::string(48, '0'),
                       std::string(48, 'f'),
                       List(),
                       Record(),
                       {64, 2},
                       {0, 1},
                       {26, 6},
                       {10, 0, 10},
                       {1e300, -1e300, "x"},
                       {{0, 1}, {2, 1}, {3, 1}, {5, 1}, {5, -1}, 7, {}},
                       {{{"i", 1}, {"id", {26, 6}}}, {{"i", 1e300}}}};
};

using OddMessagesTest = GreenTest;

TEST_F(OddMessagesTest, NothingBreaksTheWorld) {
    OddMessages odd;
    size_t most = 0;
    for (int i = 0; i < 6000; ++i) {
        world.on_event(odd.message());
        if (i % 20 == 0) {
            pass(0.05);
        }
        most = std::max(most, world.actors.crows.all().size() + world.actors.pets.all().size());
    }
    EXPECT_GT(most, 2u) << "some were believed";
    EXPECT_TRUE(std::isfinite(length(player().position())));
    for (const Roster* roster : {&world.actors.pcs, &world.actors.crows, &world.actors.pets}) {
        EXPECT_LT(roster->all().size(), 30u) << "there are no more numbers than that";
    }
    EXPECT_LT(world.drops.drops.size(), 30u);
}

}  // namespace
}  // namespace velkor
