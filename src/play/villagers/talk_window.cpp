#include "play/villagers/talk_window.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/quests.h"
#include "core/service_answers.h"
#include "engine/base/text.h"
#include "play/villagers/talk_conditions.h"
#include "play/villagers/talk_table.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <utility>

namespace velkor {
namespace {

const GamePart<TalkWindow> MADE;

enum Action : int64_t { JUMP = 1, SERVICE = 2, OFFER = 3, REPORT = 4 };

}  // namespace

TalkWindow::TalkWindow(GameHost& game) : _game(game) {
    game.service_answers.talk_open.connect(_life, [this](Id kind) { talk_open(kind); });
    game.now.left.connect(_life, [this] { _game.winl.leave(*this); });
}

void TalkWindow::talk_open(Id kind) {
    // Who tapped him twice wants one conversation, and who has asked another one meanwhile wants that.
    if (!_game.now.npc_near || _game.now.npc_near->cid != kind.key()) {
        return;
    }
    _villager = {std::exchange(_game.now.npc_near, nullptr), kind};
    _dialogue = 1;
    ++_said;
    _game.winl.open_when_free(*this);
}

void TalkWindow::build(Column& body) {
    constexpr float AROUND = 14, GAP = 8;
    std::string set = talk_set(_villager.kind);
    int64_t shown = talk_case(_game, set, _dialogue);
    body.name += format(" %d", _said);  // what he says next begins at its top
    auto& area = add_scroll_body(body);
    auto& column = area.add<Padding>(AROUND - GAP, 0.f, AROUND - GAP, 0.f).add<Column>(GAP);
    add_text(column, talk_text(set, _dialogue, shown), Sizes::TITLE, UiKit::INK);
    add_line(column);
    for (const Value& answer : list(at(talk_cases(set, _dialogue), size_t(shown)), "t")) {
        if (talk_ok(_game, set, _dialogue, shown, answer)) {
            add_answer(column, {_villager, set, _dialogue, shown, answer,
                                talk_place(set, _dialogue, shown, integer(answer, "n"))});
        }
    }
    column.add(UiKit::btn("ปิด", [this] { _game.winl.close(); }, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
}

void TalkWindow::add_answer(Column& to, Asked asked) {
    std::string label = "▸ " + talk_text(asked.set, asked.dialogue, asked.case_index, integer(asked.answer, "n"));
    std::string name = asked.set + " " + std::to_string(asked.talk);
    auto& button = to.add(UiKit::btn(std::move(label), BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
    button.name = std::move(name);
    button.set_align(TextAlign::LEFT);
    button.set_wrap(true);
    button.pressed.connect([this, asked = std::move(asked)] { choose(asked); });
}

// Nothing of `asked` may be needed after the window was closed or drawn anew, but for what is copied.
void TalkWindow::choose(const Asked& asked) {
    int64_t next = integer(asked.answer, "no");
    switch (integer(asked.answer, "a")) {
        case JUMP:
            return go_on(next);
        case SERVICE:
            return serve(asked);
        case OFFER:
        case REPORT:
            ask_for_quests(asked);
            if (at(asked.answer, "no").is_number() && has_dialogue(asked.set, next)) {
                return go_on(next);
            }
            return _game.winl.close();
        default:
            return _game.winl.close();
    }
}

void TalkWindow::go_on(int64_t dialogue) {
    _dialogue = dialogue;
    ++_said;
    _game.winl.redraw_soon();
}

void TalkWindow::serve(const Asked& asked) {
    int64_t number = integer(asked.answer, "no");
    if (const VillagerService* service = VillagerService::find(number)) {
        return service->deed(_game, asked);
    }
    bool nameless = number == 9 || number == 10;
    _game.notices.say_sys(std::string(nameless ? "" : "ฟังก์ชันนี้") + " — ใช้ได้ในแอปเวอร์ชันถัดไป (ใช้บนเว็บได้)");
}

void TalkWindow::ask_for_quests(const Asked& asked) {
    auto ask = [&asked](bool begin, int64_t quest) {
        net().send(
            {{"c", "questNpc"}, {"start", begin}, {"npc", asked.villager.id()}, {"talk", asked.talk}, {"qid", quest}});
    };
    if (integer(asked.answer, "a") == REPORT) {
        return ask(false, integer(asked.answer, "p1"));
    }
    for (int64_t quest : offered_quests(asked.answer)) {
        ask(true, quest);
    }
}

}  // namespace velkor
