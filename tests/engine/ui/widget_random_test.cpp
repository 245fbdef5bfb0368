/*
 * Throws 20000 random touches, clicks, keys, texts and frames at a window full of widgets whose
 * events, in turn, rebuild, empty or change that window at random. Listeners may thus free the
 * very widget that is telling them something. After each step the text inputs are checked for a
 * length and caret that fit their text, and an emptied window is filled again. Rolls come from one
 * generator with a fixed seed, so a failure can be repeated.
 */
#include "engine/base/text.h"
#include "engine/ui/check_box.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/number_box.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/slider.h"
#include "engine/ui/switch.h"
#include "engine/ui/text_area.h"

#include "widgets.h"

#include <random>

namespace engine {
namespace {

// A player without a plan, at a window that is built anew at any moment, also by what the player does.
class Fidgeting : public WidgetTest {
protected:
    // Gives 0 to sides - 1. The sides must not be 0, as that would divide by zero.
    int roll(int sides) { return int(_dice() % unsigned(sides)); }
    std::string some_text() {
        // Among them are a tone mark without its letter, a line break, an emoji of several code
        // points and markup, where counting by bytes or by signs goes wrong.
        constexpr const char* TEXTS[] = {"ที่", "น้ำ", " ",       "a",    "👩‍👩‍👧",
                                         "่",  "\n", "ขาย ดาบ", "12.5", "[url=x]y[/url]"};
        return TEXTS[roll(std::size(TEXTS))];
    }

    template <class... A>
    void meddle_on(Event<A...>& event) {
        // Takes events of any kind, as the listener drops what they carry.
        event.connect([this](A...) { meddle(); });
    }
    // Four rolls of twelve do something. The first two free the widgets at once, in the middle of
    // the event; the deferred build comes later, when the window may have changed again.
    void meddle() {
        switch (roll(12)) {
            case 0:
                build();
                break;
            case 1:
                root.free_children();
                break;
            case 2:
                if (auto* field = root.first<TextInput>()) {
                    field->set_text(some_text());
                }
                break;
            case 3:
                defer(life, [this] { build(); });
                break;
            default:
                break;
        }
    }

    void build() {
        root.free_children();
        auto& list = root.add<ScrollArea>();
        list.name = "list";
        list.set_rect({0, 0, 300, 200});
        auto& rows = list.add<Column>(roll(2) * 4.f);
        // The names are the same in each build, so what a field keeps for its successor of the
        // same name is put to the test too.
        for (const char* name : {"one", "two"}) {
            auto& field = rows.add<TextField>("ชื่อ");
            field.name = name;
            field.add_clear_button();
            field.set_masked(roll(8) == 0);
            field.set_read_only(roll(8) == 0);
            field.set_max_length(uint32_t(roll(40)));
            meddle_on(field.changed);
            meddle_on(field.submitted);
            meddle_on(field.left);
        }
        meddle_on(rows.add<TextArea>().changed);
        meddle_on(rows.add<NumberBox>(ValueRange{0, 10, 0.5}).changed);
        // Gives -1 to 2: no choice, or one of the three.
        meddle_on(rows.add<DropDown>(std::vector<std::string>{"ก", "ข", "ค"}, roll(4) - 1).chosen);
        meddle_on(rows.add<Switch>().changed);
        meddle_on(rows.add<CheckBox>("จำไว้").changed);
        meddle_on(rows.add<Slider>().changed);
        meddle_on(rows.add<RichLabel>("[url=a]ลิงก์[/url] [url=b]อีกอัน[/url]").link_pressed);
    }

    std::mt19937 _dice{11};
};

TEST_F(Fidgeting, breaks_nothing) {
    build();
    for (int step = 0; step < 20000; ++step) {
        // Reaches beyond the list, which is 300 by 200, so some touches miss it.
        Vec2 place{float(roll(320)), float(roll(400))};
        switch (roll(9)) {
            case 0:
                // One of two fingers. Moves and releases are rolled alone, so they also come
                // without a press before them.
                press(place, roll(2));
                break;
            case 1:
                drag(place, roll(2));
                break;
            case 2:
                release(roll(2));
                break;
            case 3:
                click(place);
                break;
            case 4:
                input(TypedText{some_text()});
                break;
            case 5:
                // The caret may be rolled beyond the composed text, such as 2 in an empty one.
                input(ComposedText{roll(2) ? some_text() : "", roll(3), 0});
                break;
            case 6:
            case 7:
                press_key(Key(roll(int(Key::COUNT))), roll(3) == 0, roll(4) == 0);
                break;
            default:
                frame(roll(20) ? 0.02 : 0.5);
        }
        for (TextInput* field : root.all<TextInput>()) {
            // The length a field reports must match a fresh count of its code points; all carets
            // and limits are in that unit.
            ASSERT_EQ(field->length(), text_length(field->text()));
            ASSERT_LE(field->caret(), field->length());
        }
        if (root.children().empty()) {
            build();
        }
    }
}

}  // namespace
}  // namespace engine
