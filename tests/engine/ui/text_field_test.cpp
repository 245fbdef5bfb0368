/*
 * Plays keys, typed and composed text, fingers and mouse into text fields and a text area, and
 * checks the text, the caret, the focus and the device's keyboard and clipboard. Most tests make a
 * field through the fixture, which writes down each edit it hears, and set or read the caret in a
 * marked notation. Rebuilding the window, moving a field and showing the keyboard are settled by a
 * frame, so the tests let one pass before they look at these.
 */
#include "engine/ui/text_field.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text_area.h"

#include "widgets.h"

namespace engine {
namespace {

class TextFieldTest : public WidgetTest {
protected:
    // Fields made here share one list of edits and the same place, so a test with two of them has
    // to move one away.
    TextField& add_field(std::string name = "field") {
        auto& field = root.add<TextField>("ชื่อ");
        field.name = std::move(name);
        field.set_rect({100, 100, 200, 44});
        field.changed.connect([this](const std::string& text) { edits.push_back(text); });
        return field;
    }
    // "[" and "]" around what is selected, "|" where the caret is.
    void fill(TextInput& field, const std::string& marked) {
        // Finds are in bytes, carets in code points, and each mark before a place counts as one
        // too many. In "ขาย [ดาบ] +7" the brackets are code points 4 and 8, so 4 to 7 is selected.
        // The string needs either both brackets or a "|"; with brackets, a "|" is not looked at.
        size_t open = marked.find('['), close = marked.find(']'), caret = marked.find('|');
        field.set_text(replaced(replaced(replaced(marked, "[", ""), "]", ""), "|", ""));
        auto place = [&](size_t byte, size_t marks) { return uint32_t(code_point_index(marked, byte) - marks); };
        if (open != marked.npos) {
            field.select(place(open, 0), place(close, 1));
        } else {
            field.set_caret(place(caret, 0));
        }
    }
    // Shows the caret alone; a selection has to be checked by what the next key does to it.
    static std::string shown(const TextInput& field) {
        return text_part(field.text(), 0, field.caret()) + "|" + text_part(field.text(), field.caret());
    }
    std::vector<std::string> edits;
};

TEST_F(TextFieldTest, keys_do_what_writers_of_thai_expect) {
    constexpr bool SHIFT = true, CONTROL = true;
    struct Case {
        const char* before;
        Key key;
        const char* after;
        bool shift = false, control = false;
    };
    TextField& field = add_field();
    field.grab_focus();
    frame();
    // Backspace after "ที่" takes just the tone mark, while Delete before it takes all three code
    // points; an emoji joined from several goes as a whole either way. An arrow without Shift
    // drops a selection to its near end without going further, but with Shift it moves the caret
    // on, from 7 to 8 in the last case.
    for (const Case& c : {
             // One mark at a time comes off, but a letter is deleted with its marks.
             Case{"ที่|นี่", Key::BACKSPACE, "ที|นี่"},
             {"น้ำ|", Key::BACKSPACE, "น้|"},
             {"|ที่นี่", Key::DELETE, "|นี่"},
             {"ดี👍🏽|", Key::BACKSPACE, "ดี|"},
             {"👩‍👩‍👧|!", Key::BACKSPACE, "|!"},
             {"|", Key::BACKSPACE, "|"},
             {"ดี|", Key::DELETE, "ดี|"},
             // The caret stands between whole signs.
             {"ที่|นี่", Key::LEFT, "|ที่นี่"},
             {"ที่|นี่", Key::RIGHT, "ที่นี่|"},
             {"ซื้อ|ขาย", Key::HOME, "|ซื้อขาย"},
             {"ซื้อ|ขาย", Key::END, "ซื้อขาย|"},
             {"ขาย ดาบ +7|", Key::LEFT, "ขาย ดาบ |+7", false, CONTROL},
             {"|ขาย  ดาบ", Key::RIGHT, "ขาย  |ดาบ", false, CONTROL},
             {"ขาย ดาบ|", Key::BACKSPACE, "ขาย |", false, CONTROL},
             // Selections.
             {"ขาย [ดาบ] +7", Key::BACKSPACE, "ขาย | +7"},
             {"ขาย [ดาบ] +7", Key::DELETE, "ขาย | +7"},
             {"ขาย [ดาบ] +7", Key::LEFT, "ขาย |ดาบ +7"},
             {"ขาย [ดาบ] +7", Key::RIGHT, "ขาย ดาบ| +7"},
             {"ขาย [ดาบ] +7", Key::RIGHT, "ขาย ดาบ |+7", SHIFT},
         }) {
        // Each case sets text and selection anew, so none depends on the one before it.
        fill(field, c.before);
        press_key(c.key, c.shift, c.control);
        EXPECT_EQ(shown(field), c.after) << c.before << " " << int(c.key);
    }
}

TEST_F(TextFieldTest, typed_text_is_cleaned_and_has_its_limit) {
    TextField& field = add_field();
    field.set_max_length(6);
    tap(field);
    EXPECT_TRUE(ui.typing());
    input(TypedText{"ที่นี่"});  // six code points
    // A full field drops the letter and tells no edit.
    input(TypedText{"ก"});
    EXPECT_EQ(field.text(), "ที่นี่");
    EXPECT_THAT(edits, testing::ElementsAre("ที่นี่"));
    // The selected three code points go first, which leaves room for three of the five digits.
    fill(field, "ที่[นี่]");
    input(TypedText{"12345"});
    EXPECT_EQ(field.text(), "ที่123");
    field.set_text("");
    // A line break of two bytes becomes one space, as does the tab; the control character goes,
    // and the byte that is no UTF-8 becomes U+FFFD. That makes six code points, just within the
    // limit.
    device.copied = "a\r\nb\tc\x01\xff";
    press_key(Key::V, false, true);
    EXPECT_EQ(field.text(), "a b c\xEF\xBF\xBD");
    EXPECT_EQ(edits.size(), 3u);

    // The limit binds what is typed, pasted or inserted, not what the program sets: these twelve
    // code points stay, and nothing more goes in.
    field.set_text("ยาวเกินไปมาก");
    EXPECT_EQ(field.text(), "ยาวเกินไปมาก");
    field.insert("x");
    EXPECT_EQ(edits.size(), 3u);

    field.set_read_only(true);
    input(TypedText{"y"});
    press_key(Key::BACKSPACE);
    EXPECT_EQ(field.text(), "ยาวเกินไปมาก");
    EXPECT_FALSE(ui.typing());
}

TEST_F(TextFieldTest, a_listener_may_cut_the_text_or_free_the_field) {
    TextField& field = add_field();
    field.grab_focus();
    field.changed.connect([&](const std::string& text) {
        if (text_length(text) > 3) {
            // This runs while the field is still telling of its edit. It doesn't call itself
            // again, as set_text tells nobody, and the caret has to come back from 7 to the new
            // end at 3.
            field.set_text(text_cut(text, 3));
        }
    });
    input(TypedText{"ผู้กล้า"});
    EXPECT_EQ(shown(field), "ผู้|");
    // The field is freed from within its own event, so it must not rely on itself once its
    // listeners have run.
    field.submitted.connect([&] { field.free(); });
    press_key(Key::ENTER);
    frame();
    EXPECT_FALSE(ui.focus());
}

TEST_F(TextFieldTest, shows_what_is_being_composed_until_it_is_typed) {
    TextField& field = add_field();
    field.grab_focus();
    frame();
    fill(field, "กข|ค");
    input(ComposedText{"ni", 2, 0});
    EXPECT_EQ(field.text(), "กขค");
    // While something is being composed, Backspace belongs to the composing and must not take a
    // letter from the text.
    press_key(Key::BACKSPACE);
    EXPECT_EQ(field.text(), "กขค");
    // Composing ends with an empty text before the result comes as typed text, so the listener
    // hears of a single edit.
    input(ComposedText{"", 0, 0});
    input(TypedText{"你"});
    EXPECT_EQ(shown(field), "กข你|ค");
    EXPECT_THAT(edits, testing::ElementsAre("กข你ค"));
    press_key(Key::BACKSPACE);
    EXPECT_EQ(field.text(), "กขค");
}

TEST_F(TextFieldTest, a_named_field_survives_what_happens_to_its_window) {
    device.keyboard = 300;
    auto build = [&](std::string given) -> TextField& {
        // Stands for a window that is built anew: the old field goes and another of the same name
        // takes its place. What was typed, the caret and the focus pass on by that name. No
        // listener is connected here, which matters further down.
        root.free_children();
        auto& column = root.add<Column>();
        column.add<Brick>(100, 20);
        auto& field = column.add<TextField>();
        field.name = "message";
        field.set_text(given);
        return field;
    };
    TextField& first = build("สวัสดี");
    tap(first);
    press_key(Key::END);
    input(TypedText{" ครับ"});
    press_key(Key::LEFT);
    frame();
    EXPECT_TRUE(device.keyboard_shown);

    // The program gives the same text as before: that is nothing new.
    TextField& second = build("สวัสดี");
    frame();
    EXPECT_EQ(shown(second), "สวัสดี ครั|บ");
    EXPECT_TRUE(second.focused());
    EXPECT_TRUE(device.keyboard_shown);
    input(TypedText{"X"});
    EXPECT_EQ(second.text(), "สวัสดี ครัXบ");

    // Another text is one, while the focus stays.
    TextField& third = build("ลาก่อน");
    frame();
    EXPECT_EQ(third.text(), "ลาก่อน");
    EXPECT_TRUE(third.focused());

    // Moved from one parent to another.
    third.set_caret(2);
    // The field is owned here while it has no parent; freeing the root's children would otherwise
    // take it along. No frame passes in between, so focus and keyboard stay.
    Own<Node> moved = third.remove();
    root.free_children();
    root.add<Column>().add(std::move(moved));
    frame();
    EXPECT_TRUE(third.focused());
    EXPECT_TRUE(device.keyboard_shown);
    EXPECT_EQ(shown(third), "ลา|ก่อน");

    root.free_children();
    frame();
    EXPECT_FALSE(device.keyboard_shown);

    // Whoever hears every edit may take the text away, though he gave none before either.
    TextField& letter = build("");
    // The listener does nothing, but having one is what counts: whoever hears the edits keeps the
    // text himself, so the next field takes what it is given, even if that is empty.
    letter.changed.connect([](const std::string&) {});
    letter.set_text("");
    tap(letter);
    input(TypedText{"จดหมาย"});
    frame();
    TextField& next_letter = build("");
    frame();
    EXPECT_EQ(next_letter.text(), "");

    // What the program puts in comes behind what was typed.
    input(TypedText{"ขาย "});
    root.free_children();
    TextField& with_link = root.add<TextField>();
    with_link.name = "message";
    // Inserted before the frame, when the new field doesn't yet hold the typed "ขาย ". That has to
    // end up in front instead of replacing the insert or being lost.
    with_link.insert("[ดาบ]");
    frame();
    EXPECT_EQ(with_link.text(), "ขาย [ดาบ]");
}

TEST_F(TextFieldTest, passwords_can_not_be_copied) {
    TextField& field = add_field();
    field.set_masked(true);
    tap(field);
    frame();
    EXPECT_EQ(device.keyboard_kind, Keyboard::PASSWORD);
    input(TypedText{"ความลับ"});
    press_key(Key::A, false, true);
    press_key(Key::C, false, true);
    // Cutting must do nothing at all here: taking the text away without a copy would lose it.
    press_key(Key::X, false, true);
    EXPECT_EQ(device.copied, "");
    EXPECT_EQ(field.text(), "ความลับ");
    // The selection made above is still there, so the same key now cuts the whole text.
    field.set_masked(false);
    press_key(Key::X, false, true);
    EXPECT_EQ(device.copied, "ความลับ");
    EXPECT_EQ(field.text(), "");
}

TEST_F(TextFieldTest, fingers_and_mice_set_the_caret_and_select) {
    TextField& field = add_field();
    field.set_text("ขาย ดาบเหล็กกล้า +7 ราคาถูกมาก สนใจติดต่อได้ที่สะพาน");
    frame();
    // The finger taps in front; a press that moves away is none.
    tap({105, 120});
    EXPECT_EQ(field.caret(), 0u);
    field.release_focus();
    swipe({200, 120}, {200, 200});
    EXPECT_FALSE(field.focused());
    // One that rests selects a word, which can then be drawn out.
    press({130, 120});
    // Resting long enough is what turns the press into a selection; moving at once, as in the
    // swipe above, would not even give the focus.
    pass(0.6);
    EXPECT_TRUE(field.focused());
    drag({180, 120});
    release();
    // The typed sign replaces what is selected, so a text that starts with it shows that the
    // selection reached back to the start of the first word.
    input(TypedText{"-"});
    EXPECT_TRUE(field.text().starts_with("-")) << field.text();

    fill(field, "|ขาย ดาบ +7");
    // No time passes between the two clicks, so they count as a double click and select the word
    // under them.
    click({150, 120});
    click({150, 120});
    input(TypedText{"หมวก"});
    EXPECT_EQ(shown(field), "ขาย หมวก| +7");
    input(MouseClick{MouseButton::LEFT, true, {290, 120}});
    // The mouse leaves the field, which begins at x 100, and the selection still follows it to the
    // start of the text.
    input(MouseMotion{{50, 120}, {}, bit(MouseButton::LEFT)});
    input(MouseClick{MouseButton::LEFT, false, {50, 120}});
    press_key(Key::BACKSPACE);
    EXPECT_EQ(field.text(), "");
}

TEST_F(TextFieldTest, a_tap_on_the_ground_puts_the_keyboard_away) {
    auto& list = root.add<ScrollArea>();
    list.set_rect({0, 0, 400, 300});
    auto& column = list.add<Column>();
    auto& field = column.add<TextField>();
    auto& button = column.add<Button>("ค้นหา", 13.f);
    int pressed = 0;
    button.pressed.connect([&] { ++pressed; });
    column.add<Brick>(100.f, 900.f);
    tap(field);
    tap(button);
    swipe({200, 280}, {200, 200});
    frame();
    EXPECT_EQ(pressed, 1);
    EXPECT_GT(list.offset().y, 0);
    // Lets the swipe's motion run out, so that the mouse meets a list at rest.
    pass(3);
    input(MouseClick{MouseButton::LEFT, true, {397, 40}});
    input(MouseMotion{{397, 90}, {0, 50}});
    input(MouseClick{MouseButton::LEFT, false, {397, 90}});
    frame();
    EXPECT_GT(list.offset().y, 150) << "by its bar";
    EXPECT_TRUE(device.keyboard_shown) << "neither a button nor scrolling ends the writing";
    tap({200, 280});
    frame();
    EXPECT_FALSE(device.keyboard_shown);
    pass(1);
    field.grab_focus();
    press_key(Key::ENTER);
    frame();
    EXPECT_FALSE(device.keyboard_shown) << "nobody hears of it";
}

TEST_F(TextFieldTest, the_cross_empties_it_and_tab_goes_to_the_next_field) {
    TextField& first = add_field("first");
    first.add_clear_button();
    TextField& second = add_field("second");
    // Below the first field, which lies at y 100 to 144.
    second.set_position({100, 200});
    first.set_text("สมชาย");
    frame();
    tap({285, 105});
    EXPECT_EQ(first.text(), "");
    EXPECT_TRUE(first.focused());
    // Emptying by the cross is an edit like typing and is told, unlike the text set by the program
    // before.
    EXPECT_THAT(edits, testing::ElementsAre(""));
    first.set_text("สมหญิง");
    frame();
    for (bool pressed : {true, false}) {
        input(MouseClick{MouseButton::LEFT, pressed, {285, 105}});
    }
    EXPECT_EQ(first.text(), "") << "by mouse too";
    press_key(Key::TAB);
    EXPECT_TRUE(second.focused());
    // Lies over the first field but ends at y 150, above the second, so Tab finds nowhere else to
    // go and the focus stays.
    auto& cover = root.add<Brick>(1000.f, 150.f);
    press_key(Key::TAB);
    EXPECT_TRUE(second.focused()) << "the other one is out of reach";
    cover.free();
    press_key(Key::TAB, true);
    EXPECT_TRUE(first.focused());
}

TEST_F(TextFieldTest, an_area_wraps_scrolls_and_moves_by_lines) {
    auto& area = root.add<TextArea>("พิมพ์ข้อความประกาศ…");
    area.set_rect({100, 100, 200, 100});
    tap(area);
    input(TypedText{"หนึ่ง"});
    press_key(Key::ENTER);
    input(TypedText{"สอง"});
    press_key(Key::UP);
    input(TypedText{"!"});
    EXPECT_TRUE(area.text().find("\n") > area.text().find("!")) << area.text();
    // In the first line Up goes to the start of the text. Likewise the second Down below, already
    // in the last line, goes to its end.
    press_key(Key::UP);
    EXPECT_EQ(area.caret(), 0u);
    press_key(Key::DOWN);
    press_key(Key::DOWN);
    EXPECT_EQ(area.caret(), area.length());

    // The caret stays in sight.
    for (int i = 0; i < 5; ++i) {
        input(TypedText{"ขายดาบเหล็กกล้าราคาถูกมาก สนใจติดต่อได้ที่สะพาน "});
    }
    frame();
    auto& view = *area.first<ScrollArea>();
    EXPECT_GT(view.most_offset().y, 100);
    // Typing at the end scrolls down as far as it goes, while the area itself keeps its size.
    EXPECT_NEAR(view.offset().y, view.most_offset().y, 1);
    press_key(Key::HOME, false, true);
    EXPECT_EQ(view.offset().y, 0);
    EXPECT_EQ(area.size(), Vec2(200, 100));
}

}  // namespace
}  // namespace engine
