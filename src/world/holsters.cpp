#include "world/holsters.h"

#include "models/peace_mod.h"
#include "world/map_flags.h"

namespace velkor {

Holsters::Holsters(WorldBase& base, const Actors& actors, Looks& looks)
    : _actors(actors), _zone(is_peace_zone(Id::from(at(base.me, "map")))) {
    base.events.watch(base.life, "movestate", this, &Holsters::take);
    base.events.watch(base.life, "pc", [this](const Value& m) {
        if (!at(m, "act").is_null()) {
            take(m);
        }
    });
    looks.remodelled.connect(base.life, [this](Actor& actor) { show(actor); });
}

void Holsters::set_own(bool at_peace) {
    _own = at_peace;
    if (_actors.player) {
        show(*_actors.player);
    }
}

bool Holsters::at_peace(const Actor& player) const {
    if (_zone || player.own) {
        return _zone || _own;
    }
    auto told = _others.find(player.id);
    return told != _others.end() && told->second;
}

void Holsters::take(const Value& m) {
    constexpr int64_t AT_PEACE = 4;
    if (at(m, "gaea").is_null()) {
        return;
    }
    int64_t id = integer(m, "gaea");
    _others[id] = (integer(m, "act") & AT_PEACE) != 0;
    if (Actor* actor = _actors.pcs.find(id)) {
        show(*actor);
    }
}

// Each model is asked once what it has to put away.
void Holsters::show(Actor& player) const {
    struct Asked {
        Ref<Node3D> model;
        Ref<PeaceMod> holsters;
    };
    if (player.kind != Actor::PC || !player.model) {
        return;
    }
    auto& asked = player.attached<Asked>();
    if (asked.model != player.model) {
        asked = {player.model, PeaceMod::attach(*player.model)};
    }
    if (asked.holsters) {
        asked.holsters->peace = at_peace(player);
    }
}

}  // namespace velkor
