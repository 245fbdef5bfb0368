#include "items/item_grid.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/text_style.h"
#include "items/item_picture.h"
#include "items/shield.h"
#include "looks/ui_kit.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace velkor {
namespace {

constexpr float CELL = 54;  // the height of a cell, and its width if nothing is left over
constexpr float LEAST_CELL = 30;
constexpr float GAP = 5;
constexpr float PAD = 8;
constexpr float ICON = 43;
constexpr double DOUBLE_TAP = 0.45;
constexpr double TO_SEE_IT = 0.25;  // what has come to lie there
constexpr double BRIGHTENS = 0.1;   // after that
constexpr double HAMMERING = 0.3;   // between two taps of a finger that doesn't look
constexpr float EMPTY_HEIGHT = 60;

}  // namespace

// All cells in one control, as there may be hundreds. Only those around the view are drawn.
class ItemGrid::Cells final : public Control {
public:
    // The window is built anew after the first tap, and the second one shall still count.
    explicit Cells(ItemGrid& grid) : _grid(grid) { keep_state(); }

    int selected = -1;
    int columns = 0, rows = 0;
    size_t slots = 0;
    std::string empty_text = "ไม่มีไอเทม";

    std::string_view shown_text() const override { return count() == 0 ? std::string_view(empty_text) : ""; }
    std::string_view key() const override { return _grid.name; }

    const std::vector<ItemCell>& cells() const { return _cells; }
    void set_cells(std::vector<ItemCell> cells) {
        std::vector<ItemCell> before = std::exchange(_cells, std::move(cells));
        keep_off_what_came(before);
    }

    void scrolled() {
        Rows seen = rows_in_view(0);
        if (seen.begin < _drawn.begin || seen.end > _drawn.end) {
            redraw();
        }
    }
    void resized() {
        if (rows > 0) {
            relayout();
        }
        scrolled();
    }

    Rect on_screen(int cell) const {
        Rect all = screen_rect(), place = place_of(cell);
        float scale = screen_scale();
        return {all.x + place.x * scale, all.y + place.y * scale, place.w * scale, place.h * scale};
    }

protected:
    float content_height(float width) override {
        if (count() == 0) {
            return EMPTY_HEIGHT;
        }
        int across = columns_in(width), lines = (count() + across - 1) / across;
        return 2 * PAD + float(lines) * (cell_height() + GAP) - GAP;
    }

    void draw(Canvas& canvas) override {
        if (count() == 0 && default_font()) {
            canvas.text(*default_font(), 13, empty_text, {0, 40}, {.color = UiKit::DIM}, TextAlign::CENTRE, size().x);
        }
        // A screen more on either side, so that scrolling seldom has to draw anew.
        _drawn = rows_in_view(_grid.size().y);
        int across = columns_in(size().x), end = std::min(count(), _drawn.end * across);
        for (int i = _drawn.begin * across; i < end; ++i) {
            draw_cell(canvas, cell(size_t(i), _cells), place_of(i), i == selected);
            if (float darkness = darkness_of(size_t(i)); darkness > 0) {
                canvas.fill(place_of(i), VkTheme::map("#1a1a1a"_color).faded(darkness));
            }
        }
    }

    void update(double) override {
        redraw();
        set_updating(std::ranges::any_of(_awake_from, [](double time) { return now() < time + BRIGHTENS; }));
    }

    void pointer(PointerEvent& event) override {
        if (event.left_press()) {
            _pressed = now();
        } else if (event.kind == PointerKind::CANCEL) {
            _pressed.reset();
        } else if (event.kind == PointerKind::RELEASE) {
            if (std::optional<double> pressed = std::exchange(_pressed, std::nullopt)) {
                tap(cell_at(event.position), *pressed);
            }
        }
    }

    void take_over(Control& old) override {
        const Cells& other = static_cast<Cells&>(old);
        _pressed = other._pressed;
        _last = other._last;
        _awake_from = other._awake_from;
        set_updating(other.updating());
        keep_off_what_came(other._cells);
    }

private:
    int count() const { return int(std::max(_cells.size(), slots)); }

    static ItemCell cell(size_t index, const std::vector<ItemCell>& cells) {
        return index < cells.size() ? cells[index] : ItemCell();
    }

    // Lists close up while a finger is on its way to what lay there, or down on it already.
    void keep_off_what_came(const std::vector<ItemCell>& before) {
        auto are_alike = [](const ItemCell& a, const ItemCell& b) { return a.id == b.id && a.g == b.g; };
        _awake_from.resize(std::max(_cells.size(), before.size()));
        if (before.empty()) {
            return;
        }
        bool next_has_changed = false;
        for (size_t i = _awake_from.size(); i-- > 0;) {
            ItemCell old = cell(i, before);
            // Of several that look alike any may have gone.
            bool moves_along = next_has_changed && are_alike(old, cell(i + 1, before));
            next_has_changed = moves_along || !are_alike(old, cell(i, _cells));
            if (next_has_changed) {
                _awake_from[i] = now() + TO_SEE_IT;
                set_updating(true);
            }
        }
    }

    // What has come to lie there comes out of the dark: until then it takes no tap.
    float darkness_of(size_t index) const {
        constexpr float DARKEST = 0.6f;
        if (!cell(index, _cells).id || index >= _awake_from.size()) {
            return 0;
        }
        double left = (_awake_from[index] + BRIGHTENS - now()) / (TO_SEE_IT + BRIGHTENS);
        return DARKEST * float(std::clamp(left, 0.0, 1.0));
    }

    struct Rows {
        int begin = 0, end = 0;
    };
    Rows rows_in_view(float more) const {
        float top = _grid.offset().y - PAD - more, bottom = _grid.offset().y + _grid.size().y + more;
        int lines = (count() + columns_in(size().x) - 1) / columns_in(size().x);
        return {std::clamp(int(std::floor(top / (cell_height() + GAP))), 0, lines),
                std::clamp(int(std::ceil(bottom / (cell_height() + GAP))), 0, lines)};
    }

    int columns_in(float width) const {
        return columns > 0 ? columns : std::max(1, int((width - 2 * PAD + GAP) / (CELL + GAP)));
    }

    float cell_height() const {
        float room = _grid.size().y;
        return rows > 0 && room > 0 ? std::clamp((room - 2 * PAD + GAP) / float(rows) - GAP, LEAST_CELL, CELL) : CELL;
    }

    float cell_width() const {
        auto count = float(columns_in(size().x));
        return (size().x - 2 * PAD - GAP * (count - 1)) / count;
    }

    Rect place_of(int index) const {
        int across = columns_in(size().x), column = index % across, row = index / across;
        float width = cell_width(), height = cell_height();
        return {PAD + float(column) * (width + GAP), PAD + float(row) * (height + GAP), width, height};
    }

    // -1 between the cells.
    int cell_at(Vec2 point) const {
        for (size_t i = 0; i < _cells.size(); ++i) {
            if (place_of(int(i)).contains(point)) {
                return int(i);
            }
        }
        return -1;
    }

    void tap(int index, double pressed) {
        if (index < 0) {
            return;
        }
        // Lists close up under a finger that goes on tapping: what comes to lie there is only looked at.
        bool sleeps = pressed < _awake_from[size_t(index)];
        Id item = sleeps ? Id() : _cells[size_t(index)].id;
        auto again_within = [&](double pause) { return index == _last.index && now() - _last.time < pause; };
        bool stranger = sleeps || (again_within(HAMMERING) && (_last.stranger || item != _last.item));
        bool twice = again_within(DOUBLE_TAP) && !stranger && !_last.twice && item == _last.item;
        _last = {index, item, now(), twice, stranger};
        if (!sleeps) {
            (twice ? _grid.double_tapped : _grid.tapped)(index);
        }
    }

    static void draw_cell(Canvas& canvas, const ItemCell& cell, Rect at, bool chosen) {
        canvas.fill(at, VkTheme::map("#1a1a1a"_color));
        canvas.fill({at.x + 1, at.y + 1, at.w - 2, 1}, VkTheme::map("#3a3a3a"_color));
        // Black would be lost on the dark blue of the other themes.
        canvas.frame(at, VkTheme::is_pc() ? "#0e0e0e"_color : VkTheme::map("#4a4a4a"_color));
        if (chosen) {
            canvas.frame(at.grown(-1), UiKit::GOLD, 2);
        }
        ItemPicture::paint(canvas, cell, at, std::min({ICON, at.w, at.h}));
    }

    ItemGrid& _grid;
    Rows _drawn;
    std::vector<ItemCell> _cells;
    std::vector<double> _awake_from;  // for each cell
    std::optional<double> _pressed;   // since when a finger is down
    struct Tap {
        int index = -1;
        Id item = {};
        double time = 0;
        bool twice = false;     // it was the second of two
        bool stranger = false;  // the finger had been busy with another item
    };
    Tap _last;
};

ItemGrid::ItemGrid() : _cells(&add<Cells>(*this)) {
    set_pointer_mode(PointerMode::STOP);
    scrolled.connect(life, [this] { _cells->scrolled(); });
    resized.connect(life, [this] { _cells->resized(); });
}

void ItemGrid::set_cells(std::vector<ItemCell> cells, int selected) {
    _cells->set_cells(std::move(cells));
    _cells->selected = selected;
    _cells->relayout();
    _cells->redraw();
}

const std::vector<ItemCell>& ItemGrid::cells() const { return _cells->cells(); }

void ItemGrid::set_columns(int columns) {
    _cells->columns = columns;
    _cells->relayout();
}

void ItemGrid::set_rows(int rows) {
    _cells->rows = rows;
    _cells->relayout();
}

Rect ItemGrid::cell_on_screen(int cell) const { return _cells->on_screen(cell); }

void ItemGrid::set_room(size_t cells) {
    _cells->slots = cells;
    _cells->relayout();
    _cells->redraw();
}

void ItemGrid::set_empty_text(std::string text) {
    _cells->empty_text = std::move(text);
    _cells->redraw();
}

}  // namespace velkor
