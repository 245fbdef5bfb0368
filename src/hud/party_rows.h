// The other members of the party, below the own character. A tap on one opens its menu.
//
//     phone.party.set(members, master, own_id);
#pragma once

#include "hud/hud_part.h"

namespace velkor {

class PartyRows final : public HudPart {
public:
    explicit PartyRows(HudFrame& frame) : HudPart(frame, "party") {}

    // Records with "gaea", "name", "lv" and "hp", as the server sends them. The own one isn't shown.
    void set(const List& members, int64_t master, int64_t own_id);

    Event<float> ends_at;  // below the last row, in the HUD's units

private:
    void build() override;
    void add_row(const Value& member, Rect place);
    bool is_own(const Value& member) const { return integer(member, "gaea") == _own_id; }

    List _members;
    int64_t _master = 0, _own_id = 0;
};

}  // namespace velkor
