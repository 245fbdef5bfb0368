#include "service/replies.h"
#include "service/net.h"

namespace velkor {

Replies::Replies(Dispatcher& messages) : _messages(messages) {
    _main = this;
    hand_on("x42", x42);
    hand_on("x43", x43);
    hand_on("x44", x44);
    hand_on("x45", x45);
    // What summoned creatures do belongs to the world, which may still be loading.
    messages.chain(_life, [this](const Value& m) {
        bool is_packet = text(m, "t") == "sys" && text(m, "name").find("SUMMON") == std::string_view::npos;
        if (is_packet) {
            packets.take(m);
        }
        return is_packet;
    });
}

Replies::~Replies() {
    if (_main == this) {
        _main = nullptr;
    }
}

void Replies::hand_on(const std::string& family, Dispatcher& to) {
    _messages.on(_life, family, [&to](const Value& m) { to.take(m); });
}

Event<const Value&>& Replies::heard(const std::string& type) {
    for (auto [family, dispatcher] :
         {std::pair("x42/", &x42), {"x43/", &x43}, {"x44/", &x44}, {"x45/", &x45}, {"sys/", &packets}}) {
        if (type.starts_with(family)) {
            return dispatcher->heard(type.substr(4));
        }
    }
    return _messages.heard(type);
}

void send_x43(std::string_view op, const Record& fields) {
    Record command{{"c", "x43"}, {"op", op}};
    for (const auto& [key, value] : fields) {
        if (!command.contains(key)) {
            command[key] = value;
        }
    }
    net().send(std::move(command));
}

}  // namespace velkor
