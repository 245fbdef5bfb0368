// What the server tells about an activity, with its buttons below.
#include "app_core/store_rules.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "ui_toolkit/sizes.h"
#include "ui_toolkit/ui_kit.h"
#include "windows/activity/activity.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

Color color_named(std::string_view code) {
    constexpr std::array<std::pair<char, Color>, 7> COLORS{{{'w', "#ffffff"_color},
                                                            {'s', "#c8d0e0"_color},
                                                            {'g', "#7ee08a"_color},
                                                            {'o', "#ffb347"_color},
                                                            {'r', "#ff7b7b"_color},
                                                            {'b', "#87cefa"_color},
                                                            {'y', "#ffe08a"_color}}};
    for (const auto& [letter, color] : COLORS) {
        if (code.size() == 1 && code.front() == letter) {
            return color;
        }
    }
    return {1, 1, 1};
}

class ActivityWindow final : public GameWindow {
public:
    explicit ActivityWindow(GameHost& game) : _game(game), _activity(game.part<Activity>()) {
        _activity.changed.connect(_life, [this] { _game.winl.soon(*this); });
    }

    std::string_view name() const override { return "act"; }
    Heading heading() const override { return {"กิจกรรม Velkor"}; }

    void opened() override {
        _activity.unread = false;
        _activity.ask();
    }

    void build(Column& body) override {
        Column& all = add_scroll_body(body);
        if (_activity.lines.empty()) {
            add_nothing(all, "กำลังโหลด…");
        }
        Column* to = &all;
        for (const Activity::Line& line : _activity.lines) {
            if (line.type == 'H') {
                to = &add_card(all, line.value, "🎯");
            } else if (line.type == 'L') {
                add_text(*to, line.text.empty() ? " " : line.text, Sizes::SMALL, color_named(line.value));
            }
        }
        add_line(body);
        add_foot(body);
    }

private:
    using Line = Activity::Line;

    // Null without one.
    const Line* last(char type) const {
        auto found = std::find_if(_activity.lines.rbegin(), _activity.lines.rend(),
                                  [type](const Line& line) { return line.type == type; });
        return found == _activity.lines.rend() ? nullptr : &*found;
    }

    void add_foot(Column& body) {
        Column& foot = body.add<Padding>(10.f, 5.f, 10.f, 0.f).add<Column>(5);
        if (const Line* result = last('R')) {
            add_text(foot, result->text, Sizes::SMALL, color_named(result->value)).set_bold(true);
        }
        if (const Line* input = last('I')) {
            add_field_for(foot, whole_number(input->value));
        }
        add_deeds(body);
        if (const Line* tip = last('T')) {
            std::string more = tip->text.empty() ? "" : "|" + tip->text;
            add_text(body.add<Padding>(10.f, 0.f, 10.f, 6.f), tip->value + more, Sizes::LEAST, UiKit::DIM);
        }
    }

    // Its name tells one question from the next: what was sent doesn't stand there again.
    void add_field_for(Column& foot, int64_t wished) {
        constexpr int64_t USUAL = 32, MOST = 64;
        auto& field = foot.add<TextField>("พิมพ์ชื่อตัวละคร / ข้อความ");
        field.name = "activity " + std::to_string(_sent);
        field.set_max_length(uint32_t(wished > 0 ? std::min(wished, MOST) : USUAL));
        field.set_text(_typed);
        field.set_font_size(Sizes::TEXT);
        field.set_least_size({0, Sizes::LOW_BUTTON});
        field.changed.connect([this](const std::string& typed) { _typed = typed; });
    }

    void add_deeds(Column& body) {
        constexpr size_t MOST = 4;
        std::vector<FormButton> buttons;
        for (const Line& line : _activity.lines) {
            if (line.type == 'B' && buttons.size() < MOST) {
                buttons.push_back({line.value, BoxKind::ON, false, [this, command = line.text] { press(command); }});
            }
        }
        buttons.push_back({.label = "รีเฟรช", .pressed = [this] { _activity.refresh(); }});
        buttons.push_back({.label = "เปิดหน้าเว็บ ↗", .pressed = [this] { open_url(_activity.url); }});
        add_buttons(body, buttons);
    }

    void press(const std::string& command) {
        _activity.press(command, last('I') ? _typed : "");
        _typed.clear();
        ++_sent;
        _game.winl.soon(*this);
    }

    GameHost& _game;
    Activity& _activity;
    std::string _typed;
    int _sent = 0;
    Life _life;
};

const WindowEntry<ActivityWindow> ENTRY{"ACTIVITY"};

}  // namespace
}  // namespace velkor
