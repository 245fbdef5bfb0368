// The written part of a text field: shows its text with caret and selection, which fingers and mice set here. It may
// be larger than the field, and lies in a scroll area. A part of TextInput.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/edited_text.h"
#include "engine/ui/field_look.h"

#include <string>

namespace engine {

class TextPage : public Control {
public:
    TextPage(EditedText& text, bool many_lines) : _text(text), _many_lines(many_lines) {}

    // Somebody wants to write here.
    Event<> touched;
    // The finger draws a selection out.
    Event<> selecting;

    void set_look(SharedLook<FieldLook> look);
    void set_font_size(float size);
    void set_centred(bool centred);
    // Shows a dot for each sign.
    void set_masked(bool masked);
    bool masked() const { return _masked; }
    void set_placeholder(std::string text);
    const std::string& placeholder() const { return _placeholder; }
    // What an input method is about to write at the caret.
    void set_composed(ComposedText composed);
    // The selection shows, and the caret where someone may write.
    void set_active(bool active, bool writing);
    // The text, the caret or the selection is another now.
    void text_changed();
    void caret_moved();

    // ---- places on the page
    Rect caret_area();
    // The place a line higher or lower, at the height of the caret.
    uint32_t place_above() { return place_beside_line(-1); }
    uint32_t place_below() { return place_beside_line(1); }
    uint32_t line_begin();
    uint32_t line_end();
    // As the reader sees it; its places are those of the text unless something is being composed.
    const TextLayout& layout();

    void pointer(PointerEvent& event) override;

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    void take_over(Control& old) override;
    void update(double seconds) override;

private:
    enum class Hold : uint8_t { NONE, TOUCHED, SELECTING };

    std::string seen_text() const;
    const TextLayout& layout_for(float width);
    float text_top();
    uint32_t place_at(Vec2 point);
    uint32_t place_beside_line(int lines);
    void press(PointerEvent& event);
    void put_caret(Vec2 point);
    void select_word(Vec2 point);
    void draw_placeholder(Canvas& canvas, const TextLayout& written, Vec2 at);
    void draw_written(Canvas& canvas, const TextLayout& layout, Vec2 at);

    EditedText& _text;
    SharedLook<FieldLook> _look;
    std::string _placeholder;
    ComposedText _composed;
    TextLayout _layout;
    float _laid_out_for = -1;
    float _font_size = 0;
    Vec2 _pressed;
    Life _waiting;  // for a finger that rests
    double _moved_at = 0;
    Hold _hold = Hold::NONE;
    bool _many_lines;
    bool _centred = false, _masked = false;
    bool _active = false, _writing = false;
    bool _caret_shown = false;
};

}  // namespace engine
