#include "items/item_picture.h"

#include "engine/base/text.h"
#include "engine/ui/text_style.h"
#include "items/item_db.h"
#include "style/sizes.h"
#include "style/vk_theme.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

struct Rank {
    Color color;
    std::string_view name;
};

constexpr std::array<Rank, 6> RANKS{{{"#ffffff"_color, "ธรรมดา"},
                                     {"#75ffff"_color, "ชั้นสูง"},
                                     {"#f8f832"_color, "หายาก"},
                                     {"#e84de8"_color, "วีรชน"},
                                     {"#ff8e2b"_color, "โบราณ"},
                                     {"#ff3577"_color, "ตำนาน"}}};

const Rank& rank_of(Id item) {
    return RANKS[size_t(std::clamp(item_db().get_def(item).grade, 0, int(RANKS.size()) - 1))];
}

}  // namespace

Color rank_color(Id item) { return rank_of(item).color; }
std::string_view rank_name(Id item) { return rank_of(item).name; }

ItemPicture::ItemPicture(const ItemCell& item, float side) : _item(item) {
    set_least_size({side, side});
    set_fit(Fit::CENTRE, Fit::CENTRE);
    set_pointer_mode(PointerMode::IGNORE);
}

void ItemPicture::draw(Canvas& canvas) {
    Rect rect{0, 0, size().x, size().y};
    if (!_item.id) {
        canvas.box({.fill = VkTheme::map("#1a1a1a"_color), .radius = Sizes::ROUND}, rect);
    }
    paint(canvas, _item, rect, rect.w);
}

void ItemPicture::paint(Canvas& canvas, const ItemCell& item, Rect rect, float icon) {
    if (!item.id) {
        return;
    }
    Vec2 centre = rect.centre();
    canvas.picture(item_db().icon(item.id, item.cls), {centre.x - icon / 2, centre.y - icon / 2, icon, icon});
    if (!default_font()) {
        return;
    }
    TextPaint ink{.color = "#ffd24a"_color, .outline = 1.5f, .outline_color = {0, 0, 0, 0.9f}};
    if (item.g != 0) {
        canvas.text(*default_font(), 11, format("+%d", item.g), {rect.x + 4, rect.y + 13}, ink);
    }
    if (item.n > 1) {
        ink.color = {};
        canvas.text(*default_font(), 11, format("%d", item.n), {rect.x, rect.bottom() - 4}, ink, TextAlign::RIGHT,
                    rect.w - 4);
    }
}

}  // namespace velkor
