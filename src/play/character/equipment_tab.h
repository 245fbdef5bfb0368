// What the character wears, around its figure: the same that stands in the world, and it turns under the finger.
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "engine/ui/containers.h"
#include "items/worn.h"
#include "windows/game_deed.h"

#include <span>
#include <string_view>

namespace velkor {

// A further button on what is said about a worn piece. Each file adds its own:
//
//     const WornAction LINK{"🔗 ลิงก์ในแชท", [](GameHost& game, Slot slot) { game.part<ItemLinks>().link(slot); }};
class WornAction : public Listed<WornAction> {
public:
    using Deed = GameDeed<Slot>;
    WornAction(std::string_view l, Deed d) : label(l), deed(std::move(d)) {}

    const std::string_view label;
    const Deed deed;
};

// Where something is worn, and how the window calls it.
struct WornPlace {
    Slot slot;
    std::string_view label;
};

class EquipmentTab {
public:
    explicit EquipmentTab(GameHost& game) : _game(game) {}

    void build(Column& body);
    // Into the bag, if there is room.
    void take_off(Slot slot);

private:
    void add_slots(Column& to, std::span<const WornPlace> places);
    Own<Control> slot_btn(const WornPlace& place);
    void slot_tap(const WornPlace& place);
    void add_figure(Row& to);

    GameHost& _game;
};

}  // namespace velkor
