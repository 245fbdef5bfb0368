#include "play/events/school_war/base_war.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/sys_info.h"
#include "core/tables.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "items/id.h"
#include "models/actor.h"
#include "play/attention/called_away.h"
#include "play/events/event_banner.h"
#include "play/events/school_war/base_war_plan.h"
#include "play/foes/pk_rules.h"
#include "service/net.h"
#include "service/server_time.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<BaseWar> MADE;

constexpr uint16_t THE_MAP = 222;
constexpr Id FIRST_STONE{51, 29};
constexpr double A_MINUTE = 60;
constexpr std::string_view GOLD = "#ffd75a";

// What the server answers to those who want to take part.
constexpr std::array<std::string_view, 6> REFUSED = {"",
                                                     "ตัวละครดังกล่าวเกิดความผิดพลาด",
                                                     "จัดที่ CH1 เท่านั้น — ย้ายไป CH1 ก่อนสมัคร",
                                                     "เลเวลของตัวละครน้อยเกินไป",
                                                     "ไม่สามารถไปที่อื่น ขณะเล่นอยู่ในดันเจี้ยนได้",
                                                     "ไม่สามารถเข้าร่วมได้ระหว่างการแข่งขัน"};

std::string why(uint32_t code) {
    constexpr uint32_t OTHER_CHANNEL = 2;
    if (code == 0 || code >= REFUSED.size()) {
        return "";
    }
    std::string reason(REFUSED[code]);
    return " — " + (code == OTHER_CHANNEL ? format("กิจกรรม %s %s", BASE_WAR, reason) : reason);
}

std::optional<size_t> stone_of(Id id) {
    size_t stone = size_t(id.sub) - FIRST_STONE.sub;
    return id.main == FIRST_STONE.main && stone < BaseWar::STONES ? std::optional(stone) : std::nullopt;
}

}  // namespace

BaseWar::BaseWar(GameHost& game) : _game(game), _relayed(game.part<Relayed>()) {
    auto on = [&](const char* what, void (BaseWar::*take)(const Packet&)) {
        _relayed.on(_life, std::string("NET_MSG_CTF_") + what, this, take);
    };
    on("SYNC_STATUS_AC", &BaseWar::take_status);
    on("READY_AC", &BaseWar::open);
    on("START_2ALL_AC", &BaseWar::begin);
    on("START_2PLAYERS_FC", &BaseWar::begin_for_me);
    on("CROW_AUTHED", &BaseWar::take_stone);
    on("UPDATE_PLAYERS_VECTOR_FC", &BaseWar::place_allies);
    on("DONE_AF_AC", &BaseWar::decide);
    on("REWARD_FC", &BaseWar::reward);
    on("STOP_AC", &BaseWar::stop);
    on("JOIN_RESULT_AC", &BaseWar::take_answer);
    on("UPDATE_QUEUE_AC", &BaseWar::move_queue);
    _relayed.on(_life, "NET_MSG_CTF_WARNING4DROP_FC", [this](const Packet& p) {
        if (p.news) {
            _game.notices.say_sys(format("⚠ เลเวลไม่ถึง / ไม่ขยับนานเกินไป — จะถูกนำออกจาก %s", BASE_WAR));
        }
    });
    _relayed.on(_life, "NET_MSG_CTF_MOVESTATE_BY_GM_CA_FB", [this](const Packet& p) {
        if (p.news) {
            say(format("/CTF succeed. (%d -> %d)", u32_at(p.bytes, 8), u32_at(p.bytes, 12)));
        }
    });
    game.dispatcher.watch(_life, "crow", this, &BaseWar::see_stone);
    game.own_character.anew.connect(_life, [this] { be_out(); });
    net().ended.connect(_life, [this] { _asked.reset(); });
    game.part<PkRules>().ctf_foe_fn = [this](const Actor& other) { return ctf_foe(other); };
}

void BaseWar::say(const std::string& text) const { _game.notices.sys_line(text); }

void BaseWar::banner(std::string title, std::string about, std::string_view color) const {
    event_banner(_game, std::move(title), std::move(about), color_of(color));
}

// ---- from the announcement to the end

void BaseWar::set_phase(int64_t phase, const Packet& p) {
    status.known = true;
    status.phase = phase;
    status.at = p.heard;
}

void BaseWar::be_out() {
    joined = fights = false;
    queue = -1;
}

void BaseWar::take_status(const Packet& p) {
    constexpr size_t WITH_LIMIT = 80;
    const std::string& b = p.bytes;
    status = {.start = s32_at(b, 12),
              .last_start = s32_at(b, 24),
              .last_end = s32_at(b, 28),
              .minutes = u32_at(b, 32),
              .reward_minutes = u32_at(b, 36),
              .least_level = u16_at(b, 16),
              .places = u32_at(b, 64),
              .holder = school_at(b, 18),
              .held_often = u32_at(b, 68) != 0,
              .may_hold_on = b.size() < WITH_LIMIT || u32_at(b, 76) != 0};
    set_phase(u32_at(b, 8), p);
    // Who comes back after the end has missed the word of it.
    if (status.phase == CLOSED) {
        be_out();
    }
}

void BaseWar::open(const Packet& p) {
    constexpr uint32_t SOON = 5;
    bool is_first = u32_at(p.bytes, 8) == 0;
    uint32_t minutes = u32_at(p.bytes, 12);
    set_phase(OPEN, p);
    status.start = int64_t(server_time(p.heard) + A_MINUTE * minutes);
    if (!p.live) {
        return;
    }
    say(format("⚔ กิจกรรม %s จะเริ่มขึ้นที่โรงไฟฟ้าในอีก %d นาที%s", BASE_WAR, minutes,
               is_first ? " — เปิดรับสมัครแล้ว (เมนู › กิจกรรมแข่งขัน)" : ""));
    if ((is_first || minutes <= SOON) && !here()) {
        // Others may be in the middle of something.
        _game.part<CentreBanner>().show(upper_case(BASE_WAR), format("จะเริ่มในอีก %d นาที", minutes), color_of(GOLD));
    }
}

void BaseWar::begin(const Packet& p) {
    set_phase(RUNS, p);
    status.start = s32_at(p.bytes, 8);
    status.holder = NO_SCHOOL;
    if (p.live) {
        say(format("⚔ เริ่มกิจกรรม %s ที่โรงไฟฟ้า", BASE_WAR));
    }
}

void BaseWar::begin_for_me(const Packet& p) {
    constexpr size_t PLACES = 8, A_PLACE = 12, OWNERS = 44, AN_OWNER = 2;
    joined = fights = true;
    queue = 0;
    for (size_t i = 0; i < STONES; ++i) {
        if (std::optional<Vec3> place = place_at(p.bytes, PLACES + i * A_PLACE)) {
            stones[i].place = place;
        }
        stones[i].owner = school_at(p.bytes, OWNERS + i * AN_OWNER);
    }
    began();
    if (p.live) {
        _game.part<CalledAway>().to_fight();
        say(format("⚔ ได้สมัครเข้าร่วมกิจกรรม %s ที่โรงไฟฟ้าแล้ว", BASE_WAR));
        banner(upper_case(BASE_WAR), "เริ่มการแข่งขัน! ยึดฐานรับรองให้ได้", GOLD);
    }
}

void BaseWar::decide(const Packet& p) {
    size_t winner = school_at(p.bytes, 8);
    set_phase(DECIDED, p);
    status.holder = winner;
    if (!p.live) {
        return;
    }
    bool none = winner == NO_SCHOOL;
    say(format("⚔ %s ตัดสินผลแล้ว — %s", BASE_WAR,
               none ? "ไม่มีโรงเรียนใดยึดครองได้" : format("ผู้ชนะ: %s", SCHOOLS[winner].name())));
    if (here()) {
        banner(none ? "เสมอ" : format("%s ชนะ!", SCHOOLS[winner].name()),
               winner == own_school() ? "VICTORY" : "จบการแข่งขัน", none ? "#ffffff" : SCHOOLS[winner].color);
    }
}

void BaseWar::reward(const Packet& p) {
    set_phase(REWARDS, p);
    if (p.live) {
        size_t winner = status.holder;
        say(format("⚔ กิจกรรม %s ที่โรงไฟฟ้าสิ้นสุดแล้ว", BASE_WAR));
        banner(format("จบกิจกรรม %s", BASE_WAR),
               winner == NO_SCHOOL ? "ไม่มีผู้ชนะ" : format("%s ยึดครองโรงไฟฟ้า", SCHOOLS[winner].name()), GOLD);
    }
    rewarded(p);
}

void BaseWar::stop(const Packet& p) {
    set_phase(CLOSED, p);
    status.holder = school_at(p.bytes, 8);
    status.next = s32_at(p.bytes, 12);
    if (status.next > 0) {
        status.start = status.next;
    }
    be_out();
    if (p.live) {
        say(format("⚔ %s จบแล้ว — %s", BASE_WAR,
                   status.holder == NO_SCHOOL ? "ไม่มีโรงเรียนใดยึดครองได้"
                                              : format("ผู้ครอบครอง: %s", SCHOOLS[status.holder].name())));
    }
}

// ---- taking part

size_t BaseWar::own_school() const { return size_t(_game.own_character.school()); }

bool BaseWar::waits_for_answer() const {
    constexpr double PATIENCE = 8;
    return _asked && awake_time() - *_asked < PATIENCE;
}

void BaseWar::ask(uint32_t wish) {
    constexpr int REGISTER = 1418;
    constexpr double PAUSE = 3;
    if (_asked && awake_time() - *_asked < PAUSE) {
        return _game.notices.say_sys("กรุณาลองใหม่ภายหลัง");
    }
    _asked = awake_time();
    _relayed.send(REGISTER, u32_bytes(wish));
    _relayed.changed();
}

void BaseWar::take_answer(const Packet& p) {
    bool to_join = u32_at(p.bytes, 8) != 0;
    int32_t place = s32_at(p.bytes, 12);
    std::string reason = why(u32_at(p.bytes, 16));
    _asked.reset();
    if (!to_join) {
        be_out();
    } else if (place >= 0) {
        joined = true;
        queue = place;
    }
    if (!p.live) {
        return;
    }
    if (!to_join) {
        say(reason.empty() ? format("ยกเลิกการเข้าร่วมกิจกรรม %s", BASE_WAR) : "ยกเลิกไม่สำเร็จ" + reason);
    } else if (place < 0) {
        _game.notices.say_sys(format("ไม่สามารถเข้าร่วมกิจกรรม %s ได้%s", BASE_WAR, reason));
    } else if (place > 0) {
        say(format("ตอนนี้คุณอยู่ในรายชื่อเข้ารอกิจกรรม %s อันดับที่ %d", BASE_WAR, place));
    } else {
        say(format("สถานะถูกเปลี่ยนเป็น กำลังรอ สำหรับกิจกรรม %s", BASE_WAR));
    }
}

void BaseWar::move_queue(const Packet& p) {
    queue = u32_at(p.bytes, 8);
    if (p.live) {
        say(queue > 0 ? format("ตอนนี้คุณอยู่ในรายชื่อเข้าสู่กิจกรรม %s อันดับที่ %d", BASE_WAR, queue)
                      : format("ถึงคิวของคุณแล้ว — กำลังเข้าสนาม %s", BASE_WAR));
    }
}

void BaseWar::ask_to_leave() {
    _game.winl.dialog({.name = "leave base war",
                       .title = format("ออกจากสนาม %s?", BASE_WAR),
                       .build = [](Column& body) { add_text(body, "จะกลับไปที่โรงเรียนของคุณ"); },
                       .buttons = {{"ออกจากสนาม", [this] { leave(); }, BoxKind::WARN}}});
}

void BaseWar::leave() {
    constexpr int LEAVE = 1435;
    _relayed.send(LEAVE, u32_bytes(0));
}

// ---- the stones

std::string BaseWar::stone_name(size_t stone) {
    Id id{FIRST_STONE.main, uint16_t(FIRST_STONE.sub + stone)};
    return Tables::crow_name(id, format("ฐานรับรอง %d", stone + 1));
}

std::array<int, SCHOOLS.size()> BaseWar::owned() const {
    std::array<int, SCHOOLS.size()> counts{};
    for (const Stone& stone : stones) {
        if (stone.owner < counts.size()) {
            ++counts[stone.owner];
        }
    }
    return counts;
}

void BaseWar::take_stone(const Packet& p) {
    constexpr size_t LEFT = 20, OWNER = 32, PLACE = 36;
    std::optional<size_t> which = stone_of({u16_at(p.bytes, 16), u16_at(p.bytes, 18)});
    if (!which) {
        return;
    }
    Stone& stone = stones[*which];
    for (size_t i = 0; i < stone.left.size(); ++i) {
        stone.left[i] = u32_at(p.bytes, LEFT + 4 * i);
        stone.most = std::max(stone.most, stone.left[i]);
    }
    if (std::optional<Vec3> place = place_at(p.bytes, PLACE)) {
        stone.place = place;
    }
    size_t before = std::exchange(stone.owner, school_at(p.bytes, OWNER));
    if (p.live && stone.owner != before && stone.owner != NO_SCHOOL) {
        tell_taken(*which);
        tell_two_held();
    }
}

void BaseWar::see_stone(const Value& crow) {
    std::optional<size_t> which = stone_of(Id::from(at(crow, "cid")));
    const List& state = list(crow, "ctf");
    if (!which || state.size() <= SCHOOLS.size()) {
        return;
    }
    Stone& stone = stones[*which];
    for (size_t i = 0; i < stone.left.size(); ++i) {
        stone.left[i] = uint32_t(std::clamp<int64_t>(as_integer(state[i]), 0, UINT32_MAX));
        stone.most = std::max(stone.most, stone.left[i]);
    }
    stone.owner = size_t(std::clamp<int64_t>(as_integer(state[SCHOOLS.size()]), 0, NO_SCHOOL));
    if (const List& place = list(crow, "pos"); place.size() == 3) {
        stone.place = Vec3{float(as_real(place[0])), float(as_real(place[1])), float(as_real(place[2]))};
    }
}

void BaseWar::tell_taken(size_t stone) const {
    const School& by = SCHOOLS[stones[stone].owner];
    if (here()) {
        banner(format("%s ยึดได้!", by.name()), stone_name(stone), by.color);
    }
    say(format("⚔ %s: %s ยึด %s ได้", BASE_WAR, by.name(), stone_name(stone)));
}

void BaseWar::tell_two_held() {
    std::array<int, SCHOOLS.size()> counts = owned();
    auto school = size_t(std::ranges::find(counts, 2) - counts.begin());
    if (school < counts.size() && here() && status.phase == RUNS) {
        _life.start(warn_of(school, school == own_school()));
    }
}

Task<> BaseWar::warn_of(size_t school, bool own) {
    constexpr double A_MOMENT = 5;
    co_await seconds(A_MOMENT);
    if (!here() || status.phase != RUNS) {
        co_return;  // it was decided meanwhile, or he has left
    }
    banner(own ? "ยึดได้แล้ว 2! เหลืออีกอันเดียว!" : "ฝ่ายตรงข้ามกำลังจะชนะ! รีบไปหยุดพวกเขา!",
           format("%s ครองฐาน 2/3", SCHOOLS[school].name()), own ? "#7ef0a8" : "#ff6a5a");
}

// ---- who is there

void BaseWar::place_allies(const Packet& p) {
    constexpr size_t FIRST = 28, WIDTH = 12, MOST = 120;
    if (u32_at(p.bytes, 8) == 0) {
        allies.clear();
    }
    for (std::string_view one : records(p.bytes, FIRST, WIDTH, u32_at(p.bytes, 12), MOST)) {
        std::optional<Vec3> place = place_at(one, 0);
        if (place && allies.size() < MOST) {
            allies.push_back(*place);
        }
    }
    allies_at = p.heard;
}

bool BaseWar::here() const { return _game.now.in_world && _game.own_character.map().main == THE_MAP; }

std::optional<bool> BaseWar::ctf_foe(const Actor& other) const {
    bool runs = status.phase == RUNS || status.phase == DECIDED;
    if (!here() || (!runs && !fights)) {
        return std::nullopt;
    }
    return size_t(integer(other.info, "school")) != own_school();
}

// ---- when it is

int64_t BaseWar::ctf_now() const {
    constexpr double FRESH = 3600;
    bool is_fresh = status.known && unix_time() - status.at < FRESH;
    return is_fresh ? status.phase : planned_phase(_game.sys_info.info("ctf"), server_time());
}

double BaseWar::next_start() const {
    for (int64_t start : {status.start, status.next}) {
        if (double(start) > server_time()) {
            return double(start);
        }
    }
    for (double start : planned_starts(_game.sys_info.info("ctf"), server_time())) {
        if (start > server_time()) {
            return start;
        }
    }
    return 0;
}

double BaseWar::end() const {
    double minutes = status.minutes > 0 ? double(status.minutes) : WarTimes(_game.sys_info.info("ctf")).play;
    return status.start > 0 ? double(status.start) + minutes * A_MINUTE : 0;
}

}  // namespace velkor
