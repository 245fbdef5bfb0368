// The row along the upper edge: playing by itself, bag, character, skills, and the menu.
#pragma once

#include "hud/hud_part.h"

namespace velkor {

class TopMenu final : public HudPart {
public:
    explicit TopMenu(HudFrame& frame) : HudPart(frame, "top") {}

    // Whether the character plays by itself at the moment...
    void set_bot(bool on);
    // ... and whether the server allows it at all.
    void allow_bot(bool allowed);

private:
    void build() override;
    void show_bot();

    Ref<PcBox> _bot_btn;
    Ref<FitText> _bot_lbl;
    bool _bot_on = false, _bot_allowed = true;
};

}  // namespace velkor
