// Tasks for each day, and their rewards. Who has done the first one was here that day.
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/today.h"
#include "gateway/world/bag.h"
#include "gateway/world/relay.h"
#include "gateway/world/utc_text.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// The number of a kind is sent to the player in tell_tasks, so the order here is part of the
// packet.
enum Kind : uint8_t { BEAT_MONSTERS, BE_HERE, USE_THINGS, FINISH_QUESTS };

struct DailyTask {
    int64_t number;
    Kind kind;
    // Counted in whatever raises the kind. For BE_HERE that is minutes, so 10 means ten minutes in
    // the world.
    int64_t needed;
    int64_t points, exp, money;
    std::array<int64_t, 2> item;  // one of them; {0, 0} is none
};
// The order matters: packets name a task by its position, and finishing the one at position 0 is
// what makes the day count as attended.
constexpr std::array<DailyTask, 4> TASKS = {{
    {101, BEAT_MONSTERS, 5, 10, 60, 200, {1, 18}},
    {102, BE_HERE, 10, 5, 0, 300, {0, 0}},
    {103, USE_THINGS, 3, 5, 40, 0, {0, 0}},
    {104, FINISH_QUESTS, 1, 10, 0, 0, {1, 30}},
}};

// Of what is kept here, "day" is the day that "tasks" belongs to, "done" the last day on which the
// first task was finished, and "days" the number of such days in a row.
Record& attendance(Hero& hero) { return record_in(hero.kept(), "attendance"); }
Record& progress(Hero& hero, const DailyTask& task) {
    return record_in(record_in(attendance(hero), "tasks"), std::to_string(task.number));
}
int64_t value_of(Hero& hero, const DailyTask& task) { return integer(progress(hero, task), "value"); }
bool is_done(Hero& hero, const DailyTask& task) { return value_of(hero, task) >= task.needed; }

void note(Hero& hero, bool done, std::string_view why) {
    constexpr size_t MOST = 7;
    List& log = list_in(attendance(hero), "log");
    // Newest first, so the cut below drops the oldest. The entry copies "days" as it is now, so
    // callers must change that before they call this.
    log.insert(log.begin(), {{"LogDate", utc_text(unix_time())},
                             {"DayN", integer(attendance(hero), "days")},
                             {"Status", done ? 1 : 0},
                             {"LoadType", why}});
    log.resize(std::min(log.size(), MOST));
}

// False when it has begun already. Whoever missed a day begins anew.
bool begin_day(Hero& hero) {
    Record& kept = attendance(hero);
    if (integer(kept, "day") == today()) {
        return false;
    }
    kept["day"] = today();
    kept["tasks"] = Record();
    // Having finished yesterday keeps the row: on day 100 a "done" of 99 is fine, while 98 resets
    // it. A hero whose row is already 0 has nothing to lose and gets no entry in the log.
    if (integer(kept, "done") < today() - 1 && integer(kept, "days") > 0) {
        kept["days"] = 0;
        note(hero, false, "RESET_DAY");
    }
    return true;
}

// ---- what its player hears

void tell_tasks(Hero& hero) {
    // Four tasks make 20 + 4 * 60 = 260 bytes. The values are those of the kept day, so callers
    // run begin_day first.
    constexpr size_t HEAD = 20, WIDTH = 60;
    ByteRecord packet(HEAD + WIDTH * TASKS.size());
    packet.u32(12, integer(attendance(hero), "days")).u32(16, int64_t(TASKS.size()));
    for (size_t i = 0; i < TASKS.size(); ++i) {
        const DailyTask& task = TASKS[i];
        size_t at = HEAD + WIDTH * i;
        packet.u32(at + 4, task.number).u32(at + 8, task.kind).u32(at + 12, task.needed);
        packet.u32(at + 16, value_of(hero, task)).u32(at + 20, is_done(hero, task) ? 1 : 0);
        packet.u32(at + 24, task.points).u32(at + 32, task.exp).u32(at + 36, task.money);
        packet.u16(at + 40, uint32_t(task.item[0])).u16(at + 42, uint32_t(task.item[1]));
        packet.u32(at + 56, truth(progress(hero, task), "taken") ? 1 : 0);
    }
    hero.say(relayed("NET_MSG_ATTENDANCE_SYNC_FAC", packet));
}

void answer(Hero& hero, const Value&) {
    hero.say({{"t", "sysInfo"},
              {"k", "att"},
              {"info", List{{{"DayN", integer(attendance(hero), "days")}}}},
              {"log", list_in(attendance(hero), "log")}});
}

// ---- what counts

void finish(Hero& hero, size_t index) {
    // Runs once a day for the first task, as count passes over tasks that are done, so "days"
    // grows by at most one a day.
    if (index == 0) {
        Record& kept = attendance(hero);
        kept["days"] = integer(kept, "days") + 1;
        kept["done"] = today();
        note(hero, true, "SAVE_DAY");
    }
    hero.say(relayed("NET_MSG_ATTENDANCE_TASK_COMPLETED_FC", ByteRecord(12).u32(8, int64_t(index))));
}

void count(Hero& hero, Kind kind) {
    // Midnight may pass while a hero is in the world. Without this the new day's progress would be
    // added to yesterday's tasks.
    if (begin_day(hero)) {
        tell_tasks(hero);
    }
    for (size_t i = 0; i < TASKS.size(); ++i) {
        const DailyTask& task = TASKS[i];
        // A task that is done takes no more, so its value stops at what is needed and its
        // completion is told once.
        if (task.kind != kind || is_done(hero, task)) {
            continue;
        }
        int64_t value = value_of(hero, task) + 1;
        progress(hero, task)["value"] = value;
        hero.say(relayed("NET_MSG_ATTENDANCE_TASK_UPDATE_FC", ByteRecord(16).u32(8, int64_t(i)).u32(12, value)));
        if (is_done(hero, task)) {
            finish(hero, i);
        }
    }
}

void give_reward(Hero& hero, const Value& command) {
    int64_t number = body_number(command);
    auto task = std::ranges::find(TASKS, number, &DailyTask::number);
    bool has_item = task != TASKS.end() && task->item[0] != 0;
    Record item = has_item ? piece({task->item[0], task->item[1]}) : Record();
    // Putting the item in the bag is both a test and a change, so it must stay last: it runs only
    // when everything else allows the reward. If the bag refuses, the task isn't marked as taken
    // and can be asked for again.
    bool may = task != TASKS.end() && is_done(hero, *task) && !truth(progress(hero, *task), "taken") &&
               (!has_item || Bag(hero).put_in(item, true));
    if (may) {
        progress(hero, *task)["taken"] = true;
        Bag(hero).earn(task->money);
        hero.learn(task->exp);
    }
    // A number that belongs to no task is answered with 4, one past the last position.
    int64_t index = task == TASKS.end() ? int64_t(TASKS.size()) : task - TASKS.begin();
    hero.say(relayed("NET_MSG_ATTENDANCE_TAKEREWARD_FB", ByteRecord(16).u32(8, index).u32(12, may ? 1 : 0)));
}

Task<> count_minutes(Ref<Hero> hero) {
    constexpr double A_MINUTE = 60;
    while (hero) {
        co_await seconds(A_MINUTE);
        // Asked again because the hero may have gone during the minute of waiting.
        if (hero) {
            count(*hero, BE_HERE);
        }
    }
}

void watch(Hero& hero) {
    hero.defeated.connect([&hero](const Value&) { count(hero, BEAT_MONSTERS); });
    hero.used.connect([&hero](const Value&) { count(hero, USE_THINGS); });
    hero.finished_quest.connect([&hero] { count(hero, FINISH_QUESTS); });
    hero.life.start(count_minutes(&hero));
}

void land(Hero& hero) {
    // begin_day has to stand first: behind the other test it would be skipped for a new player,
    // and the day wouldn't begin. A new player gets the list even on a day that has begun already.
    if (begin_day(hero) || hero.player->is_new) {
        tell_tasks(hero);
    }
}

struct Attendance {
    explicit Attendance(World& world) {
        world.arrived.connect(watch);
        world.landed.connect(land);
        world.on("sys/1383", give_reward);
        world.on("sysInfo/att", answer);
    }
};
const WorldPart<Attendance> MADE;

}  // namespace
}  // namespace gateway
