// What there is to do next, in up to three lines below the upper edge. The player can move it, write it larger, and
// fold it up.
//
//     phone.quests.set_text("◆ จดหมายถึงคุณยาย  คุยกับคุณยายบัว");
//     phone.quests.set_text("");                              // gone
#pragma once

#include "hud/hud_part.h"

namespace engine {
class Label;
}

namespace velkor {

class Vkh;

class QuestHelper final : public HudPart {
public:
    explicit QuestHelper(HudFrame& frame) : HudPart(frame, "qhelp") {}

    // One quest a line, and which ones they are.
    void set_text(std::string text, std::vector<int64_t> quests = {});
    // In the line that a finger touches there, if there is one.
    Value quest_at(Vec2 pixel) const;
    // Hidden while a match fills the upper edge.
    void make_room(bool wanted);

    // Raised when it was built anew, with the panel that wants a place.
    Event<Control&> built;

private:
    void build() override;
    void show_text();

    std::string _text;
    std::vector<int64_t> _quests;
    bool _aside = false;
    Ref<Control> _strip;
    Ref<Label> _label;
    Ref<Vkh> _handle;
};

}  // namespace velkor
