// The last words of the chat, at the left edge. A tap opens all of it.
#pragma once

#include "hud/chat_log.h"
#include "hud/hud_part.h"

namespace velkor {

class MiniChat final : public HudPart {
public:
    MiniChat(HudFrame& frame, ChatLog& log);

    // So far down it can stand above the stick.
    static float lowest(const HudFrame& frame);
    // So that it covers nothing that ends there, as far as there is room.
    void stand_below(float y);

private:
    void build() override;
    void show_lines();

    ChatLog& _log;
    float _top = 0;
    Ref<Control> _lines;
};

}  // namespace velkor
