#include "world/world.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "models/effects/fx_files.h"
#include "ui_toolkit/prof.h"
#include "world/usual_looks.h"

namespace velkor {

World::World(const Record& own_character) : WorldBase(own_character) {
    set_updating(true);
    wfx.fx.ground_cb = [this](float x, float z, float y) { return map.ground_y(-x, z, y); };
    // A new weapon brings other clips.
    looks.remodelled.connect(life, [this](const Actor& actor) {
        for (const std::string& clip : actor.own&& actor.ap ? actor.ap->clips() : std::vector<std::string>()) {
            wfx.prepare_clip(actor.ap->clip(clip)->name);
        }
    });
    wfx.fx.listener = [this] { return actors.player ? std::optional(actors.player->position()) : std::nullopt; };
}

// ---- loading

void World::setup(Value map_info, bool substitute, FontPtr font) {
    tables.map_info = std::move(map_info);
    tables.move_ok = !substitute;
    tables.font = std::move(font);
    camera.cam.make_current();
    life.start(load_map());
}

Task<> World::load_map() {
    // What another world has just used is there at once, and nobody could wait for `loaded` yet.
    co_await next_frame();
    double began = real_now();
    std::string id(text(tables.map_info, "id"));
    std::string folder = "data/maps/" + id;
    prepare_usual_looks();
    co_await scenery.load(folder + "/map.glb");
    roofs.watch(scenery.houses());
    co_await map.load(folder + "/nav.glb");
    land_fx.begin(id);
    co_await looks.preload();
    co_await load_effects();
    actors.make_player();
    movement.update_speed();
    actors.player->set_position(map.land());
    camera.cam_yaw = 0;
    detail.set_quality(options.gq);
    signals.load_progress(1, "พร้อม");
    log_info(format("[world] map %s loaded in %.0f ms, yoff %.2f", id, (real_now() - began) * 1000, map.yoff));
    signals.loaded();
}

Task<> World::load_effects() {
    wfx.prepare_blows();
    skills.prepare();
    blows.prepare();
    target_marks.prepare();
    while (!fx_files().complete()) {
        signals.load_progress(0.96, "เอฟเฟกต์");
        co_await next_frame();
    }
}

// ---- a frame

void World::update(double seconds) {
    Prof::Span span("world");
    if (!actors.player) {
        return;
    }
    looks.tick();
    if (!actors.dead()) {
        live(seconds);
    }
    pets.tick(seconds);
    actors.player->anim_tick(seconds);
    detail.tick(seconds);
    camera.follow(actors.player->position(), seconds);
    roofs.tick(seconds);
    if (scenery.weather) {
        scenery.weather->follow(actors.player->position());
    }
    targeting.tick();
    land_fx.tick(seconds);
    host.listen_from(camera.cam.global());
}

void World::live(double seconds) {
    if (!movement.steer(seconds)) {
        movement.follow_path(seconds);
        combat.tick();
    }
    gates.tick(seconds);
    drops.tick();
}

}  // namespace velkor
