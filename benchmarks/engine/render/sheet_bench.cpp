// The drawing share of the user interface: recording what controls look like, and putting it on the screen.
#include "engine/os/window.h"
#include "engine/render/canvas.h"
#include "engine/render/graphics.h"
#include "engine/render/sheet.h"
#include "engine/text/layout.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>

namespace engine {
namespace {

// `place` enlarges the drawings by `SCALE`, and the canvas is told the same number while
// recording.
constexpr Vec2 SCREEN{1600, 720};
constexpr float SCALE = 1.7f;

std::string font_file(const char* name) {
    // `BUILT_ASSETS` is a string literal from the build, joined to the next one by the compiler. A
    // file that can't be opened gives an empty string.
    std::ifstream file(std::string(BUILT_ASSETS "/fonts/") + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// A window with its texts laid out: 30 buttons, 50 labels of which 10 wrap, 20 boxes.
class Contents {
public:
    Contents() {
        // One window for the whole process, opened before the graphics start and the fonts load.
        static const std::unique_ptr<Window> WINDOW = Window::open({.title = "benchmark", .headless = true});
        start_graphics();
        font = Font::load({font_file("latin.woff2"), font_file("thai.woff2"), font_file("symbols.woff2")});
        const char* words[] = {"ร้านค้าของฉันเปิดแล้ววันนี้ เชิญเข้ามา", "กระเป๋าเต็ม ต้องการขยายหรือไม่",
                               "ดาบเหล็กกล้า +7 พลังโจมตี 1,250", "ผู้ใหญ่บ้านมีงานให้ทำที่ทุ่งนา", "รับรางวัลประจำวัน 3/7"};
        for (int i = 0; i < 50; ++i) {
            // Every fifth label wraps at a width of 100. These are also the ones with the first
            // text, so all ten wrap the same words.
            bool wraps = i % 5 == 0;
            labels.emplace_back(font, words[i % 5], TextOptions{.size = 13, .width = wraps ? 100.f : 0, .wrap = wraps});
        }
        for (int i = 0; i < 30; ++i) {
            buttons.emplace_back(font, i % 2 ? "ตกลง" : "ซื้อ 1,250", TextOptions{.size = 13});
        }
        // One for each label, button and box, in this order: 50, 30 and 20.
        drawings.resize(100);
    }

    // Records all 100 drawings anew. The index tells the kind: labels up to 49, buttons from 50 to
    // 79, boxes from 80.
    void record() {
        FlatBox panel{.fill = "#1b2132"_color, .radius = 6};
        panel.set_border("#3a4258"_color, 1);
        const ColorStop stops[] = {{0, "#666666"_color}, {0.5f, "#4a4a4a"_color}, {1, "#2d2d2d"_color}};
        for (size_t i = 0; i < 100; ++i) {
            // Starts from an empty drawing, so that repeated calls don't add to what was recorded
            // before.
            drawings[i] = Drawing();
            Canvas c(drawings[i], SCALE);
            if (i < 50) {
                c.text(labels[i], {0, 0}, {.shadow = {0, 1}});
            } else if (i < 80) {
                // A button takes three steps, with its text recorded last.
                c.gradient({0, 0, 90, 34}, stops, 6);
                c.box(panel, {0, 0, 90, 34});
                c.text(buttons[i - 50], {10, 8}, {.outline = 2});
            } else {
                c.box(panel, {0, 0, 200, 60});
            }
        }
    }

    // So many controls, all over the screen.
    void place(Sheet& sheet, size_t count) {
        sheet.begin(SCREEN);
        int clip = sheet.clip({40, 40, 1500, 640}, Sheet::NO_CLIP);
        for (size_t i = 0; i < count; ++i) {
            // Ten columns and twenty rows, after which places repeat: number 215 lands in column 5
            // and row 1, at 751.5 and 80.7. With 400 controls each place is used twice. The broken
            // distances put controls between whole pixels.
            Vec2 at{50 + float(i % 10) * 140.3f, 50 + float(i / 10 % 20) * 30.7f};
            // The 100 drawings are used in turn, so 400 controls show each of them four times. All
            // share one clip.
            sheet.add(drawings[i % 100], {{SCALE, 0}, {0, SCALE}, at}, {}, clip);
        }
    }

    FontPtr font;
    std::vector<TextLayout> labels, buttons;
    std::vector<Drawing> drawings;
};

Contents& contents() {
    // Made at first use and then shared, so the fonts are loaded and the texts laid out once for
    // all benchmarks here.
    static Contents contents;
    return contents;
}

void canvas_record_100(benchmark::State& state) {
    for (auto _ : state) {
        contents().record();
    }
}
BENCHMARK(canvas_record_100)->Unit(benchmark::kMicrosecond);

void sheet_change_400(benchmark::State& state) {
    contents().record();
    Sheet sheet;
    // A full frame: the sheet is filled again from the recorded drawings and then drawn. The
    // recording itself isn't part of it.
    auto frame = [&] {
        begin_screen(SCREEN, true);
        contents().place(sheet, 400);
        sheet.draw();
    };
    // Letters find their place, and the card its memory.
    for (int i = 0; i < 4; ++i) {
        frame();
    }
    for (auto _ : state) {
        frame();
    }
    state.counters["calls"] = sheet.draw_calls();
}
BENCHMARK(sheet_change_400)->Unit(benchmark::kMicrosecond);

void sheet_write_400(benchmark::State& state) {
    contents().record();
    Sheet sheet;
    // Leaves filling the sheet and the work of `draw` on this side. The switch outlives the sheet,
    // so it is turned on again below for the benchmarks that follow.
    set_drawing(false);
    for (auto _ : state) {
        contents().place(sheet, 400);
        sheet.draw();
    }
    set_drawing(true);
}
BENCHMARK(sheet_write_400)->Unit(benchmark::kMicrosecond);

void sheet_idle_400(benchmark::State& state) {
    contents().record();
    Sheet sheet;
    // Filled once, before the loop, so the rounds draw a sheet that doesn't change.
    contents().place(sheet, 400);
    begin_screen(SCREEN, true);
    for (auto _ : state) {
        sheet.draw();
    }
    // Read after the loop, so it tells about the last draw.
    state.counters["calls"] = sheet.draw_calls();
}
BENCHMARK(sheet_idle_400)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
