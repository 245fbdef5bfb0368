#include "app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/dispatcher.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "lobby/queue_card.h"
#include "lobby/session.h"

namespace velkor {

Task<> queue_scene(App& app, std::string) {
    co_await seconds(2);
    app.dispatcher.take({{"t", "queue"}, {"pos", 9}, {"len", 14}, {"eta", 130}, {"why", "full"}});
    co_await seconds(0.5);
    app.dispatcher.take({{"t", "queue"}, {"pos", 4}, {"len", 12}, {"eta", 40}, {"why", "full"}});
    co_await seconds(0.5);
    QueueCard::Shown card = app.session.queue_card()->texts();
    log_info(format("QUEUE why=%s eta=%s bar=%s lbl=%s", card.why, card.eta, card.bar, card.position));
    co_await snap(app.program, "queue", 30);
}

}  // namespace velkor
