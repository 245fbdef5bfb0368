// Where the launcher hands over: settles folders and switches, then opens what was asked for.
#include "launcher/interface.h"

#include "app/app.h"
#include "core/fonts.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/os/device.h"
#include "engine/os/heap.h"
#include "engine/render/graphics.h"
#include "engine/tree/tree.h"
#include "harness/players/bot_night.h"
#include "harness/players/led_player.h"
#include "harness/players/roam.h"
#include "harness/players/tour.h"
#include "harness/pretend_phone.h"
#include "harness/shot_test.h"
#include "harness/start_report.h"
#include "launcher/boot.h"
#include "launcher/build_settings.h"
#include "play/help/notice_board.h"
#include "showroom/showroom.h"

#include <string>
#include <string_view>
#include <vector>

namespace {

std::string picture_folder() {
    std::string chosen = engine::environment("VK_OUT");
    return chosen.empty() ? "/tmp" : chosen;
}

// "2340x1080" in `VK_SIZE` shows the game as it is on such a phone.
engine::Vec2 window_size() {
    constexpr engine::Vec2 USUAL{1600, 720};
    std::vector<std::string> sides = engine::split(engine::environment("VK_SIZE"), "x");
    sides.resize(2);
    engine::Vec2 chosen{float(engine::whole_number(sides[0])), float(engine::whole_number(sides[1]))};
    return chosen.x >= 320 && chosen.y >= 180 ? chosen : USUAL;
}

void open_game(engine::App& program) {
    velkor::pretend_phone(program);
    auto& game = engine::Tree::main().root().add<velkor::App>(program);
    if (!engine::environment("VK_QUIT_LOGIN").empty()) {
        game.life.start(velkor::quit_at_login(game));
    }
    if (velkor::is_shot_test()) {
        game.start();
        game.part<velkor::NoticeBoard>().asked = true;  // they would lie over the pictures
        game.life.start(velkor::shot_test(game));
        return;
    }
    game.start_up_to_date();
    if (program.headless()) {
        game.part<velkor::NoticeBoard>().asked = true;  // nobody is there to read them
        std::string account = engine::environment("VK_ACCOUNT");
        std::string pictures = engine::environment("VK_LOOK");
        std::string led = engine::environment("VK_LED");
        double minutes = engine::real_number(engine::environment("VK_ROAM"));
        double night = engine::real_number(engine::environment("VK_NIGHT"));
        game.life.start(!pictures.empty() ? velkor::look(game, account, pictures)
                        : !led.empty()    ? velkor::be_led(game, account, led)
                        : minutes > 0     ? velkor::roam(game, account, minutes)
                        : night > 0       ? velkor::bot_night(game, account, night)
                                          : velkor::tour(game, account));
    }
}

}  // namespace

extern "C" __attribute__((visibility("default"))) int run_game(const LaunchInfo* info) {
    engine::keep_heap_small();
    std::string folder = info->folder;
    engine::App app({
        .title = "Velkor",
        .size = window_size(),
        .exact_size = !engine::environment("VK_SIZE").empty(),
        .packaged = {folder + "/packaged", folder + "/assets"},
        .user_folder = velkor::home_folder(),
        .picture_folder = picture_folder(),
    });
    velkor::boot().continue_from(*info);
    velkor::begin_loading_fonts();
    if (!app.open()) {
        return 1;
    }
    engine::set_shader_folder(engine::Folder(engine::user_files().path("shaders"), engine::Folder::Rights::OWNER));
    bool showroom = info->argument_count > 1 && std::string_view(info->arguments[1]) == "showroom";
    if (showroom) {
        velkor::load_fonts(16);
        showroom::open(app);
    } else {
        open_game(app);
    }
    return app.run();
}
