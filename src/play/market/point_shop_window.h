// The shop where one pays with points instead of money. What it offers, and how many points there are, stays while it
// is closed, and is asked for anew each time it opens.
#pragma once

#include "core/game_host.h"
#include "items/id.h"
#include "windows/game_window.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

class PointShopWindow final : public GameWindow {
public:
    explicit PointShopWindow(GameHost& game);

    std::string_view name() const override { return "ps"; }
    Heading heading() const override;
    void build(Column& body) override;
    void opened() override;

private:
    struct Offer {
        Id item;
        int64_t price = 0;
        bool for_votes = false;

        std::string cost() const;
        bool operator==(const Offer&) const = default;
    };

    void take_offers(const Value& m);
    void take_points(const Value& m);
    void take_result(const Value& m);

    std::vector<Offer> offers_of_tab() const;
    void add_offer(Control& to, const Offer& offer);
    Task<> buy(Offer offer);
    // That of the thing which the player wants, at its present price.
    Task<std::optional<Offer>> newest(Offer offer);

    GameHost& _game;
    std::vector<Offer> _offers;
    bool _is_fresh = false;  // they have come since the window was opened
    std::vector<int64_t> _points;
    size_t _tab = 0;
    Event<> _came;
    Life _life;
};

}  // namespace velkor
