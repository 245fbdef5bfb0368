// Packets of the game's servers, as the gateway passes them on to the client.
//
//     hero.say(relayed("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(12, 5)));
//     hero.tell(relayed("NET_MSG_PVE_ENTRANCE_STATE_FC", {3, 5, 600, 4}));
//
// Each player's last hundred are sent again when he asks ("sysReplay"). Their answers come as "sys" with a number:
//
//     world.on("sys/1418", [](Hero& hero, const Value& command) { join(hero, body_number(command)); });
//     world.on("sys/1887", [](Hero& hero, const Value& command) { ... list(command, "mp") ... });
#pragma once

#include "engine/base/byte_record.h"
#include "engine/base/value.h"

#include <string_view>

namespace gateway {

using namespace engine;

inline Value relayed(std::string_view name, const ByteRecord& packet) {
    return {{"t", "sys"}, {"name", name}, {"hex", to_hex(packet.bytes())}};
}
// A list in a list: braces around a single one would only copy it.
inline List just(List one) {
    List all;
    all.push_back(std::move(one));
    return all;
}
inline Value relayed(std::string_view name, List values) {
    return {{"t", "sys"}, {"name", name}, {"mp", std::move(values)}};
}

// The number of which the body of such a command consists.
inline int32_t body_number(const Value& command) { return s32_at(from_hex(text(command, "hex")), 0); }

}  // namespace gateway
