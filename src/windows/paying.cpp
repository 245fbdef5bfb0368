#include "windows/paying.h"

#include "hud/notices.h"
#include "windows/item_controls.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {

Task<bool> agrees_to_pay(GameHost& game, std::string title, std::string yes, OwnedItem item) {
    auto agreed = std::make_shared<bool>(false);
    Ref<Dialog> question = &game.winl.dialog({
        .name = "question",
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

void say_no_answer(GameHost& game) { game.notices.say_sys("เซิร์ฟเวอร์ยังไม่ตอบ ดูในกระเป๋าก่อนลองอีกครั้ง"); }

}  // namespace velkor
