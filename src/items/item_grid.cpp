#include "items/item_grid.h"

#include "engine/base/text.h"
#include "engine/ui/text_style.h"
#include "engine/ui/ui.h"
#include "items/item_picture.h"
#include "style/ui_kit.h"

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
constexpr float EMPTY_HEIGHT = 60;

}  // namespace

// All cells in one control, as there may be hundreds. Only those around the view are drawn.
class ItemGrid::Cells final : public Control {
public:
    explicit Cells(ItemGrid& grid) : _grid(grid) { keep_state(); }

    int selected = -1;
    int columns = 0, rows = 0;
    size_t slots = 0;
    std::string empty_text = "ไม่มีไอเทม";

    std::string_view shown_text() const override { return count() == 0 ? std::string_view(empty_text) : ""; }
    std::string_view key() const override { return _grid.name; }

    const std::vector<ItemCell>& cells() const { return _cells; }
    void set_cells(std::vector<ItemCell> cells) { _cells = std::move(cells); }

    bool acts() const override { return true; }
    std::vector<Part> parts() const override {
        Rows seen = rows_in_view(0);
        int across = columns_in(size().x), end = std::min(int(_cells.size()), seen.end * across);
        std::vector<Part> all;
        for (int i = seen.begin * across; i < end; ++i) {
            const ItemCell& cell = _cells[size_t(i)];
            all.push_back({place_of(i), size_t(cell.id.packed()) * 257 + size_t(cell.g)});
        }
        return all;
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
        }
    }

    void pointer(PointerEvent& event) override {
        if (event.left_press()) {
            _pressed = item_at(event.position);
        } else if (event.kind == PointerKind::CANCEL) {
            _pressed.reset();
        } else if (event.kind == PointerKind::RELEASE) {
            std::optional<Id> pressed = std::exchange(_pressed, std::nullopt);
            if (pressed && pressed == item_at(event.position)) {
                int cell = cell_at(event.position);
                bool twice = std::exchange(_tapped, cell) == cell && Ui::main().taps_twice();
                (twice ? _grid.double_tapped : _grid.tapped)(cell);
            }
        }
    }

    void take_over(Control& old) override {
        _pressed = static_cast<Cells&>(old)._pressed;
        _tapped = static_cast<Cells&>(old)._tapped;
    }

private:
    int count() const { return int(std::max(_cells.size(), slots)); }

    static ItemCell cell(size_t index, const std::vector<ItemCell>& cells) {
        return index < cells.size() ? cells[index] : ItemCell();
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

    std::optional<Id> item_at(Vec2 point) const {
        int index = cell_at(point);
        return index < 0 ? std::nullopt : std::optional(_cells[size_t(index)].id);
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
    std::optional<Id> _pressed;  // what a finger is on
    int _tapped = -1;            // the cell that was tapped last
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
