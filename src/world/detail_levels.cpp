#include "world/detail_levels.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"

namespace velkor {
namespace {

enum Level { FULL, SLOW, STILL, HIDDEN };

// From this graphics tier on the sun shines on actors too.
constexpr int LIT_TIER = 3;

void light(Actor* actor, bool on) {
    if (!actor) {
        return;
    }
    Gfx::blob(*actor, actor->body_r, on);
    if (on && actor->model) {
        Gfx::lit_model(*actor->model, true);
    }
}

}  // namespace

// ---- light and shadows

void DetailLevels::set_quality(int tier) {
    if (!environment("VK_SHOT").empty()) {
        log_info(format("HQ apply q=%d", tier));
    }
    _base.options.gq = tier;
    _scenery.apply();
    bool lit = tier >= LIT_TIER;
    Gfx::sun(_base, lit);
    Gfx::set_char_lit(lit);
    gather();
    _others.push_back(_actors.player.get());
    for (Actor* actor : _others) {
        light(actor, lit);
    }
}

// Clothes and shadows of those who came later.
void DetailLevels::light_some() {
    constexpr size_t AT_ONCE = 12;
    if (_base.options.gq < LIT_TIER) {
        return;
    }
    size_t count = _others.size() + 1;
    for (size_t i = 0; i < std::min(AT_ONCE, count); ++i) {
        _hq_rr = (_hq_rr + 1) % count;
        Actor* actor = _hq_rr == 0 ? _actors.player.get() : _others[_hq_rr - 1];
        if (actor->lod != HIDDEN) {
            light(actor, true);
        }
    }
}

// ---- levels

void DetailLevels::gather() {
    _others = _actors.pcs.all();
    for (const Roster* roster : {&_actors.crows, &_actors.pets, &_actors.summons}) {
        _others.insert(_others.end(), roster->all().begin(), roster->all().end());
    }
}

// At once, and not with the next decision: a moment would give the owner away.
void DetailLevels::follow_owners(const Actors& actors) {
    for (const Roster* roster : {&actors.pets, &actors.summons}) {
        for (Actor* one : roster->all()) {
            one->unseen = actors.owner_is_unseen(*one);
            if (one->unseen) {
                one->hide();
            }
        }
    }
}

void DetailLevels::tick(double seconds) {
    constexpr double PAUSE = 0.2;
    // A crowd that arrives at once isn't drawn in full until the next decision.
    constexpr size_t CROWD = 10;
    ++_frame;
    follow_owners(_actors);
    size_t before = _others.size();
    gather();
    _lod_t -= seconds;
    if (_lod_t <= 0 || _others.size() > before + CROWD) {
        _lod_t = PAUSE;
        decide();
        light_some();
    }
    for (Actor* actor : _others) {
        step(*actor, seconds);
    }
}

void DetailLevels::decide() {
    constexpr size_t LABELS = 10;
    Vec3 eye = _actors.player->position();
    for (Actor* actor : _others) {
        Vec3 way = actor->position() - eye;
        actor->dist2 = dot(way, way);
    }
    std::ranges::sort(_others, {}, &Actor::dist2);
    stats = {};
    for (size_t i = 0; i < _others.size(); ++i) {
        Actor& actor = *_others[i];
        actor.lod = level_of(actor);
        actor.set_visible(actor.lod != HIDDEN);
        if (actor.label) {
            actor.label->set_visible(i < LABELS && actor.lod != HIDDEN);
        }
    }
    if (_actors.player->label) {
        _actors.player->label->show();
    }
}

int DetailLevels::level_of(const Actor& actor) {
    constexpr int MOST_VISIBLE = 90;
    constexpr float NEAR = 90, MIDDLE = 180;
    const WorldBase::Options& options = _base.options;
    if (actor.unseen || actor.dist2 > options.draw_dist * options.draw_dist || stats.vis >= MOST_VISIBLE) {
        return HIDDEN;
    }
    ++stats.vis;
    if (stats.full < options.full_max && actor.dist2 <= NEAR * NEAR) {
        ++stats.full;
        return FULL;
    }
    if (stats.slow < options.slow_max && actor.dist2 <= MIDDLE * MIDDLE) {
        ++stats.slow;
        return SLOW;
    }
    return STILL;
}

void DetailLevels::step(Actor& actor, double seconds) const {
    constexpr int64_t EVERY = 3;
    actor.step(seconds);  // also whom nobody sees yet: he may come near
    if (actor.lod == FULL) {
        actor.anim_tick(seconds);
    } else if (actor.lod == SLOW) {
        actor.anim_acc += seconds;
        if ((_frame + actor.id) % EVERY == 0) {
            actor.anim_tick(std::exchange(actor.anim_acc, 0));
        }
    }
}

}  // namespace velkor
