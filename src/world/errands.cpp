#include "world/errands.h"

#include "engine/base/time.h"

namespace velkor {

Errands::Errands(WorldBase& base, Movement& movement, const Actors& actors) : _movement(movement), _actors(actors) {
    movement.steered.connect(base.life, [this] { forget(); });
}

void Errands::go(Actor& whom, float near, std::function<void(Actor&)> then) {
    auto meet = [whom = Ref<Actor>(&whom), then = std::move(then)] { then(*whom); };
    begin({.whom = &whom, .near = near, .then = std::move(meet)});
}

void Errands::go(Vec3 place, float near, std::function<void()> then) {
    begin({.place = place, .near = near, .then = std::move(then)});
}

void Errands::begin(Errand errand) {
    if (!_actors.player || _actors.dead()) {
        return;
    }
    _movement.steered();
    if (is_there(errand)) {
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

bool Errands::is_there(const Errand& errand) const {
    std::optional<Vec3> goal = goal_of(errand);
    return goal && flat(_actors.player->position(), *goal) <= errand.near;
}

void Errands::finish(const Errand& errand) {
    _movement.stop_here();
    errand.then();
}

Task<> Errands::walk(Errand errand) {
    constexpr double PATIENCE = 15, PAUSE = 0.2;
    constexpr float CLOSER = 0.6f, MOVED = 8;
    std::optional<Vec3> walks_to, end_of_way;
    for (double began = now(); now() - began < PATIENCE;) {
        std::optional<Vec3> goal = goal_of(errand);
        if (!goal || !_actors.player || _actors.dead()) {
            co_return;
        }
        const std::vector<Vec3>& way = _movement.path();
        if (end_of_way && !way.empty() && way.back() != *end_of_way) {
            co_return;  // something else sends it elsewhere
        }
        if (_movement.held() && way.empty()) {
            co_return;  // something stopped it on its way
        }
        if (is_there(errand) || (end_of_way && way.empty())) {
            finish(errand);
            co_return;
        }
        if (!walks_to || flat(*goal, *walks_to) > MOVED) {
            walks_to = goal;
            _movement.walk_near(*goal, errand.near * CLOSER);
            end_of_way = way.empty() ? _actors.player->position() : way.back();
        }
        co_await seconds(PAUSE);
    }
}

}  // namespace velkor
