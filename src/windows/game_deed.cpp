#include "windows/game_deed.h"

#include "core/game_host.h"
#include "engine/base/event.h"

namespace velkor {
namespace {

struct GameFlows {
    explicit GameFlows(GameHost&) {}
    Life life;
};

}  // namespace

void start_flow(GameHost& game, Task<> flow) { game.part<GameFlows>().life.start(std::move(flow)); }

}  // namespace velkor
