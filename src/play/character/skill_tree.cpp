/*
 * Works out which skills a class can learn and what each next level costs and asks for. A
 * SkillBatch counts picked levels per skill; a SkillTree reads it beside the learned levels and
 * changes neither. rows() gives the skills of a tab, sk_left() takes the batch's price off the
 * unspent points, and sk_req_list() compares one level's needs with the character. The tree keeps
 * references to the records and the batch, so these must outlive it.
 */
#include "play/character/skill_tree.h"

#include "core/game_texts.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"

#include <algorithm>
#include <tuple>

namespace velkor {
namespace {

// The first of the four groups of skills of each class.
struct SkillClass {
    // An entry fits when it shares at least one bit with the character's "cls": both 2 and 128
    // find the second entry.
    int64_t bits;
    // The tab is added to this to get the main number of a skill's Id: group 4 and tab 2 show the
    // skills with main 6.
    int group;
    std::string_view titles;
};
constexpr SkillClass SK_CLS[] = {
    {1 | 64, 0, "SKILL_TAB_TITLE_FIGHTER"},        {2 | 128, 4, "SKILL_TAB_TITLE_ARMS"},
    {4 | 256, 8, "SKILL_TAB_TITLE_ARCHER"},        {8 | 512, 12, "SKILL_TAB_TITLE_SPIRIT"},
    {16 | 32, 30, "SKILL_TAB_TITLE_EXTREME_M"},    {1024 | 2048, 36, "SKILL_TAB_TITLE_SCIENTIST"},
    {4096 | 8192, 43, "SKILL_TAB_TITLE_ASSASSIN"}, {16384 | 32768, 56, "SKILL_TAB_TITLE_TRICKER"},
};

// The first entry that fits wins. A missing "cls" reads as 1, and bits that fit no entry give the
// first class, so there is always a result.
const SkillClass& class_of(const Record& me) {
    int64_t bits = integer(me, "cls", 1);
    auto found = std::ranges::find_if(SK_CLS, [bits](const SkillClass& c) { return (c.bits & bits) != 0; });
    return found == std::end(SK_CLS) ? SK_CLS[0] : *found;
}

// Least stats, in the order of the table's columns.
constexpr std::pair<CharNums::Stat, std::string_view> SK_ST[] = {{CharNums::POW, "พลัง"},
                                                                 {CharNums::STR, "ความแข็งแรง"},
                                                                 {CharNums::SPI, "จิต"},
                                                                 {CharNums::DEX, "ความคล่อง"},
                                                                 {CharNums::STA, "ความอดทน"}};

const Record& skills() { return tables().record("data/skills.json"); }

// "ml" goes before the number of rows in "lv", which only counts when "ml" is missing.
int64_t levels(const Value& skill) { return integer(skill, "ml", int64_t(list(skill, "lv").size())); }

}  // namespace

// ---- the batch

int64_t SkillBatch::levels_of(std::string_view key) const {
    auto found = std::ranges::find(_picked, key, &std::pair<std::string, int64_t>::first);
    return found == _picked.end() ? 0 : found->second;
}

int64_t SkillBatch::total() const {
    int64_t sum = 0;
    for (const auto& [key, count] : _picked) {
        sum += count;
    }
    return sum;
}

// Picking a skill again raises its count in place, so the order is that of the first picks.
void SkillBatch::add(std::string_view key) {
    auto found = std::ranges::find(_picked, key, &std::pair<std::string, int64_t>::first);
    if (found == _picked.end()) {
        _picked.emplace_back(key, 1);
    } else {
        ++found->second;
    }
}

// The count goes down inside the test, and only for the matching key. At 2 it becomes 1 and the
// entry stays; at 1 it becomes 0 and the entry goes, so no entry is left with 0. An unknown key
// changes nothing.
void SkillBatch::take_back(std::string_view key) {
    std::erase_if(_picked, [key](auto& picked) { return picked.first == key && --picked.second <= 0; });
}

// A skill picked three times appears as three equal pairs in a row, not as a pair with a count.
List SkillBatch::list() const {
    List all;
    for (const auto& [key, count] : _picked) {
        for (int64_t i = 0; i < count; ++i) {
            all.push_back(Id::from_key(key).pair());
        }
    }
    return all;
}

// ---- the tree

SkillTree::SkillTree(const Record& me, const Record& learned, const SkillBatch& batch)
    : _me(me), _learned(learned), _batch(batch), _stats(CharNums::stat_base(me)) {
    // Needs are held against the base, the character's "stats" and the bonus of items together.
    // The sum is taken once, so a tree doesn't follow later changes of stats, though it reads
    // levels and the batch afresh.
    CharNums::Stats bonus = CharNums::item_stat_bonus(me);
    for (size_t i = 0; i < _stats.size(); ++i) {
        _stats[i] += as_integer(at(velkor::list(me, "stats"), i)) + bonus[i];
    }
}

const Value& SkillTree::skill(std::string_view key) { return at(skills(), key); }

int64_t SkillTree::level(std::string_view key) const { return integer(_learned, key, -1); }

std::string SkillTree::title(int tab) const {
    std::string title = game_text(class_of(_me).titles, size_t(tab));
    return title.empty() ? std::to_string(tab + 1) : title;
}

std::vector<SkillTree::Row> SkillTree::rows(int tab) const {
    constexpr int64_t ACTIVE = 0;
    std::vector<Row> rows;
    for (const auto& [key, skill] : skills()) {
        Id id = Id::from_key(key);
        int64_t level = this->level(key);
        // A skill with "view" set appears only once it has been learned.
        bool hidden = truth(skill, "view") && level < 0;
        if (!id || id.main != class_of(_me).group + tab || hidden) {
            continue;
        }
        // The level turns here from counting from 0 to counting from 1: -1 becomes 0, which Row
        // takes as not learned.
        rows.push_back({.key = key,
                        .name = std::string(text(skill, "n", key)),
                        .lv = level + 1,
                        .max = levels(skill),
                        .active = integer(skill, "r") == ACTIVE && level >= 0,
                        .order = integer(skill, "g"),
                        .sub = id.sub});
    }
    // Sorted by "g", and by sub where that is equal, so the order of the keys in the file doesn't
    // show.
    std::ranges::sort(rows, {}, [](const Row& row) { return std::tuple(row.order, row.sub); });
    return rows;
}

// The row of "le" for a level holds the character level first and the points second; missing
// points count as 1. A negative level reads the first row.
SkillTree::Price SkillTree::price(const Value& skill, int64_t next) {
    const Value& row = at(list(skill, "le"), size_t(std::max<int64_t>(0, next)));
    return {as_integer(at(row, size_t(0))), as_integer(at(row, 1), 1)};
}

// Each picked level is paid at its own price. A skill at level 2 with two picks costs the prices
// of levels 3 and 4; an unlearned one starts at -1 and so pays from level 0. The result can fall
// below 0, which SkillsTab::fit relies on.
int64_t SkillTree::sk_left() const {
    int64_t left = points();
    for (const auto& [key, count] : _batch.picked()) {
        for (int64_t next = level(key) + 1, i = 0; i < count; ++i) {
            left -= price(skill(key), next + i).points;
        }
    }
    return left;
}

// Returns met and unmet needs alike, in the order shown: character level, points, an earlier skill
// if there is one, then stats. The caller chooses which points count by passing left, while picked
// levels of the earlier skill count in any case.
std::vector<SkillTree::Need> SkillTree::sk_req_list(std::string_view key, int64_t next, int64_t left) const {
    Price price = SkillTree::price(skill(key), next);
    std::vector<Need> needs{{format("เลเวลตัวละคร %d", price.level), integer(_me, "level", 1) >= price.level},
                            {format("แต้มสกิล %d", price.points), left >= price.points}};
    const Value& further = at(tables().record("data/skillreq.json"), key);
    const Value& row = at(list(further, "l"), size_t(std::max<int64_t>(0, next)));
    if (Id before = Id::from(at(further, "r"))) {
        std::string other = before.key();
        // Counts from 0, so 4 is shown as Lv. 5. An unlearned skill with five picks has -1 + 5 = 4
        // and meets it.
        int64_t needed = as_integer(at(row, size_t(0)));
        needs.push_back({format("สกิล %s Lv. %d", text(skill(other), "n", other), needed + 1),
                         level(other) + _batch.levels_of(other) >= needed});
    }
    add_stat_needs(needs, row, truth(further, "o"));
    return needs;
}

// Either each stat is a need of its own, or, with one_is_enough, all of them share one line that
// is met as soon as one stat suffices.
void SkillTree::add_stat_needs(std::vector<Need>& needs, const Value& row, bool one_is_enough) const {
    std::vector<std::string> choices;
    bool has_one = false;
    for (size_t i = 0; i < std::size(SK_ST); ++i) {
        const auto& [stat, name] = SK_ST[i];
        // The columns are shifted by one because column 0 holds the level of the earlier skill.
        int64_t least = as_integer(at(row, i + 1)), has = _stats[stat];
        // 0 means that this stat isn't asked for. Without this skip it would count as met and
        // fulfil a choice of one.
        if (least <= 0) {
            continue;
        }
        if (one_is_enough) {
            choices.push_back(format("%s %d", name, least));
            has_one |= has >= least;
        } else {
            std::string missing = has < least ? format(" · ขาดอีก %d", least - has) : "";
            needs.push_back({format("%s %d (มี %d%s)", name, least, has, missing), has >= least});
        }
    }
    if (!choices.empty()) {
        needs.push_back({format("%s (อย่างใดอย่างหนึ่ง)", join(choices, " หรือ ")), has_one});
    }
}

}  // namespace velkor
