// The game, and packets of the game's servers for it.
//
//     packet("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(12, 5));
//     packet("NET_MSG_PVE_ENTRANCE_STATE_FC", "[3, 5, 600, 4]");
#pragma once

#include "../app/played.h"
#include "engine/base/byte_record.h"

namespace velkor {

struct EventGame : Played {
    enum Way : bool { LIVE, REPLAYED };

    void packet(std::string_view name, const ByteRecord& bytes, Way way = LIVE) {
        say(name, {{"hex", to_hex(bytes.bytes())}}, way);
    }
    void packet(std::string_view name, std::string_view values, Way way = LIVE) {
        std::optional<Value> body = parse_json(values);
        ASSERT_TRUE(body) << values;
        say(name, {{"mp", *body}}, way);
    }

private:
    void say(std::string_view name, Record m, Way way) {
        m["t"] = "sys";
        m["name"] = name;
        if (way == REPLAYED) {
            m["replay"] = true;
        }
        app.dispatcher.take(m);
        wait(0.05);
    }
};

}  // namespace velkor
