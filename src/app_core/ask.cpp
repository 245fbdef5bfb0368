#include "app_core/ask.h"

#include "app_core/net.h"
#include "app_core/replies.h"
#include "engine/base/time.h"

namespace velkor {

Task<std::optional<Value>> ask(Value command, std::string type, std::string by, double patience) {
    double end = now() + patience;
    net().send(command);
    while (now() < end) {
        std::optional<Value> answer = co_await within(Replies::main().heard(type), end - now());
        if (answer && (by.empty() || same(at(*answer, by), at(command, by)))) {
            co_return answer;
        }
    }
    co_return std::nullopt;
}

}  // namespace velkor
