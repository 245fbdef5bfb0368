// Items in what players write to each other: "<ดาบเหล็ก +7>" in a line, and a tap on it shows the piece.
//
//     game.part<ItemLinks>().link(BagSpot(game.bag, cell));   // puts its name where the player writes
//     game.part<ItemLinks>().link(Slot::RIGHT_HAND);
//
// The player may edit what he writes. Only names that are still whole when he sends it become links, and only of pieces
// that he still has.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "hud/chat.h"
#include "hud/chat_log.h"

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace velkor {

class ItemLinks {
public:
    explicit ItemLinks(GameHost& game);
    ItemLinks(const ItemLinks&) = delete;
    ItemLinks& operator=(const ItemLinks&) = delete;

    void link(const BagSpot& spot);
    void link(Slot slot);

private:
    // One whose name was put into the line, which hasn't been sent yet.
    struct Pending {
        std::string label;
        std::variant<BagSpot, Slot> place;
        OwnedItem item;
    };
    // One that can be tapped.
    struct Shown {
        int64_t id;
        OwnedItem item;
        std::string from;
    };

    void put(Pending link);
    void forget_erased();
    // Where the server finds it: two numbers, and none when the piece has gone.
    std::optional<std::array<int64_t, 2>> find(const Pending& link) const;

    ChatLinks::Taken take(const std::string& text);
    List wrap(const List& links, const std::string& sender);
    void open(std::string_view meta);

    GameHost& _game;
    std::vector<Pending> _pending;
    std::deque<Shown> _shown;
    int64_t _last_id = 0;
    Life _life;
};

// The markup of a line with its links, each in the colour of its item.
std::string markup_of(const ChatLine& line);

}  // namespace velkor
