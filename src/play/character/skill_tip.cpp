/*
 * Builds the coloured lines of a skill's tip from the skill's own record and from an entry in
 * skilltip.json that may be absent. sk_tip_lines makes a Tip for a single call, and lines() runs
 * the steps in reading order: level and target, numbers, needs of the next level, effects,
 * description. The steps append to the shared _lines, which is handed out at the end. Levels count
 * from 0 inside and from 1 in the text, with -1 for a skill that isn't learned.
 */
#include "play/character/skill_tip.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "style/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr Color GREEN = "#7dff8a"_color, RED = "#ff7a7a"_color, SKY = "#9fc3ff"_color, WATER = "#9fe0ff"_color,
                SAND = "#e8e0c8"_color, ORANGE = "#ffb070"_color;

constexpr std::string_view KINDS[] = {"สกิลใช้งาน", "สกิลติดตัว"};
constexpr std::string_view TARGETS[] = {"ตัวเอง", "เป้าหมาย", "ตัวเอง→เป้าหมาย", "พื้นที่", "พื้นที่"};

// What a skill does at one of its levels.
enum Column { REST, RANGE, MOST_TARGETS, MP, SP };

// Beyond the last row the last one serves: with 3 rows, level 7 reads index 2. A negative level
// would turn into a huge size_t and end at the last row as well, so lines() clamps it to 0 first.
const Value& row_at(const List& rows, int64_t level) {
    return rows.empty() ? at(rows, size_t(0)) : rows[std::min(size_t(level), rows.size() - 1)];
}

// A field may hold one text or a list of texts; each value is tried both ways. Texts of nothing
// but blanks are dropped, while the others keep their blanks.
std::vector<std::string> filled_texts(std::initializer_list<const Value*> values) {
    std::vector<std::string> texts;
    auto add = [&texts](const Value& value) {
        if (std::string_view text = as_text(value); !trimmed(text).empty()) {
            texts.emplace_back(text);
        }
    };
    for (const Value* value : values) {
        add(*value);
        for (const Value& one : as_list(*value)) {
            add(one);
        }
    }
    return texts;
}

// Good for one call of lines(), which moves the collected lines out. It keeps references and a
// view of the key, so the tree and the key must outlive it.
class Tip {
public:
    Tip(const SkillTree& tree, std::string_view key)
        : _tree(tree),
          _key(key),
          _skill(SkillTree::skill(key)),
          _about(at(record(tables().record("data/skilltip.json"), "skills"), key)),
          _level(tree.level(key)),
          _levels(integer(_skill, "ml", int64_t(list(_skill, "lv").size()))) {}

    std::vector<TipLine> lines() {
        if (_skill.is_null()) {
            return {};
        }
        // An unlearned skill, at -1, shows the numbers of its first level. The inner max keeps the
        // upper bound from falling below the lower one when there are no levels, which std::clamp
        // doesn't allow.
        int64_t shown = std::clamp<int64_t>(_level, 0, std::max<int64_t>(0, _levels - 1));
        add_kind();
        add_numbers(row_at(list(_skill, "lv"), shown));
        add_needs();
        if (!_about.is_null()) {
            add_effects(row_at(list(_about, "L"), shown));
        }
        std::string_view story = text(_skill, "d");
        // The trimmed copy only decides whether there is something to tell; a description of just
        // "skip" counts as none. What is shown is the text as it was stored.
        if (std::string told = trimmed(story); !told.empty() && !same_letters(told, "skip")) {
            add(std::string(story), UiKit::DIM);
        }
        // A member isn't moved on return by itself; without std::move the whole list would be
        // copied.
        return std::move(_lines);
    }

private:
    bool learned() const { return _level >= 0; }
    void add(std::string text, Color color) { _lines.push_back({std::move(text), color}); }
    void add_filled(std::string_view before, std::string_view text, Color color) {
        if (!text.empty()) {
            add(std::string(before) + std::string(text), color);
        }
    }

    void add_kind() {
        // Level 2 of 10 reads "Lv. 3 / 10".
        learned() ? add(format("Lv. %d / %d", _level + 1, _levels), UiKit::GOLD)
                  : add(format("ยังไม่ได้เรียน (สูงสุด %d ระดับ)", _levels), UiKit::DIM);
        int64_t kind = integer(_skill, "r");
        // Only 0 and 1 have a name in KINDS; other numbers get the general word instead of reading
        // past the array.
        std::string_view name = kind == 0 || kind == 1 ? KINDS[kind] : "สกิล";
        // Kept within TARGETS whatever the data holds: 9 reads the last entry, and a missing "tar"
        // reads entry 1.
        auto target = std::clamp<int64_t>(integer(_skill, "tar", 1), 0, std::size(TARGETS) - 1);
        add(format("%s · %s", name, TARGETS[target]), UiKit::INK);
    }

    void add_numbers(const Value& row) {
        auto number = [&row](size_t column) { return as_integer(at(row, column)); };
        // Costs are listed here only for a skill without an entry in skilltip.json; with one,
        // add_effects shows its "rq" text instead. The row must reach as far as the SP column, so
        // it needs at least five values.
        if (_about.is_null() && as_list(row).size() > SP) {
            std::vector<std::string> costs;
            for (auto [column, name] : {std::pair(MP, "MP"), {SP, "SP"}}) {
                if (number(column) != 0) {
                    costs.push_back(format("%s %d", name, number(column)));
                }
            }
            add_filled("ใช้ ", join(costs, " · "), UiKit::INK);
        }
        if (!as_list(row).empty()) {
            add(format("คูลดาวน์ %.1f วินาที", as_real(at(row, size_t(REST)))), UiKit::INK);
        }
        int64_t range = integer(_skill, "range");
        // A range on the skill itself goes before the one in the level's row. When both are 0,
        // there is no line.
        if (range = range != 0 ? range : number(RANGE); range != 0) {
            add(format("ระยะ %d", range), UiKit::INK);
        }
        if (number(MOST_TARGETS) > 1) {
            add(format("เป้าหมายสูงสุด %d", number(MOST_TARGETS)), UiKit::INK);
        }
    }

    void add_needs() {
        // For an unlearned skill this is 0, the first level. At level 9 of 10 it is 10, which is
        // no longer below _levels, so the line about the highest level is shown.
        int64_t next = _level + 1;
        if (next < _levels && next < int64_t(list(_skill, "le").size())) {
            add(learned() ? format("เงื่อนไขระดับถัดไป (Lv. %d)", next + 1) : "เงื่อนไขการเรียน", UiKit::GOLD);
            // Judged by the points before the batch is paid for, as next is also counted from the
            // learned level and not from the picked ones.
            for (const SkillTree::Need& need : _tree.sk_req_list(_key, next, _tree.points())) {
                add((need.met ? "✔ " : "✖ ") + need.text, need.met ? GREEN : RED);
            }
        } else if (learned()) {
            add("ระดับสูงสุดแล้ว", GREEN);
        }
    }

    void add_effects(const Value& row) {
        const Value& headings = at(tables().record("data/skilltip.json"), "tpl");
        add_filled("", join(filled_texts({&at(_about, "t"), &at(_about, "g")}), " · "), SKY);
        add_filled("อาวุธ: ", text(_about, "w"), SKY);
        add_filled("ใช้: ", text(row, "rq"), SKY);
        add_filled("", text(row, "sc"), UiKit::INK);
        add_group(text(headings, "eff", "ผลของสกิล"), UiKit::GOLD,
                  filled_texts({&at(row, "ty"), &at(row, "im"), &at(row, "sp")}), SAND);
        for (std::string& status : filled_texts({&at(row, "bl")})) {
            add(std::move(status), ORANGE);
        }
        add_group(text(headings, "link", "สกิลเชื่อมโยง"), WATER, filled_texts({&at(row, "ln")}), WATER);
    }

    // The heading appears only with at least one text below it, so callers can pass groups that
    // may be empty.
    void add_group(std::string_view heading, Color color, std::vector<std::string> texts, Color ink) {
        if (texts.empty()) {
            return;
        }
        add(std::string(heading), color);
        for (std::string& text : texts) {
            add(std::move(text), ink);
        }
    }

    // Members are set in the order of their declaration: _level needs nothing of the others, but
    // _levels reads _skill, which must stay above it.
    const SkillTree& _tree;
    std::string_view _key;
    const Value &_skill, &_about;
    int64_t _level, _levels;
    std::vector<TipLine> _lines;
};

}  // namespace

std::vector<TipLine> sk_tip_lines(const SkillTree& tree, std::string_view key) { return Tip(tree, key).lines(); }

}  // namespace velkor
