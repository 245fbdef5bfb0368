// The card of one thing to do; what is done is green.
#pragma once

#include "engine/ui/containers.h"
#include "style/sizes.h"
#include "style/ui_kit.h"

namespace velkor {

inline Column& add_record_card(Control& to, bool done) {
    StyleBox box = UiKit::flat(done ? "#1f2e24"_color : "#262626"_color, done ? "#3f7a55"_color : "#3a3a3a"_color, 1,
                               Sizes::ROUND);
    box.margins = {12, 8, 12, 9};
    return to.add<Panel>(box).add<Column>(4);
}

}  // namespace velkor
