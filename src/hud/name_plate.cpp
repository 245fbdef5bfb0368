#include "hud/name_plate.h"

#include "engine/base/text.h"
#include "engine/ui/picture_box.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float NAME_SIZE = 13, SMALL_SIZE = 12;
constexpr float THICK = 1.5f, THIN = 1;

Label& write(Control& to, std::string text, float font_size, Color color, float outline = THICK) {
    auto& label = to.add<Label>(std::move(text), font_size);
    label.set_style(
        {.size = font_size, .paint = {.color = color, .outline = outline, .outline_color = {0, 0, 0, 0.9f}}});
    return label;
}

// In one line, and not across the whole screen, whatever somebody is called.
std::string name_of(std::string_view text) {
    constexpr size_t LONGEST = 30;
    std::string name = text_cut(text, LONGEST);
    std::ranges::replace(name, '\n', ' ');
    return name;
}

Picture school_icon(HudAtlas& atlas, int64_t school) {
    constexpr int64_t SCHOOLS = 3;
    constexpr float SHEET_WIDTH = 512;
    const HudAtlas::Sheet& sheet = atlas.sheet("ui/tex/interface_main.png");
    if (school < 0 || school >= SCHOOLS || !sheet.texture) {
        return {};
    }
    float finer = sheet.size.x / SHEET_WIDTH;
    return {sheet.texture, Rect{(182 + 17 * float(school)) * finer, 474 * finer, 16 * finer, 11 * finer}};
}

std::string_view shop_of(const Actor& actor) {
    return actor.shop_tag ? std::string_view(actor.shop_tag->text()) : std::string_view();
}

Color color_of(const Actor& actor) {
    return NamePlate::marks_of(actor).color.value_or(actor.label->look().color).with_alpha(1);
}

// All but the opacity, for which no plate has to be made anew.
bool same_marks(const PlateMarks& a, const PlateMarks& b) {
    return a.title == b.title && a.club_mark == b.club_mark && a.club_nick == b.club_nick && a.device == b.device &&
           a.state == b.state;
}

Color color_of_other(const Actor& actor) {
    return actor.cid == "pet" ? "#ffd98a"_color : actor.kind == Actor::MOB ? "#ffd2d6"_color : "#8fd6ff"_color;
}

}  // namespace

NamePlate::NamePlate(const Actor& actor, int64_t school, HudAtlas& atlas)
    : _text(actor.label->text()),
      _shop(shop_of(actor)),
      _color(color_of(actor)),
      _marks(marks_of(actor)),
      _school(school) {
    if (!_marks.state.empty()) {
        write(*this, _marks.state, NAME_SIZE, "#ffe9b0"_color).set_align(TextAlign::CENTRE);
    }
    if (actor.kind == Actor::PC) {
        write_player(atlas);
    } else {
        write_other(actor);
    }
}

bool NamePlate::fits(const Actor& actor, int64_t school) const {
    return _school == school && _color == color_of(actor) && _text == actor.label->text() && _shop == shop_of(actor) &&
           same_marks(_marks, marks_of(actor));
}

const PlateMarks& NamePlate::marks_of(const Actor& actor) {
    static const PlateMarks PLAIN;
    const PlateMarks* marks = actor.find_attached<PlateMarks>();
    return marks ? *marks : PLAIN;
}

void NamePlate::write_club() {
    constexpr float GAP = 3;
    if (!_marks.club_mark && _marks.club_nick.empty()) {
        return;
    }
    auto& row = add<Row>(GAP);
    row.set_fit(Fit::CENTRE, Fit::FILL);
    if (_marks.club_mark) {
        row.add<PictureBox>(_marks.club_mark, Vec2{16, 11}).set_pointer_mode(PointerMode::IGNORE);
    }
    write(row, name_of(_marks.club_nick), SMALL_SIZE, {});
}

// Over the upper right corner of the name, or right beside it when something to read stands above that.
void NamePlate::show_device(Control& name) {
    if (!_marks.device) {
        return;
    }
    float top = &name == children().front() ? -10 : 1;
    name.painted.connect(
        [this, &name, top](Canvas& canvas) { canvas.picture(_marks.device, {name.size().x, top, 14, 14}); });
}

// "<Title> Name", or a name alone.
void NamePlate::write_player(HudAtlas& atlas) {
    constexpr float GAP = 3;
    set_margins({2, 1, 3, 1});
    if (!_shop.empty()) {
        _sign = &write(*this, name_of(_shop), SMALL_SIZE, "#ffd36a"_color);
        _sign->set_align(TextAlign::CENTRE);
    }
    write_club();
    auto& row = add<Row>(GAP);
    row.set_fit(Fit::CENTRE, Fit::FILL);
    if (Picture icon = school_icon(atlas, _school); icon.texture) {
        row.add<PictureBox>(icon, Vec2{16, 11}).set_pointer_mode(PointerMode::IGNORE);
    }
    std::string_view name = _text, title = _marks.title;
    size_t end = name.starts_with('<') ? name.find("> ") : NOWHERE;
    if (end != NOWHERE) {
        title = title.empty() ? name.substr(1, end - 1) : title;
        name.remove_prefix(end + 2);
    }
    if (!title.empty()) {
        write(row, "<" + name_of(title) + ">", SMALL_SIZE, "#ffe08a"_color);
    }
    write(row, name_of(name), NAME_SIZE, _color);
    show_device(row);
}

void NamePlate::write_other(const Actor& actor) {
    write(*this, name_of(_text), NAME_SIZE, _marks.color.value_or(color_of_other(actor))).set_align(TextAlign::CENTRE);
    if (actor.kind != Actor::MOB) {
        return;
    }
    StyleBox back;
    back.fill = {0, 0, 0, 0.6f};
    back.set_border({0, 0, 0, 0.6f}, 1);
    back.margins = Margins::all(1);
    _life = &add<ProgressBar>();
    _life->set_boxes(back, {.fill = "#e0404e"_color});
    _life->set_least_size({54, 6});
    _life->set_fit(Fit::CENTRE, Fit::START);
    show_life(actor);
}

void NamePlate::show_life(const Actor& actor) {
    if (_life) {
        _life->set_value(double(actor.hp[0]) / double(std::max<int64_t>(1, actor.hp[1])));
    }
}

SpeechBubble::SpeechBubble(const std::string& speaker, const std::string& said, Color color) {
    constexpr float WIDTH = 150;
    StyleBox box;
    box.fill = {0, 0, 0, 0.7f};
    box.radius = 3;
    box.margins = {6, 3, 6, 4};
    set_box(box);
    set_pointer_mode(PointerMode::IGNORE);
    auto& column = add<Column>();
    Label& name = write(column, name_of(speaker), SMALL_SIZE, color);
    Label& text = write(column, said, SMALL_SIZE, {}, THIN);
    text.set_line_spacing(-2);
    if (text.least_width() > WIDTH) {
        text.set_wrap(true);
        text.set_least_size({std::max(WIDTH, name.least_width()), 0});
    }
}

}  // namespace velkor
