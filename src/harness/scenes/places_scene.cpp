#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/scene/stage.h"
#include "engine/ui/ui.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "lobby/screens.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {

Task<> show_places(App& app, std::string map) {
    World& world = *app.now.world;
    app.screens.hud->set_visible(environment("VK_BARE").empty());
    const double usual_distance = world.camera.cam_dist, usual_pitch = -degrees(world.camera.cam_pitch);
    int number = 0;
    for (const std::string& place : split_filled(environment("VK_PLACES"), ";")) {
        std::vector<std::string> words = split(place, ",");
        words.resize(5);
        Vec3 at = world.map.scene_point(List{real_number(words[0]), 0, real_number(words[1])});
        at.y = world.map.ground_y(at.x, at.z, 0).value_or(0);
        world.actors.player->snap(at);
        world.camera.cam_yaw = radians(float(real_number(words[2])));
        world.camera.cam_dist = float(real_number(words[3], usual_distance));
        world.camera.cam_pitch = -radians(float(real_number(words[4], usual_pitch)));
        co_await snap(app.program, format("%s_%d", map, ++number), 30);  // by then roofs have given way
        const ViewStatistics& view = Stage::main().view.statistics();
        log_info(format("PLACE %s: %d drawing calls, %d triangles", place, view.draw_calls + Ui::main().draw_calls(),
                        view.primitives));
    }
}

}  // namespace velkor
