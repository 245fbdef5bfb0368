// How text fields look: see shared_look.h.
#pragma once

#include "engine/ui/shared_look.h"
#include "engine/ui/text_style.h"

namespace engine {

struct FieldLook {
    StyleBox normal, focused, read_only;  // the margins of the first count for all
    TextStyle text;
    Color placeholder = neutral::FAINT;
    Color caret = neutral::ACCENT;
    Color selection = neutral::ACCENT.faded(0.35f);

    FieldLook() {
        normal.fill = neutral::HOLLOW;
        normal.set_border(neutral::EDGE, 1);
        normal.radius = 8;
        normal.margins = {12, 9, 12, 9};
        focused = normal;
        focused.set_border(neutral::ACCENT, 1.5f);
        read_only = normal;
        read_only.fill = neutral::HOLLOW.faded(0.4f);
        read_only.border = neutral::EDGE.faded(0.4f);
        text.paint.color = neutral::INK;
    }
};

}  // namespace engine
