#include "lobby/account_characters.h"

#include "core/own_character.h"
#include "engine/base/text.h"
#include "lobby/awaited_answer.h"
#include "lobby/lobby_ui.h"
#include "lobby/screens.h"
#include "lobby/session_texts.h"
#include "service/net.h"
#include "updates/app_cfg.h"

#include <algorithm>

namespace velkor {
namespace {

int64_t character_id(const Value& character) { return integer(character, "id", -1); }

// The one who wasn't there before; -1 without.
int64_t newcomer(const List& characters, const List& before) {
    for (const Value& character : characters) {
        if (std::ranges::find(before, character_id(character), character_id) == before.end()) {
            return character_id(character);
        }
    }
    return -1;
}

}  // namespace

AccountCharacters::AccountCharacters(const Neighbours& neighbours) : _at(neighbours) {
    _at.dispatcher.on(_life, "charNew", this, &AccountCharacters::take_created);
    _at.dispatcher.on(_life, "chaDel", this, &AccountCharacters::take_deleted);
}

// ---- who they are

void AccountCharacters::take_account(const Value& m) {
    _pass2_mode = text(m, "pass2", "none");
    set_remain(integer(m, "remain"));
    _at.screens.lobby->extreme = truth(m, "extreme");
}

void AccountCharacters::set_remain(int64_t count) {
    _remain = count;
    _at.screens.lobby->set_remain(count);
}

// Chooses the one who was just created, or else who played last.
void AccountCharacters::take_list(const Value& m) {
    List before = std::exchange(_list, keep(list(m, "list")).as_array()).value_or(List());
    int64_t created = _at.answer.is(Awaited::NEWCOMER) ? newcomer(*_list, before) : -1;
    int64_t last = app_cfg().integer("login", "last_char", -1);
    _at.screens.lobby->set_chars(*_list, created >= 0 ? created : last);
}

const Value* AccountCharacters::at_place(int64_t index) const {
    return _list && index >= 0 && index < int64_t(_list->size()) ? &(*_list)[size_t(index)] : nullptr;
}

const Value* AccountCharacters::find(int64_t id) const {
    if (!_list) {
        return nullptr;
    }
    auto found = std::ranges::find(*_list, id, character_id);
    return found == _list->end() ? nullptr : &*found;
}

// ---- playing one

void AccountCharacters::start(int64_t index) {
    const Value* character = at_place(index);
    // Who presses twice is on his way already.
    if (!character || _at.answer.is_to_a_wish()) {
        return;
    }
    int64_t id = character_id(*character);
    set_app_cfg("login", "last_char", id);
    auto play = [this, id](const std::string& pass2) {
        _at.screens.say("กำลังเข้าเกม…");
        join({net().user, id, pass2});
    };
    if (_pass2_mode == "none") {
        play("");
        return;
    }
    LobbyUi::Question question{
        .title = "รหัสผ่านชั้นที่ 2", .hint = "ใส่รหัสผ่านชั้นที่ 2 ของบัญชีนี้", .fields = 1, .ok_text = "เข้าเกม"};
    if (_pass2_mode == "new") {
        question.title = "ตั้งรหัสผ่านชั้นที่ 2";
        question.hint = "บัญชีนี้ยังไม่มีรหัสผ่านชั้นที่ 2 ตั้งรหัสใหม่ (ตัวเลข 4-20 หลัก) ใช้ทุกครั้งที่เข้าเกม";
        question.fields = 2;
    }
    _at.screens.lobby->ask(question, play);
}

void AccountCharacters::join(PlayedCharacter whom) {
    bool is_another = whom.account != _played.account || whom.id != _played.id;
    _played = std::move(whom);
    if (is_another) {
        _at.own_character.replace();
    }
    net().send({{"c", "join"}, {"id", _played.id}, {"pass2", _played.pass2}});
    _at.answer.expect(Awaited::JOIN);
}

// ---- making one

void AccountCharacters::create(const Record& choices) {
    // A second wish would be refused, since the first one took the name.
    if (_at.answer.is_to_a_wish() || _at.answer.is(Awaited::NEWCOMER)) {
        return;
    }
    Record command = choices;
    set(command, "c", "create");
    net().send(command);
    _at.answer.expect(Awaited::CREATION);
}

void AccountCharacters::take_created(const Value& m) {
    _at.answer.came(Awaited::CREATION);
    bool ok = truth(m, "ok");
    int64_t code = integer(m, "code", -1), remain = integer(m, "remain", -1);
    if (ok) {
        // The page of the characters comes with the new one: on a slow line a newcomer would find it empty.
        _at.screens.say("สร้างตัวละครแล้ว");
        net().send({{"c", "chars"}});
        if (!_at.answer.is_to_a_wish()) {
            _at.answer.expect(Awaited::NEWCOMER);
        }
    } else if (_at.screens.shown() == Screen::CREATE) {
        _at.screens.lobby->say(create_text(code), "#ff9090"_color);
    }
    if (remain >= 0 && remain <= 255 && (ok || code == 4)) {
        set_remain(remain);
    } else if (ok) {
        set_remain(std::max<int64_t>(0, _remain - 1));
    }
}

// ---- deleting one

void AccountCharacters::remove(int64_t index) {
    const Value* character = at_place(index);
    if (!character || _at.answer.is_to_a_wish()) {
        return;
    }
    if (_pass2_mode == "new") {
        _at.screens.say("บัญชีนี้ยังไม่ได้ตั้งรหัสผ่านชั้นที่ 2 — เข้าเกมหนึ่งครั้งเพื่อตั้งรหัสก่อน แล้วจึงลบตัวละครได้");
        return;
    }
    std::string level = at(*character, "level").is_null() ? "?" : value_text(at(*character, "level"));
    LobbyUi::Question question{.title = "ลบตัวละคร",
                               .hint = format("%s Lv.%s จะถูกลบถาวร กู้คืนไม่ได้\nไอเทมและเงินของตัวละครนี้จะหายไปด้วย",
                                              text(*character, "name", "?"), level),
                               .fields = _pass2_mode == "none" ? 0 : 1,
                               .danger = true,
                               .ok_text = "ลบถาวร"};
    _at.screens.lobby->ask(question, [this, id = character_id(*character)](const std::string& pass2) {
        _at.screens.say("กำลังลบตัวละคร…");
        net().send({{"c", "chaDel"}, {"id", id}, {"pass2", pass2}});
        _at.answer.expect(Awaited::DELETION);
    });
}

void AccountCharacters::take_deleted(const Value& m) {
    _at.answer.came(Awaited::DELETION);
    bool ok = truth(m, "ok");
    std::string told(delete_text(text(m, "code", ok ? "ok" : "error")));
    if (!ok) {
        refused(std::move(told));
        return;
    }
    _at.screens.say(std::move(told));
    if (const Value* gone = find(integer(m, "id", -1))) {
        _list->erase(gone);
        _at.screens.lobby->set_chars(*_list, app_cfg().integer("login", "last_char", -1));
    }
    if (int64_t remain = integer(m, "remain", -1); remain >= 0) {
        set_remain(remain);
    }
}

}  // namespace velkor
