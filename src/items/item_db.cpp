#include "items/item_db.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/render/image_checks.h"

#include <bit>

namespace velkor {
namespace {

constexpr size_t SHORTEST_ROW = 15;

// Sheets are drawn on a grid 512 wide and may be stored at any size.
constexpr float SHEET_WIDTH = 512;
constexpr float CELL = 35;
constexpr float ICON = 34;

Item read_item(Id id, const List& row) {
    auto number = [&](size_t column) { return int(as_integer(at(row, column))); };
    Item item;
    item.id = id;
    item.name = as_text(row[0]);
    item.icon_sheet = as_text(row[1]);
    item.icon_column = number(2);
    item.icon_row = number(3);
    item.type = number(4);
    item.suit = number(5);
    item.att = number(6);
    item.hand = number(7);
    item.pile = number(8);
    item.grade = number(9);
    item.level = number(10);
    item.cls = uint32_t(as_integer(row[11]));
    if (as_list(row[12]).size() >= 2) {
        item.dmg = {int(as_integer(at(row[12], size_t(0)))), int(as_integer(at(row[12], 1)))};
    }
    item.def = number(13);
    item.sell = as_integer(row[14]);
    item.drop_effect = as_text(at(row, 15));
    if (at(row, 16).is_array()) {
        item.speed = {as_real(at(row[16], size_t(0))), as_real(at(row[16], 1))};
    }
    return item;
}

// Values that are no whole numbers stand in the table as the bits of a float, which are large numbers.
double option_value(const Value& v) {
    constexpr int64_t LARGEST_NUMBER = 100'000'000;
    int64_t whole = as_integer(v);
    if (std::abs(whole) <= LARGEST_NUMBER || whole != int32_t(whole)) {
        return as_real(v);
    }
    float real = std::bit_cast<float>(int32_t(whole));
    return std::isfinite(real) ? real : 0;
}

ItemOptions read_options(const Value& record) {
    ItemOptions options;
    for (size_t i = 0; i < options.stats.size(); ++i) {
        options.stats[i] = int(as_integer(at(at(record, "ri"), i)));
    }
    for (size_t i = 0; i < options.attack.size(); ++i) {
        options.attack[i] = int(as_integer(at(at(record, "rpa"), i)));
    }
    for (const Value& added : list(record, "ad")) {
        options.added.push_back({int(as_integer(at(added, size_t(0)))), option_value(at(added, 1))});
    }
    const Value& blow = at(record, "bl");
    options.blow = {int(as_integer(at(blow, size_t(0)))), as_real(at(blow, 1)), as_real(at(blow, 2))};
    if (at(record, "rs").is_array()) {
        options.resistances = read_resistances(at(record, "rs"));
    }
    return options;
}

template <class T>
std::unordered_map<Id, T> read_by_item(std::string_view path, const std::function<T(const Value&)>& read) {
    std::unordered_map<Id, T> out;
    for (const auto& [key, value] : tables().record(path)) {
        if (Id id = Id::from_key(key)) {
            out.emplace(id, read(value));
        }
    }
    return out;
}

std::unordered_map<int, std::string> read_names(const Record& by_number) {
    std::unordered_map<int, std::string> names;
    for (const auto& [number, name] : by_number) {
        names.emplace(int(whole_number(number)), as_text(name));
    }
    return names;
}

std::set<int> read_numbers(const List& list) {
    std::set<int> out;
    for (const Value& number : list) {
        out.insert(int(as_integer(number)));
    }
    return out;
}

}  // namespace

void ItemDB::load_all() {
    _items.clear();
    _places.clear();
    for (const auto& [key, row] : tables().record("data/items.json")) {
        Id id = Id::from_key(key);
        if (id && as_list(row).size() >= SHORTEST_ROW && _places.emplace(id, _items.size()).second) {
            _items.push_back(read_item(id, as_list(row)));
        }
    }
    _options = read_by_item<ItemOptions>("data/itemopt.json", read_options);
    _descriptions =
        read_by_item<std::string>("data/itemdesc.json", [](const Value& v) { return std::string(as_text(v)); });
    _flags = read_by_item<int64_t>("data/itemflag.json", [](const Value& v) { return as_integer(v, 1); });

    const Record& texts = tables().record("data/itemtxt.json");
    _added = {read_names(record(texts, "add")), read_numbers(list(texts, "addPct"))};
    _random = {read_names(record(texts, "ro")), read_numbers(list(texts, "roRate"))};
    _blows = read_names(record(texts, "blow"));
}

const Item& ItemDB::get_def(Id id) const {
    static const Item UNKNOWN;
    auto place = _places.find(id);
    return place == _places.end() ? UNKNOWN : _items[place->second];
}

const ItemOptions& ItemDB::options(Id id) const {
    static const ItemOptions NONE;
    auto options = _options.find(id);
    return options == _options.end() ? NONE : options->second;
}

std::string_view ItemDB::name_of(Id id) const {
    const Item& item = get_def(id);
    return item ? std::string_view(item.name) : "?";
}

Picture ItemDB::icon(Id id, uint32_t cls) {
    const Item& item = get_def(id);
    if (item.icon_sheet.empty()) {
        return {};
    }
    const Sheet& from = sheet(item.icon_sheet);
    if (!from.texture) {
        return {};
    }
    float cell = CELL * from.scale;
    float size = ICON * from.scale;
    auto [column, row] = icon_cell(item, cls ? cls : wearer);
    return {from.texture, {float(column) * cell, float(row) * cell, size, size}};
}

std::pair<int, int> ItemDB::icon_cell(const Item& item, uint32_t cls) {
    const Value& cuts = at(tables().record("data/pc/cuticon.json"), item.id.key());
    size_t class_index = cls ? size_t(std::bit_width(cls)) - 1 : 0;
    int64_t column = as_integer(at(at(cuts, "columns"), class_index), -1);
    return column < 0 ? std::pair(item.icon_column, item.icon_row) : std::pair(int(column), int(integer(cuts, "row")));
}

// The size stands at the beginning of the file, so that icons can be cut out before the picture was decoded.
const ItemDB::Sheet& ItemDB::sheet(const std::string& name) {
    auto [known, is_new] = _sheets.try_emplace(name);
    if (is_new) {
        std::string path = "data/itemicon/" + name + ".webp";
        if (std::optional<std::string> bytes = resources().read_bytes(path)) {
            known->second = {load_texture(path), float(read_image_header(*bytes).width) / SHEET_WIDTH};
        }
    }
    return known->second;
}

ItemDB& item_db() {
    static ItemDB items;
    return items;
}

}  // namespace velkor
