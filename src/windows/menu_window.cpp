#include "windows/menu_window.h"

#include "app_core/own_character.h"
#include "app_core/settings.h"
#include "engine/ui/button.h"
#include "engine/ui/picture_box.h"
#include "ui_toolkit/ui_kit.h"
#include "windows/form.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr float RADIUS = 8;

const SharedLook<ButtonLook>& tile_look() {
    static const Theme* made_for = nullptr;
    static SharedLook<ButtonLook> look;
    if (made_for != &VkTheme::t()) {
        made_for = &VkTheme::t();
        ButtonLook tile(UiKit::flat("#262626"_color, "#3a3a3a"_color, 1, RADIUS));
        tile.hover.box = UiKit::flat("#2e2a20"_color, UiKit::GOLD2, 1, RADIUS);
        tile.pressed.box = UiKit::flat("#3a3220"_color, UiKit::GOLD, 1, RADIUS);
        look = tile;
    }
    return look;
}

void add_heading(Column& list, const char* text) {
    if (VkTheme::is_pc()) {
        list.add(UiKit::label(text, 12, UiKit::DIM, true));
        return;
    }
    auto& row = list.add<Row>(8);
    auto& mark = row.add<ColorBox>(UiKit::GOLD);
    mark.set_least_size({3, 14});
    mark.set_fit(Fit::FILL, Fit::CENTRE);
    row.add(UiKit::label(text, 13, UiKit::GOLD, true));
    auto& line = row.add<ColorBox>(UiKit::GOLD.faded(0.22f));
    line.set_least_size({0, 1});
    line.set_fit(Fit::FILL, Fit::CENTRE);
    line.set_share(1);
}

}  // namespace

const std::vector<MenuWindow::Group>& MenuWindow::groups() {
    static const std::vector<Group> GROUPS{
        {"char", "ตัวละคร", {{"VEHICLE", "bike", "ยานพาหนะ", "ขึ้น / ลง"}}},
        {"social", "สังคม", {{"CHAT", "chat", "แชท", "ทั่วไป · ปาร์ตี้ · กระซิบ"}}},
        {"sys",
         "ระบบ",
         {{"CHANNEL", "layers", "เลือกเซิร์ฟเวอร์", "ย้ายแชนแนล"},
          {"HUDEDIT", "sliders", "จัดตำแหน่งปุ่ม", "ย้าย / ย่อขยาย / ถนัดซ้าย"},
          {"QUIT", "full", "ออกจากเกม", "กลับหน้าเข้าสู่ระบบ"}}},
    };
    return GROUPS;
}

GameWindow::Heading MenuWindow::heading() const { return {"เมนู", std::string(text(_own_character.me, "name"))}; }

void MenuWindow::build(Column& body) {
    constexpr int COLUMNS = 4;
    Column& list = add_scroll_body(body);
    for (const Group& group : groups()) {
        add_heading(list, group.title);
        auto& grid = list.add<Grid>(COLUMNS, 8);
        for (const Tile& tile : group.tiles) {
            add_tile(grid, tile);
        }
        // Alone in its row, a tile is as wide as any other.
        for (size_t i = group.tiles.size(); i < COLUMNS; ++i) {
            grid.add<Space>();
        }
    }
    add_sharpness(list);
}

void MenuWindow::add_sharpness(Column& list) {
    static constexpr std::array SCALES{0.6, 0.7, 0.85, 1.0};
    auto current = std::ranges::find(SCALES, real(_settings.stg, "scale", 1));
    auto choose = [this](int index) {
        set(_settings.stg, "scale", SCALES[size_t(index)]);
        _settings.cfg_save();
        _settings.cfg_apply();
    };
    add_choice(add_card(list), "ความละเอียดภาพ 3D", {"60%", "70%", "85%", "100%"}, int(current - SCALES.begin()),
               choose);
}

void MenuWindow::add_tile(Control& to, const Tile& tile) {
    constexpr float HEIGHT = 50, ICON_ROOM = 34, ICON = 22;
    auto& button = to.add<Button>();
    button.name = tile.key;
    button.set_look(tile_look());
    button.set_least_size({0, HEIGHT});
    button.set_share(1);
    button.set_margins(Margins::all(8));
    button.pressed.connect([this, key = std::string(tile.key)] { chosen(key); });

    auto& row = button.add<Row>(10);
    auto& place = row.add<Panel>(UiKit::flat("#33301f"_color, {0, 0, 0, 0}, 0, RADIUS));
    place.set_pointer_mode(PointerMode::IGNORE);
    place.set_least_size({ICON_ROOM, ICON_ROOM});
    place.set_fit(Fit::FILL, Fit::CENTRE);
    place.add<PictureBox>(UiKit::icon(tile.icon, UiKit::GOLD, 56), Vec2{ICON, ICON}).set_fit(Fit::CENTRE, Fit::CENTRE);

    auto& texts = row.add<Column>();
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    texts.add(UiKit::label(tile.title, 12, {1, 1, 1}, true));
    texts.add(UiKit::label(tile.about, 9, UiKit::DIM)).set_overflow(Overflow::ELLIPSIS);
}

}  // namespace velkor
