#include "engine/os/window.h"
#include "engine/base/time.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <string_view>

namespace engine {
namespace {

using Events = std::vector<InputEvent>;

class WindowTest : public testing::Test {
protected:
    void SetUp() override {
        window = Window::open({.size = {800, 400}, .headless = true});
        ASSERT_TRUE(window);
        window->poll(events);
    }
    // What the system's queue makes of an event.
    const Events& after(SDL_Event event) {
        SDL_PushEvent(&event);
        window->poll(events);
        return events;
    }
    static SDL_Event finger(uint32_t type, int64_t id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.touchId = 1;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        return event;
    }

    std::unique_ptr<Window> window;
    Events events;
};

std::string_view gl_version() {
    using GetString = const unsigned char* (*)(unsigned);
    auto get = GetString(SDL_GL_GetProcAddress("glGetString"));
    const unsigned char* text = get ? get(0x1F02) : nullptr;
    return text ? reinterpret_cast<const char*>(text) : "";
}

TEST_F(WindowTest, has_a_context_and_gets_a_new_one_when_it_is_lost) {
    EXPECT_TRUE(gl_version().starts_with("OpenGL ES 3")) << gl_version();
    SDL_GLContext old = SDL_GL_GetCurrentContext();
    EXPECT_TRUE(old);
    window->lose_context();
    window->poll(events);
    ASSERT_EQ(events.size(), 1);
    EXPECT_TRUE(events[0].is(Signal::CONTEXT_LOST));
    EXPECT_TRUE(gl_version().starts_with("OpenGL ES 3"));
    window->swap();
}

TEST_F(WindowTest, opens_again_after_it_was_closed) {
    window.reset();
    window = Window::open({.size = {640, 360}, .headless = true});
    ASSERT_TRUE(window);
    EXPECT_EQ(window->size(), (Vec2{640, 360}));
    EXPECT_TRUE(gl_version().starts_with("OpenGL ES 3"));
}

TEST_F(WindowTest, headless_takes_any_size) {
    EXPECT_TRUE(window->headless());
    window->resize({1280, 800});
    EXPECT_EQ(window->size(), (Vec2{1280, 800}));
    window->poll(events);
    ASSERT_EQ(events.size(), 1);
    ASSERT_TRUE(events[0].as<Resized>());
    EXPECT_EQ(events[0].as<Resized>()->size, (Vec2{1280, 800}));
}

TEST_F(WindowTest, numbers_fingers_from_zero_and_reuses_the_lowest) {
    auto touch = [&](uint32_t type, int64_t id, float x) {
        return *after(finger(type, id, x, 0.5f)).at(0).as<Touch>();
    };
    EXPECT_EQ(touch(SDL_FINGERDOWN, 701, 0.25f).finger, 0);
    EXPECT_EQ(touch(SDL_FINGERDOWN, 702, 0.5f).finger, 1);
    Touch drag = touch(SDL_FINGERMOTION, 701, 0.5f);
    EXPECT_EQ(drag.phase, Touch::DRAG);
    EXPECT_EQ(drag.position, (Vec2{400, 200}));
    EXPECT_EQ(drag.moved, (Vec2{200, 0}));
    EXPECT_EQ(touch(SDL_FINGERUP, 701, 0.5f).phase, Touch::RELEASE);
    EXPECT_EQ(touch(SDL_FINGERDOWN, 703, 0.5f).finger, 0);

    // The system takes both fingers away, and says so only once they are gone.
    SDL_Event away{};
    away.type = SDL_APP_DIDENTERBACKGROUND;
    after(away);
    ASSERT_EQ(events.size(), 3);
    EXPECT_TRUE(events[0].as<Touch>()->cancelled);
    EXPECT_EQ(events[1].as<Touch>()->finger, 1);
    EXPECT_TRUE(events[2].is(Signal::BACKGROUND));
    EXPECT_TRUE(after(finger(SDL_FINGERUP, 702, 0, 0)).empty());
}

// A call takes the finger off the glass just before it takes the screen, and that presses nothing.
TEST_F(WindowTest, a_finger_that_the_system_lifts_did_not_press) {
    SDL_Event focus{}, call{};
    focus.type = SDL_WINDOWEVENT;
    focus.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    call.type = SDL_APP_WILLENTERBACKGROUND;
    for (const SDL_Event& taken : {focus, call}) {
        after(finger(SDL_FINGERDOWN, 1, 0.5f, 0.5f));
        after(finger(SDL_FINGERDOWN, 2, 0.5f, 0.5f));
        SDL_Event up = finger(SDL_FINGERUP, 1, 0.5f, 0.5f);
        SDL_PushEvent(&up);
        after(taken);
        ASSERT_GE(events.size(), 2);
        EXPECT_TRUE(events[0].as<Touch>()->cancelled);
        EXPECT_TRUE(events[1].as<Touch>()->cancelled);
        EXPECT_TRUE(after(finger(SDL_FINGERUP, 2, 0.5f, 0.5f)).empty());
    }
}

TEST_F(WindowTest, fingers_and_mouse_are_not_taken_for_each_other) {
    EXPECT_EQ(after(finger(SDL_FINGERDOWN, 1, 0.5f, 0.5f)).size(), 1);
    SDL_Event click{};
    click.type = SDL_MOUSEBUTTONDOWN;
    click.button.button = SDL_BUTTON_RIGHT;
    click.button.state = SDL_PRESSED;
    click.button.clicks = 1;
    click.button.x = 30;
    ASSERT_EQ(after(click).size(), 1);
    EXPECT_EQ(events[0].as<MouseClick>()->button, MouseButton::RIGHT);
    EXPECT_EQ(events[0].as<MouseClick>()->position, (Vec2{30, 0}));
}

TEST_F(WindowTest, each_wheel_step_is_a_press_and_a_release) {
    SDL_Event wheel{};
    wheel.type = SDL_MOUSEWHEEL;
    wheel.wheel.y = -2;
    ASSERT_EQ(after(wheel).size(), 4);
    EXPECT_EQ(events[2].as<MouseClick>()->button, MouseButton::WHEEL_DOWN);
    EXPECT_TRUE(events[2].as<MouseClick>()->pressed);
    EXPECT_FALSE(events[3].as<MouseClick>()->pressed);
    wheel.wheel.y = 2'000'000'000;
    EXPECT_LT(after(wheel).size(), 100);
}

TEST_F(WindowTest, keys_go_by_their_place_and_are_held_until_released) {
    SDL_Event key{};
    key.type = SDL_KEYDOWN;
    key.key.state = SDL_PRESSED;
    key.key.keysym = {SDL_SCANCODE_W, 0x0E44, KMOD_LCTRL, 0};
    after(key);
    EXPECT_EQ(events.at(0).as<KeyPress>()->key, Key::W);
    EXPECT_TRUE(events[0].as<KeyPress>()->control);
    EXPECT_TRUE(window->held(Key::W));
    key.type = SDL_KEYUP;
    key.key.state = SDL_RELEASED;
    after(key);
    EXPECT_FALSE(window->held(Key::W));

    key.type = SDL_KEYDOWN;
    key.key.state = SDL_PRESSED;
    key.key.keysym.scancode = SDL_SCANCODE_AC_BACK;
    ASSERT_EQ(after(key).size(), 1);
    EXPECT_TRUE(events[0].is(Signal::BACK));
}

TEST_F(WindowTest, made_up_events_join_the_queue_and_get_the_frame_s_time) {
    window->push(KeyPress{.key = Key::A});
    window->push(TypedText{"ก็"});
    step_clock(0.25);
    window->poll(events);
    ASSERT_EQ(events.size(), 2);
    EXPECT_TRUE(window->held(Key::A));
    EXPECT_EQ(events[1].as<TypedText>()->text, "ก็");
    EXPECT_EQ(events[1].time, now());
    window->poll(events);
    EXPECT_TRUE(events.empty());
}

TEST_F(WindowTest, what_came_during_a_long_frame_keeps_its_time) {
    SDL_Event press = finger(SDL_FINGERDOWN, 7, 0.5f, 0.5f);
    SDL_PushEvent(&press);
    SDL_Delay(60);
    ASSERT_EQ(after(finger(SDL_FINGERUP, 7, 0.5f, 0.5f)).size(), 2);
    EXPECT_GT(events[1].time - events[0].time, 0.05);
}

TEST(WindowWithoutGl, says_no) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "dummy", SDL_HINT_OVERRIDE);
    EXPECT_FALSE(Window::open({}));
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    EXPECT_TRUE(Window::open({}));
}

}  // namespace
}  // namespace engine
