#include "play/events/school_war/base_war_result_window.h"

#include "core/own_character.h"
#include "items/pc_classes.h"
#include "play/clubs/club.h"
#include "play/events/event_card.h"
#include "play/events/school_war/base_war_results.h"
#include "service/time_left.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<BaseWarResultWindow> MADE;

constexpr std::string_view ALL = "all", CLUBS = "club";

using Line = BaseWarResults::Line;

std::vector<Line> shown(const std::vector<Line>& lines, std::string_view tab) {
    std::vector<Line> some;
    std::ranges::copy_if(lines, std::back_inserter(some), [tab](const Line& line) {
        return tab == CLUBS ? line.club != 0 : line.club == 0 && (tab == ALL || tab == std::to_string(line.school));
    });
    std::ranges::sort(some, std::greater(), [tab](const Line& line) {
        uint64_t done = uint64_t(line.damage) + 10 * uint64_t(line.healing);
        return tab == CLUBS ? std::pair(line.kills, uint64_t(0)) : std::pair(line.points, done);
    });
    return some;
}

TableRow row_of(const Line& line, size_t place) {
    bool has_school = line.school < SCHOOLS.size();
    return {std::to_string(place),
            {has_school ? SCHOOLS[line.school].code : "",
             has_school ? std::optional(color_of(SCHOOLS[line.school].color)) : std::nullopt},
            line.club != 0 ? "Club" : cls_th(line.class_bit),
            line.club != 0 && !line.club_name.empty() ? line.club_name : line.name,
            with_commas(line.damage),
            with_commas(line.healing),
            std::to_string(line.kills),
            std::to_string(line.deaths),
            std::to_string(line.revives),
            std::to_string(line.points)};
}

}  // namespace

GameWindow::Heading BaseWarResultWindow::heading() const { return {format("🏆 ผลการแข่งขัน %s", BASE_WAR)}; }

void BaseWarResultWindow::opened() {
    EventWindow::opened();
    _from_field = game.part<BaseWar>().here();
}

void BaseWarResultWindow::build_event(Column& body) {
    const auto& result = game.part<BaseWarResults>().result;
    if (!result) {
        return add_nothing(add_scroll_body(body), "ยังไม่มีผลการแข่งขัน");
    }
    std::vector<FormTab> tabs{{std::string(ALL), "ทั้งหมด"}};
    for (size_t i = 0; i < SCHOOLS.size(); ++i) {
        tabs.push_back({std::to_string(i), SCHOOLS[i].name()});
    }
    tabs.push_back({std::string(CLUBS), "Club"});
    add_tabs(body, tabs, _tab, [this](const std::string& tab) {
        _tab = tab;
        game.winl.redraw();
    });
    Column& rows = add_scroll_body(body);
    bool none = result->winner >= SCHOOLS.size();
    const School* winner = none ? nullptr : &SCHOOLS[result->winner];
    Column& card = add_event_card(rows, {none ? "เสมอ" : "ผู้ชนะ", none ? UiKit::DIM : color_of(winner->color)},
                                  none ? "ไม่มีโรงเรียนใดชนะ" : format("%s %s", winner->code, winner->name()));
    if (TimeLeft left(result->stop - unix_time()); !left.over()) {
        add_text(card, "รางวัล / บังคับออก ภายในเวลา " + left.text(), Sizes::SMALL, UiKit::GOLD);
    }
    if (_from_field) {
        // Not below, where he may still be drinking and striking.
        add_buttons(card, {{"ตกลง (ออกจากสนาม)", BoxKind::MAIN, false, [this] { leave(); }}});
    }
    add_lines(rows);
}

void BaseWarResultWindow::add_lines(Column& to) const {
    constexpr TextAlign RIGHT = TextAlign::RIGHT;
    const std::vector<TableColumn> columns{
        {"อันดับ", 38},        {"โรงเรียน", 46},   {"อาชีพ", 66},       {"ชื่อตัวละคร"},        {"Damage", 62, RIGHT},
        {"รักษา", 54, RIGHT}, {"ฆ่า", 28, RIGHT}, {"ตาย", 28, RIGHT}, {"คืนชีพ", 38, RIGHT}, {"แต้ม", 36, RIGHT}};
    std::vector<Line> lines = shown(game.part<BaseWarResults>().result->lines, _tab);
    std::string_view me = game.own_character.name();
    uint32_t club = game.part<Club>().id();
    std::vector<TableRow> rows;
    int own = -1;
    for (const Line& line : lines) {
        if (line.club != 0 ? line.club == club : line.name == me) {
            own = int(rows.size());
        }
        rows.push_back(row_of(line, rows.size() + 1));
    }
    add_table(to, columns, rows, own);
}

void BaseWarResultWindow::leave() {
    if (game.part<BaseWar>().here()) {
        game.part<BaseWar>().leave();
    }
    game.winl.close();
}

}  // namespace velkor
