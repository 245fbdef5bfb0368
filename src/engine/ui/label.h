// A text that stands there. Letters let the finger through.
//
//     auto& price = row.add<Label>("1,250", 13.5f);
//     price.set_color("#ffd76a"_color);
//     price.set_outline(2, Color{0, 0, 0, 0.7f});
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/text_style.h"

#include <string>

namespace engine {

class Label : public Control {
public:
    explicit Label(std::string text = {}, float font_size = 0);

    void set_text(std::string text);
    const std::string& text() const { return _text; }

    void set_style(const TextStyle& style);
    const TextStyle& style() const { return _style; }
    void set_font_size(float size);
    void set_color(Color color);
    void set_outline(float width, Color color);
    void set_bold(bool bold);
    void set_shadow(Vec2 offset, Color color = {0, 0, 0, 1});

    // Where the text stands in more room than it needs.
    void set_align(TextAlign across, Fit down = Fit::CENTRE);
    // Wraps at word boundaries: then the label may be narrow, and grows downwards.
    void set_wrap(bool wrap, int max_lines = 0);
    void set_line_spacing(float spacing);
    // CLIP and ELLIPSIS let the label be narrower than its text.
    void set_overflow(Overflow overflow);

    // As it is shown at the present size.
    const TextLayout& layout();
    // Where it begins, from the upper edge.
    float text_top();

    std::string_view shown_text() const override { return _text; }

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    const TextLayout& layout_for(float width);
    void text_changed();

    std::string _text;
    TextStyle _style;
    TextLayout _layout;
    float _laid_out_for = -1;
    float _line_spacing = 0;
    int _max_lines = 0;
    TextAlign _align = TextAlign::LEFT;
    Fit _align_down = Fit::CENTRE;
    Overflow _overflow = Overflow::SHOW;
    bool _wrap = false;
};

}  // namespace engine
