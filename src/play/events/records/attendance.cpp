#include "play/events/records/attendance.h"

#include "core/ask.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/sys_info.h"
#include "play/events/relayed.h"

#include <limits>

namespace velkor {
namespace {

const GamePart<Attendance> MADE;

constexpr char ATTENDANCE[] = "att";

Id item_in(int64_t packed) {
    bool is_one = packed > 0 && packed <= std::numeric_limits<int32_t>::max();
    return is_one ? Id::from_packed(uint32_t(packed)) : Id();
}

// As the answer to a question has it, with the same names as the service's own tables.
DailyTask task_of(const Value& row) {
    auto number = [&row](std::string_view key) { return uint32_t(std::max<int64_t>(0, integer(row, key))); };
    return {.number = number("TaskN"),
            .kind = number("Type"),
            .needed = number("ValueBase"),
            .value = number("Value"),
            .done = integer(row, "Status") == 1,
            .points = integer(row, "RewardPoint"),
            .exp = integer(row, "RewardExp"),
            .money = integer(row, "RewardMoney"),
            .items = {item_in(integer(row, "RewardItem1")), item_in(integer(row, "RewardItem2")),
                      item_in(integer(row, "RewardItem3"))},
            .rewarded = integer(row, "TookRewards") != 0};
}

}  // namespace

Attendance::Attendance(GameHost& game) : _game(game) {
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, "NET_MSG_ATTENDANCE_SYNC_FAC", this, &Attendance::take_day);
    relayed.on(_life, "NET_MSG_ATTENDANCE_RESET_FAC", this, &Attendance::take_tasks);
    relayed.on(_life, "NET_MSG_ATTENDANCE_TASK_UPDATE_FC", this, &Attendance::take_value);
    relayed.on(_life, "NET_MSG_ATTENDANCE_TASK_COMPLETED_FC", this, &Attendance::take_done);
    relayed.on(_life, "NET_MSG_ATTENDANCE_TAKEREWARD_FB", this, &Attendance::take_answer);
    game.own_character.replaced.connect(_life, [this] {
        _days = 0;
        _tasks.clear();
    });
}

std::vector<DailyTask> Attendance::tasks() const {
    if (!_tasks.empty()) {
        return _tasks;
    }
    std::vector<DailyTask> all;
    for (const Value& row : list(_game.sys_info.info(ATTENDANCE), "tasks")) {
        all.push_back(task_of(row));
    }
    return all;
}

int64_t Attendance::days() const {
    const List& answered = list(_game.sys_info.info(ATTENDANCE), "info");
    return answered.empty() ? _days : integer(answered[0], "DayN");
}

Task<> Attendance::take_reward(uint32_t number) {
    constexpr int TAKE_REWARD = 1383;
    co_await ask({{"c", "sys"}, {"type", TAKE_REWARD}, {"hex", to_hex(u32_bytes(number))}},
                 "sys/NET_MSG_ATTENDANCE_TAKEREWARD_FB");
}

// ---- what the server tells

std::vector<DailyTask> Attendance::read(const Packet& p, size_t at, size_t count) {
    constexpr size_t WIDTH = 60, MOST = 4;
    std::vector<DailyTask> all;
    for (std::string_view row : records(p.bytes, at, WIDTH, count, MOST)) {
        all.push_back({.number = u32_at(row, 4),
                       .kind = u32_at(row, 8),
                       .needed = u32_at(row, 12),
                       .value = u32_at(row, 16),
                       .done = u32_at(row, 20) == 1,
                       .points = u32_at(row, 24),
                       .exp = u32_at(row, 32),
                       .money = u32_at(row, 36),
                       .items = {item_in(s32_at(row, 40)), item_in(s32_at(row, 44)), item_in(s32_at(row, 48))},
                       .rewarded = u32_at(row, 56) != 0});
    }
    return all;
}

void Attendance::take_day(const Packet& p) {
    _days = u32_at(p.bytes, 12);
    _tasks = read(p, 20, u32_at(p.bytes, 16));
}

void Attendance::take_tasks(const Packet& p) { _tasks = read(p, 16, u32_at(p.bytes, 12)); }

DailyTask* Attendance::task_in(const Packet& p) {
    size_t index = p.bytes.size() < 12 ? _tasks.size() : u32_at(p.bytes, 8);
    return index < _tasks.size() ? &_tasks[index] : nullptr;
}

void Attendance::take_value(const Packet& p) {
    if (DailyTask* task = task_in(p)) {
        task->value = u32_at(p.bytes, 12);
    }
}

void Attendance::take_done(const Packet& p) {
    if (DailyTask* task = task_in(p)) {
        task->done = true;
        task->value = task->needed;
    }
    if (p.news) {
        _game.notices.sys_line(u32_at(p.bytes, 8) == 0 ? "📅 เช็คชื่อวันนี้สำเร็จ!"
                                                       : "📅 ภารกิจเช็คชื่อสำเร็จ — รับรางวัลได้ที่หน้าต่างเช็คชื่อ");
        _game.sys_info.ask(ATTENDANCE);
    }
}

void Attendance::take_answer(const Packet& p) {
    bool taken = u32_at(p.bytes, 12) != 0;
    if (DailyTask* task = task_in(p); task && taken) {
        task->rewarded = true;
    }
    if (!p.news) {
        return;
    }
    if (taken) {
        _game.notices.sys_line("รับรางวัลเช็คชื่อแล้ว");
    } else {
        _game.notices.say_sys("รับรางวัลไม่สำเร็จ");
    }
    _game.sys_info.ask(ATTENDANCE);
}

}  // namespace velkor
