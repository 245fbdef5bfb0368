#include "lobby/login_queue.h"

#include "lobby/awaited_answer.h"
#include "lobby/queue_card.h"
#include "lobby/screens.h"
#include "service/net.h"

namespace velkor {

LoginQueue::LoginQueue(const Neighbours& neighbours) : _at(neighbours) {
    _at.dispatcher.on(_life, "queue", this, &LoginQueue::wait);
    _at.dispatcher.on(_life, "queueDone", this, &LoginQueue::end);
    net().ended.connect(_life, [this] { close_card(); });
}

void LoginQueue::wait(const Value& m) {
    _at.answer.expect(Awaited::WAY_IN, AwaitedAnswer::ENDLESS);
    if (!_card) {
        _card = &_at.screens.root->add<QueueCard>();
        _card->left.connect(_life, [this] { leave(); });
    }
    _card->show_queue(m);
    _at.screens.say("รอคิวเข้าเกม: ลำดับ " + _card->place_text());
}

void LoginQueue::end(const Value&) {
    close_card();
    _at.screens.say("ถึงคิวแล้ว…");
    _at.answer.expect(Awaited::WAY_IN);
}

void LoginQueue::leave() {
    net().send({{"c", "queueLeave"}});
    close_card();
    left();
}

void LoginQueue::close_card() {
    if (_card) {
        _card->free();
    }
}

}  // namespace velkor
