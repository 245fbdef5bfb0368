// Three things from the bag that are at hand in a fight.
//
//     phone.potions.set(0, item_db().icon(potion), 12);
//     phone.potions.set(1, {}, 0);                            // an empty slot
#pragma once

#include "hud/hud_part.h"

#include <array>

namespace velkor {

class PotionSlots final : public HudPart {
public:
    static constexpr int SLOTS = 3;

    explicit PotionSlots(HudFrame& frame) : HudPart(frame, "pots") {}

    // With none left in the bag, it fades.
    void set(int slot, const Picture& icon, int64_t count);

private:
    struct Slot {
        Picture icon;
        int64_t count = 0;
    };
    class Content;

    void build() override;
    void show_slot(size_t slot);

    std::array<Slot, SLOTS> _slots;
    std::array<Ref<Control>, SLOTS> _contents;
};

}  // namespace velkor
