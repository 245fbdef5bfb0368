// What several worn pieces of one set give together.
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "play/character/char_nums.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace velkor {
namespace {

const std::map<int, std::string_view> SET_SPEC{
    {60, "ดาเมจ"},
    {62, "ป้องกัน"},
    {64, "ความแม่นยำ"},
    {66, "การหลบ"},
    {68, "HP"},
    {69, "MP"},
    {70, "SP"},
    {72, "ฟื้นฟู HP"},
    {78, "ต้านทานทุกธาตุ"},
    {79, "พลัง (POW)"},
    {80, "ความแข็งแรง (STR)"},
    {81, "จิต (SPI)"},
    {82, "ความคล่องแคล่ว (DEX)"},
    {83, "ความอดทน (STA)"},
    {84, "โจมตีระยะใกล้"},
    {85, "โจมตีระยะไกล"},
    {86, "พลังเวท"},
    {87, "ฟื้น HP จากยา"},
    {88, "ฟื้น MP จากยา"},
    {89, "ฟื้น SP จากยา"},
    {91, "ความเร็วเคลื่อนที่"},
    {92, "ดาเมจรวม"},
};
// Kinds whose value is a fraction of the whole and is shown in percent: 0.05 reads as 5%. A kind
// can be here without a name in SET_SPEC; bonus_text then shows its number instead.
const std::set<int> SET_PCT{63, 65, 67, 72, 73, 74, 75, 92};

// One row of a set: from how many different pieces on it counts, what it raises and by how much.
struct Bonus {
    size_t pieces;
    int kind;
    double value;
};

// Each row is a list of pieces, kind and value, in this order. A negative number of pieces becomes
// 0, as the cast to size_t would otherwise make it huge and the bonus could not be reached.
std::vector<Bonus> bonuses(const Value& set) {
    std::vector<Bonus> all;
    for (const Value& row : list(set, "b")) {
        all.push_back({size_t(std::max<int64_t>(0, as_integer(at(row, size_t(0))))), int(as_integer(at(row, 1))),
                       as_real(at(row, 2))});
    }
    return all;
}

const Value& set_of(const std::string& number) {
    return at(record(tables().record("data/setitems.json"), "s"), number);
}

// Only the plus has to be added; a negative value brings its own sign.
std::string bonus_text(const Bonus& bonus) {
    auto known = SET_SPEC.find(bonus.kind);
    std::string name = known == SET_SPEC.end() ? format("ออปชั่น %d", bonus.kind) : std::string(known->second);
    bool percent = SET_PCT.contains(bonus.kind);
    std::string value = percent ? short_number(bonus.value * 100) + "%" : format("%d", bonus.value);
    return format("%s %s%s", name, bonus.value >= 0 ? "+" : "", value);
}

}  // namespace

// A vector and not a map, since the sets must stay in the order in which they are first met. The
// same id worn twice, such as two equal rings, counts as one piece.
CharNums::SetCount CharNums::set_count(const Record& me) {
    SetCount sets;
    for (const auto& [slot, item] : counted_items(me)) {
        const Value& number = at(record(tables().record("data/setitems.json"), "m"), item.id.key());
        if (number.is_null()) {
            continue;
        }
        std::string key = value_text(number);
        auto set = std::ranges::find(sets, key, &SetCount::value_type::first);
        std::vector<Id>& pieces = set == sets.end() ? sets.emplace_back(key, std::vector<Id>()).second : set->second;
        if (std::ranges::find(pieces, item.id) == pieces.end()) {
            pieces.push_back(item.id);
        }
    }
    return sets;
}

// Every step that is reached counts, not just the highest: if 2 pieces give 10 and 4 pieces give
// 20 of the same kind, 4 pieces give 30. Equal kinds from different sets are added up as well.
std::map<int, double> CharNums::set_bonus(const Record& me) {
    std::map<int, double> sums;
    for (const auto& [number, pieces] : set_count(me)) {
        for (const Bonus& bonus : bonuses(set_of(number))) {
            if (pieces.size() >= bonus.pieces) {
                sums[bonus.kind] += bonus.value;
            }
        }
    }
    return sums;
}

std::vector<CharNums::SetLine> CharNums::set_lines(const Record& me) {
    std::vector<SetLine> lines;
    for (const auto& [number, pieces] : set_count(me)) {
        const Value& set = set_of(number);
        if (set.is_null()) {
            continue;
        }
        lines.push_back({format("เซ็ต: %s (%d/%d)", text(set, "n"), pieces.size(), integer(set, "t")), {}});
        // Collects the bonuses by the number of pieces they need, and the map sorts them upwards.
        // With 3 pieces worn, the line for 2 is marked as reached and the line for 4 is not.
        std::map<size_t, std::vector<std::string>> by_pieces;
        for (const Bonus& bonus : bonuses(set)) {
            by_pieces[bonus.pieces].push_back(bonus_text(bonus));
        }
        for (const auto& [needed, texts] : by_pieces) {
            lines.push_back({format("%d ชิ้น: %s", needed, join(texts, ", ")), pieces.size() >= needed});
        }
    }
    return lines;
}

}  // namespace velkor
