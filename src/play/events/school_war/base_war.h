// The schools' war for the power plant: three stones stand there, and who holds all of them wins at once. This knows
// how the war stands, tells the player what happens in it, and takes him in and out.
//
//     BaseWar& war = game.part<BaseWar>();
//     if (war.here() && war.ctf_now() == BaseWar::RUNS) ...
//     for (const BaseWar::Stone& stone : war.stones) mark(stone.place, stone.owner);
//     if (unix_time() < war.allies_at + 5) for (Vec3 place : war.allies) ...
//
// Places are those of the server: `scene_point(triple)` of a world's map has them in the scene. When something was
// heard is a time of `unix_time()`; when the war begins and ends, one of `server_time()`.
#pragma once

#include "engine/base/flow.h"
#include "play/events/names.h"
#include "play/events/relayed.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

class Actor;

// A school as packets of this war name it.
inline size_t school_at(std::string_view bytes, size_t place) {
    return std::min<size_t>(u16_at(bytes, place), NO_SCHOOL);
}

class BaseWar {
public:
    explicit BaseWar(GameHost& game);

    enum Phase : int { UNKNOWN = -1, CLOSED, OPEN, RUNS, DECIDED, REWARDS };

    // What the server has said of this war, or of the last one.
    struct Status {
        bool known = false;
        int64_t phase = CLOSED;
        double at = 0;  // when that was heard
        int64_t start = 0, next = 0;
        int64_t last_start = 0, last_end = 0;
        int64_t minutes = 0, reward_minutes = 0;
        int64_t least_level = 0, places = 0;  // for each school
        size_t holder = NO_SCHOOL;
        // A school that has held the base too often in a row may have to stay away.
        bool held_often = false, may_hold_on = true;
    };
    Status status;

    struct Stone {
        std::optional<Vec3> place;
        std::array<uint32_t, SCHOOLS.size()> left{};  // what each school still has to break
        uint32_t most = 0;
        size_t owner = NO_SCHOOL;
    };
    static constexpr size_t STONES = 3;
    std::array<Stone, STONES> stones;
    static std::string stone_name(size_t stone);
    // How many each school has.
    std::array<int, SCHOOLS.size()> owned() const;

    // Players of the own school, as they stood at that time.
    std::vector<Vec3> allies;
    double allies_at = 0;

    // ---- the own part in it
    bool joined = false;  // takes part, or waits until there is room
    int64_t queue = -1;   // the place among those who wait; 0 is about to enter
    bool fights = false;
    void join() { ask(1); }
    void cancel() { ask(0); }
    // He pressed one of them, and the server hasn't answered yet.
    bool waits_for_answer() const;
    void ask_to_leave();
    void leave();

    // ---- when it is
    // What the server said last, or what its plan says when it has been silent for long.
    int64_t ctf_now() const;
    // 0 when nobody knows.
    double next_start() const;
    double end() const;

    // The own character stands on the map of the war.
    bool here() const;
    // Whether another player is a foe in it; none where it has nothing to say about him.
    std::optional<bool> ctf_foe(const Actor& other) const;
    size_t own_school() const;

    Event<> began;                  // with the own character in it
    Event<const Packet&> rewarded;  // it is decided, and there are rewards

private:
    void take_status(const Packet& p);
    void open(const Packet& p);
    void begin(const Packet& p);
    void begin_for_me(const Packet& p);
    void take_stone(const Packet& p);
    void see_stone(const Value& crow);
    void place_allies(const Packet& p);
    void decide(const Packet& p);
    void reward(const Packet& p);
    void stop(const Packet& p);
    void take_answer(const Packet& p);
    void move_queue(const Packet& p);

    void set_phase(int64_t phase, const Packet& p);
    void be_out();
    void tell_taken(size_t stone) const;
    void tell_two_held();
    Task<> warn_of(size_t school, bool own);
    void ask(uint32_t wish);
    void say(const std::string& text) const;
    void banner(std::string title, std::string about, std::string_view color) const;

    GameHost& _game;
    Relayed& _relayed;
    std::optional<double> _asked;  // when, if there was no answer yet
    Life _life;
};

}  // namespace velkor
