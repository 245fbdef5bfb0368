// The clubs' war for land among the competitions, and its board on the HUD.
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/text/rich.h"
#include "play/events/comp_tab.h"
#include "play/events/event_card.h"
#include "play/events/land_war/land_war.h"
#include "play/events/names.h"
#include "play/events/score_board.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

namespace velkor {
namespace {

void build_tab(GameHost& game, Column& body) {
    const auto& war = game.part<LandWar>();
    Column& card = add_event_card(
        body, war.runs ? Badge{"กำลังสงคราม", EventColor::GOOD} : Badge{"รอรอบถัดไป", UiKit::DIM},
        "สงครามชิงพื้นที่คลับ (ห้องคอม)",
        format("ช่วงสงคราม หัวหน้าคลับหรือสมาชิกที่ได้รับสิทธิ์ นำแผ่น CD ยืนยันไปเสียบที่ %s ในห้องคอมของแต่ละพื้นที่ แล้วยืนใกล้เครื่องจนครบเวลา "
               "คลับที่ยืนยันสำเร็จล่าสุดเมื่อหมดเวลาเป็นผู้ครองพื้นที่และเก็บภาษี",
               CERTIFIER));
    for (const LandWar::Area& area : war.areas) {
        if (!area.time.over()) {
            add_fact(card, area.name, "เหลือ " + area.time.text());
        }
    }
    if (!war.last_news.empty()) {
        add_fact(card, "ล่าสุด", war.last_news);
    }
    add_text(body,
             "ทางเข้า: NPC \"ตัวแทนดำเนินการเล่นห้องคอม\" / ประตูข้าง NPC (เปิดเฉพาะเวลาสงคราม) · ระบบจะแจ้งเตือนในแชทเมื่อเริ่ม/จบ",
             Sizes::NOTE, UiKit::DIM);
}

const CompTab TAB{CompTab::CLUB_WAR, "war", "🏰 สงครามคลับ", [](GameHost& game) { game.sys_info.ask("ctf"); },
                  build_tab};

// While it runs nothing that is less pressing shows, also when no area has time left.
std::optional<std::string> write_times(GameHost& game) {
    const auto& war = game.part<LandWar>();
    if (!war.runs) {
        return std::nullopt;
    }
    std::vector<std::string> times;
    for (const LandWar::Area& area : war.areas) {
        if (!area.time.over()) {
            times.push_back(escape_markup(area.name) + " " + area.time.text());
        }
    }
    if (times.empty()) {
        return "";
    }
    return board_title("🏰 สงครามชิงพื้นที่") + "\n" + join(times, "\n") +
           (war.last_news.empty() ? "" : "\n" + colored("#cccccc", escape_markup(war.last_news)));
}

const Scores SCORES{Scores::CLUB_WAR, "war", "🏰 สงคราม", write_times,
                    [](GameHost& game) { open_competitions(game, "war"); }};

}  // namespace
}  // namespace velkor
