#include "windows/bag/used_up.h"

#include "app_core/ask.h"
#include "app_core/bag.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/notices.h"
#include "ui_toolkit/item_db.h"
#include "windows/game_deed.h"

namespace velkor {
namespace {

// A card that was taken may be given back at once.
Task<> wait_and_tell(GameHost& game, Id card, int64_t before) {
    constexpr double PATIENCE = 5, SETTLED = 0.3;
    NeedsLine line;
    bool was_less = false;
    for (double end = now() + PATIENCE; now() < end;) {
        co_await seconds(SETTLED);
        bool is_less = game.bag.count_of(card) < before;
        if (is_less && was_less) {
            game.notices.toast(format("ใช้ %s แล้ว", item_db().name_of(card)));
            co_return;
        }
        was_less = is_less;
    }
    game.notices.toast(format("ใช้ %s ไม่สำเร็จ", item_db().name_of(card)));
}

}  // namespace

void tell_once_used(GameHost& game, Id card) { start_flow(game, wait_and_tell(game, card, game.bag.count_of(card))); }

}  // namespace velkor
