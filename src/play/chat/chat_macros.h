// Ten lines for the chat that the player writes once and sends with a tap. They are kept on the device.
#pragma once

#include "core/game_host.h"
#include "engine/ui/containers.h"

#include <array>
#include <string>

namespace velkor {

class ChatMacros {
public:
    explicit ChatMacros(GameHost& game);

    void open();
    // As if the player had typed it: it may also be a command, or a whisper.
    void send(size_t place);

private:
    void add_row(Column& to, size_t place);
    void save() const;

    GameHost& _game;
    std::array<std::string, 10> _lines;
};

}  // namespace velkor
