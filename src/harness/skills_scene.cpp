#include "app_core/app.h"
#include "app_core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/net/dispatcher.h"
#include "engine/os/device.h"
#include "harness/map_scene.h"
#include "harness/snap.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t FIGHTER = 6900, NEAR = 6901, FAR = 6902;

// In the server's coordinates, seen from the own character.
List beside(const World& world, float x, float z) {
    List place = world.map.v2g(world.actors.player->position());
    return {as_real(place[0]) + x, place[1], as_real(place[2]) + z};
}

void set_stage(App& app) {
    const World& world = *app.now.world;
    app.dispatcher.take({{"t", "pc"},
                         {"gaea", FIGHTER},
                         {"id", FIGHTER},
                         {"name", "นักสู้"},
                         {"cls", 2},
                         {"level", 50},
                         {"puton", {{"5", {0, 14}}}},
                         {"pos", beside(world, -22, 12)}});
    for (int64_t monster : {NEAR, FAR}) {
        app.dispatcher.take({{"t", "crow"},
                             {"gid", monster},
                             {"cid", {0, 2}},
                             {"hp", 100},
                             {"dir", {0, 0, 1}},
                             {"pos", beside(world, monster == NEAR ? -10.f : 24.f, 12)}});
    }
}

Value use(const World& world, const std::string& key, const Value& skill) {
    constexpr int64_t REACH_OF_ARMS = 24;
    bool at_enemies = integer(skill, "side") == 1;
    int64_t enemy = integer(skill, "range") > REACH_OF_ARMS ? FAR : NEAR;
    List target = at_enemies ? List{int(Actor::MOB), enemy} : List{int(Actor::PC), FIGHTER};
    return {{"t", "skillbrd"},         {"crow", int(Actor::PC)},
            {"id", FIGHTER},           {"skill", Id::from_key(key).pair()},
            {"tars", {Value(target)}}, {"pos", beside(world, 24, 12)}};
}

}  // namespace

Task<> show_skills(App& app) {
    constexpr int COURSE[] = {36, 6, 8, 12, 60};  // frames from one picture to the next
    set_stage(app);
    co_await settle(90);
    const World& world = *app.now.world;
    for (const std::string& key : split_filled(environment("VK_SKILLS"), ";")) {
        const Value& skill = at(world.tables.skill_tab, key);
        app.dispatcher.take(use(world, key, skill));
        int number = 0;
        for (int frames : COURSE) {
            co_await snap(app.program, format("skill_%s_%d", key, ++number), frames);
        }
    }
}

}  // namespace velkor
