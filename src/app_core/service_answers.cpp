/*
 * Tells the player what came of requests to the server: for nine message types, the code in "fb"
 * is looked up in one table and shown as a line, as a toast or not at all. Two of the types also
 * carry the talk with an NPC onward. An agreed "npcfb" raises `talk_open`; an agreed "npcBasicFb"
 * goes to `go_on`, which opens the locker or sends the next command. These steps have handlers of
 * their own, apart from those that show the texts.
 */
#include "app_core/service_answers.h"

#include "app_core/net.h"
#include "engine/base/text.h"
#include "hud/notices.h"

#include <algorithm>
#include <limits>

namespace velkor {
namespace {

constexpr int64_t LEAST = std::numeric_limits<int64_t>::min(), MOST = std::numeric_limits<int64_t>::max();

// SILENT has no branch in `say`. Its rows are still needed, to keep a code from falling through to
// the type's general row.
enum class Way { LINE, TOAST, SILENT };

// What codes from `from` to `to` mean. The first row that fits counts; "%d" is the code.
struct Answer {
    // Part of the match, since the same code means different things in different messages: 2 is a
    // missing ticket for "busFb" and a refusal for "conftFb".
    std::string_view type;
    // Both ends are included; a row for a single code has the same number twice.
    int64_t from, to;
    Way way;
    std::string_view says;
};

// A type's special rows must stand before its row from LEAST to MOST, or they would never be
// reached. The rows of each type must together cover all codes, because `say` uses what it finds
// without asking whether it found anything. "busFb" manages this without a general row: up to 0,
// then 1, 2, 3, and from 4 on.
constexpr Answer ANSWERS[] = {
    {"petFail", 4, 4, Way::LINE, "สัตว์เลี้ยงหิว (ความอิ่มไม่พอ) — ให้อาหารที่บัตรก่อน: เปิดหน้าสัตว์เลี้ยง แล้วกด \"ให้อาหาร\" ที่บัตร"},
    {"petFail", 5, 5, Way::LINE, "แมพนี้เรียกสัตว์เลี้ยงไม่ได้"},
    {"petFail", LEAST, MOST, Way::LINE, "เรียกสัตว์เลี้ยงไม่สำเร็จ (%d)"},

    {"petSkFb", 0, 0, Way::SILENT, ""},
    {"petSkFb", LEAST, MOST, Way::TOAST, "เปลี่ยนสกิลสัตว์เลี้ยงไม่สำเร็จ (%d)"},

    {"petLearnFb", 0, 0, Way::LINE, "สัตว์เลี้ยงเรียนสกิลใหม่แล้ว"},
    {"petLearnFb", 2, 2, Way::TOAST, "สัตว์เลี้ยงเรียนสกิลนี้ไปแล้ว"},
    {"petLearnFb", 3, 3, Way::TOAST, "บัตรสกิลนี้ใช้กับสัตว์เลี้ยงตัวนี้ไม่ได้"},
    {"petLearnFb", LEAST, MOST, Way::TOAST, "เรียนสกิลไม่สำเร็จ (%d)"},

    {"garbageFb", 1, 1, Way::LINE, "ทำลายไอเทมแล้ว"},
    {"garbageFb", 2, 2, Way::LINE, "ต้องใช้การ์ดถังขยะ (กดใช้การ์ดในกระเป๋าก่อน)"},
    {"garbageFb", 3, 3, Way::LINE, "ไอเทมนี้ทิ้งไม่ได้"},
    {"garbageFb", 4, 4, Way::LINE, "เงิน/แต้มไม่พอสำหรับทิ้งไอเทม"},
    {"garbageFb", LEAST, MOST, Way::LINE, "ทิ้งไอเทมไม่สำเร็จ"},

    {"busFb", LEAST, 0, Way::TOAST, "ขึ้นรถไม่สำเร็จ — เดินเข้าไปใกล้ป้ายรถเมล์แล้วลองใหม่"},
    {"busFb", 1, 1, Way::SILENT, ""},
    {"busFb", 2, 2, Way::TOAST, "ไม่มีตั๋วรถในกระเป๋า"},
    {"busFb", 3, 3, Way::TOAST, "ไม่ตรงเงื่อนไขของแผนที่ปลายทาง"},
    {"busFb", 4, MOST, Way::TOAST, "ค่า PK สูงเกินไป ขึ้นรถไม่ได้"},

    {"conftFb", 0, 0, Way::TOAST, "ประลองไม่สำเร็จ"},
    {"conftFb", 1, 1, Way::SILENT, ""},
    {"conftFb", 2, 2, Way::TOAST, "อีกฝ่ายปฏิเสธการประลอง"},
    {"conftFb", 3, 3, Way::TOAST, "ตัวเลือกการประลองไม่ถูกต้อง"},
    {"conftFb", 4, 4, Way::TOAST, "พื้นที่นี้ประลองไม่ได้"},
    {"conftFb", 5, 5, Way::TOAST, "ประลองครบจำนวนครั้งแล้ว"},
    {"conftFb", 6, 6, Way::TOAST, "เพิ่งประลองไป รอสักครู่"},
    {"conftFb", 7, 7, Way::TOAST, "คุณกำลังประลองอยู่"},
    {"conftFb", 8, 8, Way::TOAST, "อีกฝ่ายกำลังประลองอยู่"},
    {"conftFb", 9, 9, Way::TOAST, "อยู่ปาร์ตี้เดียวกัน ประลองไม่ได้"},
    {"conftFb", 10, 10, Way::TOAST, "อีกฝ่ายเสียชีวิตอยู่"},
    {"conftFb", 11, 11, Way::TOAST, "คุณเสียชีวิตอยู่"},
    {"conftFb", 15, 15, Way::TOAST, "ลงจากพาหนะก่อนประลอง"},
    {"conftFb", LEAST, MOST, Way::TOAST, "ประลองไม่สำเร็จ (%d)"},

    {"friendWarpFb", 1, 1, Way::SILENT, ""},
    {"friendWarpFb", 2, 2, Way::TOAST, "ต้องมีบัตรวาร์ปไปหาเพื่อนในกระเป๋า"},
    {"friendWarpFb", 3, 3, Way::TOAST, "เพื่อนอยู่ในสถานะที่วาร์ปไปหาไม่ได้"},
    {"friendWarpFb", 4, 4, Way::TOAST, "ตอนนี้คุณวาร์ปไม่ได้"},
    {"friendWarpFb", 5, 5, Way::TOAST, "ค่า PK สูงเกินไป วาร์ปไม่ได้"},
    {"friendWarpFb", 6, 6, Way::TOAST, "แผนที่ของเพื่อนไม่อนุญาตให้วาร์ปเข้า"},
    {"friendWarpFb", 7, 7, Way::TOAST, "เพื่อนอยู่คนละแชนแนล"},
    {"friendWarpFb", 8, 8, Way::TOAST, "ตอนนี้วาร์ปไม่ได้"},
    {"friendWarpFb", 9, 9, Way::TOAST, "เพื่อนบล็อกคุณไว้"},
    {"friendWarpFb", 10, 10, Way::TOAST, "เพื่อนไม่ได้ออนไลน์"},
    {"friendWarpFb", 11, 11, Way::TOAST, "เพื่อนอยู่ในดันเจี้ยน"},
    {"friendWarpFb", LEAST, MOST, Way::TOAST, "วาร์ปไปหาเพื่อนไม่สำเร็จ"},

    {"npcfb", 1, 1, Way::SILENT, ""},
    {"npcfb", LEAST, MOST, Way::LINE, "คุยกับ NPC ไม่ได้ (%d)"},

    {"npcBasicFb", 1, 1, Way::SILENT, ""},
    {"npcBasicFb", 2, 2, Way::LINE, "เงินไม่พอ"},
    {"npcBasicFb", 3, 3, Way::LINE, "ไม่มีไอเท็มรีเซ็ต"},
    {"npcBasicFb", LEAST, MOST, Way::LINE, "ทำรายการไม่สำเร็จ (%d)"},
};

// For "petLearnFb" with code 7, the rows for 0, 2 and 3 don't fit, so the general row gives a
// toast that ends in "(7)". The type must be one that the table knows.
void say(Notices& notices, std::string_view type, int64_t code) {
    const Answer* answer = std::ranges::find_if(
        ANSWERS, [&](const Answer& a) { return a.type == type && code >= a.from && code <= a.to; });
    if (answer->way == Way::LINE) {
        notices.say_sys(format(answer->says, code));
    } else if (answer->way == Way::TOAST) {
        notices.toast(format(answer->says, code));
    }
}

}  // namespace

ServiceAnswers::ServiceAnswers(Dispatcher& dispatcher, Notices& notices) {
    // They stand in for a missing "fb": "busFb" then counts as 1, which is silent, and "conftFb"
    // as 0, which gives a toast that the duel failed.
    constexpr int64_t FAILED = 0, DONE = 1;
    // By what a missing code means.
    for (auto [type, otherwise] : {std::pair("petFail", FAILED),
                                   {"petSkFb", FAILED},
                                   {"petLearnFb", DONE},
                                   {"garbageFb", FAILED},
                                   {"busFb", DONE},
                                   {"conftFb", FAILED},
                                   {"friendWarpFb", FAILED},
                                   {"npcfb", FAILED},
                                   {"npcBasicFb", FAILED}}) {
        // `type` points to a literal, so the copy in the handler is still good after the loop.
        // `notices` is held by reference and must outlive the handlers.
        dispatcher.on(_life, type,
                      [&notices, type, otherwise](const Value& m) { say(notices, type, integer(m, "fb", otherwise)); });
    }
    // Runs besides the handler from the loop, which is silent for code 1 and reports the others.
    // Without a usable NPC id no talk is opened, even when the code is 1.
    dispatcher.on(_life, "npcfb", [this](const Value& m) {
        if (Id npc = Id::from(at(m, "npc")); npc && integer(m, "fb") == DONE) {
            talk_open(npc);
        }
    });
    // Only code 1 leads on. For 2 and 3 the loop's handler names what is lacking, money or the
    // reset item, and nothing more is sent from here.
    dispatcher.on(_life, "npcBasicFb", [this](const Value& m) {
        if (integer(m, "fb") == DONE) {
            go_on(m);
        }
    });
}

// The server has agreed to what was chosen in the conversation.
void ServiceAnswers::go_on(const Value& m) {
    constexpr int64_t LOCKER = 0;
    // The locker needs no further command from here: listeners of `locker_open` take over with the
    // NPC's number.
    if (integer(m, "action") == LOCKER) {
        locker_open(integer(m, "npc"));
    } else {
        // Action, NPC and talk are taken from the answer itself, so the player's choice need not
        // be remembered between the two commands.
        net().send({{"c", "npcAction"}, {"action", at(m, "action")}, {"npc", at(m, "npc")}, {"talk", at(m, "talk")}});
    }
}

}  // namespace velkor
