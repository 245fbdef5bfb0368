#include "hud/hud_editor.h"

namespace velkor {

HudEditor::HudEditor(HudFrame& frame, HudLayout& layout, std::vector<Group> groups)
    : HudPart(frame, "editor"), _layout(layout), _groups(std::move(groups)) {
    hide();
}

void HudEditor::open() {
    show();
    build_anew();
}

void HudEditor::close() {
    hide();
    free_children();
    _layout.save();
}

void HudEditor::build() { stand({0, 0, frame().css.x, frame().css.y}); }

}  // namespace velkor
