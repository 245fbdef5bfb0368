// What newcomers want to know, in short: "HELP". The whole guide is a page on the web.
#include "service/service.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "updates/store_rules.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <array>
#include <span>

namespace velkor {
namespace {

constexpr std::array CONTROLS{
    "จอยซ้ายใช้เดิน · แตะพื้นเพื่อเดินไปตรงนั้น · ลากนิ้วบนฉากเพื่อหมุนกล้อง · ใช้สองนิ้วซูม",
    "ปุ่มดาบใช้โจมตี วงสกิลอยู่รอบ ๆ — อ่านรายละเอียดสกิลได้ในหน้าต่างตัวละคร",
    "แตะผู้เล่น มอนสเตอร์ หรือ NPC เพื่อเล็งเป้า แตะซ้ำเพื่อคุยหรือโจมตี",
    "ปุ่ม ☰ เปิดเมนูทั้งหมด · แตะไอเทมในกระเป๋าเพื่อดูรายละเอียด",
};
constexpr std::array BEGINNING{
    "อัปเลเวลให้ไวด้วยเควสหลัก — ปุ่มเดินในหน้าต่างเควสพาไปถึงที่ · ลงดันเจี้ยนกับปาร์ตี้ · ให้บอทออโต้ช่วยล่า",
    "ของที่ซื้อบนเว็บจะมาอยู่ในธนาคารไอเทม",
    "เดินทางไกลด้วย NPC รถประจำทาง หรือบัตรวาร์ป",
    "อัปสเตตัสในแชทได้: /pow /str /spi /dex /stm ตามด้วยตัวเลข เช่น /str 10",
};
constexpr std::array ACTIVITIES{
    "บอสโลกมาตามเวลา ยิ่งทำดาเมจอันดับดี ยิ่งได้กล่องรางวัลดี",
    "หอคอย 30 ชั้นในลานกิจกรรม VK จัดอันดับใหม่ทุกสัปดาห์",
    "สนามประลอง PvP เปิดตามเวลา มีแชมป์ประจำเดือน",
    "Season Pass ภารกิจรายวันและรายสัปดาห์ และเตาหลอม อยู่ที่ ☰ แล้วเลือก กิจกรรม",
};
constexpr std::array TRADING{
    "อุปกรณ์เลเวลสูงต้องห่อด้วยกระดาษห่อของขวัญก่อน จึงจะเทรดหรือขายได้",
    "ทีมงานไม่ถามรหัสผ่านเด็ดขาด · ตรวจดูไอเทมในหน้าต่างเทรดให้ดีก่อนกดตกลง",
};
constexpr std::array CONTACT{"พบปัญหาหรือมีข้อเสนอแนะ แจ้งได้ที่เว็บไซต์ของเกมและห้องแชทของชุมชน"};

struct Section {
    std::string_view title;
    std::span<const char* const> lines;
};
constexpr std::array SECTIONS{
    Section{"📱 การควบคุม", CONTROLS},
    Section{"🚀 เริ่มเล่น", BEGINNING},
    Section{"🏆 กิจกรรม VK (ลานกิจกรรม VK)", ACTIVITIES},
    Section{"🤝 ซื้อขาย / ห่อของ", TRADING},
    Section{"💬 ติดต่อทีมงาน", CONTACT},
};

void build(Column& body) {
    for (const Section& section : SECTIONS) {
        body.add(UiKit::label(std::string(section.title), Sizes::TITLE, UiKit::GOLD, true));
        for (const char* line : section.lines) {
            add_text(body, std::string("• ") + line, Sizes::SMALL);
        }
    }
    add_buttons(body, {{.label = "เปิดคู่มือฉบับเต็มบนเว็บ ↗", .pressed = [] { open_url(web_address("/guide")); }}});
}

const MenuEntry GUIDE{"HELP", [](GameHost& game) {
                          game.winl.dialog({.name = "game guide",
                                            .title = "❔ คู่มือในเกม",
                                            .build = build,
                                            .buttons = {{"ปิด", {}, BoxKind::BTN}},
                                            .width = 620});
                      }};

}  // namespace
}  // namespace velkor
