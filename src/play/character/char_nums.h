// What the own character's level, stats, clothes and skills come to: its attack, defence and the like. The server
// calculates with numbers of its own; these are for the eye.
//
//     if (std::optional<CharNums::Numbers> n = CharNums::nums(me, learned)) add_fact(card, "ป้องกัน", n->def);
//     for (const CharNums::SetLine& line : CharNums::set_lines(me)) ...
//
// `me` and `learned` are those of OwnCharacter. Weapons and vehicle count only while they are in use: the second set
// of weapons and the vehicle never do.
#pragma once

#include "items/item.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

class CharNums {
public:
    enum Stat { POW, STR, SPI, DEX, LUCK, STA, STAT_COUNT };
    using Stats = std::array<int64_t, STAT_COUNT>;

    // ---- the class
    // The number of its bit.
    static int ci_of(const Record& me);
    // What everyone of the class has at this level.
    static Stats stat_base(const Record& me);

    // ---- what is worn
    // By its options, by chance and by sets.
    static Stats item_stat_bonus(const Record& me);
    // Different pieces of each set, in the order in which the sets were first put on.
    using SetCount = std::vector<std::pair<std::string, std::vector<Id>>>;
    static SetCount set_count(const Record& me);
    // The sum for each kind of bonus.
    static std::map<int, double> set_bonus(const Record& me);
    struct SetLine {
        std::string text;
        std::optional<bool> reached;  // none for the name of a set
    };
    static std::vector<SetLine> set_lines(const Record& me);

    // ---- passive skills, as far as the weapons in the hands suit them
    struct Passive {
        int64_t dmg = 0, def = 0, hit = 0, avo = 0, res = 0;
        int64_t pa = 0, sa = 0, ma = 0;     // near, far, magic
        double dmg_rate = 0, def_rate = 0;  // parts of the whole
        std::vector<std::string> list;      // their keys
    };
    static Passive sk_fx(const Record& me, const Record& learned, int class_index);

    // ---- all together
    struct Numbers {
        int64_t min = 0, max = 0, def = 1;
        int64_t hit = 0, avoid = 0;
        int64_t pa = 0, sa = 0, ma = 0;
        Resistances res{};
        Stats own{};                  // without what is worn
        std::vector<std::string> fx;  // passive skills that count
    };
    // None without the table of the classes.
    static std::optional<Numbers> nums(const Record& me, const Record& learned);
};

// Those that count, in the order of the record.
std::vector<std::pair<Slot, OwnedItem>> counted_items(const Record& me);

}  // namespace velkor
