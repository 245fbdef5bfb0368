// All that there is to achieve, with what the character has achieved of it.
#include "core/own_character.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "play/events/event_window.h"
#include "play/events/records/achievements.h"
#include "play/events/records/record_card.h"
#include "play/events/records/titles.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

class AchievementBook final : public EventWindow {
public:
    explicit AchievementBook(GameHost& g)
        : EventWindow(g), _achievements(g.part<Achievements>()), _titles(g.part<Titles>()) {
        g.own_character.replaced.connect(_life, [this] { _wanted.clear(); });
    }

    std::string_view name() const override { return "rec"; }
    Heading heading() const override { return {"🏅 สมุดความสำเร็จ"}; }

    void opened() override {
        EventWindow::opened();
        game.sys_info.ask("act");
    }

    void build_event(Column& body) override {
        std::vector<FormTab> tabs{{"all", "ทั้งหมด"}, {"todo", "ยังไม่สำเร็จ"}, {"done", "สำเร็จแล้ว"}};
        for (size_t kind = 0; kind < Achievements::KINDS.size(); ++kind) {
            tabs.push_back({"m" + std::to_string(kind), std::string(Achievements::KINDS[kind])});
        }
        add_tabs(body, tabs, _tab, [this](const std::string& key) {
            _tab = key;
            game.winl.soon(*this);
        });
        Column& all = add_scroll_body(body);
        add_summary(all);
        add_search(all);
    }

private:
    void add_summary(Column& to) {
        const std::vector<const Achievement*>& listed = _achievements.listed();
        int64_t done = std::ranges::count_if(
            listed, [this](const Achievement* one) { return _achievements.progress(one->id).done; });
        Column& card = add_card(to);
        auto& row = card.add<Row>(14);
        auto& count = row.add<Row>(6);
        count.set_share(1);
        count.add(UiKit::label(std::to_string(done), 26, UiKit::GOLD, true));
        count.add(UiKit::label(format("/ %d สำเร็จ", listed.size()), Sizes::SMALL, UiKit::DIM));
        std::array<int64_t, GRADES.size()> points = _achievements.points();
        for (size_t i = 0; i < points.size(); ++i) {
            auto& column = row.add<Column>();
            column.set_fit(Fit::FILL, Fit::CENTRE);
            column.add(UiKit::label(with_commas(points[i]), Sizes::TITLE, GRADES[i].color, true))
                .set_align(TextAlign::CENTRE);
            column.add(UiKit::label(format("แต้ม (%s)", GRADES[i].name), Sizes::LEAST, UiKit::DIM))
                .set_align(TextAlign::CENTRE);
        }
        add_title_line(card);
    }

    void add_title_line(Column& to) {
        constexpr float LIGHTER = 0.35f;
        std::optional<Titles::Title> title = _titles.current();
        std::string known = title ? Titles::name_of(title->key) : "";
        std::string words =
            format("ฉายาที่ใช้อยู่: %s · %d ฉายา", known.empty() ? "ไม่มี" : format("「%s」", known), _titles.owned().size());
        add_text(to, words, Sizes::SMALL, title ? grade(title->grade).title_color.lightened(LIGHTER) : UiKit::DIM);
    }

    void add_search(Column& to) {
        auto& row = to.add<Row>(8);
        auto& field = row.add<TextField>("ค้นหาภารกิจ / ฉายา");
        field.set_share(1);
        field.name = "achievement search";
        field.add_clear_button();
        field.set_text(_wanted);
        field.set_font_size(Sizes::TEXT);
        field.set_least_size({0, Sizes::LOW_BUTTON});
        row.add(
            UiKit::btn("🎖 เปลี่ยนฉายา", [this] { ask_for_title(game); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        auto& found = to.add<Column>(8);
        field.changed.connect([this, &found](const std::string& typed) {
            _wanted = typed;
            found.free_children();
            add_achievements(found);
        });
        add_achievements(found);
    }

    bool is_shown(const Achievement& one) const {
        std::string wanted = lower_case(trimmed(_wanted));
        bool done = _achievements.progress(one.id).done;
        bool in_tab = _tab == "all" || (_tab == "done" && done) ||
                      (_tab == "todo" && !done && !_achievements.closed(one.id)) ||
                      _tab == "m" + std::to_string(one.kind);
        return in_tab && (wanted.empty() || contains(lower_case(one.name + one.about + one.title), wanted));
    }

    void add_achievements(Column& to) {
        constexpr size_t MOST = 60;
        size_t count = 0;
        for (const Achievement* one : _achievements.listed()) {
            if (is_shown(*one) && ++count <= MOST) {
                add_achievement(to, *one);
            }
        }
        if (count > MOST) {
            add_text(to, format("แสดง 60 จาก %d รายการ — ใช้ช่องค้นหาหรือแท็บเพื่อกรอง", count), Sizes::NOTE, UiKit::DIM);
        } else if (count == 0) {
            add_nothing(to, "ไม่พบรายการ");
        }
    }

    void add_achievement(Column& to, const Achievement& one) const {
        Achievements::Progress progress = _achievements.progress(one.id);
        int64_t value = value_of(one, progress);
        Column& card = add_record_card(to, progress.done);
        auto& head = card.add<Row>(8);
        auto& title = add_text(head, (progress.done ? "✓ " : "") + one.name, Sizes::TEXT);
        title.set_bold(true);
        title.set_share(1);
        const Grade& how_hard = grade(one.grade);
        head.add(UiKit::label(std::string(how_hard.name), Sizes::NOTE, how_hard.color, true));
        add_text(card, one.about, Sizes::NOTE, UiKit::DIM);
        add_progress(card, "", double(value), double(std::max<int64_t>(one.needed, 1)));
        std::string state = progress.done                  ? "สำเร็จ"
                            : _achievements.closed(one.id) ? "ปิดแล้ว (มีคนทำครบจำนวนแล้ว)"
                                                           : format("%d / %d", value, one.needed);
        add_text(card, state + "   " + reward_of(one), Sizes::NOTE, progress.done ? UiKit::GOLD : UiKit::INK);
    }

    // Nobody tells the level again, which the client knows anyway.
    int64_t value_of(const Achievement& one, const Achievements::Progress& progress) const {
        int64_t level = one.kind == Achievements::LEVEL ? game.own_character.level() : 0;
        return progress.done ? one.needed : std::min(std::max(progress.value, level), one.needed);
    }

    std::string reward_of(const Achievement& one) const {
        std::string reward = format("+%d แต้ม", one.points);
        if (!one.title.empty()) {
            reward += format(" · ฉายา「%s」", one.title);
        }
        if (one.first_only != 0) {
            std::optional<int64_t> by = _achievements.achieved_by(one.id);
            reward += format(" · เฉพาะ %d คนแรก%s", one.first_only, by ? format(" (ทำแล้ว %d)", *by) : std::string());
        }
        return reward;
    }

    Achievements& _achievements;
    Titles& _titles;
    std::string _tab = "all", _wanted;
    Life _life;
};

const WindowEntry<AchievementBook> ENTRY{"RECORD"};

}  // namespace
}  // namespace velkor
