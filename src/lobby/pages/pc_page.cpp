/*
 * Builds a page of controls from its records in a JSON table and keeps a flat list of items beside
 * them, each with its path, group and rectangle. read() walks the records, read_each() repeats
 * some of them, add_item() makes the nodes and grows the group rectangles, and find_edges() then
 * settles where each group keeps. Lookups go through the item list in reading order. Stored
 * rectangles stay in design units; arrange() converts them with to_page(), so whoever changes one
 * must ask for a relayout.
 */
#include "lobby/pages/pc_page.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "lobby/pages/lobby_paint.h"
#include "lobby/pages/lobby_sprite.h"
#include "style/vk_theme.h"

#include <algorithm>

namespace velkor {
namespace {

Rect read_rect(const Value& v) {
    auto number = [&v](size_t i) { return float(as_real(at(v, i))); };
    return {number(0), number(1), number(2), number(3)};
}

Rect unite(Rect a, Rect b) {
    float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.right(), b.right()) - x, std::max(a.bottom(), b.bottom()) - y};
}

TextAlign read_align(std::string_view name) {
    return name == "center" ? TextAlign::CENTRE : name == "right" || name == "end" ? TextAlign::RIGHT : TextAlign::LEFT;
}

// With slot = 3, "SLOT{slot}" becomes "SLOT3". Words are put in by the order of their names, so a
// placeholder that a word itself brings in is filled only if its name sorts later.
std::string filled(std::string_view text, const std::map<std::string, std::string>& words) {
    std::string result(text);
    for (const auto& [name, word] : words) {
        if (result.find('{') == result.npos) {
            break;
        }
        result = replaced(result, format("{%s}", name), word);
    }
    return result;
}

// Compares whole parts of a path: "CARD/LOGIN_PAGE_OK" ends with "LOGIN_PAGE_OK", but not with
// "PAGE_OK", which has no slash before it.
bool ends_with_path(std::string_view path, std::string_view end) {
    return path.ends_with(end) && (path.size() == end.size() || path[path.size() - end.size() - 1] == '/');
}

// The path itself, at any depth, or something that lies in it.
bool lies_in(std::string_view path, std::string_view above) {
    // The first hit may be part of a longer name, so the search goes on: for "CARD" in
    // "CARD2/CARD/X" the first hit is refused because of the "2", and the second one counts.
    for (size_t at = path.find(above); at != path.npos; at = path.find(above, at + 1)) {
        size_t end = at + above.size();
        if ((at == 0 || path[at - 1] == '/') && (end == path.size() || path[end] == '/')) {
            return true;
        }
    }
    return false;
}

}  // namespace

// ---- reading

PcPage::PcPage(std::string_view page) {
    name = page;
    set_anchors(Anchors::fill());
    set_pointer_mode(PointerMode::IGNORE);
    read(list(record(tables().record("ui/lobby/pages.json"), page), "items"), {}, {});
    // Must come after read(), as the group rectangles are complete only then.
    find_edges();
}

void PcPage::read(const List& items, const Words& words, Vec2 moved) {
    for (const Value& item : items) {
        if (at(item, "each").is_array()) {
            read_each(item, words, moved);
        } else {
            add_item(item, words, moved);
        }
    }
}

// The same parts several times, a step further each time.
void PcPage::read_each(const Value& loop, Words words, Vec2 moved) {
    const Value& step = at(loop, "step");
    int index = 0;
    // At least 1, since the index is divided by it. Without "columns" the turns go straight down.
    auto per_row = int(std::max<int64_t>(1, integer(loop, "columns", 1)));
    for (const Value& turn : list(loop, "each")) {
        for (const auto& [key, word] : as_record(turn)) {
            words[key] = value_text(word);
        }
        // With 3 columns, index 4 stands at across 1 and down 1, so a step of 100 by 50 moves it
        // by 100 and 50. Offsets of loops within loops add up.
        int across = index % per_row, down = index / per_row;
        Vec2 by{float(as_real(at(step, size_t(0))) * across), float(as_real(at(step, size_t(1))) * down)};
        read(list(loop, "items"), words, moved + by);
        ++index;
    }
}

void PcPage::add_item(const Value& record, const Words& words, Vec2 moved) {
    static const std::map<std::string_view, int> KINDS{{"box", 0}, {"spr", SPRITE}, {"txt", TEXT}, {"inp", INPUT}};
    auto kind = KINDS.find(text(record, "t"));
    // Left before the group is touched, so an unknown kind has no effect on the layout.
    if (kind == KINDS.end()) {
        return;
    }
    Item item;
    item.kind = kind->second;
    item.path = filled(text(record, "p"), words);
    item.group = filled(text(record, "top"), words);
    item.rect = read_rect(at(record, "r")).moved(moved);
    item.color = text(record, "col", "ink");
    item.font_size = float(real(record, "fs", 12));
    item.align = read_align(text(record, "ta"));
    item.lines = int(integer(record, "lines", 1));
    item.from_top = text(record, "down") == "top";
    // The mere presence of a value other than null hides the part; what it says isn't looked at.
    bool hidden = !at(record, "h").is_null();

    // The first item starts the rectangle of its group even when hidden. Later hidden ones don't
    // widen it, so they can't change which edges the group keeps to.
    auto [group, is_new] = _groups.try_emplace(item.group, Group{.rect = item.rect});
    if (!is_new && !hidden) {
        group->second.rect = unite(group->second.rect, item.rect);
    }
    item.node = make_node(item, record, words);
    if (item.node) {
        item.node->set_visible(!hidden);
    }
    // Boxes are kept too, though they have no node: box(), hit() and set_text() find their places
    // here.
    _items.push_back(std::move(item));
}

Control* PcPage::make_node(const Item& item, const Value& record, const Words& words) {
    switch (item.kind) {
        case SPRITE: {
            auto& sprite = add<LobbySprite>(filled(text(record, "tex"), words), read_rect(at(record, "src")));
            sprite.set_opacity(float(real(record, "op", 1)));
            return &sprite;
        }
        case TEXT: {
            FitText& label = make_text(item, filled(text(record, "txt"), words));
            // Starts from the paint that make_text() has set, so that its colour and shadow
            // survive.
            TextPaint paint = label.paint();
            paint.bold = truth(record, "bold");
            paint.outline = float(real(record, "outline"));
            paint.outline_color = "#4a2430"_color;
            label.set_paint(paint);
            return &label;
        }
        case INPUT: {
            auto& field = add<TextField>(filled(text(record, "txt"), words));
            // The last part of the path. Without a slash rfind() gives npos, and adding 1 wraps to
            // 0, which takes the whole path.
            field.name = item.path.substr(item.path.rfind('/') + 1);
            field.set_look(lobby_field());
            field.set_font_size(item.font_size);
            return &field;
        }
        default:
            return nullptr;
    }
}

FitText& PcPage::make_text(const Item& item, std::string text) {
    auto& label = add<FitText>(std::move(text), item.font_size);
    label.set_pointer_mode(PointerMode::IGNORE);
    label.set_align(item.align, item.from_top ? Fit::START : Fit::CENTRE);
    label.set_lines(item.lines);
    TextPaint paint{.color = lobby_color(item.color), .shadow_color = {0, 0, 0, 0.6f}};
    paint.shadow = {0, 1};
    label.set_paint(paint);
    return label;
}

void PcPage::find_edges() {
    // Within 8 units of an edge counts as touching it. Across 844 units, 5 to 300 keeps to the
    // start, 600 to 840 to the end, 5 to 840 to both, and 300 to 500 to the middle.
    auto keeps = [](float start, float end, float length) {
        constexpr float NEAR = 8;
        bool at_start = start <= NEAR, at_end = end >= length - NEAR;
        return at_start && at_end ? Keeps::BOTH : at_end ? Keeps::END : at_start ? Keeps::START : Keeps::MIDDLE;
    };
    for (auto& [group_name, group] : _groups) {
        group.across = keeps(group.rect.x, group.rect.right(), DESIGN.x);
        group.down = keeps(group.rect.y, group.rect.bottom(), DESIGN.y);
    }
}

// ---- finding

std::vector<Control*> PcPage::nodes(std::string_view path_end, int kinds) const {
    std::vector<Control*> found;
    for (const Item& item : _items) {
        // `kinds` is a set of bits. A box has kind 0 and so matches none of them.
        if (item.node && (item.kind & kinds) && ends_with_path(item.path, path_end)) {
            found.push_back(item.node);
        }
    }
    return found;
}

std::vector<Control*> PcPage::nodes_under(std::string_view path, int kinds) const {
    std::vector<Control*> found;
    for (const Item& item : _items) {
        if (item.node && (item.kind & kinds) && lies_in(item.path, path)) {
            found.push_back(item.node);
        }
    }
    return found;
}

// The first match in reading order. With `kinds` 0 it looks for boxes, which the bit test could
// not find. The pointer stays good because items are added only while the page is read.
const PcPage::Item* PcPage::find(std::string_view path_end, int kinds) const {
    for (const Item& item : _items) {
        bool wanted = kinds == 0 ? item.kind == 0 : (item.kind & kinds) != 0;
        if (wanted && ends_with_path(item.path, path_end)) {
            return &item;
        }
    }
    return nullptr;
}

std::optional<PcPage::Place> PcPage::box(std::string_view path_end) const {
    const Item* item = find(path_end, 0);
    return item ? std::optional(Place{item->rect, item->group, item->path}) : std::nullopt;
}

TextField* PcPage::edit(std::string_view path_end) const {
    const Item* item = find(path_end, INPUT);
    return item ? static_cast<TextField*>(item->node) : nullptr;
}

// ---- changing

void PcPage::show_path(std::string_view path_end, bool on) {
    for (Control* node : nodes(path_end)) {
        node->set_visible(on);
    }
}

void PcPage::show_under(std::string_view path, bool on) {
    for (Control* node : nodes_under(path)) {
        node->set_visible(on);
    }
}

FitText* PcPage::set_text(std::string_view path_end, std::string text, std::optional<Color> color) {
    // A text of the design comes first, then one made by an earlier call, and only then a new one
    // in a box. Remembering it in _made_texts keeps a second call from laying another label over
    // the first, and the entry in _extras lets arrange() place it.
    FitText* label = nullptr;
    if (const Item* item = find(path_end, TEXT)) {
        label = static_cast<FitText*>(item->node);
    } else if (auto made = _made_texts.find(path_end); made != _made_texts.end()) {
        label = made->second;
    } else if (const Item* room = find(path_end, 0)) {
        label = &make_text(*room, "");
        _extras.push_back({label, {room->rect, room->group, room->path}});
        _made_texts.emplace(path_end, label);
    }
    if (label) {
        label->set_text(std::move(text));
        if (color) {
            label->set_color(*color);
        }
    }
    return label;
}

void PcPage::set_width(std::string_view path_end, float width) {
    for (Item& item : _items) {
        if (item.kind == SPRITE && ends_with_path(item.path, path_end)) {
            // In design units, so the relayout below is what makes it visible. A width of zero or
            // less hides the picture, and a larger one shows it again even if show_path() had
            // hidden it.
            item.rect.w = width;
            item.node->set_visible(width > 0);
        }
    }
    relayout();
}

// Lays a button without a look of its own over the box, so the pictures beneath remain what is
// seen. Null when the design has no such box.
Button* PcPage::hit(std::string_view path_end, std::function<void()> pressed, float pad) {
    std::optional<Place> place = box(path_end);
    if (!place) {
        return nullptr;
    }
    place->rect = place->rect.grown(pad);
    auto& button = add_extra<Button>(*place);
    button.name = path_end;
    button.set_look(ButtonLook(StyleBox{}));
    // Collected once, as plain pointers: the sprites have to live as long as the button does.
    std::vector<Control*> sprites = nodes_under(path_end, SPRITE);
    auto set_held = [sprites](bool held) {
        for (Control* sprite : sprites) {
            // The cast holds because make_node() makes a LobbySprite for each item of kind SPRITE.
            static_cast<LobbySprite*>(sprite)->set_held(held);
        }
    };
    button.went_down.connect([set_held] { set_held(true); });
    button.went_up.connect([set_held] { set_held(false); });
    button.pressed.connect(std::move(pressed));
    return &button;
}

// ---- places

void PcPage::set_safe_area(Rect area) {
    if (!(_safe == area)) {
        _safe = area;
        relayout();
    }
}

Rect PcPage::to_page(const Place& place) const {
    auto found = _groups.find(place.group);
    // A group that the design doesn't know keeps to the middle both ways.
    Group group = found == _groups.end() ? Group() : found->second;
    // Until an area with a width is set, the whole page is free.
    Rect safe = _safe.w > 0 ? _safe : Rect{0, 0, size().x, size().y};
    // For a free area from 50 to 950 and a design of 844, the start moves by 50, the end by 950 -
    // 844 = 106, and the middle by (50 + 950 - 844) / 2 = 78. Sizes stay as designed.
    auto shift = [](Keeps keeps, float start, float end, float design) {
        return keeps == Keeps::START ? start : keeps == Keeps::END ? end - design : (start + end - design) / 2;
    };
    Rect rect = place.rect;
    // Stretched over the full page, not just its safe area: on a page 1266 wide the factor is 1.5,
    // so x 100 and width 200 become 150 and 300.
    if (group.across == Keeps::BOTH) {
        rect.x *= size().x / DESIGN.x;
        rect.w *= size().x / DESIGN.x;
    } else {
        rect.x += shift(group.across, safe.x, safe.right(), DESIGN.x);
    }
    if (group.down == Keeps::BOTH) {
        rect.y *= size().y / DESIGN.y;
        rect.h *= size().y / DESIGN.y;
    } else {
        rect.y += shift(group.down, safe.y, safe.bottom(), DESIGN.y);
    }
    return rect;
}

void PcPage::arrange() {
    for (const Item& item : _items) {
        if (item.node) {
            place_child(*item.node, to_page({item.rect, item.group, item.path}));
        }
    }
    // Extras may go away before the page does, so those whose reference has become null are
    // dropped before the loop uses them. Items hold plain pointers instead, and their nodes must
    // stay.
    std::erase_if(_extras, [](const Extra& extra) { return !extra.node; });
    for (const Extra& extra : _extras) {
        fit_child(*extra.node, to_page(extra.place));
    }
}

// Fields and texts took their colours from the theme when they were made, so these are looked up
// again; the rest only needs a redraw. Texts of the design lose a colour given through set_text().
void PcPage::paint_anew() {
    for (const Item& item : _items) {
        if (item.kind == INPUT) {
            static_cast<TextField*>(item.node)->set_look(lobby_field());
        } else if (item.kind == TEXT) {
            static_cast<FitText*>(item.node)->set_color(lobby_color(item.color));
        }
    }
    for (Control* control : all<Control>()) {
        control->redraw();
    }
}

}  // namespace velkor
