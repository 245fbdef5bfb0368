// The same as in fixture.h, with the program's real fonts.
#pragma once

#include "fixture.h"

#include "engine/ui/text_style.h"

#include <fstream>
#include <iterator>

namespace engine {

// Widgets measure and break their text, so tests that tap at a place within it need fonts that
// have the Thai letters and emoji.
class WidgetTest : public UiTest {
protected:
    static void SetUpTestSuite() {
        auto file = [](const char* name) {
            std::ifstream in(std::string(BUILT_ASSETS "/fonts/") + name, std::ios::binary);
            // A file that can't be opened gives an empty string here.
            return std::string(std::istreambuf_iterator<char>(in), {});
        };
        // Static, as this runs once for each suite but the fonts need loading just once.
        static const FontPtr FONT = Font::load({file("latin.woff2"), file("thai.woff2"), file("emoji.ttf")});
        ASSERT_TRUE(FONT);
        set_default_font(FONT, 16);
    }

    void click(Vec2 at) {
        input(MouseClick{MouseButton::LEFT, true, at});
        input(MouseClick{MouseButton::LEFT, false, at});
    }
    // A finger, in steps of a few pixels.
    void swipe(Vec2 from, Vec2 to) {
        // A frame passes before each of the ten moves, so widgets see a motion in time and not a
        // jump.
        press(from);
        for (int i = 1; i <= 10; ++i) {
            frame();
            drag(mix(from, to, float(i) / 10));
        }
        pass(0.1);
        release();
    }
    void press_key(Key key, bool shift = false, bool control = false) {
        input(KeyPress{.key = key, .shift = shift, .control = control});
        input(KeyPress{.key = key, .pressed = false});
    }
};

}  // namespace engine
