// A tick with a text behind it, for what is chosen among others or holds once a form is sent.
//
//     auto& save = form.add<CheckBox>("จำชื่อผู้ใช้", saved);
//     save.changed.connect(life, [this](bool on) { saved = on; });
#pragma once

#include "engine/ui/toggle.h"

namespace engine {

struct CheckLook {
    FlatBox off, on;
    Color tick = neutral::ON_ACCENT;
    float size = 22;
    float gap = 10;  // before the text

    CheckLook();
};

class CheckBox : public Toggle {
public:
    explicit CheckBox(std::string text = {}, bool on = false);

    // That of the mark; a ButtonLook tells how the text looks, and what lies behind both.
    void set_look(SharedLook<CheckLook> look);
    using Toggle::set_look;

protected:
    float inner_width() override { return Toggle::inner_width() + mark_room(); }
    float inner_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    float mark_room() const { return _look->size + (text().empty() ? 0 : _look->gap); }
    void draw_mark(Canvas& canvas, Rect place) const;

    SharedLook<CheckLook> _look;
};

}  // namespace engine
