// The item bank: what has come from outside of the game waits here until the player takes it into the bag.
//
// The server tells one entry after the other and names no cells. Client and server both count them from the first free
// one, so nothing may be asked anew while entries still arrive.
#pragma once

#include "core/bag_cell.h"
#include "core/game_host.h"
#include "items/id.h"
#include "windows/game_window.h"

#include <deque>
#include <map>

namespace velkor {

class BankWindow final : public GameWindow {
public:
    explicit BankWindow(GameHost& game);

    std::string_view name() const override { return "bank"; }
    Heading heading() const override { return {"ธนาคารไอเท็ม", "แตะไอเท็มเพื่อรับเข้ากระเป๋า", {}}; }
    void build(Column& body) override;
    void opened() override;

    int entries() const { return int(_bank.size()); }
    int page() const { return _page; }  // from 0

private:
    struct Entry {
        Id id;
        Value key;
        // Asked for, and then given: it goes with the next message.
        enum { LIES, ASKED, GIVEN } state = LIES;
    };

    void take_entry(const Value& m);
    void take_removal(const Value& m);
    void take_answer(const Value& m);
    void forget();

    void ask();
    Task<> refresh();
    Task<> take(BagCell cell);
    bool is_on_its_way(BagCell cell) const;

    void add_pages(Column& to, int pages);
    void add_entry(Control& to, BagCell cell, const Entry& entry);

    GameHost& _game;
    std::map<BagCell, Entry> _bank;
    std::deque<BagCell> _asked;  // in the order of the answers to come
    int _page = 0;
    double _quiet_from = 0;  // when nothing more will arrive
    Event<> _news;
    Life _life;
};

}  // namespace velkor
