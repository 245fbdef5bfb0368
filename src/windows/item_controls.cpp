#include "windows/item_controls.h"

#include "core/game_host.h"
#include "core/own_character.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "items/item_db.h"
#include "items/item_picture.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <algorithm>
#include <memory>

namespace velkor {

ItemCell cell_of(const OwnedItem& item) { return {item.id, item.grade(), item.n}; }

std::string item_title(const OwnedItem& item) {
    std::string title(item_db().name_of(item.id));
    return item.grade() > 0 ? title + format(" +%d", item.grade()) : title;
}

void add_item_head(Control& to, const ItemCell& item, std::string about) {
    auto& row = to.add<Row>(10);
    row.add<ItemPicture>(ItemCell{item.id, item.g, 1});
    auto& texts = row.add<Column>();
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    std::string title(item_db().name_of(item.id));
    if (item.g > 0) {
        title += format(" +%d", item.g);
    }
    if (item.n > 1) {
        title += format(" ×%d", item.n);
    }
    texts.add(UiKit::label(std::move(title), Sizes::TEXT, rank_color(item.id), true)).set_wrap(true);
    if (!about.empty()) {
        add_text(texts, std::move(about), Sizes::LEAST, UiKit::DIM);
    }
}

void add_item_head(Control& to, const OwnedItem& item, std::string about) {
    add_item_head(to, cell_of(item), std::move(about));
}

void add_item_tips(Control& to, GameHost& game, const OwnedItem& item, std::optional<ItemPrice> price) {
    ItemReader reader = ItemReader::from(game.own_character.me);
    if (const Value& merit = at(game.sys_info.info("char"), "cp"); merit.is_number()) {
        reader.merit = as_integer(merit);
    }
    auto& column = to.add<Column>(1);
    for (TipLine& line : tip_lines(item, reader, price)) {
        if (line.text.empty()) {
            add_line(column);
        } else {
            add_text(column, std::move(line.text), Sizes::NOTE, line.color);
        }
    }
}

Own<Button> item_btn(const ItemCell& item, std::string text, std::string about, bool on,
                     std::function<void()> pressed) {
    constexpr float HEIGHT = 54;
    auto button = make<Button>();
    StyleBox box = on ? UiKit::flat("#3a3018"_color, "#f0c850"_color, 2, Sizes::ROUND)
                      : UiKit::flat("#232323"_color, "#3a3a3a"_color, 1, Sizes::ROUND);
    box.margins = {6, 4, 6, 4};
    button->set_look(ButtonLook(box));
    button->set_least_size({0, HEIGHT});
    button->set_share(1);
    button->name = "item " + item.id.key() + " " + text;
    button->pressed.connect(std::move(pressed));
    auto& row = button->add<Row>(6);
    row.add<ItemPicture>(item, 40);
    auto& texts = row.add<Column>();
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    Color ink = item.id ? Color{1, 1, 1} : UiKit::DIM;
    texts.add(UiKit::label(std::move(text), Sizes::NOTE, ink)).set_overflow(Overflow::ELLIPSIS);
    if (!about.empty()) {
        texts.add(UiKit::label(std::move(about), Sizes::LEAST, UiKit::DIM)).set_overflow(Overflow::ELLIPSIS);
    }
    return button;
}

void add_quantity(Control& to, int64_t count, int64_t most, std::function<void(int64_t)> changed) {
    auto now = std::make_shared<int64_t>(std::clamp<int64_t>(count, 1, std::max<int64_t>(most, 1)));
    auto& row = to.add<Row>(6);
    Label* number = nullptr;
    auto add_step = [&](const char* text, int64_t step) {
        auto& button = row.add(UiKit::btn(text, BoxKind::BTN, Sizes::TEXT, Sizes::LOW_BUTTON));
        button.set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
        return std::pair(&button, step);
    };
    std::vector steps{add_step("−10", -10), add_step("−1", -1)};
    number = &row.add(UiKit::label(with_commas(*now), Sizes::TITLE, UiKit::GOLD, true));
    number->set_align(TextAlign::CENTRE);
    number->set_least_size({60, 0});
    number->set_share(1);
    steps.push_back(add_step("+1", 1));
    steps.push_back(add_step("+10", 10));
    steps.push_back(add_step("สุด", most));
    for (auto [button, step] : steps) {
        button->pressed.connect([now, number, most, step, changed] {
            *now = std::clamp<int64_t>(*now + std::min(step, most), 1, std::max<int64_t>(most, 1));
            number->set_text(with_commas(*now));
            changed(*now);
        });
    }
}

void add_swatches(Control& to, const std::vector<Color>& colors, int chosen, std::function<void(int)> changed) {
    constexpr int COLUMNS = 6;
    auto& grid = to.add<Grid>(COLUMNS, 6);
    for (int i = 0; i < int(colors.size()); ++i) {
        auto& button = grid.add<Button>();
        button.name = "swatch " + std::to_string(i);
        StyleBox box;
        box.fill = colors[size_t(i)];
        box.radius = Sizes::ROUND;
        box.set_border(i == chosen ? "#ffd75a"_color : Color{0, 0, 0, 0.5f}, i == chosen ? 4 : 1);
        button.set_look(ButtonLook(box));
        button.set_least_size({0, Sizes::LOW_BUTTON});
        button.set_share(1);
        button.pressed.connect([i, changed] { changed(i); });
    }
}

}  // namespace velkor
