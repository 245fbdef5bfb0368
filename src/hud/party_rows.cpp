#include "hud/party_rows.h"

#include "hud/mini_chat.h"
#include "style/fit_text.h"

#include <algorithm>

namespace velkor {
namespace {

void add_bar(Control& to, float width, Color color) {
    StyleBox style;
    style.fill = VkTheme::map(color);
    style.radius = 1;
    auto& bar = to.add<Panel>(style);
    bar.set_pointer_mode(PointerMode::IGNORE);
    bar.set_rect({5, 16, width, 4});
}

// Whose life is not known looks healthy.
float life_of(const Value& member) {
    const List& hp = list(member, "hp");
    double most = as_real(at(hp, 1));
    return hp.size() < 2 || most <= 0 ? 1 : float(std::clamp(as_real(hp[0]) / most, 0.0, 1.0));
}

}  // namespace

void PartyRows::set(const List& members, int64_t master, int64_t own_id) {
    _members = as_list(keep(members));
    _master = master;
    _own_id = own_id;
    build_anew();
}

// Under the own status; for the left hand that is the wheel's place, and they stand under the map. There, and when they
// are many, they take two columns, and move closer where that isn't enough, so that the chat has room below them.
void PartyRows::build() {
    constexpr float WIDTH = 150, HEIGHT = 24, STEP = 27, CLOSE = 22, GAP = 4, EDGE = 6, BELOW_STATUS = 86,
                    BELOW_MAP = 146;
    bool left = frame().left_handed;
    auto others = size_t(std::ranges::count_if(_members, [this](const Value& m) { return !is_own(m); }));
    float top = left ? BELOW_MAP * frame().panel_scale() : BELOW_STATUS;
    float room = MiniChat::lowest(frame()) - top;
    bool many = STEP * float(others) - GAP > room;
    size_t columns = left || many ? 2 : 1, rows = (others + columns - 1) / columns, count = 0;
    float wide = float(columns) * (WIDTH + GAP) - GAP;
    float step = rows == 0 ? STEP : std::clamp(room / float(rows), CLOSE, STEP);
    stand({left ? frame().css.x - EDGE - wide : EDGE, top, wide, step * float(rows)});
    for (const Value& member : _members) {
        if (!is_own(member)) {
            size_t column = count % columns, row = count / columns;
            float across = float(column) * (WIDTH + GAP);
            add_row(member, {left ? wide - WIDTH - across : across, float(row) * step, WIDTH, std::min(HEIGHT, step)});
            ++count;
        }
    }
    ends_at(position().y + step * float(rows));
}

void PartyRows::add_row(const Value& member, Rect place) {
    constexpr float BAR = 140;
    PcBox& box = add_box(*this, place, BoxKind::BG);
    add_hit(box, "party_member", member);
    Control& row = add_room(box);
    std::string star = integer(member, "gaea") == _master ? "★ " : "";
    add_text(row, {5, 0, 110, 14}, star.append(text(member, "name")), 10, "#adff2f"_color);
    add_text(row, {110, 0, 36, 14}, "Lv." + std::to_string(integer(member, "lv")), 9, "#cfcfcf"_color,
             TextAlign::RIGHT);
    add_bar(row, BAR, "#111111"_color);
    add_bar(row, BAR * life_of(member), "#e0443a"_color);
}

}  // namespace velkor
