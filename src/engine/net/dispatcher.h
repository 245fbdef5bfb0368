// Brings each message to those who asked for its type.
//
//     Dispatcher dispatcher{"t"};                                        // the key that holds the type
//     dispatcher.on(life, "money", [this](const Value& m) { _money = integer(m, "n"); });
//     dispatcher.watch(life, "dmg", this, &Meter::count);                // and leaves it to those whom it is for
//     dispatcher.chain(life, [this](const Value& m) { return _world && _world->take(m); });
//     dispatcher.take(message);
//
// Registrations without a life last as long as the dispatcher.
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace engine {

class Dispatcher {
public:
    using Handler = std::function<void(const Value&)>;
    // True when the message was for it.
    using Taker = std::function<bool(const Value&)>;

    explicit Dispatcher(std::string type_key) : _type_key(std::move(type_key)) {}

    // A type with handlers goes to all of them, in the order of registration, and nowhere else.
    void on(const std::string& type, Handler handler) { _types[type].connect(std::move(handler)); }
    void on(Life& life, const std::string& type, Handler handler) { _types[type].connect(life, std::move(handler)); }
    // The same for a function of a class:  dispatcher.on(_life, "money", this, &Bag::take_money);
    template <class T>
    void on(Life& life, const std::string& type, T* who, void (T::*handler)(const Value&)) {
        on(life, type, [who, handler](const Value& m) { (who->*handler)(m); });
    }

    // Hears messages of exactly this type and takes none away. All others have had it by then, so what it changes has
    // changed.
    void watch(const std::string& type, Handler handler) { _watched[type].connect(std::move(handler)); }
    void watch(Life& life, const std::string& type, Handler handler) {
        _watched[type].connect(life, std::move(handler));
    }
    template <class T>
    void watch(Life& life, const std::string& type, T* who, void (T::*handler)(const Value&)) {
        watch(life, type, [who, handler](const Value& m) { (who->*handler)(m); });
    }
    // The same for flows:  std::optional<Value> m = co_await within(dispatcher.heard("postTakeFb"), 8);
    Event<const Value&>& heard(const std::string& type) { return _watched[type]; }

    // Every other type is offered to the takers of the chain in turn, until one takes it.
    void chain(Taker taker);
    void chain(Life& life, Taker taker);

    // False when nobody wanted the message. Those who only watch don't count.
    bool take(const Value& message);
    // After each message, whatever it was about: what it changes has changed.
    Event<> taken;

private:
    bool hand_out(std::string_view type, const Value& message);

    std::string _type_key;
    std::map<std::string, Event<const Value&>, std::less<>> _types, _watched;
    Event<const Value&, bool&> _chain;
};

}  // namespace engine
