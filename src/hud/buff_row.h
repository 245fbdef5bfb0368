// What holds on the own character at the moment, and for how long: small pictures beside its status, in as many rows as
// they need.
//
//     row.show(own_character.buffs, 180);                      // every second, as the time runs out
#pragma once

#include "engine/ui/control.h"
#include "hud/hud_frame.h"

#include <vector>

namespace velkor {

class BuffRow final : public Control {
public:
    explicit BuffRow(HudFrame& frame);

    // Records with "key" of the skill and "until".
    void show(const List& buffs, float width);

protected:
    void draw(Canvas& canvas) override;

private:
    struct Icon {
        Picture picture;
        int seconds;
        bool operator==(const Icon&) const = default;
    };

    HudFrame& _frame;
    std::vector<Icon> _icons;
    size_t _in_row = 1;
};

}  // namespace velkor
