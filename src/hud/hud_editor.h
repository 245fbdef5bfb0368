// Lets the player arrange the HUD: drag its groups about, make them larger, smaller or fainter, and mirror the controls
// for the left hand.
//
//     phone.editor.open();
//     if (phone.editor.is_open()) return;                     // it takes every finger
#pragma once

#include "hud/hud_part.h"

#include <optional>

namespace velkor {

class HudEditor final : public HudPart {
public:
    struct Group {
        const char* title;
        HudPart* part;
        bool mirrored = false;  // changes sides for the left hand
        bool whole = false;     // never leaves the screen, not even in part
    };

    HudEditor(HudFrame& frame, HudLayout& layout, std::vector<Group> groups);

    void open();
    // Keeps what was changed.
    void close();
    // The same by the player, who is told.
    void finish();
    bool is_open() const { return visible(); }

    // Puts the groups where the layout has them.
    void place_groups();
    Event<> placed;

private:
    class Frames;
    struct Drag {
        const Group* group;
        Vec2 from, offset;  // of the finger, and of the group when it was taken
    };

    void build() override;
    void add_tools();
    void drag(const PointerEvent& event);
    const Group* group_at(Vec2 point) const;
    void select(const Group& group);
    void change(float scale, float opacity);
    void keep_inside(const Group& group);
    void mirror();
    void changed();

    HudLayout& _layout;
    std::vector<Group> _groups;
    const Group* _selected;
    std::optional<Drag> _drag;
    Ref<Control> _frames, _tools;
};

}  // namespace velkor
