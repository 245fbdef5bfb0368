// Where the bus goes from a stop, as data/bus.json has it. Whoever stands too far away walks to the stop first, and
// gives that up when he goes elsewhere.
//
//     game.part<BusWindow>().bus_open(asked);
#pragma once

#include "core/game_host.h"
#include "play/villagers/villager_service.h"
#include "windows/game_window.h"

#include <string>
#include <vector>

namespace velkor {

class BagSpot;

class BusWindow final : public GameWindow {
public:
    explicit BusWindow(GameHost& game);

    void bus_open(const Asked& asked);

    std::string_view name() const override { return "bus"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    struct Station {
        int64_t id = 0;
        std::string name;
        Id map;
        std::string map_name;  // for a map that is in no table
    };
    // Those for the bus stand before those for other rides.
    std::vector<BagSpot> tickets() const;
    std::string name_of_map(const Station& first) const;

    void board(const Station& station);
    void walk_and_ride(const Station& station);
    void say_too_far();
    void ride(const Station& station);
    void say_no_ticket();

    GameHost& _game;
    Ref<Actor> _stop;
    std::vector<Station> _route;
    Life _life;
};

}  // namespace velkor
