#include "play/events/event_window.h"

#include "play/attention/free_moment.h"
#include "service/net.h"

namespace velkor {

EventWindow::EventWindow(GameHost& g, Pace pace) : game(g), _ticks(pace == TICKS) {
    game.part<Relayed>().changed.connect(_life, [this] { game.winl.soon(*this); });
}

void EventWindow::opened() { game.part<Relayed>().ask_again(); }

void EventWindow::build(Column& body) {
    build_event(body);
    if (_ticks && !std::exchange(_waits, true)) {
        _life.start(tick());
    }
}

Task<> EventWindow::tick() {
    co_await seconds(1);
    _waits = false;
    game.winl.soon(*this);
}

// ---- results

EventResults::EventResults(GameHost& g, Pace pace) : EventWindow(g, pace) {
    game.now.left.connect(_life, [this] { game.winl.leave(*this); });
    net().ended.connect(_life, [this] { _coming.cut(); });
}

void EventResults::come() {
    _coming.cut();
    _coming.start(come_when_free());
}

Task<> EventResults::come_when_free() {
    co_await free_screen(game);
    if (game.winl.cur() != this) {
        game.winl.open(*this);
    }
}

}  // namespace velkor
