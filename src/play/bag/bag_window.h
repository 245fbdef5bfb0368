// The player's bag: what is in it, what is said about one piece, and what can be done with it. A tap chooses, a second
// one uses. What the buttons do is in item_actions.h.
//
// Above the items are ways to other places that hold some, and a larger bag. They show as soon as somebody gave their
// key something to do, see menu_entry.h: "BAG_LOCKER", "BAG_WISHES" and "BAG_GROW".
#pragma once

#include "core/bag.h"
#include "core/bag_spot.h"
#include "core/game_host.h"
#include "windows/game_window.h"

#include <string>

namespace velkor {

class BagWindow final : public GameWindow {
public:
    explicit BagWindow(GameHost& game);

    std::string_view name() const override { return "inv"; }
    Heading heading() const override;
    float most_width() const override { return 760; }
    void build(Column& body) override;

private:
    void add_top(Column& body);
    void add_items(Row& to);
    void add_details(Row& to);
    void add_hint(Column& to);
    void add_lines(Column& to, const OwnedItem& item);
    void add_actions(Column& to, const BagSpot& spot);
    void add_potion_slots(Column& to, const BagSpot& spot);
    bool lies_in_slot(int slot, Id item) const;
    void clear_potion_slot(int slot);
    std::vector<Bag::Lying> listed() const;
    std::string_view filter_of(Id item) const;

    GameHost& _game;
    std::string _filter = "all";
    BagSpot _chosen;
    Life _life;
};

}  // namespace velkor
