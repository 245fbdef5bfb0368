// What a window costs: built anew under the player's finger, and standing still.
#include "engine/base/time.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/tree/tree.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>

namespace engine {
namespace {

constexpr Vec2 SCREEN{1600, 720};
constexpr float SCALE = 1.7f;

std::string font_file(const char* name) {
    std::ifstream file(std::string(BUILT_ASSETS "/fonts/") + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// A layer in design units, as games have one.
Control& fresh_layer() {
    static const std::unique_ptr<Window> WINDOW =
        Window::open({.title = "benchmark", .size = SCREEN, .headless = true});
    [[maybe_unused]] static const bool STARTED = [] {
        start_graphics();
        set_default_font(Font::load({font_file("latin.woff2"), font_file("thai.woff2"), font_file("symbols.woff2")}),
                         16);
        return true;
    }();
    Ui::main().resize(SCREEN);
    Ui::main().root().free_children();
    auto& layer = Ui::main().root().add<Control>();
    layer.set_rect({0, 0, SCREEN.x / SCALE, SCREEN.y / SCALE});
    layer.set_pivot({0, 0});
    layer.set_scale(SCALE);
    return layer;
}

// 30 buttons, 50 labels of 20 to 40 letters of which 10 wrap, a scroll area, and the boxes that hold them.
void build_window(Control& layer, Vec2 at) {
    constexpr const char* WORDS[] = {"ร้านค้าของฉันเปิดแล้ววันนี้ เชิญเข้ามา", "กระเป๋าเต็ม ต้องการขยายหรือไม่",
                                     "ดาบเหล็กกล้า +7 พลังโจมตี 1,250", "ผู้ใหญ่บ้านมีงานให้ทำที่ทุ่งนา",
                                     "รับรางวัลประจำวัน 3/7 ก่อนเที่ยงคืน"};
    StyleBox frame;
    frame.fill = "#1b2132"_color;
    frame.set_border("#3a4258"_color, 1);
    frame.radius = 6;
    frame.margins = Margins::all(8);
    auto& panel = layer.add<Panel>(frame);
    panel.set_rect({at.x, at.y, 900, 400});
    auto& list = panel.add<ScrollArea>();
    list.name = "list";
    auto& rows = list.add<Column>(1);
    for (int i = 0; i < 10; ++i) {
        auto& row = rows.add<Row>(4);
        for (int k = 0; k < 5; ++k) {
            auto& label = row.add<Label>(WORDS[k], 10.f);
            if (k == 4) {
                label.set_wrap(true);
                label.set_share(1);
            }
        }
        for (const char* text : {"ตกลง", "ยกเลิก", "ซื้อ 1,250"}) {
            row.add<Button>(text, 10.f);
        }
    }
}

void show() {
    step_clock(1.0 / 60);
    Ui::main().lay_out();
    begin_screen(SCREEN, true);
    Ui::main().draw();
    Tree::main().end_frame();
}

void ui_rebuild_100(benchmark::State& state) {
    Control& layer = fresh_layer();
    for (auto _ : state) {
        layer.free_children();
        build_window(layer, {0, 0});
        show();
    }
}
BENCHMARK(ui_rebuild_100)->Unit(benchmark::kMicrosecond);

void ui_idle_400(benchmark::State& state) {
    Control& layer = fresh_layer();
    for (int i = 0; i < 4; ++i) {
        build_window(layer, {float(i) * 10, float(i) * 5});
    }
    show();
    for (auto _ : state) {
        show();
    }
    state.counters["calls"] = Ui::main().draw_calls();
}
BENCHMARK(ui_idle_400)->Unit(benchmark::kMicrosecond);

// One picture of it for the eye's memory, as each frame takes in which somebody lies elsewhere than before.
void ui_look_400(benchmark::State& state) {
    Control& layer = fresh_layer();
    for (int i = 0; i < 4; ++i) {
        build_window(layer, {float(i) * 10, float(i) * 5});
    }
    show();
    for (auto _ : state) {
        layer.set_pivot({0, 0});  // it may have moved
        benchmark::DoNotOptimize(Ui::main().is_meant({300, 200}, now()));
    }
}
BENCHMARK(ui_look_400)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
