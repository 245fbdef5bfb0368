// The own character: face, name, class and level, and what is left of its strength.
#pragma once

#include "hud/hud_part.h"

namespace engine {
class PictureBox;
}

namespace velkor {

class StatusPanel final : public HudPart {
public:
    explicit StatusPanel(HudFrame& frame) : HudPart(frame, "ms") {}

    // With the record that the server keeps of it.
    void update_me(const Record& me);

private:
    void build() override;
    void add_level(Control& room);
    void show_me();

    Record _me;
    Ref<PictureBox> _face, _hair;
    Ref<FitText> _level, _name, _class;
};

}  // namespace velkor
