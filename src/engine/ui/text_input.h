// What all text fields have in common: see TextField for one line and TextArea for many. Lengths and places count
// code points, Thai marks included.
//
// A field with a name keeps what was typed, its caret, the focus and the keyboard when its window is built anew, or
// when it is moved to another parent. A new field that is given another text than the old one was given keeps that; and
// if somebody heard `changed` of the old one, it keeps whatever it is given.
#pragma once

#include "engine/ui/containers.h"
#include "engine/ui/edited_text.h"
#include "engine/ui/field_look.h"

#include <string>

namespace engine {

class ScrollArea;
class TextPage;

class TextInput : public Container {
public:
    // By the player, after every edit; what the program does is no event.
    Event<const std::string&> changed;
    // The focus went elsewhere.
    Event<> left;

    const std::string& text() const { return _text.text(); }
    uint32_t length() const { return _text.length(); }
    // The caret goes to the end.
    void set_text(std::string_view text);
    uint32_t caret() const { return _text.caret(); }
    void set_caret(uint32_t place);
    void select(uint32_t from, uint32_t to);
    void select_all() { select(0, length()); }
    // At the caret, in place of what is selected, as far as there is room.
    void insert(std::string_view text);

    void set_max_length(uint32_t code_points) { _text.set_limit(code_points); }
    void set_placeholder(std::string text);
    void set_read_only(bool read_only);
    bool read_only() const { return _read_only; }
    void set_keyboard(Keyboard kind) { _keyboard = kind; }
    void set_font_size(float size);
    void set_look(SharedLook<FieldLook> look);

    std::string_view shown_text() const override;
    std::string_view key() const override { return name; }

protected:
    explicit TextInput(bool many_lines);

    TextPage& page() { return *_page; }
    ScrollArea& view() { return *_view; }
    virtual void enter_pressed() = 0;
    // By whomever.
    virtual void text_changed() {}
    void move_caret(uint32_t to, bool selecting);
    // The player writes.
    void write(std::string_view text);
    void erase_all();

    void draw(Canvas& canvas) override;
    void pointer(PointerEvent& event) override;
    std::optional<Keyboard> keyboard() const override;
    void focus_changed(bool has_it) override;
    bool key_pressed(const KeyPress& key) override;
    void text_typed(std::string_view text) override;
    void text_composed(const ComposedText& text) override;
    void take_over(Control& old) override;

private:
    bool take_move(const KeyPress& key);
    bool take_edit(const KeyPress& key);
    bool take_shortcut(const KeyPress& key);
    void edited();
    void copy() const;
    void touched();
    void show_caret();
    void show_text();
    void focus_neighbour(bool before);

    EditedText _text;
    std::optional<std::string> _given;  // the text that came from the program
    ComposedText _composed;
    SharedLook<FieldLook> _look;
    ScrollArea* _view;
    TextPage* _page;
    Keyboard _keyboard = Keyboard::TEXT;
    bool _read_only = false;
};

}  // namespace engine
