// Picks up what lies around, the surprises first.
//
//     if (loot.pick_up(world, anchor)) return;                 // it is busy with that
#pragma once

#include "core/game_host.h"
#include "engine/base/math.h"
#include "play/bot/bot_settings.h"

#include <array>
#include <map>

namespace velkor {

struct Drop;
class World;

class BotLoot {
public:
    BotLoot(GameHost& game, const BotSettings& settings) : _game(game), _s(settings) {}

    // True when there is something.
    bool pick_up(World& world, Vec3 anchor);
    // The server refused it, by its code. True when the player need not hear that, or has heard it already.
    bool refused(int64_t code);

    void begin() { _tries.clear(); }
    // Forgets what is gone.
    void clean_up(const World& world);

private:
    static constexpr int64_t FULL = 2;
    bool wants(const World& world, const Drop& drop) const;
    // Often enough, or a moment ago.
    bool was_tried(const Drop& drop) const;

    GameHost& _game;
    const BotSettings& _s;
    struct Try {
        int times = 0;
        double asked = -1e9;  // when the server was last asked for it
    };
    std::map<int64_t, Try> _tries;           // by the drop's number
    std::array<double, 6> _refused_until{};  // by the code: so long nobody needs to hear it again
};

}  // namespace velkor
