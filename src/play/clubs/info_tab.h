// The first page of the club's management: what the club is, its notice, the own nickname in it, and its last events.
// What the player writes stays until the server took it.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor {

class InfoTab {
public:
    explicit InfoTab(GameHost& game);
    void build(Column& body);

private:
    // Of a field: what is written there, and what of it was sent last.
    struct Draft {
        std::optional<std::string> text;
        std::string sent;

        // One that says what stands there anyway is none: it would hide what others write later.
        void write(const std::string& written, std::string_view known);
        void accepted();
    };

    void add_facts(Column& body);
    void add_notice(Column& body);
    void add_nick(Column& body);
    void add_logs(Column& body);
    void send_nick(const std::string& text);

    GameHost& _game;
    Draft _notice, _nick;
    Life _life;
};

}  // namespace velkor
