#include "world/worn_effects.h"

#include "engine/files/tables.h"
#include "models/effects/fx_space.h"

namespace velkor {

WornEffects::WornEffects(WorldBase& base, const Actors& actors, const Looks& looks)
    : _base(base), _actors(actors), _looks(looks) {
    base.life.start(keep_up());
}

// The second weapons are in no hand.
std::string WornEffects::effect_of(const Worn& worn) {
    const Record& effects = tables().record("data/genfx.json");
    for (int i = 0; i < SLOT_COUNT; ++i) {
        Slot slot = Slot(i);
        if (!worn[slot] || slot == Slot::SECOND_RIGHT_HAND || slot == Slot::SECOND_LEFT_HAND) {
            continue;
        }
        if (std::string_view effect = text(effects, worn[slot].key()); !effect.empty()) {
            return std::string(effect);
        }
    }
    return "";
}

Task<> WornEffects::keep_up() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        if (_actors.player) {
            show(*_actors.player);
        }
        for (Actor* other : _actors.pcs.all()) {
            show(*other);
        }
    }
}

void WornEffects::show(Actor& player) {
    struct Playing {
        std::string name;
        Ref<FxInst> effect;
    };
    bool is_seen = player.own || (player.in_sight() && _base.options.fx_others);
    std::string wanted = is_seen ? effect_of(_looks.worn(player)) : "";
    auto& playing = player.attached<Playing>();
    if (playing.name == wanted) {
        return;
    }
    _base.wfx.fx.stop(playing.effect);
    playing = {wanted, {}};
    if (!wanted.empty()) {
        auto place = [actor = Ref<Actor>(&player)] {
            return actor ? std::optional(g2w(actor->position())) : std::nullopt;
        };
        playing.effect = _base.wfx.play(wanted, {.pos = place, .loop = true});
    }
}

}  // namespace velkor
