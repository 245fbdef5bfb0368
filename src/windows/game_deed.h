// What is done when the player chooses something that a file added to a list: an item's use, a villager's service. It
// is a function or a flow, which runs on for as long as the game, so it takes its parameters by value.
//
//     using ItemDeed = GameDeed<BagSpot>;
//     ItemDeed open = [](GameHost& game, BagSpot box) -> Task<> { ... co_await game.winl.sure(...) ... };
//     open(game, spot);
#pragma once

#include "engine/base/flow.h"

#include <functional>
#include <string>
#include <type_traits>
#include <utility>

namespace velkor {

using namespace engine;

struct GameHost;

void start_flow(GameHost& game, Task<> flow);
// For what asks the server before anything shows: who presses again on a slow line means the same, and the newest
// counts.
void start_anew(GameHost& game, const std::string& what, Task<> flow);

template <class What>
class GameDeed {
public:
    template <class F>
        requires(!std::same_as<std::decay_t<F>, GameDeed>)
    GameDeed(F act) {  // NOLINT: lambdas turn into it by themselves
        if constexpr (std::is_void_v<std::invoke_result_t<F&, GameHost&, What>>) {
            _act = std::move(act);
        } else {
            _act = [act = std::move(act)](GameHost& game, What what) { start_flow(game, act(game, std::move(what))); };
        }
    }
    void operator()(GameHost& game, What what) const { _act(game, std::move(what)); }

private:
    std::function<void(GameHost&, What)> _act;
};

}  // namespace velkor
