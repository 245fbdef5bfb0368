// Puts the drawings of all visible controls on one sheet. A part of the Ui, and the only one that needs a graphics
// card.
#pragma once

#include "engine/ui/control.h"

#include <memory>

namespace engine {

class Painter {
public:
    void compose(Control& root, Vec2 size);
    // The same picture again.
    void show();
    int draw_calls() const { return _sheet ? _sheet->draw_calls() : 0; }

private:
    struct Clip {
        int number = Sheet::NO_CLIP;
        Rect rect;  // in pixels
    };

    void add(Control& control, const Placement2& above, Color tint, const Clip& clip);
    void paint(Control& control, float scale);

    std::unique_ptr<Sheet> _sheet;  // made with the first picture
};

}  // namespace engine
