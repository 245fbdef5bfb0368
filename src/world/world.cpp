#include "world/world.h"

#include "engine/base/log.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "models/effects/fx_files.h"
#include "world/actors.h"
#include "world/blows.h"
#include "world/camera_rig.h"
#include "world/combat.h"
#include "world/detail_levels.h"
#include "world/drops.h"
#include "world/errands.h"
#include "world/fight_events.h"
#include "world/gates.h"
#include "world/holsters.h"
#include "world/hp_regen.h"
#include "world/land_fx.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/paces.h"
#include "world/pets.h"
#include "world/picking.h"
#include "world/pushes.h"
#include "world/roofs.h"
#include "world/scenery.h"
#include "world/skills.h"
#include "world/summons.h"
#include "world/target_marks.h"
#include "world/targeting.h"
#include "world/usual_shaders.h"
#include "world/world_map.h"
#include "world/worn_effects.h"

namespace velkor {

// In the order in which they may call each other.
struct World::Rooms {
    World& world;
    WorldMap map{world};
    CameraRig camera{world};
    Looks looks{world};
    Actors actors{world, map, looks};
    Holsters holsters{world, actors, looks};
    WornEffects worn_effects{world, actors, looks};
    Targeting targeting{world, actors};
    TargetMarks target_marks{world, targeting};
    Movement movement{world, map, camera, actors};
    Paces paces{world, actors};
    Blows blows{world, {paces, movement, targeting, actors, looks}};
    Pushes pushes{world, movement, targeting, actors, map};
    HpRegen hp_regen{world, actors};
    Skills skills{world, movement, targeting, actors, map};
    Drops drops{world, movement, actors, map, camera};
    Combat combat{world, {skills, drops, movement, targeting, actors}};
    Pets pets{world, drops, movement, actors, holsters, looks, map};
    Summons summons{world, actors, looks, map};
    Errands errands{movement, actors};
    NpcTalk talk{world, errands, actors};
    FightEvents fights{world, {looks, skills, movement, targeting, actors, map}};
    Picking picking{world, {combat, talk, drops, movement, targeting, actors, map, camera}};
    Gates gates{world, movement, actors, map};
    LandFx land_fx{world, actors, map};
    Scenery scenery{world, camera};
    Roofs roofs{camera, actors, targeting};
    DetailLevels detail{world, scenery, actors};
};

World::World(const Record& own_character)
    : WorldBase(own_character),
      _rooms(new Rooms{*this}),
      map(_rooms->map),
      camera(_rooms->camera),
      looks(_rooms->looks),
      actors(_rooms->actors),
      holsters(_rooms->holsters),
      worn_effects(_rooms->worn_effects),
      targeting(_rooms->targeting),
      target_marks(_rooms->target_marks),
      movement(_rooms->movement),
      paces(_rooms->paces),
      blows(_rooms->blows),
      pushes(_rooms->pushes),
      hp_regen(_rooms->hp_regen),
      skills(_rooms->skills),
      drops(_rooms->drops),
      combat(_rooms->combat),
      pets(_rooms->pets),
      summons(_rooms->summons),
      errands(_rooms->errands),
      talk(_rooms->talk),
      fights(_rooms->fights),
      picking(_rooms->picking),
      gates(_rooms->gates),
      land_fx(_rooms->land_fx),
      scenery(_rooms->scenery),
      roofs(_rooms->roofs),
      detail(_rooms->detail) {
    set_updating(true);
    wfx.fx.ground_cb = [this](float x, float z, float y) { return map.ground_y(-x, z, y); };
    // A new weapon brings other clips, and other blows.
    looks.remodelled.connect(life, [this](const Actor& actor) {
        if (!actor.own) {
            return;
        }
        wfx.prepare_blows(looks.worn(actor));
        for (const std::string& clip : actor.ap ? actor.ap->clips() : std::vector<std::string>()) {
            wfx.prepare_clip(actor.ap->clip(clip)->name);
        }
    });
    wfx.fx.listener = [this] { return actors.player ? std::optional(actors.player->position()) : std::nullopt; };
}

World::~World() = default;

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
    prepare_usual_shaders();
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
    wfx.prepare_blows(Worn::from(at(me, "puton")));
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
    const bool steers = movement.steer(seconds);
    if (!steers) {
        movement.follow_path(seconds);
    }
    gates.tick(seconds);
    if (!steers) {
        combat.tick();
    }
    drops.tick();
}

}  // namespace velkor
