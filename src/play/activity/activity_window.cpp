// What the server tells about an activity, with its buttons below.
#include "core/own_character.h"
#include "engine/base/text.h"
#include "play/activity/activity.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "updates/store_rules.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

namespace velkor {
namespace {

class ActivityWindow final : public GameWindow {
public:
    explicit ActivityWindow(GameHost& game) : _game(game), _activity(game.part<Activity>()) {
        deeds.changed.connect(_life, [this] { _game.winl.soon(*this); });
        game.own_character.replaced.connect(_life, [this] { _typed.clear(); });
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
        for (const FeedLine& line : _activity.lines) {
            if (line.is('H')) {
                to = &add_card(all, line.field(1), "🎯");
            } else if (line.is('L')) {
                std::string told = line.rest(2);
                add_text(*to, told.empty() ? " " : told, Sizes::SMALL, feed_color(line.field(1)));
            }
        }
        add_line(body);
        add_foot(body);
    }

private:
    const FeedLine* last(char letter) const { return last_of(_activity.lines, letter); }

    void add_foot(Column& body) {
        Column& foot = body.add<Padding>(10.f, 5.f, 10.f, 0.f).add<Column>(5);
        if (const FeedLine* result = last('R')) {
            add_text(foot, result->rest(2), Sizes::SMALL, feed_color(result->field(1))).set_bold(true);
        }
        if (const FeedLine* input = last('I')) {
            add_field_for(foot, feed_input_length(*input));
        }
        add_deeds(body);
        if (const FeedLine* tip = last('T')) {
            add_text(body.add<Padding>(10.f, 0.f, 10.f, 6.f), tip->rest(1), Sizes::LEAST, UiKit::DIM);
        }
    }

    // Its name tells one question from the next: what was sent doesn't stand there again.
    void add_field_for(Column& foot, uint32_t most_letters) {
        add_input(foot, "พิมพ์ชื่อตัวละคร / ข้อความ", "activity " + std::to_string(_sent), _typed, most_letters,
                  [this](const std::string& typed) { _typed = typed; });
    }

    void add_deeds(Column& body) {
        constexpr size_t MOST = 4;
        std::vector<FormButton> buttons;
        for (const FeedLine& line : _activity.lines) {
            if (line.is('B') && buttons.size() < MOST) {
                buttons.push_back({line.field(1), BoxKind::MAIN, deeds.running(PRESS),
                                   [this, command = line.rest(2)] { press(command); }});
            }
        }
        buttons.push_back({.label = "รีเฟรช", .pressed = [this] { _activity.refresh(); }});
        buttons.push_back({.label = "เปิดหน้าเว็บ ↗", .pressed = [this] { open_url(_activity.url); }});
        add_buttons(body, buttons);
    }

    void press(const std::string& command) {
        deeds.start(PRESS, [&] { return _activity.press(command, last('I') ? _typed : ""); });
        _typed.clear();
        ++_sent;
        _game.winl.soon(*this);
    }

    static constexpr char PRESS[] = "press";

    GameHost& _game;
    Activity& _activity;
    std::string _typed;
    int _sent = 0;
    Life _life;
};

const WindowEntry<ActivityWindow> ENTRY{"ACTIVITY"};

}  // namespace
}  // namespace velkor
