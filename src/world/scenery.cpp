#include "world/scenery.h"

#include "engine/scene/model.h"
#include "engine/scene/stage.h"

namespace velkor {

Scenery::Scenery(WorldBase& base, CameraRig& camera) : _base(base), _camera(camera) {
    base.events.on(base.life, "weather", Weather::hear);
    base.events.on(base.life, "mapweather", Weather::hear);
}

Task<> Scenery::load(std::string path) {
    if (ModelPtr map = co_await _base.load_res(load_model(path), 0.05, 0.6, "แผนที่")) {
        map_root = &_base.add(map->instantiate());
        _gstate = Gfx::upgrade_map(*map_root, _base.options.gq);
    }
    weather = &_base.add<Weather>(_base);
}

void Scenery::apply() {
    int tier = _base.options.gq;
    Gfx::apply_env(_base.stage().view.environment, _camera.cam, _base.tables.map_info, tier);
    Gfx::apply_ranges(_gstate, tier);
    Gfx::apply_shaders(_gstate, tier);
}

}  // namespace velkor
