#include "core/current_world.h"
#include "core/notices.h"
#include "core/revive.h"
#include "engine/os/fake_device.h"
#include "engine/tree/tree.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "hud/touch_input.h"
#include "windows/win_layer.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct Hud : testing::Test {
    FakeDevice phone;
    Control* root = nullptr;

    Hud() {
        Ui::main().resize({1600, 720});
        root = &Ui::main().root().add<Control>();
        root->set_anchors(Anchors::fill());
        Ui::main().lay_out();
    }
    ~Hud() { Tree::main().clear(); }
};

TEST_F(Hud, a_toast_stays_for_a_while_and_makes_room_for_the_next) {
    Notices notices;
    notices.build(*root);
    Node& line = *root->find("toast");
    EXPECT_FALSE(line.visible());
    std::string in_chat;
    notices.sys_line.connect([&](const std::string& text) { in_chat = text; });
    notices.toast("a");
    notices.tick(2);
    notices.say_sys("b");
    notices.tick(2);
    EXPECT_TRUE(line.visible());
    EXPECT_EQ(static_cast<Control&>(line).shown_text(), "b");
    EXPECT_EQ(in_chat, "b");
    notices.tick(0.6);
    EXPECT_FALSE(line.visible());

    for (const char* again : {"c (2.3)", "c (1.9)"}) {
        notices.say_once(again);
        EXPECT_EQ(notices.shown(), again);
        EXPECT_EQ(in_chat, "c (2.3)") << "an impatient thumb fills no chat";
        notices.toast("d");
    }
    notices.tick(3);
    notices.say_once("c (1.9)");
    EXPECT_EQ(in_chat, "c (1.9)");

    notices.keep_right_of(900);
    Ui::main().lay_out();
    EXPECT_GE(static_cast<Control&>(line).screen_rect().x, 900);
}

TEST_F(Hud, what_is_written_into_stays_above_the_keyboard) {
    phone.keyboard = 300;
    Dispatcher dispatcher{"t"};
    Notices notices;
    CurrentWorld now;
    Revive revive{dispatcher, notices};
    WinLayer winl;
    TouchInput input{now, revive, winl};
    input.build(*root, root->add<Phone>());
    Ref<TextField> field;
    auto build = [&] {
        field = &root->add<TextField>();
        field->name = "money";
        field->set_font_size(14);
        field->set_rect({100, 600, 400, 40});
    };
    build();
    auto bottom_after_a_while = [&] {
        for (int i = 0; i < 30; ++i) {
            input.kb_tick();
            Ui::main().lay_out();
            Tree::main().end_frame();
        }
        return field->screen_rect().bottom();
    };
    EXPECT_EQ(bottom_after_a_while(), 640);
    field->grab_focus();
    EXPECT_NEAR(bottom_after_a_while(), 720 - 300 - 10, 1);
    field->free();
    build();
    input.kb_tick();
    EXPECT_NEAR(field->screen_rect().bottom(), 720 - 300 - 10, 1) << "its window was built anew";
    phone.keyboard = 2000;
    EXPECT_NEAR(bottom_after_a_while(), 640 - 0.7f * 720, 1) << "the field must not leave the screen";
    field->release_focus();
    EXPECT_NEAR(bottom_after_a_while(), 640, 1);

    phone.keyboard = 300;
    auto& list = root->add<ScrollArea>();
    list.set_rect({0, 0, 800, 300});
    field = &list.add<TextField>();
    field->set_least_size({400, 900});
    field->grab_focus();
    bottom_after_a_while();
    EXPECT_EQ(list.screen_rect().y, 0) << "what its list hides of it needs no room";
}

}  // namespace
}  // namespace velkor
