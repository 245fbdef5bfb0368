#include "world/pushes.h"

#include "engine/base/time.h"
#include "engine/tree/tween.h"

#include <algorithm>

namespace velkor {

Pushes::Pushes(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors, const WorldMap& map)
    : _movement(movement), _targeting(targeting), _actors(actors), _map(map) {
    base.on("pushpull", this, &Pushes::push);
}

void Pushes::push(const Value& m) {
    constexpr double USUAL_SPEED = 120, SLOWEST = 20, SHORTEST = 0.12, LONGEST = 1.5;
    constexpr float ABOVE = 4;
    Actor* actor = _actors.actor_of(integer(m, "crow", Actor::NPC), integer(m, "id", -1));
    if (!actor || list(m, "pos").size() < 3) {
        return;
    }
    Vec3 to = _map.scene_point(at(m, "pos"));
    to.y = _map.ground_y(to.x, to.z, to.y + ABOVE).value_or(to.y);
    double speed = std::max(SLOWEST, real(m, "speed", USUAL_SPEED));
    double length = std::clamp(distance(actor->position(), to) / speed, SHORTEST, LONGEST);
    if (actor->own) {
        _movement.halt();
        _movement.hold(length);
        _targeting.set_target(nullptr);
    }
    actor->tar.reset();
    actor->play_once("shock");

    struct Push {
        Life life;  // the next push ends the last
    };
    Life& life = actor->attached<Push>().life;
    life.cut();
    life.start(slide(actor, to, length));
}

Task<> Pushes::slide(Ref<Actor> actor, Vec3 to, double length) {
    const Vec3 from = actor->position();
    const double began = now();
    Vec3 last = from;
    for (float done = 0; done < 1;) {
        co_await next_frame();
        if (!actor || actor->position() != last) {
            co_return;
        }
        done = float(std::min(1.0, (now() - began) / length));
        last = mix(from, to, ease::quad_out(done));
        actor->set_position(last);
    }
}

}  // namespace velkor
