/*
 * Lays a half-transparent black sheet over its parent and centres a panel on it. The constructor
 * sets up title, scroll area and buttons once, while rebuild() replaces only the body by calling
 * the caller's function again. A pressed button runs its action and then frees the dialog, unless
 * the action asks to stay.
 */
#include "showroom/dialog.h"

#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "showroom/style.h"

#include <algorithm>

namespace showroom {

using namespace engine;

Dialog::Dialog(std::string title, Build build, std::vector<DialogAction> actions) : _build(std::move(build)) {
    set_anchors(Anchors::fill());
    add<ColorBox>(Color{0, 0, 0, 0.5f}).set_anchors(Anchors::fill());
    _panel = &add<Panel>(window_box());
    _panel->set_anchors(Anchors::fill());
    _panel->set_fit(Fit::CENTRE, Fit::CENTRE);

    auto& column = _panel->add<Column>(10);
    heading(column, std::move(title), 16);
    _scroll = &column.add<ScrollArea>();
    _body = &_scroll->add<Column>(8);
    auto& buttons = column.add<Row>(8);
    for (DialogAction& action : actions) {
        add_button(buttons, std::move(action));
    }
    rebuild();
    resized.connect([this] { fit(); });
}

void Dialog::rebuild() {
    _body->free_children();
    _build(*_body);
}

// As high as its body, while there is room for the title and the buttons.
void Dialog::fit() {
    // A window 400 wide gives a panel of 370; from 550 on it stays at 520.
    _panel->set_least_size({std::min(520.f, size().x - 30), 0});
    _scroll->set_most_height(size().y - 150);
}

void Dialog::add_button(Row& buttons, DialogAction action) {
    auto& button = buttons.add<Button>(std::move(action.text));
    button.set_share(1);
    if (action.run) {
        button.set_look(main_button());
    }
    // A button without a function counts as false and just closes. free() comes last, so the
    // action still finds the dialog in place.
    button.pressed.connect([this, run = std::move(action.run)] {
        bool stays = run && run();
        if (!stays) {
            free();
        }
    });
}

}  // namespace showroom
