#include "engine/net/dispatcher.h"

namespace engine {
namespace {

auto only_for(std::string prefix, Dispatcher::Handler handler) {
    return [prefix = std::move(prefix), handler = std::move(handler)](std::string_view type, const Value& message) {
        if (type.starts_with(prefix)) {
            handler(message);
        }
    };
}

auto unless_taken(Dispatcher::Taker taker) {
    return [taker = std::move(taker)](const Value& message, bool& taken) { taken = taken || taker(message); };
}

}  // namespace

void Dispatcher::first(std::string prefix, Handler handler) {
    _first.connect(only_for(std::move(prefix), std::move(handler)));
}
void Dispatcher::first(Life& life, std::string prefix, Handler handler) {
    _first.connect(life, only_for(std::move(prefix), std::move(handler)));
}

void Dispatcher::chain(Taker taker) { _chain.connect(unless_taken(std::move(taker))); }
void Dispatcher::chain(Life& life, Taker taker) { _chain.connect(life, unless_taken(std::move(taker))); }

bool Dispatcher::take(const Value& message) {
    std::string_view type = text(message, _type_key);
    _first(type, message);
    auto handlers = _types.find(type);
    if (handlers != _types.end() && handlers->second.heard()) {
        handlers->second(message);
        return true;
    }
    bool taken = false;
    _chain(message, taken);
    return taken;
}

}  // namespace engine
