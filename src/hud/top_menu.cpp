#include "hud/top_menu.h"

#include "engine/ui/picture_box.h"
#include "style/fit_text.h"

#include <algorithm>

namespace velkor {

void TopMenu::build() {
    stand({frame().css.x - 250 - frame().map_width(), 8, 250, 38});
    _bot_btn = &add_box(*this, {8, 0, 70, 36}, BoxKind::BTN, 18);
    _bot_lbl = &add_text(*_bot_btn, {4, 0, 62, 36}, "", 12, "#e9e9e9"_color, TextAlign::CENTRE, 2);
    add_hit(*_bot_btn, "bot");
    show_bot();

    float x = 84;
    for (const char* key : {"MENU_INVENTORY_BUTTON", "MENU_CHARACTER_BUTTON", "MENU_SKILL_BUTTON"}) {
        if (!frame().can("menu", key)) {
            continue;
        }
        PcBox& button = add_box(*this, {x, 1, 36, 36}, BoxKind::BTN, 9);
        button.set_margins(Margins::all(3));
        auto& icon = button.add<PictureBox>(frame().atlas.region(key), Vec2{30, 30});
        icon.set_pointer_mode(PointerMode::IGNORE);
        add_hit(button, "menu", key);
        x += 42;
    }

    PcBox& menu = add_box(*this, {214, 1, 36, 36}, BoxKind::BTN, 10);
    Control& room = add_room(menu);
    for (float y : {10.f, 16.5f, 23.f}) {
        auto& bar = room.add<ColorBox>(VkTheme::map("#f0c850"_color));
        bar.set_pointer_mode(PointerMode::IGNORE);
        bar.set_rect({9, y, 18, 2.5f});
    }
    add_hit(menu, "menu_sheet");
}

void TopMenu::set_bot(bool on) {
    _bot_on = on;
    show_bot();
}

void TopMenu::allow_bot(bool allowed) {
    _bot_allowed = allowed;
    show_bot();
}

void TopMenu::show_bot() {
    if (_bot_btn) {
        _bot_btn->set_visible(_bot_allowed && frame().can("bot", nullptr));
        _bot_btn->set_kind(_bot_on ? BoxKind::ON : BoxKind::BTN);
        _bot_lbl->set_text(_bot_on ? "หยุดบอท" : "ออโต้");
    }
}

}  // namespace velkor
