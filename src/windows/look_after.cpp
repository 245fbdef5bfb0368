#include "windows/look_after.h"

#include "app_core/ask.h"
#include "hud/notices.h"
#include "windows/game_deed.h"

namespace velkor {
namespace {

Task<> wait_and_look(GameHost& game, std::function<std::string()> what_is_wrong) {
    constexpr double PATIENCE = 2;
    NeedsLine line;
    co_await seconds(PATIENCE);
    if (std::string wrong = what_is_wrong(); !wrong.empty()) {
        game.notices.toast(std::move(wrong));
    }
}

}  // namespace

void look_after(GameHost& game, std::function<std::string()> what_is_wrong) {
    start_flow(game, wait_and_look(game, std::move(what_is_wrong)));
}

}  // namespace velkor
