// Text with colours, bold parts and links, from markup (see engine/text/rich.h). It wraps, and grows with its text.
//
//     auto& line = log.add<RichLabel>(escape_markup(name) + ": [url=shop:7]ร้านค้า[/url]", 13.f);
//     line.link_pressed.connect(life, [this](const std::string& meta) { open(meta); });
//
// A log is a ScrollArea that follows its end, with a column of these.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/text_style.h"

#include <string>

namespace engine {

class RichLabel : public Control {
public:
    explicit RichLabel(std::string_view markup = {}, float font_size = 0, float bold_size = 0);

    // With what stands behind the "=" of its [url=...].
    Event<const std::string&> link_pressed;

    void set_markup(std::string_view markup);
    void set_font_size(float size, float bold_size = 0);
    void set_color(Color color);
    void set_style(const TextStyle& style);
    void set_wrap(bool wrap);
    void set_line_spacing(float spacing);

    // As it is shown at the present size.
    const TextLayout& layout() const { return layout_for(size().x); }

    std::string_view shown_text() const override { return _text.text; }

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    void pointer(PointerEvent& event) override;
    void take_over(Control& old) override { set_held(static_cast<RichLabel&>(old)._held); }
    // Only links take the finger.
    bool covers(Vec2 point) const override { return link_near(point) >= 0; }

private:
    const TextLayout& layout_for(float width) const;
    int link_near(Vec2 point) const;
    void set_held(int link);
    void text_changed();

    RichText _text;
    TextStyle _style;
    mutable TextLayout _layout;
    mutable float _laid_out_for = -1;
    float _bold_size = 0;
    float _line_spacing = 0;
    int _held = -1;  // the link under the finger
    bool _wrap = true;
};

}  // namespace engine
