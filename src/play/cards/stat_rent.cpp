#include "play/cards/stat_rent.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "play/cards/card_tables.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::array<int, StatRent::PARTS> BUDGETS{150, 150, 150, 125, 125};

constexpr StatRent::Group GROUPS[] = {{"ค่าทั่วไป", 2}, {"ค่าอัตรา", 2}, {"ค่าเพิ่มเติม", 3}};

constexpr StatRent::Stat STATS[] = {
    {1, 0, "EXP", true, 0.0033334, {120, 120, 120, 120, 120}},
    {2, 0, "ป้องกัน", false, 0.3334, {45, 45, 45, 30, 30}},
    {3, 0, "ต้านทาน", false, 0.167, {42, 42, 30, 30, 30}},
    {20, 1, "ฟื้นฟู HP", true, 0.0002, {20, 20, 20, 20, 20}},
    {21, 1, "ฟื้นฟู MP", true, 0.0004, {10, 10, 10, 10, 10}},
    {22, 1, "ฟื้นฟู SP", true, 0.0004, {10, 10, 10, 10, 10}},
    {23, 1, "ฟื้นฟู HP+MP+SP", true, 0.0001, {40, 40, 40, 40, 40}},
    {24, 1, "ความเร็วเคลื่อนที่", true, 0.001, {40, 40, 40, 40, 100}},
    {25, 1, "ความเร็วโจมตี", true, 0.001, {30, 30, 30, 30, 30}},
    {26, 1, "โอกาสคริติคอล", true, 0.00125, {0, 56, 56, 0, 0}},
    {27, 1, "โอกาสโจมตีรุนแรง", true, 0.001, {0, 30, 30, 0, 0}},
    {5, 2, "แม่นยำ", false, 0.3334, {45, 45, 30, 30, 30}},
    {6, 2, "หลบหลีก", false, 0.143, {56, 56, 35, 35, 35}},
    {7, 2, "พลังโจมตี", false, 1, {30, 30, 20, 15, 15}},
    {8, 2, "ป้องกัน", false, 0.5, {60, 60, 40, 30, 30}},
    {9, 2, "HP", false, 1, {150, 150, 100, 75, 75}},
    {10, 2, "Pow", false, 0.154, {65, 65, 52, 39, 39}},
    {11, 2, "Str", false, 0.334, {30, 30, 24, 18, 18}},
    {12, 2, "Spi", false, 0.182, {55, 55, 44, 33, 33}},
    {13, 2, "Dex", false, 0.182, {55, 55, 44, 33, 33}},
    {14, 2, "พลังงาน", false, 0.3334, {120, 120, 90, 75, 75}},
    {15, 2, "ยิง", false, 0.5556, {72, 72, 54, 45, 45}},
    {16, 2, "ต่อสู้", false, 0.5556, {72, 72, 54, 45, 45}},
};

// Only one of each two.
constexpr std::pair<int, int> RIVALS[] = {{2, 8}, {20, 23}, {21, 23}, {22, 23}};

constexpr int64_t DAY = 86400, HOUR = 3600, MINUTE = 60;

// Each line of the table has many items, with blanks between them.
int64_t life_of(Id item) {
    int64_t life = 0;
    std::string key = " " + item.key() + " ";
    for (const auto& [seconds, items] : record(engine::tables().record("data/cstime.json"), "t")) {
        if (contains(" " + std::string(as_text(items)) + " ", key)) {
            life = whole_number(seconds);
        }
    }
    return life;
}

}  // namespace

// ---- what is offered

int StatRent::budget_of(int part) { return part >= 0 && part < int(PARTS) ? BUDGETS[size_t(part)] : 0; }
std::span<const StatRent::Group> StatRent::groups() { return GROUPS; }
std::span<const StatRent::Stat> StatRent::stats() { return STATS; }

std::string StatRent::written(const Stat& stat, int points) {
    double value = stat.worth * points;
    if (points == 0) {
        return stat.percent ? "0.00%" : "0";
    }
    return stat.percent ? format("+%.2f%%", value * 100) : format("+%d", int64_t(value));
}

// ---- the choice

int StatRent::left() const {
    int left = budget();
    for (const Chosen& one : _chosen) {
        left -= one.points;
    }
    return left;
}

int StatRent::points(int stat) const {
    auto found = std::ranges::find_if(_chosen, [stat](const Chosen& one) { return one.stat->id == stat; });
    return found == _chosen.end() ? 0 : found->points;
}

int StatRent::chosen_in(size_t group) const {
    return int(std::ranges::count_if(_chosen, [group](const Chosen& one) { return one.stat->group == group; }));
}

bool StatRent::can_have(const Stat& stat) const {
    if (most_points(stat) == 0 || points(stat.id) > 0) {
        return most_points(stat) > 0;
    }
    bool has_rival = std::ranges::any_of(RIVALS, [&](std::pair<int, int> pair) {
        return (pair.first == stat.id && points(pair.second) > 0) || (pair.second == stat.id && points(pair.first) > 0);
    });
    return !has_rival && chosen_in(stat.group) < GROUPS[stat.group].cap;
}

void StatRent::set(const Stat& stat, int wish) {
    int now = points(stat.id);
    int value = can_have(stat) ? std::clamp(wish, 0, std::min(most_points(stat), now + left())) : 0;
    auto found = std::ranges::find(_chosen, &stat, &Chosen::stat);
    if (value == 0 && found != _chosen.end()) {
        _chosen.erase(found);
    } else if (value > 0 && found != _chosen.end()) {
        found->points = value;
    } else if (value > 0) {
        _chosen.push_back({&stat, value});
    }
}

// ---- garments

bool may_rent_stats(const Value& garment, const Item& kind) {
    return wears_costume(Id::from(at(garment, "dis"))) || is_costume(kind.id);
}

bool has_rented_stats(const Value& garment) { return !list(at(garment, "cs"), "l").empty(); }

int64_t end_of_garment(const Value& garment) {
    if (wears_costume(Id::from(at(garment, "dis"))) && integer(garment, "td") > 0) {
        return integer(garment, "td") + integer(garment, "pd");
    }
    int64_t life = life_of(Id::from(at(garment, "id")));
    return life > 0 && at(garment, "bt").is_number() ? integer(garment, "bt") + life + integer(garment, "pb") : 0;
}

int64_t length_of_rent(Id card) {
    const Value& known = at(record(engine::tables().record("data/cstime.json"), "c"), card.key());
    if (known.is_number()) {
        return as_integer(known);
    }
    // "บัตรเช่าสเตตัส 30 วัน"
    std::string name(item_db().name_of(card));
    for (size_t day = name.find("วัน"); day != std::string::npos; day = name.find("วัน", day + 1)) {
        size_t end = name.find_last_not_of(' ', day - 1);
        size_t before = end == std::string::npos ? end : name.find_last_not_of("0123456789", end);
        if (day > 0 && end != std::string::npos && before != end) {
            return whole_number(name.substr(before + 1, end - before)) * DAY;
        }
    }
    return 0;
}

std::optional<NoRent> why_no_rent(const Value& garment, const Item& kind, Id card, int64_t now) {
    // The stats may outlast the garment by a little.
    constexpr int64_t GRACE = 600;
    bool has_budget = StatRent::budget_of(kind.suit) > 0;
    if (!kind) {
        return std::nullopt;
    }
    if (!may_rent_stats(garment, kind)) {
        return kind.type == Item::GEAR && has_budget
                   ? std::optional(
                         NoRent{"ไม่ใช่ชุดแฟชั่น", "ใช้สำหรับชุดแฟชั่นเท่านั้น — ต้องเป็นชุดแฟชั่น (คอสตูม) หรือชุดที่ใส่คอสตูมทับไว้แล้ว"})
                   : std::nullopt;
    }
    if (!has_budget) {
        return NoRent{"ส่วนนี้ใส่ไม่ได้", "บัตรเช่าสเตตัสใช้ได้กับ หมวก/เสื้อ/กางเกง/ถุงมือ/รองเท้า เท่านั้น"};
    }
    int64_t rent_ends = integer(at(garment, "cs"), "end");
    if (has_rented_stats(garment) && (rent_ends <= 0 || rent_ends > now)) {
        return NoRent{"มีสเตตัสแล้ว", "ชุดนี้มีสเตตัสเช่าอยู่แล้ว — ใช้ \"บัตรลบสเตตัส\" ลบของเดิมก่อน แล้วจึงใส่ใหม่"};
    }
    int64_t end = end_of_garment(garment), length = length_of_rent(card);
    if (end > 0 && length > 0 && now + length >= end + GRACE) {
        return NoRent{"ชุดเหลือ " + duration_text(end - now),
                      format("ชุดมีวันหมดอายุน้อยกว่าบัตรเช่าสเตตัส — ชุดเหลือ %s แต่บัตรนี้ให้สเตตัส %s", duration_text(end - now),
                             duration_text(length))};
    }
    return std::nullopt;
}

std::string duration_text(int64_t seconds) {
    int64_t whole = std::max<int64_t>(seconds, 0);
    int64_t days = whole / DAY, hours = whole % DAY / HOUR, minutes = whole % HOUR / MINUTE;
    if (days > 0) {
        return format("%d วัน", days) + (hours > 0 ? format(" %d ชม.", hours) : "");
    }
    if (hours > 0) {
        return format("%d ชม.", hours) + (minutes > 0 ? format(" %d นาที", minutes) : "");
    }
    return format("%d นาที", std::max<int64_t>(minutes, 1));
}

}  // namespace velkor
