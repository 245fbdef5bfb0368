#include "world/effects/elements.h"

#include "engine/files/tables.h"
#include "items/item_db.h"

namespace velkor {
namespace {

// By the kind of status that a blow inflicts.
constexpr int BLOW_ELMT[] = {0, 3, 7, 5, 1, 2, 6, 4, 8};
constexpr std::string_view ELMT[] = {"sk_normal.egp",   "sk_fire.egp",     "sk_ice.egp",
                                     "sk_electric.egp", "sk_poison.egp",   "sk_stone.egp",
                                     "sk_ice.egp",      "sk_electric.egp", "sk_poison.egp"};

// The file that the element has in place of others; empty when it has none, and nothing plays.
std::string_view file_for(const List& variants, int element) {
    return as_text(at(as_list(variants.back()), size_t(element)));
}

}  // namespace

int elmt_of(Id weapon) {
    int kind = item_db().options(weapon).blow.kind;
    return kind > 0 && size_t(kind) < std::size(BLOW_ELMT) ? BLOW_ELMT[kind] : 0;
}

int wpn_elmt(const Worn& worn) {
    bool inflicts_something = item_db().options(worn[Slot::RIGHT_HAND]).blow.kind != 0;
    return elmt_of(worn[inflicts_something ? Slot::RIGHT_HAND : Slot::LEFT_HAND]);
}

std::string_view hit_effect(int element) { return ELMT[size_t(element) < std::size(ELMT) ? size_t(element) : 0]; }

Value elmt_x(std::string_view skill, const Value& x, const Worn& worn) {
    const Record& variants = record(tables().record("data/skelmt.json"), skill);
    int element = x.is_object() && !variants.empty() ? wpn_elmt(worn) : 0;
    if (element == 0) {
        return x;
    }
    Record changed = as_record(x);
    for (const auto& [field, values] : variants) {
        const List& list = as_list(values);
        if (list.empty() || !list.back().is_array()) {
            continue;
        }
        if (std::string_view file = file_for(list, element); !file.empty()) {
            List with_file = list;
            with_file.back() = file;
            set(changed, field, std::move(with_file));
        } else {
            remove(changed, field);
        }
    }
    return changed;
}

}  // namespace velkor
