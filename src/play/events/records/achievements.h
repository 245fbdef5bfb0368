// What can be achieved in the game, how far the character is with it, and what he got for it.
//
//     Achievements& achievements = game.part<Achievements>();
//     for (const Achievement& one : achievements.listed()) {
//         Achievements::Progress so_far = achievements.progress(one.id);
//         if (!so_far.done && !achievements.closed(one.id)) ...
//     }
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "play/events/records/grades.h"
#include "service/packet.h"

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor {

struct Achievement {
    int64_t id;
    int64_t kind;    // see `Achievements::KINDS`
    int64_t needed;  // so much of it
    int64_t place;   // in the book, among those who need as much
    std::string name, about;
    std::string title;  // that it gives; may be empty
    int64_t points;
    int64_t grade;
    int64_t first_only;  // so many characters can achieve it; 0 is everybody
    bool listed;
};

class Achievements {
public:
    explicit Achievements(GameHost& game);

    static constexpr std::array<std::string_view, 6> KINDS{"เลเวล",     "ล่ามอนสเตอร์", "PK",
                                                           "สำรวจแผนที่", "เก็บไอเทม",   "ใช้ไอเทม"};
    static constexpr int64_t LEVEL = 0;

    // Those in the book, in its order.
    const std::vector<const Achievement*>& listed();
    // Null for one that isn't known here.
    const Achievement* find(int64_t id);

    struct Progress {
        bool done = false;
        int64_t value = 0;
    };
    Progress progress(int64_t id) const;
    // Nobody can achieve it any more.
    bool closed(int64_t id) const;
    // By how many characters it was; none when the server didn't say.
    std::optional<int64_t> achieved_by(int64_t id) const;
    // That the character has, by grade.
    std::array<int64_t, GRADES.size()> points() const;

private:
    // What the server answered last, by achievement: the book asks for each of them.
    struct Answer {
        std::map<int64_t, Progress> progress;
        std::set<int64_t> closed;
        std::map<int64_t, int64_t> achieved_by;
    };

    void load();
    void take_answer(const Record& answer);
    void take_value(const Packet& p);
    void take_completed(const Packet& p);
    void take_points(const Packet& p);

    GameHost& _game;
    std::map<int64_t, Achievement> _all;
    std::vector<const Achievement*> _listed;
    Answer _answered;
    std::map<int64_t, Progress> _live;
    std::optional<std::array<int64_t, GRADES.size()>> _points;
    Life _life;
};

}  // namespace velkor
