#include "app/app.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/diagnostics.h"
#include "lobby/screens.h"
#include "models/gear/part_chain.h"
#include "models/gear/part_fx.h"
#include "models/pc_model.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/looks.h"
#include "world/world.h"

namespace velkor {
namespace {

std::string sparks_on(const Actor& player) {
    size_t chains = 0, layers = 0, particles = 0;
    std::vector<PartChain*> nodes = player.all<PartChain>();
    for (const PartChain* node : nodes) {
        chains += node->chains();
        layers += node->layers();
        particles += node->count();
    }
    return format("PCHAIN nodes=%d chains=%d layers=%d particles=%d fx=%d", nodes.size(), chains, layers, particles,
                  player.all<PartFx>().size());
}

}  // namespace

// "5:0,14;14:183,272": slots and what is worn there.
Record worn_in_scene() {
    Record puton;
    for (const std::string& piece : split_filled(environment("VK_PCHAIN"), ";")) {
        std::vector<std::string> words = split(piece, ":");
        words.resize(2);
        puton[words[0]] = Id::from_key(words[1]).pair();
    }
    return puton;
}

Task<> show_gear(App& app) {
    constexpr float NEAR = 30;
    World& world = *app.now.world;
    Record puton = record(app.own_character.me, "puton");
    for (const auto& [slot, item] : worn_in_scene()) {
        puton[slot] = item;
    }
    app.own_character.write({{"puton", std::move(puton)}});
    world.looks.queue_look(*world.actors.player);
    world.camera.cam_dist = NEAR;
    world.camera.cam_yaw = radians(float(real_number(environment("VK_YAW"))));
    app.screens.hud->set_visible(environment("VK_BARE").empty());
    co_await settle(40);
    log_info(sparks_on(*world.actors.player));
    co_await app.program.save_picture("pchain");
    log_info("PCHAIN pending=" + join(pc_model().last_pending(), " ") + " | " + app.diagnostics.sys_check());
}

}  // namespace velkor
