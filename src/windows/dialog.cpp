#include "windows/dialog.h"

#include "engine/base/timers.h"
#include "engine/tree/tree.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/ui.h"
#include "style/sizes.h"
#include "style/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float GAP = 8;
// Lists cut off what reaches out of them, and around a button may be light.
constexpr float GLOW = 6;
constexpr int TITLE_LINES = 4;

}  // namespace

Dialog::Dialog(DialogForm form, Rect room) : _form(std::move(form)), _room(room) {
    constexpr Margins MARGINS{14 - GLOW, 12, 14 - GLOW, 12};
    name = _form.name;
    set_anchors(Anchors::fill());
    auto& veil = add<ColorBox>(Color{0, 0, 0, 0.5f});
    veil.set_anchors(Anchors::fill());
    std::string number = std::to_string(id());  // it is another one than that of the same name before
    veil.name = "veil " + number;
    if (_form.tap_beside_leaves) {
        veil.pointed.connect([this](PointerEvent& event) {
            if (event.left_press()) {
                leave();
            }
        });
    }
    auto& centre = add<Centre>();
    _centre = &centre;
    _panel = &centre.add<PcBox>(BoxKind::BG2, 6.f);
    _panel->name = "panel " + number;
    _panel->set_margins(MARGINS);
    _panel->set_pointer_mode(PointerMode::STOP);

    auto& column = _panel->add<Column>(GAP - GLOW);
    auto& above = column.add<Padding>(GLOW, 0.f, GLOW, 0.f).add<Column>(GAP);
    auto& title = above.add(UiKit::label(_form.title, Sizes::TITLE, _form.title_color.value_or(UiKit::GOLD), true));
    title.set_wrap(true, TITLE_LINES);
    title.set_overflow(Overflow::ELLIPSIS);
    title.set_visible(!_form.title.empty());
    _title = &title;
    _head = &above.add<Column>(6);
    _head->set_visible(bool(_form.head));

    _list = &column.add<ScrollArea>();
    _list->name = _form.name + " body";
    _list->set_margins(Margins::all(GLOW));
    _list->set_follows_end(_form.newest_last);
    _body = &_list->add<Column>(6);
    auto& below = column.add<Padding>(GLOW, 0.f, GLOW, 0.f).add<Column>(GAP);
    _foot = &below.add<Column>(6);
    _foot->set_visible(false);
    add_buttons(below.add<Column>());
    fill();
    place(room);
    if (_form.newest_last) {
        _list->scroll_to_end();
    }
}

void Dialog::add_buttons(Column& column) {
    bool has_end = std::ranges::any_of(_form.buttons, [](const DialogButton& b) { return b.label == "ปิด"; });
    auto& row = column.add<Row>(GAP);
    auto add_one = [&row](std::string label, std::function<void()> pressed, BoxKind kind) {
        auto& button = row.add(UiKit::btn(std::move(label), std::move(pressed), kind, 13, BUTTON_HEIGHT));
        button.set_share(1);
    };
    if (!_form.way_out.empty() && !has_end) {
        add_one(_form.way_out, [this] { leave(); }, BoxKind::BTN);
    }
    for (const DialogButton& button : _form.buttons) {
        add_one(button.label, [this, act = button.act] { press(act); }, button.kind);
    }
    column.set_visible(!row.children().empty());
}

// What it does may close this dialog, or all of them.
void Dialog::press(const DialogAct& act) {
    Ref<Dialog> self = this;
    bool stays = DialogAct(act)();
    if (!stays && self) {
        close();
    }
}

void Dialog::leave() {
    Ref<Dialog> self = this;
    left();
    if (self) {
        close();
    }
}

void Dialog::fill() {
    if (_form.head) {
        _form.head(*_head);
    }
    if (_form.build) {
        _form.build(*_body);
    }
    if (_form.foot) {
        _form.foot(*_foot);
        _foot->set_visible(!_foot->children().empty());
    }
    _list->set_visible(!_body->children().empty());
}

void Dialog::place(Rect room) {
    constexpr float AROUND = 30, ABOVE_AND_BELOW = 8, THREE_LINES = 60;
    bool is_other_room = std::exchange(_room, room) != room;
    _centre->set_rect(room);
    float width = std::min(_form.width, room.w - AROUND);
    _panel->set_least_size({width, 0});
    auto left_for_list = [&] {
        _list->set_least_size({});
        _list->set_most_height(0);
        return std::max(room.h - 2 * ABOVE_AND_BELOW - _panel->least_height(width), 0.f);
    };
    auto& above = static_cast<Control&>(*_head->parent());
    above.set_visible(true);
    float height = left_for_list();
    if (height <= 0 || height < std::min(THREE_LINES, _body->least_height(width))) {
        // Who writes over a phone's keyboard sees what he writes and what was said last, and knows where he is. A field
        // that is hidden would lose the keyboard.
        const Control* field = Ui::main().focus();
        above.set_visible(field && field->below(*_head));
        height = left_for_list();
    }
    if (_form.steady > 0) {
        _list->set_least_size({0, std::min(height, _form.steady) + 2 * GLOW});
    }
    _list->set_most_height(height);
    // A phone's keyboard comes for a field, which has to stay in view.
    const Control* written = Ui::main().focus();
    if (is_other_room && written && written->below(*_list)) {
        _list->reveal(*written);
    }
}

void Dialog::rebuild() {
    _pending = false;
    _head->free_children();
    _body->free_children();
    _foot->free_children();
    fill();
    place(_room);
}

void Dialog::soon() {
    if (!std::exchange(_pending, true)) {
        defer(life, [this] { rebuild(); });
    }
}

void Dialog::set_title(std::string title) { static_cast<Label*>(_title)->set_text(std::move(title)); }

Rect Dialog::title_rect() const {
    Rect line = _title->screen_rect();
    float written = static_cast<Label*>(_title)->layout().size().x / std::max(_title->size().x, 1.f);
    return {line.x, line.y, line.w * std::min(written, 1.f), line.h};
}

}  // namespace velkor
