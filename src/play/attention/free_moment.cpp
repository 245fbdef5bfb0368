#include "play/attention/free_moment.h"

#include "core/current_world.h"
#include "core/revive.h"
#include "engine/base/time.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "play/attention/presence.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>
#include <map>
#include <memory>

namespace velkor {
namespace {

constexpr double NEVER = -1000;

bool fights(const GameHost& game) {
    const World* world = game.now.shown();
    if (!world) {
        return false;
    }
    bool steers = world->movement.joy != Vec2{} || world->host.steering_keys() != Vec2{};
    bool strikes = world->targeting.auto_attack || world->skills.holds_strikes();
    return steers || (strikes && !world->host.bot_on());  // what that strikes keeps nobody busy
}

// What lies over the world, or takes each key.
bool is_taken(const GameHost& game) {
    return Ui::main().typing() || game.revive.shown() || game.phone->editor.is_open();
}

bool has_hands_full(GameHost& game) {
    bool is_kept = std::ranges::any_of(KeepsBusy::all(), [&game](const KeepsBusy* one) { return one->now(game); });
    return is_taken(game) || game.phone->is_written_into() || is_kept || fights(game);
}

// By tapping, for example.
bool is_underway(const GameHost& game) {
    const World* world = game.now.shown();
    return Ui::main().touched() || (world && !world->movement.path().empty() && !world->host.bot_on());
}

// Between two foes, or two lines, he isn't free yet, so it counts what he did before anybody asked.
class Hands {
public:
    explicit Hands(GameHost& game) { _life.start(watch(game)); }
    double full_at() const { return _full_at; }

private:
    Task<> watch(GameHost& game) {
        while (true) {
            co_await next_frame();
            _full_at = game.now.shown() && has_hands_full(game) ? now() : _full_at;
        }
    }

    double _full_at = NEVER;
    Life _life;
};

const GamePart<Hands> MADE;

// On a slow line he presses again, and wants it once all the same.
class GrantedWishes {
public:
    explicit GrantedWishes(GameHost&) {}

    // False when it came true after he had it, with another press.
    bool grant(const Wish& wish) {
        auto last = _at.find(wish.about);
        if (last != _at.end() && last->second > wish.since) {
            return false;
        }
        if (!wish.about.empty()) {
            _at[wish.about] = now();
        }
        return true;
    }

private:
    std::map<std::string, double> _at;  // by what they are about
};

const GamePart<GrantedWishes> GRANTED;

// He still looks for what comes of it.
bool is_fresh(const Wish& wish) {
    constexpr double LOOKS_FOR_IT = 3;
    return now() - wish.since < LOOKS_FOR_IT;
}

}  // namespace

std::string window_name(const GameHost& game) {
    const GameWindow* open = game.winl.cur();
    return open ? std::string(open->name()) : "";
}

Wish begin_wish(const GameHost& game, std::string about) { return {window_name(game), now(), std::move(about)}; }

bool is_player_free(GameHost& game, const Wish& wish) {
    if (is_fresh(wish)) {
        return !game.winl.top_dialog() && !is_taken(game);
    }
    bool reads = game.winl.top_dialog() || (game.winl.cur() && game.winl.cur()->name() != wish.window);
    return !reads && !has_hands_full(game);
}

Task<> free_moment(GameHost& game, std::optional<Wish> wish) {
    constexpr double BREATH = 1.6;  // who walks by tapping may take that long for a step
    double read_at = NEVER;
    auto busy_at = [&] {
        double pressed_at = game.part<Presence>().pressed_at();
        bool taps_on = wish && wish->since != NEVER && pressed_at > wish->since;
        double tapped_at = taps_on ? pressed_at : NEVER;
        if (!is_player_free(game, wish.value_or(Wish())) || (!wish && is_underway(game))) {
            read_at = now();
        } else if (wish && is_fresh(*wish)) {
            return tapped_at;
        }
        double touched_at = wish ? tapped_at : game.part<Presence>().seen_at();
        return std::max({read_at, touched_at, game.part<Hands>().full_at()});
    };
    while (now() - busy_at() < BREATH) {
        co_await next_frame();
    }
    if (wish && !game.part<GrantedWishes>().grant(*wish)) {
        Flow::current()->end();
        co_await next_frame();
    }
}

Task<bool> decide(GameHost& game, std::string title, std::string yes, Wish wish) {
    auto answer = std::make_shared<std::optional<bool>>();
    while (!*answer) {
        co_await free_moment(game, wish);
        Ref<Dialog> question = &game.winl.dialog({.name = WinLayer::QUESTION,
                                                  .title = title,
                                                  .buttons = {{yes, [answer] { *answer = true; }, BoxKind::WARN}},
                                                  .width = 380,
                                                  .title_color = Color{1, 1, 1}});
        question->left.connect([answer] { *answer = false; });
        co_await until_gone(question);
        wish.since = NEVER;
    }
    co_return **answer;
}

}  // namespace velkor
