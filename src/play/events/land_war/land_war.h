// The clubs' war for land: whoever has put his disc into an area's machine last, when time is up, holds the area and
// takes its taxes.
//
//     const auto& war = game.part<LandWar>();
//     if (war.runs) for (const LandWar::Area& area : war.areas) say(area.name, area.time.text());
#pragma once

#include "play/events/relayed.h"
#include "service/time_left.h"

#include <string>
#include <vector>

namespace velkor {

class LandWar {
public:
    explicit LandWar(GameHost& game);

    bool runs = false;
    struct Area {
        std::string name;
        TimeLeft time;
    };
    std::vector<Area> areas;
    std::string last_news;  // of the discs

private:
    void begin(const Packet& p);
    void end(const Packet& p);
    void take_areas(const Packet& p);
    void take_own_try(const Packet& p);
    void take_success(const Packet& p);
    void take_try(const Packet& p);
    void say(const std::string& text) const;
    bool has_time_left() const;
    void set_running(bool now_runs);

    GameHost& _game;
    Life _life;
};

}  // namespace velkor
