#include "world/targeting.h"

#include "engine/render/crowd.h"

namespace velkor {
namespace {

constexpr float USUAL_BODY = 5;

MeshPtr ring_shape() {
    auto red = std::make_shared<Material>();
    red->base_color = {1, 0.25f, 0.2f};
    red->lit = false;
    return make_mesh(torus_shape(USUAL_BODY, USUAL_BODY + 1.2f), red);
}

}  // namespace

Targeting::Targeting(WorldBase& base, Actors& actors)
    : _base(base), _actors(actors), _sel_ring(base.add<MeshNode>(ring_shape())) {
    _sel_ring.hide();
    actors.leaves.connect(base.life, [this](Actor& actor) {
        if (target == &actor) {
            set_target(nullptr);
        }
    });
}

void Targeting::set_target(Actor* actor) {
    target = actor;
    if (!actor) {
        auto_attack = false;
    }
    _base.signals.target_changed(actor);
}

bool Targeting::foe_pc_f(const Actor& actor, bool forced) const {
    if (_base.host.pc_foe) {
        return _base.host.pc_foe(actor, forced);
    }
    return actor.kind == Actor::PC && !actor.own && (forced || actor.id == duel_tar);
}

float Targeting::far_as_target(const Actor& actor) const {
    constexpr float COVERED = 80;
    return flat(actor.position(), _actors.player->position()) + (_base.host.covered(actor) ? COVERED : 0);
}

Actor* Targeting::nearest_mob(float radius) const {
    Actor* nearest = nullptr;
    float least = 0;
    for (Actor* crow : _actors.crows.all()) {
        if (crow->kind != Actor::MOB || crow->dead || !crow->in_sight() || !_actors.player ||
            flat(crow->position(), _actors.player->position()) >= radius) {
            continue;
        }
        if (float far = far_as_target(*crow); !nearest || far < least) {
            least = far;
            nearest = crow;
        }
    }
    return nearest;
}

void Targeting::tick() {
    constexpr float ABOVE_GROUND = 0.6f, LEAST = 0.6f;
    if (target && target->unseen) {
        set_target(nullptr);
    }
    crowd_rules().wanted = {_actors.player->position(), (target ? target : _actors.player)->position()};
    bool marked = target && !target->dead && !tgt_fx_on;
    _sel_ring.set_visible(marked);
    if (marked) {
        float size = std::max(LEAST, target->body_r / USUAL_BODY);
        _sel_ring.set_placement(Placement::sized({size, 1, size}).at(target->position() + Vec3{0, ABOVE_GROUND, 0}));
    }
}

}  // namespace velkor
