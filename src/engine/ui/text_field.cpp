#include "engine/ui/text_field.h"

#include "engine/ui/button.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_page.h"

namespace engine {
namespace {

constexpr float CLEAR_WIDTH = 28;

}  // namespace

TextField::TextField(std::string placeholder) : TextInput(false) {
    set_least_size({120, 0});
    set_placeholder(std::move(placeholder));
}

void TextField::set_centred(bool centred) { page().set_centred(centred); }

void TextField::set_masked(bool masked) { page().set_masked(masked); }

void TextField::add_clear_button() {
    _clear = &add<Button>("✕", 13.f);
    _clear->set_look(ButtonLook(StyleBox{}, neutral::DIM));
    _clear->set_pointer_mode(PointerMode::STOP);  // a mouse would begin to select the text below it
    _clear->set_visible(length() > 0);
    _clear->pressed.connect([this] {
        grab_focus();
        erase_all();
    });
}

void TextField::text_changed() {
    if (_clear) {
        _clear->set_visible(length() > 0);
    }
}

void TextField::arrange_inside(Rect room) {
    float cross = _clear && _clear->visible() ? CLEAR_WIDTH : 0;
    place_child(view(), {room.x, room.y, room.w - cross, room.h});
    if (cross > 0) {
        // As far as the edge, for thumbs.
        place_child(*_clear, {room.right() - cross, 0, size().x - room.right() + cross, size().y});
    }
}

}  // namespace engine
