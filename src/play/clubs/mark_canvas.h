// The large picture of the club's mark on which the finger draws. It never scrolls what lies around it, and a stroke
// goes on when the dialog is built anew meanwhile.
#pragma once

#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

class MarkEditor;

class MarkCanvas final : public Control {
public:
    explicit MarkCanvas(MarkEditor& editor);

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    void pointer(PointerEvent& event) override;
    void take_over(Control& old) override;

private:
    Vec2 cell() const;
    // -1 beside the mark.
    int pixel_under(Vec2 point) const;

    MarkEditor& _editor;
    bool _draws = false;
};

}  // namespace velkor
