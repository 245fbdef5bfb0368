// The war of many clubs on a closed field. Who fights there hears the points of all clubs; everybody else hears how it
// goes from the news.
//
//     const auto& arena = game.part<ClubArena>();
//     if (arena.runs()) for (const ClubArena::Club& club : arena.clubs) say(club.name, club.points);
//     else if (arena.news.last()) ...
#pragma once

#include "play/events/relayed.h"
#include "service/time_left.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

class ClubArena {
public:
    explicit ClubArena(GameHost& game);

    // The own character stands on one of its maps.
    bool here() const;

    // ---- for those who fight in it
    bool runs() const;
    TimeLeft time;
    bool double_points = false;
    struct Club {
        uint32_t id;
        std::string name;
        uint32_t points;
    };
    std::vector<Club> clubs;

    struct Field {
        std::string name;
        int64_t least_level = 0;
    };
    Field field;  // without a name until it is known

    // ---- how the clubs did, at its end
    struct Place {
        int64_t rank = 0, club = 0;
        std::string name, master;
        int64_t points = 0, kills = 0, deaths = 0, revives = 0;
    };
    std::vector<Place> places() const;  // the first one first
    struct Rank {
        int64_t rank, club;
    };
    std::optional<std::vector<Rank>> last_time;  // none until the server has answered
    std::string club_name(int64_t id) const;

    // ---- for everybody
    struct News {
        TimeLeft time;
        struct Own {
            int rank, kills, deaths;
            std::string written() const;
        };
        std::optional<Own> own;
        struct Rank {
            int rank;
            std::string name;
        };
        std::vector<Rank> ranks;
        bool runs = false;
        double heard = 0;

        bool last() const;
    };
    News news;

private:
    void see_running(const Packet& p);
    void take_points(const Packet& p);
    void end(const Packet& p);
    void begin(const Packet& p);
    void take_place(const Packet& p);
    void take_field(const Packet& p);
    void take_names(const Packet& p);
    void double_them(const Packet& p);
    void take_last_time(const Packet& p);

    void announce(const Packet& p);
    void end_news(const Packet& p);
    void take_time(const Packet& p);
    void take_own_rank(const Packet& p);
    void take_ranks(const Packet& p);
    void go_on(const Packet& p);

    GameHost& _game;
    bool _runs = false;
    double _first = 0, _heard = 0;     // when it was first and last seen running
    std::map<int64_t, Place> _places;  // by club
    std::map<int64_t, std::string> _names;
    Life _life;
};

}  // namespace velkor
