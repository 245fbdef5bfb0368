// Creatures for hire: whom a magician calls with the simplest summons.
#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/net/dispatcher.h"
#include "play/villagers/villager_service.h"
#include "windows/list_row.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using enum Answer::Way;
constexpr Answer ANSWERS[] = {
    {0, LINE, "จ้างสัตว์อัญเชิญเรียบร้อย"},   {1, TOAST, "จ้างสัตว์อัญเชิญไม่สำเร็จ"},          {2, TOAST, "ต้องเรียนสกิลติดตัวอัญเชิญก่อน"},
    {3, TOAST, "ข้อมูลสัตว์อัญเชิญไม่ถูกต้อง"}, {4, TOAST, "เลเวลสกิลอัญเชิญยังไม่พอสำหรับตัวนี้"}, {TOAST, "จ้างไม่สำเร็จ (%d)"},
};

// For answers that don't say whom they offer.
struct Offer {
    std::string_view set;
    int64_t case_index;
    Id creature;
};
constexpr Offer HIRE_MAP[] = {
    {"npc_tricker_animal01.ntk", 5, {85, 21}},
    {"npc_tricker_animal01.ntk", 6, {85, 22}},
    {"npc_tricker_animal01.ntk", 7, {85, 23}},
};

Id offered_by(const Asked& asked) {
    if (Id named = Id::from(at(asked.answer, "hs"))) {
        return named;
    }
    for (const Offer& offer : HIRE_MAP) {
        if (offer.set == asked.set && offer.case_index == asked.case_index) {
            return offer.creature;
        }
    }
    return {};
}

class Hire {
public:
    explicit Hire(GameHost& game) : _game(game) {
        game.dispatcher.on(_life, "hireFc", this, &Hire::take_answer);
        game.dispatcher.on(_life, "hireState", [this](const Value& m) {
            if (Id hired = Id::from(at(m, "id"))) {
                _cur = hired;
            }
        });
        game.own_character.anew.connect(_life, [this] { _id = _cur = {}; });
    }

    void open(Id creature) {
        _id = creature;
        const Value& known = at(_game.tables.crow_tab(), creature.key());
        int64_t level = integer(known, "lv");
        std::string name = creature ? std::string(text(known, "n", format("อัญเชิญ %d/%d", creature.main, creature.sub)))
                                    : "ไม่พบข้อมูลสัตว์อัญเชิญของบทสนทนานี้";
        std::vector<DialogButton> buttons;
        if (creature) {
            buttons.push_back({"จ้าง", [this, creature] {
                                   order(_game, {{"c", "hireSummon"}, {"mid", creature.main}, {"sid", creature.sub}},
                                         "hireFc");
                               }});
        }
        _game.winl.dialog({.name = "hire",
                           .title = format("✦ จ้างสัตว์อัญเชิญ: %s%s", name, level != 0 ? format("  Lv.%d", level) : ""),
                           .build = [this](Column& body) { add_rules(body); },
                           .buttons = std::move(buttons),
                           .width = 420,
                           .is_here = true});
    }

private:
    void add_rules(Column& body) const {
        add_text(body, "• ต้องเรียนสกิลติดตัว \"อัญเชิญ\" ของนักมายากลก่อน");
        add_text(body, "• เลเวลของสัตว์ที่จ้างได้ขึ้นกับเลเวลสกิลอัญเชิญ");
        add_text(body, "• หลังจ้างแล้ว สกิลอัญเชิญพื้นฐานจะเรียกตัวนี้ออกมาแทน");
        if (_cur) {
            add_text(body, format("ตอนนี้จ้างอยู่: %s", Tables::crow_name(_cur, "-")));
        }
    }

    void take_answer(const Value& m) {
        int64_t code = integer(m, "fc", 1);
        say(_game.notices, ANSWERS, code);
        if (code == 0 && _id) {
            _cur = _id;
        }
    }

    GameHost& _game;
    Id _id;   // who was offered last
    Id _cur;  // who is hired
    Life _life;
};

const GamePart<Hire> MADE;
const VillagerService FOR_HIRE{19, [](GameHost& game, const Asked& asked) {
                                   Id creature = offered_by(asked);  // what was asked goes with the conversation
                                   game.winl.close();
                                   game.part<Hire>().open(creature);
                               }};

}  // namespace
}  // namespace velkor
