#include "play/events/club_arena/arena_rank_window.h"

#include "engine/base/text.h"
#include "play/clubs/club.h"
#include "play/events/club_arena/club_arena.h"
#include "play/events/names.h"
#include "windows/form.h"
#include "windows/list_row.h"

namespace velkor {
namespace {

const GamePart<ArenaRankWindow> MADE;

}  // namespace

GameWindow::Heading ArenaRankWindow::heading() const { return {format("🛡 อันดับ %s", CLUB_ARENA)}; }

void ArenaRankWindow::build_event(Column& body) {
    constexpr TextAlign RIGHT = TextAlign::RIGHT;
    Column& rows = add_scroll_body(body);
    std::vector<ClubArena::Place> places = game.part<ClubArena>().places();
    if (const ClubArena::News& news = game.part<ClubArena>().news; places.empty() && news.last()) {
        if (news.own) {
            add_hero(rows, news.own->written());
        }
        std::vector<TableRow> best;
        best.reserve(news.ranks.size());
        for (const auto& club : news.ranks) {
            best.push_back({std::to_string(club.rank), club.name});
        }
        return add_table(rows, {{"อันดับ", 44}, {"คลับ"}}, best);
    }
    if (places.empty()) {
        return add_nothing(rows, "ยังไม่มีข้อมูลอันดับ — ระบบจะส่งมาเมื่อจบการแข่งขัน");
    }
    std::vector<TableRow> table;
    int own = -1;
    for (const ClubArena::Place& place : places) {
        if (place.club != 0 && place.club == game.part<Club>().id()) {
            own = int(table.size());
        }
        table.push_back({std::to_string(place.rank), place.name, place.master, with_commas(place.points),
                         with_commas(place.kills), with_commas(place.deaths), with_commas(place.revives)});
    }
    add_table(rows,
              {{"อันดับ", 44},
               {"คลับ"},
               {"หัวหน้า"},
               {"แต้ม", 64, RIGHT},
               {"ฆ่า", 48, RIGHT},
               {"ตาย", 48, RIGHT},
               {"ชุบ", 48, RIGHT}},
              table, own);
}

}  // namespace velkor
