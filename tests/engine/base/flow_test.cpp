#include "engine/base/flow.h"
#include "engine/base/call.h"
#include "engine/base/event.h"
#include "engine/base/patience.h"
#include "engine/base/ref.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"

#include <gmock/gmock.h>

#include <cmath>
#include <memory>
#include <string>
#include <vector>

namespace engine {
namespace {

void pass(double length, double step = 1.0 / 60) {
    for (double t = 0; t < length; t += step) {
        step_clock(step);
        Timers::main().run();
    }
}

using Steps = std::vector<std::string>;

Task<int> answer(int value) {
    co_await seconds(0.1);
    co_return value;
}

TEST(Flow, patience_outlasts_a_sleep) {
    Event<int> answered;
    std::vector<std::optional<int>> heard;
    Life life;
    auto ask = [&] {
        life.start(
            [](Event<int>& from, auto& to) -> Task<> { to.push_back(co_await patiently(from, 8)); }(answered, heard));
    };
    ask();
    pass(3600, 3600);
    answered(7);
    ask();
    pass(7.9);
    EXPECT_EQ(heard.size(), 1u);
    pass(0.2);
    EXPECT_THAT(heard, testing::ElementsAre(7, std::nullopt));
}

TEST(Flow, waits_for_time_frames_and_results_in_order) {
    Steps steps;
    Life life;
    life.start([](Steps& log) -> Task<> {
        log.push_back("start");
        co_await frames(2);
        log.push_back("frames");
        int value = co_await answer(7);
        log.push_back("answer " + std::to_string(value));
        co_await seconds(-1);
        log.push_back("end");
    }(steps));
    EXPECT_EQ(steps, (Steps{"start"}));
    pass(1);
    EXPECT_EQ(steps, (Steps{"start", "frames", "answer 7", "end"}));
}

struct Witness {
    int& count;
    ~Witness() { ++count; }
};

TEST(Flow, of_an_ended_life_never_runs_on) {
    int destroyed = 0, reached = 0;
    Event<> wake;
    auto wait = [](Event<>& event, int& gone, int& on) -> Task<> {
        Witness witness{gone};
        co_await event;
        ++on;
    };
    auto life = std::make_unique<Life>();
    life->start(wait(wake, destroyed, reached));
    life->start([](int& gone) -> Task<> {
        Witness witness{gone};
        co_await answer(1);
    }(destroyed));
    life.reset();
    EXPECT_EQ(destroyed, 2);
    EXPECT_FALSE(wake.heard());
    wake();
    pass(1);
    EXPECT_EQ(reached, 0);
}

// A button whose handler frees the window that holds the button, and with it the running flow.
TEST(Flow, may_end_its_own_life) {
    struct Window {
        Event<> pressed;
        Life life;
    };
    auto window = std::make_unique<Window>();
    int before = 0, after = 0;
    window->life.start([](std::unique_ptr<Window>& w, int& a, int& b) -> Task<> {
        co_await w->pressed;
        ++a;
        w.reset();
        co_await next_frame();
        ++b;
    }(window, before, after));
    window->pressed();
    pass(0.1);
    EXPECT_EQ(before, 1);
    EXPECT_EQ(after, 0);
    EXPECT_EQ(window, nullptr);
}

TEST(Flow, gives_up_when_the_time_is_up) {
    Event<int> event;
    Life life;
    std::vector<int> got;
    auto wait = [](Event<int>& e, std::vector<int>& log) -> Task<> {
        std::optional<int> value = co_await within(e, 0.5);
        log.push_back(value.value_or(-1));
    };
    life.start(wait(event, got));
    event(3);
    life.start(wait(event, got));
    pass(1);
    event(4);
    EXPECT_EQ(got, (std::vector<int>{3, -1}));
}

TEST(Event, listeners_may_connect_disconnect_raise_and_free) {
    auto event = std::make_unique<Event<int>>();
    Life first, second;
    std::vector<int> heard;
    event->connect(first, [&](int depth) {
        heard.push_back(10 + depth);
        if (depth == 0) {
            event->connect(second, [&](int d) { heard.push_back(30 + d); });
            (*event)(1);
            first.cut();
        }
    });
    event->connect(second, [&](int depth) { heard.push_back(20 + depth); });
    (*event)(0);
    EXPECT_EQ(heard, (std::vector<int>{10, 11, 21, 31, 20}));
    heard.clear();
    event->connect([&](int) { event.reset(); });
    event->connect([&](int) { heard.push_back(99); });
    (*event)(2);
    EXPECT_EQ(heard, (std::vector<int>{22, 32}));
}

TEST(Ref, reads_as_null_after_its_object_and_keeps_identity) {
    struct Thing : Tracked {};
    struct Special : Thing {};
    auto thing = std::make_unique<Special>();
    Ref<Special> special = thing.get();
    Ref<Thing> plain = special;
    uint64_t id = plain->id();
    EXPECT_EQ(plain, thing.get());
    thing.reset();
    EXPECT_FALSE(plain);
    EXPECT_EQ(special.get(), nullptr);
    EXPECT_NE(Thing{}.id(), id);
}

TEST(Call, is_empty_once_its_owner_was_freed) {
    struct Owner : Tracked {
        int factor = 3;
    };
    auto owner = std::make_unique<Owner>();
    Call<int(int)> owned{owner.get(), [o = owner.get()](int n) { return n * o->factor; }};
    Call<int(int)> free = [](int n) { return n + 1; }, none, null = nullptr;
    EXPECT_EQ(owned(2), 6);
    EXPECT_EQ(free(2), 3);
    EXPECT_FALSE(none || null);
    Call<int(int)> copy = owned;
    owner.reset();
    EXPECT_FALSE(owned || copy);
    EXPECT_TRUE(free);
}

TEST(Timers, run_in_order_and_never_in_the_frame_that_asked) {
    std::vector<int> order;
    after(0.2, [&] { order.push_back(2); });
    after(0, [&] {
        order.push_back(0);
        after(0, [&] { order.push_back(1); });
    });
    after(0.2, [&] { order.push_back(3); });
    {
        Life life;
        after(life, 0.1, [&] { order.push_back(9); });
    }
    step_clock(0.01);
    Timers::main().run();
    EXPECT_EQ(order, (std::vector<int>{0}));
    pass(0.5);
    EXPECT_EQ(order, (std::vector<int>{0, 1, 2, 3}));
}

TEST(Timers, are_exact_in_frames) {
    int frames_passed = 0, second = 0, odd = 0;
    step_clock(1.0 / 60);
    after(0, [&] { odd = frames_passed; });  // asked for by input, before the timers' turn
    after(std::nan(""), [&] { odd += frames_passed; });
    after(1, [&] { second = frames_passed; });
    Timers::main().run();
    while (frames_passed < 70) {
        ++frames_passed;
        step_clock(1.0 / 60);
        Timers::main().run();
    }
    EXPECT_EQ(odd, 2);
    EXPECT_EQ(second, 60);
}

}  // namespace
}  // namespace engine
