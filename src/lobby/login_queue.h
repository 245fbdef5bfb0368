// Those who wait to be let into the game: the server tells them their place, and a card shows it.
//
//     _queue.left.connect(life, [this] { stay_out(); });   // the player doesn't want to wait any longer
#pragma once

#include "engine/base/ref.h"
#include "engine/net/dispatcher.h"

namespace velkor {

using namespace engine;

class AwaitedAnswer;
class QueueCard;
class Screens;

class LoginQueue {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        Screens& screens;
        AwaitedAnswer& answer;
    };
    explicit LoginQueue(const Neighbours& neighbours);
    LoginQueue(const LoginQueue&) = delete;
    LoginQueue& operator=(const LoginQueue&) = delete;

    // Null when nobody waits.
    QueueCard* card() const { return _card.get(); }
    void leave();
    Event<> left;
    // On another way in nobody waits here.
    void close_card();

private:
    void wait(const Value& m);
    void end(const Value& m);

    Neighbours _at;
    Ref<QueueCard> _card;
    Life _life;
};

}  // namespace velkor
