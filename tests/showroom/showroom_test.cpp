/*
 * Runs the showroom without a visible window and uses it as a person would. A story is a coroutine
 * that presses, types and waits through Hand, whose input goes into the window's queue. play()
 * steps the program until the story is over, so a story only moves on while frames are being made.
 */
#include "showroom/showroom.h"

#include "core/fonts.h"
#include "engine/app/app.h"
#include "engine/ui/hand.h"
#include "engine/ui/ui.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

namespace showroom {
namespace {

using namespace engine;

struct Showroom : testing::Test {
    App program{{.packaged = {PACKAGED, BUILT_ASSETS},
                 .user_folder = std::filesystem::temp_directory_path() / "showroom_test",
                 .headless = true}};
    Hand hand{[this](InputEvent::What what) { program.window().push(std::move(what)); }};

    Showroom() {
        hand.failed.connect([](const std::string& why) { ADD_FAILURE() << why; });
        EXPECT_TRUE(program.open());
        velkor::load_fonts(16);
        add_pages();
    }

    // The wrapper takes the story by value and so keeps it alive between frames. After 5000 frames
    // without an end the test fails and prints what was on the screen. life is declared after over
    // and is destroyed before the flag that the coroutine writes to.
    void play(Task<> story) {
        bool over = false;
        Life life;
        life.start([](Task<> told, bool& done) -> Task<> {
            co_await told;
            done = true;
        }(std::move(story), over));
        for (int frame = 0; frame < 5000 && !over; ++frame) {
            program.step();
        }
        EXPECT_TRUE(over) << "on the screen:\n" << Hand::screen_text();
    }
};

// Through the window's own queue: a form that is filled in, and a dialog whose buttons free it.
TEST_F(Showroom, is_used_with_a_finger_and_a_keyboard) {
    play([](Hand& hand) -> Task<> {
        co_await hand.press("enter");
        co_await hand.see("ใส่ไอดีและรหัสผ่าน");
        co_await hand.type("user", "ข้าวปั้น");
        co_await hand.type("password", "ลับมาก");
        co_await hand.press("enter");
        co_await hand.see("ยินดีต้อนรับ ข้าวปั้น");
        // The password was typed into a field on this screen but must not be readable in its text.
        EXPECT_EQ(Hand::screen_text().find("ลับมาก"), std::string::npos);

        co_await hand.press("เปิดหน้าต่างถาม");
        co_await hand.press("ยกเลิก");
        co_await hand.press("แตะฉัน");
        co_await hand.see("แตะแล้ว 1 ครั้ง");
    }(hand));
}

TEST_F(Showroom, shows_one_page_after_the_other) {
    play([](Hand& hand) -> Task<> {
        co_await hand.press("การวาด");
        co_await hand.see("รูปหลายเหลี่ยม");
        co_await hand.press("สามมิติ");
        co_await frames(30);
        co_await hand.press("ปุ่มและช่องกรอก");
        co_await hand.see("จำชื่อผู้ใช้");
    }(hand));
}

}  // namespace
}  // namespace showroom
