// The schools' war on the board of the HUD: the time, whose each stone is, and how many each school has.
#include "core/current_world.h"
#include "core/own_character.h"
#include "items/id.h"
#include "play/events/comp_tab.h"
#include "play/events/school_war/base_war.h"
#include "play/events/score_board.h"
#include "service/server_time.h"
#include "service/time_left.h"

#include <cmath>

namespace velkor {
namespace {

std::string title() { return board_title("⚔ " + upper_case(BASE_WAR)) + "  "; }

std::string line_of(const BaseWar& war, size_t number) {
    const BaseWar::Stone& stone = war.stones[number];
    std::string line = BaseWar::stone_name(number) + " " +
                       (stone.owner < SCHOOLS.size() ? colored(SCHOOLS[stone.owner].color, SCHOOLS[stone.owner].code)
                                                     : colored("#aaaaaa", "—")) +
                       " ";
    for (size_t i = 0; i < SCHOOLS.size(); ++i) {
        double share = stone.most > 0 ? double(stone.left[i]) / stone.most : 1;
        line += " " + colored(SCHOOLS[i].color, format("%s %d%%", SCHOOLS[i].code, std::lround(100 * share)));
    }
    return line + "\n";
}

std::string running(const BaseWar& war) {
    constexpr double SOON_OVER = 300;
    TimeLeft left(war.end() - server_time());
    bool decided = war.ctf_now() == BaseWar::DECIDED;
    std::string text =
        title() + colored(left.left() < SOON_OVER ? "#ff7b7b" : "#ffffff", decided ? "จบการแข่งขัน" : left.text()) + "\n";
    for (size_t i = 0; i < BaseWar::STONES; ++i) {
        text += line_of(war, i);
    }
    std::array<int, SCHOOLS.size()> owned = war.owned();
    for (size_t i = 0; i < SCHOOLS.size(); ++i) {
        text += (i > 0 ? "  " : "") + colored(SCHOOLS[i].color, format("%s%s %d", i == war.own_school() ? "▶" : "",
                                                                       SCHOOLS[i].code, owned[i]));
    }
    return text;
}

std::string between(const BaseWar& war) {
    size_t holder = war.status.holder;
    TimeLeft left(war.next_start() - server_time());
    return title() + "ผู้ชนะ: " +
           (holder < SCHOOLS.size() ? colored(SCHOOLS[holder].color, SCHOOLS[holder].name())
                                    : colored("#cccccc", "ไม่มี")) +
           "\n" +
           (!left.over()                        ? "เริ่มในอีก " + left.text()
            : war.ctf_now() == BaseWar::REWARDS ? "สรุปผลและแจกรางวัล"
                                                : "");
}

// Also in the town before the plant, as soon as anything was heard of it.
std::optional<std::string> write(GameHost& game) {
    constexpr uint16_t TOWN = 22;
    const auto& war = game.part<BaseWar>();
    bool near = game.own_character.map().main == TOWN && war.status.known;
    if (!war.here() && !near) {
        return std::nullopt;
    }
    int64_t phase = war.ctf_now();
    return phase == BaseWar::RUNS || phase == BaseWar::DECIDED ? running(war) : between(war);
}

void tap(GameHost& game) {
    auto& war = game.part<BaseWar>();
    if (war.here() && war.ctf_now() >= BaseWar::RUNS) {
        war.ask_to_leave();
    } else {
        open_competitions(game, "ctf");
    }
}

const std::string PILL = "⚔ " + upper_case(BASE_WAR);
const Scores SCORES{Scores::SCHOOL_WAR, "ctf", PILL, write, tap};

}  // namespace
}  // namespace velkor
