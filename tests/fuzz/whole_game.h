// The whole game without a server, for fuzzers. Nobody plays yet: see `OwnCharacter::arrived` for what begins that.
#pragma once

#include "app/app.h"
#include "engine/app/app.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"
#include "service/net.h"

#include <filesystem>
#include <random>

namespace velkor {

struct WholeGame {
    std::string home = std::filesystem::temp_directory_path() / ("fuzzed_" + std::to_string(std::random_device()()));
    engine::App program{{.packaged = {PACKAGED, BUILT_ASSETS}, .user_folder = home, .headless = true}};
    App& app = (program.open(), Tree::main().root().add<App>(program));

    WholeGame() {
        Ui::main().resize({1280, 720});
        app.start();
        net().test_sink = [](const Value&) {};
    }
};

}  // namespace velkor
