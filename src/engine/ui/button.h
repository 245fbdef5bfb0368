// Something to press. It has a text, an icon or both, and may carry other controls on it, which let the finger
// through. A press counts when the finger is lifted over the button.
//
//     auto& buy = row.add<Button>("ซื้อ");
//     buy.set_look(gold_button);
//     buy.pressed.connect(life, [this] { send_purchase(); });
#pragma once

#include "engine/ui/containers.h"
#include "engine/ui/shared_look.h"
#include "engine/ui/text_style.h"

#include <string>

namespace engine {

struct ButtonLook {
    struct State {
        StyleBox box;
        Color text;

        bool operator==(const State&) const = default;
    };
    State normal, hover, pressed, disabled;
    TextStyle text;

    // In one colour, lighter under a mouse and darker under a finger.
    explicit ButtonLook(Color fill = neutral::CONTROL, Color ink = neutral::INK);
    // The same in every state; a box that draws nothing is fine too.
    explicit ButtonLook(const StyleBox& box, Color ink = neutral::INK);
};

class Button : public Container {
public:
    explicit Button(std::string text = {}, float font_size = 0);

    Event<> pressed;
    Event<> went_down, went_up;

    void set_text(std::string text);
    const std::string& text() const { return _text; }
    void set_font_size(float size);
    float font_size() const { return _font_size > 0 ? _font_size : size_of(_look->text); }
    void set_icon(Picture icon, Vec2 size, float gap = 6);
    void set_look(SharedLook<ButtonLook> look);
    const ButtonLook& look() const { return *_look; }
    void set_align(TextAlign align);
    // Long texts go over several lines instead of widening the button.
    void set_wrap(bool wrap);
    // CLIP and ELLIPSIS let the button be narrower than its text.
    void set_overflow(Overflow overflow);

    // Greyed and dead to the finger.
    void set_disabled(bool disabled);
    bool disabled() const { return _disabled; }
    // A finger is on it; false again while it has slid off.
    bool held() const { return _held && _over; }
    bool hovered() const { return _hovered; }

    // As if it had been pressed, unless it is disabled.
    void press();

    std::string_view shown_text() const override { return _text; }
    bool acts() const override { return true; }

protected:
    float inner_width() override;
    float inner_height(float width) override;
    void draw(Canvas& canvas) override;
    // Icon and text, for buttons that have something else on them too.
    void draw_content(Canvas& canvas, Rect room) const;
    void pointer(PointerEvent& event) override;
    void take_over(Control& old) override;
    // After anything that may change its look.
    virtual void state_changed() { redraw(); }
    virtual void clicked() { pressed(); }
    const ButtonLook::State& state() const;

private:
    TextLayout text_layout(float width) const;
    Vec2 text_size(float width) const;
    float icon_room() const;
    void text_changed();
    void set_held(bool held, bool over);

    std::string _text;
    Picture _icon;
    Vec2 _icon_size;
    SharedLook<ButtonLook> _look;
    float _font_size = 0;
    float _icon_gap = 0;
    TextAlign _align = TextAlign::CENTRE;
    Overflow _overflow = Overflow::SHOW;
    bool _wrap = false;
    bool _disabled = false;
    bool _held = false, _over = false, _hovered = false;
};

}  // namespace engine
