#include "hud/status_panel.h"

#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "items/pc_classes.h"
#include "models/pc_model.h"
#include "style/fit_text.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

struct GaugeKind {
    const char* key;  // in the record
    const char* title;
    const char* frame;
    Color fill;  // when the picture is missing
};
constexpr std::array<GaugeKind, 4> GAUGES{{{"hp", "HP", "BASIC_INFO_VIEW_HP", "#d71f2f"_color},
                                           {"mp", "MP", "BASIC_INFO_VIEW_MP", "#2f8dff"_color},
                                           {"sp", "SP", "BASIC_INFO_VIEW_SP", "#e7c43a"_color},
                                           {"exp", "EXP", "BASIC_INFO_VIEW_EXP", "#f3d27a"_color}}};

// Bits of classes that are women.
constexpr uint32_t WOMEN = 4 | 8 | 32 | 64 | 128 | 2048 | 8192 | 32768 | 524288;

// A frame with a bar that is cut, not squeezed, and what it says in numbers.
class Gauge final : public Control {
public:
    Gauge(const GaugeKind& kind, HudAtlas& atlas)
        : _kind(kind), _frame(atlas.region(kind.frame)), _fill(atlas.region(std::string(kind.frame) + "_OVERIMAGE")) {
        set_pointer_mode(PointerMode::IGNORE);
    }

    void set(float part, std::string text) {
        if (_part != part || _text != text) {
            _part = part;
            _text = std::move(text);
            redraw();
        }
    }

    std::string_view shown_text() const override { return _text; }

protected:
    void draw(Canvas& canvas) override {
        constexpr Rect BAR{31, 1, 130, 13};
        if (_frame) {
            canvas.picture(_frame, {0, 0, size().x, size().y});
        }
        Rect bar{BAR.x, BAR.y, BAR.w * _part, BAR.h};
        if (_part > 0 && _fill) {
            Picture cut = _fill;
            cut.region.w *= _part;
            canvas.picture(cut, bar);
        } else if (_part > 0) {
            canvas.fill(bar, VkTheme::map(_kind.fill));
        }
        write(canvas, 8, _kind.title, 0, BAR.x);
        write(canvas, 9, _text, BAR.x, BAR.w);
    }

private:
    static void write(Canvas& canvas, float font_size, std::string_view text, float left, float width) {
        if (default_font()) {
            canvas.text(*default_font(), font_size, text, {left, 10.3f},
                        {.outline = 1.2f, .outline_color = {0, 0, 0, 0.7f}}, TextAlign::CENTRE, width);
        }
    }

    const GaugeKind& _kind;
    Picture _frame, _fill;
    float _part = 0;
    std::string _text;
};

// What there is and the most there can be.
std::array<int64_t, 2> amounts(const Record& me, std::string_view key) {
    const List& both = list(me, key);
    return both.size() < 2 ? std::array<int64_t, 2>{0, 1} : std::array{as_integer(both[0]), as_integer(both[1])};
}

std::string written(std::string_view key, int64_t current, int64_t most) {
    if (key == "exp") {
        return format("%.2f%%", std::clamp(100.0 * double(current) / double(std::max<int64_t>(1, most)), 0.0, 100.0));
    }
    return with_commas(current) + " / " + with_commas(most);
}

// One of the faces, or of the hair that comes over them.
Picture portrait(HudAtlas& atlas, uint32_t cls, std::string_view what, int64_t number) {
    constexpr int COLUMNS = 8;
    const HudAtlas::Sheet& sheet = atlas.sheet(format("ui/tex/%s_%s_form.png", cls & WOMEN ? "w" : "m", what));
    float cell = sheet.size.x / COLUMNS;
    number = std::max<int64_t>(number, 0);
    int64_t row = number / COLUMNS;
    return {sheet.texture, {float(number % COLUMNS) * cell, float(row) * cell, cell, cell}};
}

}  // namespace

void StatusPanel::update_me(const Record& me) {
    _me = me;
    show_me();
}

void StatusPanel::build() {
    stand({6, 6, 222, 76});
    PcBox& box = add_box(*this, {0, 0, 222, 76}, BoxKind::BG);
    add_hit(box, "char");
    Control& room = add_room(box);

    StyleBox plate;
    plate.fill = VkTheme::map("#202020"_color);
    plate.set_border(VkTheme::map("#b08a3c"_color), 2);
    plate.radius = 21;
    auto& round = room.add<Panel>(plate);
    round.set_pointer_mode(PointerMode::IGNORE);
    round.set_rect({4, 5, 42, 42});
    round.set_margins(Margins::all(2));
    auto& both = round.add<Control>();
    both.set_pointer_mode(PointerMode::IGNORE);
    for (Ref<PictureBox>* layer : {&_face, &_hair}) {
        *layer = &both.add<PictureBox>(Picture(), Vec2{38, 38});
        (*layer)->set_anchors(Anchors::fill());
        (*layer)->set_round(true);
        (*layer)->set_pointer_mode(PointerMode::IGNORE);
    }

    add_level(room);
    _name = &add_text(room, {52, 2, 108, 13}, "", 12, {});
    _class = &add_text(room, {160, 2, 56, 13}, "", 10, "#f0c850"_color, TextAlign::RIGHT);

    float y = 16;
    for (const GaugeKind& kind : GAUGES) {
        auto& gauge = room.add<Gauge>(kind, frame().atlas);
        gauge.name = kind.key;
        gauge.set_rect({52, y, 162, 14});
        y += 14;
    }
    show_me();
}

void StatusPanel::add_level(Control& room) {
    Picture plate = frame().atlas.region("BASIC_LEVEL_DISPLAY");
    if (plate) {
        auto& picture = room.add<PictureBox>(plate, Vec2{52, 14});
        picture.set_pointer_mode(PointerMode::IGNORE);
        picture.set_rect({-1, 52, 52, 14});
        _level = &add_text(picture, {20, 0, 30, 14}, "", 10, {}, TextAlign::CENTRE);
        return;
    }
    StyleBox style;
    style.fill = VkTheme::map("#d9ae4f"_color);
    style.set_border({0, 0, 0, 1}, 1);
    style.radius = 8;
    auto& small = room.add<Panel>(style);
    small.set_pointer_mode(PointerMode::IGNORE);
    small.set_rect({26, 40, 22, 15});
    _level = &add_text(room, {26, 40, 22, 15}, "", 10, "#1d1405"_color, TextAlign::CENTRE, 0);
}

void StatusPanel::show_me() {
    if (!_face) {
        return;
    }
    auto cls = uint32_t(integer(_me, "cls", 1));
    if (Picture face = portrait(frame().atlas, cls, "face", integer(_me, "face"))) {
        _face->set_picture(face);
    }
    // Portraits from elsewhere have their own.
    _hair->set_picture(portrait(frame().atlas, cls, "hair", integer(_me, "hair")));
    _hair->set_tint(PcModel::hair_color(int(integer(_me, "hairColor"))));
    _level->set_text(std::to_string(integer(_me, "level", 1)));
    _name->set_text(std::string(text(_me, "name")));
    _class->set_text(std::string(cls_th(cls)));
    for (const GaugeKind& kind : GAUGES) {
        auto [current, most] = amounts(_me, kind.key);
        float part = float(double(current) / double(std::max<int64_t>(1, most)));
        static_cast<Gauge*>(find(kind.key))->set(std::clamp(part, 0.f, 1.f), written(kind.key, current, most));
    }
}

}  // namespace velkor
