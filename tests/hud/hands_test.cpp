// What the HUD shows of the game, and what fingers, keys and a mouse do there.
#include "../app/on_the_green.h"
#include "../engine/ui/fixture.h"
#include "core/bag.h"
#include "core/quests.h"
#include "core/revive.h"
#include "core/settings.h"
#include "engine/base/prof.h"
#include "engine/scene/stage.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/hand.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/text_field.h"
#include "hud/buff_row.h"
#include "hud/centre_banner.h"
#include "hud/damage_numbers.h"
#include "hud/gate_card.h"
#include "hud/hud_feed.h"
#include "hud/hud_overlay.h"
#include "hud/phone.h"
#include "hud/skill_icon.h"
#include "style/pc_box.h"
#include "style/ui_kit.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/targeting.h"
#include "world/world.h"

#include <map>
#include <set>

namespace velkor {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct HandsTest : Played {
    static void push(InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }

    World& world;
    Phone& phone = *app.phone;
    Finger thumb{push, 0}, other{push, 1};

    HandsTest() : world(enter()) {}
    ~HandsTest() { Prof::on = false; }

    World& enter() {
        app.own_character.write({{"gaea", 7}, {"cls", 2}, {"hp", {9, 9}}, {"mp", {9, 9}}, {"sp", {9, 9}}});
        World& made = play_on_green(app);
        pass(0.2);
        return made;
    }

    // The commands since the last question, without their names of fields: "drug 2 0".
    // Without the polls, which the game sends by the clock.
    std::vector<std::string> commands() {
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "c") == "feed" || text(command, "c") == "dev") {
                continue;
            }
            std::string& line = all.emplace_back();
            for (const auto& [key, value] : as_record(command)) {
                line += (line.empty() ? "" : " ") + value_text(value);
            }
        }
        return all;
    }

    Vec2 stick() const { return phone.stick.centre_on_screen(); }
    float radius() const { return phone.stick.radius_on_screen(); }
    Vec2 joy() const { return world.movement.joy; }
    static constexpr Vec2 GRASS{700, 330};

    // How often the world was tapped meanwhile.
    static int64_t taps(const std::function<void()>& meanwhile) {
        Prof::on = true;
        Prof::t.clear();
        meanwhile();
        Prof::on = false;
        return Prof::t["tap"];
    }
};

// ---- fingers

TEST_F(HandsTest, a_short_touch_is_a_tap) {
    struct Touched {
        const char* what;
        Vec2 moved;
        double seconds;
        int taps;
    };
    for (Touched t : {Touched{"a tap", {5, 5}, 0.3, 1}, {"long", {}, 0.7, 0}, {"a turn", {40, 0}, 0.1, 0}}) {
        EXPECT_EQ(taps([&] {
                      thumb.press(GRASS);
                      thumb.move(t.moved);
                      thumb.move(t.moved * -1);
                      wait(t.seconds);
                      thumb.lift();
                  }),
                  t.taps)
            << t.what;
    }
    EXPECT_EQ(taps([&] {
                  thumb.press(GRASS);
                  push(Touch{.phase = Touch::RELEASE, .position = GRASS, .cancelled = true});
              }),
              0)
        << "the system took the finger";
}

// As the board of a war does when somebody asks something.
TEST_F(HandsTest, a_box_that_comes_under_a_tapping_finger_opens_nothing) {
    int opened = 0;
    auto& overlay = phone.add<HudOverlay>(phone);
    auto& board = overlay.add(UiKit::btn("อันดับ", [&opened] { ++opened; }, BoxKind::BTN, 14, 40));
    board.set_rect({0, 0, 200, 100});
    auto put_at = [&](Vec2 place) { board.set_position((place - phone.position()) / phone.k - Vec2{100, 50}); };
    auto tap = [&](Vec2 place) {
        thumb.press(place);
        pass(0.05);
        thumb.lift();
        pass(0.45);
    };
    put_at(GRASS + Vec2{0, 250});
    tap(GRASS);
    put_at(GRASS);
    pass(0.05);
    tap(GRASS);
    EXPECT_EQ(opened, 0);
    tap(GRASS);
    EXPECT_EQ(opened, 1) << "he sees it";

    put_at(GRASS + Vec2{0, 250});
    tap(GRASS + Vec2{0, 120});
    tap(GRASS + Vec2{0, 170});
    EXPECT_EQ(opened, 2) << "it has stood beside the finger all along";
}

TEST_F(HandsTest, a_double_tap_switches_once_and_strikes_twice) {
    std::map<std::string, int> heard;
    phone.act.disconnect_all();
    phone.act.connect(world.life, [&](const std::string& action, const Value&) { ++heard[action]; });
    for (const HudPart* part :
         std::initializer_list<const HudPart*>{&phone.toggles, &phone.top, &phone.wheel, &phone.potions}) {
        for (const HudHit& hit : part->hits()) {
            heard.clear();
            for (int tap = 0; tap < 2; ++tap) {
                thumb.press(hit.control->screen_rect().centre());
                pass(0.1);
                thumb.lift();
            }
            bool is_switch = std::set<std::string>{"veh", "pk", "peace", "run", "bot"}.contains(hit.action);
            EXPECT_EQ(heard[hit.action], is_switch ? 1 : 2) << hit.action;
            pass(0.5);
        }
    }
}

TEST_F(HandsTest, a_finger_keeps_the_part_that_it_began_with) {
    float yaw = world.camera.cam_yaw;
    bool run = world.movement.run;
    int64_t tapped = taps([&] {
        for (const HudHit& hit : phone.toggles.hits()) {
            if (hit.action == "run") {
                thumb.press(hit.control->screen_rect().centre());
            }
        }
        thumb.move({-300, -200});
        thumb.lift();
    });
    pass(0.5);
    EXPECT_NE(world.movement.run, run);
    EXPECT_EQ(tapped, 0);
    EXPECT_EQ(world.camera.cam_yaw, yaw) << "the finger came from a button";

    thumb.press(stick());
    thumb.move(Vec2{2, 0} * radius());
    EXPECT_NEAR(joy().x, 1, 1e-3f);
    other.press(stick() + Vec2{0, 0.9f} * radius());
    other.move({60, 0});
    EXPECT_NEAR(joy().x, 1, 1e-3f) << "the second one turns the camera";
    pass(0.5);
    EXPECT_LT(world.camera.cam_yaw, yaw);
    other.lift();
    EXPECT_NEAR(joy().x, 1, 1e-3f);
    thumb.lift();
    EXPECT_EQ(joy(), Vec2{});
}

TEST_F(HandsTest, two_fingers_zoom) {
    float& away = world.camera.cam_dist;
    float before = away;
    auto spread = [&](float from, float to) {
        thumb.press(GRASS);
        other.press(GRASS + Vec2{from, 0});
        other.move({to - from, 0});
        thumb.lift();
        other.lift();
        return std::exchange(away, before) / before;
    };
    EXPECT_NEAR(spread(100, 110), 100.f / 110, 1e-3f);
    EXPECT_NEAR(spread(100, 150), 0.8f, 1e-3f);
    EXPECT_NEAR(spread(200, 100), 1.25f, 1e-3f);
    EXPECT_NEAR(spread(8, 100), 1, 1e-3f) << "too close to measure";
}

TEST_F(HandsTest, a_stick_that_was_let_go_under_a_window_stands_still) {
    const std::function<void()> OPENERS[]{[&] { phone.act("menu_sheet", nullptr); },
                                          [&] { app.winl.confirm("?", {{"!", [] {}}}); }, [&] { app.revive.die(); },
                                          [&] { phone.editor.open(); }, [&] { phone.sheet.open(); }};
    for (const auto& open : OPENERS) {
        EXPECT_EQ(taps([&] {
                      thumb.press(stick());
                      thumb.move({radius(), 0});
                      EXPECT_GT(joy().x, 0.9f);
                      open();
                      wait(0.1);
                      thumb.lift();
                  }),
                  0);
        EXPECT_EQ(joy(), Vec2{});
        app.winl.close();
        app.revive.hide();
        phone.editor.close();
        phone.sheet.close();
        wait(0.1);
    }
}

TEST_F(HandsTest, what_others_close_takes_the_next_tap_with_it_and_the_own_way_back_does_not) {
    std::string pressed;
    Life life;
    phone.act.connect(life, [&](const std::string& action, const Value&) { pressed += action + " "; });
    Vec2 potion = phone.potions.hits().front().control->screen_rect().centre();
    auto tap_after = [&](double seconds) {
        pass(seconds);
        thumb.press(potion);
        thumb.lift();
        return std::exchange(pressed, "");
    };
    take(R"({"t":"tradeFb","ans":0,"name":"ดาว"})");
    tap_after(1);
    pass(0.5);
    take(R"({"t":"tradeCancel","why":1})");
    EXPECT_EQ(tap_after(0.2), "") << "he meant the bag that lay there";
    EXPECT_EQ(tap_after(0.2), "potion ");

    app.winl.confirm("?", {{"!", [] {}}});
    pass(1);
    push(Signal::BACK);
    app.winl.go_back();
    EXPECT_EQ(tap_after(0.2), "potion ");
}

TEST_F(HandsTest, beside_a_question_of_somebody_else_everything_goes_on) {
    thumb.press(stick());
    thumb.move({radius(), 0});
    for (const char* question :
         {R"({"t":"partyInvite","name":"ฝน"})", R"({"t":"conftAsk","name":"ฝน"})", R"({"t":"tradeAsk","name":"ฝน"})",
          R"({"t":"clubAsk","master":"ฝน","club":"ว่าวลม"})", R"({"t":"friendLure","name":"ฝน"})"}) {
        take(question);
    }
    pass(0.1);
    EXPECT_GT(joy().x, 0.9f) << "a finger that was there before";
    thumb.lift();
    EXPECT_EQ(joy(), Vec2{});
    EXPECT_EQ(taps([&] {
                  thumb.press(GRASS);
                  thumb.lift();
              }),
              1);
    EXPECT_FALSE(app.winl.is_open());

    const Control* card = Hand::find("request");
    ASSERT_TRUE(card);
    EXPECT_EQ(taps([&] {
                  thumb.press(card->screen_rect().position() + Vec2{40, 20});
                  thumb.lift();
              }),
              0);
    for (Vec2 screen : {Vec2{1600, 720}, {1280, 720}, {1024, 768}}) {
        Ui::main().resize(screen);
        pass(0.1);
        Rect place = card->screen_rect().moved(-phone.position());
        Rect covered{place.x / phone.k, place.y / phone.k, place.w / phone.k, place.h / phone.k};
        EXPECT_TRUE(Rect(0, 0, phone.css.x, phone.css.y).contains(covered.position())) << screen.x;
        for (const Rect& part : phone.fixed_areas()) {
            EXPECT_FALSE(part.overlaps(covered)) << screen.x << ": " << part.x << " " << part.y;
        }
    }
    phone.sheet.open();
    pass(0.2);
    for (const char* what : {"chat_line", "ส่ง"}) {
        EXPECT_FALSE(Hand::find(what)->screen_rect().overlaps(card->screen_rect())) << what;
    }
}

TEST_F(HandsTest, whoever_has_just_turned_run_fought_or_written_answers_by_one_press) {
    const std::pair<const char*, std::function<void()>> BUSY[]{
        {"turned the camera",
         [&] {
             for (int turn = 0; turn < 2; ++turn) {
                 thumb.press(GRASS);
                 thumb.move({60, 0});
                 pass(0.1);
                 thumb.lift();
             }
         }},
        {"run",
         [&] {
             thumb.press(stick());
             thumb.move({radius(), 0});
             pass(0.5);
             thumb.lift();
         }},
        {"fought",
         [&] {
             Vec2 attack = phone.wheel.hits().front().control->screen_rect().centre();
             for (int blow = 0; blow < 4; ++blow) {
                 other.press(attack);
                 pass(0.1);
                 other.lift();
             }
         }},
        {"written",
         [&] {
             phone.sheet.write_to("");
             pass(0.5);
             push(TypedText{"หวัดดี"});
             push(KeyPress{.key = Key::ENTER});
             phone.sheet.close();
         }},
    };
    for (const auto& [what, act] : BUSY) {
        act();
        take(R"({"t":"partyInvite","name":")" + std::string(what) + R"("})");
        pass(0.4);
        commands();
        for (const KitButton* button : Hand::find("request")->all<KitButton>()) {
            if (button->kind() == BoxKind::MAIN) {
                thumb.press(button->screen_rect().centre());
                break;
            }
        }
        pass(0.05);
        thumb.lift();
        pass(0.05);
        EXPECT_THAT(commands(), Contains(HasSubstr("party"))) << what;
        EXPECT_FALSE(Hand::find("request")) << what;
    }
}

TEST_F(HandsTest, the_stick_steers_as_soon_as_a_window_is_gone) {
    take(R"({"t":"tradeFb","ans":0,"name":"ดาว"})");
    pass(1);
    ASSERT_TRUE(app.winl.is_open());
    take(R"({"t":"tradeCancel","why":1})");
    pass(0.02);
    thumb.press(stick());
    thumb.move({radius(), 0});
    EXPECT_GT(joy().x, 0.9f) << "the other one has ended the trade";
    thumb.lift();
}

TEST_F(HandsTest, who_has_to_answer_soon_still_sees_his_buttons) {
    for (Vec2 screen : {Vec2{1600, 720}, {1280, 720}, {2340, 1080}, {1536, 1152}}) {
        Ui::main().resize(screen);
        app.winl.request({.question = {"match", {Asker::GAME, "1"}, 20},
                          .title = "⏳ ข้อความ",
                          .accept = {"ออก", [] {}},
                          .refuse = {"อยู่ต่อ", [] {}},
                          .about = "จะออกจากสนามเลยไหม ทุกคนในทีมกำลังรอคำตอบของคุณอยู่"});
        pass(0.1);
        Rect place = Hand::find("request")->screen_rect().moved(-phone.position());
        Rect covered{place.x / phone.k, place.y / phone.k, place.w / phone.k, place.h / phone.k};
        for (const Rect& part : phone.areas({&phone.top, &phone.wheel, &phone.potions, &phone.toggles})) {
            EXPECT_FALSE(part.overlaps(covered)) << screen.x << ": " << part.x << " " << part.y;
        }
        EXPECT_FALSE(phone.stick.area().overlaps(covered)) << screen.x;
        app.winl.leave_world();
    }
}

TEST_F(HandsTest, a_question_moves_no_board_and_hides_no_way_back_to_life) {
    for (Vec2 screen : {Vec2{1600, 720}, {1280, 720}, {2340, 1080}}) {
        Ui::main().resize(screen);
        auto& board = phone.add<Column>();
        board.set_least_size({230, 60});
        phone.edge.add(UpperEdge::SCORES, board, [](Vec2 room, Vec2 size) { return Vec2{(room.x - size.x) / 2, 50}; });
        pass(0.1);
        Rect place = board.screen_rect();
        take(R"({"t":"partyInvite","name":"ฝน"})");
        pass(0.1);
        EXPECT_EQ(board.screen_rect(), place) << screen.x;
        app.revive.die();
        pass(0.1);
        Control* title = Hand::find("ตัวละครของคุณเสียชีวิต");
        ASSERT_TRUE(title);
        EXPECT_FALSE(Hand::find("request")->screen_rect().overlaps(title->screen_rect())) << screen.x;
        app.revive.hide();
        app.winl.leave_world();
        board.free();
    }
}

TEST_F(HandsTest, what_is_told_hides_neither_a_question_nor_what_a_window_says) {
    take(R"({"t":"tradeFb","ans":0,"name":"ดาว"})");
    for (Vec2 screen : {Vec2{1600, 720}, {2340, 1080}, {1536, 1152}}) {
        Ui::main().resize(screen);
        take(R"({"t":"partyInvite","name":"ฝน"})");
        app.notices.toast("ฟ้าใส ออนไลน์แล้ว");
        pass(0.1);
        auto at = [](std::string_view name) { return Hand::find(name)->screen_rect(); };
        EXPECT_GE(at("toast").y + 0.1f, at("request").bottom()) << screen.x;
        EXPECT_LE(at("toast").bottom(), at("trade theirs").y) << screen.x;
    }
    FakeDevice device;
    device.phone = true;
    device.keyboard = 400;
    auto& field = app.screens.hud->add<TextField>();
    field.set_rect({100, 900, 400, 40});
    field.grab_focus();
    pass(0.5);
    EXPECT_LT(phone.screen_rect().y, 0) << "it makes way for the keyboard";
    const Control* toast = Hand::find("toast");
    ASSERT_TRUE(toast) << "it isn't above the screen";
    EXPECT_GE(toast->screen_rect().y + 0.1f, Hand::find("request")->screen_rect().bottom());
}

TEST_F(HandsTest, nobody_asks_over_the_way_out_of_a_map) {
    for (Vec2 screen : {Vec2{1600, 720}, {1280, 720}}) {
        Ui::main().resize(screen);
        app.gate_card.show({{"id", 1}, {"dests", {{{"mid", 2}, {"sid", 0}}}}});
        pass(0.1);
        take(R"({"t":"partyInvite","name":"ฝน"})");
        pass(0.1);
        auto at = [](const char* name) { return static_cast<Control*>(Ui::main().root().find(name))->screen_rect(); };
        EXPECT_FALSE(at("request").overlaps(at("gate_card"))) << screen.x;
        app.winl.leave_world();
    }
}

TEST_F(HandsTest, large_words_make_room_for_a_question) {
    auto at = [](std::string_view name) { return Hand::find(name)->screen_rect(); };
    app.part<CentreBanner>().show_now("VICTORY", "ทีมของเราชนะ!", {1, 1, 1});
    pass(0.1);
    for (const char* question :
         {R"({"t":"partyInvite","name":"ฝน"})", R"({"t":"partyInvite","name":"ฝน ฟ้า ดาว เมฆ"})"}) {
        take(question);
        pass(0.1);
        EXPECT_GT(at("VICTORY").y, at("request").bottom());
    }
}

TEST_F(HandsTest, the_way_back_closes_one_thing_at_a_time) {
    auto back = [&] {
        engine::App::BackRequest request;
        program.back_requested(request);
        wait(0.1);
        return request.taken;
    };
    EXPECT_FALSE(back()) << "nothing is open";
    take(R"({"t":"partyInvite","name":"ฝน"})");
    EXPECT_TRUE(back()) << "nobody leaves the game by a finger that was quicker than the question";
    EXPECT_FALSE(app.winl.asks());
    phone.sheet.open();
    phone.sheet.first<DropDown>()->open();
    wait(0.1);
    EXPECT_TRUE(back());
    EXPECT_FALSE(phone.sheet.first<DropDown>()->is_open());
    EXPECT_TRUE(phone.sheet.is_open()) << "only its list of channels was closed";
    EXPECT_TRUE(back());
    EXPECT_FALSE(phone.sheet.is_open());

    phone.act("menu", "HUDEDIT");
    EXPECT_TRUE(phone.editor.is_open());
    push(KeyPress{.key = Key::ESCAPE});
    EXPECT_FALSE(phone.editor.is_open());
    EXPECT_EQ(toast(), "บันทึกตำแหน่งปุ่มแล้ว");
}

// ---- mouse and keyboard

TEST_F(HandsTest, a_mouse_taps_turns_and_zooms_where_nothing_lies_over_the_world) {
    float& away = world.camera.cam_dist;
    auto click = [](MouseButton button, Vec2 place) {
        push(MouseClick{.button = button, .position = place});
        push(MouseClick{.button = button, .pressed = false, .position = place});
    };
    auto zoomed = [&](MouseButton wheel) {
        float before = away;
        click(wheel, GRASS);
        return std::exchange(away, before) / before;
    };
    EXPECT_EQ(taps([&] { click(MouseButton::LEFT, GRASS); }), 1);
    EXPECT_NEAR(zoomed(MouseButton::WHEEL_UP), 0.9f, 1e-3f);
    EXPECT_NEAR(zoomed(MouseButton::WHEEL_DOWN), 1.1f, 1e-3f);
    float yaw = world.camera.cam_yaw;
    push(MouseClick{.button = MouseButton::RIGHT, .position = GRASS});
    push(MouseMotion{.position = GRASS + Vec2{50, 0}, .moved = {50, 0}, .held = bit(MouseButton::RIGHT)});
    push(MouseClick{.button = MouseButton::RIGHT, .pressed = false, .position = GRASS + Vec2{50, 0}});
    pass(0.5);
    EXPECT_LT(world.camera.cam_yaw, yaw);
    EXPECT_EQ(taps([&] {
                  push(MouseClick{.button = MouseButton::RIGHT, .position = GRASS});
                  click(MouseButton::LEFT, GRASS);
                  push(MouseClick{.button = MouseButton::RIGHT, .pressed = false, .position = GRASS});
              }),
              1)
        << "while the other button turns the camera";

    phone.sheet.open();
    wait(0.1);
    EXPECT_EQ(taps([&] { click(MouseButton::LEFT, GRASS); }), 0) << "the chat lies there";
    EXPECT_EQ(zoomed(MouseButton::WHEEL_UP), 1);
    phone.sheet.close();

    float before_card = away;
    app.gate_card.show({{"id", 1}, {"dests", {{{"mid", 2}, {"sid", 0}}}}});
    wait(0.1);
    Vec2 beside_its_button = Hand::find("gate_card")->screen_rect().position() + Vec2{8, 8};
    EXPECT_EQ(taps([&] { click(MouseButton::LEFT, beside_its_button); }), 0);
    click(MouseButton::WHEEL_UP, beside_its_button);
    EXPECT_EQ(away, before_card);
}

TEST_F(HandsTest, a_mouse_holds_the_stick_like_a_finger) {
    Vec2 right = stick() + Vec2{radius(), 0};
    EXPECT_EQ(
        taps([&] {
            push(MouseClick{.button = MouseButton::LEFT, .position = right});
            EXPECT_GT(joy().x, 0.9f);
            push(MouseMotion{.position = right + Vec2{0, 900}, .moved = {0, 900}, .held = bit(MouseButton::LEFT)});
            EXPECT_GT(joy().y, 0.9f);
            push(MouseClick{.button = MouseButton::LEFT, .pressed = false, .position = GRASS});
        }),
        0)
        << "nobody runs to the ground behind it";
    EXPECT_EQ(joy(), Vec2{});
}

TEST_F(HandsTest, a_click_on_a_player_opens_his_menu_and_presses_nothing_there) {
    world.on_event({{"t", "pc"}, {"gaea", 8}, {"id", 5}, {"name", "ฝน"}, {"cls", 1}, {"pos", {10, 0, 0}}});
    Actor& other = *world.actors.pcs.find(8);
    world.signals.pc_tapped(other);
    wait(0.1);
    Rect button = Hand::find("เพิ่มเพื่อน")->screen_rect().grown(-5);
    app.winl.close();
    Vec2 pixel;
    for (float x = -80; x < 80 && !button.contains(pixel); x += 2) {
        for (float z = -80; z < 80 && !button.contains(pixel); z += 2) {
            other.snap({x, 0, z});
            pixel = world.camera.project({x, other.height / 2, z}).value_or(Vec2{});
        }
    }
    ASSERT_TRUE(button.contains(pixel)) << "nobody can stand where the button will be";
    pass(0.4);
    commands();
    push(MouseClick{.button = MouseButton::LEFT, .position = pixel});
    wait(0.1);
    push(MouseClick{.button = MouseButton::LEFT, .pressed = false, .position = pixel});
    EXPECT_TRUE(app.winl.is_open());
    EXPECT_THAT(commands(), IsEmpty());
}

TEST_F(HandsTest, letters_steer_unless_they_are_written) {
    push(KeyPress{.key = Key::W});
    EXPECT_EQ(world.host.steering_keys(), (Vec2{0, -1}));
    phone.sheet.write_to("");
    wait(0.1);
    EXPECT_EQ(world.host.steering_keys(), Vec2{});
    phone.sheet.close();
    EXPECT_EQ(world.host.steering_keys(), (Vec2{0, -1}));
    push(KeyPress{.key = Key::W, .pressed = false});
    EXPECT_EQ(world.host.steering_keys(), Vec2{});
}

// ---- buttons

TEST_F(HandsTest, potion_slots_use_what_lies_in_the_bag) {
    take(R"({"t":"inven","list":[{"x":4,"y":1,"id":[1,18],"n":2},{"x":0,"y":0,"id":[1,18],"n":3}]})");
    take(R"({"t":"aqFb","slot":0,"act":1,"item":[1,18]})");
    auto faded = [&] { return phone.potions.first<PcBox>()->tint().a < 0.5f; };
    EXPECT_FALSE(faded());
    phone.act("potion", 0);
    phone.act("potion", 1);
    EXPECT_THAT(commands(), ElementsAre("drug 4 1")) << "the first one in the bag";
    EXPECT_EQ(toast(), "ช่องด่วนว่าง — ตั้งได้จากกระเป๋า (แตะยา > ตั้งเป็นปุ่มด่วน)");
    take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[1,19],"n":3}]})");
    take(R"({"t":"aqFb","slot":1,"act":1,"item":[1,19]})");
    phone.act("potion", 1);
    EXPECT_EQ(toast(), "น้ำแดงขวดใหญ่: ต้องการเลเวล 10");
    take(R"({"t":"inven","list":[]})");
    EXPECT_TRUE(faded());
    phone.act("potion", 0);
    EXPECT_THAT(toast(), HasSubstr(": ไม่มีในกระเป๋า"));
    phone.act("pick", nullptr);
    EXPECT_EQ(toast(), "ไม่มีของให้เก็บแถวนี้");
    EXPECT_THAT(commands(), IsEmpty());
}

TEST_F(HandsTest, skills_lie_on_four_pages) {
    // Passive ones say their names when they are pressed.
    take(R"({"t":"skills","list":[[2,0,0],[7,0,0]]})");
    take(R"({"t":"skillq","slot":0,"skill":[2,0]})");
    take(R"({"t":"skillq","slot":39,"skill":[7,0]})");
    auto pressed = [&](int button) {
        take_lines();
        phone.act("skill", button);
        return take_lines();
    };
    EXPECT_THAT(pressed(0), ElementsAre(HasSubstr("แขนเหล็ก")));
    EXPECT_THAT(pressed(9), IsEmpty());
    for (int page = 1; page < 4; ++page) {
        phone.act("page", nullptr);
    }
    EXPECT_THAT(pressed(9), ElementsAre(HasSubstr("เพลงดาบไขว้")));

    pressed(0);
    EXPECT_EQ(toast(), "ไม่มีเป้าหมายในระยะ");
    world.on_event({{"t", "crow"}, {"gid", 3}, {"cid", {0, 1}}, {"pos", {10, 0, 0}}});
    pressed(1);
    EXPECT_FALSE(world.targeting.auto_attack);
    pressed(0);
    EXPECT_TRUE(world.targeting.auto_attack) << "without a skill, the first button strikes";
    pass(0.2);
    EXPECT_TRUE(phone.target.visible());
    world.on_event({{"t", "crow"}, {"gid", 4}, {"cid", {0, 1}}, {"pos", {200, 0, 0}}});
    world.targeting.set_target(world.actors.crows.find(4));
    world.targeting.auto_attack = false;
    pressed(0);
    EXPECT_EQ(world.targeting.target->id, 3) << "the other one was left far behind";
    world.targeting.target->kill();
    pass(0.2);
    EXPECT_FALSE(phone.target.visible());

    phone.act("page", nullptr);
    EXPECT_THAT(pressed(0), ElementsAre(HasSubstr("แขนเหล็ก"))) << "after the last comes the first";
}

TEST_F(HandsTest, a_vehicle_is_announced_before_it_is_mounted) {
    phone.act("veh", nullptr);
    EXPECT_THAT(toast(), HasSubstr("ไม่ได้สวมใส่ยานพาหนะ"));
    take(R"({"t":"myputon","slot":13,"id":[20,1]})");
    commands();
    phone.act("veh", nullptr);
    EXPECT_THAT(commands(), ElementsAre("getVehicle 20 1"));
    wait(0.8);
    EXPECT_THAT(commands(), ElementsAre("vehicle true"));
    wait(5);
    EXPECT_THAT(commands(), ElementsAre("getVehicle 20 1", "vehicle true")) << "once more, and no more";
    phone.act("veh", nullptr);
    EXPECT_THAT(commands(), ElementsAre("vehicle true")) << "it is known by now";
    wait(5);
    commands();
    phone.act("veh", nullptr);
    phone.act("veh", nullptr);
    wait(5);
    EXPECT_THAT(commands(), ElementsAre("vehicle true", "getVehicle 20 1", "vehicle true"))
        << "an impatient thumb doubles nothing";
    take(R"({"t":"vehicleUnget","gaea":8})");
    phone.act("veh", nullptr);
    EXPECT_THAT(commands(), ElementsAre("vehicle true")) << "it was another one's that was taken off";
    wait(5);
    commands();
    take(R"({"t":"vehicleUnget","self":true})");
    phone.act("veh", nullptr);
    EXPECT_THAT(commands(), ElementsAre("getVehicle 20 1"));
}

TEST_F(HandsTest, the_menu_changes_the_picture_and_leads_out) {
    float& scale = Stage::main().view.render_scale;
    scale = 0.55f;
    for (float next : {0.6f, 0.75f, 0.85f, 1.f, 0.6f}) {
        phone.act("menu", "GFX");
        EXPECT_FLOAT_EQ(scale, next);
    }
    phone.act("menu", "CHANNEL");
    EXPECT_EQ(app.screens.shown(), Screen::LOGIN);
    EXPECT_EQ(app.screens.status(), "เลือกแชนแนลแล้วเข้าสู่ระบบใหม่");
    commands();
    phone.act("potion", 0);
    phone.act("veh", nullptr);
    EXPECT_THAT(commands(), IsEmpty()) << "there is no world";
}

// ---- what it shows

TEST_F(HandsTest, hits_rise_as_numbers) {
    DamageNumbers& numbers = app.hud_feed.numbers();
    auto shown = [&](const Floating& what) {
        size_t before = numbers.live();
        numbers.add({}, what);
        return numbers.live() > before;
    };
    for (const Floating& what : {Floating{.kind = FloatKind::MISS},
                                 {.kind = FloatKind::MISS, .words = "มึนงง"},
                                 {.kind = FloatKind::IN, .amount = 87},
                                 {.kind = FloatKind::HEAL, .amount = 120},
                                 {.kind = FloatKind::OUT, .amount = 245, .critical = true},
                                 {.kind = FloatKind::OTHER, .amount = 3}}) {
        EXPECT_TRUE(shown(what)) << int(what.kind) << what.words;
    }
    EXPECT_FALSE(shown({.kind = FloatKind::OUT, .amount = -2}));
    auto fill = [&](FloatKind kind) {
        while (shown({.kind = kind, .amount = 1})) {
        }
        return numbers.live();
    };
    EXPECT_EQ(fill(FloatKind::OTHER), 15);
    EXPECT_FALSE(shown({.kind = FloatKind::MISS}));
    EXPECT_EQ(fill(FloatKind::IN), 41);
    pass(1.3);
    EXPECT_EQ(numbers.live(), 0);
    world.signals.floated({}, {.kind = FloatKind::IN, .amount = 5});
    EXPECT_EQ(numbers.live(), 1);
}

TEST_F(HandsTest, the_name_of_the_target_hides_no_number) {
    take(R"({"t":"crow","gid":4,"cid":[0,1],"pos":[20,0,0],"hp":30})");
    Actor& wolf = *world.actors.crows.find(4);
    Vec3 head = wolf.position() + Vec3{0, wolf.height, 0};
    const DamageNumbers& numbers = app.hud_feed.numbers();
    world.targeting.set_target(&wolf);
    pass(0.2);
    ASSERT_TRUE(phone.target.visible_in_tree());
    ASSERT_TRUE(numbers.foot(head));
    float upper_edge = (phone.target.screen_rect().y - phone.screen_rect().y) / phone.k;
    EXPECT_NEAR(numbers.foot(head)->y, upper_edge, 0.5f);
    world.targeting.set_target(nullptr);
    pass(0.2);
    EXPECT_GT(numbers.foot(head)->y, upper_edge + 10);
}

TEST_F(HandsTest, it_follows_the_game) {
    EXPECT_EQ(phone.minimap.view().world, &world);
    take(R"({"t":"questProg","qid":1})");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("◆ หมอนใบใหม่ของป้าไหม"));
    app.hud_feed.set_guide(1, "อีก 3 นาที");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("🧭 อีก 3 นาที\n▶ หมอนใบใหม่ของป้าไหม"));

    app.hud_feed.set_guide({}, "");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("\n◆ หมอนใบใหม่ของป้าไหม"));

    set(app.settings.stg, "dist", 123);
    app.settings.cfg_apply();
    EXPECT_EQ(world.options.draw_dist, 123);

    Value gate{{"id", 1}, {"dests", {{{"mid", 2}, {"sid", 0}}}}};
    world.signals.gate_enter(gate);
    EXPECT_TRUE(Hand::find("gate_card"));
    world.signals.gate_leave();
    EXPECT_FALSE(Hand::find("gate_card"));
    world.signals.gate_enter(gate);
    app.now.left();
    EXPECT_FALSE(Hand::find("gate_card"));
}

TEST_F(HandsTest, faces_and_skills_are_cut_from_their_place_on_the_sheet) {
    take(R"({"t":"skills","list":[[7,0,0]]})");
    const List& place = list(at(tables().record("data/skills.json"), "7,0"), "i");
    Picture skill = skill_icon(phone.atlas, "7,0");
    ASSERT_TRUE(skill);
    float step = phone.atlas.sheet("ui/skillicon/" + std::string(as_text(place[0])) + ".webp").size.x * 35 / 512;
    EXPECT_NEAR(skill.region.x, float(as_integer(place[1])) * step, 0.1f);
    EXPECT_NEAR(skill.region.y, float(as_integer(place[2])) * step, 0.1f);

    phone.status.update_me({{"cls", 1}, {"face", 10}, {"hair", 3}, {"hairColor", 31744}});
    std::vector<PictureBox*> portrait = phone.status.all<PictureBox>();
    Picture face = portrait[0]->picture();
    ASSERT_TRUE(face);
    EXPECT_EQ(face.region.position(), (Vec2{2 * face.region.w, face.region.h})) << "eight in a row";
    EXPECT_EQ(portrait[1]->picture().region.position(), (Vec2{3 * face.region.w, 0})) << "the hair lies over it";
    EXPECT_EQ(portrait[1]->tint(), (Color{1, 0, 0}));
}

TEST_F(HandsTest, what_holds_on_the_character_stands_beside_its_status) {
    auto& row = *phone.first<BuffRow>();
    EXPECT_FALSE(row.visible());
    take(R"({"t":"skillhold","id":7,"skill":[999,1],"slot":0})");
    take(R"({"t":"skillhold","id":7,"skill":[999,2],"slot":1})");
    EXPECT_TRUE(row.visible());
    EXPECT_EQ(row.size().x, 62);
    pass(0.1);
    EXPECT_EQ(row.position(), (Vec2{phone.status.area().right() + 8, phone.status.area().y + 2}));
    take(R"({"t":"skillholdRs","id":7,"reset":[false,true]})");
    EXPECT_EQ(row.size().x, 31);
    pass(10.2);
    EXPECT_FALSE(row.visible());
    EXPECT_LT(row.index(), phone.sheet.index()) << "the open chat lies over it";
}

}  // namespace
}  // namespace velkor
