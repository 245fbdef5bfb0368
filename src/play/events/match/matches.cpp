#include "play/events/match/matches.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "play/attention/called_away.h"
#include "play/events/match/instance_text.h"
#include "play/events/names.h"
#include "service/net.h"
#include "style/sizes.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <array>
#include <utility>

namespace velkor {
namespace {

const GamePart<Matches> MADE;

constexpr char CALL[] = "match";

Asker caller(int64_t id) { return {Asker::GAME, std::to_string(id)}; }

// One that isn't open yet is as closed as any other.
int64_t state_of(int64_t said) { return said == Match::NOT_YET ? int64_t(Match::CLOSED) : said; }

std::vector<Match::Start> starts_of(const List& slots) {
    constexpr size_t WHOLE = 4;
    std::vector<Match::Start> starts;
    for (const Value& slot : slots) {
        if (as_list(slot).size() >= WHOLE) {
            starts.push_back({as_integer(at(slot, 0)), as_integer(at(slot, 1)), as_integer(at(slot, 2))});
        }
    }
    return starts;
}

}  // namespace

// ---- a competition

bool Match::is_like(std::initializer_list<std::string_view> words) const {
    return contains_letters(join(std::array{shown_name(), sub, name, main}, " "), words);
}

std::string Match::shown_name() const {
    for (const std::string& key : {sub, name}) {
        if (std::string text = instance_text(key); !text.empty()) {
            return text;
        }
    }
    std::string all = join(std::array{sub, name, main}, " ");
    if (contains_letters(all, {CLUB_ARENA_CODE, "ARENA"})) {
        return std::string(CLUB_ARENA);
    }
    if (contains_letters(all, {"FLAG", "CTF"})) {
        return std::string(FLAG_MATCH_TITLE);
    }
    return name.empty() ? format("การแข่งขัน #%d", id) : name;
}

std::string Match::times() const {
    constexpr std::array<std::string_view, 8> DAYS = {"ทุกวัน", "อา.", "จ.", "อ.", "พ.", "พฤ.", "ศ.", "ส."};
    std::vector<std::string> all;
    for (const Start& start : starts) {
        std::string_view day =
            start.weekday >= 0 && start.weekday < int64_t(DAYS.size()) ? DAYS[size_t(start.weekday)] : "";
        all.push_back(format("%s %02d:%02d", day, start.hour, start.minute));
    }
    return join(all, " · ");
}

// ---- all of them

Matches::Matches(GameHost& game) : _game(game) {
    constexpr const char* SYSTEM = "NET_MSG_GCTRL_MATCHING_SYSTEM";
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, "NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM", 12, this, &Matches::take_match);
    relayed.on(_life, "NET_MSG_GCTRL_MATCHING_UPDATE_JOIN_COUNT_AC", this, &Matches::count_entrants);
    relayed.on(_life, SYSTEM, 0, this, &Matches::say_fault);
    relayed.on(_life, SYSTEM, 7, this, &Matches::say_words);
    relayed.on(_life, SYSTEM, 8, this, &Matches::call);
    relayed.on(_life, SYSTEM, 20, this, &Matches::take_state);
    relayed.on(_life, SYSTEM, 21, this, &Matches::take_state);
    relayed.on(_life, SYSTEM, 22, this, &Matches::take_own_state);
    relayed.on(_life, SYSTEM, 23, [this](const Packet& p) {
        if (p.live) {
            _game.notices.sys_line("🚩 สมัครเข้าร่วมการแข่งขันแล้ว — รอระบบจับคู่");
        }
    });
    game.own_character.anew.connect(_life, [this] { _own.clear(); });
    net().ended.connect(_life, [this] {
        _joining.clear();
        _ready.reset();
        _asked.reset();
    });
}

void Matches::complain(const std::string& text) const { _game.notices.say_sys("🚩 " + text); }

void Matches::ask() {
    constexpr double PAUSE = 5;
    if (!_asked || now() - *_asked > PAUSE) {
        _asked = now();
        net().send({{"c", "match"}, {"op", "info"}});
    }
}

std::vector<const Match*> Matches::like(std::initializer_list<std::string_view> words) const {
    std::vector<const Match*> found;
    for (const Match& match : _all) {
        if (match.is_like(words)) {
            found.push_back(&match);
        }
    }
    return found;
}

const Match* Matches::find(int64_t id) const {
    auto found = std::ranges::find(_all, id, &Match::id);
    return found == _all.end() ? nullptr : &*found;
}

int64_t Matches::own_state(int64_t id) const {
    auto found = _own.find(id);
    return found == _own.end() ? int64_t(OUT) : found->second;
}

std::optional<uint32_t> Matches::entrants(int64_t id) const {
    auto found = _entrants.find(id);
    return found == _entrants.end() ? std::nullopt : std::optional(found->second);
}

// ---- what the server says about them

void Matches::take_match(const Packet& p) {
    constexpr size_t WHOLE = 19;
    const List& m = p.values;
    if (m.size() < WHOLE) {
        return;
    }
    Match match{.id = as_integer(m[2]),
                .state = state_of(as_integer(m[4])),
                .main = packet_text(m[6]),
                .sub = packet_text(m[7]),
                .name = packet_text(m[8]),
                .starts = starts_of(as_list(m[13])),
                .places = as_integer(m[18])};
    auto known = std::ranges::find(_all, match.id, &Match::id);
    if (known == _all.end()) {
        _all.push_back(std::move(match));
        return;
    }
    bool has_opened = known->state != Match::OPEN && match.state == Match::OPEN;
    *known = std::move(match);
    if (has_opened && own_state(known->id) == PLAYS) {
        _own.erase(known->id);  // its end was told while there was no line
    }
    if (has_opened && p.live) {
        _game.notices.sys_line(format("🚩 %s เปิดรับสมัครแล้ว (เมนู › กิจกรรมแข่งขัน)", known->shown_name()));
    }
}

void Matches::take_state(const Packet& p) {
    constexpr size_t WHOLE = 20;
    if (p.bytes.size() < WHOLE) {
        return;
    }
    auto known = std::ranges::find(_all, int64_t(u32_at(p.bytes, 16)), &Match::id);
    if (known == _all.end()) {
        return ask();
    }
    known->state = state_of(u32_at(p.bytes, 12));
}

void Matches::take_own_state(const Packet& p) {
    constexpr size_t WHOLE = 20;
    if (p.bytes.size() >= WHOLE) {
        int64_t id = u32_at(p.bytes, 16), state = u32_at(p.bytes, 12);
        // What was told before the command arrived says nothing about it.
        bool is_new = std::exchange(_own[id], state) != state;
        if (is_new) {
            _joining.erase(id);
        }
        if (is_new && state == PLAYS && p.live) {
            _game.part<CalledAway>().to_come_along();
        }
    }
}

void Matches::count_entrants(const Packet& p) {
    constexpr size_t WHOLE = 16;
    if (p.bytes.size() >= WHOLE) {
        _entrants[u32_at(p.bytes, 8)] = u32_at(p.bytes, 12);
    }
}

void Matches::say_fault(const Packet& p) {
    constexpr size_t WHOLE = 24;
    constexpr std::array<std::string_view, 5> FAULTS = {"สมัครไม่สำเร็จ", "หัวหน้าปาร์ตี้เท่านั้นที่สมัคร/ยกเลิกได้",
                                                        "คิวการแข่งขันเต็มแล้ว", "การแข่งขันถูกยกเลิก — ผู้สมัครไม่พอ",
                                                        "การแข่งขันถูกยกเลิก — สร้างสนามไม่ได้"};
    uint32_t code = u32_at(p.bytes, 16);
    if (p.live && p.bytes.size() >= WHOLE) {
        _joining.clear();
        complain(code < FAULTS.size() ? std::string(FAULTS[code]) : format("ระบบจับคู่แจ้งข้อผิดพลาด %d", code));
    }
}

void Matches::say_words(const Packet& p) {
    constexpr size_t AT = 16, WIDTH = 33;
    if (!p.live || p.bytes.size() < AT + WIDTH) {
        return;
    }
    _joining.clear();
    std::string words = text_at(p.bytes, AT, WIDTH);
    std::string by_key = u8_at(p.bytes, AT + WIDTH) != 0 ? instance_text(words) : "";
    complain(by_key.empty() ? words : by_key);
}

// ---- taking part

void Matches::join(int64_t id) {
    if (_joining.insert(id).second) {
        net().send({{"c", "match"}, {"op", "join"}, {"script", id}});
        _life.start(wait_for_answer(id));
        _game.part<Relayed>().changed();
    }
}

// Who is refused in silence may try again.
Task<> Matches::wait_for_answer(int64_t id) {
    constexpr double ASKS_AGAIN = 1.5, PATIENCE = 8;
    co_await awake_seconds(ASKS_AGAIN);
    _asked.reset();
    ask();
    co_await awake_seconds(PATIENCE - ASKS_AGAIN);
    if (_joining.erase(id) > 0) {
        _game.part<Relayed>().changed();
    }
}

void Matches::call(const Packet& p) {
    constexpr size_t WHOLE = 25;
    if (p.bytes.size() < WHOLE) {
        return;
    }
    if (p.live) {
        _ready.reset();
    }
    if (u8_at(p.bytes, 24) == 0) {
        if (p.live) {
            ask_if_ready(u32_at(p.bytes, 16), f32_at(p.bytes, 20));
        }
        return;
    }
    // An old one that is sent again says nothing about the call that is open now.
    if (p.news) {
        _game.winl.take_back(CALL, caller(u32_at(p.bytes, 16)));
    }
    if (p.live) {
        complain("การจับคู่ถูกยกเลิก (มีผู้เล่นไม่พร้อม)");
    }
}

void Matches::ask_if_ready(int64_t id, double patience) {
    constexpr double USUAL = 10, LEAST = 3, MOST = 60;
    const Match* match = find(id);
    auto answer = [this, id](bool ready) {
        return [this, id, ready] {
            net().send({{"c", "match"}, {"op", "ruok"}, {"script", id}, {"ok", ready}});
            _ready = ready ? std::optional(id) : std::nullopt;
            _game.part<Relayed>().changed();
        };
    };
    _game.winl.request({.question = {CALL, caller(id), patience > 0 ? std::clamp(patience, LEAST, MOST) : USUAL},
                        .title = "🚩 " + (match ? match->shown_name() : "การแข่งขัน"),
                        .accept = {"✓ พร้อม เข้าสนาม", answer(true)},
                        .refuse = {"ไม่เข้า", answer(false)},
                        .about = "จับคู่สำเร็จ — พร้อมเข้าสนามแข่งขันหรือไม่?"});
}

}  // namespace velkor
