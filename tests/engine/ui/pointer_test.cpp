/*
 * Sends touches, mouse events, keys and text through the same input path as the program and checks
 * which control heard what. A Knob keeps the kinds of pointer events it heard and counts its
 * clicks, so most tests compare these after a short gesture. Hooks stand before the controls and
 * can keep events from them. The Rebuild tests free a window and build it again with the same
 * names in the middle of a press or of typing, where the new controls have to carry on for the old
 * ones.
 */
#include "engine/ui/label.h"

#include "fixture.h"

namespace engine {
namespace {

using Kinds = std::vector<PointerKind>;
using enum PointerKind;

class Pointer : public UiTest {
protected:
    // A button of 100 x 100 at a place.
    Knob& add_knob(Control& parent, Vec2 at, const std::string& name = "") {
        auto& knob = parent.add<Knob>(name);
        knob.set_rect({at.x, at.y, 100, 100});
        return knob;
    }
};

// The finger goes down on one knob and up over the other. The first hears all of it, but gets no
// click, since the finger left it; the second hears nothing. The release reports the last place of
// the finger.
TEST_F(Pointer, stays_with_the_control_that_took_the_press) {
    Knob &a = add_knob(root, {0, 0}), &b = add_knob(root, {200, 0});
    std::vector<Vec2> places;
    a.pointed.connect(life, [&](PointerEvent& e) { places.push_back(e.position); });
    press({50, 50});
    drag({250, 30});
    release();
    EXPECT_EQ(a.heard, (Kinds{PRESS, MOTION, RELEASE}));
    EXPECT_EQ(places, (std::vector<Vec2>{{50, 50}, {250, 30}, {250, 30}}));
    EXPECT_EQ(a.clicks, 0);
    EXPECT_TRUE(b.heard.empty());
    tap(b);
    EXPECT_EQ(b.clicks, 1);
}

// The outer knob covers the one behind, its sibling, and holds the inner one. STOP hears a press
// and ends it there, PASS hears it and hands it to the parent, IGNORE leaves it to others. PASS
// goes up the tree and not to what lies beneath, so the knob behind is clicked just when both
// others ignore.
TEST_F(Pointer, modes_decide_who_hears_a_press) {
    Knob& behind = add_knob(root, {0, 0});
    Knob& outer = add_knob(root, {0, 0});
    Knob& inner = add_knob(outer, {0, 0});
    struct Case {
        PointerMode inner, outer;
        int inner_hears, outer_hears, behind_hears;
    };
    using enum PointerMode;
    for (Case c :
         {Case{STOP, PASS, 1, 0, 0}, {PASS, PASS, 1, 1, 0}, {IGNORE, PASS, 0, 1, 0}, {IGNORE, IGNORE, 0, 0, 1}}) {
        inner.set_pointer_mode(c.inner);
        outer.set_pointer_mode(c.outer);
        inner.clicks = outer.clicks = behind.clicks = 0;
        tap({50, 50});
        EXPECT_EQ(inner.clicks, c.inner_hears);
        EXPECT_EQ(outer.clicks, c.outer_hears);
        EXPECT_EQ(behind.clicks, c.behind_hears);
    }
    inner.set_pointer_mode(PASS);
    outer.set_pointer_mode(PASS);
    outer.clicks = 0;
    // A handler that marks the event as handled stops it on the way to the parent, in spite of
    // PASS.
    inner.pointed.connect(life, [](PointerEvent& e) { e.handled = true; });
    tap({50, 50});
    EXPECT_EQ(outer.clicks, 0);
}

TEST_F(Pointer, a_second_finger_presses_while_the_first_steers) {
    std::vector<int> steering;
    // Sees the raw touches before they become pointer events; returning true lets them go on.
    ui.hook(life, [&](const InputEvent& e) {
        const Touch* touch = e.as<Touch>();
        if (touch && touch->finger == 0) {
            steering.push_back(touch->phase);
        }
        return true;
    });
    // Here true keeps the event from the controls, so the steering finger doesn't touch the
    // button, though it goes down right on it.
    ui.hook_pointer(life, [](const PointerEvent& e) { return e.finger == 0; });
    Knob& button = add_knob(root, {0, 0});
    press({50, 50}, 0);
    tap({50, 50}, 1);
    drag({60, 60}, 0);
    release(0);
    EXPECT_EQ(button.clicks, 1);
    EXPECT_EQ(button.heard, (Kinds{PRESS, RELEASE}));
    EXPECT_EQ(steering, (std::vector<int>{Touch::PRESS, Touch::DRAG, Touch::RELEASE}));
}

// A tap is two touches, and each passes the input hook first and the pointer hook second, which
// makes four entries. A kept press takes its drag and release along, even though the hook returns
// false for those. When only the release is kept, the button has heard the press already, so it is
// told CANCEL and doesn't click.
TEST_F(Pointer, hooks_see_each_finger_twice_and_keep_a_press_with_all_that_follows) {
    std::vector<std::string> seen;
    bool keep_press = false, keep_release = false;
    ui.hook(life, [&](const InputEvent& e) {
        seen.push_back(e.as<Touch>() ? "touch" : "key");
        return true;  // changes nothing for the pointer
    });
    ui.hook_pointer(life, [&](const PointerEvent& e) {
        seen.push_back(e.device == PointerDevice::FINGER ? "pointer" : "mouse");
        return (keep_press && e.kind == PRESS) || (keep_release && e.kind == RELEASE);
    });
    Knob& button = add_knob(root, {0, 0});
    tap({50, 50});
    EXPECT_EQ(button.clicks, 1);
    EXPECT_EQ(seen, (std::vector<std::string>{"touch", "pointer", "touch", "pointer"}));
    keep_press = true;
    button.heard.clear();
    press({50, 50});
    drag({51, 50});
    release();
    EXPECT_TRUE(button.heard.empty());
    keep_press = false;
    keep_release = true;
    tap({50, 50});
    EXPECT_EQ(button.heard, (Kinds{PRESS, CANCEL}));
    EXPECT_EQ(button.clicks, 1);
}

TEST_F(Pointer, a_button_may_free_its_window) {
    auto& window = root.add<Panel>();
    window.set_rect({0, 0, 500, 500});
    int later = 0;
    window.pointed.connect(life, [&](PointerEvent&) { ++later; });
    Knob& button = add_knob(window, {0, 0});
    Knob& under = add_knob(root, {0, 0});
    // Added last it would lie on top; as the first child it lies under the window.
    under.move_to(0);
    // Frees the window, and the button with it, while the release is still on its way up from the
    // button.
    button.clicked.connect(life, [&] { window.free(); });
    tap({50, 50});
    EXPECT_EQ(later, 1);  // the press; the release found the window gone
    // The freed window is out of reach at once, before a frame has run.
    EXPECT_EQ(ui.at({50, 50}), &under);
    tap({50, 50});
    EXPECT_EQ(under.clicks, 1);
    frame();
}

TEST_F(Pointer, who_is_hidden_under_the_finger_is_not_clicked) {
    Knob& button = add_knob(root, {0, 0});
    press({50, 50});
    // Hiding ends the press for good: the button hears CANCEL, and showing it again before the
    // release doesn't bring the click back.
    button.hide();
    drag({51, 51});
    button.show();
    release();
    EXPECT_EQ(button.heard, (Kinds{PRESS, CANCEL}));
    // A release that never came, and one without a press.
    press({50, 50});
    // The same finger pressing again first closes the old press with CANCEL, so no PRESS stays
    // open.
    press({50, 50});
    release();
    input(Touch{Touch::RELEASE, 3, {50, 50}});
    EXPECT_EQ(button.heard, (Kinds{PRESS, CANCEL, PRESS, CANCEL, PRESS, RELEASE}));
    EXPECT_EQ(button.clicks, 1);
}

TEST_F(Pointer, mice_hover_and_each_of_their_buttons_speaks_for_itself) {
    Knob &a = add_knob(root, {0, 0}), &b = add_knob(root, {100, 0});
    input(MouseMotion{{50, 50}, {}});
    input(MouseMotion{{150, 50}, {100, 0}});
    EXPECT_EQ(a.heard, (Kinds{HOVER, LEAVE}));
    EXPECT_EQ(ui.hovered(), &b);
    a.heard.clear();
    b.heard.clear();
    input(MouseClick{MouseButton::RIGHT, true, {150, 50}});
    // With a button held, the motion goes to the knob that took the press, and the knob now under
    // the mouse doesn't hear HOVER.
    input(MouseMotion{{50, 50}, {-100, 0}, bit(MouseButton::RIGHT)});
    // The left button starts a press of its own here, while the right one still belongs to the
    // other knob.
    input(MouseClick{MouseButton::LEFT, true, {50, 50}});
    input(MouseClick{MouseButton::LEFT, false, {50, 50}});
    EXPECT_EQ(a.heard, (Kinds{PRESS, RELEASE}));
    EXPECT_EQ(b.heard, (Kinds{PRESS, MOTION}));
    input(MouseClick{MouseButton::RIGHT, false, {50, 50}});
    EXPECT_EQ(b.heard, (Kinds{PRESS, MOTION, RELEASE}));
    // What comes to lie under a mouse at rest knows it, too.
    input(MouseMotion{{50, 50}, {}});
    Knob& cover = add_knob(root, {0, 0});
    // No mouse event comes in between; the frame itself looks up again what lies under the mouse.
    frame();
    EXPECT_EQ(ui.hovered(), &cover);
    cover.free();
    frame();
    EXPECT_EQ(ui.hovered(), &a);
}

TEST_F(Pointer, a_mouse_at_rest_is_told_the_hint) {
    Knob& button = add_knob(root, {900, 400});
    button.set_hint("ปิดเพลง");
    // Searches anew each time, as the label comes and goes.
    auto hint = [&] { return root.first<Label>(); };
    input(MouseMotion{{950, 450}, {}});
    pass(0.3);
    // Nothing shows after 0.6 seconds with this small motion halfway; 0.3 more bring the hint.
    input(MouseMotion{{951, 450}, {1, 0}});
    pass(0.3);
    EXPECT_EQ(hint(), nullptr);
    pass(0.3);
    ASSERT_NE(hint(), nullptr);
    EXPECT_EQ(hint()->text(), "ปิดเพลง");
    // The button ends at the right edge of the screen, so the hint has to be shifted to stay
    // inside.
    EXPECT_LE(hint()->screen_rect().right(), 1000);
    // Once shown, the hint outlives a small motion and doesn't take the hover from the button. A
    // press removes it and still clicks.
    input(MouseMotion{{950, 450}, {-1, 0}});
    EXPECT_NE(hint(), nullptr);
    EXPECT_EQ(ui.hovered(), &button);
    input(MouseClick{MouseButton::LEFT, true, {950, 450}});
    EXPECT_EQ(hint(), nullptr);
    input(MouseClick{MouseButton::LEFT, false, {950, 450}});
    EXPECT_EQ(button.clicks, 1);
}

// A text field that asks for the number keyboard. It uses up BACKSPACE and leaves other keys to
// its parent, and it copies the text of the field that it replaces.
class Field : public Brick {
public:
    explicit Field(std::string its_name) : Brick(100, 30) { name = std::move(its_name); }
    std::string text;

protected:
    std::optional<Keyboard> keyboard() const override { return Keyboard::NUMBER; }
    void text_typed(std::string_view typed) override { text += typed; }
    bool key_pressed(const KeyPress& press) override { return press.key == Key::BACKSPACE; }
    // The cast is unchecked, so the old control has to be a Field as well.
    void take_over(Control& old) override { text = static_cast<Field&>(old).text; }
};

TEST_F(Pointer, keys_and_text_go_to_the_focus) {
    struct Window : Brick {
        using Brick::Brick;
        std::vector<Key> keys;
        bool key_pressed(const KeyPress& press) override {
            keys.push_back(press.key);
            return true;
        }
    };
    auto& window = root.add<Window>(10.f, 10.f);
    auto& field = window.add<Field>("name");
    // Nobody has the focus yet, so this text goes nowhere; the comparison further down would show
    // it.
    input(TypedText{"lost"});
    field.grab_focus();
    frame();
    EXPECT_TRUE(ui.typing());
    EXPECT_TRUE(device.keyboard_shown);
    EXPECT_EQ(device.keyboard_kind, Keyboard::NUMBER);
    input(TypedText{"ก"});
    input(KeyPress{Key::BACKSPACE});
    // The field declines this key, so it goes up to the window. BACKSPACE stops at the field and
    // doesn't appear in the window's keys.
    input(KeyPress{Key::ESCAPE});
    EXPECT_EQ(field.text, "ก");
    EXPECT_EQ(window.keys, std::vector<Key>{Key::ESCAPE});

    // Moved to another parent it keeps the focus; hidden it doesn't.
    field.move_under(root);
    frame();
    EXPECT_TRUE(field.focused());
    field.hide();
    frame();
    EXPECT_FALSE(ui.typing());
    EXPECT_FALSE(device.keyboard_shown);
}

// ---- windows that are built anew under the finger

class Rebuild : public Pointer {
protected:
    // Frees the last column and stacks one knob of 100 x 50 per name in a new one. The first call
    // finds no window.
    void build(const std::vector<std::string>& names) {
        if (window) {
            window->free();
        }
        auto& column = root.add<Column>();
        column.set_rect({0, 0, 100, 500});
        for (const std::string& name : names) {
            // The name is copied into the handler, because the list it comes from may be gone when
            // the click happens.
            column.add<Knob>(name, 100.f, 50.f).clicked.connect(life, [this, name] { clicked.push_back(name); });
        }
        window = &column;
    }
    Ref<Column> window;
    std::vector<std::string> clicked;
};

// The press at y = 75 lies on the second knob. The click reaches the new knob when the same name
// stands at the same place; with another name there, the name elsewhere, or nothing, it is
// dropped.
TEST_F(Rebuild, a_press_goes_over_to_the_one_that_took_the_place) {
    struct Case {
        const char* what;
        std::vector<std::string> before, after;
        std::vector<std::string> expected;
    };
    const Case CASES[] = {
        {"the same again", {"a", "b"}, {"a", "b"}, {"b"}},
        {"another one in its place", {"a", "b"}, {"a", "c"}, {}},
        {"the same one elsewhere", {"a", "b"}, {"b", "a"}, {}},
        {"none", {"a", "b"}, {"a"}, {}},
    };
    for (const Case& c : CASES) {
        // Rebuilds either right away, between two events, or deferred, while the frame runs.
        for (bool at_end_of_frame : {false, true}) {
            SCOPED_TRACE(c.what);
            clicked.clear();
            build(c.before);
            frame();
            press({50, 75});
            if (at_end_of_frame) {
                defer([&] { build(c.after); });
            } else {
                build(c.after);
            }
            frame();
            release();
            EXPECT_EQ(clicked, c.expected);
            // Exactly one more click shows that nothing of the old press is left over.
            tap({50, 25});
            EXPECT_EQ(clicked.size(), c.expected.size() + 1);
        }
    }
}

TEST_F(Rebuild, press_and_release_may_come_in_one_frame) {
    build({"a"});
    frame();
    ui.hook_pointer(life, [&](const PointerEvent& e) {
        if (e.kind == RELEASE) {
            // The hook runs before the release reaches a knob, so the one that took the press is
            // freed in between, without a frame that could settle the new one. Returning false
            // sends the release on to the new knob.
            build({"a"});
        }
        return false;
    });
    tap({50, 25});
    EXPECT_EQ(clicked, std::vector<std::string>{"a"});
}

TEST_F(Rebuild, typed_text_and_focus_survive) {
    auto* field = &root.add<Field>("amount");
    root.add<Field>("other");
    field->grab_focus();
    frame();
    input(TypedText{"12"});
    // Reset by hand, so that a second request for the keyboard would show as true.
    device.keyboard_shown = false;
    defer([&] {
        root.free_children();
        // The order is swapped, so the place in the tree can't tell which field follows which; the
        // name does.
        root.add<Field>("other");
        field = &root.add<Field>("amount");
    });
    frame();
    EXPECT_TRUE(field->focused());
    EXPECT_EQ(field->text, "12");
    EXPECT_FALSE(device.keyboard_shown);  // it wasn't called again
    root.free_children();
    frame();
    EXPECT_FALSE(ui.typing());
}

}  // namespace
}  // namespace engine
