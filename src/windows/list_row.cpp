#include "windows/list_row.h"

#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "items/item_picture.h"
#include "style/sizes.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr float PICTURE = 40, ICON = 26, FOR_A_THUMB = 56;

const SharedLook<ButtonLook>& plain_look() {
    static const SharedLook<ButtonLook> LOOK = ButtonLook(StyleBox{});
    return LOOK;
}

void add_texts(Row& row, const RowLook& look) {
    Color ink = look.title_color ? *look.title_color : look.item.id ? rank_color(look.item.id) : Color{1, 1, 1};
    auto& texts = row.add<Column>(-1);
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    auto& title = texts.add(UiKit::label(look.title, Sizes::TEXT, look.disabled ? UiKit::DIM : ink, true));
    title.set_overflow(Overflow::ELLIPSIS);
    if (!look.about.empty()) {
        texts.add(UiKit::label(look.about, Sizes::LEAST, UiKit::DIM)).set_wrap(true, 2);
    }
}

void add_picture(Row& row, const RowLook& look) {
    if (look.item.id) {
        row.add<ItemPicture>(look.item, PICTURE);
    } else if (!look.icon.empty()) {
        // As wide as the picture of an item, so that the titles of a list stand below each other.
        constexpr float BESIDE = (PICTURE - ICON) / 2;
        row.add<Padding>(BESIDE, 0.f, BESIDE, 0.f)
            .add<PictureBox>(UiKit::icon(look.icon, look.icon_color, 56), Vec2{ICON, ICON})
            .set_fit(Fit::CENTRE, Fit::CENTRE);
    }
}

// Makes rows as they come into view, and frees those that have left it.
class LongList final : public Control {
public:
    LongList(int count, float row_height, std::function<void(Column&, int)> add_row)
        : _count(count), _pitch(row_height + Sizes::GAP), _height(row_height), _add_row(std::move(add_row)) {}

    void follow(ScrollArea& area) {
        _area = &area;
        area.scrolled.connect(life, [this] { fill(); });
        area.resized.connect(life, [this] { fill(); });
        resized.connect([this] { fill(); });  // also in an area that was there before, and has scrolled
        show(0, FIRST);
    }

protected:
    float content_height(float) override { return std::max(float(_count) * _pitch - Sizes::GAP, 0.f); }

private:
    // Before anybody knows how high the window is.
    static constexpr int FIRST = 10;

    void fill() {
        if (!_area) {
            return;
        }
        float scale = std::max(screen_scale(), 0.01f);
        Rect view = _area->screen_rect();
        float top = (view.y - screen_rect().y) / scale, height = view.h / scale;
        show(int(std::floor(top / _pitch)) - 1, int(std::ceil((top + height) / _pitch)) + 1);
    }

    void show(int from, int to) {
        from = std::clamp(from, 0, _count);
        to = std::clamp(to, from, _count);
        std::erase_if(_rows, [&](const auto& row) {
            bool out = row.first < from || row.first >= to;
            if (out) {
                row.second->free();
            }
            return out;
        });
        for (int i = from; i < to; ++i) {
            if (!_rows.contains(i)) {
                auto& row = add<Column>();
                float top = float(i) * _pitch;
                row.set_anchors({0, 0, 1, 0, 0, top, 0, top + _height});
                _add_row(row, i);
                _rows[i] = &row;
            }
        }
    }

    int _count;
    float _pitch, _height;
    std::function<void(Column&, int)> _add_row;
    std::map<int, Control*> _rows;
    Ref<ScrollArea> _area;
};

}  // namespace

KitButton& ListRow::add(Own<KitButton> button) {
    if (button->name.empty()) {
        button->name = _key + " " + button->text();
    }
    button->set_fit(Fit::FILL, Fit::CENTRE);
    Vec2 least = button->own_least_size();
    button->set_least_size({std::max(least.x, FOR_A_THUMB), least.y});
    return _row.add(std::move(button));
}

ListRow add_list_row(Control& list, const std::string& key, RowLook look) {
    constexpr Margins MARGINS{8, 4, 8, 4};
    Color fill = look.chosen ? "#3a3018"_color
                 : look.lit  ? "#404040"_color  // also lighter than the window behind it
                             : "#262626"_color,
          border = look.chosen ? "#f0c850"_color
                   : look.lit  ? "#5c5c5c"_color
                               : "#3a3a3a"_color;
    StyleBox box = UiKit::flat(fill, border, 1, Sizes::ROUND);
    box.margins = MARGINS;
    auto& row = list.add<Panel>(box).add<Row>(8);
    row.set_least_size({0, Sizes::BUTTON});
    Control* to = &row;
    if (look.tapped && !look.disabled) {
        auto& button = row.add<Button>();
        button.name = key;
        button.set_look(plain_look());
        button.pressed.connect(look.tapped);
        to = &button;
        to->set_share(1);
    }
    auto& inside = to->add<Row>(8);
    inside.set_share(1);
    add_picture(inside, look);
    add_texts(inside, look);
    return {row, key};
}

void add_long_list(Control& to, const std::string& name, int count, float row_height,
                   std::function<void(Column&, int)> add_row) {
    auto& list = to.add<LongList>(count, row_height, std::move(add_row));
    list.name = name;
    for (Node* at = &to; at; at = at->parent()) {
        if (auto* area = dynamic_cast<ScrollArea*>(at)) {
            list.follow(*area);
            return;
        }
    }
}

Label& add_text(Control& to, std::string text, float font_size, Color color) {
    auto& label = to.add(UiKit::label(std::move(text), font_size, color));
    label.set_wrap(true);
    return label;
}

void add_nothing(Control& to, std::string text) {
    auto& label = add_text(to, std::move(text), Sizes::SMALL, UiKit::DIM);
    label.set_align(TextAlign::CENTRE);
    label.set_least_size({0, 60});
}

}  // namespace velkor
