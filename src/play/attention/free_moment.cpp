#include "play/attention/free_moment.h"

#include "core/current_world.h"
#include "core/revive.h"
#include "engine/base/time.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "play/company/duel.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <memory>
#include <optional>

namespace velkor {
namespace {

// What the bot strikes keeps nobody busy.
bool has_hands_full(const World& world) {
    bool steers = world.movement.joy != Vec2{} || world.host.steering_keys() != Vec2{};
    bool strikes = world.targeting.auto_attack || world.skills.holds_strikes();
    return steers || (strikes && !world.host.bot_on());
}

}  // namespace

std::string window_name(const GameHost& game) {
    const GameWindow* open = game.winl.cur();
    return open ? std::string(open->name()) : "";
}

bool is_player_free(GameHost& game, std::string_view asked_in) {
    bool reads = game.winl.top_dialog() || (game.winl.cur() && game.winl.cur()->name() != asked_in);
    bool writes = Ui::main().typing() || game.phone->is_written_into();
    const World* world = game.now.shown();
    bool fights = game.part<Duel>().runs() || (world && has_hands_full(*world));
    return !reads && !writes && !fights && !game.revive.shown() && !game.phone->editor.is_open();
}

// Between two foes, or two lines, he isn't free yet.
Task<> free_moment(GameHost& game, std::string asked_in) {
    constexpr double BREATH = 1.5;
    double free_from = now();
    while (!is_player_free(game, asked_in) || now() < free_from) {
        if (!is_player_free(game, asked_in)) {
            free_from = now() + BREATH;
        }
        co_await next_frame();
    }
}

Task<bool> decide(GameHost& game, std::string title, std::string yes, std::string asked_in) {
    auto answer = std::make_shared<std::optional<bool>>();
    while (!*answer) {
        co_await free_moment(game, asked_in);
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
