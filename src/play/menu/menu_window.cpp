#include "play/menu/menu_window.h"

#include "core/own_character.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/features.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const WindowEntry<MenuWindow> MENU{"MENU"};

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

GameWindow::Heading MenuWindow::heading() const { return {"เมนู", std::string(_game.own_character.name())}; }

bool MenuWindow::shown(const Tile& tile) const {
    constexpr int64_t GAME_MASTER = 11;
    std::string_view key = tile.key;
    const auto& features = _game.part<Features>();
    bool for_me = key == "GM"         ? _game.own_character.user_level() >= GAME_MASTER
                  : key == "AUTOPLAY" ? features.feature_on("autoplay")
                  : key == "ACTIVITY" ? features.feature_on("activity")
                                      : true;
    return for_me && HudActions::can_open(key);
}

int MenuWindow::columns() const {
    constexpr float TILE = 150;
    float width = std::min(most_width(), _game.phone->css.x - 12) - 30;
    return std::clamp(int(width / TILE), 3, 6);
}

// ---- what it lists

std::vector<const MenuWindow::Tile*> MenuWindow::found() const {
    std::vector<const Tile*> tiles;
    std::string wanted = lower_case(trimmed(_query));
    for (const Group& group : groups()) {
        for (const Tile& tile : group.tiles) {
            std::string all = format("%s %s %s %s %s", tile.title, tile.about, tile.also, group.title, tile.key);
            if (shown(tile) && contains(lower_case(all), wanted)) {
                tiles.push_back(&tile);
            }
        }
    }
    return tiles;
}

std::vector<const MenuWindow::Tile*> MenuWindow::recent() const {
    std::vector<const Tile*> tiles;
    for (const Value& key : list(_game.settings.stg, "menu_recent")) {
        for (const Group& group : groups()) {
            auto tile =
                std::ranges::find(group.tiles, as_text(key), [](const Tile& t) { return std::string_view(t.key); });
            if (tile != group.tiles.end() && shown(*tile) && int(tiles.size()) < columns()) {
                tiles.push_back(&*tile);
            }
        }
    }
    return tiles;
}

void MenuWindow::remember(std::string_view key) {
    List used{key};
    for (const Value& other : list(_game.settings.stg, "menu_recent")) {
        if (as_text(other) != key && int(used.size()) < columns()) {
            used.push_back(keep(other));
        }
    }
    set(_game.settings.stg, "menu_recent", std::move(used));
    _game.settings.cfg_save();
}

void MenuWindow::choose(std::string_view key) {
    remember(key);
    _game.winl.close();
    _game.hud_actions.act("menu", Value(key));
}

// ---- how it looks

void MenuWindow::build(Column& body) {
    auto& field = body.add<Padding>(10.f, 8.f, 10.f, 0.f).add<TextField>("ค้นหาเมนู เช่น คลัง, อันดับ, บอท");
    field.name = "menu search";
    field.add_clear_button();
    field.set_font_size(Sizes::SMALL);
    field.set_least_size({0, Sizes::LOW_BUTTON});
    field.set_text(_query);
    Column& all = add_scroll_body(body);
    field.changed.connect([this, &all](const std::string& query) {
        _query = query;
        all.free_children();
        list_tiles(all);
    });
    list_tiles(all);
}

void MenuWindow::list_tiles(Column& list) {
    if (!trimmed(_query).empty()) {
        std::vector<const Tile*> tiles = found();
        tiles.empty() ? add_nothing(list, format("ไม่พบเมนู \"%s\"", trimmed(_query))) : add_grid(list, tiles);
        return;
    }
    if (std::vector<const Tile*> tiles = recent(); !tiles.empty()) {
        add_heading(list, "ใช้ล่าสุด");
        add_grid(list, tiles);
    }
    for (const Group& group : groups()) {
        std::vector<const Tile*> tiles;
        for (const Tile& tile : group.tiles) {
            if (shown(tile)) {
                tiles.push_back(&tile);
            }
        }
        if (!tiles.empty()) {
            add_heading(list, group.title);
            add_grid(list, tiles);
        }
    }
}

void MenuWindow::add_grid(Column& list, const std::vector<const Tile*>& tiles) {
    int across = columns();
    auto& grid = list.add<Grid>(across, 8);
    for (const Tile* tile : tiles) {
        add_tile(grid, *tile);
    }
    // Alone in its row, a tile is as wide as any other.
    for (int i = int(tiles.size()); i < across; ++i) {
        grid.add<Space>();
    }
}

void MenuWindow::add_tile(Control& to, const Tile& tile) {
    constexpr float HEIGHT = 50, ICON_ROOM = 34, ICON = 22;
    // Where many stand in a row, larger letters would say less.
    float about_size = columns() > 4 ? Sizes::LEAST - 1 : Sizes::LEAST;
    auto& button = to.add<Button>();
    button.name = tile.key;
    button.set_look(tile_look());
    button.set_least_size({0, HEIGHT});
    button.set_share(1);
    button.set_margins(Margins::all(8));
    button.pressed.connect([this, key = std::string_view(tile.key)] { choose(key); });

    auto& row = button.add<Row>(8);
    auto& place = row.add<Panel>(UiKit::flat("#33301f"_color, {0, 0, 0, 0}, 0, RADIUS));
    place.set_pointer_mode(PointerMode::IGNORE);
    place.set_least_size({ICON_ROOM, ICON_ROOM});
    place.set_fit(Fit::FILL, Fit::CENTRE);
    place.add<PictureBox>(UiKit::icon(tile.icon, UiKit::GOLD, 56), Vec2{ICON, ICON}).set_fit(Fit::CENTRE, Fit::CENTRE);

    auto& texts = row.add<Column>(-2);
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    auto& title = texts.add(UiKit::label(tile.title, Sizes::NOTE, {1, 1, 1}, true));
    title.set_wrap(true, 2);
    title.set_overflow(Overflow::ELLIPSIS);
    texts.add(UiKit::label(tile.about, about_size, UiKit::DIM)).set_overflow(Overflow::ELLIPSIS);
}

}  // namespace velkor
