#include "play/events/land_war/land_war.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "play/events/names.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

const GamePart<LandWar> MADE;

// What comes of a disc in the machine.
enum Outcome : int64_t { BEGUN = 1, DONE = 16 };
constexpr std::array<std::string_view, 17> OUTCOMES = {"เสียบแผ่นไม่สำเร็จ",
                                                       "เริ่มเสียบแผ่นยืนยันแล้ว — ยืนใกล้เครื่องจนครบเวลา ห้ามออกห่างและห้ามตาย",
                                                       "เครื่องนี้ใช้เสียบแผ่นไม่ได้",
                                                       "ต้องเป็นหัวหน้าคลับหรือสมาชิกที่ได้รับสิทธิ์เสียบแผ่น",
                                                       "คุณกำลังเสียบแผ่นอยู่แล้ว",
                                                       "มีผู้เล่นคนอื่นกำลังเสียบแผ่นอยู่",
                                                       "คลับของคุณครองพื้นที่อื่นอยู่แล้ว",
                                                       "ยังไม่ใช่เวลาสงครามชิงพื้นที่",
                                                       "อยู่ไกลเครื่องเกินไป",
                                                       "ไม่มีแผ่น CD ยืนยันในกระเป๋า",
                                                       "ยังไม่ตรงเงื่อนไขการเสียบแผ่น",
                                                       "คลับของคุณครองพื้นที่นี้อยู่แล้ว",
                                                       "มีคลับในพันธมิตรครองพื้นที่อยู่แล้ว",
                                                       "เสียบแผ่นไม่สำเร็จ — หมดเวลา",
                                                       "เสียบแผ่นไม่สำเร็จ — ออกห่างเครื่องเกินระยะ",
                                                       "เสียบแผ่นไม่สำเร็จ — ผู้เสียบแผ่นตาย",
                                                       "เสียบแผ่นสำเร็จ!"};

bool is_known(int64_t outcome) { return outcome >= 0 && outcome < int64_t(OUTCOMES.size()); }

}  // namespace

LandWar::LandWar(GameHost& game) : _game(game) {
    auto on = [&](const char* what, void (LandWar::*take)(const Packet&)) {
        game.part<Relayed>().on(_life, std::string("NET_MSG_") + what, this, take);
    };
    on("GCTRL_CLUB_GUID_BATTLE_START_BRD", &LandWar::begin);
    on("GCTRL_CLUB_GUID_BATTLE_END_BRD", &LandWar::end);
    on("GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD", &LandWar::take_areas);
    on("GCTRL_CLUB_CD_CERTIFY_FB", &LandWar::take_own_try);
    on("GCTRL_CLUB_CD_CERTIFY_BRD", &LandWar::take_success);
    on("CLUB_CD_CERTIFY_ING_BRD", &LandWar::take_try);
    game.own_character.anew.connect(_life, [this] {
        runs = false;
        areas.clear();
    });
}

bool LandWar::has_time_left() const {
    return std::ranges::any_of(areas, [](const Area& area) { return !area.time.over(); });
}

void LandWar::set_running(bool now_runs) {
    if (now_runs && !runs) {
        last_news.clear();  // of the last one
    }
    runs = now_runs;
}

void LandWar::say(const std::string& text) const { _game.notices.sys_line("🏰 " + text); }

void LandWar::begin(const Packet& p) {
    if (!p.live) {
        return;
    }
    int32_t minutes = s32_at(p.bytes, 8);
    std::string area = text_at(p.bytes, 12, 33);
    if (minutes > 0) {
        return say(format("สงครามชิงพื้นที่ %s จะเริ่มในอีก %d นาที", area, minutes));
    }
    set_running(true);
    say(format("สงครามชิงพื้นที่ %s เริ่มแล้ว! หัวหน้าคลับนำแผ่น CD ไปเสียบที่ %s ในห้องคอม", area, CERTIFIER));
}

void LandWar::end(const Packet& p) {
    runs = false;
    areas.clear();
    if (p.live) {
        std::string area = text_at(p.bytes, 8, 33), club = text_at(p.bytes, 41, 33);
        say(format("สงครามชิงพื้นที่ %s จบแล้ว — %s", area,
                   club.empty() ? "ไม่มีคลับใดครองพื้นที่" : format("คลับ %s เป็นผู้ครองพื้นที่", club)));
    }
}

void LandWar::take_areas(const Packet& p) {
    if (!at(p.values, size_t(0)).is_array()) {
        return;
    }
    areas.clear();
    for (const Value& one : as_list(p.values[0])) {
        if (const List& area = as_list(one); area.size() >= 2) {
            areas.push_back({packet_text(area[0]), TimeLeft(as_real(area[1]), p.heard)});
        }
    }
    set_running(has_time_left());
}

void LandWar::take_own_try(const Packet& p) {
    int64_t outcome = u32_at(p.bytes, 8);
    if (!p.live) {
        return;
    }
    std::string text = is_known(outcome) ? std::string(OUTCOMES[size_t(outcome)]) : format("เสียบแผ่น (%d)", outcome);
    if (outcome == BEGUN || outcome == DONE) {
        say(text);
    } else {
        _game.notices.say_sys("🏰 " + text);
    }
}

void LandWar::take_success(const Packet& p) {
    std::string area = text_at(p.bytes, 8, 33), who = text_at(p.bytes, 41, 33), club = text_at(p.bytes, 74, 33);
    last_news = format("%s ยืนยัน %s", club, area);
    if (p.live) {
        say(format("%s (คลับ %s) เสียบแผ่นยืนยันพื้นที่ %s สำเร็จ!", who, club, area));
    }
}

void LandWar::take_try(const Packet& p) {
    constexpr size_t WHOLE = 4;
    const List& m = p.values;
    if (!p.live || m.size() < WHOLE) {
        return;
    }
    int64_t outcome = as_integer(m[0]);
    std::string area = packet_text(m[1]), who = packet_text(m[2]), club = packet_text(m[3]);
    std::string what = outcome == BEGUN    ? "กำลังเสียบแผ่นยืนยัน"
                       : outcome == DONE   ? "เสียบแผ่นสำเร็จ"
                       : is_known(outcome) ? std::string(OUTCOMES[size_t(outcome)])
                                           : std::to_string(outcome);
    if (outcome == BEGUN) {
        last_news = club + " กำลังเสียบแผ่น";
    }
    say(format("%s (คลับ %s) %s ที่ %s", who, club, what, area));
}

}  // namespace velkor
