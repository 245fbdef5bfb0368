// What runs first when no scene was asked for: the first map full of monsters, players and things, and a skill from
// near and from far. `VK_CLS` is the own class, by its bit, `YAW` the camera's turn in radians, `FXW` how many frames
// pass after the first blows.
#include "app/app.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "engine/net/dispatcher.h"
#include "engine/os/device.h"
#include "harness/scenes/fed_scene.h"
#include "harness/scenes/map_scene.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/combat.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

const char* const SKILL = "0,0";

// ---- who is there

Record newcomer(const Value& map) {
    const Record& places = monster_places(map);
    const Value& first = places.empty() ? as_list(nullptr) : at(places.begin()->value(), size_t(0));
    return {{"name", "ทดสอบ"},
            {"pos", {as_real(at(first, size_t(0))) + 30, 6, as_real(at(first, 1))}},
            {"map", Id::of_map(map).pair()},
            {"exp", {900, 1565}},
            {"skillTab", 0},
            {"skillQuick", {{1, 0}, {1, 1}, {1, 2}, nullptr, nullptr, nullptr}}};
}

void dress_oneself(App& app) {
    constexpr Id CLOTHES[] = {{51, 4}, {54, 4}, {33, 4}, {57, 4}, {77, 44}};
    for (int slot = 1; slot <= int(std::size(CLOTHES)); ++slot) {
        app.dispatcher.take({{"t", "myputon"}, {"slot", slot}, {"id", CLOTHES[slot - 1].pair()}, {"grade", 0}});
    }
}

void add_players(App& app, Vec3 here) {
    constexpr int COUNT = 12, COLUMNS = 4, APART = 8;
    constexpr int CLASSES[] = {1, 64, 2, 128}, HAIR_COLORS[] = {0, 31744, 992, 31};
    for (int i = 0; i < COUNT; ++i) {
        int column = i % COLUMNS, row = i / COLUMNS;
        double x = here.x + 15 + APART * column, z = -(here.z - 10 - APART * row);
        app.dispatcher.take({{"t", "pc"},
                             {"gaea", 10 + i},
                             {"id", 500 + i},
                             {"name", format("ผู้เล่น%d", i)},
                             {"cls", CLASSES[i % 4]},
                             {"hair", i % 5},
                             {"face", i % 4},
                             {"hairColor", HAIR_COLORS[i % 4]},
                             {"hp", {10, 10}},
                             {"act", 0},
                             {"pos", {x, here.y, z}}});
        if (i % 2 == 0) {
            app.dispatcher.take({{"t", "pcputon"},
                                 {"id", 500 + i},
                                 {"puton", {{"1", {51, 4}}, {"2", {54, 4}}, {"3", {33, 4}}, {"4", {57, 4}}}},
                                 {"grade", Record()}});
        }
    }
}

// ---- a skill

void use_near(App& app, Actor& target) {
    constexpr float NEAR = 9;
    World& world = *app.now.world;
    world.wfx.level_up(*world.actors.player);
    Vec3 away = world.actors.player->position() - target.position();
    if (float far = flat(away, {}); far > NEAR) {
        world.actors.player->set_position(target.position() + away * (NEAR / far));
    }
    Id skill = Id::from_key(SKILL);
    app.dispatcher.take({{"t", "skills"}, {"list", {{skill.main, skill.sub, 1}}}});
    world.skills.use_skill(SKILL);
    log_info(format("SK after press pend=%s walk=%s lock=%.2f an=%s dist=%.1f", world.skills.sk_pend(),
                    world.skills.sk_walk(), world.skills.sk_lock_until - now(), world.skills.sk_an(),
                    flat(world.actors.player->position(), target.position())));
    world.skills.use_skill(SKILL);
    log_info("SK second press queued=" + world.skills.sk_q());
    app.dispatcher.take({{"t", "skillfb"},
                         {"fb", 0},
                         {"tcrow", int64_t(target.kind)},
                         {"tid", target.id},
                         {"skill", {0, 0}},
                         {"lv", 1}});
    Worn gun;
    gun[Slot::RIGHT_HAND] = {19, 8};
    world.wfx.hit(gun, world.actors.player.get(), target);
    world.wfx.death(target);
}

std::string cooldowns(const Skills& skills) {
    std::string all;
    for (const auto& [key, total] : skills.cool_tot) {
        all += format("%s:%.1f ", key, total);
    }
    return all;
}

Task<> use_from_afar(World& world, Ref<Actor> target) {
    constexpr float FARTHER = 60;
    Actor& player = *world.actors.player;
    Vec3 away = player.position() - target->position();
    away.y = 0;
    player.set_position(player.position() + (length(away) > 0 ? normalized(away) : Vec3{1, 0, 0}) * FARTHER);
    world.skills.cooldown.clear();
    world.skills.sk_lock_until = 0;
    float before = flat(player.position(), target->position());
    world.skills.use_skill(SKILL);
    log_info(format("SK far walk=%s path=%d", world.skills.sk_walk(), world.movement.path().size()));
    co_await settle(240);
    if (!target) {
        co_return;
    }
    log_info(format("SK far after d0=%.1f d=%.1f stat=%s pend=%s", before,
                    flat(world.actors.player->position(), target->position()), answers_to(world.skills),
                    world.skills.sk_pend()));
}

void tell_effects(const World& world) {
    const Fx& fx = world.wfx.fx;
    std::string names, sounds;
    for (const std::string& name : fx.names()) {
        names += name + " ";
    }
    for (const auto& [sound, times] : fx.sounds()) {
        sounds += sound + " ";
    }
    log_info(format("SK after fb pend=%s cd=%s lock=%.2f", world.skills.sk_pend(), cooldowns(world.skills),
                    world.skills.sk_lock_until - now()));
    log_info(format("FX live %d batches %d names %s snd %s", fx.live(), fx.batches(), names, sounds));
}

}  // namespace

Task<> first_scene(App& app) {
    const Value& map = at(app.tables.maps(), size_t(0));
    app.dispatcher.take({{"t", "skills"}, {"list", {{1, 0, 1}, {1, 1, 1}, {1, 2, 0}}}});
    if (!co_await enter_world(app, newcomer(map))) {
        co_return;
    }
    World& world = *app.now.world;
    world.map.yoff = 0;
    feed_dwellers(app, map);
    Vec3 here = world.actors.player->position();
    dress_oneself(app);
    add_players(app, here);
    app.dispatcher.take({{"t", "chat"}, {"type", 2}, {"name", "ผู้เล่น1"}, {"text", "สวัสดีครับ ทดสอบแชท"}});
    app.dispatcher.take({{"t", "drop"},
                         {"gid", 5},
                         {"kind", "money"},
                         {"amount", 100},
                         {"pos", {here.x + 10, here.y, -(here.z + 10)}}});
    world.combat.target_nearest();
    world.camera.cam_yaw = float(real_number(environment("YAW"), 0.6));
    co_await settle(90);

    Ref<Actor> target = world.targeting.target ? world.targeting.target : world.actors.player;
    use_near(app, *target);
    co_await settle(int(whole_number(environment("FXW"), 12)));
    co_await use_from_afar(world, target);
    tell_effects(world);

    Vec3 player = world.actors.player->position();
    world.signals.floated(player + Vec3{0, 20, 0}, {.kind = FloatKind::OUT, .amount = 245, .critical = true});
    world.signals.floated(player + Vec3{10, 18, 0}, {.kind = FloatKind::IN, .amount = 87});
    co_await snap(app.program, "hud", 1);
}

}  // namespace velkor
