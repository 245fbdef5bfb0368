// The table of a trade: above what the other one offers, below the own things, and beside them the bag to choose from.
// It opens with the trade, or as soon as the player writes no more, and closes with it. Who only leaves it goes on
// trading.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "play/trade/trade.h"
#include "windows/game_window.h"

namespace velkor {

class TradeWindow final : public GameWindow {
public:
    explicit TradeWindow(GameHost& game);

    std::string_view name() const override { return "trade"; }
    Heading heading() const override;
    void opened() override;
    void build(Column& body) override;

private:
    void add_side(Column& to, const Trade::Side& side, const std::string& whose);
    void add_deeds(Column& to);
    void add_bag(Column& to);
    void tap(const Trade::Side& side, BagCell cell);
    void ask_for_money();
    Task<> agree();
    void begin();
    // The way back, on the HUD: the other one waits while the window is closed.
    void show_way_back();

    GameHost& _game;
    Trade& _trade;
    Ref<Control> _way_back;
    Life _life;
};

}  // namespace velkor
