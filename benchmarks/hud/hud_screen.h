// The HUD on a screen that is drawn like a player's, frame by frame.
//
//     Phone& phone = fresh_phone();
//     for (auto _ : state) {
//         show();
//     }
#pragma once

#include "core/fonts.h"
#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"

#include <benchmark/benchmark.h>

namespace velkor {

constexpr Vec2 SCREEN{1600, 720};
constexpr double FRAME = 1.0 / 60;

// An empty screen, with all that a picture needs.
inline void fresh_screen() {
    static const std::unique_ptr<Window> WINDOW =
        Window::open({.title = "benchmark", .size = SCREEN, .headless = true});
    [[maybe_unused]] static const bool STARTED = [] {
        resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
        resources().add_packaged(std::make_unique<PackagedFolder>(BUILT_ASSETS));
        start_graphics();
        load_fonts(22);
        return true;
    }();
    Ui::main().resize(SCREEN);
    Ui::main().root().free_children();
}

inline Phone& fresh_phone() {
    fresh_screen();
    auto& phone = Ui::main().root().add<Phone>();
    phone.setup();
    return phone;
}

inline void show() {
    step_clock(FRAME);
    Tree::main().update(FRAME);
    Ui::main().lay_out();
    prepare_graphics();
    begin_screen(SCREEN, true);
    Ui::main().draw();
    Tree::main().end_frame();
}

}  // namespace velkor
