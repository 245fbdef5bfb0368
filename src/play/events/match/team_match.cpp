#include "play/events/match/team_match.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "play/attention/called_away.h"
#include "play/events/club_arena/club_arena.h"
#include "play/events/event_banner.h"
#include "play/events/on_this_map.h"
#include "windows/win_layer.h"

#include <cmath>
#include <utility>

namespace velkor {
namespace {

const GamePart<TeamMatch> MADE;

constexpr Color GOLD = "#ffd75a"_color, RED = "#ff7b7b"_color, WHITE{1, 1, 1};

std::string_view verdict(bool won) { return won ? "ทีมของเราชนะ!" : "ทีมของเราแพ้"; }

}  // namespace

TeamMatch::TeamMatch(GameHost& game) : _game(game) {
    constexpr const char *SYSTEM = "NET_MSG_GCTRL_MATCHING_SYSTEM", *CONTENTS = "NET_MSG_GCTRL_INSTANCE_CONTENTS";
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, "NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM", 59, this, &TeamMatch::take_field);
    relayed.on(_life, SYSTEM, 49, [this](const Packet&) { hide(); });
    relayed.on(_life, SYSTEM, 52, [this](const Packet& p) { decide(p, true); });
    relayed.on(_life, SYSTEM, 53, [this](const Packet& p) { decide(p, false); });
    relayed.on(_life, SYSTEM, 54, this, &TeamMatch::say_start);
    relayed.on(_life, SYSTEM, 55, this, &TeamMatch::take_time);
    relayed.on(_life, CONTENTS, 12, this, &TeamMatch::follow_flag);
    // Those of the club arena are its own.
    for (auto [kind, says, color] : {std::tuple(7, "เริ่มการแข่งขัน!", GOLD), std::tuple(8, "จบการแข่งขัน", WHITE)}) {
        relayed.on(_life, CONTENTS, kind, [this, says, color](const Packet& p) {
            if (!_game.part<ClubArena>().here()) {
                event_banner(_game, p, "CAPTURE THE FLAG", says, color);
            }
        });
    }
}

void TeamMatch::decide(const Packet& p, bool won) {
    _won = won;
    event_banner(_game, p, won ? "VICTORY" : "DEFEAT", std::string(verdict(won)), won ? GOLD : RED);
    if (p.live && !_game.part<ClubArena>().here()) {
        std::string end = "🚩 จบการแข่งขัน — " + outcome();
        _game.notices.sys_line(end);
        if (_game.winl.is_open()) {
            _game.notices.toast(end);  // the banner lies below it
        }
    }
}

std::string_view TeamMatch::called(const Team& team) const {
    std::string_view usual = &team == &left ? "ทีมแดง" : "ทีมน้ำเงิน";
    return team.name.empty() ? usual : team.name;
}

std::string TeamMatch::outcome() const {
    return _won ? format("%s  %s %d : %d %s", verdict(*_won), called(left), left.score, right.score, called(right))
                : "";
}

void TeamMatch::say_start(const Packet& p) {
    constexpr size_t WHOLE = 16;
    uint32_t count = u32_at(p.bytes, 12);
    if (p.bytes.size() >= WHOLE) {
        bool goes_on = count < std::exchange(_count, count);
        if (p.live && !goes_on) {
            _game.part<CalledAway>().to_fight();
        }
        event_banner(_game, p, count > 0 ? std::to_string(count) : "FIGHT!", count > 0 ? "เตรียมตัว" : "", WHITE);
    }
}

bool TeamMatch::runs() const { return _runs && _game.part<OnThisMap>().holds(_first); }

// Each word is about the match that is played here now. Nothing of the last one is left when the first one comes: on
// another map, or after the last one was won.
void TeamMatch::listen(const Packet& p) {
    if (_won && !_runs) {
        _first = OnThisMap::NEVER;
    }
    if (_game.part<OnThisMap>().begins(_first, p)) {
        _runs = false;
        _won.reset();
        left = right = {};
        time = {};
        goal.clear();
        way.reset();
    }
}

// Its script may show it again.
void TeamMatch::hide() {
    _runs = false;
    way.reset();
}

void TeamMatch::take_field(const Packet& p) {
    enum Field { SHOWS, TIME, LEFT, RIGHT, LEFT_SCORE = 6, RIGHT_SCORE, LEFT_FLAG, RIGHT_FLAG, GOAL };
    constexpr size_t WHOLE = 7;
    const List& m = p.values;
    if (m.size() < WHOLE) {
        return;
    }
    listen(p);
    std::string words = packet_text(m[3]);
    double number = as_real(m[5]);
    switch (as_integer(m[2], -1)) {
        case SHOWS:
            _runs = number != 0 || packet_truth(m[6]) || words == "1" || words == "true";
            if (!_runs) {
                hide();
            }
            break;
        case TIME:
            time = TimeLeft(number, p.heard);
            _runs = true;
            break;
        case LEFT:
            left.name = words;
            break;
        case RIGHT:
            right.name = words;
            break;
        case LEFT_SCORE:
            left.score = as_integer(m[5]);
            break;
        case RIGHT_SCORE:
            right.score = as_integer(m[5]);
            break;
        case LEFT_FLAG:
            left.has_flag = !words.empty();
            break;
        case RIGHT_FLAG:
            right.has_flag = !words.empty();
            break;
        case GOAL:
            goal = words;
            break;
        default:
            break;
    }
}

void TeamMatch::take_time(const Packet& p) {
    constexpr size_t WHOLE = 20;
    if (p.bytes.size() >= WHOLE) {
        listen(p);
        time = u8_at(p.bytes, 12) != 0 ? TimeLeft(s32_at(p.bytes, 16), p.heard) : TimeLeft();
    }
}

void TeamMatch::follow_flag(const Packet& p) {
    constexpr size_t WHOLE = 37;
    constexpr uint32_t NOBODY = UINT32_MAX;
    enum Event { TAKEN_BACK = 4, MOVES, HOME };
    if (p.bytes.size() < WHOLE) {
        return;
    }
    listen(p);
    int32_t event = s32_at(p.bytes, 32);
    if (event == TAKEN_BACK || event == HOME) {
        way.reset();
    }
    if (event != MOVES) {
        return;
    }
    constexpr float NEAR = 0.01f;
    bool is_carried = u32_at(p.bytes, 12) == 0;
    std::optional<Vec3> place = place_at(p.bytes, 20);
    bool somewhere = place && std::max({std::abs(place->x), std::abs(place->y), std::abs(place->z)}) > NEAR;
    carries_it = is_carried && u32_at(p.bytes, 16) == uint32_t(_game.own_character.gaea());
    way.reset();
    if (carries_it) {
        way = "ธงอยู่กับคุณ พาไปส่งที่ธงฝ่ายเรา";
    } else if (somewhere || (is_carried && u32_at(p.bytes, 16) != NOBODY)) {
        way = is_carried ? "ตามผู้ถือธง" : "ไปยังธง";
    }
    flag = somewhere ? place : std::nullopt;
}

}  // namespace velkor
