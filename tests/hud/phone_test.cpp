#include "hud/phone.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/folder.h"
#include "engine/files/json_files.h"
#include "engine/os/fake_device.h"
#include "engine/tree/tree.h"
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/hand.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "items/vkh.h"
#include "style/fit_text.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct PhoneTest : testing::Test {
    FakeDevice device;
    Phone* phone = nullptr;
    std::vector<std::string> acts;  // with their arguments

    PhoneTest() {
        set_user_folder(testing::TempDir() + "phone_test");
        user_files().remove("hud.json");
        show({1600, 720});
    }
    ~PhoneTest() { Tree::main().clear(); }

    void show(Vec2 pixels) {
        Tree::main().clear();
        Ui::main().resize(pixels);
        phone = &Ui::main().root().add<Phone>();
        phone->act.connect([this](const std::string& name, const Value& argument) {
            acts.push_back(argument.is_null() ? name : name + " " + value_text(argument));
        });
        phone->setup();
        Ui::main().lay_out();
    }

    // What can be read, from top to bottom of the tree.
    static std::string read(const Node& part) {
        std::vector<std::string> texts;
        for (const Control* control : part.all<Control>()) {
            if (control->visible_in_tree() && !control->shown_text().empty()) {
                texts.emplace_back(control->shown_text());
            }
        }
        return join(texts, "|");
    }

    void press(const char* title) const {
        for (Button* button : phone->editor.all<Button>()) {
            if (button->text() == title) {
                return button->press();
            }
        }
        FAIL() << title;
    }

    void expect_nothing_covered(float notch) const {
        Vec2 screen = Ui::main().root().size();
        float corners = 4 * phone->k;  // of round ones may
        std::vector<std::pair<std::string, Rect>> buttons{{"stick", phone->stick.screen_rect()}};
        for (const Node* part : phone->children()) {
            for (const HudHit& hit : static_cast<const HudPart*>(part)->hits()) {
                Rect rect = hit.control->screen_rect();
                EXPECT_GT(rect.x, notch) << hit.action;
                EXPECT_LT(rect.right(), screen.x - notch) << hit.action;
                buttons.emplace_back(hit.action + value_text(hit.argument), rect.grown(-corners));
            }
        }
        for (const Button* handle : phone->quests.all<Button>()) {
            buttons.emplace_back("handle", handle->screen_rect());
        }
        for (size_t i = 0; i < buttons.size(); ++i) {
            for (size_t k = 0; k < i; ++k) {
                EXPECT_FALSE(buttons[i].second.overlaps(buttons[k].second))
                    << buttons[i].first << " and " << buttons[k].first << " at " << screen.x << ", " << notch;
            }
        }
    }

    std::string pressed(Vec2 pixel) {
        acts.clear();
        if (std::optional<HudHit> button = phone->hit_at(pixel)) {
            phone->press(*button);
        }
        return join(acts, "|");
    }
    static void drag(Vec2 from, Vec2 to) {
        for (Touch touch : {Touch{.phase = Touch::PRESS, .position = from}, Touch{.phase = Touch::DRAG, .position = to},
                            Touch{.phase = Touch::RELEASE, .position = to}}) {
            Ui::main().take_input({touch, now()});
        }
    }
};

TEST_F(PhoneTest, has_units_of_the_size_of_a_thumb) {
    struct Case {
        Vec2 pixels;
        bool phone;
        float density;
        Rect safe;
        Vec2 css;
        float k, left;
    };
    for (const Case& c : {Case{{2400, 1080}, true, 400, {}, {960, 432}, 2.5f, 0},
                          Case{{2400, 1080}, true, 0, {}, {915.56f, 412}, 2.6214f, 0},
                          Case{{1280, 720}, false, 0, {}, {760, 427.5f}, 1.6842f, 0},
                          Case{{2400, 1080}, true, 400, {100, 0, 2200, 1080}, {880, 432}, 2.5f, 100},
                          Case{{2400, 1080}, true, 400, {500, 0, 1900, 1080}, {883.2f, 432}, 2.5f, 192},
                          Case{{2400, 1080}, true, 400, {0, 40, 2400, 1000}, {960, 432}, 2.5f, 0}}) {
        device.phone = c.phone;
        device.dots_per_inch = c.density;
        device.screen = c.pixels;
        device.safe = c.safe;
        show(c.pixels);
        EXPECT_NEAR(phone->css.x, c.css.x, 0.1f);
        EXPECT_NEAR(phone->css.y, c.css.y, 0.1f);
        EXPECT_NEAR(phone->k, c.k, 0.001f);
        EXPECT_EQ(phone->position(), (Vec2{c.left, 0}));
    }
}

TEST_F(PhoneTest, nothing_to_press_covers_anything_else) {
    device.phone = true;
    for (Vec2 pixels : {Vec2{1600, 720}, Vec2{2400, 1080}, Vec2{1280, 800}, Vec2{2048, 1536}}) {
        for (float notch : {0.f, 0.05f * pixels.x}) {
            device.safe = {notch, 0, pixels.x - 2 * notch, pixels.y};
            show(pixels);
            phone->quests.set_text("a\nb\nc");
            List members;
            for (int64_t others : {4, 7}) {
                while (int64_t(members.size()) < others) {
                    members.push_back({{"gaea", int64_t(members.size()) + 2}});
                }
                phone->party.set(members, 2, 1);
                Tree::main().update(0);
                Ui::main().lay_out();
                expect_nothing_covered(notch);
            }

            phone->editor.open();
            press("สลับซ้าย–ขวา (ถนัดซ้าย)");
            phone->editor.hide();
            Tree::main().update(0);
            Ui::main().lay_out();
            expect_nothing_covered(notch);
        }
    }
}

TEST_F(PhoneTest, boxes_along_the_upper_edge_make_room_for_each_other) {
    struct Box {
        UpperEdge::Box kind;
        Vec2 size;
        float y;  // as it would like to stand, in the middle
    };
    device.phone = true;
    device.dots_per_inch = 320;  // of 360 units
    for (Vec2 pixels : {Vec2{1280, 720}, Vec2{1600, 720}}) {
        device.screen = pixels;
        show(pixels);
        phone->quests.set_text("a\nb");
        std::vector<Control*> shown;
        for (const Box& box : {Box{UpperEdge::GATE, {250, 56}, 108},
                               {UpperEdge::SCORES, {180, 30}, 78},
                               {UpperEdge::RATES, {200, 20}, 46},
                               {UpperEdge::BUFFS, {93, 42}, 8}}) {
            auto& control = phone->add<Control>();
            control.set_rect({0, 0, box.size.x, box.size.y});
            phone->edge.add(box.kind, control,
                            [y = box.y](Vec2 screen, Vec2 size) { return Vec2{(screen.x - size.x) / 2, y}; });
            shown.push_back(&control);
        }
        Tree::main().update(0);
        Ui::main().lay_out();
        EXPECT_EQ(shown[2]->position().y, pixels.x > 1280 ? 46 : 54)
            << "right below the highest one, if that finds no other place";
        std::vector<Rect> taken{phone->stick.screen_rect()};
        taken.push_back(Rect{pixels.x / 2, pixels.y / 2, 1, 1}.grown(40));  // the own character
        for (const HudPart* part : std::initializer_list<const HudPart*>{
                 &phone->status, &phone->top, &phone->wheel, &phone->toggles, &phone->quests, &phone->minimap}) {
            for (const HudHit& hit : part->hits()) {
                taken.push_back(hit.control->screen_rect());
            }
        }
        for (Control* control : shown) {
            for (const Rect& other : taken) {
                EXPECT_FALSE(control->screen_rect().overlaps(other)) << control->size().x << " at " << pixels.x;
            }
            taken.push_back(control->screen_rect());
        }
        shown[3]->hide();
        Tree::main().update(0);
        EXPECT_EQ(shown[2]->position().y, 46) << "nothing is there any more";
        auto& late = phone->add<Control>();
        late.set_rect({0, 0, 30, 10});
        phone->edge.add(UpperEdge::LAND, late, [](Vec2 screen, Vec2) { return Vec2{screen.x / 2, 46}; });
        EXPECT_EQ(shown[2]->position().y, 46) << "who comes later finds another place";
        EXPECT_FALSE(late.screen_rect().overlaps(shown[2]->screen_rect()));
        late.free();
        // Where there is no room at all, no other box is covered.
        shown[1]->set_size({180, 120});
        Tree::main().update(0);
        EXPECT_FALSE(shown[1]->screen_rect().overlaps(shown[2]->screen_rect()));
    }
}

TEST_F(PhoneTest, a_box_comes_back_when_its_own_place_is_free_again) {
    auto& box = phone->add<Control>();
    auto& other = phone->add<Control>();
    other.set_rect({0, 0, 160, 60});
    box.set_rect({0, 0, 160, 40});
    auto wish = [](Vec2 screen, Vec2) { return Vec2{screen.x / 2 - 80, 50}; };
    phone->edge.add(UpperEdge::RATES, other, wish);
    phone->edge.add(UpperEdge::LAND, box, wish);
    EXPECT_GE(box.position().y, 110);
    other.hide();
    Tree::main().update(0);
    EXPECT_EQ(box.position().y, 50);
    other.show();
    Tree::main().update(0);
    EXPECT_EQ(box.position().y, 50) << "and stays there";
    EXPECT_FALSE(box.screen_rect().overlaps(other.screen_rect()));
}

TEST_F(PhoneTest, handles_cover_no_other_box) {
    device.phone = true;
    device.dots_per_inch = 294;
    for (Vec2 pixels : {Vec2{1280, 720}, Vec2{1600, 720}}) {
        device.screen = pixels;
        show(pixels);
        phone->quests.set_text("a");
        auto& strip = phone->add<Panel>();
        strip.set_size({86, 20});
        Vkh::attach(strip, "strip", "").want = true;
        phone->edge.add(UpperEdge::RATES, strip, [](Vec2 screen, Vec2) { return Vec2{screen.x / 2 - 43, 44}; });
        Tree::main().update(0);
        Ui::main().lay_out();
        std::vector<Rect> boxes = phone->edge.boxes();
        for (size_t i = 0; i < boxes.size(); ++i) {
            for (size_t k = 0; k < i; ++k) {
                EXPECT_FALSE(boxes[i].overlaps(boxes[k])) << pixels.x;
            }
        }
    }
}

TEST_F(PhoneTest, handles_stand_beside_a_box_that_was_written_anew_behind_a_window) {
    show({1280, 720});
    auto& board = phone->add<Panel>();
    board.set_least_size({200, 30});
    Vkh::attach(board, "board", "").want = true;
    phone->edge.add(UpperEdge::SCORES, board, [](Vec2, Vec2) { return Vec2{4, 180}; });
    for (float width : {200.f, 210.f}) {
        phone->hide();
        board.set_least_size({width, 30});
        phone->show();
        Tree::main().update(0);
        Ui::main().lay_out();
        EXPECT_GE(Hand::find("✥")->screen_rect().x, board.screen_rect().right()) << width;
    }
}

TEST_F(PhoneTest, handles_of_the_quests_leave_the_chat_free) {
    device.phone = true;
    device.dots_per_inch = 320;
    for (Vec2 pixels : {Vec2{1280, 720}, Vec2{1600, 720}}) {
        device.screen = pixels;
        show(pixels);
        phone->quests.set_text("a");
        auto& board = phone->add<Control>();
        board.set_rect({0, 0, 250, 36});
        phone->edge.add(UpperEdge::SCORES, board, [](Vec2 screen, Vec2) { return Vec2{screen.x / 2 - 125, 70}; });
        Tree::main().update(0);
        Ui::main().lay_out();
        for (const HudHit& chat : phone->mini_chat.hits()) {
            EXPECT_FALSE(Hand::find("Aa")->screen_rect().overlaps(chat.control->screen_rect())) << pixels.x;
        }
    }
}

TEST_F(PhoneTest, quests_wait_behind_their_tag_where_they_would_cover_the_character) {
    device.phone = true;
    device.dots_per_inch = 294;
    device.screen = {1280, 720};
    show(device.screen);
    phone->quests.set_text("a");
    auto& box = phone->add<Control>();
    box.set_rect({0, 0, 190, 130});
    phone->edge.add(UpperEdge::TRADE, box, [](Vec2 screen, Vec2 size) { return Vec2{(screen.x - size.x) / 2, 46}; });
    List members;
    for (int64_t id = 2; id < 9; ++id) {
        members.push_back({{"gaea", id}});
    }
    auto frame = [] {
        Tree::main().update(0);
        Ui::main().lay_out();
    };
    auto quests_are_open = [this] { return phone->quests.hits().front().control->visible_in_tree(); };
    frame();
    EXPECT_TRUE(quests_are_open());
    phone->party.set(members, 2, 1);
    frame();
    EXPECT_FALSE(quests_are_open());
    auto* tag = static_cast<Button*>(Hand::find("📜 เควส"));
    EXPECT_FALSE(tag->screen_rect().overlaps(Rect{640, 360, 1, 1}.grown(40)));
    phone->party.set({}, 2, 1);
    frame();
    EXPECT_TRUE(quests_are_open()) << "there is room again";
    phone->party.set(members, 2, 1);
    frame();
    tag->press();
    frame();
    EXPECT_TRUE(quests_are_open()) << "who asks for them sees them";
    phone->party.set({}, 2, 1);
    frame();
    phone->party.set(members, 2, 1);
    frame();
    EXPECT_FALSE(quests_are_open()) << "he has asked once";
}

TEST_F(PhoneTest, a_board_waits_behind_its_tag_while_it_would_cover_the_character) {
    device.phone = true;
    device.dots_per_inch = 294;
    for (Vec2 pixels : {Vec2{1280, 720}, Vec2{1600, 720}}) {
        device.screen = pixels;
        show(pixels);
        phone->party.set({{{"gaea", 2}}, {{"gaea", 3}}, {{"gaea", 4}}, {{"gaea", 5}}}, 2, 1);
        auto middle = [](Vec2 screen, Vec2 size) { return Vec2{(screen.x - size.x) / 2, 8}; };
        auto& board = phone->add<Panel>();
        board.set_size({250, 100});
        Vkh::attach(board, "board", "ARENA").want = true;
        phone->edge.add(UpperEdge::SCORES, board, middle);
        auto& other = phone->add<Control>();
        other.set_rect({0, 0, 190, 130});
        phone->edge.add(UpperEdge::TRADE, other, middle);
        auto frame = [] {
            Tree::main().update(0);
            Ui::main().lay_out();
        };
        frame();
        Control* tag = Hand::find("ARENA");
        EXPECT_TRUE(tag && tag->visible_in_tree() && !board.visible()) << pixels.x;
        for (const Rect& box : phone->edge.boxes()) {
            EXPECT_FALSE(box.overlaps(Rect{phone->css.x / 2, phone->css.y / 2, 1, 1}.grown(20))) << pixels.x;
        }
        Vkh::of(board)->is_read = true;
        board.set_size({250, 110});  // he has touched it, and it says more
        frame();
        EXPECT_TRUE(board.visible()) << pixels.x;
        Vkh::of(board)->is_read = false;
        board.set_size({250, 100});
        frame();
        EXPECT_FALSE(board.visible()) << pixels.x;
        other.hide();
        frame();
        EXPECT_TRUE(board.visible()) << "there is room again";
    }
}

TEST_F(PhoneTest, every_text_is_whole_and_large_enough_to_read) {
    constexpr float SMALLEST = 7.5f;  // in the HUD's units, of which a phone has some 400 from top to bottom
    set_default_font(Font::load({{Folder(BUILT_ASSETS).read("fonts/thai.woff2").value_or("")}}), 16);
    device.phone = true;
    for (Vec2 pixels : {Vec2{1600, 720}, Vec2{2400, 1080}, Vec2{1280, 800}, Vec2{2048, 1536}}) {
        device.safe = {0.05f * pixels.x, 0, 0.9f * pixels.x, pixels.y};
        show(pixels);
        Value many{123'456, 234'567};
        phone->status.update_me(
            {{"name", "เจ้าชายน้อยแห่งทุ่ง"}, {"level", 160}, {"hp", many}, {"mp", many}, {"sp", many}, {"cls", 2}});
        phone->minimap.set_info("หมู่บ้านลานโคมลมทอง", 24, 23, "18:05");
        phone->party.set({{{"gaea", 2}, {"name", "เจ้าชายน้อยแห่งทุ่ง"}, {"lv", 160}}}, 2, 1);
        phone->quests.set_text("◆ ก้าวแรกที่ลมทอง  คุยกับ ผู้ใหญ่ทองดี");
        phone->potions.set(0, {}, 999);
        const std::function<void()> openers[]{[] {}, [&] { phone->sheet.open(); }, [&] { phone->editor.open(); }};
        for (const auto& open : openers) {
            open();
            Ui::main().lay_out();
            for (Control* control : phone->all<Control>()) {
                auto* fitting = dynamic_cast<FitText*>(control);
                auto* label = dynamic_cast<Label*>(control);
                if ((fitting || label) && control->visible_in_tree() && !control->shown_text().empty()) {
                    TextLayout text = label ? label->layout() : fitting->fitted();
                    EXPECT_GT(text.size().x, 0);
                    EXPECT_FALSE(text.cut()) << control->shown_text() << " at " << pixels.x;
                    EXPECT_GE(text.options().size, SMALLEST) << control->shown_text() << " at " << pixels.x;
                }
            }
        }
    }
}

TEST_F(PhoneTest, a_long_name_is_cut_and_not_what_is_said_of_it) {
    set_default_font(Font::load({{Folder(BUILT_ASSETS).read("fonts/thai.woff2").value_or("")}}), 16);
    show({1280, 720});
    phone->minimap.set_info("ที่ราบลุ่มแม่น้ำสายยาวสุดขอบฟ้าหลังหมู่บ้านลมทอง", 24, 23, "18:05");
    EXPECT_TRUE(contains(read(phone->minimap), "… 24/23|"));
    phone->quests.set_text("◆ จดหมายที่ปลิวหายไปกับลมหนาวเมื่อคืนก่อนวันงาน  กำจัด หมาป่าจ่าฝูงแห่งป่าตะเกียงเหนือ (3/10)\n◆ สั้น  (1/2)");
    EXPECT_TRUE(contains(read(phone->quests), "…  กำจัด หมาป่าจ่าฝูงแห่งป่าตะเกียงเหนือ (3/10)\n◆ สั้น  (1/2)"));
}

TEST_F(PhoneTest, the_plate_above_a_target_shows_how_much_life_is_left) {
    auto width_of_bar = [this](float life) {
        phone->target.show({.name = "ไก่หัวร้อน", .hp = life, .pixel = {800, 300}});
        Ui::main().lay_out();
        return phone->target.all<PictureBox>().back()->size().x;
    };
    float whole = width_of_bar(1);
    EXPECT_GT(whole, 50);
    EXPECT_FLOAT_EQ(width_of_bar(0.25f), whole / 4);
}

TEST_F(PhoneTest, the_plate_above_a_target_stands_below_the_boards) {
    for (float y : {90.f, 120.f}) {
        auto& board = phone->add<Control>();
        board.set_rect({0, 0, 200, 30});
        phone->edge.add(y < 100 ? UpperEdge::SCORES : UpperEdge::RATES, board,
                        [y](Vec2 screen, Vec2) { return Vec2{screen.x / 2 - 100, y}; });
    }
    for (float y : {180.f, 230.f, 400.f}) {
        phone->target.show({.name = "ไก่หัวร้อน", .hp = 1.f, .pixel = {800, y}, .boxes = phone->edge.boxes()});
        Ui::main().lay_out();
        for (const Rect& box : phone->edge.boxes()) {
            EXPECT_FALSE(phone->target.area().overlaps(box)) << y;
        }
        EXPECT_NEAR(phone->target.screen_rect().centre().x, 800, 2);
    }
    EXPECT_LT(phone->target.screen_rect().bottom(), 400) << "above its head where that is free";
}

TEST_F(PhoneTest, a_finger_beside_a_button_presses_the_nearest) {
    auto at = [&](Vec2 in_slots) { return phone->potions.to_screen() * in_slots; };
    EXPECT_EQ(pressed(at({20, 20})), "potion 0");
    EXPECT_EQ(pressed(at({49, 20})), "potion 0");  // 3 beside it, 5 from the next
    EXPECT_EQ(pressed(at({51, 20})), "potion 1");
    EXPECT_EQ(pressed(at({54.5f, 20})), "potion 1");
    EXPECT_EQ(pressed(at({20, 56})), "");
    EXPECT_EQ(pressed(phone->wheel.to_screen() * Vec2{216, 216}), "attack");
    EXPECT_EQ(pressed(phone->wheel.to_screen() * Vec2{106, 101}), "skill 6") << "round ones have no corners";
    EXPECT_EQ(pressed(phone->status.screen_rect().centre()), "char");
    phone->quests.set_text("a");
    Ui::main().lay_out();
    Rect strip = phone->quests.hits().front().control->screen_rect();
    EXPECT_EQ(pressed(strip.centre()), "quest");
    EXPECT_EQ(pressed({strip.centre().x, strip.bottom() + 2}), "") << "foes stand there";
    phone->potions.hide();
    EXPECT_EQ(pressed(at({20, 20})), "");
}

TEST_F(PhoneTest, shows_the_same_when_the_screen_turns) {
    phone->status.update_me({{"name", "มะลิ"}, {"hp", {0, 0}}, {"mp", {1234567, 2000000}}, {"exp", {1, 3}}, {"cls", 2}});
    phone->wheel.set_page(2);
    phone->wheel.set_skill(12, {});
    phone->toggles.set_run(false);
    phone->toggles.set_flag("pk", true);
    phone->toggles.set_flag("nothing", true);
    phone->top.set_bot(true);
    phone->quests.set_text("a\nb\nc\nd\ne");
    phone->party.set(
        {{{"gaea", 1}, {"name", "self"}}, {{"gaea", 2}, {"name", "b"}, {"lv", 9}}, {{"gaea", 3}, {"name", "c"}}}, 3, 1);
    phone->minimap.set_info("ลานโคม", 3, 4, "18:05");
    phone->add_chat("hello", "chat");
    std::string before = read(*phone);
    for (const char* part : {"0 / 0", "1,234,567 / 2,000,000", "33.33%", "ดาบ", "เดิน", "หยุดบอท", "a\nb\nc", "b|Lv.9",
                             "★ c", "ลานโคม 3/4", "hello"}) {
        EXPECT_TRUE(contains(before, part)) << part << " in " << before;
    }
    EXPECT_FALSE(contains(before, "self"));
    Ui::main().resize({1280, 800});
    Ui::main().lay_out();
    EXPECT_EQ(read(*phone), before);
    EXPECT_EQ(phone->size().x, 760);
}

// The keyboard of a phone changes it too.
TEST_F(PhoneTest, a_new_size_leaves_the_chat_as_it_was) {
    phone->sheet.write_to("ขายดาบ");
    for (bool open : {true, false}) {
        Ui::main().lay_out();
        Ui::main().resize({1280, open ? 800.f : 700.f});
        Ui::main().lay_out();
        EXPECT_EQ(phone->sheet.is_open(), open);
        EXPECT_EQ(phone->sheet.written(), "ขายดาบ");
        phone->sheet.close();
    }
}

TEST_F(PhoneTest, who_writes_on_a_phone_sees_the_newest_lines_above_its_keyboard) {
    device.phone = true;
    device.keyboard = 380;
    show({1280, 720});
    for (int i = 1; i <= 60; ++i) {
        phone->add_chat("line " + std::to_string(i), "chat");
    }
    auto newest_line_ends = [this] {
        Tree::main().end_frame();  // the keyboard comes and goes
        Tree::main().update(0.02);
        Ui::main().lay_out();
        return phone->sheet.all<RichLabel>().back()->screen_rect().bottom();
    };
    phone->sheet.write_to("");
    EXPECT_LT(newest_line_ends(), 340);
    phone->add_chat("line 61", "chat");
    EXPECT_LT(newest_line_ends(), 340);
    EXPECT_GT(newest_line_ends(), 280);
    Ui::main().set_focus(nullptr);
    EXPECT_GT(newest_line_ends(), 660);
}

TEST_F(PhoneTest, keeps_the_last_lines_of_the_chat) {
    for (int i = 1; i <= 201; ++i) {
        phone->add_chat("line " + std::to_string(i), i % 2 ? "chat" : "party");
    }
    EXPECT_TRUE(contains(read(phone->mini_chat), "line 199|line 200|line 201"));
    phone->add_chat("[b]bold[/b]", "party");
    phone->sheet.open();
    EXPECT_TRUE(contains(read(phone->sheet), "|line 3|line 4|"));
    EXPECT_FALSE(contains(read(phone->sheet), "|line 2|"));
    phone->sheet.show_tab("party");
    std::string party = read(phone->sheet);
    EXPECT_FALSE(contains(party, "line 3|"));
    EXPECT_TRUE(contains(party, "line 200|[b]bold[/b]"));
}

TEST_F(PhoneTest, sends_what_was_written_to_the_chosen_channel) {
    phone->sheet.write_to("  ");
    phone->sheet.send();
    EXPECT_TRUE(acts.empty());
    phone->sheet.write_to("hi");
    phone->sheet.send();
    phone->sheet.first<DropDown>()->chosen(1);
    phone->sheet.write_to(" hi ");
    phone->sheet.send();
    phone->sheet.write_to("/w สมชาย hi");
    phone->sheet.send();
    phone->sheet.write_to("@สมชาย hi");
    phone->sheet.send();
    EXPECT_EQ(join(acts, "|"),
              "chat_send_text hi|chat_send_text /p hi|chat_send_text /w สมชาย hi|chat_send_text @สมชาย hi");
}

TEST_F(PhoneTest, a_tab_speaks_to_those_who_are_heard_there) {
    phone->sheet.open();
    std::string sent;
    auto say = [&](const char* tab) {
        phone->sheet.show_tab(tab);
        Ui::main().lay_out();
        acts.clear();
        phone->sheet.write_to("hi");
        phone->sheet.send();
        return acts.back();
    };
    EXPECT_EQ(say("party"), "chat_send_text /p hi");
    EXPECT_EQ(say("whisper"), "chat_send_text /r hi");
    EXPECT_EQ(say("all"), "chat_send_text hi");
    phone->sheet.first<DropDown>()->chosen(5);
    EXPECT_EQ(say("sys"), "chat_send_text /y hi") << "it was chosen by hand";
}

TEST_F(PhoneTest, the_chat_opens_at_the_last_line_and_where_one_was_writing) {
    auto frame = [] {
        Ui::main().lay_out();
        Tree::main().end_frame();
    };
    auto at_end = [&] {
        frame();
        auto* log = static_cast<ScrollArea*>(phone->sheet.find("chat_log"));
        return log->most_offset().y > 0 && log->offset() == log->most_offset();
    };
    auto say = [&](int count) {
        for (int i = 0; i < count; ++i) {
            phone->add_chat("line", i % 2 ? "party" : "chat");
        }
    };
    say(100);
    phone->sheet.open();
    EXPECT_TRUE(at_end());
    phone->sheet.show_tab("party");
    EXPECT_TRUE(at_end());
    phone->sheet.show_tab("all");
    EXPECT_TRUE(at_end());
    say(3);
    EXPECT_TRUE(at_end()) << "it follows";
    phone->sheet.close();
    frame();
    say(30);
    phone->sheet.open();
    EXPECT_TRUE(at_end());

    // The second whisper goes on behind the name.
    for (const char* name : {"@ฝน ", "@ดาวเหนือ "}) {
        phone->sheet.close();
        frame();
        phone->sheet.write_to(name);
        frame();
        Ui::main().take_input({TypedText{"hi"}});
        phone->sheet.send();
        EXPECT_EQ(acts.back(), std::string("chat_send_text ") + name + "hi");
    }
    phone->sheet.write_to("ขาย ");
    phone->sheet.close();
    frame();
    phone->sheet.insert("<ดาบ>");
    frame();
    phone->sheet.send();
    EXPECT_EQ(acts.back(), "chat_send_text ขาย <ดาบ>");
}

TEST_F(PhoneTest, an_open_chat_keeps_the_finger_from_what_it_covers) {
    Vec2 face = phone->status.to_screen() * Vec2{20, 60};
    EXPECT_FALSE(phone->takes_finger(face));
    phone->sheet.open();
    Ui::main().lay_out();
    EXPECT_TRUE(phone->takes_finger(face));
    EXPECT_EQ(pressed(face), "");
    phone->sheet.close();
    EXPECT_EQ(pressed(face), "char");
}

TEST_F(PhoneTest, groups_can_be_moved_scaled_and_mirrored) {
    float right = phone->css.x - phone->wheel.area().right();
    phone->editor.open();
    Ui::main().lay_out();
    EXPECT_EQ(pressed(phone->wheel.screen_rect().centre()), "");
    Vec2 middle = phone->wheel.area().centre();
    for (int i = 0; i < 5; ++i) {
        press("ย่อ");
    }
    EXPECT_NEAR(phone->wheel.area().w, 270 * 0.6f, 0.01f);
    EXPECT_NEAR(phone->wheel.area().centre().x, middle.x, 0.01f);
    EXPECT_TRUE(contains(read(phone->editor), "60%"));
    press("คืนค่ากลุ่มนี้");
    for (int i = 0; i < 5; ++i) {
        press("ขยาย");
    }
    Rect large = phone->wheel.area();
    EXPECT_GE(large.w, 270 * 1.4f);
    EXPECT_TRUE(large.y >= 0 && large.right() <= phone->css.x + 0.01f && large.bottom() <= phone->css.y + 0.01f);
    press("คืนค่ากลุ่มนี้");
    Rect map = phone->minimap.area();
    Vec2 round = phone->minimap.grip().centre();
    drag(phone->to_screen() * round, phone->to_screen() * (round + Vec2{-40, 30}));
    EXPECT_NEAR(phone->minimap.area().x, map.x - 40, 1);
    EXPECT_NEAR(phone->minimap.area().y, map.y + 30, 1);
    press("สลับซ้าย–ขวา (ถนัดซ้าย)");
    EXPECT_NEAR(phone->wheel.area().x, right, 1);
    EXPECT_GT(phone->stick.area().x, phone->css.x / 2);
    press("✓ เสร็จ");
    EXPECT_EQ(acts.back(), "hud_saved");

    show({1600, 720});
    EXPECT_NEAR(phone->wheel.area().x, right, 1);
    EXPECT_EQ(pressed(phone->wheel.to_screen() * Vec2{54, 216}), "attack") << "in the other corner";
}

TEST_F(PhoneTest, a_layout_from_elsewhere_stays_within_its_limits) {
    write_json_file(user_files(), "hud.json", {{"wheel", {{"s", 5}, {"o", 0}}}, {"stick", 7}, {"party", {{"x", 50}}}});
    show({1600, 720});
    EXPECT_NEAR(phone->wheel.scale().x, 1.8f, 0.001f);
    EXPECT_NEAR(phone->wheel.tint().a, 0.3f, 0.001f);
    EXPECT_EQ(phone->stick.area(), (Rect{22, phone->css.y - 144, 124, 124}));
    EXPECT_EQ(phone->party.position().x, 6);

    // From wherever it was put, the menu leads back to the page where that is mended.
    write_json_file(user_files(), "hud.json", {{"top", {{"x", 1e30}, {"y", -500}}}, {"mini", {{"x", -1e9}}}});
    show({1600, 720});
    Rect screen{0, 0, phone->css.x, phone->css.y};
    EXPECT_NEAR(phone->top.area().cut(screen).w, phone->top.area().w, 0.01f);
    EXPECT_NEAR(phone->minimap.area().cut(screen).w, 30, 0.01f);
}

}  // namespace
}  // namespace velkor
