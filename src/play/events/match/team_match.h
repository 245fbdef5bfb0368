// The match of two teams in which the player is, as its script tells it: how they stand, how long it lasts, what to do,
// and where the flag has gone.
//
//     const auto& match = game.part<TeamMatch>();
//     if (match.runs()) say(match.left.name, match.left.score);
#pragma once

#include "play/events/relayed.h"
#include "service/time_left.h"

#include <optional>
#include <string>

namespace velkor {

class TeamMatch {
public:
    explicit TeamMatch(GameHost& game);

    struct Team {
        std::string name;
        int64_t score = 0;
        bool has_flag = false;
    };
    Team left, right;
    std::string_view called(const Team& team) const;
    TimeLeft time;
    std::string goal;
    // Where to go for the flag, while that can be said.
    std::optional<std::string> way;
    std::optional<Vec3> flag;  // and where it is, as the server counts
    bool carries_it = false;   // the own character

    bool runs() const;
    // "ทีมของเราชนะ!  ทีมแดง 3 : 1 ทีมน้ำเงิน"; empty until it is decided.
    std::string outcome() const;

private:
    void take_field(const Packet& p);
    void take_time(const Packet& p);
    void listen(const Packet& p);
    void hide();
    void follow_flag(const Packet& p);
    void say_start(const Packet& p);
    void decide(const Packet& p, bool won);

    GameHost& _game;
    bool _runs = false;
    std::optional<bool> _won;
    double _first = 0;    // when it was first spoken of
    uint32_t _count = 0;  // of the countdown
    Life _life;
};

}  // namespace velkor
