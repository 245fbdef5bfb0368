#include "play/character/char_nums.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "items/upgrade.h"
#include "items/worn_item.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

// Columns of a class's row.
enum Column : size_t {
    HIT_DEX = 3,
    AVOID_DEX,
    DEF_DEX,
    NEAR_POW,
    NEAR_DEX,
    FAR_POW,
    FAR_DEX,
    MAGIC_DEX,
    MAGIC_SPI,
    MAGIC_LUCK,
    FACTOR,       // for attack, defence, near and far attack
    FIRST = 17,   // the same four at level 1 ...
    GROWTH = 21,  // ... and what each further level adds
    STATS = 25,
    STAT_GROWTH,
};
constexpr size_t ATTACK = 0, DEFENCE = 1, NEAR = 2, FAR = 3;

// Options that chance gives to a piece.
enum Chance {
    ATTACK_RATE = 1,
    DEFENCE_RATE,
    HIT_RATE,
    AVOID_RATE,
    ALL_RESISTANCES = 16,
    MORE_ATTACK = 18,
    MORE_DEFENCE,
    MORE_HIT,
    MORE_AVOID,
};

// Whole numbers that no input can make overflow.
int64_t whole(double n) {
    constexpr double MOST = 1e15;
    return int64_t(std::clamp(n, -MOST, MOST));
}

const List& class_rows() { return list(tables().record("data/itemtxt.json"), "cc"); }

// How a class grows.
class ClassRow {
public:
    explicit ClassRow(int class_index) {
        const List& rows = class_rows();
        _row = &as_list(at(rows, size_t(class_index) < rows.size() ? size_t(class_index) : 0));
    }

    explicit operator bool() const { return !_row->empty(); }
    double operator[](size_t column) const { return as_real(at(*_row, column)); }

    double basic(size_t what, double levels) const {
        double grown = (*this)[FIRST + what] + std::floor((*this)[GROWTH + what] * levels);
        return std::floor(grown * (*this)[FACTOR + what]);
    }
    CharNums::Stats stats(double levels) const {
        CharNums::Stats stats{};
        for (size_t i = 0; i < stats.size(); ++i) {
            stats[i] =
                whole(std::floor(as_real(at(at(*_row, STATS), i)) + as_real(at(at(*_row, STAT_GROWTH), i)) * levels));
        }
        return stats;
    }
    // What the stats add to near attack, far attack and magic.
    std::array<double, 3> by_stats(const CharNums::Stats& stats) const {
        auto by = [&](CharNums::Stat stat, size_t column) { return double(stats[stat]) * (*this)[column]; };
        return {
            std::floor(by(CharNums::POW, NEAR_POW) + by(CharNums::DEX, NEAR_DEX)),
            std::floor(by(CharNums::POW, FAR_POW) + by(CharNums::DEX, FAR_DEX)),
            std::floor(by(CharNums::DEX, MAGIC_DEX) + by(CharNums::SPI, MAGIC_SPI) + by(CharNums::LUCK, MAGIC_LUCK))};
    }

private:
    const List* _row;
};

double levels_above_first(int64_t level) { return double(std::max<int64_t>(0, level - 1)); }

CharNums::Stats with_points(CharNums::Stats stats, const List& points) {
    for (size_t i = 0; i < stats.size(); ++i) {
        stats[i] += whole(as_real(at(points, i)));
    }
    return stats;
}

// ---- what is worn

struct Sums {
    double least = 0, most = 0, def = 0, hit = 0, avoid = 0;
    std::array<double, 5> res{};

    void add(const Resistances& more) {
        for (size_t i = 0; i < res.size(); ++i) {
            res[i] += more[i];
        }
    }
};

void add_item(Sums& sums, Slot slot, const OwnedItem& item, const ClassRow& row, double level) {
    const Item& kind = item_db().get_def(item.id);
    if (!kind) {
        return;
    }
    auto chance = [&item](Chance type) {
        double sum = 0;
        for (const OwnedItem::Random& option : item.ro) {
            sum += option.type == type ? option.value : 0;
        }
        return sum;
    };
    // A rate is that of what a character of this level has by itself.
    auto scaled = [&](size_t what, double rate) { return row[GROWTH + what] * level * rate / 10000; };

    bool in_hand = slot == Slot::RIGHT_HAND || slot == Slot::LEFT_HAND;
    if (in_hand && kind.dmg) {
        auto more = double(grade_add((*kind.dmg)[1], item.grade(), ATTACK_UPGRADE));
        sums.least += (*kind.dmg)[0] + more;
        sums.most += (*kind.dmg)[1] + more;
    }
    if (kind.def != 0) {
        sums.def += kind.def + (in_hand ? 0 : double(grade_add(kind.def, item.grade(), DEFENCE_UPGRADE)));
    }
    double attack = std::trunc(scaled(ATTACK, chance(ATTACK_RATE))) + chance(MORE_ATTACK);
    sums.least += attack;
    sums.most += attack;
    double defence = std::trunc(chance(MORE_DEFENCE) + scaled(DEFENCE, chance(DEFENCE_RATE)));
    sums.def += defence == 0 && chance(DEFENCE_RATE) != 0 ? 1 : defence;

    const Value& has = at(record(tables().record("data/combat.json"), "ha"), item.id.key());
    sums.hit += std::trunc(as_real(at(has, size_t(0))) + chance(HIT_RATE) / 100) + chance(MORE_HIT);
    sums.avoid += std::trunc(as_real(at(has, 1)) + chance(AVOID_RATE) / 100) + chance(MORE_AVOID);

    for (double& res : sums.res) {
        res += chance(ALL_RESISTANCES);
    }
    sums.add(item_db().options(item.id).resistances.value_or(Resistances{}));
    sums.add(item.gres.value_or(Resistances{}));
}

// Archers and gunmen strike from afar.
bool strikes_from_afar(int class_index) {
    constexpr std::array CLASSES{2, 8, 10, 11};
    return std::ranges::find(CLASSES, class_index) != CLASSES.end();
}

}  // namespace

std::vector<std::pair<Slot, OwnedItem>> counted_items(const Record& me) {
    std::vector<std::pair<Slot, OwnedItem>> items;
    for (const auto& [number, id] : record(me, "puton")) {
        Slot slot = slot_of(whole_number(number, -1));
        bool waits = slot == Slot::SECOND_RIGHT_HAND || slot == Slot::SECOND_LEFT_HAND || slot == Slot::VEHICLE;
        if (slot != Slot::NONE && !waits && Id::from(id)) {
            items.emplace_back(slot, worn_item(me, slot));
        }
    }
    return items;
}

int CharNums::ci_of(const Record& me) { return int(std::lround(std::log2(std::max(1., real(me, "cls", 1))))); }

CharNums::Stats CharNums::stat_base(const Record& me) {
    return ClassRow(ci_of(me)).stats(levels_above_first(integer(me, "level", 1)));
}

CharNums::Stats CharNums::item_stat_bonus(const Record& me) {
    constexpr int FIRST_ADDED = 8, FIRST_BY_CHANCE = 22, FIRST_OF_SETS = 79;
    constexpr std::array<Stat, 5> ORDER{POW, STR, SPI, DEX, STA};
    Stats bonus{};
    for (const auto& [slot, item] : counted_items(me)) {
        for (const ItemOptions::Added& added : item_db().options(item.id).added) {
            int stat = added.type - FIRST_ADDED;
            if (stat >= 0 && stat < STAT_COUNT) {
                bonus[size_t(stat)] += whole(std::round(added.value));
            }
        }
        for (const OwnedItem::Random& option : item.ro) {
            int place = option.type - FIRST_BY_CHANCE;
            if (place >= 0 && place < int(ORDER.size())) {
                bonus[ORDER[size_t(place)]] += whole(option.value);
            }
        }
    }
    std::map<int, double> sets = set_bonus(me);
    for (size_t i = 0; i < ORDER.size(); ++i) {
        bonus[ORDER[i]] += whole(sets[FIRST_OF_SETS + int(i)]);
    }
    return bonus;
}

std::optional<CharNums::Numbers> CharNums::nums(const Record& me, const Record& learned) {
    int class_index = ci_of(me);
    ClassRow row(class_index);
    if (!row) {
        return std::nullopt;
    }
    int64_t level = integer(me, "level", 1);
    double levels = levels_above_first(level);
    Numbers out;
    out.own = with_points(row.stats(levels), list(me, "stats"));

    // The server told them at the entry into the world; since then only stats may have changed.
    int64_t level_then = integer(me, "levelJoin", level);
    const List& points_then = at(me, "statsJoin").is_array() ? list(me, "statsJoin") : list(me, "stats");
    std::array by_now = row.by_stats(out.own),
               by_then = row.by_stats(with_points(row.stats(levels_above_first(level_then)), points_then));
    std::array attacks{row.basic(NEAR, levels) + by_now[0], row.basic(FAR, levels) + by_now[1], by_now[2]};
    std::array<bool, 3> told{};
    for (size_t i = 0; i < attacks.size(); ++i) {
        double said = as_real(at(at(me, "attr"), i));
        told[i] = said > 0;
        attacks[i] = told[i] ? said + by_now[i] - by_then[i] : attacks[i];
    }

    Sums sums;
    for (const auto& [slot, item] : counted_items(me)) {
        add_item(sums, slot, item, row, double(level));
    }
    std::map<int, double> sets = set_bonus(me);
    auto of_sets = [&](int kind) { return std::trunc(sets[kind]); };
    Passive passive = sk_fx(me, learned, class_index);
    std::array by_skills{passive.pa, passive.sa, passive.ma};
    for (size_t i = 0; i < attacks.size(); ++i) {
        constexpr int NEAR_BY_SETS = 84;
        attacks[i] += of_sets(NEAR_BY_SETS + int(i)) + (told[i] ? 0 : double(by_skills[i]));
    }

    double attack =
        row.basic(ATTACK, levels) + double(passive.dmg) + of_sets(60) + attacks[strikes_from_afar(class_index) ? 1 : 0];
    double factor = 1 + passive.dmg_rate + sets[92];
    double dex = double(out.own[DEX]);
    double defence =
        std::floor(row.basic(DEFENCE, levels) + dex * row[DEF_DEX]) + sums.def + double(passive.def) + of_sets(62);
    out.min = std::max<int64_t>(0, whole(std::floor((attack + sums.least) * factor)));
    out.max = std::max<int64_t>(0, whole(std::floor((attack + sums.most) * factor)));
    out.def = std::max<int64_t>(1, whole(std::floor(defence * (1 + passive.def_rate))));
    out.hit = whole(std::floor(dex * row[HIT_DEX]) + sums.hit + double(passive.hit) + of_sets(64));
    out.avoid = whole(std::floor(dex * row[AVOID_DEX]) + sums.avoid + double(passive.avo) + of_sets(66));
    out.pa = whole(attacks[0]);
    out.sa = whole(attacks[1]);
    out.ma = whole(attacks[2]);
    for (size_t i = 0; i < out.res.size(); ++i) {
        out.res[i] = int(std::clamp<double>(sums.res[i] + double(passive.res) + of_sets(78), -1e9, 1e9));
    }
    out.fx = std::move(passive.list);
    return out;
}

}  // namespace velkor
