// A duel with another player, from the challenge to its end: a ring of light around it, a countdown, the fight.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"

#include <cstdint>
#include <optional>
#include <string>

namespace engine {
class MeshNode;
}

namespace velkor {

class Duel {
public:
    explicit Duel(GameHost& game);
    Duel(const Duel&) = delete;
    Duel& operator=(const Duel&) = delete;

    // From the countdown to the end.
    bool runs() const { return _opponent.has_value(); }

private:
    void challenge(int64_t gaea, const std::string& name) const;
    void ask_player(const Value& m);
    void start(const Value& m);
    void fight();
    void end(const Value& m);
    void forget();

    void draw_ring(const Value& m);
    Task<> count_down();

    GameHost& _game;
    std::optional<int64_t> _opponent;
    Ref<MeshNode> _ring;
    Life _counting;
    Life _life;
};

}  // namespace velkor
