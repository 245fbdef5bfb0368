// Covers the screen and shows what lies on it as large on every phone, however fine its screen is: its content has a
// room of 576 units from top to bottom, or more where the screen is narrow.
//
//     auto& page = root.add<ScaledPage>();
//     page.content.add<Centre>().set_anchors(Anchors::fill());
#pragma once

#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

class ScaledPage : public Control {
public:
    ScaledPage();

    Control& content;

private:
    void fit();
};

}  // namespace velkor
