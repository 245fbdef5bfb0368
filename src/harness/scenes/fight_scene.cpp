// Blows and skills as films: ten pictures of each, seven a second, as fight_4_0_3.png.
//
//     VK_SHOT=1 VK_FIGHT=hit,crush,death,level,4:0,8:0 ./play     what the own character does, and skills of another
//     VK_SHOT=1 VK_FIGHT=all ./play                               all skills that show something
//     VK_SHOT=1 VK_FIGHT=blow2,blow5,push ./play                  what blows leave behind: here a stun, frost, and a
//     push
//     VK_SHOT=1 VK_FIGHT=ride VK_PCHAIN=13:1,1 ./play             on the vehicle that both wear
//
// `VK_CLS` is the class of both, by its bit, and `VK_PCHAIN=5:0,14;3:33,4` what they wear. `VK_ZOOM=50` and
// `VK_YAW=90` move the camera, and `VK_BARE=1` hides the HUD.
#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "engine/net/dispatcher.h"
#include "engine/os/device.h"
#include "harness/scenes/map_scene.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "lobby/screens.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t OTHER = 2, FIRST_MONSTER = 7000;
constexpr int MONSTERS = 3;
constexpr std::string_view BLOW = "blow";

// In the meadow before the village, where nothing hides them.
constexpr double X = 600, Z = -60;

Task<bool> enter_meadow(App& app) {
    int64_t cls = whole_number(environment("VK_CLS"), 2);
    Record newcomer{{"cls", cls}, {"name", "ลมหนาว"}, {"pos", {X, 0, Z}}, {"map", {1, 0}}, {"puton", worn_in_scene()}};
    if (!co_await enter_world(app, std::move(newcomer))) {
        co_return false;
    }
    app.dispatcher.take({{"t", "pc"}, {"gaea", OTHER}, {"id", 502}, {"cls", cls}, {"pos", {X - 24, 0, Z + 16}}});
    app.dispatcher.take({{"t", "pcputon"}, {"id", 502}, {"puton", worn_in_scene()}, {"grade", Record()}});
    co_return true;
}

void add_monsters(App& app) {
    for (int i = 0; i < MONSTERS; ++i) {
        app.dispatcher.take({{"t", "crow"},
                             {"gid", FIRST_MONSTER + i},
                             {"cid", {0, i + 1}},
                             {"pos", {X + 10 + 9 * (i % 2), 0, Z + 12 + 9 * i}},
                             {"dir", {-1, 0, 0}},
                             {"hp", 100}});
    }
}

std::vector<std::string> all_skills() {
    std::vector<std::string> keys;
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        if (!record(skill, "x").empty()) {
            keys.emplace_back(key);
        }
    }
    return keys;
}

// The own character, the other player and a monster.
void strike_all(App& app, int64_t blow) {
    constexpr double SECONDS = 1.2;
    for (const auto& [kind, id] : {std::pair<int64_t, int64_t>{0, 1}, {0, OTHER}, {2, FIRST_MONSTER}}) {
        app.dispatcher.take({{"t", "blow"}, {"blow", blow}, {"crow", kind}, {"id", id}, {"age", SECONDS}});
    }
}

void begin(App& app, const std::string& what) {
    World& world = *app.now.world;
    Value blow{{"t", "mydmg"}, {"tcrow", 2}, {"tid", FIRST_MONSTER}, {"dmg", 12}, {"flag", what == "crush" ? 4 : 0}};
    if (what == "hit" || what == "crush") {
        world.targeting.set_target(world.actors.crows.find(FIRST_MONSTER));
        world.actors.player->face(world.targeting.target->position());
        world.actors.player->play_once("att01");
        world.wfx.anim_fx(*world.actors.player, "att01");
        after(world.life, 0.25, [&app, blow] { app.dispatcher.take(blow); });
    } else if (what == "death") {
        app.dispatcher.take({{"t", "chp"}, {"gid", FIRST_MONSTER}, {"hp", 0}});
    } else if (what == "level") {
        app.dispatcher.take({{"t", "levelup"}, {"lv", 13}});
    } else if (what == "ride") {
        app.dispatcher.take({{"t", "vehicleFb"}, {"fb", 1}, {"on", true}});
        app.dispatcher.take({{"t", "vehicleBrd"}, {"gaea", OTHER}, {"on", true}});
        after(world.life, 0.6,
              [&world] { world.movement.walk_to(world.actors.player->position() + Vec3{-90, 0, 60}); });
    } else if (what.starts_with(BLOW)) {
        strike_all(app, whole_number(what.substr(BLOW.size())));
    } else if (what == "push") {
        app.dispatcher.take({{"t", "pushpull"}, {"crow", 0}, {"id", 1}, {"pos", {X - 15, 0, Z - 20}}, {"speed", 40}});
    } else {
        bool hostile = integer(at(tables().record("data/skills.json"), what), "side") == 1;
        List targets;
        for (int i = 0; i < MONSTERS; ++i) {
            hostile ? targets.push_back({2, FIRST_MONSTER + i}) : targets.push_back({0, i + 1});
        }
        app.dispatcher.take({{"t", "skillbrd"},
                             {"crow", 0},
                             {"id", OTHER},
                             {"skill", Id::from_key(what).pair()},
                             {"tars", targets},
                             {"pos", {X + 10, 0, Z + 20}}});
    }
}

Task<> film(App& app, std::string what) {
    constexpr int PICTURES = 10, FRAMES_BETWEEN = 8;
    std::string name = "fight_" + what + "_";
    std::ranges::replace(name, ',', '_');
    add_monsters(app);
    co_await settle(90);
    begin(app, what);
    for (int i = 0; i < PICTURES; ++i) {
        co_await snap(app.program, name + std::to_string(i), FRAMES_BETWEEN);
    }
    co_await settle(120);
}

}  // namespace

Task<> fight_scene(App& app, std::string what) {
    if (!co_await enter_meadow(app)) {
        co_return;
    }
    if (Node* numbers = app.screens.hud->find("perf")) {
        numbers->hide();
    }
    app.screens.hud->set_visible(environment("VK_BARE").empty());
    World& world = *app.now.world;
    world.camera.cam_dist = float(real_number(environment("VK_ZOOM"), world.camera.cam_dist));
    world.camera.cam_yaw = radians(float(real_number(environment("VK_YAW"))));
    co_await settle(60);
    for (std::string part : what == "all" ? all_skills() : split(what, ",")) {
        std::ranges::replace(part, ':', ',');
        co_await film(app, std::move(part));
    }
}

}  // namespace velkor
