#include "windows/look_after.h"

#include "core/ask.h"
#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/net/dispatcher.h"
#include "windows/game_deed.h"

namespace velkor {
namespace {

Task<> wait_and_tell(GameHost& game, std::function<bool()> is_done, std::string advice, std::string reason) {
    if (!co_await comes_true(game, std::move(is_done))) {
        reason.empty() ? say_no_answer(game, advice) : game.notices.say_sys(reason);
    }
}

}  // namespace

Task<bool> comes_true(GameHost& game, std::function<bool()> is_done) {
    constexpr double PATIENCE = 4;
    NeedsLine line;
    for (double end = awake_time() + PATIENCE; !is_done();) {
        if (awake_time() >= end || !co_await within(game.dispatcher.taken, end - awake_time())) {
            co_return false;
        }
    }
    co_return true;
}

void look_after(GameHost& game, std::function<bool()> is_done, std::string_view advice, std::string_view reason) {
    start_flow(game, wait_and_tell(game, std::move(is_done), std::string(advice), std::string(reason)));
}

}  // namespace velkor
