// The card of those who wait to be let into the game: why, at which place, for how long.
//
//     QueueCard& card = root.add<QueueCard>();
//     card.left.connect(life, [this] { queue_leave(); });
//     card.show_queue(m);                                // each time the server says how it goes
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"
#include "lobby/pages/lobby_paint.h"

#include <string>

namespace engine {
class Label;
class ProgressBar;
}  // namespace engine

namespace velkor {

using namespace engine;

class QueueCard final : public LobbyCard {
public:
    QueueCard();

    // With the message "queue".
    void show_queue(const Value& m);

    // "4 / 12"
    const std::string& place_text() const { return _place; }

    Event<> left;  // the player doesn't want to wait any longer

    // What stands on it.
    struct Shown {
        std::string why, eta, position;
        double bar = 0;  // percent
    };
    Shown texts() const;

protected:
    void update(double seconds) override;

private:
    void show_wait();
    void place();

    Label* _why;
    Label* _position;
    Label* _eta;
    ProgressBar* _bar;
    std::string _place;
    double _since;
    int64_t _waited = 0;  // whole seconds, as they are shown
    int64_t _first = 0;   // the place at which the wait began
};

}  // namespace velkor
