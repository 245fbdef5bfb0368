#include "world/errands.h"

#include "engine/base/time.h"
#include "world/progress.h"

namespace velkor {

void Errands::go(Actor& whom, float near, std::function<void(Actor&)> then, std::function<void()> given_up) {
    auto meet = [whom = Ref<Actor>(&whom), then = std::move(then)] { then(*whom); };
    begin({.whom = &whom, .near = near, .then = std::move(meet), .given_up = std::move(given_up)});
}

void Errands::go(Vec3 place, float near, std::function<void()> then) {
    begin({.place = place, .near = near, .then = std::move(then)});
}

void Errands::begin(Errand errand) {
    if (!_actors.player || _actors.dead()) {
        return;
    }
    _walking.cut();
    _movement.steered();
    if (far_from(*goal_of(errand)) <= errand.near) {
        finish(errand);
    } else {
        _walking.start(walk(std::move(errand)));
    }
}

std::optional<Vec3> Errands::goal_of(const Errand& errand) {
    if (!errand.whom) {
        return errand.place;
    }
    const Actor* actor = errand.whom->get();
    return actor ? std::optional(actor->position()) : std::nullopt;
}

bool Errands::is_under_way() const {
    Movement::Fate fate = _movement.fate_of(_way);
    return fate == Movement::WALKS || fate == Movement::STOPPED;
}

void Errands::finish(const Errand& errand) {
    _way = 0;
    _movement.stop_here();
    errand.then();
    reached();
}

Task<> Errands::walk(Errand errand) {
    constexpr double PATIENCE = 15, PAUSE = 0.2;
    constexpr float CLOSER = 0.6f, MOVED = 8;
    Vec3 walks_to = *goal_of(errand);
    _way = _movement.walk_near(walks_to, errand.near * CLOSER);
    Progress progress(PATIENCE);
    while (true) {
        co_await seconds(PAUSE);
        std::optional<Vec3> goal = goal_of(errand);
        Movement::Fate fate = _movement.fate_of(_way);
        if (!goal || _actors.dead() || fate == Movement::LOST) {
            co_return;
        }
        float far = far_from(*goal);
        if (far <= errand.near || fate == Movement::ARRIVED) {
            finish(errand);
            co_return;
        }
        if (!progress.goes_on(far)) {
            _way = 0;
            errand.given_up();
            co_return;
        }
        if (fate == Movement::STOPPED || flat(*goal, walks_to) > MOVED) {
            walks_to = *goal;
            _way = _movement.walk_near(walks_to, errand.near * CLOSER);
        }
    }
}

}  // namespace velkor
