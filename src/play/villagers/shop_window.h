// Where one buys from a merchant and sells to him: a tab for each page of his goods, and one for what the player has.
// What is chosen is described beside the goods, and bought with a question that says what it comes to.
//
//     game.part<ShopWindow>().shop_open(villager);
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "play/villagers/deliveries.h"
#include "play/villagers/shop_goods.h"
#include "play/villagers/villager.h"
#include "windows/dialog.h"
#include "windows/game_window.h"

#include <optional>

namespace velkor {

class ShopWindow final : public GameWindow {
public:
    explicit ShopWindow(GameHost& game);

    // Only says so when he has nothing to sell.
    void shop_open(Villager merchant);

    std::string_view name() const override { return "shop"; }
    Heading heading() const override;
    float most_width() const override { return 760; }
    void build(Column& body) override;

private:
    bool sells() const { return _page >= _pages.size(); }
    // Null when nothing is chosen, or on the tab for selling.
    const Offer* chosen_offer() const;

    void add_goods(Row& to);
    void add_belongings(Row& to);
    Column& add_details(Row& to, const std::string& of_what);
    Column& add_hint(Row& to, std::string text);
    void add_offer(Row& to, const Offer& offer);
    void add_wish(Column& to, const Offer& offer);
    void add_piece(Row& to, const BagSpot& spot);

    void buy_pop(int64_t count);
    void add_sum(Column& foot, const Offer& offer);
    void add_count(Column& foot, const Offer& offer);
    void buy(const Offer& offer, int64_t count);
    Task<> part_with(BagSpot spot);

    GameHost& _game;
    Villager _merchant;
    std::vector<SalePage> _pages;
    size_t _page = 0;           // that behind the last one is the tab for selling
    std::optional<size_t> _of;  // which offer of the page is chosen
    BagSpot _piece;             // and what the player may sell
    int64_t _count = 1;         // in the question
    Ref<Dialog> _question;
    Deliveries _deliveries;
    Life _life;
};

}  // namespace velkor
