// Flows: coroutines that wait for time, events and each other, and end quietly with their owner.
//
//     Task<> Door::open() {
//         sound.play("creak");
//         co_await seconds(0.7);              // everything else runs on
//         turn_to(90);
//     }
//     door.life.start(door.open());           // ends with the door
//     bool done = co_await door.ask();        // or: wait for another flow and take its result
//
// Across a `co_await` keep values and Refs, never references, pointers, iterators or string_views: what they
// point to may be gone. A lambda that is a flow takes parameters and captures nothing.
//
// How it holds together: a frame that is on the stack is never destroyed. Ending a flow only marks it, and the
// last `run` that returns destroys it. What a flow waits in lies in its own frame and leaves its ring with it.
#pragma once

#include "engine/base/ring.h"

#include <coroutine>
#include <exception>
#include <optional>
#include <utility>

namespace engine {

class Flow {
public:
    explicit Flow(std::coroutine_handle<> root) : _root(root) {}
    Flow(const Flow&) = delete;
    Flow& operator=(const Flow&) = delete;

    // The flow whose code runs at this moment.
    static Flow* current() { return _current; }

    void run(std::coroutine_handle<> at);
    void end();
    bool ended() const { return _ended; }

private:
    friend class Life;
    struct InLife : Link {
        Flow* flow = nullptr;
    };

    ~Flow() = default;
    void destroy();

    std::coroutine_handle<> _root;
    InLife _in_life;
    int _depth = 0;
    bool _ended = false;
    static inline Flow* _current = nullptr;
};

namespace detail {

struct PromiseBase {
    std::coroutine_handle<> caller;

    std::suspend_always initial_suspend() noexcept { return {}; }

    struct Last {
        bool await_ready() noexcept { return false; }
        void await_resume() noexcept {}
        template <class P>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<P> self) noexcept {
            std::coroutine_handle<> outer = self.promise().caller;
            // The flow may have been ended while the inner task ran: then its caller never goes on.
            bool go_on = outer && !Flow::current()->ended();
            return go_on ? outer : std::noop_coroutine();
        }
    };
    Last final_suspend() noexcept { return {}; }
    void unhandled_exception() noexcept { std::terminate(); }
};

template <class T>
struct PromiseValue : PromiseBase {
    std::optional<T> value;

    template <class U>
    void return_value(U&& result) {
        value.emplace(std::forward<U>(result));
    }
    T take() { return std::move(*value); }
};

template <>
struct PromiseValue<void> : PromiseBase {
    void return_void() {}
    void take() {}
};

}  // namespace detail

// What a coroutine returns. It does nothing until it is awaited or started on a Life.
template <class T = void>
class [[nodiscard]] Task {
public:
    struct promise_type : detail::PromiseValue<T> {
        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    };

    Task(Task&& o) noexcept : _handle(std::exchange(o._handle, {})) {}
    Task& operator=(Task&& o) noexcept {
        std::swap(_handle, o._handle);
        return *this;
    }
    ~Task() {
        if (_handle) {
            _handle.destroy();
        }
    }

    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<> caller) noexcept {
        // A flow that has just ended itself begins nothing new.
        if (Flow::current()->ended()) {
            return std::noop_coroutine();
        }
        _handle.promise().caller = caller;
        return _handle;
    }
    T await_resume() { return _handle.promise().take(); }

private:
    friend class Life;
    explicit Task(std::coroutine_handle<promise_type> handle) : _handle(handle) {}

    std::coroutine_handle<promise_type> _handle;
};

// The one member of everything that waits or listens: it ends the owner's flows and cuts its connections.
// Nodes have one; plain classes declare theirs last, so that it goes first.
class Life {
public:
    Life() = default;
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;
    ~Life() { end(); }

    // Runs the flow up to its first wait. On an ended life nothing runs.
    template <class T>
    void start(Task<T> task) {
        if (!_ended) {
            start_handle(std::exchange(task._handle, {}));
        }
    }

    // Ends everything that was started or connected so far; new things may follow.
    void cut();
    // The same, for good.
    void end() {
        _ended = true;
        cut();
    }
    bool ended() const { return _ended; }

    // A connection of an event that belongs to this life (see event.h).
    class Connection : public Link {
    public:
        virtual void cut() = 0;

    protected:
        ~Connection() = default;
    };
    void add(Connection& connection) { connection.enter_before(_connections); }

private:
    void start_handle(std::coroutine_handle<> root);

    Link _flows;
    Link _connections;
    bool _ended = false;
};

// A place in a flow that something else will wake. It lies in the flow's frame, so the flow outlives it.
class Waiter : public Link {
public:
    void wait(std::coroutine_handle<> at) {
        _flow = Flow::current();
        _at = at;
    }
    void wake() {
        leave();
        _flow->run(_at);
    }

private:
    Flow* _flow = nullptr;
    std::coroutine_handle<> _at;
};

// co_await seconds(0.7): at least one frame passes, also for 0 and for negative lengths.
class seconds : public Waiter {
public:
    explicit seconds(double length) : _length(length) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<> at) {
        wait(at);
        arm();
    }
    void await_resume() const noexcept {}
    // Joins the clock's list without being awaited itself.
    void arm();

private:
    double _length;
};

// co_await frames(2)
class frames : public Waiter {
public:
    explicit frames(int count) : _count(count) {}
    bool await_ready() const noexcept { return _count <= 0; }
    void await_suspend(std::coroutine_handle<> at);
    void await_resume() const noexcept {}

private:
    int _count;
};

inline frames next_frame() { return frames(1); }

}  // namespace engine
