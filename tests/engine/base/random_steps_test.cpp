// Owners, events and flows under a hail of random steps, most of them taken from within listeners and flows.
// The sanitizers watch the memory; here it is checked that nobody runs on once his owner is gone.
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"

#include <gtest/gtest.h>

#include <array>
#include <memory>
#include <random>

namespace engine {
namespace {

struct Owner : Tracked {
    Event<int> happened;
    Life life;
};

class Hail {
public:
    void run(int steps) {
        for (int i = 0; i < steps; ++i) {
            step();
            if (roll(4) == 0) {
                step_clock(1.0 / 60);
                Timers::main().run();
            }
        }
        for (auto& owner : _owners) {
            owner.reset();
        }
        EXPECT_EQ(_flows, 0);
        EXPECT_GT(_heard, steps / 10);
        EXPECT_GT(_resumed, steps / 10);
    }

private:
    // Counts the flows whose frames exist.
    struct Running {
        int& count;
        explicit Running(int& c) : count(c) { ++count; }
        ~Running() { --count; }
    };

    int roll(int sides) { return int(_dice() % unsigned(sides)); }
    std::unique_ptr<Owner>& any() { return _owners[size_t(roll(int(_owners.size())))]; }

    void step() {
        if (_depth > 5) {
            return;
        }
        ++_depth;
        auto& owner = any();
        if (!owner) {
            owner = std::make_unique<Owner>();
        }
        act(owner);
        --_depth;
    }

    void act(std::unique_ptr<Owner>& owner) {
        switch (roll(16)) {
            case 0:
                owner.reset();
                break;
            case 1:
                owner->life.cut();
                break;
            case 2:
                owner->life.end();
                break;
            case 3:
                owner->happened.disconnect_all();
                break;
            case 4:
            case 5:
            case 6:
                connect(*owner);
                break;
            case 7:
            case 8:
            case 9:
                owner->life.start(flow(*this, owner.get()));
                break;
            default:
                owner->happened(roll(100));
        }
    }

    void connect(Owner& owner) {
        if (auto& other = any()) {
            other->happened.connect(owner.life, [this, owner = Ref<Owner>(&owner)](int) {
                EXPECT_TRUE(owner);
                ++_heard;
                step();
            });
        }
    }

    static Task<> flow(Hail& hail, Ref<Owner> owner) {
        Running running(hail._flows);
        for (int i = hail.roll(6); i >= 0; --i) {
            co_await wait(hail, owner);
            EXPECT_TRUE(owner);
            ++hail._resumed;
            hail.step();
        }
    }

    static Task<int> wait(Hail& hail, Ref<Owner> owner) {
        Running running(hail._flows);
        EXPECT_TRUE(owner);
        hail.step();
        auto& other = hail.any();
        switch (other ? hail.roll(5) : 0) {
            case 0:
                co_await seconds(hail.roll(10) / 100.0);
                break;
            case 1:
                co_await frames(hail.roll(4));
                break;
            case 2:
                co_return co_await other->happened;
            case 3:
                co_await within(other->happened, hail.roll(10) / 100.0);
                break;
            case 4:
                co_return co_await wait(hail, owner);
        }
        co_return 0;
    }

    std::mt19937 _dice{7};
    std::array<std::unique_ptr<Owner>, 12> _owners;
    int _depth = 0, _flows = 0, _heard = 0, _resumed = 0;
};

TEST(Flow, survives_random_steps) { Hail().run(100'000); }

// Tasks that are done at once must not pile up on the stack.
TEST(Flow, goes_round_a_million_times_without_waiting) {
    Life life;
    int64_t sum = 0;
    life.start([](int64_t& out) -> Task<> {
        auto next = [](int n) -> Task<int> { co_return n; };
        for (int i = 0; i < 1'000'000; ++i) {
            out += co_await next(i);
        }
    }(sum));
    EXPECT_EQ(sum, 499'999'500'000);
}

}  // namespace
}  // namespace engine
