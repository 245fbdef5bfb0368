#include "hud/party_rows.h"

#include "ui_toolkit/fit_text.h"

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

void PartyRows::build() {
    constexpr float STEP = 27;
    stand({6, 86, 150, STEP * float(_members.size())});
    float y = 0;
    for (const Value& member : _members) {
        if (integer(member, "gaea") != _own_id) {
            add_row(member, y);
            y += STEP;
        }
    }
    ends_at(position().y + y);
}

void PartyRows::add_row(const Value& member, float y) {
    constexpr float BAR = 140;
    PcBox& box = add_box(*this, {0, y, 150, 24}, BoxKind::BG);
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
