// What the character has to do each day to have been here, and what he gets for it.
//
//     Attendance& attendance = game.part<Attendance>();
//     for (const DailyTask& task : attendance.tasks()) show(task);
//     co_await attendance.take_reward(task.number);
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "items/id.h"
#include "service/packet.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace velkor {

struct DailyTask {
    uint32_t number = 0;  // by which its reward is asked for
    uint32_t kind = 0;    // its words stand in data/attendtxt.json
    uint32_t needed = 0, value = 0;
    bool done = false;
    int64_t points = 0, exp = 0, money = 0;
    std::array<Id, 3> items{};
    bool rewarded = false;
};

class Attendance {
public:
    explicit Attendance(GameHost& game);

    std::vector<DailyTask> tasks() const;
    // How many in a row the character was here, today not counted.
    int64_t days() const;

    // Until the server has said whether it gives it.
    Task<> take_reward(uint32_t number);

private:
    static std::vector<DailyTask> read(const Packet& p, size_t at, size_t count);
    void take_day(const Packet& p);
    void take_tasks(const Packet& p);
    void take_value(const Packet& p);
    void take_done(const Packet& p);
    void take_answer(const Packet& p);
    // Null for one that isn't there.
    DailyTask* task_in(const Packet& p);

    GameHost& _game;
    int64_t _days = 0;
    std::vector<DailyTask> _tasks;
    Life _life;
};

}  // namespace velkor
