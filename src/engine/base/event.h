// Events: an object says that something happened, and whoever connected hears it at once, in connection order.
//
//     struct Door { Event<int> opened; };
//     door.opened.connect(life, [this](int angle) { creak(angle); });   // until `life` ends
//     door.opened(90);                                                  // call it to raise it
//     int angle = co_await door.opened;                                 // a flow waits for the next time
//     std::optional<int> soon = co_await within(door.opened, 15.0);     // or gives up
//
// Listeners may raise, connect, disconnect and free anything, the event itself included. Who connects while an
// event is being raised hears it from the next time on.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <functional>
#include <optional>
#include <tuple>
#include <type_traits>
#include <variant>

namespace engine {

namespace detail {

// What waiting for an event gives: nothing, the one argument, or all of them.
template <class... A>
struct Heard {
    using type = std::tuple<A...>;
};
template <class A>
struct Heard<A> {
    using type = A;
};
template <>
struct Heard<> {
    using type = std::monostate;
};

// A flow goes on in later frames, so what it hears must last: parts of a message are copied out of it.
template <class T>
decltype(auto) lasting(const T& argument) {
    if constexpr (std::same_as<T, Value> || std::same_as<T, Record> || std::same_as<T, List>) {
        return T(argument, boost::json::storage_ptr());
    } else {
        return argument;
    }
}

}  // namespace detail

template <class... A>
class Event {
public:
    using Function = std::function<void(A...)>;
    using Heard = typename detail::Heard<std::decay_t<A>...>::type;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() { disconnect_all(); }

    void connect(Life& life, Function function) {
        if (life.ended()) {
            return;
        }
        auto* listener = new Listener(std::move(function));
        listener->enter_before(_hearers);
        life.add(listener->in_life);
    }
    // For as long as the event exists.
    void connect(Function function) { (new Listener(std::move(function)))->enter_before(_hearers); }
    void disconnect_all() {
        Link hearers;
        hearers.take(_hearers);
        while (!hearers.alone()) {
            static_cast<Hearer*>(hearers.next)->cut();
        }
    }
    bool heard() const { return !_hearers.alone(); }

    void operator()(A... arguments) {
        if (_hearers.alone()) {
            return;
        }
        // Two marks walk with the ring, so that it may change under us; when the event dies they stand alone.
        Mark here, last;
        here.enter_before(*_hearers.next);
        last.enter_before(_hearers);
        while (!here.alone() && here.next != &last) {
            auto* hearer = static_cast<Hearer*>(here.next);
            here.enter_before(*hearer->next);
            hearer->hear(arguments...);
        }
    }

    class Waiting;
    Waiting operator co_await() { return Waiting(*this); }

private:
    template <class... B>
    friend class within;

    struct Hearer : Link {
        virtual void hear(const A&... arguments) = 0;
        virtual void cut() = 0;

    protected:
        ~Hearer() = default;
    };

    struct Mark final : Hearer {
        void hear(const A&...) override {}
        void cut() override { this->leave(); }
    };

    struct Listener final : Hearer {
        explicit Listener(Function f) : function(std::move(f)) { in_life.listener = this; }

        void hear(const A&... arguments) override {
            ++running;
            function(arguments...);
            --running;
            if (gone && running == 0) {
                delete this;
            }
        }
        void cut() override {
            this->leave();
            in_life.leave();
            gone = true;
            if (running == 0) {
                delete this;
            }
        }

        struct InLife final : Life::Connection {
            Listener* listener = nullptr;
            void cut() override { listener->cut(); }
        };
        Function function;
        InLife in_life;
        int running = 0;
        bool gone = false;
    };

    // A flow that waits for the next time.
    struct Catcher final : Hearer {
        Waiter waiter;
        std::optional<Heard> got;

        void hear(const A&... arguments) override {
            this->leave();
            got.emplace(detail::lasting(arguments)...);
            waiter.wake();
        }
        void cut() override { this->leave(); }
    };

    Link _hearers;
};

template <class... A>
class Event<A...>::Waiting {
public:
    explicit Waiting(Event& event) : _event(event) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<> at) {
        _catcher.waiter.wait(at);
        _catcher.enter_before(_event._hearers);
    }
    auto await_resume() {
        if constexpr (sizeof...(A) > 0) {
            return std::move(*_catcher.got);
        }
    }

private:
    Event& _event;
    Catcher _catcher;
};

// Waits for an event, but no longer than so many seconds: none when the time was up.
// An event without arguments gives std::monostate, so test it with `if (co_await within(...))`.
template <class... A>
class within {
public:
    within(Event<A...>& event, double length) : _event(event), _time(length) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<> at) {
        _catcher.waiter.wait(at);
        _catcher.enter_before(_event._hearers);
        _time.wait(at);
        _time.arm();
    }
    std::optional<typename Event<A...>::Heard> await_resume() {
        _catcher.leave();
        _time.leave();
        return std::move(_catcher.got);
    }

private:
    Event<A...>& _event;
    typename Event<A...>::Catcher _catcher;
    seconds _time;
};

}  // namespace engine
