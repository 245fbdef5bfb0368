// The last words of the chat, at the left edge. A tap opens all of it, and one on a whisper answers that.
#pragma once

#include "hud/chat_log.h"
#include "hud/hud_part.h"

#include <string>

namespace velkor {

class MiniChat final : public HudPart {
public:
    MiniChat(HudFrame& frame, ChatLog& log);

    // So far down it can stand above the stick.
    static float lowest(const HudFrame& frame);
    // So that it covers nothing that ends there, as far as there is room.
    void stand_below(float y);
    // With whom the player whispers in the line that he has tapped there; empty for what others hear too.
    std::string whisperer(size_t line) const;

private:
    void build() override;
    void show_lines();

    ChatLog& _log;
    double _moved = -1;  // when the last line came
    float _top = 0;
    Ref<Control> _lines;
};

}  // namespace velkor
