// The club arena among the competitions, and its board on the HUD.
#include "core/own_character.h"
#include "core/party.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/text/rich.h"
#include "hud/phone.h"
#include "play/clubs/club.h"
#include "play/clubs/club_grades.h"
#include "play/events/club_arena/arena_rank_window.h"
#include "play/events/club_arena/club_arena.h"
#include "play/events/comp_tab.h"
#include "play/events/event_card.h"
#include "play/events/match/match_cards.h"
#include "play/events/match/match_results.h"
#include "play/events/names.h"
#include "play/events/score_board.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::initializer_list<std::string_view> WORDS = {CLUB_ARENA_CODE, "ARENA"};

// Asks how the clubs did the last time, once a minute at most, while nobody knows.
class LastTime {
public:
    explicit LastTime(GameHost&) {}

    void ask(int64_t match) {
        constexpr double PAUSE = 60;
        if (!_asked || now() - *_asked > PAUSE) {
            _asked = now();
            _life.start(ask_later(match));
        }
    }

private:
    static Task<> ask_later(int64_t match) {
        constexpr double A_MOMENT = 0.9;
        co_await seconds(A_MOMENT);
        if (net().is_open()) {
            net().send({{"c", "match"}, {"op", "custom"}, {"script", match}, {"ok", true}});
        }
    }

    std::optional<double> _asked;
    Life _life;
};

void ask_for_arena(GameHost& game) {
    game.sys_info.ask("arena");
    game.part<Matches>().ask();
}

void add_wants(Control& to, GameHost& game) {
    constexpr int64_t RANK_A = 4, LEAST_LEVEL = 195;
    const auto& club = game.part<Club>();
    int64_t level = game.own_character.level();
    auto in_club = [&club](bool met) { return club.joined() ? std::optional(met) : std::nullopt; };
    add_text(to, "เงื่อนไขการสมัคร (หัวหน้าปาร์ตี้เป็นผู้กด)", Sizes::NOTE, UiKit::DIM);
    add_needs(to, {{"อยู่ในคลับ", club.joined()},
                   {"ระดับคลับ A ขึ้นไป", in_club(integer(club.club, "rank") >= RANK_A)},
                   {format("เลเวล %d+ (ของเรา %d)", LEAST_LEVEL, level), level >= LEAST_LEVEL},
                   {"เป็นหัวหน้าปาร์ตี้", game.party.leads()},
                   {"สมาชิกปาร์ตี้ทุกคนอยู่คลับเดียวกัน"},
                   {format("ยศในคลับมีสิทธิ์ลงแข่ง%s", CLUB_ARENA), in_club(game.part<ClubGrades>().can(ClubRight::MATCH))}});
}

void add_last_time(Control& body, const ClubArena& arena) {
    constexpr size_t MOST = 8;
    Column& to = add_card(body, "ผลครั้งก่อน");
    std::vector<TableRow> rows;
    for (const ClubArena::Rank& rank : arena.last_time.value_or(std::vector<ClubArena::Rank>())) {
        if (rows.size() < MOST) {
            rows.push_back({std::to_string(rank.rank), arena.club_name(rank.club)});
        }
    }
    if (rows.empty()) {
        add_text(to, format("ยังไม่มีการแข่งขัน %s — ระหว่างแข่งจะมีกระดานคะแนนด้านบนจอ และหน้าต่างผลการแข่งขันเมื่อจบ", CLUB_ARENA),
                 Sizes::NOTE, UiKit::DIM);
    } else {
        add_table(to, {{"อันดับ", 60}, {"คลับ"}}, rows);
    }
}

void build_tab(GameHost& game, Column& body) {
    const auto& arena = game.part<ClubArena>();
    std::vector<const Match*> matches = game.part<Matches>().like(WORDS);
    const Match* match = matches.empty() ? nullptr : matches[0];
    Column& card = add_event_card(
        body, match_badge(arena.runs(), match), std::string(CLUB_ARENA),
        "สงครามระหว่างคลับในสนามปิด คลับเริ่มที่ 80 แต้ม ฆ่าศัตรูได้แต้มตามค่าหัวของผู้ตาย ตายเสีย 3 แต้ม มีช่วง Double Point แต้มคูณ 2 · "
        "จบแล้วจัดอันดับคลับและส่งรางวัลทางจดหมาย");
    std::string days = match ? match->times() : "";
    add_fact(card, "วัน-เวลา (เวลาไทย)",
             (days.empty() ? "อา. จ. พ. ศ." : days) + " · สมัคร 21:20–21:30 · แข่ง 21:30 (30 นาที)");
    if (!arena.field.name.empty()) {
        int64_t level = arena.field.least_level;
        add_fact(card, "สนาม", arena.field.name + (level != 0 ? format(" · Lv %d+", level) : ""));
    }
    add_wants(card, game);

    std::vector<FormButton> buttons;
    if (!arena.places().empty()) {
        buttons.push_back(
            {.label = "อันดับระหว่างแข่ง", .pressed = [&game] { game.winl.open(game.part<ArenaRankWindow>()); }});
    }
    if (game.part<MatchResults>().has(MatchResults::ARENA)) {
        buttons.push_back({.label = "ดูผลการแข่งขันล่าสุด", .pressed = [&game] { game.part<MatchResults>().open(); }});
    }
    if (!buttons.empty()) {
        add_buttons(card, buttons);
    }
    add_match_cards(body, game, format("สมัคร %s", CLUB_ARENA), {CLUB_ARENA_CODE, "ARENA", "อารีน่า"});
    if (match && !arena.last_time) {
        game.part<LastTime>().ask(match->id);
    }
    add_last_time(body, arena);
}

const CompTab TAB{CompTab::ARENA, "arena", "🛡 " + std::string(CLUB_ARENA), ask_for_arena, build_tab};

// ---- on the HUD

constexpr std::string_view OWN = "#7ef0a8";  // of the own club

std::string title() { return board_title("🛡 " + upper_case(CLUB_ARENA)); }

std::string time_text(const TimeLeft& time) { return "  " + (time.over() ? "--:--" : time.text()); }

// Below the title. On a low screen two of them share a line.
std::string add_clubs(const GameHost& game, std::string text, const std::vector<std::string>& clubs) {
    size_t a_line = game.phone->is_low() ? 2 : 1;
    for (size_t i = 0; i < clubs.size(); ++i) {
        text += (i % a_line == 0 ? "\n" : "   ") + clubs[i];
    }
    return text;
}

std::optional<std::string> write_points(GameHost& game) {
    constexpr size_t MOST = 5;
    const auto& arena = game.part<ClubArena>();
    if (!arena.runs()) {
        return std::nullopt;
    }
    std::string text =
        title() + (arena.double_points ? "  " + colored("#ff6a2b", "x2 POINT") : "") + time_text(arena.time);
    std::vector<ClubArena::Club> clubs = arena.clubs;
    std::ranges::sort(clubs, std::greater(),
                      [](const ClubArena::Club& club) { return std::pair(club.points, club.id); });
    clubs.resize(std::min(clubs.size(), MOST));
    std::vector<std::string> lines;
    for (const ClubArena::Club& club : clubs) {
        std::string line = format("%d. %s  [b]%d[/b]", lines.size() + 1, escape_markup(club.name), club.points);
        bool own = club.id != 0 && club.id == game.part<Club>().id();
        lines.push_back(own ? colored(OWN, line) : line);
    }
    return add_clubs(game, std::move(text), lines);
}

std::optional<std::string> write_news(GameHost& game) {
    constexpr size_t MOST = 5;
    const ClubArena::News& news = game.part<ClubArena>().news;
    if (!news.last()) {
        return std::nullopt;
    }
    std::string text = title() + time_text(news.time);
    if (game.phone->is_low()) {
        return text;  // others fight there, and who leads is a tap away
    }
    if (news.own) {
        text += "\n" + colored(OWN, news.own->written());
    }
    std::vector<std::string> lines;
    for (size_t i = 0; i < std::min(news.ranks.size(), MOST); ++i) {
        lines.push_back(format("%d. %s", news.ranks[i].rank, escape_markup(news.ranks[i].name)));
    }
    return add_clubs(game, std::move(text), lines);
}

void open_ranks(GameHost& game) { game.winl.open(game.part<ArenaRankWindow>()); }

const Scores POINTS{Scores::ARENA, "arena", "🛡 ARENA", write_points, open_ranks};
const Scores NEWS{Scores::ARENA_NEWS, "arena", "🛡 ARENA", write_news, open_ranks};

}  // namespace
}  // namespace velkor
