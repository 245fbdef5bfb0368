#include "items/item_tips.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr Color PLAIN = "#ffffff"_color, WRONG = "#ff6060"_color, TRADE = "#969696"_color, ADDED = "#00ff00"_color,
                BY_CHANCE = "#76eec6"_color, RESISTANCE = "#ffff00"_color, ABOUT = "#cfdaf0"_color,
                AFFORDABLE = "#ffd75a"_color;

constexpr std::string_view TYPES[] = {
    "Weapon Tool",
    "Arrow",
    "Pharmaceutical",
    "Skill Scroll",
    "Revert's Book",
    "Authentication Book",
    "Enhancer",
    "Magic Incantations",
    "Bus Ticket",
    "Oblivion Potion (Not Used)",
    "Oblivion Potion (Not Used)",
};
constexpr std::string_view ACTIVITIES[] = {"Easy Activity", "Normal Activity", "Advanced Activity"};

// The bits of a man and a woman of the same calling, in the order of their names.
struct Calling {
    uint32_t man, woman;
};
constexpr Calling CALLINGS[] = {
    {1, 64},      {2, 128},     {256, 4},       {512, 8},        {16, 32},
    {1024, 2048}, {4096, 8192}, {16384, 32768}, {65536, 131072}, {262144, 524288},
};

constexpr uint32_t all_of(uint32_t Calling::* sex) {
    uint32_t bits = 0;
    for (const Calling& calling : CALLINGS) {
        bits |= calling.*sex;
    }
    return bits;
}
constexpr uint32_t MEN = all_of(&Calling::man), WOMEN = all_of(&Calling::woman);

std::string word(std::string_view key, size_t index, std::string_view otherwise = {}) {
    const Value& entry = at(tables().record("data/gametext.json"), key);
    return std::string(as_text(entry.is_array() ? at(as_list(entry), index) : entry, otherwise));
}

// A row of data/iteminfo2.json.
struct Facts {
    enum Index { FLAGS, SCHOOLS, ACTIVITY, ACTIVITY_POINTS, MOST_ACTIVITY_POINTS, MERIT, USUAL_PRICE };
    enum Flag { SALE = 1, EXCHANGE = 2, THROW = 4, WRAP = 512, FREE = 2048 };

    const List& row;

    explicit Facts(Id item) : row(list(tables().record("data/iteminfo2.json"), item.key())) {}
    int64_t number(Index index, int64_t otherwise = 0) const { return as_integer(at(row, size_t(index)), otherwise); }
    bool may(Flag flag) const { return (number(FLAGS, SALE | EXCHANGE | THROW) & flag) != 0; }
};

// ---- who may use it

struct Users {
    std::vector<std::string> names;
    bool fits = true;

    void add(std::string name) {
        if (!name.empty()) {
            names.push_back(std::move(name));
        }
    }
};

void add_schools(Users& users, const Facts& facts, const ItemReader& reader) {
    constexpr int64_t ALL = 7;
    constexpr size_t COUNT = 3;
    int64_t schools = facts.number(Facts::SCHOOLS, ALL);
    if ((schools & ALL) == ALL) {
        return users.add(word("ACADEMY_NAME", COUNT, "All Campuses"));
    }
    for (size_t school = 0; school < COUNT; ++school) {
        if (schools >> school & 1) {
            users.add(word("ACADEMY_NAME", school));
        }
    }
    bool allowed = reader.school < int64_t(COUNT) && (schools >> std::max<int64_t>(0, reader.school) & 1);
    users.fits = users.fits && (reader.school < 0 || allowed);
}

void add_classes(Users& users, uint32_t classes, const ItemReader& reader) {
    constexpr int64_t NEARLY_ALL = 9;
    auto is_touched = [classes](const Calling& calling) { return (classes & (calling.man | calling.woman)) != 0; };
    if (std::ranges::count_if(CALLINGS, is_touched) >= NEARLY_ALL || (classes & MEN) == MEN ||
        (classes & WOMEN) == WOMEN) {
        users.add(word("ITEM_ALL_CLASS", 0, "ทุกคน"));
    } else {
        for (size_t i = 0; i < std::size(CALLINGS); ++i) {
            if (is_touched(CALLINGS[i])) {
                users.add(word("ITEM_SHOP_SEARCH_CLASS", i));
            }
        }
        users.fits = users.fits && (reader.cls == 0 || (reader.cls & classes) != 0);
    }
    bool men = (classes & MEN) != 0, women = (classes & WOMEN) != 0;
    if (men != women) {
        users.add(men ? word("BASIC_SEX", 0, "เพศชาย") : word("BASIC_SEX", 1, "เพศหญิง"));
        users.fits = users.fits && (reader.cls == 0 || (reader.cls & (men ? MEN : WOMEN)) != 0);
    }
}

TipLine users_line(const Item& kind, const Facts& facts, const ItemReader& reader) {
    Users users;
    add_schools(users, facts, reader);
    if (kind.cls != 0) {
        add_classes(users, kind.cls, reader);
    }
    return {join(users.names, " / "), users.fits ? PLAIN : WRONG};
}

// ---- what it gives

Color color_of_fact(std::string_view line) {
    constexpr std::pair<std::string_view, Color> COLORS[] = {
        {"◆", BY_CHANCE}, {"◇", ADDED}, {"⚠", WRONG}, {"สเตตัสที่ต้องการ", WRONG}, {"ต้านทาน", RESISTANCE},
    };
    auto color = std::ranges::find_if(COLORS, [line](const auto& entry) { return line.starts_with(entry.first); });
    return color == std::end(COLORS) ? PLAIN : color->second;
}

void add_facts(std::vector<TipLine>& lines, const OwnedItem& item, const ItemReader& reader) {
    std::string_view about = text(tables().record("data/itemdesc.json"), item.id.key());
    auto is_said_elsewhere = [about](std::string_view line) {
        return line == about || line.starts_with("ราคาขาย") || line.starts_with("เลเวลที่ต้องการ") ||
               line.starts_with("จำนวน ");
    };
    std::vector<std::string> facts = item_db().lines(item, {reader.cls, reader.worn});
    for (size_t i = 1; i < facts.size(); ++i) {
        if (!is_said_elsewhere(facts[i])) {
            lines.push_back({facts[i], color_of_fact(facts[i])});
        }
    }
    if (!about.empty()) {
        lines.push_back({});
        lines.push_back({std::string(about), ABOUT});
    }
}

// ---- what may be done with it

void add_trade(std::vector<TipLine>& lines, const Facts& facts) {
    auto what = [](size_t index) { return word("ITEM_INFO_TRADE_RN", index); };
    auto marked = [&](Facts::Flag flag, size_t index) { return (facts.may(flag) ? "✓ " : "✗ ") + what(index); };
    std::string wrap = "✓ " + what(5);
    if (facts.may(Facts::SALE) && facts.may(Facts::THROW) && facts.may(Facts::EXCHANGE)) {
        if (facts.may(Facts::WRAP)) {
            lines.push_back({wrap, PLAIN});
        }
        return;
    }
    std::vector<std::string> all{marked(Facts::SALE, 0), marked(Facts::THROW, 1), marked(Facts::FREE, 6),
                                 marked(Facts::EXCHANGE, 3)};
    if (facts.may(Facts::WRAP)) {
        all.push_back(wrap);
    }
    lines.push_back({});
    lines.push_back({join(all, "  "), TRADE});
}

// ---- what it costs

void add_price(std::vector<TipLine>& lines, const ItemPrice& price, const ItemReader& reader) {
    lines.push_back({format("%s : %s", word("ITEM_BASIC_INFO", 13, "ราคาจำหน่าย"), with_commas(price.price)),
                     reader.money >= price.price ? AFFORDABLE : WRONG});
    if (double tax = item_db().land_comm; tax > 0 && price.taxed) {
        lines.push_back({format("รวมภาษีการค้าพื้นที่ %s%%", short_number(tax)), TRADE});
    }
}

void add_points(std::vector<TipLine>& lines, const Facts& facts, const ItemReader& reader) {
    int64_t least = facts.number(Facts::ACTIVITY_POINTS), most = facts.number(Facts::MOST_ACTIVITY_POINTS);
    if (least != 0 || most != 0) {
        auto activity = size_t(std::clamp<int64_t>(facts.number(Facts::ACTIVITY), 0, std::size(ACTIVITIES) - 1));
        lines.push_back({format("%s : %s (%d%s)", word("ITEM_ADVANCED_INFO_CONDITION", 3, "แต้มคะแนนของกิจกรรม"),
                                ACTIVITIES[activity], least, most != 0 ? format("~%d", most) : ""),
                         PLAIN});
    }
    if (int64_t merit = facts.number(Facts::MERIT); merit != 0) {
        std::string own = reader.merit ? " · มี " + with_commas(*reader.merit) : "";
        lines.push_back({format("%s : %d%s", word("ITEM_ADVANCED_INFO_CONDITION", 4, "แต้มผลงาน"), merit, own),
                         reader.merit && *reader.merit < merit ? WRONG : PLAIN});
    }
}

}  // namespace

ItemReader ItemReader::from(const Record& me) {
    return {
        .cls = uint32_t(integer(me, "cls")),
        .school = integer(me, "school", -1),
        .level = integer(me, "level", 1),
        .money = integer(me, "money"),
        .worn = Worn::from(at(me, "puton")),
    };
}

std::vector<TipLine> tip_lines(const OwnedItem& item, const ItemReader& reader, std::optional<ItemPrice> price) {
    const Item& kind = item_db().get_def(item.id);
    if (!kind) {
        return {};
    }
    Facts facts(item.id);
    std::vector<TipLine> lines{users_line(kind, facts, reader)};
    if (kind.level > 0) {
        lines.push_back({format("%s %d", word("ITEM_ADVANCED_INFO_CONDITION", 0, "ต้องมีเลเวล"), kind.level),
                         reader.level >= kind.level ? PLAIN : WRONG});
    }
    if (kind.type >= 0 && kind.type < int(std::size(TYPES))) {
        lines.push_back({std::string(TYPES[kind.type]), PLAIN});
    }
    add_facts(lines, item, reader);
    add_trade(lines, facts);
    if (price) {
        add_price(lines, *price, reader);
    }
    add_points(lines, facts, reader);
    return lines;
}

int64_t buy_price(Id item, int64_t listed) {
    constexpr int64_t MOST = 1'000'000'000'000;
    listed = std::clamp<int64_t>(listed, 0, MOST);
    const Value& usual = at(Facts(item).row, size_t(Facts::USUAL_PRICE));
    if (!usual.is_number() || as_integer(usual) != listed) {
        return listed;
    }
    int64_t percent = 100 + as_integer(item_db().land_comm);
    return listed * std::clamp<int64_t>(percent, 0, 1000) / 100;
}

}  // namespace velkor
