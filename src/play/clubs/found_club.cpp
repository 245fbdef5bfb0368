// The headman founds a club for those who have what it takes.
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "play/clubs/club.h"
#include "play/villagers/villager_service.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

// Met or not, a need only chooses the sign and colour of its line. The button that founds the club
// does not consult it.
struct Need {
    std::string text;
    bool met;
};

// Reads the state afresh on each call, so every build of the dialog shows the present numbers. A
// record without a level counts as level 1.
std::vector<Need> needs(GameHost& game) {
    constexpr size_t COMPANIONS = 5;
    constexpr int64_t LEVEL = 30, MONEY = 1'000'000;
    const Record& me = game.own_character.me;
    size_t members = list(game.party.party, "members").size();
    int64_t level = integer(me, "level", 1);
    // The bounds themselves pass: 5 members, level 30 and exactly 1,000,000 are enough, while
    // 999,999 is not. Leading is asked only of a party that was joined.
    return {{"ยังไม่ได้อยู่ในคลับ", !game.part<Club>().joined()},
            {"เป็นหัวหน้าปาร์ตี้", game.party.joined() && game.party.leads()},
            {format("สมาชิกปาร์ตี้ 5 คนขึ้นไป (ตอนนี้ %d)", members), members >= COMPANIONS},
            {format("เลเวล 30 ขึ้นไป (ตอนนี้ %d)", level), level >= LEVEL},
            {"เงิน 1,000,000", integer(me, "money") >= MONEY}};
}

void club_new_ask(GameHost& game, Asked asked) {
    constexpr uint32_t MOST_LETTERS = 10;
    constexpr size_t LEAST_LETTERS = 2;
    // Shared, because the field writes it and the button reads it after this function has
    // returned. A foot built again also starts from what was already written.
    auto name = std::make_shared<std::string>();
    game.winl.close();
    auto build = [&game](Column& body) {
        for (const Need& need : needs(game)) {
            add_text(body, (need.met ? "✔ " : "✖ ") + need.text, Sizes::SMALL,
                     need.met ? "#7fe08a"_color : "#ff8a7a"_color);
        }
    };
    // In the part that stays in view above the keyboard.
    auto add_name = [name](Column& foot) {
        add_input(foot, "ชื่อคลับ (อังกฤษ 10 / ไทย 3 ตัว)", "club name", *name, MOST_LETTERS,
                  [name](const std::string& text) { *name = text; });
    };
    // Gives true when nothing was ordered, either because the name is too short or because order()
    // declined, and false once the order went out. Spaces at the ends are cut before counting, so
    // " a " has one letter and is refused.
    auto found = [&game, name, villager = asked.villager] {
        std::string wanted = trimmed(*name);
        if (text_length(wanted) < LEAST_LETTERS) {
            game.notices.toast("ชื่อคลับต้องมีอย่างน้อย 2 ตัวอักษร");
            return true;
        }
        return !order(game, {{"c", "clubNew"}, {"npc", villager.id()}, {"name", wanted}}, "clubNewFb");
    };
    game.winl.dialog({.name = "found club",
                      .title = "สร้างคลับ",
                      .build = build,
                      .foot = add_name,
                      .buttons = {{"สร้างคลับ", found}},
                      .width = 400});
}

const VillagerService FOUND{7, club_new_ask};

}  // namespace
}  // namespace velkor
