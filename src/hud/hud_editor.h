// Lets the player arrange the HUD: drag its groups about, make them larger, smaller or fainter, and mirror the controls
// for the left hand.
//
//     phone.editor.open();
//     if (phone.editor.is_open()) return;                     // it takes every finger
#pragma once

#include "hud/hud_part.h"

#include <span>

namespace velkor {

class HudEditor final : public HudPart {
public:
    struct Group {
        const char* title;
        HudPart* part;
        bool mirrored = false;  // changes sides for the left hand
    };

    HudEditor(HudFrame& frame, HudLayout& layout, std::vector<Group> groups);

    void open();
    // Keeps what was changed.
    void close();
    bool is_open() const { return visible(); }

private:
    void build() override;

    HudLayout& _layout;
    std::vector<Group> _groups;
};

}  // namespace velkor
