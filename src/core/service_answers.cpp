#include "core/service_answers.h"

#include "core/answers.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "service/net.h"

namespace velkor {
namespace {

using enum Answer::Way;

constexpr Answer PET_STAYS[] = {
    {4, LINE, "สัตว์เลี้ยงหิว (ความอิ่มไม่พอ) — ให้อาหารที่บัตรก่อน: เปิดหน้าสัตว์เลี้ยง แล้วกด \"ให้อาหาร\" ที่บัตร"},
    {5, LINE, "แมพนี้เรียกสัตว์เลี้ยงไม่ได้"},
    {LINE, "เรียกสัตว์เลี้ยงไม่สำเร็จ (%d)"},
};

constexpr Answer PET_SKILL[] = {
    {0, SILENT},
    {TOAST, "เปลี่ยนสกิลสัตว์เลี้ยงไม่สำเร็จ (%d)"},
};

constexpr Answer PET_LEARNS[] = {
    {0, LINE, "สัตว์เลี้ยงเรียนสกิลใหม่แล้ว"},
    {2, TOAST, "สัตว์เลี้ยงเรียนสกิลนี้ไปแล้ว"},
    {3, TOAST, "บัตรสกิลนี้ใช้กับสัตว์เลี้ยงตัวนี้ไม่ได้"},
    {TOAST, "เรียนสกิลไม่สำเร็จ (%d)"},
};

constexpr Answer GARBAGE[] = {
    {1, LINE, "ทำลายไอเทมแล้ว"}, {2, LINE, "ต้องใช้การ์ดถังขยะ (กดใช้การ์ดในกระเป๋าก่อน)"},
    {3, LINE, "ไอเทมนี้ทิ้งไม่ได้"},  {4, LINE, "เงิน/แต้มไม่พอสำหรับทิ้งไอเทม"},
    {LINE, "ทิ้งไอเทมไม่สำเร็จ"},
};

constexpr Answer BUS[] = {
    {Answer::LEAST, 0, TOAST, "ขึ้นรถไม่สำเร็จ — เดินเข้าไปใกล้ป้ายรถเมล์แล้วลองใหม่"},
    {1, SILENT},
    {2, TOAST, "ไม่มีตั๋วรถในกระเป๋า"},
    {3, TOAST, "ไม่ตรงเงื่อนไขของแผนที่ปลายทาง"},
    {TOAST, "ค่า PK สูงเกินไป ขึ้นรถไม่ได้"},
};

constexpr Answer DUEL[] = {
    {0, TOAST, "ประลองไม่สำเร็จ"},        {1, SILENT},
    {2, TOAST, "อีกฝ่ายปฏิเสธการประลอง"},  {3, TOAST, "ตัวเลือกการประลองไม่ถูกต้อง"},
    {4, TOAST, "พื้นที่นี้ประลองไม่ได้"},       {5, TOAST, "ประลองครบจำนวนครั้งแล้ว"},
    {6, TOAST, "เพิ่งประลองไป รอสักครู่"},   {7, TOAST, "คุณกำลังประลองอยู่"},
    {8, TOAST, "อีกฝ่ายกำลังประลองอยู่"},    {9, TOAST, "อยู่ปาร์ตี้เดียวกัน ประลองไม่ได้"},
    {10, TOAST, "อีกฝ่ายเสียชีวิตอยู่"},       {11, TOAST, "คุณเสียชีวิตอยู่"},
    {15, TOAST, "ลงจากพาหนะก่อนประลอง"}, {TOAST, "ประลองไม่สำเร็จ (%d)"},
};

constexpr Answer WARP_TO_FRIEND[] = {
    {1, SILENT},
    {2, TOAST, "ต้องมีบัตรวาร์ปไปหาเพื่อนในกระเป๋า"},
    {3, TOAST, "เพื่อนอยู่ในสถานะที่วาร์ปไปหาไม่ได้"},
    {4, TOAST, "ตอนนี้คุณวาร์ปไม่ได้"},
    {5, TOAST, "ค่า PK สูงเกินไป วาร์ปไม่ได้"},
    {6, TOAST, "แผนที่ของเพื่อนไม่อนุญาตให้วาร์ปเข้า"},
    {7, TOAST, "เพื่อนอยู่คนละแชนแนล"},
    {8, TOAST, "ตอนนี้วาร์ปไม่ได้"},
    {9, TOAST, "เพื่อนบล็อกคุณไว้"},
    {10, TOAST, "เพื่อนไม่ได้ออนไลน์"},
    {11, TOAST, "เพื่อนอยู่ในดันเจี้ยน"},
    {TOAST, "วาร์ปไปหาเพื่อนไม่สำเร็จ"},
};

constexpr Answer TALK[] = {
    {1, SILENT},
    {LINE, "คุยกับ NPC ไม่ได้ (%d)"},
};

constexpr Answer DEAL[] = {
    {1, SILENT},
    {2, LINE, "เงินไม่พอ"},
    {3, LINE, "ไม่มีไอเท็มรีเซ็ต"},
    {LINE, "ทำรายการไม่สำเร็จ (%d)"},
};

constexpr Answer PICK_UP[] = {
    {0, TOAST, "ไอเท็มหายไปแล้ว"},
    {1, TOAST, "ไอเท็มนี้เป็นของผู้เล่นอื่น"},
    {2, TOAST, "ช่องเก็บของเต็ม"},
    {3, TOAST, "มีไอเท็มอีเวนต์นี้อยู่แล้ว"},
    {4, TOAST, "อยู่ไกลเกินไป"},
    {5, TOAST, "กำลังประมูลไอเท็มนี้"},
    {-1, SILENT},  // without a reason
    {TOAST, "เก็บไอเทมไม่สำเร็จ (%d)"},
};

constexpr Answer CURE[] = {
    {1, CHAT, "รักษาเรียบร้อย"},
    {TOAST, "รักษาไม่สำเร็จ"},
};

constexpr Answer START_HERE[] = {
    {1, CHAT, "กำหนดจุดเกิดแล้ว"},
    {TOAST, "กำหนดจุดเกิดไม่สำเร็จ"},
};

constexpr Answer RESET[] = {
    {0, SILENT},  // it tells how many points
    {2, TOAST, "ไม่มีไอเท็มสำหรับรีเซ็ต"},
    {TOAST, "รีเซ็ตไม่สำเร็จ"},
};

constexpr Answer LOCKER_CARD[] = {
    {1, CHAT, "เปิดล็อกเกอร์ด้วยการ์ดระยะไกลแล้ว"},
    {2, TOAST, "ไม่พบการ์ดเปิดล็อกเกอร์ในกระเป๋า"},
    {TOAST, "เปิดล็อกเกอร์ไม่สำเร็จ"},
};

constexpr Answer SKILL_IMPROVED[] = {
    {0, SILENT},  // it tells the new level
    {TOAST, "อัปสกิลไม่สำเร็จ (%d)"},
};

constexpr Answer SKILL_LEARNED[] = {
    {0, CHAT, "เรียนสกิล %s สำเร็จ"},
    {TOAST, "เรียนสกิล %s ไม่สำเร็จ — อาชีพหรือเลเวลไม่ตรง หรือเรียนไปแล้ว"},
};

std::string skill_name(const Value& skill) {
    return std::string(text(at(tables().record("data/skills.json"), Id::from(skill).key()), "n"));
}

}  // namespace

ServiceAnswers::ServiceAnswers(Dispatcher& dispatcher, Notices& notices) {
    constexpr int64_t FAILED = 0, DONE = 1, UNKNOWN = -1;
    struct Service {
        const char* type;
        Answers answers;
        int64_t otherwise;  // what a missing code means
    };
    for (const Service& service : {Service{"petFail", PET_STAYS, FAILED},
                                   {"petSkFb", PET_SKILL, FAILED},
                                   {"petLearnFb", PET_LEARNS, DONE},
                                   {"garbageFb", GARBAGE, FAILED},
                                   {"busFb", BUS, DONE},
                                   {"conftFb", DUEL, FAILED},
                                   {"friendWarpFb", WARP_TO_FRIEND, FAILED},
                                   {"npcfb", TALK, FAILED},
                                   {"npcBasicFb", DEAL, FAILED},
                                   {"cureFb", CURE, FAILED},
                                   {"regenFb", START_HERE, FAILED},
                                   {"resetFb", RESET, UNKNOWN},
                                   {"storageCardFb", LOCKER_CARD, FAILED}}) {
        dispatcher.on(_life, service.type, [&notices, service](const Value& m) {
            say(notices, service.answers, integer(m, "fb", service.otherwise));
        });
    }
    dispatcher.on(_life, "takeFb", [this, &notices](const Value& m) {
        int64_t code = integer(m, "fb", UNKNOWN);
        bool kept = false;
        pick_refused(code, kept);
        if (!kept) {
            say(notices, PICK_UP, code);
        }
    });
    dispatcher.on(_life, "npcfb", [this](const Value& m) {
        if (Id npc = Id::from(at(m, "npc")); npc && integer(m, "fb") == DONE) {
            talk_open(npc);
        }
    });
    dispatcher.on(_life, "npcBasicFb", [this](const Value& m) {
        if (integer(m, "fb") == DONE) {
            go_on(m);
        }
    });
    dispatcher.on(_life, "storageCardFb", [this](const Value& m) {
        if (integer(m, "fb") == DONE) {
            locker_open(-1);
        }
    });
    tell_finds_and_skills(dispatcher, notices);
}

void ServiceAnswers::tell_finds_and_skills(Dispatcher& dispatcher, Notices& notices) {
    constexpr int64_t DONE = 0, FAILED = -1;
    dispatcher.on(_life, "pickItem", [&notices](const Value& m) {
        notices.sys_line(format("ได้รับไอเท็ม %s", item_db().name_of(Id::from(at(m, "id")))));
    });
    dispatcher.on(_life, "resetFb", [&notices](const Value& m) {
        if (integer(m, "fb", FAILED) == DONE) {
            notices.sys_line(format("รีเซ็ตแล้ว: แต้มสเตตัส %d แต้มสกิล %d", integer(m, "stats"), integer(m, "skill")));
        }
    });
    // The world shows both on the character.
    dispatcher.watch(_life, "skillupFb", [&notices](const Value& m) {
        int64_t code = integer(m, "check", FAILED);
        say(notices, SKILL_IMPROVED, code);
        if (code == DONE && Id::from(at(m, "id"))) {
            notices.sys_line(format("สกิล %s เป็น Lv. %d", skill_name(at(m, "id")), integer(m, "lv") + 1));
        }
    });
    dispatcher.watch(_life, "invFb", [&notices](const Value& m) {
        if (text(m, "kind") == "skill") {
            say(notices, SKILL_LEARNED, integer(m, "fb", FAILED), skill_name(at(m, "skill")));
        }
    });
}

// The server has agreed to what was chosen in the conversation.
void ServiceAnswers::go_on(const Value& m) {
    constexpr int64_t LOCKER = 0;
    if (integer(m, "action") == LOCKER) {
        locker_open(integer(m, "npc"));
    } else {
        net().send({{"c", "npcAction"},
                    {"action", integer(m, "action")},
                    {"npc", integer(m, "npc")},
                    {"talk", integer(m, "talk")}});
    }
}

}  // namespace velkor
