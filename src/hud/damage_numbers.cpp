#include "hud/damage_numbers.h"

#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "engine/ui/text_style.h"

#include <algorithm>
#include <ranges>

namespace velkor {
namespace {

constexpr double LIFE = 1.25;
constexpr float OVERLAP = 2;  // pixels of the sheet by which neighbours overlap

const Record& sprites() { return tables().record("ui/dmgtex.json"); }

Rect sprite(const Value& place) {
    return {float(as_real(at(place, 0))), float(as_real(at(place, 1))), float(as_real(at(place, 2))),
            float(as_real(at(place, 3)))};
}

// How far it has risen, in units of the HUD.
float rise(float age) { return age <= 0.5f ? 0 : 20 * (age - 0.5f) + 15 * (age * age - 0.25f); }

float opacity(float age) { return std::clamp(1 - std::max(0.f, age - 0.25f), 0.f, 1.f); }

}  // namespace

DamageNumbers::DamageNumbers(HudFrame& frame) : _frame(frame), _sheet(load_texture("ui/tex/number.png")) {
    set_anchors(Anchors::fill());
    set_pointer_mode(PointerMode::IGNORE);
    set_updating(true);
}

void DamageNumbers::add(Vec3 place, const Floating& what) {
    constexpr size_t MOST_OF_OTHERS = 14, MOST = 40, LONGEST = 30;
    bool minor = what.kind == FloatKind::OTHER || what.kind == FloatKind::MISS;
    if (_numbers.size() > (minor ? MOST_OF_OTHERS : MOST)) {
        return;
    }
    float scale = what.kind == FloatKind::OTHER ? 0.34f : 0.4f * std::clamp(_frame.css.y / 768, 0.8f, 1.6f);
    if (!what.words.empty()) {
        _numbers.push_back({place, {}, std::string(text_cut(what.words, LONGEST)), now(), scale});
    } else if (std::vector<Row> pictures = rows(what); !pictures.empty()) {
        _numbers.push_back({place, std::move(pictures), "", now(), scale});
    }
}

std::vector<DamageNumbers::Row> DamageNumbers::rows(const Floating& what) {
    std::vector<Row> found;
    if (what.kind == FloatKind::MISS) {
        found.push_back({sprite(at(sprites(), "miss"))});
    } else {
        if (what.critical) {
            found.push_back({sprite(at(sprites(), "crit"))});
        }
        found.push_back(digits(what.amount, what.kind));
    }
    bool whole = std::ranges::none_of(found, [](const Row& row) { return row.empty() || row.front().w <= 0; });
    return whole ? found : std::vector<Row>();
}

DamageNumbers::Row DamageNumbers::digits(int64_t amount, FloatKind kind) {
    const List& places = list(sprites(), kind == FloatKind::IN ? "b" : "r");
    Row row;
    if (amount >= 0 && places.size() >= 10) {
        for (char digit : std::to_string(amount)) {
            row.push_back(sprite(places[size_t(digit - '0')]));
        }
    }
    return row;
}

void DamageNumbers::update(double) {
    if (_numbers.empty()) {
        return;
    }
    Prof::Span span("dmg_layer");
    redraw();
    std::erase_if(_numbers, [](const Number& number) { return now() - number.since > LIFE; });
}

std::optional<Vec2> DamageNumbers::foot(Vec3 place) const {
    constexpr float NUMBER = 16;  // so high is one
    if (!_camera || _camera->behind(place)) {
        return std::nullopt;
    }
    Vec2 corner = screen_rect().position();
    Vec2 foot = (_camera->project(place) - corner) / _frame.k;
    if (_above && _above->visible_in_tree()) {
        Rect box = _above->screen_rect();
        Vec2 from = (box.position() - corner) / _frame.k, to = from + box.size() / _frame.k;
        bool hidden = foot.x > from.x && foot.x < to.x && foot.y > from.y && foot.y < to.y + NUMBER;
        foot.y = hidden ? from.y : foot.y;
    }
    return foot;
}

void DamageNumbers::draw(Canvas& canvas) {
    for (const Number& number : _numbers) {
        std::optional<Vec2> place = foot(number.place);
        if (!place) {
            continue;
        }
        float age = float(now() - number.since);
        place->y -= rise(age);
        if (number.words.empty()) {
            draw_number(canvas, number, *place, opacity(age));
        } else {
            draw_words(canvas, number.words, *place, opacity(age));
        }
    }
}

void DamageNumbers::draw_words(Canvas& canvas, const std::string& words, Vec2 foot, float opacity) {
    constexpr float SIZE = 16, ROOM = 300;
    if (default_font()) {
        canvas.text(*default_font(), SIZE, words, {foot.x - ROOM / 2, foot.y},
                    {.color = "#ffe9b0"_color.with_alpha(opacity),
                     .outline = 1.5f,
                     .outline_color = {0, 0, 0, 0.85f * opacity},
                     .bold = true},
                    TextAlign::CENTRE, ROOM);
    }
}

void DamageNumbers::draw_number(Canvas& canvas, const Number& number, Vec2 foot, float opacity) const {
    float y = foot.y;
    for (const Row& row : number.rows | std::views::reverse) {
        float width = 0, height = 0;
        for (const Rect& part : row) {
            width += (part.w - OVERLAP) * number.scale;
            height = std::max(height, part.h * number.scale);
        }
        y -= height;
        float x = foot.x - width / 2;
        for (const Rect& part : row) {
            canvas.picture({_sheet, part}, {x, y, part.w * number.scale, part.h * number.scale},
                           Color(1, 1, 1, opacity));
            x += (part.w - OVERLAP) * number.scale;
        }
    }
}

}  // namespace velkor
