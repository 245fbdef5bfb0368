// Walks up to somebody, or to a place, and then does something, unless the character is sent elsewhere meanwhile.
//
//     world.errands.go(npc, 30, [this](Actor& npc) { open_shop_of(npc); });
//     world.errands.go(place, 8, [this] { put_down_firecracker(); });
//
// There is one errand at a time. Who is near enough does it at once. What only stops the character, as a skill or a
// stun does, doesn't end it.
#pragma once

#include "world/movement.h"

#include <functional>

namespace velkor {

class Errands {
public:
    Errands(Movement& movement, const Actors& actors) : _movement(movement), _actors(actors) {}

    // `near` is how close is close enough. When the way ends too early it is done all the same: the server may think
    // otherwise of the distance. It isn't when the actor has gone or the character has died, and who can't be reached
    // is given up after a while.
    void go(Actor& whom, float near, std::function<void(Actor&)> then, std::function<void()> given_up = [] {});
    void go(Vec3 place, float near, std::function<void()> then);

    // Also while something holds it on its way.
    bool is_under_way() const;
    // It is there, and does what it came for.
    Event<> reached;

private:
    struct Errand {
        std::optional<Ref<Actor>> whom;  // none for a place
        Vec3 place;
        float near;
        std::function<void()> then;
        std::function<void()> given_up = [] {};
    };

    void begin(Errand errand);
    Task<> walk(Errand errand);
    // None when there is nobody any more.
    static std::optional<Vec3> goal_of(const Errand& errand);
    float far_from(Vec3 goal) const { return flat(_actors.player->position(), goal); }
    void finish(const Errand& errand);

    Movement& _movement;
    const Actors& _actors;
    int _way = 0;  // that of the errand, 0 without one
    Life _walking;
};

}  // namespace velkor
