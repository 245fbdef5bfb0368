// What the tooltips of items say.
#include "engine/base/text.h"
#include "items/item_db.h"
#include "items/upgrade.h"

namespace velkor {
namespace {

constexpr std::string_view STATS[] = {"Pow", "Str", "Spi", "Dex", "Sta"};

std::string rounded(double value, double steps) { return short_number(std::round(value * steps) / steps); }

std::string signed_number(double value, const std::string& digits) { return (value >= 0 ? "+" : "") + digits; }

std::string resistance_line(std::string_view title, const Resistances& r) {
    return format("%s ไฟ %d / น้ำแข็ง %d / ไฟฟ้า %d / พิษ %d / วิญญาณ %d", title, r[0], r[1], r[2], r[3], r[4]);
}

std::string attack_line(std::array<int, 2> dmg, int grade) {
    auto [least, most] = dmg;
    if (grade <= 0) {
        return format("โจมตี %d ~ %d", least, most);
    }
    int64_t more = grade_add(most, grade, ATTACK_UPGRADE);
    return format("โจมตี %d(+%d) ~ %d(+%d)", least, more, most, more);
}

std::string defence_line(int def, int grade) {
    return grade <= 0 ? format("ป้องกัน %d", def) : format("ป้องกัน %d(+%d)", def, grade_add(def, grade, DEFENCE_UPGRADE));
}

}  // namespace

std::string ItemDB::OptionNames::name(int type) const {
    auto known = names.find(type);
    return known == names.end() ? format("ออปชั่น %d", type) : known->second;
}

std::string ItemDB::add_txt(int type, double value) const {
    bool percent = _added.percent.contains(type);
    double shown = percent ? value * 100 : value;
    return _added.name(type) + " " + signed_number(shown, rounded(shown, 100)) + (percent ? "%" : "");
}

std::string ItemDB::rand_opt(int type, double value) const {
    std::string digits = _random.percent.contains(type) ? rounded(value / 100, 100) + "%" : format("%d", value);
    return "◆ " + _random.name(type) + " " + signed_number(value, digits);
}

std::vector<std::string> ItemDB::opt_lines(Id id) const {
    auto found = _options.find(id);
    if (found == _options.end()) {
        return {};
    }
    const ItemOptions& options = found->second;
    std::vector<std::string> lines;

    std::vector<std::string> needed;
    for (size_t i = 0; i < options.stats.size(); ++i) {
        if (options.stats[i] != 0) {
            needed.push_back(format("%s %d", STATS[i], options.stats[i]));
        }
    }
    if (!needed.empty()) {
        lines.push_back("สเตตัสที่ต้องการ: " + join(needed, " / "));
    }
    if (options.attack[0] != 0) {
        lines.push_back(format("ต้องการโจมตีระยะใกล้ %d", options.attack[0]));
    }
    if (options.attack[1] != 0) {
        lines.push_back(format("ต้องการโจมตีระยะไกล %d", options.attack[1]));
    }
    for (const ItemOptions::Added& added : options.added) {
        lines.push_back("◇ " + add_txt(added.type, added.value));
    }
    if (const ItemOptions::Blow& blow = options.blow; blow.kind != 0) {
        auto name = _blows.find(blow.kind);
        lines.push_back(format("◇ ติดสถานะ%s %s%% %s วินาที", name == _blows.end() ? "" : name->second,
                               rounded(blow.chance, 10), rounded(blow.seconds, 10)));
    }
    if (options.resistances) {
        lines.push_back(resistance_line("ต้านทาน", *options.resistances));
    }
    return lines;
}

std::vector<std::string> ItemDB::lines(const OwnedItem& item, const Onlooker& who, std::optional<double> tax) const {
    const Item& kind = get_def(item.id);
    if (!kind) {
        return {};
    }
    std::vector<std::string> lines;
    lines.push_back(kind.name + (item.grade() > 0 ? format(" +%d", item.grade()) : ""));
    if (kind.dmg && *kind.dmg != std::array{0, 0}) {
        lines.push_back(attack_line(*kind.dmg, item.dmg));
    }
    if (kind.def != 0) {
        lines.push_back(defence_line(kind.def, item.def));
    }
    if (kind.level != 0) {
        lines.push_back(format("เลเวลที่ต้องการ %d", kind.level));
    }
    if (!kind.fits(who.cls) && equip_slot(kind, who.worn) != Slot::NONE) {
        lines.push_back("⚠ อาชีพของคุณใช้ไอเทมนี้ไม่ได้");
    }
    std::ranges::move(opt_lines(item.id), std::back_inserter(lines));
    for (const OwnedItem::Random& option : item.ro) {
        lines.push_back(rand_opt(option.type, option.value));
    }
    if (item.gres && *item.gres != Resistances{}) {
        lines.push_back(resistance_line("ต้านทาน (เจีย)", *item.gres));
    }
    if (item.n > 1) {
        lines.push_back(format("จำนวน %d", item.n));
    }
    if (kind.sell != 0 && sale_ok(item)) {
        lines.push_back("ราคาขาย NPC " + with_commas(sell_price(item, tax)));
    }
    auto description = _descriptions.find(item.id);
    if (description != _descriptions.end() && !description->second.empty()) {
        lines.push_back(description->second);
    }
    return lines;
}

}  // namespace velkor
