// Where the launcher hands over: settles folders and switches, then opens what was asked for.
#include "module/interface.h"

#include "engine/app/app.h"
#include "engine/os/device.h"
#include "showroom/showroom.h"

#include <string>
#include <string_view>

namespace {

std::string home_folder() {
    std::string chosen = engine::environment("VK_HOME");
    if (!chosen.empty()) {
        return chosen;
    }
    std::string data = engine::environment("XDG_DATA_HOME");
    return (data.empty() ? engine::environment("HOME") + "/.local/share" : data) + "/velkor";
}

std::string picture_folder() {
    std::string chosen = engine::environment("VK_OUT");
    return chosen.empty() ? "/tmp" : chosen;
}

}  // namespace

extern "C" __attribute__((visibility("default"))) int run_game(const LaunchInfo* info) {
    std::string folder = info->folder;
    engine::App app({
        .title = "Velkor",
        .packaged = {folder + "/packaged", folder + "/assets"},
        .user_folder = home_folder(),
        .picture_folder = picture_folder(),
    });
    if (!app.open()) {
        return 1;
    }
    showroom::open(app);
    return app.run();
}
