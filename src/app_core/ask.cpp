/*
 * Sends a command and waits for the first reply of one type, or gives up empty when the patience
 * runs out.
 */
#include "app_core/ask.h"

#include "app_core/net.h"
#include "app_core/replies.h"

namespace velkor {

Task<std::optional<Value>> ask(Value command, std::string type, std::string by, double patience) {
    std::optional<Value> answer;
    Event<> came;
    Life waiting;
    // Connected before sending, so that a reply arriving during `send` is kept.
    Replies::main().heard(type).connect(waiting, [&](const Value& m) {
        if (!answer && (by.empty() || same(at(m, by), at(command, by)))) {
            answer = keep(m);
            came();
        }
    });
    net().send(command);
    if (!answer) {
        co_await within(came, patience);
    }
    co_return answer;
}

}  // namespace velkor
