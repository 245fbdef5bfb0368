// What the own character can learn: the skills of its class, what each next level needs, and a batch of levels that
// the player has picked but not confirmed. The server decides about every level; this only says what is missing.
//
//     SkillTree tree(me, learned, batch);
//     for (const SkillTree::Row& row : tree.rows(page)) ...
//     for (const SkillTree::Need& need : tree.sk_req_list(row.key, row.lv, tree.sk_left())) ...
//
// Made anew for each picture of the window. Levels of learned skills count from 0, as in messages.
#pragma once

#include "play/character/char_nums.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

// Skills in the order in which they were picked, with how many levels of each.
class SkillBatch {
public:
    int64_t levels_of(std::string_view key) const;
    int64_t total() const;
    void add(std::string_view key);
    void take_back(std::string_view key);
    void clear() { _picked.clear(); }
    // Each as often as it shall rise: what "skillUp" takes.
    List list() const;
    const std::vector<std::pair<std::string, int64_t>>& picked() const { return _picked; }

private:
    std::vector<std::pair<std::string, int64_t>> _picked;
};

class SkillTree {
public:
    static constexpr int TABS = 4;

    SkillTree(const Record& me, const Record& learned, const SkillBatch& batch);

    struct Row {
        std::string key, name;
        int64_t lv = 0, max = 0;  // counted from 1; 0 is not learned
        bool active = false;      // can be used, and lie on a button
        int64_t order = 0, sub = 0;
        bool learned() const { return lv > 0; }
    };
    std::string title(int tab) const;
    std::vector<Row> rows(int tab) const;

    // Points that are left after the batch.
    int64_t sk_left() const;

    struct Need {
        std::string text;
        bool met;
    };
    // What it takes to learn level `next` with so many points.
    std::vector<Need> sk_req_list(std::string_view key, int64_t next, int64_t left) const;

    struct Price {
        int64_t level = 0, points = 1;
    };
    static Price price(const Value& skill, int64_t next);
    static const Value& skill(std::string_view key);
    // -1 when it isn't learned.
    int64_t level(std::string_view key) const;
    int64_t points() const { return integer(_me, "skillPoint"); }

private:
    void add_stat_needs(std::vector<Need>& needs, const Value& row, bool one_is_enough) const;

    const Record &_me, &_learned;
    const SkillBatch& _batch;
    CharNums::Stats _stats;
};

}  // namespace velkor
