#include "app_core/app.h"
#include "app_core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "harness/map_scene.h"
#include "harness/snap.h"
#include "world/world.h"

namespace velkor {

Task<> show_places(App& app, std::string map) {
    World& world = *app.now.world;
    int number = 0;
    for (const std::string& place : split_filled(environment("VK_PLACES"), ";")) {
        std::vector<std::string> words = split(place, ",");
        words.resize(3);
        Vec3 at = world.map.scene_point(List{real_number(words[0]), 0, real_number(words[1])});
        at.y = world.map.ground_y(at.x, at.z, 0).value_or(0);
        world.actors.player->snap(at);
        world.camera.cam_yaw = radians(float(real_number(words[2])));
        co_await snap(app.program, format("%s_%d", map, ++number), 3);
    }
}

}  // namespace velkor
