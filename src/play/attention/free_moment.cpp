#include "play/attention/free_moment.h"

#include "core/current_world.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

// What the bot does keeps nobody busy.
bool fights_or_steers(const GameHost& game) {
    const World* world = game.now.shown();
    if (!world) {
        return false;
    }
    const Targeting& targeting = world->targeting;
    bool strikes = targeting.auto_attack || world->skills.holds_strikes();
    return world->movement.steers() || targeting.duel_tar != -1 || (strikes && !world->host.bot_on());
}

}  // namespace

Task<> free_screen(GameHost& game) {
    while (!game.winl.has_room()) {
        co_await next_frame();
    }
}

Task<> free_moment(GameHost& game) {
    while (!game.winl.has_room() || fights_or_steers(game)) {
        co_await next_frame();
    }
}

}  // namespace velkor
