#include "play/events/event_window.h"

#include "engine/ui/ui.h"
#include "play/attention/free_moment.h"
#include "service/net.h"
#include "windows/called_away.h"

namespace velkor {

EventWindow::EventWindow(GameHost& g, Pace pace) : game(g), _ticks(pace == TICKS) {
    game.part<Relayed>().changed.connect(_life, [this] { game.winl.soon(*this); });
    // Whoever is taken to a match, or home from it, wants to see where he is.
    game.now.left.connect(_life, [this] { game.winl.leave(*this); });
    net().ended.connect(_life, [this] { _comes = false; });
    game.part<CalledAway>().has_to_see.connect(_life, [this] { _comes = false; });
}

void EventWindow::opened() {
    _comes = false;
    game.part<Relayed>().ask_again();
}

void EventWindow::build(Column& body) {
    build_event(body);
    if (_ticks && !std::exchange(_waits, true)) {
        _life.start(tick());
    }
}

void EventWindow::come() {
    if (game.winl.cur() != this && !std::exchange(_comes, true)) {
        _life.start(open_when_free());
    }
}

Task<> EventWindow::open_when_free() {
    if (game.winl.is_open() || Ui::main().typing()) {
        co_await free_moment(game);
    }
    if (_comes) {
        game.winl.open(*this);
    }
}

Task<> EventWindow::tick() {
    co_await seconds(1);
    _waits = false;
    game.winl.soon(*this);
}

}  // namespace velkor
