#include "play/attention/free_moment.h"

#include "core/current_world.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <memory>

namespace velkor {
namespace {

// What the bot does keeps nobody busy.
bool fights_or_steers(const GameHost& game) {
    const World* world = game.now.shown();
    if (!world) {
        return false;
    }
    const Targeting& targeting = world->targeting;
    bool steers = world->movement.joy != Vec2{} || world->host.steering_keys() != Vec2{};
    bool strikes = targeting.auto_attack || world->skills.holds_strikes();
    return steers || targeting.duel_tar != -1 || (strikes && !world->host.bot_on());
}

}  // namespace

bool is_player_free(const GameHost& game) { return game.winl.has_room() && !fights_or_steers(game); }

Task<> free_screen(GameHost& game) {
    while (!game.winl.has_room()) {
        co_await next_frame();
    }
}

Task<> free_moment(GameHost& game) {
    while (!is_player_free(game)) {
        co_await next_frame();
    }
}

Task<bool> decide(GameHost& game, std::string title, std::string yes) {
    auto answer = std::make_shared<std::optional<bool>>();
    while (!*answer) {
        co_await free_moment(game);
        Ref<Dialog> question = &game.winl.dialog({.name = WinLayer::QUESTION,
                                                  .title = title,
                                                  .buttons = {{yes, [answer] { *answer = true; }, BoxKind::WARN}},
                                                  .width = 380,
                                                  .title_color = Color{1, 1, 1}});
        question->left.connect([answer] { *answer = false; });
        co_await until_gone(question);
    }
    co_return **answer;
}

}  // namespace velkor
