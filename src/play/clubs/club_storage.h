// What the club keeps together: five channels of 24 cells, and money. Members take out what they may; nothing is put in
// from here.
#pragma once

#include "core/bag_cell.h"
#include "core/game_host.h"
#include "core/under_way.h"
#include "items/item.h"
#include "windows/game_window.h"

#include <array>
#include <map>

namespace velkor {

class ClubStorage final : public GameWindow {
public:
    explicit ClubStorage(GameHost& game);

    // Says so when the player has no club.
    void open();

    std::string_view name() const override { return "cst"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    static constexpr int CHANNELS = 5, ROWS = 4;
    using Items = std::map<BagCell, OwnedItem>;

    // Null for what is no cell of the storage.
    Items* channel_of(const Value& m, const Value& cell);
    void take_item(const Value& m);
    void take_removal(const Value& m);
    void take_count(const Value& m);
    void take_money(const Value& m);
    void forget();

    void add_money(Column& to);
    void take_out(BagCell cell);

    GameHost& _game;
    std::array<Items, CHANNELS> _items;
    int _channel = 0;
    int64_t _money = 0, _income = 0;
    UnderWay _under_way;
    Life _life;
};

}  // namespace velkor
