#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/folder.h"
#include "engine/os/fake_device.h"
#include "engine/tree/tree.h"
#include "engine/ui/hand.h"
#include "engine/ui/switch.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <gtest/gtest.h>

#include <set>

namespace velkor {
namespace {

struct TestWindow final : GameWindow {
    explicit TestWindow(std::string own_name) : own_name(std::move(own_name)) {}
    std::string_view name() const override { return own_name; }
    Heading heading() const override { return {"หน้าต่าง " + own_name, "3 ชิ้น", money}; }
    void build(Column& body) override {
        ++built;
        body.add(UiKit::label("เนื้อหา"));
    }
    void closed() override { ++closings; }
    float most_width() const override { return widest; }

    std::string own_name;
    std::optional<int64_t> money;
    float widest = 820;
    int built = 0, closings = 0;
};

struct WindowsTest : testing::Test {
    FakeDevice device;
    Phone* phone = nullptr;
    WinLayer winl;
    TestWindow bag{"bag"}, shop{"shop"};
    std::string heard;  // what was chosen, in order

    WindowsTest() {
        set_user_folder(testing::TempDir() + "windows_test");
        static const std::string BYTES = Folder(BUILT_ASSETS).read("fonts/thai.woff2").value_or("");
        set_default_font(Font::load({{BYTES}}), 16);
        Tree::main().clear();
        Ui::main().resize({1600, 720});
        phone = &Ui::main().root().add<Phone>();
        phone->setup();
        winl.build(Ui::main().root(), *phone);
        frame();
    }
    ~WindowsTest() { Tree::main().clear(); }

    static void frame(double length = 1.0 / 60) {
        step_clock(length);
        Timers::main().run();
        Tree::main().update(length);
        Ui::main().lay_out();
        Tree::main().end_frame();
    }
    static void tap(Vec2 pixel) {
        Ui::main().take_input({Touch{.phase = Touch::PRESS, .position = pixel}, now()});
        Ui::main().take_input({Touch{.phase = Touch::RELEASE, .position = pixel}, now()});
    }
    static void tap(std::string_view what) {
        Ui::main().lay_out();
        Control* there = Hand::find(what);
        ASSERT_TRUE(there) << what << " isn't there:\n" << Hand::screen_text();
        Vec2 place = there->screen_rect().centre();
        for (int frames = 30; !Ui::main().is_meant(place, now()) && frames > 0; --frames) {
            frame();
        }
        tap(place);
    }
    static bool see(std::string_view what) {
        return std::ranges::any_of(Ui::main().root().all<Control>(), [what](const Control* control) {
            return control->visible_in_tree() && control->shown_text() == what;
        });
    }
    DialogButton choice_button(std::string label) {
        return {label, [this, label] { heard += label + " "; }};
    }
    Prompts::Choice choice(std::string label) {
        return {label, [this, label] { heard += label + " "; }};
    }
};

TEST_F(WindowsTest, one_is_open_at_a_time_and_the_hud_makes_room) {
    EXPECT_FALSE(winl.is_open());
    winl.open(bag);
    EXPECT_TRUE(winl.is_open());
    EXPECT_FALSE(phone->visible());
    winl.open(shop);
    EXPECT_FALSE(see("หน้าต่าง bag"));
    EXPECT_EQ(bag.closings, 0);  // the player went on to another one
    tap("close");
    EXPECT_EQ(shop.closings, 1);
    EXPECT_FALSE(winl.is_open());
    EXPECT_TRUE(phone->visible());
    winl.close();
    EXPECT_EQ(shop.closings, 1);
}

TEST_F(WindowsTest, a_touch_beside_it_closes_it_and_one_inside_does_not) {
    winl.open(bag);
    frame();
    frame(0.4);
    tap({800, 600});
    EXPECT_TRUE(winl.is_open());
    tap({20, 300});
    EXPECT_FALSE(winl.is_open());
}

TEST_F(WindowsTest, stands_on_the_right_beside_a_notch) {
    struct Case {
        Vec2 pixels;
        float notch, widest, width;
    };
    for (const Case& c : {Case{{1600, 720}, 0, 820, 820}, Case{{1600, 720}, 0, 760, 760},
                          Case{{1280, 800}, 0, 820, 748}, Case{{2400, 1080}, 120, 820, 820}}) {
        device.phone = true;
        device.screen = c.pixels;
        device.safe = {c.notch, 0, c.pixels.x - c.notch, c.pixels.y};
        Ui::main().resize(c.pixels);
        bag.widest = c.widest;
        winl.open(bag);
        Ui::main().lay_out();
        Rect box = Hand::find("window")->screen_rect();
        EXPECT_NEAR(box.w / phone->k, c.width, 0.6f);
        EXPECT_NEAR(box.right(), c.pixels.x - 6 * phone->k, 1);
        EXPECT_GE(box.x, c.notch);
        EXPECT_EQ(Ui::main().at({1, 1}), Hand::find("veil"));
    }
}

TEST_F(WindowsTest, many_changes_draw_the_open_window_once) {
    winl.open(bag);
    winl.confirm("แน่ใจ?", {});
    winl.soon(bag);
    winl.soon(bag);
    winl.soon(shop);
    EXPECT_EQ(bag.built, 1);
    frame();
    EXPECT_EQ(bag.built, 2);
    EXPECT_EQ(shop.built, 0);
    EXPECT_TRUE(see("แน่ใจ?"));

    winl.soon(bag, 0.15);
    frame();
    EXPECT_EQ(bag.built, 2);
    frame(0.2);
    EXPECT_EQ(bag.built, 3);

    winl.soon(bag);
    winl.redraw_soon();
    winl.open(shop);
    frame();
    EXPECT_EQ(bag.built, 3);
    EXPECT_EQ(shop.built, 2);
    winl.redraw_soon();
    winl.close();
    frame();
    EXPECT_EQ(shop.built, 2);
}

TEST_F(WindowsTest, a_new_question_takes_the_place_of_the_last) {
    winl.confirm("ข้อแรก", {choice("a")});
    tap({30, 30});
    winl.confirm("ข้อสอง", {choice("b"), {"next", [this] { winl.confirm("ข้อสาม", {choice("c")}); }}});
    EXPECT_TRUE(winl.is_open());
    EXPECT_TRUE(phone->visible());
    EXPECT_FALSE(see("ข้อแรก"));
    tap({30, 30});
    EXPECT_TRUE(see("ข้อสอง"));
    tap("next");
    EXPECT_TRUE(see("ข้อสาม"));
    tap("c");
    EXPECT_EQ(heard, "c ");
    EXPECT_FALSE(winl.is_open());
    winl.confirm("ข้อสี่", {choice("d")});
    tap("ยกเลิก");
    EXPECT_EQ(heard, "c ");
    EXPECT_FALSE(winl.is_open());
}

TEST_F(WindowsTest, what_no_finger_has_opened_takes_no_place_and_no_tap) {
    auto pass = [this](double length) {
        for (double end = now() + length; now() < end; frame()) {
            winl.tick();
        }
    };
    tap({30, 30});
    winl.confirm("ขายดาบ?", {choice("ขาย")});
    Ui::main().lay_out();
    Vec2 place = Hand::find("ขาย")->screen_rect().centre();
    pass(0.5);
    winl.confirm("เลือกหมวดที่จะล้าง", {choice("ล้าง")});
    tap(place);
    pass(0.3);
    tap(place);
    EXPECT_EQ(heard, "") << "meant for the question that lay there";
    pass(0.5);
    tap(place);
    EXPECT_EQ(heard, "ล้าง ");
    pass(0.5);
    tap(place);
    EXPECT_EQ(heard, "ล้าง ขาย ");

    winl.open(bag);
    pass(0.5);
    winl.confirm("แน่ใจ?", {choice("yes")});
    winl.open_when_free(shop);
    pass(1);
    EXPECT_EQ(winl.cur(), &bag) << "something is being asked there";
    winl.end_question();
    pass(0.1);
    EXPECT_EQ(winl.cur(), &shop);
    tap(Hand::find("close")->screen_rect().centre());
    EXPECT_EQ(winl.cur(), &shop);

    winl.open_when_free(bag);
    winl.leave(bag);
    winl.close();
    pass(0.1);
    EXPECT_FALSE(winl.is_open()) << "it had ended before it could come";
    phone->sheet.write_to("หวัดดี");
    winl.open_when_free(bag);
    pass(1);
    EXPECT_FALSE(winl.is_open()) << "one writes";
    phone->sheet.close();
    pass(0.1);
    EXPECT_EQ(winl.cur(), &bag);
}

TEST_F(WindowsTest, a_long_list_of_choices_scrolls_and_can_always_be_left) {
    std::vector<Prompts::Choice> many;
    for (int i = 0; i < 30; ++i) {
        many.push_back(choice("ทางที่ " + std::to_string(i)));
    }
    winl.confirm("[b]" + std::string(400, 'x') + "[/b]", std::move(many));
    Ui::main().lay_out();
    Rect way_out = Hand::find("ยกเลิก")->screen_rect();
    EXPECT_LT(way_out.bottom(), 720);
    tap("ยกเลิก");
    EXPECT_FALSE(winl.is_open());
}

struct RequestsTest : WindowsTest {
    static constexpr double AWAKE = 0.8;

    RequestsTest() {
        winl.requests().is_blocked = [this](const Asker& asker) { return blocked.contains(asker.name); };
    }
    // What is chosen names who asked: "yes ฝน".
    void ask(const std::string& kind, const Asker& asker, bool is_to_the_last = false) {
        winl.request({.question = {kind, asker, Question::SOON},
                      .title = kind + " " + asker.name,
                      .accept = choice("yes " + asker.name),
                      .refuse = choice("no " + asker.name),
                      .is_to_the_last = is_to_the_last});
    }
    static void pass(double seconds) {
        frame();
        frame(seconds);
        frame();
    }
    using WindowsTest::tap;
    static void tap(std::string_view what) {
        Ui::main().lay_out();
        tap(Hand::find(what)->screen_rect().centre());
    }
    std::string take_heard() { return std::exchange(heard, ""); }

    Asker fon{Asker::PLAYER, "ฝน"}, dao{Asker::PLAYER, "ดาว"}, match{Asker::GAME, "1"};
    std::set<std::string> blocked;
};

TEST_F(RequestsTest, take_nothing_away_and_no_tap_that_was_meant_for_something_else) {
    winl.open(bag);
    winl.confirm("ทำลายไอเทม?", {choice("destroy")});
    ask("party", dao);
    ask("duel", fon);
    EXPECT_TRUE(see("duel ฝน") && !see("party ดาว")) << "the newest one lies on top";
    tap("yes ฝน");
    EXPECT_EQ(take_heard(), "") << "it has just come";
    pass(AWAKE);
    tap("yes ฝน");
    EXPECT_EQ(take_heard(), "yes ฝน ");
    EXPECT_TRUE(see("party ดาว"));
    EXPECT_TRUE(winl.go_back());
    EXPECT_FALSE(see("party ดาว"));
    EXPECT_TRUE(see("ทำลายไอเทม?"));
    winl.close();
    EXPECT_EQ(take_heard(), "") << "who closes it says nothing";
    ask("party", dao);
    EXPECT_TRUE(winl.asks() && !winl.is_open());
    pass(21);
    EXPECT_EQ(take_heard(), "no ดาว ") << "who doesn't answer refuses";
}

TEST_F(RequestsTest, what_the_game_asks_comes_first_and_has_no_way_out_but_its_answers) {
    auto call = [this](const std::string& number, double seconds) {
        winl.request({.question = {"match", {Asker::GAME, number}, seconds},
                      .title = "match " + number,
                      .accept = choice("ready " + number),
                      .refuse = choice("not ready " + number),
                      .too_late = choice("late " + number).act});
    };
    call("1", 10);
    call("2", 5);
    ask("party", fon);
    EXPECT_TRUE(see("match 2") && !see("match 1") && !see("party ฝน"));
    pass(AWAKE);
    EXPECT_FALSE(winl.go_back());
    tap("not ready 2");
    EXPECT_TRUE(see("match 1"));
    pass(10);
    EXPECT_EQ(take_heard(), "not ready 2 late 1 ");
    EXPECT_TRUE(see("party ฝน"));
    pass(10);
    EXPECT_EQ(take_heard(), "no ฝน ");
}

TEST_F(RequestsTest, what_nobody_has_seen_is_not_refused_in_his_name) {
    winl.request(
        {.question = {"match", match, 30}, .title = "match", .accept = choice("ready"), .refuse = choice("not ready")});
    ask("party", fon);
    pass(25);
    EXPECT_EQ(take_heard(), "");
    pass(5);
    EXPECT_EQ(take_heard(), "not ready ");
}

TEST_F(RequestsTest, who_asks_thirty_times_asks_once_and_hides_nobody) {
    ask("party", fon);
    ask("duel", dao);
    for (int i = 0; i < 30; ++i) {
        ask("party", fon);
        pass(0.1);
        EXPECT_TRUE(see("duel ดาว"));
    }
    tap("yes ดาว");
    pass(AWAKE);
    Vec2 finger = Hand::find("yes ฝน")->screen_rect().centre();
    tap(finger);
    EXPECT_EQ(take_heard(), "yes ดาว yes ฝน ");
    EXPECT_FALSE(winl.asks());
    frame();
    EXPECT_FALSE(Ui::main().is_meant(finger, now())) << "the second of two quick taps isn't meant for what lies below";
    pass(0.5);
    EXPECT_FALSE(Ui::main().at(finger));
}

TEST_F(RequestsTest, who_was_refused_twice_within_a_minute_isnt_heard_nor_who_is_blocked) {
    ask("friend", dao);
    pass(AWAKE);
    tap("no ดาว");
    ask("friend", dao);
    EXPECT_TRUE(see("friend ดาว")) << "he was only told to wait";
    winl.take_back("friend");
    take_heard();
    for (const char* kind : {"friend", "party", "duel"}) {
        ask(kind, fon);
    }
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(winl.asks());
        pass(AWAKE);
        tap("no ฝน");
    }
    EXPECT_FALSE(winl.asks()) << "nor what he had asked besides";
    EXPECT_EQ(take_heard(), "no ฝน no ฝน no ฝน ");
    ask("trade", fon);
    EXPECT_EQ(take_heard(), "no ฝน ");
    EXPECT_FALSE(winl.asks());
    ask("trade", dao);
    EXPECT_TRUE(see("trade ดาว")) << "all others are";
    winl.take_back("trade");
    pass(60);
    ask("trade", fon);
    EXPECT_TRUE(see("trade ฝน"));
    winl.take_back("trade", fon);
    blocked.insert("ฝน");
    ask("trade", fon);
    EXPECT_EQ(take_heard(), "no ฝน ");
}

TEST_F(RequestsTest, an_answer_that_names_nobody_is_to_the_last_question) {
    ask("club", fon, true);
    pass(AWAKE);
    ask("club", dao, true);
    EXPECT_FALSE(see("club ฝน"));
    tap("yes ดาว");
    EXPECT_EQ(take_heard(), "") << "the finger meant the other club";
    blocked.insert("ฝน");
    ask("club", fon, true);
    EXPECT_EQ(take_heard(), "no ฝน ");
    EXPECT_FALSE(winl.asks()) << "no answer would reach the other one any more";
}

// Somebody may change his offer, or a price, while the finger is on its way.
TEST_F(RequestsTest, cover_nothing_that_a_window_says) {
    bag.money = 1234567;
    for (Vec2 screen : {Vec2{1600, 720}, {2340, 1080}, {1536, 1152}}) {
        Ui::main().resize(screen);
        for (const Asker& asker : {fon, match}) {
            // He opens it while the question stands there.
            ask("party", asker);
            winl.tick();
            winl.open(bag);
            for (int i = 0; i < 2; ++i) {
                winl.tick();
                frame();
            }
            auto at = [](std::string_view name) { return Hand::find(name)->screen_rect(); };
            Rect card = at("request");
            EXPECT_TRUE(card.x >= 0 && card.y >= 0 && card.right() <= screen.x) << screen.x;
            for (const char* part : {"bag", "close", "💰 1,234,567"}) {
                EXPECT_FALSE(card.overlaps(at(part))) << part << " " << screen.x;
            }
            winl.confirm("ทำลายไอเทม?", {choice("destroy")});
            frame();
            winl.tick();
            EXPECT_FALSE(at("request").overlaps(at("destroy")));
            EXPECT_FALSE(at("request").overlaps(at("ทำลายไอเทม?")));
            winl.leave_world();
            frame();
        }
    }
}

TEST_F(RequestsTest, one_press_answers_while_messages_build_the_window_anew) {
    winl.open(bag);
    ask("party", fon);
    for (int frames = 0; frames < 60; ++frames) {
        winl.tick();
        frame();
    }
    winl.redraw();
    winl.tick();
    frame();
    winl.tick();
    tap("yes ฝน");
    EXPECT_EQ(take_heard(), "yes ฝน ");
}

TEST_F(RequestsTest, what_is_only_to_be_read_waits_until_nothing_else_is_open) {
    winl.request(
        {.question = {"notice", {Asker::GAME, "1"}, 600}, .title = "ประกาศ", .accept = {"ปิด"}, .about = "ลมแรง"});
    winl.tick();
    EXPECT_TRUE(see("ลมแรง"));
    ask("party", fon);
    EXPECT_TRUE(see("party ฝน") && !see("ลมแรง"));
    winl.open(bag);
    winl.take_back("party");
    winl.tick();
    EXPECT_FALSE(see("ลมแรง"));
    pass(AWAKE);
    EXPECT_TRUE(winl.go_back());
    EXPECT_FALSE(winl.cur());
    winl.tick();
    EXPECT_TRUE(see("ลมแรง"));
    pass(AWAKE);
    EXPECT_TRUE(winl.go_back());
    EXPECT_FALSE(winl.asks());
}

TEST_F(RequestsTest, outlive_the_map_and_come_anew_on_the_next_one) {
    Control& hud = Ui::main().root();
    ask("party", fon);
    pass(AWAKE);
    hud.hide();
    pass(3);
    hud.show();
    tap("yes ฝน");
    EXPECT_EQ(take_heard(), "yes ฝน ");
    ask("party", dao);
    winl.leave_world();
    pass(30);
    EXPECT_EQ(take_heard(), "");
}

TEST_F(WindowsTest, dialogs_lie_above_each_other_and_give_back_what_was_below) {
    int points = 50, built = 0;
    Ref<Dialog> dialog = &winl.dialog({.name = "points",
                                       .title = "แต้ม",
                                       .build =
                                           [&](Column& body) {
                                               ++built;
                                               body.add(UiKit::label("เหลือ " + std::to_string(points)));
                                               auto& field = body.add<TextField>();
                                               field.name = "note";
                                           },
                                       .buttons = {{"stay", [&] { return true; }}, choice_button("done")}});
    tap("note");
    Ui::main().take_input({TypedText{"สวัสดี"}});
    points = 49;
    dialog->soon();
    dialog->soon();
    frame();
    EXPECT_EQ(built, 2);
    EXPECT_TRUE(see("เหลือ 49") && see("สวัสดี"));
    tap("stay");
    EXPECT_TRUE(dialog);
    tap("note");
    winl.confirm("แน่ใจ?", {choice("yes")});
    EXPECT_FALSE(Ui::main().typing()) << "nobody writes below it";
    EXPECT_TRUE(winl.go_back());
    EXPECT_FALSE(see("แน่ใจ?"));
    EXPECT_TRUE(dialog);
    winl.dialog({.name = "points", .title = "แต้มใหม่"});
    EXPECT_FALSE(dialog);
    tap("ยกเลิก");
    EXPECT_FALSE(winl.is_open());
}

TEST_F(WindowsTest, flows_get_answers_or_none) {
    std::string told;
    Life asker;
    auto ask = [&] {
        asker.start([](WinLayer& layer, std::string& out) -> Task<> {
            std::optional<size_t> row =
                co_await layer.pick("เลือก", {{.title = "ดาบ"}, {.title = "โล่", .can = false}, {.title = "ธนู"}});
            if (!row) {
                out += "none ";
                co_return;
            }
            std::optional<int64_t> price = co_await layer.number("ราคา", {.offers = {500, 1000}});
            bool sure = price && co_await layer.sure("ขาย?", "ขาย");
            out += format("%d %d %d ", int(*row), int(price.value_or(-1)), sure);
        }(winl, told));
    };
    auto press = [&](std::string_view what) {
        tap(what);
        frame();
        frame();
    };
    ask();
    press("โล่");
    press("ธนู");
    press("1,000");
    press("ตกลง");
    press("ขาย");
    EXPECT_EQ(told, "2 1000 1 ");
    ask();
    press("ยกเลิก");
    EXPECT_EQ(told, "2 1000 1 none ");
    // Another window, another matter.
    ask();
    winl.open(bag);
    frame();
    EXPECT_EQ(told, "2 1000 1 none none ");
    ask();
    asker.cut();
    EXPECT_FALSE(see("เลือก"));
}

// A phone of 360 units with its keyboard up: the number, the offers and both buttons are seen.
TEST_F(WindowsTest, what_is_written_stays_above_the_keyboard) {
    device.phone = true;
    device.screen = {1280, 720};
    device.dots_per_inch = 320;
    Ui::main().resize({1280, 720});
    winl.num_ask("ฝากเงินเข้าตู้เก็บของ", 1234567, [](int64_t) {});
    device.keyboard = 380;
    for (int i = 0; i < 3; ++i) {
        winl.tick();
        frame();
    }
    for (const char* what : {"ทั้งหมด (1,234,567)", "ตกลง", "ยกเลิก", "ฝากเงินเข้าตู้เก็บของ"}) {
        Rect rect = Hand::find(what)->screen_rect();
        EXPECT_GE(rect.y, 0) << what;
        EXPECT_LE(rect.bottom(), 340) << what;
    }
    Vec2 yes = Hand::find("ตกลง")->screen_rect().centre();
    winl.top_dialog()->rebuild();
    winl.tick();
    Ui::main().lay_out();
    EXPECT_EQ(Hand::find("ตกลง")->screen_rect().centre(), yes) << "messages build it anew";
}

TEST_F(RequestsTest, cover_no_button_while_one_writes_a_number) {
    device.phone = true;
    device.screen = {1280, 720};
    device.dots_per_inch = 320;
    Ui::main().resize({1280, 720});
    winl.open(bag);
    const std::string SHORT = "ราคาต่อชิ้น";
    for (const std::string& title : {SHORT, std::string("ใส่ราคาต่อชิ้นของดาบเหล็กกล้าแห่งขุนเขา")}) {
        device.keyboard = 0;
        winl.num_ask(title, 20, [](int64_t) {});
        device.keyboard = 380;
        ask("trade", fon);
        for (int i = 0; i < 3; ++i) {
            winl.tick();
            frame();
        }
        ASSERT_TRUE(winl.requests().card());
        EXPECT_TRUE(see("trade ฝน"));
        EXPECT_EQ(see("yes ฝน"), title == SHORT) << "else only who asks";
        for (const char* what : {"ตกลง", "ทั้งหมด (20)"}) {
            EXPECT_FALSE(winl.requests().card()->screen_rect().overlaps(Hand::find(what)->screen_rect())) << what;
        }
        winl.end_question();
        winl.take_back("trade");
    }
}

TEST_F(WindowsTest, a_field_far_down_comes_into_view_with_the_keyboard) {
    device.phone = true;
    device.screen = {1280, 720};
    device.dots_per_inch = 320;
    Ui::main().resize({1280, 720});
    auto add_lines = [](Column& body) {
        body.add<Space>().set_least_size({0, 160});
        body.add<TextField>().name = "notice";
    };
    winl.dialog({.name = "club", .title = "คลับ", .build = add_lines, .way_out = ""});
    frame();
    tap("notice");
    device.keyboard = 380;
    for (int i = 0; i < 3; ++i) {
        winl.tick();
        frame();
    }
    EXPECT_LE(Hand::find("notice")->screen_rect().bottom(), 340);
}

TEST_F(WindowsTest, what_was_said_last_is_read_while_one_answers) {
    device.phone = true;
    device.screen = {1280, 720};
    device.dots_per_inch = 320;
    Ui::main().resize({1280, 720});
    auto add_lines = [](Column& body) {
        for (int i = 1; i <= 30; ++i) {
            body.add(UiKit::label(format("line %d.", i)));
        }
    };
    winl.dialog({.name = "talk",
                 .build = add_lines,
                 .head = [](Column& head) { head.add(UiKit::btn("room")); },
                 .foot = [](Column& foot) { foot.add<TextField>().name = "answer"; },
                 .way_out = "",
                 .newest_last = true});
    frame();
    EXPECT_TRUE(Hand::find("room"));
    tap("answer");
    device.keyboard = 380;
    for (int i = 0; i < 3; ++i) {
        winl.tick();
        frame();
    }
    Rect answer = Hand::find("answer")->screen_rect();
    EXPECT_LE(answer.bottom(), 340);
    for (const char* line : {"line 28.", "line 30."}) {
        const Control* said = Hand::find(line);
        ASSERT_TRUE(said) << line;
        EXPECT_GE(said->screen_rect().y, 0) << line;
        EXPECT_LE(said->screen_rect().bottom(), answer.y) << line;
    }
    device.keyboard = 0;
    for (int i = 0; i < 3; ++i) {
        winl.tick();
        frame();
    }
    EXPECT_TRUE(Hand::find("room")) << "with room again";
}

TEST_F(WindowsTest, buttons_sleep_until_their_deed_has_ended) {
    Event<> answered;
    int sent = 0;
    struct Box final : GameWindow {
        std::string_view name() const override { return "box"; }
        Heading heading() const override { return {"กล่อง"}; }
        void build(Column& body) override { body.add(deeds.btn("รับ", "take 7", take)); }
        std::function<Task<>()> take;
    } box;
    auto take = [](Event<>& done, int& count) -> Task<> {
        ++count;
        co_await done;
    };
    box.take = [&] { return take(answered, sent); };
    winl.open(box);
    tap("รับ");
    tap("รับ");
    winl.redraw();
    tap("รับ");
    EXPECT_EQ(sent, 1);
    answered();
    tap("รับ");
    EXPECT_EQ(sent, 2);
}

TEST_F(WindowsTest, long_lists_make_only_what_is_seen) {
    struct Long final : GameWindow {
        std::string_view name() const override { return "long"; }
        Heading heading() const override { return {"ยาว"}; }
        void build(Column& body) override {
            add_long_list(add_scroll_body(body), "rows", 400, 50, [](Column& to, int i) {
                add_list_row(to, std::to_string(i), {.title = "แถว " + std::to_string(i)});
            });
        }
    } list;
    winl.open(list);
    frame();
    frame();
    EXPECT_TRUE(see("แถว 0") && see("แถว 6"));
    EXPECT_FALSE(see("แถว 30"));
    Ui::main().root().first<ScrollArea>()->scroll_to_end();
    frame();
    frame();
    EXPECT_TRUE(see("แถว 399"));
    EXPECT_FALSE(see("แถว 0"));
    EXPECT_LT(Ui::main().root().all<KitButton>().size() + Ui::main().root().all<Label>().size(), 60u);
}

TEST_F(WindowsTest, what_shows_follows_the_messages) {
    int dialogs_built = 0;
    winl.open(bag);
    winl.dialog({.name = "list", .build = [&](Column&) { ++dialogs_built; }});
    auto built = [&] { return std::pair(std::exchange(bag.built, 0), std::exchange(dialogs_built, 0)); };
    auto hear_for = [&](int frames) {
        built();
        for (int i = 0; i < frames; ++i) {
            winl.follow();
            winl.follow();
            frame();
        }
        return built();
    };
    EXPECT_EQ(hear_for(1), std::pair(1, 1));
    EXPECT_EQ(hear_for(70), std::pair(2, 2)) << "twice a second";
    Ui::main().take_input({Touch{.phase = Touch::PRESS, .position = {800, 300}}, now()});
    EXPECT_EQ(hear_for(70), std::pair(0, 0)) << "never under a finger";
    Ui::main().take_input({Touch{.phase = Touch::RELEASE, .position = {800, 300}}, now()});
    frame();
    EXPECT_EQ(built(), std::pair(1, 1));
}

TEST_F(WindowsTest, asks_for_a_number) {
    int64_t told = 0;
    auto typed = [&](std::string text) {
        told = -1;
        winl.num_ask("ฝากเงิน", 1234567, [&](int64_t n) { told = n; });
        Ui::main().lay_out();
        Ui::main().take_input({TypedText{std::move(text)}});
        tap("ตกลง");
        EXPECT_FALSE(winl.is_open());
        return told;
    };
    EXPECT_EQ(typed("1,200"), 1200);
    for (const char* none : {"", "0", "-5", "abc"}) {
        EXPECT_EQ(typed(none), -1) << none;
    }
    winl.num_ask("ฝากเงิน", 1234567, [&](int64_t n) { told = n; });
    Ui::main().lay_out();
    Ui::main().take_input({TypedText{"12345678"}});
    tap("ตกลง");
    frame();
    EXPECT_TRUE(see("มีแค่ 1,234,567"));
    EXPECT_EQ(told, -1) << "the question stays, with what was typed";
    Ui::main().take_input({KeyPress{.key = Key::BACKSPACE}});
    Ui::main().take_input({KeyPress{.key = Key::ENTER}});
    EXPECT_EQ(told, 1234567);

    winl.num_ask("ฝากเงิน", 1234567, [&](int64_t n) { told = n; });
    tap("ครึ่ง (617,283)");
    winl.follow();
    frame(1);
    tap("ตกลง");
    EXPECT_EQ(told, 617283);

    winl.num_ask("จำนวน", 9, [&](int64_t) { winl.confirm("แน่ใจ?", {{"ยืนยัน", [] {}}}); });
    Ui::main().lay_out();
    Ui::main().take_input({TypedText{"3"}});
    Ui::main().take_input({KeyPress{.key = Key::ENTER}});
    EXPECT_TRUE(see("แน่ใจ?"));
}

TEST_F(WindowsTest, the_hud_shows_no_buttons_for_what_cannot_be_done) {
    auto shown = [this] {
        std::string all;
        for (const HudPart* part : {static_cast<HudPart*>(&phone->top), static_cast<HudPart*>(&phone->toggles)}) {
            for (const HudHit& hit : part->hits()) {
                all += hit.control->visible() ? hit.action + " " : "";
            }
        }
        return all;
    };
    EXPECT_EQ(shown(), "bot menu menu menu menu_sheet veh pk peace target pick run ");
    phone->can = [](std::string_view action, const Value&) {
        return action != "bot" && action != "menu" && action != "peace";
    };
    phone->rebuild();
    EXPECT_EQ(shown(), "menu_sheet veh pk target pick run ");
}

TEST_F(WindowsTest, numbers_in_a_table_are_never_cut_off) {
    auto& form = Ui::main().root().add<Column>();
    form.set_rect({0, 0, 300, 200});
    add_table(form, {{"ชื่อ"}, {"ดาเมจ", 40, TextAlign::RIGHT}}, {{"นักดาบผู้ยิ่งใหญ่ที่สุดในลมทอง", "4,294,967,295"}});
    Ui::main().lay_out();
    auto* damage = dynamic_cast<Label*>(Hand::find("4,294,967,295"));
    ASSERT_TRUE(damage);
    EXPECT_FALSE(damage->layout().cut());
    EXPECT_LE(damage->screen_rect().right(), 300);
}

TEST_F(WindowsTest, forms_tell_what_was_chosen) {
    auto& form = Ui::main().root().add<Column>();
    form.set_rect({0, 0, 600, 600});
    std::vector<std::string> told;
    add_choice(form, "ธีม", {"หนึ่ง", "สอง"}, 7, [&](int i) { told.push_back("choice " + std::to_string(i)); });
    add_tabs(form, {{"gen", "ทั่วไป"}, {"hunt", "ล่า"}}, "gen", [&](const std::string& key) { told.push_back(key); });
    add_switch(form, "เสียง", true, [&](bool on) { told.push_back(on ? "on" : "off"); });
    auto on = [](std::string_view what) { return dynamic_cast<KitButton*>(Hand::find(what))->kind() == BoxKind::ON; };
    EXPECT_FALSE(on("หนึ่ง") || on("สอง"));
    tap("หนึ่ง");
    tap("สอง");
    EXPECT_TRUE(on("สอง") && !on("หนึ่ง") && on("ทั่วไป"));
    tap("ล่า");
    form.first<Switch>()->press();
    tap("เสียง");
    EXPECT_EQ(told, (std::vector<std::string>{"choice 0", "choice 1", "hunt", "off", "on"}));
    // Out of a damaged file.
    add_slider(form, "เพลง", {0, 100, 5}, 1e300, [](double v) { return std::to_string(int(v)) + "%"; }, [](double) {});
    EXPECT_TRUE(Hand::find("100%"));
}

}  // namespace
}  // namespace velkor
