#include "windows/paying.h"

#include "core/ask.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "windows/deeds.h"
#include "windows/item_controls.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

struct Orders {
    explicit Orders(GameHost&) {}
    Deeds deeds;
};

Task<> wait_for(GameHost& game, Value command, std::string answer) {
    if (!co_await ask(std::move(command), std::move(answer))) {
        say_no_answer(game);
    }
}

}  // namespace

bool order(GameHost& game, Value command, const std::string& answer, const std::string& about) {
    Deeds& deeds = game.part<Orders>().deeds;
    std::string deed = answer + " " + about;
    if (deeds.running(deed)) {
        say_still_waiting(game);
        return false;
    }
    deeds.start(deed, [&game, &command, &answer] { return wait_for(game, std::move(command), answer); });
    return true;
}

void say_still_waiting(GameHost& game) { game.notices.toast("ยังรอคำตอบของครั้งก่อนอยู่ รอสักครู่"); }

Task<bool> agrees_to_pay(GameHost& game, std::string title, std::string yes, OwnedItem item) {
    auto agreed = std::make_shared<bool>(false);
    Ref<Dialog> question = &game.winl.dialog({
        .name = WinLayer::QUESTION,
        .title = std::move(title),
        .build = [&game, item](Column& body) { add_item_tips(body, game, item); },
        .head = [item](Column& head) { add_item_head(head, item); },
        .buttons = {{std::move(yes), [agreed] { *agreed = true; }, BoxKind::MAIN}},
        .width = 400,
        .title_color = Color{1, 1, 1},
    });
    co_await until_gone(question);
    co_return *agreed;
}

void say_no_answer(GameHost& game, std::string_view advice) {
    game.notices.say_sys(format("เซิร์ฟเวอร์ยังไม่ตอบ %s", advice));
}

}  // namespace velkor
