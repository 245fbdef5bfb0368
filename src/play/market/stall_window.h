// Where the player makes a stall of the character: its title, what is for sale and for how much, opening and closing.
//
//     game.part<StallWindow>().pm_setup(card);
#pragma once

#include "core/game_host.h"
#include "play/market/own_stall.h"
#include "windows/game_window.h"

namespace velkor {

class StallWindow final : public GameWindow {
public:
    explicit StallWindow(GameHost& game);

    void pm_setup(const BagSpot& card);

    std::string_view name() const override { return "pm"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void add_title(Column& to);
    void add_goods(Column& to);
    void add_ways(Column& to);

    GameHost& _game;
    OwnStall& _stall;
    Life _life;
};

}  // namespace velkor
