#include "core/quests.h"

#include "core/answers.h"
#include "core/notices.h"
#include "engine/base/text.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr size_t MOST_SHOWN = 3;
// No game has that many; it ends the memory that a mad server can take.
constexpr size_t MOST_QUESTS = 10'000;

using enum Answer::Way;
constexpr Answer COMPLETED[] = {
    {0, LINE, "ยังส่งเควส %s ไม่ได้"},
    {1, LINE, "ทำเควส %s สำเร็จ!"},
    {2, LINE, "ช่องเก็บของไม่พอรับรางวัลเควส"},
    {LINE, "ส่งเควส %s: เซิร์ฟเวอร์ตอบ %d"},
};
constexpr Answer STARTED[] = {
    {0, LINE, "รับเควสแล้ว"},           {1, LINE, "รับเควสไม่สำเร็จ"},         {2, LINE, "จำนวนสมาชิกปาร์ตี้ไม่พอ"},
    {3, LINE, "สมาชิกปาร์ตี้เกินกำหนด"},   {4, LINE, "กำลังทำเควสนี้อยู่แล้ว"},      {5, LINE, "เควสนี้ทำซ้ำไม่ได้"},
    {6, LINE, "เควสนี้ทำซ้ำไม่ได้แล้ว"},    {7, LINE, "ไม่ตรงตามเงื่อนไขของเควส"}, {8, LINE, "เงินไม่พอสำหรับรับเควส"},
    {LINE, "รับเควส: เซิร์ฟเวอร์ตอบ %d"},
};

auto find(auto& quests, int64_t id) {
    return std::ranges::find(quests, id, [](const auto& q) { return q.id; });
}

void erase_from(auto& quests, int64_t id) {
    std::erase_if(quests, [id](const auto& q) { return q.id == id; });
}

int64_t quest_of(const Value& m) { return integer(m, "qid", -1); }

// Only what the server names.
void take(QuestProgress& progress, const Value& from) {
    progress.mob_n = integer(from, "mobN", progress.mob_n);
    progress.use_n = integer(from, "useN", progress.use_n);
    progress.lv_n = integer(from, "lvN", progress.lv_n);
    progress.talk = truth(from, "talk", progress.talk);
    progress.qitem = truth(from, "qitem", progress.qitem);
    progress.zone = truth(from, "zone", progress.zone);
}

}  // namespace

Quests::Quests(Dispatcher& dispatcher, Notices& notices) : _notices(notices) {
    auto on = [&](const char* type, void (Quests::*handler)(const Value&)) {
        dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("questReset", &Quests::reset);
    on("questProg", &Quests::take_progress);
    on("questStep", &Quests::take_step);
    on("questCount", &Quests::take_count);
    on("questFlag", &Quests::take_flag);
    on("questEnd", &Quests::end);
    on("questDel", &Quests::drop);
    on("questEndDel", &Quests::drop_ended);
    on("questComplete", &Quests::say_completed);
    on("questStartFb", &Quests::say_started);
}

const QuestProgress* Quests::progress(int64_t quest) const {
    auto found = find(q_prog, quest);
    return found == q_prog.end() ? nullptr : &found->progress;
}

QuestProgress* Quests::running(int64_t quest) { return const_cast<QuestProgress*>(progress(quest)); }

void Quests::quest_help_toggle(int64_t quest) {
    _put_away.erase(quest);
    if (std::erase(q_help, quest) > 0) {
        _put_away.insert(quest);
    } else {
        // One may have gone while the connection was broken. Nobody could take it away here.
        std::erase_if(q_help, [this](int64_t shown) { return !progress(shown); });
        if (q_help.size() < MOST_SHOWN) {
            q_help.push_back(quest);
        } else {
            _notices.say_sys("แสดงในตัวช่วยเควสได้สูงสุด 3 เควส");
        }
    }
    changed();
}

void Quests::forget() {
    q_prog.clear();
    q_ends.clear();
    q_help.clear();
    _put_away.clear();
    looked_at = -1;
    changed();
}

void Quests::reset(const Value&) {
    q_prog.clear();
    q_ends.clear();
}

// Null for a message without a quest, or when there are too many.
QuestProgress* Quests::begun(int64_t quest) {
    if (QuestProgress* known = running(quest)) {
        return known;
    }
    if (quest < 0 || q_prog.size() >= MOST_QUESTS) {
        return nullptr;
    }
    return &q_prog.emplace_back(quest).progress;
}

void Quests::take_progress(const Value& m) {
    int64_t quest = quest_of(m);
    bool is_new = !running(quest) && !truth(m, "join");
    QuestProgress* progress = begun(quest);
    if (!progress) {
        return;
    }
    *progress = {.step = integer(m, "step", progress->step), .complete = truth(m, "complete")};
    take(*progress, at(m, "prog"));
    erase_from(q_ends, quest);
    if (std::ranges::count(q_help, quest) == 0 && !_put_away.contains(quest) && q_help.size() < MOST_SHOWN) {
        q_help.push_back(quest);
    }
    if (is_new) {
        _notices.say_sys("รับเควส: " + quest_title(quest));
    }
}

void Quests::take_step(const Value& m) {
    int64_t quest = quest_of(m);
    QuestProgress* progress = begun(quest);
    if (!progress) {
        return;
    }
    int64_t step = integer(m, "step");
    bool is_next = std::exchange(progress->step, step) != step;
    if (at(m, "prog").is_object()) {
        take(*progress, at(m, "prog"));
    } else if (is_next) {
        *progress = {.step = step, .complete = progress->complete, .lv_n = progress->lv_n};
    }
    const List& steps = list(quest_def(quest), "s");
    if (is_next && step >= 0 && size_t(step) < steps.size()) {
        _notices.sys_line(format("เควส %s: %s", quest_title(quest), text(steps[size_t(step)], "t")));
    }
}

void Quests::take_count(const Value& m) {
    QuestProgress* progress = running(quest_of(m));
    std::string_view kind = text(m, "kind");
    for (auto [name, count] :
         {std::pair("mob", &QuestProgress::mob_n), {"use", &QuestProgress::use_n}, {"lv", &QuestProgress::lv_n}}) {
        if (progress && kind == name) {
            progress->*count = integer(m, "n");
        }
    }
}

void Quests::take_flag(const Value& m) {
    QuestProgress* progress = running(quest_of(m));
    if (!progress) {
        return;
    }
    std::string_view kind = text(m, "kind");
    bool on = truth(m, "on", true);
    if (kind == "talk") {
        progress->talk = true;
    } else if (kind == "qitem") {
        progress->qitem = on;
    } else if (kind == "zone") {
        progress->zone = on;
    }
}

void Quests::end(const Value& m) {
    int64_t quest = quest_of(m);
    drop(m);
    bool completed = truth(m, "complete", true);
    if (auto known = find(q_ends, quest); known != q_ends.end()) {
        known->completed = completed;
    } else if (quest >= 0 && q_ends.size() < MOST_QUESTS) {
        q_ends.emplace_back(quest, completed);
    }
}

void Quests::drop(const Value& m) {
    erase_from(q_prog, quest_of(m));
    std::erase(q_help, quest_of(m));
    _put_away.erase(quest_of(m));
}

void Quests::drop_ended(const Value& m) { erase_from(q_ends, quest_of(m)); }

void Quests::say_completed(const Value& m) { say(_notices, COMPLETED, integer(m, "fb"), quest_title(quest_of(m))); }

void Quests::say_started(const Value& m) { say(_notices, STARTED, integer(m, "fb", 1)); }

}  // namespace velkor
