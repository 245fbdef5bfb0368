// Walks up to somebody, or to a place, and then does something, unless the player steers elsewhere meanwhile.
//
//     world.errands.go(npc, 30, [this](Actor& npc) { open_shop_of(npc); });
//     world.errands.go(place, 8, [this] { put_down_firecracker(); });
//
// There is one errand at a time. Who is near enough does it at once.
#pragma once

#include "world/movement.h"

#include <functional>

namespace velkor {

class Errands {
public:
    Errands(WorldBase& base, Movement& movement, const Actors& actors);

    // `near` is how close is close enough. When the way ends too early it is done all the same: the server may think
    // otherwise of the distance. It isn't when the actor has gone or the character has died.
    void go(Actor& whom, float near, std::function<void(Actor&)> then);
    void go(Vec3 place, float near, std::function<void()> then);
    void forget() { _walking.cut(); }

private:
    struct Errand {
        std::optional<Ref<Actor>> whom;  // none for a place
        Vec3 place;
        float near;
        std::function<void()> then;
    };

    void begin(Errand errand);
    Task<> walk(Errand errand);
    // None when there is nobody any more.
    static std::optional<Vec3> goal_of(const Errand& errand);
    bool is_there(const Errand& errand) const;
    void finish(const Errand& errand);

    Movement& _movement;
    const Actors& _actors;
    Life _walking;
};

}  // namespace velkor
