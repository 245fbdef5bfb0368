// A window without a display, and what was drawn into it.
#pragma once

#include "engine/os/window.h"
#include "engine/render/canvas.h"
#include "engine/render/graphics.h"
#include "engine/render/sheet.h"
#include "engine/text/layout.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <functional>
#include <iomanip>
#include <iterator>
#include <ostream>

namespace engine {

inline void PrintTo(const Color& c, std::ostream* out) {
    *out << "#" << std::hex << std::setw(8) << std::setfill('0') << c.rgba8() << std::dec;
}

class ScreenTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        static const std::unique_ptr<Window> WINDOW = Window::open({.title = "test", .headless = true});
        ASSERT_TRUE(WINDOW);
        window = WINDOW.get();
        start_graphics();
    }

    // What a sheet looks like on a background.
    static Image show(Sheet& sheet, Vec2 size, Color background = {0, 0, 0, 1}) {
        prepare_graphics();
        begin_screen(size, true, background);
        sheet.draw();
        return capture_screen();
    }

    // One drawing alone, from the top left corner of a small screen.
    static Image paint(Vec2 size, float scale, const std::function<void(Canvas&)>& draw,
                       Color background = {0, 0, 0, 1}) {
        Drawing drawing;
        {
            Canvas canvas(drawing, scale);
            draw(canvas);
        }
        Sheet sheet;
        sheet.begin(size);
        sheet.add(drawing, Placement2::sized({scale, scale}), {}, Sheet::NO_CLIP);
        return show(sheet, size, background);
    }

    static const FontPtr& font() {
        auto file = [](const char* name) {
            std::ifstream in(std::string(BUILT_ASSETS "/fonts/") + name, std::ios::binary);
            return std::string(std::istreambuf_iterator<char>(in), {});
        };
        static const FontPtr FONT =
            Font::load({file("latin.woff2"), file("thai.woff2"), file("symbols.woff2"), file("emoji.ttf")});
        return FONT;
    }

    // Keeps a picture for people to look at, when they name a folder for it in VK_OUT.
    static void keep(const Image& image, const std::string& name) {
        if (const char* folder = std::getenv("VK_OUT")) {
            std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary) << encode_png(image);
        }
    }

    static inline Window* window = nullptr;
};

inline Color color_at(const Image& image, int x, int y) {
    const uint8_t* p = image.at(x, y);
    return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, float(p[3]) / 255};
}

}  // namespace engine
