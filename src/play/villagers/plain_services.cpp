// What villagers do without a window of its own.
#include "play/villagers/villager_service.h"
#include "service/net.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

// The server says whether it may be, and then it is asked for: see ServiceAnswers.
void ask_for(GameHost& game, const Asked& asked) {
    net().send({{"c", "npcBasic"},
                {"action", integer(asked.answer, "no")},
                {"npc", asked.villager.id()},
                {"talk", asked.talk}});
    game.winl.close();
}

void ask_for_it(GameHost& game, Asked asked) { ask_for(game, asked); }

void begin_anew(GameHost& game, Asked asked) {
    game.winl.confirm_here("รีเซ็ตสเตตัสและสกิลทั้งหมด? (ต้องใช้ไอเท็มรีเซ็ต)",
                           {{"ยืนยัน", [&game, asked] { ask_for(game, asked); }}});
}

void raise_club(GameHost& game, Asked asked) {
    auto raise = [&game, villager = asked.villager] {
        order(game, {{"c", "clubRankUp"}, {"npc", villager.id()}}, "clubRankFb");
    };
    game.winl.confirm_here("เลื่อนอันดับคลับ? (ต้องเป็นหัวหน้าคลับ และใช้เงินตามที่เซิร์ฟเวอร์กำหนด)", {{"ยืนยันเลื่อนอันดับ", raise}});
}

const VillagerService LOCKER{0, ask_for_it}, HEAL{2, ask_for_it}, WAKE_UP_HERE{3, ask_for_it};
const VillagerService BEGIN_ANEW{4, begin_anew};
const VillagerService RAISE_CLUB{8, raise_club};

}  // namespace
}  // namespace velkor
