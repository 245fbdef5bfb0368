#include "windows/game_deed.h"

#include "core/game_host.h"
#include "engine/base/event.h"

#include <map>

namespace velkor {
namespace {

struct GameFlows {
    explicit GameFlows(GameHost&) {}
    std::map<std::string, Life> newest;
    Life life;
};

}  // namespace

void start_flow(GameHost& game, Task<> flow) { game.part<GameFlows>().life.start(std::move(flow)); }

void start_anew(GameHost& game, const std::string& what, Task<> flow) {
    Life& life = game.part<GameFlows>().newest[what];
    life.cut();
    life.start(std::move(flow));
}

}  // namespace velkor
