// Today's tasks and their rewards, and how many days in a row the character was here.
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "play/events/dates.h"
#include "play/events/event_card.h"
#include "play/events/event_window.h"
#include "play/events/records/attendance.h"
#include "play/events/records/record_card.h"
#include "service/server_time.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

namespace velkor {
namespace {

// What a kind of task is called, or how far one is with it.
std::string words_for(std::string_view part, const DailyTask& task, std::string_view otherwise) {
    const List& words = list(tables().record("data/attendtxt.json"), part);
    return std::string(as_text(at(words, size_t(task.kind)), otherwise));
}

std::string rewards_of(const DailyTask& task) {
    std::vector<std::string> all;
    if (task.points != 0) {
        all.push_back(format("แต้ม +%d", task.points));
    }
    if (task.exp != 0) {
        all.push_back("EXP +" + with_commas(task.exp));
    }
    if (task.money != 0) {
        all.push_back("เงิน +" + with_commas(task.money));
    }
    for (Id item : task.items) {
        if (item) {
            all.emplace_back(item_db().name_of(item));
        }
    }
    return all.empty() ? "" : "🎁 " + join(all, " · ");
}

class AttendanceWindow final : public EventWindow {
public:
    explicit AttendanceWindow(GameHost& g) : EventWindow(g), _attendance(g.part<Attendance>()) {}

    std::string_view name() const override { return "att"; }
    Heading heading() const override { return {"📅 เช็คชื่อรายวัน"}; }

    void opened() override {
        EventWindow::opened();
        game.sys_info.ask("att");
        _tomorrow.cut();
        _tomorrow.start(ask_tomorrow());
    }

    void build_event(Column& body) override {
        Column& all = add_scroll_body(body);
        Column& card = add_event_card(all, {format("วันที่ %d", _attendance.days() + 1), UiKit::GOLD}, "สมุดเช็คชื่อรายวัน",
                                      "ทำภารกิจประจำวันให้ครบเพื่อเช็คชื่อ เช็คชื่อติดต่อกันเพื่อรับรางวัลที่ดีขึ้น");
        add_days(card);
        std::vector<DailyTask> tasks = _attendance.tasks();
        if (tasks.empty()) {
            add_text(all,
                     "วันนี้เซิร์ฟเวอร์ยังไม่ได้แจกภารกิจเช็คชื่อให้ตัวละครนี้ — ภารกิจจะถูกสร้างตอนเข้าเกมเมื่อทีมงานเปิดรอบเช็คชื่อ "
                     "(ข้อมูลเดียวกับหน้าต่างเช็คชื่อบน PC)",
                     Sizes::NOTE, UiKit::DIM);
        }
        for (const DailyTask& task : tasks) {
            add_task(all, task);
        }
        add_log(all);
    }

private:
    // The book may be open at midnight.
    Task<> ask_tomorrow() {
        constexpr double A_MOMENT = 2;
        co_await seconds(thai_midnight(server_time()) - server_time() + A_MOMENT);
        if (game.winl.cur() == this) {
            opened();
        }
    }

    // A week, of which some days are behind the character.
    void add_days(Column& to) const {
        constexpr int A_WEEK = 7;
        constexpr float SIDE = 34;
        auto& row = to.add<Centre>().add<Row>(8);
        for (int day = 0; day < A_WEEK; ++day) {
            bool done = day < _attendance.days(), today = day == _attendance.days();
            Color fill = done ? "#2c6b45"_color : "#1e1e1e"_color;
            Color edge = done ? EventColor::GOOD : today ? UiKit::GOLD : "#4a4a4a"_color;
            auto& cell = row.add<Panel>(UiKit::flat(fill, edge, today ? 2 : 1, SIDE / 2));
            cell.set_least_size({SIDE, SIDE});
            auto& label = cell.add(UiKit::label(done ? "✓" : std::to_string(day + 1), Sizes::TEXT,
                                                done || today ? Color{1, 1, 1} : UiKit::DIM, true));
            label.set_align(TextAlign::CENTRE);
        }
    }

    void add_task(Column& to, const DailyTask& task) {
        Column& card = add_record_card(to, task.done);
        add_text(card, format("%s %d", words_for("cap", task, "ภารกิจ"), task.needed), Sizes::TEXT).set_bold(true);
        add_progress(card, format("%s %d/%d", words_for("prog", task, "ความคืบหน้า :"), task.value, task.needed),
                     std::min(task.value, task.needed), std::max(task.needed, 1u));
        if (std::string rewards = rewards_of(task); !rewards.empty()) {
            add_text(card, std::move(rewards), Sizes::NOTE, UiKit::GOLD);
        }
        if (task.done && task.rewarded) {
            add_text(card, "รับแล้ว ✓", Sizes::SMALL, EventColor::GOOD);
        } else if (task.done) {
            card.add(deeds.btn(
                "รับรางวัล", "take " + std::to_string(task.number),
                [this, number = task.number] { return _attendance.take_reward(number); }, BoxKind::MAIN, Sizes::TEXT,
                Sizes::BUTTON));
        }
    }

    void add_log(Column& to) const {
        constexpr size_t MOST = 7;
        std::vector<TableRow> rows;
        for (const Value& day : list(game.sys_info.info("att"), "log")) {
            if (rows.size() < MOST) {
                rows.push_back({date_text(text(day, "LogDate")), std::to_string(integer(day, "DayN")), state_of(day)});
            }
        }
        if (!rows.empty()) {
            Column& card = add_card(to, "ประวัติการเข้าเกม");
            add_table(card, {{"เวลา", 110}, {"วันที่สะสม", 80}, {"สถานะ"}}, rows);
        }
    }

    static std::string state_of(const Value& day) {
        std::string_view type = text(day, "LoadType");
        if (integer(day, "Status") != 0) {
            return "เช็คชื่อสำเร็จ";
        }
        return type.starts_with("RESET")  ? "เริ่มรอบใหม่"
               : type.starts_with("SAVE") ? "บันทึกความคืบหน้า"
               : type.empty()             ? "-"
                                          : std::string(type);
    }

    Attendance& _attendance;
    Life _tomorrow;
};

const WindowEntry<AttendanceWindow> ENTRY{"ATTEND"};

}  // namespace
}  // namespace velkor
