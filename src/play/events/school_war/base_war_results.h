// What the schools' war came to: who did how much in it, who was best in the last one, and what the winners get. Its
// window opens by itself when there are results.
//
//     for (const BaseWarResults::Top& one : game.part<BaseWarResults>().top) ...
#pragma once

#include "items/id.h"
#include "play/events/school_war/base_war.h"

#include <string>
#include <vector>

namespace velkor {

class BaseWarResults {
public:
    explicit BaseWarResults(GameHost& game);

    struct Line {
        uint32_t kills, deaths, revives, damage, healing, points;
        uint32_t club;  // 0 on a player's line
        uint32_t class_bit;
        size_t school;
        std::string name, club_name;
    };
    struct Result {
        std::vector<Line> lines;
        size_t winner = NO_SCHOOL;
        double stop = 0;  // until then there are rewards, and one may stay
    };
    std::optional<Result> result;

    struct Top {
        size_t school;
        uint32_t class_bit;
        std::string name;
        bool is_club;
    };
    std::vector<Top> top;  // of the last war

    struct Buff {
        Id skill;
        int level;
    };
    std::vector<Buff> buffs;

private:
    void add_lines(const Packet& p);
    void take_top(const Packet& p);
    void take_buffs(const Packet& p);
    void reward(const Packet& p);
    void open() const;

    GameHost& _game;
    BaseWar& _war;
    Life _life;
};

}  // namespace velkor
