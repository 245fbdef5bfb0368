// Villagers who give something for other things: what they want, what the player has of it, and what he gets, as
// data/npctrade.json has it. It can be repeated; the server is asked once for each time.
//
//     game.part<ExchangeWindow>().ex_open(asked);
#pragma once

#include "core/game_host.h"
#include "play/villagers/villager_service.h"
#include "windows/game_window.h"

#include <string>
#include <vector>

namespace velkor {

class ExchangeWindow final : public GameWindow {
public:
    explicit ExchangeWindow(GameHost& game);

    void ex_open(const Asked& asked);

    std::string_view name() const override { return "ex"; }
    Heading heading() const override { return {_title, "", {}}; }
    void build(Column& body) override;

private:
    struct Part {
        Id item;
        int64_t count = 1;
    };
    static std::vector<Part> parts_of(const List& rows);
    void read_deal(const Asked& asked);
    // How often it can be done with what is in the bag.
    int64_t possible() const;
    std::string hint() const;

    void add_deal(Column& to);
    void add_foot(Column& body);

    // So often, until something is refused or the window is left.
    Task<> trade(int64_t times);
    bool is_shown(int opening) const;
    void finish(int opening, int64_t done, int64_t result);

    GameHost& _game;
    Villager _villager;
    std::string _title;
    int64_t _talk = 0;
    bool _is_known = false;  // what is needed
    std::vector<Part> _needed, _given;
    int64_t _times = 1;
    std::string _status;
    int _opening = 0;  // which one this is: what began in an earlier one is over
    int _running = 0;  // series that wait for an answer
    Life _life;
};

}  // namespace velkor
