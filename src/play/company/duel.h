// A duel with another player, from the challenge to its end: a ring of light around it, a countdown, the fight.
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/net/dispatcher.h"

#include <cstdint>
#include <optional>
#include <string>

namespace engine {
class MeshNode;
}

namespace velkor {

using namespace engine;

class Notices;
class Players;
class Prompts;
class World;
struct CurrentWorld;

class Duel {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        CurrentWorld& now;
        Notices& notices;
        Prompts& prompts;
        Players& players;
    };
    explicit Duel(const Neighbours& neighbours);
    Duel(const Duel&) = delete;
    Duel& operator=(const Duel&) = delete;

    // From the countdown to the end.
    bool runs() const { return _opponent.has_value(); }
    Event<> begun;

private:
    void challenge(int64_t gaea, const std::string& name) const;
    void ask_player(const Value& m);
    void start(const Value& m);
    void fight();
    void end(const Value& m);
    void forget();

    void draw_ring(const Value& m);
    Task<> count_down();

    Neighbours _at;
    std::optional<int64_t> _opponent;
    Ref<MeshNode> _ring;
    Life _counting;
    Life _life;
};

}  // namespace velkor
