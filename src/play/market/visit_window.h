// Somebody else's stall, where one buys. It opens with a tap on the seller.
//
//     game.part<VisitWindow>().pm_view(seller);
#pragma once

#include "core/game_host.h"
#include "items/item.h"
#include "play/market/stall_goods.h"
#include "windows/game_window.h"

#include <map>
#include <string>

namespace velkor {

class Actor;

class VisitWindow final : public GameWindow {
public:
    explicit VisitWindow(GameHost& game);

    void pm_view(const Actor& seller);

    std::string_view name() const override { return "pmv"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    static constexpr int64_t NOBODY = -1;

    struct Good {
        OwnedItem item;  // as many as are left
        int64_t price = 0;
        bool sold = false;
    };

    void take_good(const Value& m);
    void take_change(const Value& m);
    void take_result(const Value& m);
    void take_end(const Value& m);
    bool is_own_stall(const Value& m) const;

    Task<> buy(StallSlot slot);
    // Null when it isn't offered any more.
    const Good* good(StallSlot slot) const;

    GameHost& _game;
    int64_t _seller = NOBODY;
    std::string _name;
    std::map<StallSlot, Good> _goods;
    Life _life;
};

}  // namespace velkor
