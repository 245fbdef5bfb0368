#include "hud/hud_actions.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "core/quests.h"
#include "hud/chat.h"
#include "hud/hud_feed.h"
#include "hud/peace_mode.h"
#include "items/item_db.h"
#include "windows/item_actions.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/drops.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <map>

namespace velkor {

HudActions::Action HudActions::action(std::string_view name) {
    static const std::map<std::string_view, Action> ACTIONS{
        {"attack", &HudActions::attack},
        {"skill", &HudActions::cast_slot},
        {"page", &HudActions::next_page},
        {"target", &HudActions::target},
        {"pick", &HudActions::pick},
        {"run", &HudActions::run},
        {"potion", &HudActions::use_quick},
        {"veh", &HudActions::vehicle},
        {"pk", &HudActions::pk},
        {"peace", &HudActions::peace},
        {"chat", &HudActions::open_chat},
        {"chat_close", &HudActions::close_chat},
        {"chat_tab", &HudActions::show_chat_tab},
        {"chat_send", &HudActions::send_chat},
        {"chat_send_text", &HudActions::send_line},
        {"chat_link", &HudActions::open_link},
        {"party_member", &HudActions::party_member},
        {"hud_saved", &HudActions::layout_saved},
        {"char", &HudActions::open_character},
        {"bigmap", &HudActions::open_map},
        {"quest", &HudActions::open_quests},
        {"menu_sheet", &HudActions::open_menu},
        {"menu", &HudActions::menu},
        {"bot", &HudActions::bot},
    };
    auto found = ACTIONS.find(name);
    return found == ACTIONS.end() ? nullptr : found->second;
}

void HudActions::build(GameHost& game) {
    _game = &game;
    _phone = game.phone;
    _phone->can = [](std::string_view name, const Value& argument) {
        return action(name) && (name != "menu" || can_open(as_text(argument)));
    };
}

bool HudActions::can_open(std::string_view key) { return MenuEntry::find(key); }

void HudActions::act(std::string_view name, const Value& argument) {
    Action wanted = action(name);
    if (wanted && _at.now.world) {
        (this->*wanted)(argument);
    }
}

void HudActions::open(std::string_view key) {
    if (const MenuEntry* listed = MenuEntry::find(key)) {
        listed->act(*_game);
    } else {
        _at.notices.toast("หน้าต่างนี้กำลังพอร์ตจากเว็บ จะมาในเวอร์ชันถัดไป");
    }
}

World& HudActions::world() const { return *_at.now.world; }

// ---- fighting

// Whoever was left behind isn't meant any more, though he may still be seen far off.
void HudActions::attack(const Value&) {
    constexpr float FAR_BEHIND = 150;
    const Targeting& targeting = world().targeting;
    const Actor* chosen = targeting.target.get();
    bool is_foe = chosen && !chosen->dead && targeting.may_attack(*chosen);
    if (is_foe && (targeting.auto_attack || flat(chosen->position(), world().actors.player->position()) < FAR_BEHIND)) {
        world().combat.start_attack();
    } else {
        target(nullptr);
    }
}

// The first button strikes as long as there is no skill on it.
void HudActions::cast_slot(const Value& button) {
    std::string key = _at.feed.slot_key(as_integer(button));
    if (!key.empty()) {
        world().skills.use_skill(key);
    } else if (as_integer(button) == 0) {
        attack(nullptr);
    }
}

void HudActions::next_page(const Value&) { _at.feed.next_page(); }

// A button that does nothing would look broken.
void HudActions::target(const Value&) {
    world().combat.target_nearest();
    if (!world().targeting.auto_attack && world().movement.may_leave()) {
        _at.notices.toast("ไม่มีเป้าหมายในระยะ");
    }
}

void HudActions::pk(const Value&) {
    bool& on = world().targeting.pk_on;
    on = !on;
    _phone->toggles.set_flag("pk", on);
    _at.notices.say_sys(on ? "เปิดโหมดโจมตีผู้เล่น (PK) — แตะผู้เล่นเพื่อโจมตี ระวังค่าความดีลด" : "ปิดโหมดโจมตีผู้เล่น (PK)");
}

void HudActions::peace(const Value&) { _game->part<PeaceMode>().toggle(); }

// ---- things

void HudActions::pick(const Value&) {
    world().drops.pick_all();
    if (!world().drops.fetching()) {
        _at.notices.toast("ไม่มีของให้เก็บแถวนี้");
    }
}

void HudActions::use_quick(const Value& slot) {
    const List& slots = list(_at.own_character.me, "actionQuick");
    Id item = Id::from(at(at(slots, size_t(as_integer(slot))), "item"));
    if (!item) {
        _at.notices.say_sys("ช่องด่วนว่าง — ตั้งได้จากกระเป๋า (แตะยา > ตั้งเป็นปุ่มด่วน)");
        return;
    }
    if (std::optional<BagCell> cell = _at.bag.find(item)) {
        return use_item(*_game, BagSpot(_at.bag, *cell));
    }
    _at.notices.say_sys(std::string(item_db().name_of(item)) + ": ไม่มีในกระเป๋า");
}

// ---- moving

void HudActions::run(const Value&) {
    bool& on = world().movement.run;
    on = !on;
    _phone->toggles.set_run(on);
}

// ---- chat

void HudActions::open_chat(const Value& line) {
    std::string whisperer = line.is_number() ? _phone->mini_chat.whisperer(size_t(as_integer(line))) : "";
    open("CHAT");
    if (!whisperer.empty()) {
        _phone->sheet.answer(whisperer);
    }
}

void HudActions::close_chat(const Value&) { _phone->sheet.close(); }

void HudActions::show_chat_tab(const Value& tab) { _phone->sheet.show_tab(as_text(tab)); }

void HudActions::send_chat(const Value&) { _phone->sheet.send(); }

void HudActions::send_line(const Value& line) {
    if (_at.chat.chat_send(as_text(line))) {
        _phone->sheet.sent(as_text(line));
    }
}

void HudActions::open_link(const Value& meta) {
    if (_at.chat.links.open) {
        _at.chat.links.open(as_text(meta));
    }
}

void HudActions::open_quests(const Value& quest) {
    if (as_integer(quest, -1) >= 0) {
        _game->quests.looked_at = as_integer(quest);
    }
    open("MENU_QUEST_BUTTON");
}

void HudActions::party_member(const Value& member) { _at.players.party_member_menu(member); }

// ---- the screen

void HudActions::layout_saved(const Value&) { _at.notices.toast("บันทึกตำแหน่งปุ่มแล้ว"); }

}  // namespace velkor
