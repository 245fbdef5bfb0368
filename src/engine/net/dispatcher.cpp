/*
 * Hands a message to the handlers of its type, or to the chain when nobody listens for that type.
 * Watchers and `taken` follow either way and have no say in the result.
 */
#include "engine/net/dispatcher.h"

namespace engine {
namespace {

// Once one taker has accepted, the || skips the call of those after it.
auto unless_taken(Dispatcher::Taker taker) {
    return [taker = std::move(taker)](const Value& message, bool& taken) { taken = taken || taker(message); };
}

}  // namespace

void Dispatcher::chain(Taker taker) { _chain.connect(unless_taken(std::move(taker))); }
void Dispatcher::chain(Life& life, Taker taker) { _chain.connect(life, unless_taken(std::move(taker))); }

bool Dispatcher::take(const Value& message) {
    std::string_view type = text(message, _type_key);
    bool wanted = hand_out(type, message);
    if (auto watchers = _watched.find(type); watchers != _watched.end()) {
        watchers->second(message);
    }
    taken();
    return wanted;
}

bool Dispatcher::hand_out(std::string_view type, const Value& message) {
    auto handlers = _types.find(type);
    // An entry can stay in the map without listeners; its messages then go to the chain.
    if (handlers != _types.end() && handlers->second.heard()) {
        handlers->second(message);
        return true;
    }
    bool wanted = false;
    _chain(message, wanted);
    return wanted;
}

}  // namespace engine
