#include "engine/ui/text_input.h"

#include "engine/ui/scroll.h"
#include "engine/ui/text_page.h"
#include "engine/ui/ui.h"

#include <algorithm>

namespace engine {
namespace {

// For a single line: nothing marks where one is, and the wheel belongs to the list around the field.
class LineView final : public ScrollArea {
public:
    LineView() : ScrollArea(ACROSS) {}

protected:
    void pointer(PointerEvent& event) override {
        if (event.kind != PointerKind::WHEEL) {
            ScrollArea::pointer(event);
        }
    }
    void show_above(Sheet&, const Placement2&, Color, int) override {}
};

// Nothing lies over it.
bool reachable(const TextInput& field) {
    Control* top = Ui::main().at(field.screen_rect().centre());
    return top && (top == &field || top->below(field));
}

}  // namespace

TextInput::TextInput(bool many_lines) : _text(many_lines) {
    _view = many_lines ? &add<ScrollArea>() : &add<LineView>();
    _page = &_view->add<TextPage>(_text, many_lines);
    _page->touched.connect([this] { touched(); });
    _page->selecting.connect([this] { show_caret(); });
    _page->resized.connect([this] { show_caret(); });
    set_margins(_look->normal.margins);
    keep_state();
}

// ---- what the program does

void TextInput::set_text(std::string_view text) {
    _given = text;
    if (_text.text() != text) {
        _text.set_text(text);
        show_text();
    }
}

void TextInput::set_caret(uint32_t place) { move_caret(place, false); }

void TextInput::select(uint32_t from, uint32_t to) {
    _text.select(from, to);
    _page->caret_moved();
    show_caret();
}

void TextInput::insert(std::string_view text) {
    // What the field before this one held comes first.
    Ui::main().lay_out();
    if (_text.insert(text)) {
        show_text();
    }
}

void TextInput::set_placeholder(std::string text) { _page->set_placeholder(std::move(text)); }

void TextInput::set_font_size(float size) { _page->set_font_size(size); }

void TextInput::set_read_only(bool read_only) {
    _read_only = read_only;
    _page->set_active(focused(), !read_only);
    redraw();
}

void TextInput::set_look(SharedLook<FieldLook> look) {
    set_margins(look->normal.margins);
    _page->set_look(look);
    _look = std::move(look);
    redraw();
}

std::string_view TextInput::shown_text() const {
    if (text().empty()) {
        return _page->placeholder();
    }
    return _page->masked() ? std::string_view() : text();
}

void TextInput::draw(Canvas& canvas) {
    const StyleBox& box = _read_only ? _look->read_only : focused() ? _look->focused : _look->normal;
    canvas.box(box, {0, 0, size().x, size().y});
}

// ---- text and caret

void TextInput::show_text() {
    _page->text_changed();
    show_caret();
    text_changed();
}

void TextInput::edited() {
    show_text();
    changed(text());
}

void TextInput::write(std::string_view text) {
    if (!_read_only && _text.insert(text)) {
        edited();
    }
}

void TextInput::erase_all() {
    if (_text.erase(0, length())) {
        edited();
    }
}

void TextInput::move_caret(uint32_t to, bool selecting) {
    _text.move_caret(to, selecting);
    _page->caret_moved();
    show_caret();
}

void TextInput::show_caret() {
    if (!focused()) {
        return;
    }
    auto seen = [](float offset, float room, float from, float length) {
        return std::min(from, std::max(offset, from + length - room));
    };
    Rect caret = _page->caret_area();
    Vec2 offset = _view->offset(), room = _view->size();
    _view->set_offset({seen(offset.x, room.x, caret.x, caret.w), seen(offset.y, room.y, caret.y, caret.h)});
}

// ---- focus

std::optional<Keyboard> TextInput::keyboard() const {
    return _read_only ? std::nullopt : std::optional(_page->masked() ? Keyboard::PASSWORD : _keyboard);
}

void TextInput::focus_changed(bool has_it) {
    _page->set_active(has_it, !_read_only);
    redraw();
    if (has_it) {
        show_caret();
        return;
    }
    _composed = {};
    _page->set_composed({});
    _view->set_offset({});
    left();
}

void TextInput::touched() {
    if (!focused()) {
        grab_focus();
    } else if (std::optional<Keyboard> kind = keyboard()) {
        // The player may have put the keyboard away.
        Device::main().show_keyboard(*kind, screen_rect());
    }
    show_caret();
}

// At the edge, beside the text.
void TextInput::pointer(PointerEvent& event) {
    PointerEvent on_page = event;
    on_page.position = _page->to_screen().inverse() * event.screen_position;
    _page->pointer(on_page);
    event.captured = on_page.captured;
}

void TextInput::focus_neighbour(bool before) {
    std::vector<TextInput*> fields = Ui::main().root().all<TextInput>();
    std::erase_if(fields, [this](TextInput* field) {
        return field != this && (field->_read_only || !field->visible_in_tree() || !reachable(*field));
    });
    if (fields.empty()) {
        return;
    }
    size_t own = size_t(std::ranges::find(fields, this) - fields.begin());
    TextInput* next = fields[(own + (before ? fields.size() - 1 : 1)) % fields.size()];
    next->grab_focus();
    next->select_all();
}

// ---- keys

bool TextInput::key_pressed(const KeyPress& key) {
    if (!_composed.text.empty()) {
        return true;  // the input method deals with it
    }
    if (take_move(key) || (!_read_only && take_edit(key)) || (key.control && take_shortcut(key))) {
        return true;
    }
    if (key.key == Key::ESCAPE) {
        release_focus();
        return true;
    }
    if (key.key == Key::TAB) {
        focus_neighbour(key.shift);
        return true;
    }
    // Letters arrive once more, as text.
    return key.key <= Key::DIGIT_9 || key.key == Key::SPACE;
}

bool TextInput::take_move(const KeyPress& key) {
    uint32_t at = caret();
    bool leaves_selection = _text.has_selection() && !key.shift;
    switch (key.key) {
        case Key::LEFT:
            at = leaves_selection ? _text.selection_begin()
                 : key.control    ? _text.word_before(at)
                                  : _page->layout().before(at);
            break;
        case Key::RIGHT:
            at = leaves_selection ? _text.selection_end()
                 : key.control    ? _text.word_after(at)
                                  : _page->layout().after(at);
            break;
        case Key::HOME:
            at = key.control ? 0 : _page->line_begin();
            break;
        case Key::END:
            at = key.control ? length() : _page->line_end();
            break;
        default:
            return false;
    }
    move_caret(at, key.shift);
    return true;
}

bool TextInput::take_edit(const KeyPress& key) {
    uint32_t at = caret();
    bool is_another = false;
    switch (key.key) {
        case Key::BACKSPACE:
            is_another = key.control && !_text.has_selection() ? _text.erase(_text.word_before(at), at)
                                                               : _text.take_back(_page->layout().before(at));
            break;
        case Key::DELETE:
            is_another = _text.has_selection()
                             ? _text.erase_selection()
                             : _text.erase(at, key.control ? _text.word_after(at) : _page->layout().after(at));
            break;
        case Key::ENTER:
            if (!key.repeated) {
                enter_pressed();
            }
            return true;
        default:
            return false;
    }
    if (is_another) {
        edited();
    }
    return true;
}

bool TextInput::take_shortcut(const KeyPress& key) {
    switch (key.key) {
        case Key::A:
            select_all();
            return true;
        case Key::C:
            copy();
            return true;
        case Key::X:
            copy();
            if (!_read_only && !_page->masked() && _text.erase_selection()) {
                edited();
            }
            return true;
        case Key::V:
            write(Device::main().clipboard());
            return true;
        default:
            return false;
    }
}

void TextInput::copy() const {
    if (_text.has_selection() && !_page->masked()) {
        Device::main().set_clipboard(_text.selected());
    }
}

// ---- typed text

void TextInput::text_typed(std::string_view text) {
    text_composed({});
    write(text);
}

void TextInput::text_composed(const ComposedText& text) {
    if (_read_only || (_composed.text.empty() && text.text.empty())) {
        return;
    }
    _composed = text;
    _page->set_composed(text);
    show_caret();
}

// ---- surviving a rebuild

void TextInput::take_over(Control& old_control) {
    auto& old = static_cast<TextInput&>(old_control);
    // Whoever heard every edit knows the text, and means what he gives now.
    bool same_as_before = !old.changed.heard() && _given == old._given.value_or("");
    bool says_nothing_new = !_given || same_as_before || text() == old.text();
    if (says_nothing_new) {
        _text.set_text(old.text());
        _text.select(old._text.anchor(), old._text.caret());
    }
    _composed = old._composed;
    _page->set_composed(_composed);
    show_text();
}

}  // namespace engine
