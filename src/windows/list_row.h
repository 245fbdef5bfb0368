// Lists: a row has a picture, two lines of text and buttons.
//
//     for (const Letter& letter : _letters) {
//         ListRow row = add_list_row(list, "letter " + letter.id, {.title = letter.from, .about = letter.title,
//                                                                  .icon = "mail", .tapped = [...] { read(id); }});
//         row.add(UiKit::btn("ลบ", ...));
//     }
//     add_long_list(list, "recipes", int(recipes.size()), 56, [this](Column& to, int i) { add_recipe(to, i); });
//
// The key says which thing the row shows. It names what can be pressed in it, so that a press that is down never passes
// to the next row when the list closes up under the finger.
#pragma once

#include "engine/ui/containers.h"
#include "items/item_grid.h"
#include "style/ui_kit.h"

#include <functional>
#include <optional>
#include <string>

namespace velkor {

using namespace engine;

struct RowLook {
    std::string title;
    std::string about = {};  // the smaller line below
    ItemCell item = {};      // its picture, or ...
    std::string icon = {};   // ... the name of a line drawing
    Color icon_color = UiKit::GOLD;
    std::optional<Color> title_color = {};  // an item's name has the colour of its rank
    bool chosen = false;
    bool disabled = false;
    bool lit = false;                   // lighter than others
    std::function<void()> tapped = {};  // picture and text, not the buttons
};

// Where the row's buttons go.
class ListRow {
public:
    ListRow(Row& row, std::string key) : _row(row), _key(std::move(key)) {}

    KitButton& add(Own<KitButton> button);
    // Anything else, from left to right.
    Row& row() const { return _row; }

private:
    Row& _row;
    std::string _key;
};

ListRow add_list_row(Control& list, const std::string& key, RowLook look);

// Of hundreds of rows only those in view are made, each as high as `row_height`. It stands in a scrolling body.
void add_long_list(Control& to, const std::string& name, int count, float row_height,
                   std::function<void(Column&, int)> add_row);

// A text that wraps.
Label& add_text(Control& to, std::string text, float font_size = 12, Color color = UiKit::INK);
// An empty list says so, or that it still loads.
void add_nothing(Control& to, std::string text);

}  // namespace velkor
