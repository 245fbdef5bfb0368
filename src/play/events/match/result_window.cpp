#include "play/events/match/result_window.h"

#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/pc_classes.h"
#include "play/clubs/club.h"
#include "play/events/club_arena/club_arena.h"
#include "play/events/names.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <algorithm>
#include <array>
#include <map>
#include <ranges>

namespace velkor {
namespace {

const GamePart<ResultWindow> MADE;

using Row = MatchResults::Row;
using Cell = MatchResults::Cell;

std::string_view kind_name(int64_t kind) {
    constexpr std::array<std::string_view, 6> NAMES = {CLUB_ARENA,       FLAG_MATCH_TITLE, BASE_WAR,
                                                       "สงครามชิงพื้นที่คลับ", "ทัวร์นาเมนต์",      CROWN_MATCH};
    return kind >= 0 && kind < int64_t(NAMES.size()) ? NAMES[size_t(kind)] : "";
}

// What the columns hold, by their type.
constexpr int64_t REWARD = 4096;
enum Type { NUMBER = 1, TEXT, CLASS, SCHOOL, CLUB, WON };

// Numbers need little room, and rewards much.
TableColumn table_column(const MatchResults::Column& column) {
    constexpr float FOR_NUMBERS = 56, FOR_REWARDS = 190;
    bool is_number = column.type <= NUMBER || column.type == WON;
    return (column.type & REWARD) != 0 ? TableColumn{column.title, FOR_REWARDS}
           : is_number                 ? TableColumn{column.title, FOR_NUMBERS, TextAlign::RIGHT}
                                       : TableColumn{column.title};
}

std::string reward_text(const Row& row) {
    auto is_some = [](const std::string& s) { return !s.empty() && s != "0"; };
    std::vector<std::string> all;
    if (!row.rewards.empty()) {
        const auto& [points, experience, money] = row.rewards[0];
        if (is_some(points)) {
            all.push_back("แต้มผลงาน " + points);
        }
        if (is_some(experience)) {
            all.push_back("EXP " + experience);
        }
        if (is_some(money)) {
            all.push_back(money + " เงิน");
        }
    }
    return all.empty() ? "-" : join(all, " · ");
}

std::string cell_text(int64_t type, const Cell& cell, const ClubArena& arena) {
    constexpr int64_t CLASSES = 20;
    if (!cell.known) {
        return "";
    }
    bool has_class = cell.whole >= 0 && cell.whole < CLASSES;
    bool has_school = cell.whole >= 0 && cell.whole < int64_t(SCHOOLS.size());
    switch (type) {
        case NUMBER:
            return short_number(cell.real);
        case TEXT:
            return cell.text;
        case CLASS:
            return has_class ? std::string(cls_th(uint32_t(1) << cell.whole)) : "";
        case SCHOOL:
            return has_school ? SCHOOLS[size_t(cell.whole)].name() : "";
        case CLUB:
            return cell.text.empty() ? arena.club_name(cell.whole) : cell.text;
        case WON:
            return cell.whole != 0 ? "ชนะ" : "แพ้";
        default:
            return cell.text.empty() ? with_commas(cell.whole) : cell.text;
    }
}

// Equal ones stay in the order in which they came.
std::vector<Row> sorted_rows(const MatchResults::Table& table) {
    auto by = size_t(table.sorted_by);
    int way = table.sort == 0 ? 0 : table.sort == 1 ? 1 : -1;
    std::multimap<double, Row> sorted;
    for (const Row& row : table.rows) {
        double number = by < row.cells.size() ? double(row.cells[by].whole) + row.cells[by].real : 0;
        sorted.emplace(way * number, row);
    }
    std::vector<Row> rows;
    std::ranges::copy(std::views::values(sorted), std::back_inserter(rows));
    return rows;
}

}  // namespace

GameWindow::Heading ResultWindow::heading() const {
    const auto& last = game.part<MatchResults>().last;
    return {format("🏆 ผลการแข่งขัน %s", last ? kind_name(last->kind) : "")};
}

void ResultWindow::opened() {
    EventWindow::opened();
    _tab = 0;
}

void ResultWindow::build_event(Column& body) {
    const auto& last = game.part<MatchResults>().last;
    if (!last || last->tables.empty()) {
        return add_nothing(add_scroll_body(body), "ไม่มีข้อมูลผลการแข่งขัน");
    }
    _tab = std::min(_tab, last->tables.size() - 1);
    if (last->tables.size() > 1) {
        std::vector<FormTab> tabs;
        for (const MatchResults::Table& table : last->tables) {
            std::string number = std::to_string(tabs.size());
            tabs.push_back({number, table.name.empty() ? format("ผล %d", tabs.size() + 1) : table.name});
        }
        add_tabs(body, tabs, std::to_string(_tab), [this](const std::string& tab) {
            _tab = size_t(whole_number(tab));
            game.winl.redraw();
        });
    }
    Column& rows = add_scroll_body(body);
    if (!last->outcome.empty()) {
        add_hero(rows, "🚩 " + last->outcome);
    }
    if (!last->stay.over()) {
        add_text(rows, "ออกจากสนามอัตโนมัติใน " + last->stay.text(), Sizes::SMALL, UiKit::GOLD);
    }
    if (last->leave != 0) {
        // Not below, where he may still be drinking and striking.
        add_buttons(rows, {{"ออกจากสนาม", BoxKind::MAIN, false, [this] { leave(); }}});
    }
    add_rows(rows, last->tables[_tab]);
}

int64_t ResultWindow::own_key(const MatchResults::Table& table) const {
    enum { CHARACTER = 1, IN_WORLD, OWN_CLUB };
    switch (table.own_key) {
        case CHARACTER:
            return uint32_t(game.own_character.cha());
        case IN_WORLD:
            return game.own_character.gaea();
        case OWN_CLUB:
            return game.part<Club>().joined() ? int64_t(game.part<Club>().id()) : -1;
        default:
            return -1;
    }
}

void ResultWindow::add_rows(Column& to, const MatchResults::Table& table) const {
    const auto& arena = game.part<ClubArena>();
    std::vector<TableColumn> columns(table.columns.size());
    std::ranges::transform(table.columns, columns.begin(), table_column);
    std::vector<TableRow> rows;
    std::vector<std::string> own_facts;
    int own = -1;
    int64_t key = own_key(table);
    for (const Row& row : sorted_rows(table)) {
        TableRow texts;
        for (size_t i = 0; i < table.columns.size(); ++i) {
            int64_t type = table.columns[i].type;
            bool is_reward = (type & REWARD) != 0;
            texts.push_back(is_reward ? reward_text(row)
                                      : cell_text(type, i < row.cells.size() ? row.cells[i] : Cell(), arena));
            if (row.key == key && !is_reward) {
                own_facts.push_back(table.columns[i].title + " " + texts.back().text);
            }
        }
        own = row.key == key ? int(rows.size()) : own;
        rows.push_back(std::move(texts));
    }
    if (own >= 0) {
        add_hero(to, "ผลของเรา: " + join(own_facts, " · "), "", "#1f3a28"_color);
    }
    add_table(to, columns, rows, own);
}

void ResultWindow::leave() {
    const auto& last = game.part<MatchResults>().last;
    net().send({{"c", "timerBox"}, {"dest", 1}, {"inst", 0}, {"p1", last ? last->leave : 0}, {"p2", 0}, {"ans", 0}});
    game.winl.close();
}

}  // namespace velkor
