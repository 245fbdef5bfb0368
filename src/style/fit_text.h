// A text that is written smaller when its room is too small, and is never cut while that helps. For places of a fixed
// size with texts that come from elsewhere.
//
//     auto& name = card.add<FitText>("", 15.f);
//     name.set_lines(2);
//     name.set_text(shop_name);
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/text_style.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

// "หมู่บ้านลาน… 24/17": a name and what is said of it, in a line of this width. Where there is no room, the name is cut.
std::string cut_name(std::string_view name, std::string_view rest, float font_size, float width);

class FitText : public Control {
public:
    explicit FitText(std::string text = {}, float font_size = 13) : _text(std::move(text)), _font_size(font_size) {}

    void set_text(std::string text);
    const std::string& text() const { return _text; }
    void set_paint(const TextPaint& paint);
    const TextPaint& paint() const { return _paint; }
    void set_color(Color color);
    void set_align(TextAlign across, Fit down = Fit::CENTRE);
    // So many at most.
    void set_lines(int lines);

    std::string_view shown_text() const override { return _text; }
    // As it is written.
    TextLayout fitted() const;

protected:
    void draw(Canvas& canvas) override;

private:
    std::string _text;
    TextPaint _paint;
    float _font_size;
    int _lines = 1;
    TextAlign _align = TextAlign::LEFT;
    Fit _align_down = Fit::CENTRE;
};

}  // namespace velkor
