/*
 * Sends a command and holds the calling flow until a matching answer comes or patience runs out.
 */
#include "core/ask.h"

#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "service/net.h"
#include "service/replies.h"

namespace velkor {

NeedsLine::NeedsLine() {
    // Takes the flow that is current now, so construct it inside the flow that should end.
    net().ended.connect(_life, [flow = Flow::current()] { flow->end(); });
}

Task<std::optional<Value>> ask(Value command, std::string type, std::string by, double patience) {
    // The wanted value is taken out here, before the command is moved away below.
    auto is_mine = [by, wanted = keep(at(command, by))](const Value& m) {
        return by.empty() || same(at(m, by), wanted);
    };
    return ask(std::move(command), std::move(type), std::move(is_mine), patience);
}

Task<std::optional<Value>> ask(Value command, std::string type, std::function<bool(const Value&)> is_mine,
                               double patience) {
    NeedsLine line;
    std::optional<Value> answer;
    Event<> came;
    Life waiting;
    for (const std::string& one : split(type, " ")) {
        Replies::main().heard(one).connect(waiting, [&](const Value& m) {
            // The first match counts; later ones are ignored.
            if (!answer && is_mine(m)) {
                answer = keep(m);
                came();
            }
        });
    }
    if (!net().send(command)) {
        Flow::current()->end();
    }
    // An answer heard during send() has already fired `came`, and waiting for it now would last
    // the whole patience.
    if (!answer) {
        co_await patiently(came, patience);
    }
    co_return answer;
}

}  // namespace velkor
