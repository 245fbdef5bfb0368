// What can be made of what, and who may make it. The server decides; these rules say it beforehand.
//
//     Recipes recipes;
//     if (!recipes.load()) ...
//     Means means = Means::of(game);
//     for (const Recipe* recipe : recipes.rows({.type = 7, .only_possible = true}, means)) ...
//     if (recipes.why(*recipe, means).can) make(*recipe, recipes.most(*recipe, means));
//
// Recipes belong to types of production. Some types are open to everybody, others are studied for points, and a few
// recipes have to be read in a book first.
#pragma once

#include "core/game_host.h"
#include "items/id.h"

#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

namespace velkor {

struct Recipe {
    struct Part {
        Id item;
        int64_t n = 1;
    };

    int64_t key = 0;
    std::vector<Part> mats;
    Part res;
    int rate = 100;     // percent of all tries that succeed
    int64_t price = 0;  // of each
    double delay = 0;   // seconds for each
    bool learn = false;
    int lv = 0;
    int type = 0;

    bool certain() const { return rate >= 100; }
    // None for everybody.
    std::optional<int> least_level() const;
};

// What somebody has to make things with.
struct Means {
    int64_t level = 1, money = 0;
    std::unordered_map<Id, int64_t> items;

    static Means of(const GameHost& game);
    int64_t count_of(Id item) const;
};

class Recipes {
public:
    static constexpr int TYPES = 12, MOST_RUNS = 99;

    // False without a table of recipes. Once there are some, it reads nothing again.
    bool load();

    std::vector<Recipe> recipes;  // the easiest first
    std::vector<std::string> types;
    std::set<int> pub{0, 10};  // types for everybody
    std::set<int> unable;      // and for nobody
    int pmax = 4;              // points to study with
    std::set<int> studied;     // by the character, as the server has it
    std::set<int64_t> books;   // recipes that it has read

    const Recipe* find(int64_t key) const;
    std::string type_name(int type) const;

    bool usable(int type) const;
    // Points that are left.
    int points() const;
    bool learned(const Recipe& recipe) const { return !recipe.learn || books.contains(recipe.key); }

    // How often it can be made.
    static int most(const Recipe& recipe, const Means& means);
    enum Stock { NOTHING, SOME, ENOUGH };
    static Stock stock(const Recipe& recipe, const Means& means);
    struct Why {
        // Others are indexes of the game's own texts.
        static constexpr int LOW_LEVEL = -1, NO_PRICE = -2;
        int code;
        bool can;
    };
    Why why(const Recipe& recipe, const Means& means) const;

    struct Filter {
        static constexpr int ALL = -1;
        int type = ALL;  // all means those that the character may use
        size_t cls = 0;  // which class wants it: one of CLASSES
        bool only_possible = false;
    };
    // Bits of the class for men and women; the first stands for everybody.
    static const std::vector<uint32_t> CLASSES;
    std::vector<const Recipe*> rows(const Filter& filter, const Means& means) const;
};

}  // namespace velkor
