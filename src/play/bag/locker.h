// What the player keeps in lockers: five of them with 24 cells each, and one box for money. It is what the server says;
// things and money move when it has moved them.
//
//     locker.open(keeper);                                     // asks for all that is in it
//     for (const auto& [cell, item] : locker.channel(0).items) ...
//     locker.put_in(BagSpot(bag, cell), 0);
//     locker.take_out(0, cell);
//
// It stays while the window is closed.
#pragma once

#include "core/bag_spot.h"
#include "core/free_cells.h"
#include "core/game_host.h"
#include "core/under_way.h"
#include "engine/base/event.h"

#include <array>
#include <map>

namespace velkor {

class Locker {
public:
    static constexpr int CHANNELS = 5, ROWS = 4;

    explicit Locker(GameHost& game);
    Locker(const Locker&) = delete;
    Locker& operator=(const Locker&) = delete;

    struct Channel {
        bool has_come = false;  // the server has told what is in it
        std::map<BagCell, OwnedItem> items;
    };
    const Channel& channel(int number) const { return _channels.at(size_t(number)); }
    int64_t money() const { return _money; }

    // By the keeper's number in the world; -1 for a card that opens it from afar.
    void open(int64_t keeper);
    // The player has left it. The card's door falls shut.
    void leave();

    // Into the first free cell, or the player is told that there is none.
    void put_in(const BagSpot& piece, int channel);
    void take_out(int channel, BagCell cell);
    void split(int channel, BagCell cell, int64_t taken);
    void put_money(int64_t amount) { move_money(amount, true); }
    void take_money(int64_t amount) { move_money(amount, false); }

    Event<> opened, changed;

private:
    struct Place {
        Channel& channel;
        int number;
        BagCell cell;
    };
    // None for what is no cell of any locker.
    Channel* channel_in(const Value& m);
    std::optional<Place> place_in(const Value& m, const Value& cell);

    void take_channel(const Value& m);
    void take_item(const Value& m);
    void take_removal(const Value& m);
    void take_count(const Value& m);
    void ask_again(const Value& m);

    void ask_for(int channel) const;
    void move(bool goes_in, int channel, BagCell from, BagCell to) const;
    void move_money(int64_t amount, bool goes_in);
    void forget();

    GameHost& _game;
    int64_t _keeper = 0;
    bool _is_open = false;
    std::array<Channel, CHANNELS> _channels;
    std::array<FreeCells, CHANNELS> _free;
    UnderWay _under_way;
    int64_t _money = 0;
    Life _life;
};

}  // namespace velkor
