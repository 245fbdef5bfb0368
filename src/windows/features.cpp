#include "windows/features.h"

#include "engine/net/dispatcher.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<Features> MADE;

// The server writes its switches in several ways.
bool is_off(const Value& a) { return same(a, false) || same(a, 0) || same(a, ""); }

}  // namespace

Features::Features(GameHost& game) : _game(game) { game.dispatcher.on(_life, "features", this, &Features::take); }

bool Features::feature_on(std::string_view name) const { return !is_off(at(_switches, name)); }

void Features::take(const Value& m) {
    _switches = as_record(keep(at(m, "sys")));
    for (std::string_view name : {"autoplay", "activity"}) {
        set(_switches, name, keep(at(m, name)));
    }
    const GameWindow* window = _game.winl.cur();
    if (!feature_on("activity") && window && window->name() == "act") {
        _game.winl.close();
    }
    changed();
}

}  // namespace velkor
