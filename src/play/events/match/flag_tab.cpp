// The flag match among the competitions, and its board on the HUD.
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/text/rich.h"
#include "play/events/comp_tab.h"
#include "play/events/event_card.h"
#include "play/events/match/match_cards.h"
#include "play/events/match/match_results.h"
#include "play/events/match/team_match.h"
#include "play/events/names.h"
#include "play/events/score_board.h"
#include "windows/form.h"
#include "world/movement.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

constexpr std::initializer_list<std::string_view> WORDS = {"FLAG", "CTF", "ธง"};

void build_tab(GameHost& game, Column& body) {
    constexpr int64_t LEAST_LEVEL = 230;
    std::vector<const Match*> matches = game.part<Matches>().like(WORDS);
    const Match* match = matches.empty() ? nullptr : matches[0];
    Column& card = add_event_card(
        body, match_badge(game.part<TeamMatch>().runs(), match), std::string(FLAG_MATCH_TITLE),
        "สมัครเดี่ยว ระบบจะสุ่มแบ่งทีมแดง / ทีมน้ำเงินเมื่อครบ 10 คน — ขโมยธงฝ่ายตรงข้ามมาส่งที่ธงฝ่ายเรา ได้ 1 แต้ม ทีมที่ได้ 3 แต้มก่อน "
        "(หรือมากกว่าเมื่อหมดเวลา 30 นาที) ชนะ · ผู้ถือธงจะถูกยกเลิกสกิลล่องหน");
    std::string times = match ? match->times() : "";
    add_fact(card, "เวลาเปิดสมัคร (เวลาไทย)", times.empty() ? "ทุกวัน 14:00 · 20:00" : times);
    int64_t level = game.own_character.level();
    add_needs(card, {{format("เลเวล %d+ (ของเรา %d)", LEAST_LEVEL, level), level >= LEAST_LEVEL},
                     {"ไม่อยู่ในปาร์ตี้ (สมัครเดี่ยว)", !game.party.joined()},
                     {"รางวัล: เหรียญตรา (ชนะ 2–4 / แพ้ 1–3)"}});
    if (game.part<MatchResults>().has(MatchResults::FLAG)) {
        add_buttons(card, {{.label = "ดูผลการแข่งขันล่าสุด", .pressed = [&game] { game.part<MatchResults>().open(); }}});
    }
    add_match_cards(body, game, "สมัคร / สถานะการจับคู่", WORDS);
}

void ask(GameHost& game) {
    game.sys_info.ask("ctf");
    game.part<Matches>().ask();
}

const CompTab TAB{CompTab::FLAG, "tour", format("🚩 %s", FLAG_MATCH), ask, build_tab};

const std::string PILL = format("⚑ %s", FLAG_MATCH);

std::string side(const TeamMatch& match, const TeamMatch::Team& team, std::string_view color, std::string_view flag) {
    return colored(color, format("%s %d%s", escape_markup(match.called(team)), team.score, team.has_flag ? flag : ""));
}

std::optional<std::string> write_scores(GameHost& game) {
    const auto& match = game.part<TeamMatch>();
    if (!match.runs()) {
        return std::nullopt;
    }
    std::string text = board_title(PILL) + "  " + (match.time.over() ? "--:--" : match.time.text()) + "\n";
    text += side(match, match.left, "#ff8f7a", " 🚩") + "   vs   " + side(match, match.right, "#8fbaff", " 🏳");
    text += match.goal.empty() ? "" : "\n" + escape_markup(match.goal);
    return text + (match.way ? "\n" + colored("#7ef0ff", "➤ " + *match.way) : "");
}

// To the flag while its line shows: nobody wants to read about competitions in the middle of one.
void lead_on(GameHost& game) {
    const auto& match = game.part<TeamMatch>();
    World* world = game.now.shown();
    if (!world || !match.way || !match.flag) {
        return open_competitions(game, "tour");
    }
    if (match.carries_it) {
        return game.notices.toast(*match.way);
    }
    world->movement.send_to(world->map.standing_at({match.flag->x, match.flag->y, match.flag->z}));
}

const Scores SCORES{Scores::FLAG, "flag", PILL, write_scores, lead_on};

}  // namespace
}  // namespace velkor
