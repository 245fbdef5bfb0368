// An item as a picture: its icon, how often it was upgraded, and how many there are.
//
//     row.add<ItemPicture>(ItemCell{id, 7, 1});
//     label.set_color(rank_color(id));
#pragma once

#include "engine/ui/control.h"
#include "items/item_grid.h"

#include <string_view>

namespace velkor {

using namespace engine;

class ItemPicture : public Control {
public:
    explicit ItemPicture(const ItemCell& item, float side = 44);

    static void paint(Canvas& canvas, const ItemCell& item, Rect rect, float icon);

protected:
    void draw(Canvas& canvas) override;

private:
    ItemCell _item;
};

// How rare it is, from 0 to 5.
Color rank_color(Id item);
std::string_view rank_name(Id item);

}  // namespace velkor
