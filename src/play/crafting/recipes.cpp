#include "play/crafting/recipes.h"

#include "core/bag.h"
#include "core/game_texts.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t NONE = 65535;  // in the columns of chance and level

Recipe::Part part_of(const Value& row) {
    return {Id::from(List{at(row, size_t(0)), at(row, 1)}), as_integer(at(row, 2))};
}

Recipe recipe_of(const Value& row) {
    Recipe recipe{.key = as_integer(at(row, size_t(0))),
                  .res = part_of(at(row, 2)),
                  .rate = int(std::clamp<int64_t>(as_integer(at(row, 3)), 0, NONE)),
                  .price = as_integer(at(row, 4)),
                  .delay = as_real(at(row, 5)),
                  .learn = as_truth(at(row, 6)),
                  .lv = int(std::clamp<int64_t>(as_integer(at(row, 7)), 0, NONE)),
                  .type = int(std::clamp<int64_t>(as_integer(at(row, 8), -1), -1, NONE))};
    for (const Value& material : as_list(at(row, 1))) {
        if (Recipe::Part part = part_of(material); part.n > 0) {
            recipe.mats.push_back(part);
        }
    }
    return recipe;
}

std::set<int> numbers_of(const List& list) {
    std::set<int> numbers;
    for (const Value& number : list) {
        numbers.insert(int(as_integer(number, -1)));
    }
    return numbers;
}

}  // namespace

const std::vector<uint32_t> Recipes::CLASSES{0,           2 | 128, 1 | 64,      4 | 256,       8 | 512,
                                             1024 | 2048, 16 | 32, 4096 | 8192, 16384 | 32768, 262144 | 524288};

std::optional<int> Recipe::least_level() const { return lv == 0 || lv == NONE ? std::nullopt : std::optional(lv); }

Means Means::of(const GameHost& game) {
    Means means{.level = game.own_character.level(), .money = game.bag.money()};
    for (const auto& [cell, item] : game.bag.inv) {
        means.items[Id::from(at(item, "id"))] += std::max<int64_t>(integer(item, "n", 1), 1);
    }
    return means;
}

int64_t Means::count_of(Id item) const {
    auto found = items.find(item);
    return found == items.end() ? 0 : found->second;
}

// ---- the tables

bool Recipes::load() {
    if (!recipes.empty()) {
        return true;
    }
    const Record& rules = tables().record("data/prodcfg.json");
    if (at(rules, "pub").is_array()) {
        pub = numbers_of(list(rules, "pub"));
    }
    unable.merge(numbers_of(list(rules, "unable")));
    pmax = int(std::clamp<int64_t>(integer(rules, "points", 4), 0, TYPES));

    const Record& table = tables().record("data/recipes.json");
    if (table.empty()) {
        return false;
    }
    types.clear();
    for (const Value& name : list(table, "types")) {
        types.emplace_back(as_text(name));
    }
    for (const Value& row : list(table, "r")) {
        if (Recipe recipe = recipe_of(row); item_db().get_def(recipe.res.item)) {
            recipes.push_back(std::move(recipe));
        }
    }
    std::ranges::sort(recipes, {}, [](const Recipe& recipe) { return std::pair(recipe.lv, recipe.key); });
    return true;
}

const Recipe* Recipes::find(int64_t key) const {
    auto found = std::ranges::find(recipes, key, &Recipe::key);
    return found == recipes.end() ? nullptr : &*found;
}

std::string Recipes::type_name(int type) const {
    bool known = type >= 0 && size_t(type) < types.size() && !types[size_t(type)].empty();
    return game_text("PRODUCT_TYPE_STRING", size_t(type + 1), known ? types[size_t(type)] : format("หมวด %d", type));
}

// ---- who may make it

bool Recipes::usable(int type) const {
    return !unable.contains(type) && (pub.contains(type) || studied.contains(type));
}

int Recipes::points() const {
    auto used = std::ranges::count_if(studied, [this](int type) { return !pub.contains(type); });
    return std::max(0, pmax - int(used));
}

int Recipes::most(const Recipe& recipe, const Means& means) {
    if (recipe.price <= 0) {
        return 0;
    }
    int64_t runs = std::min<int64_t>(MOST_RUNS, means.money / recipe.price);
    for (const Recipe::Part& material : recipe.mats) {
        runs = std::min(runs, means.count_of(material.item) / material.n);
    }
    return int(std::max<int64_t>(0, runs));
}

Recipes::Stock Recipes::stock(const Recipe& recipe, const Means& means) {
    if (most(recipe, means) > 0) {
        return ENOUGH;
    }
    bool some = std::ranges::any_of(recipe.mats, [&](const Recipe::Part& m) { return means.count_of(m.item) > 0; });
    return some ? SOME : NOTHING;
}

Recipes::Why Recipes::why(const Recipe& recipe, const Means& means) const {
    enum : int { NO_MATERIALS, UNCERTAIN, CERTAIN, NO_BOOK, NO_MONEY, NOT_STUDIED = 8 };
    if (!usable(recipe.type)) {
        return {NOT_STUDIED, false};
    }
    if (!learned(recipe)) {
        return {NO_BOOK, false};
    }
    if (means.level < recipe.least_level().value_or(0)) {
        return {Why::LOW_LEVEL, false};
    }
    if (recipe.price <= 0) {
        return {Why::NO_PRICE, false};
    }
    if (means.money < recipe.price) {
        return {NO_MONEY, false};
    }
    if (stock(recipe, means) != ENOUGH) {
        return {NO_MATERIALS, false};
    }
    return {recipe.certain() ? CERTAIN : UNCERTAIN, true};
}

std::vector<const Recipe*> Recipes::rows(const Filter& filter, const Means& means) const {
    uint32_t wanted = filter.cls < CLASSES.size() ? CLASSES[filter.cls] : 0;
    std::vector<const Recipe*> found;
    for (const Recipe& recipe : recipes) {
        bool of_type = filter.type == Filter::ALL ? usable(recipe.type) : recipe.type == filter.type;
        if (!of_type) {
            continue;
        }
        uint32_t wearers = item_db().get_def(recipe.res.item).cls;
        if (wanted != 0 && wearers != 0 && (wearers & wanted) == 0) {
            continue;
        }
        if (!filter.only_possible || why(recipe, means).can) {
            found.push_back(&recipe);
        }
    }
    return found;
}

}  // namespace velkor
