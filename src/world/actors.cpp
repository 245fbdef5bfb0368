#include "world/actors.h"

#include "models/pc_model.h"

namespace velkor {

Actors::Actors(WorldBase& base, Looks& looks) : _base(base), _looks(looks) {
    base.events.on(base.life, "myputon", [this](const Value&) {
        if (player) {
            _looks.queue_look(*player);
        }
    });
}

void Actors::make_player() {
    player = &_make_actor(Actor::PC, integer(_base.me, "gaea"));
    player->own = true;
    Velocity velocity = velocity_of(Look::from(_base.me).cls);
    player->walk_v = velocity.walk;
    player->run_v = velocity.run;
    player->set_label(std::string(text(_base.me, "name")), _base.tables.font, {});
    _looks._set_pc_model(*player);
}

Actors::Velocity Actors::velocity_of(uint32_t cls) {
    static constexpr Velocity BY_CLASS[] = {
        {15, 42}, {12, 36}, {16, 42}, {13, 40}, {15, 41}, {15, 41}, {15, 42}, {12, 36}, {16, 42}, {13, 40},
        {15, 40}, {15, 40}, {12, 44}, {12, 44}, {15, 41}, {15, 41}, {15, 40}, {15, 40}, {14, 40}, {14, 40},
    };
    auto index = size_t(PcModel::class_index(cls));
    return index < std::size(BY_CLASS) ? BY_CLASS[index] : Velocity{12, 36};
}

}  // namespace velkor
