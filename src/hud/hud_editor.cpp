#include "hud/hud_editor.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace velkor {
namespace {

constexpr Color GOLD = "#c9a45a"_color, LINE = "#8f7a4a"_color, DARK = "#1d1405"_color;

Button& add_tool(Control& row, std::string title, Color fill = "#2a2418"_color, Color ink = "#f3e6c4"_color) {
    StyleBox box{.margins = {9, 5, 9, 5}};
    box.fill = fill;
    box.set_border(LINE, 1);
    box.radius = 5;
    ButtonLook look(box, ink);
    look.pressed.box.fill = fill.lightened(0.2f);
    auto& tool = row.add<Button>(std::move(title), 12.f);
    tool.set_look(look);
    tool.set_least_size({0, 30});
    return tool;
}

void add_words(Control& to, std::string words, Color color, float width = 0) {
    auto& label = to.add<Label>(std::move(words), 12.f);
    label.set_color(color);
    label.set_align(width > 0 ? TextAlign::LEFT : TextAlign::CENTRE);
    label.set_least_size({width, 0});
}

std::string percent(float part) { return std::to_string(std::lround(part * 100)) + "%"; }

float in_hundredths(float value) { return std::round(value * 100) / 100; }

// How far a group has to move until so much of it lies on the screen.
Vec2 way_back(const Rect& group, Vec2 seen, Vec2 screen) {
    auto along = [](float from, float length, float least, float room) {
        return std::max(least - from - length, std::min(0.f, room - least - from));
    };
    return {along(group.x, group.w, seen.x, screen.x), along(group.y, group.h, seen.y, screen.y)};
}

}  // namespace

// A rectangle with a name for each group. It takes all fingers.
class HudEditor::Frames final : public Control {
public:
    explicit Frames(const HudEditor& editor) : _editor(editor) { set_pointer_mode(PointerMode::STOP); }

protected:
    void draw(Canvas& canvas) override {
        Rect all{0, 0, size().x, size().y};
        canvas.fill({-all.w, 0, 3 * all.w, all.h}, {0, 0, 0, 0.28f});  // also beside a notch
        for (const Group& group : _editor._groups) {
            draw_group(canvas, group, group.part->grip().grown(3).cut(all));
        }
    }

private:
    void draw_group(Canvas& canvas, const Group& group, Rect rect) const {
        bool selected = &group == _editor._selected;
        FlatBox frame{.fill = selected ? Color{0.94f, 0.78f, 0.31f, 0.16f} : Color{1, 1, 1, 0.05f}, .radius = 6};
        frame.set_border(selected ? GOLD : Color{1, 1, 1, 0.55f}, selected ? 2 : 1);
        canvas.box(frame, rect);

        TextLayout title(default_font(), group.title,
                         {.size = 10, .width = std::max(60.f, rect.w - 8), .overflow = Overflow::CLIP});
        canvas.box({.fill = selected ? GOLD : Color{0, 0, 0, 0.6f}, .radius = 4},
                   {rect.x + 2, rect.y + 1, title.size().x + 8, 15});
        canvas.text(title, {rect.x + 5, rect.y + 1},
                    {.color = selected ? DARK : Color(), .outline = selected ? 0 : 1.5f});
    }

    const HudEditor& _editor;
};

HudEditor::HudEditor(HudFrame& frame, HudLayout& layout, std::vector<Group> groups)
    : HudPart(frame, "editor"), _layout(layout), _groups(std::move(groups)), _selected(&_groups.front()) {
    hide();
}

void HudEditor::open() {
    show();
    build_anew();
}

void HudEditor::close() {
    if (!is_open()) {
        return;
    }
    hide();
    free_children();
    _drag.reset();
    _layout.save();
}

void HudEditor::finish() {
    close();
    frame().act("hud_saved", {});
}

// A finger must be able to take hold of each again.
void HudEditor::place_groups() {
    constexpr Vec2 HOLD{30, 30};
    for (const Group& group : _groups) {
        HudSpot spot = _layout.spot(group.part->name);
        group.part->set_spot(spot);
        Rect area = group.part->area();
        spot.offset += way_back(area, group.whole ? area.size() : HOLD, frame().css);
        group.part->set_spot(spot);
    }
    placed();
}

void HudEditor::build() {
    stand({0, 0, frame().css.x, frame().css.y});
    if (!is_open()) {
        return;
    }
    _frames = &add<Frames>(*this);
    _frames->set_anchors(Anchors::fill());
    _frames->pointed.connect(life, [this](const PointerEvent& event) { drag(event); });
    add_tools();
}

// Above the middle, where no group stands by itself.
void HudEditor::add_tools() {
    if (_tools) {
        _tools->free();
    }
    constexpr float ABOVE = 30;
    _tools = &add<Centre>();
    _tools->set_anchors({0, 0, 1, 1, 0, 0, 0, -2 * ABOVE});

    StyleBox box{.margins = {10, 7, 10, 7}};
    box.fill = {0.07f, 0.06f, 0.04f, 0.94f};
    box.set_border(GOLD, 2);
    box.radius = 8;
    auto& rows = _tools->add<Panel>(box).add<Column>(5);
    add_words(rows, "✥ จัดตำแหน่งปุ่ม — ลากกลุ่มไปวาง · แตะเพื่อเลือก", GOLD);

    HudSpot spot = _layout.spot(_selected->part->name);
    auto& values = rows.add<Row>(4);
    add_words(values, _selected->title, "#7ef0a8"_color, 120);
    auto add_step = [&](const char* title, float scale, float opacity) {
        add_tool(values, title).pressed.connect(life, [this, scale, opacity] { change(scale, opacity); });
    };
    add_step("ย่อ", -0.1f, 0);
    add_words(values, percent(spot.scale), "#f3e6c4"_color, 34);
    add_step("ขยาย", 0.1f, 0);
    add_step("จางลง", 0, -0.15f);
    add_words(values, percent(spot.opacity), "#f3e6c4"_color, 34);
    add_step("ชัดขึ้น", 0, 0.15f);

    auto& all = rows.add<Row>(4);
    add_tool(all, "คืนค่ากลุ่มนี้").pressed.connect(life, [this] {
        _layout.reset(_selected->part->name);
        changed();
    });
    add_tool(all, "สลับซ้าย–ขวา (ถนัดซ้าย)").pressed.connect(life, [this] { mirror(); });
    add_tool(all, "คืนค่าทั้งหมด").pressed.connect(life, [this] {
        _layout.reset_all();
        changed();
    });
    add_tool(all, "✓ เสร็จ", GOLD, DARK).pressed.connect(life, [this] { finish(); });
}

void HudEditor::changed() {
    place_groups();
    _frames->redraw();
    add_tools();
}

void HudEditor::change(float scale, float opacity) {
    HudSpot spot = _layout.spot(_selected->part->name);
    spot.scale = in_hundredths(spot.scale + scale);
    spot.opacity = in_hundredths(spot.opacity + opacity);
    _layout.set_spot(_selected->part->name, spot);
    keep_inside(*_selected);
    changed();
}

// It may be dragged halfway over the edge, but doesn't grow over it.
void HudEditor::keep_inside(const Group& group) {
    HudSpot spot = _layout.spot(group.part->name);
    group.part->set_spot(spot);
    Rect area = group.part->area();
    spot.offset += way_back(area, area.size(), frame().css);
    _layout.set_spot(group.part->name, spot);
}

void HudEditor::mirror() {
    for (const Group& group : _groups) {
        if (group.mirrored) {
            Rect rect = group.part->area();
            HudSpot spot = group.part->spot();
            spot.offset.x += std::round(frame().css.x - rect.right() - rect.x);
            _layout.set_spot(group.part->name, spot);
        }
    }
    changed();
}

void HudEditor::select(const Group& group) {
    if (_selected != &group) {
        _selected = &group;
        _frames->redraw();
        add_tools();
    }
}

const HudEditor::Group* HudEditor::group_at(Vec2 point) const {
    for (const Group& group : _groups | std::views::reverse) {
        if (group.part->grip().grown(4).contains(point)) {
            return &group;
        }
    }
    return nullptr;
}

void HudEditor::drag(const PointerEvent& event) {
    if (event.left_press()) {
        if (const Group* group = group_at(event.position)) {
            _drag = {group, event.position, group->part->spot().offset};
            select(*group);
        }
    } else if (event.kind == PointerKind::MOTION && _drag) {
        HudSpot spot = _layout.spot(_drag->group->part->name);
        Vec2 to = _drag->offset + event.position - _drag->from;
        spot.offset = {std::round(to.x), std::round(to.y)};
        _layout.set_spot(_drag->group->part->name, spot);
        place_groups();
        _frames->redraw();
    } else if (event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL) {
        _drag.reset();
    }
}

}  // namespace velkor
