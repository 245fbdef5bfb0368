// Skills that count without being used, as long as the right weapons are in the hands.
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "items/worn_item.h"
#include "play/character/char_nums.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

// Some weapons are of another kind in the hands of each class. By its number: what the kinds 22, 23 and 24 mean.
constexpr int FIRST_OF_CLASS = 22;
// A class number outside the table reads this row, so the kind stays what it was: 23 gives 23.
constexpr std::array<int, 3> SAME{22, 23, 24};
constexpr std::array<std::array<int, 3>, 20> WPN_CONV{{
    {6, 6, 6},    {2, 1, 1},    {7, 7, 7}, {4, 4, 4},   {15, 15, 15}, {15, 15, 15}, {6, 6, 6},
    {2, 1, 1},    {7, 7, 7},    {4, 4, 4}, {10, 9, 11}, {10, 9, 11},  {12, 13, 14}, {12, 13, 14},
    {18, 17, 16}, {18, 17, 16}, {0, 0, 0}, {0, 0, 0},   {20, 19, 21}, {20, 19, 21},
}};

// Kinds of weapons that meet each need of a skill.
const std::vector<std::vector<int>> SK_ATT{{0},  {1},  {2},  {1, 2}, {3},         {4},      {5},  {6},  {7},
                                           {8},  {9},  {10}, {11},   {9, 10, 11}, {10, 11}, {12}, {13}, {14},
                                           {15}, {16}, {17}, {18},   {19},        {20},     {21}};
// One past the last index of SK_ATT, which runs from 0 to 24. A skill that names no need for a
// hand reads as this number too.
constexpr int64_t NO_NEED = 25;

// Kinds outside 22 to 24 are returned as they are; the others are looked up by class. For class
// 10, kind 23 gives column 1 of {10, 9, 11}, which is 9. A negative class number becomes a huge
// size_t and so falls to SAME.
int attack_kind(Id weapon, int class_index) {
    int kind = item_db().get_def(weapon).att;
    int of_class = kind - FIRST_OF_CLASS;
    if (of_class < 0 || of_class >= int(SAME.size())) {
        return kind;
    }
    return (size_t(class_index) < WPN_CONV.size() ? WPN_CONV[size_t(class_index)] : SAME)[size_t(of_class)];
}

// The need is an index into SK_ATT and not itself a kind: need 3 accepts kinds 1 and 2, need 13
// accepts 9, 10 and 11. A number outside the table is not met.
bool is_met(const Value& skill, std::string_view which, Id weapon, int class_index) {
    constexpr int HEAVY = 15;
    int64_t need = integer(skill, which, NO_NEED);
    if (need == NO_NEED) {
        return true;
    }
    // With a need set, an empty hand fails before any kind is looked up.
    if (!weapon) {
        return false;
    }
    int kind = attack_kind(weapon, class_index);
    // For a skill marked "hw", a weapon of kind 15 meets whatever need the hand has, so this must
    // come before the table is asked.
    if (kind == HEAVY && (truth(skill, "hw") || integer(skill, "hw") != 0)) {
        return true;
    }
    return need >= 0 && size_t(need) < SK_ATT.size() && std::ranges::count(SK_ATT[size_t(need)], kind) > 0;
}

// Both hands must agree, each by its own field. A skill with only "ri" set puts no condition on
// the left hand.
bool wpn_ok(const Record& me, const Value& skill, int class_index) {
    Worn worn = Worn::from(at(me, "puton"));
    return is_met(skill, "li", worn[Slot::LEFT_HAND], class_index) &&
           is_met(skill, "ri", worn[Slot::RIGHT_HAND], class_index);
}

// Beyond its last level a skill stays as good as it was.
double at_level(const List& values, int64_t level) {
    if (values.empty()) {
        return 0;
    }
    // With three values, level 5 reads index 2 and level -1 reads index 0. The empty list has to
    // be caught above, as size() - 1 would wrap around.
    return as_real(values[std::min(size_t(std::max<int64_t>(0, level)), values.size() - 1)]);
}

using Passive = CharNums::Passive;
using Sum = int64_t Passive::*;

// By the kind of the main effect, and by those of further ones.
const std::map<int64_t, Sum> MAIN{{6, &Passive::def}, {12, &Passive::def}, {8, &Passive::hit},
                                  {9, &Passive::avo}, {11, &Passive::dmg}, {13, &Passive::pa},
                                  {14, &Passive::sa}, {15, &Passive::ma},  {30, &Passive::res}};
const std::map<int64_t, Sum> FURTHER{{1, &Passive::hit}, {2, &Passive::avo}, {3, &Passive::dmg}, {4, &Passive::def},
                                     {11, &Passive::pa}, {12, &Passive::sa}, {13, &Passive::ma}, {17, &Passive::res}};
constexpr int64_t ATTACK_RATE = 9, DEFENCE_RATE = 10;

// A kind that the map doesn't hold adds nothing. Each value is cut to a whole number before it is
// added, so 2.9 counts as 2, and two of them make 4. The clamp keeps the value within what int64_t
// can hold, as the cast would be undefined beyond it.
void add(Passive& sums, const std::map<int64_t, Sum>& kinds, int64_t kind, double value) {
    if (auto sum = kinds.find(kind); sum != kinds.end()) {
        constexpr double MOST = 1e12;
        sums.*sum->second += int64_t(std::clamp(value, -MOST, MOST));
    }
}

}  // namespace

CharNums::Passive CharNums::sk_fx(const Record& me, const Record& learned, int class_index) {
    constexpr int64_t PASSIVE = 1, NONE = -1;
    Passive sums;
    for (const auto& [key, known] : learned) {
        const Value& skill = at(tables().record("data/skillfx.json"), key);
        if (integer(skill, "r") != PASSIVE || !wpn_ok(me, skill, class_index)) {
            continue;
        }
        int64_t level = as_integer(known);
        // The key is listed as soon as the skill counts, even if none of its effects has a place
        // in the sums.
        sums.list.emplace_back(key);
        // Without a "bt" the kind is -1, which MAIN doesn't hold, so the main effect adds nothing.
        add(sums, MAIN, integer(skill, "bt", NONE), at_level(list(skill, "v"), level));
        for (const Value& further : list(skill, "ad")) {
            int64_t kind = as_integer(at(further, size_t(0)));
            double value = at_level(as_list(at(further, 1)), level);
            add(sums, FURTHER, kind, value);
            // Kinds 9 and 10 are not in FURTHER, so the call above passes over them and they count
            // only here, in the two rates.
            sums.dmg_rate += kind == ATTACK_RATE ? value : 0;
            sums.def_rate += kind == DEFENCE_RATE ? value : 0;
        }
    }
    return sums;
}

}  // namespace velkor
