#include "play/events/match/match_cards.h"

#include "engine/base/text.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <array>

namespace velkor {
namespace {

std::string state_name(int64_t state) {
    constexpr std::array<std::string_view, 4> NAMES = {"เปิดรับสมัคร", "ปิดรับสมัคร", "รอเข้าสนาม", "กำลังแข่งขัน"};
    return state >= 0 && state < int64_t(NAMES.size()) ? std::string(NAMES[size_t(state)]) : format("สถานะ %d", state);
}

std::string own_state_name(int64_t state) {
    constexpr std::array<std::string_view, 3> NAMES = {"ยังไม่ได้สมัคร", "สมัครแล้ว — รอจับคู่", "อยู่ในการแข่งขัน"};
    return state >= 0 && state < int64_t(NAMES.size()) ? std::string(NAMES[size_t(state)]) : std::to_string(state);
}

void add_registration(Control& card, Matches& matches, const Match& match) {
    int64_t own = matches.own_state(match.id);
    bool waits = matches.waits_for_answer(match.id);
    bool may_join = own == Matches::OUT && match.state == Match::OPEN, may_leave = own == Matches::REGISTERED;
    auto press = [&matches, id = match.id] { matches.join(id); };
    add_buttons(card, {{"ยกเลิกการสมัคร", BoxKind::WARN, !may_leave || waits, press},
                       {"สมัครเข้าร่วม", BoxKind::MAIN, !may_join || waits, press}});
    if (!may_join && !may_leave) {
        add_text(card, own == Matches::PLAYS ? "กำลังแข่งขันอยู่" : "ปุ่มสมัครจะเปิดเมื่อถึงช่วงรับสมัครตามเวลาด้านบน — ระบบจะแจ้งในแชท",
                 Sizes::LEAST, UiKit::DIM);
    }
}

void add_match_card(Control& to, Matches& matches, const Match& match) {
    Color color = match.state == Match::RUNS   ? EventColor::GOOD
                  : match.state == Match::OPEN ? EventColor::SOON
                                               : UiKit::DIM;
    Column& card = add_event_card(to, {state_name(match.state), color}, match.shown_name());
    if (!match.starts.empty()) {
        add_fact(card, "เวลา (เวลาไทย)", match.times());
    }
    int64_t own = matches.own_state(match.id);
    add_fact(card, "สถานะของเรา", matches.is_ready(match.id) ? "พร้อมแล้ว — รอผู้เล่นคนอื่น" : own_state_name(own),
             own != Matches::OUT ? std::optional(EventColor::GOOD) : std::nullopt);
    if (std::optional<uint32_t> count = matches.entrants(match.id)) {
        add_fact(card, "ผู้สมัครตอนนี้", std::to_string(*count) + (match.places != 0 ? format(" / %d", match.places) : ""));
    }
    add_registration(card, matches, match);
}

}  // namespace

Badge match_badge(bool runs, const Match* match) {
    if (runs) {
        return {"กำลังแข่งขัน", EventColor::GOOD};
    }
    bool known = match && match->state >= Match::OPEN && match->state < Match::NOT_YET;
    return {known ? state_name(match->state) : "รอรอบถัดไป", EventColor::SOON};
}

void add_match_cards(Control& to, GameHost& game, std::string title, std::initializer_list<std::string_view> words) {
    auto& matches = game.part<Matches>();
    to.add(UiKit::label(std::move(title), Sizes::SMALL, UiKit::GOLD, true));
    std::vector<const Match*> found = matches.like(words);
    for (const Match* match : found) {
        add_match_card(to, matches, *match);
    }
    if (found.empty()) {
        add_nothing(to, matches.has_asked() ? "ยังไม่ได้รับรายการการแข่งขันจากเซิร์ฟเวอร์ — ลองปิดแล้วเปิดหน้าต่างนี้ใหม่"
                                            : "กำลังโหลดรายการการแข่งขัน…");
    }
}

}  // namespace velkor
