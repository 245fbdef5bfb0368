// A small plate above whoever was chosen: its name, and what is left of its life. Where a box of the HUD would cover
// it, it stands right below that.
//
//     phone.target.show({.name = "หมาป่า", .hp = 0.4f, .pixel = above_its_head});
//     phone.target.hide();
#pragma once

#include "engine/ui/picture_box.h"
#include "hud/hud_part.h"

#include <optional>

namespace velkor {

struct ShownTarget {
    std::string name;
    Color color = "#ff6060"_color;
    std::optional<float> hp;  // from 0 to 1; none for those whose life is not shown
    Vec2 pixel;               // of the screen; the plate stands above it
    std::vector<Rect> boxes;  // of the HUD, in its units, that lie over the plate
};

class TargetBox final : public HudPart {
public:
    explicit TargetBox(HudFrame& frame) : HudPart(frame, "target") { Node::hide(); }

    // Every tenth of a second, as it moves along.
    void show(const ShownTarget& target);

private:
    void build() override;
    void place();

    ShownTarget _shown;
    Ref<PictureBox> _back, _fill;
    Ref<FitText> _name;
    Rect _bar, _room;  // of the name
};

}  // namespace velkor
