#include "play/guide/quest_window.h"

#include "core/ask.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/guide/quest_guide.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/paying.h"

#include <algorithm>

namespace velkor {
namespace {

const WindowEntry<QuestWindow> QUESTS{"MENU_QUEST_BUTTON"};

constexpr std::string_view GIVERS = "QUEST_GIVERS";

std::string title_of(int64_t quest) {
    std::string_view title = text(quest_def(quest), "t");
    return title.empty() ? format("เควส #%d", quest) : std::string(title);
}

// Null when the quest hasn't so many.
const Value& step_of(int64_t quest, int64_t step) {
    static const Value NONE;
    const List& steps = list(quest_def(quest), "s");
    return step >= 0 && size_t(step) < steps.size() ? steps[size_t(step)] : NONE;
}

std::string rewards_of(int64_t quest) {
    const Record& def = quest_def(quest);
    std::vector<std::string> parts;
    auto add = [&](std::string_view key, auto written) {
        if (int64_t n = integer(def, key); n != 0) {
            parts.push_back(written(n));
        }
    };
    add("exp", [](int64_t n) { return "EXP " + with_commas(n); });
    add("money", [](int64_t n) { return "เงิน " + with_commas(n); });
    add("skp", [](int64_t n) { return format("แต้มสกิล %d", n); });
    add("stp", [](int64_t n) { return format("แต้มสเตตัส %d", n); });
    for (const Value& item : list(def, "items")) {
        int64_t n = as_integer(at(item, 2), 1);
        parts.push_back(std::string(item_db().name_of(Id::from(item))) + (n > 1 ? format(" x%d", n) : ""));
    }
    return join(parts, " · ");
}

// How it went is said by those who keep the quests.
Task<> collect(GameHost& game, int64_t quest) {
    if (!co_await ask({{"c", "x42"}, {"op", "questDone"}, {"qid", quest}}, "questComplete", "qid")) {
        say_no_answer(game, "ดูรายการเควสก่อนลองอีกครั้ง");
    }
}

}  // namespace

QuestWindow::QuestWindow(GameHost& game) : _game(game) {
    game.quests.changed.connect(_life, [this] { _game.winl.soon(*this); });
}

GameWindow::Heading QuestWindow::heading() const {
    return {"เควส", format("กำลังทำ %d", _game.quests.q_prog.size()), {}};
}

void QuestWindow::opened() {
    if (_game.quests.progress(_chosen)) {
        _tab = "prog";
    }
}

std::vector<int64_t> QuestWindow::listed() const {
    std::vector<int64_t> quests;
    if (_tab == "end") {
        std::ranges::transform(_game.quests.q_ends, std::back_inserter(quests), &Quests::Ended::id);
    } else {
        std::ranges::transform(_game.quests.q_prog, std::back_inserter(quests), &Quests::Running::id);
    }
    return quests;
}

// ---- how it looks

void QuestWindow::build(Column& body) {
    std::vector<FormTab> tabs{{"prog", "กำลังทำ"}, {"end", "สำเร็จแล้ว"}};
    if (HudActions::can_open(GIVERS)) {
        tabs.push_back({std::string(GIVERS), "📍 เควสที่รับได้ในแผนที่นี้"});
    }
    add_tabs(body, tabs, _tab, [this](const std::string& key) {
        if (key == GIVERS) {
            return _game.hud_actions.open(GIVERS);
        }
        _tab = key;
        _chosen = -1;
        _game.winl.redraw();
    });
    add_line(body);
    std::vector<int64_t> quests = listed();
    if (std::ranges::count(quests, _chosen) == 0) {
        _chosen = quests.empty() ? -1 : quests.front();
    }
    auto& row = body.add<Row>();
    row.set_share(1);
    add_list(row, quests);
    if (!quests.empty()) {
        add_line(row);
        add_details(row);
    }
}

void QuestWindow::add_list(Row& to, const std::vector<int64_t>& quests) {
    auto& side = to.add<Column>();
    side.name = "quests " + _tab;
    side.set_share(1);
    Column& rows = add_scroll_body(side);
    if (quests.empty()) {
        return add_nothing(rows,
                           _tab == "end" ? "ยังไม่มีเควสที่ทำสำเร็จ" : "ยังไม่มีเควสที่กำลังทำ — คุยกับ NPC ที่มีเครื่องหมายเควสเพื่อรับ");
    }
    for (int64_t quest : quests) {
        bool helped = _tab == "prog" && std::ranges::count(_game.quests.q_help, quest) > 0;
        add_list_row(
            rows, "quest " + std::to_string(quest),
            {.title = (helped ? "☑ " : "") + title_of(quest), .chosen = quest == _chosen, .tapped = [this, quest] {
                 _chosen = quest;
                 _game.winl.redraw();
             }});
    }
}

void QuestWindow::add_details(Row& to) {
    constexpr float SHARE = 1.6f;
    auto& pane = to.add<Column>();
    pane.set_share(SHARE);
    // Another quest is read from its beginning.
    pane.name = "quest details " + std::to_string(_chosen);
    Column& text_column = add_scroll_body(pane);
    text_column.add(UiKit::label(title_of(_chosen), Sizes::TITLE, UiKit::GOLD, true)).set_wrap(true);
    if (std::string_view about = text(quest_def(_chosen), "c"); !about.empty()) {
        add_text(text_column, std::string(about), Sizes::SMALL);
    }
    const QuestProgress* progress = _tab == "prog" ? _game.quests.progress(_chosen) : nullptr;
    if (progress) {
        add_step(text_column, *progress);
    }
    if (std::string rewards = rewards_of(_chosen); !rewards.empty()) {
        text_column.add(UiKit::label("รางวัล", Sizes::SMALL, UiKit::GOLD, true));
        add_text(text_column, std::move(rewards), Sizes::SMALL);
    }
    if (progress) {
        add_deeds(pane, *progress);
    }
}

void QuestWindow::add_step(Column& to, const QuestProgress& progress) const {
    const Value& step = step_of(_chosen, progress.step);
    if (step.is_null()) {
        return;
    }
    to.add(UiKit::label(format("ขั้นที่ %d: %s", progress.step + 1, text(step, "t")), Sizes::SMALL, UiKit::GOLD, true))
        .set_wrap(true);
    if (std::string_view about = text(step, "c"); !about.empty()) {
        add_text(to, std::string(about), Sizes::NOTE, UiKit::DIM);
    }
    for (const Objective& objective : objectives(step, progress)) {
        add_text(to, (objective.done ? "✔ " : "• ") + objective.text, Sizes::SMALL,
                 objective.done ? "#7dff8a"_color : UiKit::INK);
    }
}

bool QuestWindow::all_done(const QuestProgress& progress) const {
    const List& steps = list(quest_def(_chosen), "s");
    if (steps.empty() || progress.step != int64_t(steps.size()) - 1) {
        return false;
    }
    std::vector<Objective> lines = objectives(steps.back(), progress);
    return !lines.empty() && std::ranges::all_of(lines, &Objective::done);
}

// ---- what can be done

// Below what scrolls, so that nobody has to look for them.
void QuestWindow::add_deeds(Column& to, const QuestProgress& progress) {
    constexpr int64_t MAY_GIVE_UP = 8;
    auto& row = to.add<Padding>(10.f, 4.f, 10.f, 8.f).add<Row>(6);
    auto add_one = [&row](Own<KitButton> button) {
        button->set_share(1);
        button->set_wrap(true);
        row.add(std::move(button));
    };
    bool is_over = progress.complete || all_done(progress);
    if (is_over) {
        add_one(deeds.btn(
            "สำเร็จ (รับรางวัล)", "collect " + std::to_string(_chosen),
            [this, quest = _chosen] { return collect(_game, quest); }, BoxKind::MAIN, Sizes::SMALL, Sizes::BUTTON));
    } else {
        add_guide(row);
    }
    bool is_helped = std::ranges::count(_game.quests.q_help, _chosen) > 0;
    add_one(UiKit::btn(
        is_helped ? "ซ่อนจากตัวช่วยเควส" : "แสดงในตัวช่วยเควส",
        [this, quest = _chosen] { _game.quests.quest_help_toggle(quest); }, BoxKind::BTN, Sizes::SMALL, Sizes::BUTTON));
    if (!is_over && (integer(quest_def(_chosen), "fl") & MAY_GIVE_UP)) {
        add_one(UiKit::btn("ยกเลิกเควส", [this] { give_up(); }, BoxKind::WARN, Sizes::SMALL, Sizes::BUTTON));
    }
}

void QuestWindow::add_guide(Control& to) {
    for (const QuestGuide* guide : QuestGuide::all()) {
        bool leads = guide->leads(_game) == _chosen;
        auto toggle = [this, guide, quest = _chosen] {
            guide->toggle(_game, quest) ? _game.winl.close() : _game.winl.redraw();
        };
        auto& button = to.add(
            UiKit::btn(leads ? "■ หยุดนำทาง" : "▶ เดินไปทำเควสนี้", toggle, BoxKind::MAIN, Sizes::SMALL, Sizes::BUTTON));
        button.set_share(1);
        button.set_wrap(true);
    }
}

void QuestWindow::give_up() {
    _game.winl.confirm(
        format("ยกเลิกเควส %s ?", title_of(_chosen)),
        {{"ยืนยันยกเลิก", [quest = _chosen] { net().send({{"c", "questGiveup"}, {"qid", quest}}); }, true}});
}

}  // namespace velkor
