#pragma once

#include "play/market/market_search.h"
#include "windows/game_window.h"

namespace velkor {

class MarketWindow final : public GameWindow {
public:
    explicit MarketWindow(GameHost& game);

    std::string_view name() const override { return "market search"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void build_locked(Column& to);
    void add_field(Column& to);
    void add_filters(Column& to);
    void add_offers(Column& to);
    void add_pages(Column& to);
    void ask_how_many(const MarketSearch::Offer& offer);

    GameHost& _game;
    MarketSearch& _market;
    Life _life;
};

}  // namespace velkor
