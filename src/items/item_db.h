// Everything that the client knows about items: what they are, how they look, where they are worn, what using them
// does, what they are worth, and what their tooltips say. The server decides; these answers choose what is shown and
// which command is sent.
//
//     ItemDB& items = item_db();
//     row.add<PictureBox>(items.icon(cell.id), Vec2{44, 44});
//     if (Use use = items.use_kind(cell.id, worn)) add_button(use.label, ...);
//     for (const std::string& line : items.lines(cell, {me.cls, worn})) ...
#pragma once

#include "engine/render/texture.h"
#include "items/item.h"

#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace velkor {

// What using an item from the bag does, and the words on the button for it. Kinds that begin with "look:" change the
// character's looks, those with "x44:" open a card of their own.
struct Use {
    std::string_view kind;
    std::string_view label;
    Slot slot = Slot::NONE;  // for things to wear

    explicit operator bool() const { return !kind.empty(); }
};

// Who looks at an item.
struct Onlooker {
    uint32_t cls = 0;
    Worn worn;
};

class ItemDB {
public:
    // Reads the tables, again after an update. References to items are good until then.
    void load_all();
    // Percent that the land takes from every sale to a merchant; changes with its owner.
    double land_comm = 0;
    // The class of the own character: some clothes are cut for it, and their icons show that.
    uint32_t wearer = 0;

    // ---- what it is
    const Item& get_def(Id id) const;
    const ItemOptions& options(Id id) const;
    // "?" for an unknown item.
    std::string_view name_of(Id id) const;
    // As it is cut for this class, or for the own character. None while there is no such sheet.
    Picture icon(Id id, uint32_t cls = 0);
    // In the order of the table.
    const std::vector<Item>& all() const { return _items; }

    // ---- what it is for
    static Slot equip_slot(const Item& item, const Worn& worn);
    // Nothing when it can't be used from the bag.
    Use use_kind(Id id, const Worn& worn) const;
    // Uses that are one command to the server, without a window.
    static bool is_direct(std::string_view use_kind);
    // The tab of the bag: "drug", "equip" or "etc".
    std::string_view filter_kind(Id id, const Worn& worn) const;
    // May lie in a potion slot.
    bool aq_ok(Id id) const;

    // ---- what it is worth
    bool sale_ok(const OwnedItem& item) const;
    // Without `tax`, that of the land.
    int64_t sell_price(const OwnedItem& item, std::optional<double> tax = {}) const;

    // ---- what is said about it
    std::string add_txt(int type, double value) const;
    std::string rand_opt(int type, double value) const;
    std::vector<std::string> opt_lines(Id id) const;
    // The whole tooltip; the first line is its title.
    std::vector<std::string> lines(const OwnedItem& item, const Onlooker& who, std::optional<double> tax = {}) const;

private:
    struct Sheet {
        TexturePtr texture;
        float scale = 1;  // its pixels for one of the grid
    };
    struct OptionNames {
        std::unordered_map<int, std::string> names;
        std::set<int> percent;

        std::string name(int type) const;
    };

    // Column and row on the item's sheet.
    static std::pair<int, int> icon_cell(const Item& item, uint32_t cls);
    const Sheet& sheet(const std::string& name);
    bool may_be_sold(Id id) const;

    std::vector<Item> _items;
    std::unordered_map<Id, size_t> _places;
    std::unordered_map<Id, ItemOptions> _options;
    std::unordered_map<Id, std::string> _descriptions;
    std::unordered_map<Id, int64_t> _flags;
    OptionNames _added, _random;
    std::unordered_map<int, std::string> _blows;
    std::unordered_map<std::string, Sheet> _sheets;
};

ItemDB& item_db();

}  // namespace velkor
