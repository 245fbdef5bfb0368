/*
 * Throws random changes and random input at a tree of controls and passes when it gets through
 * without a crash or a hang. The handlers of the controls call act() again, so the tree changes
 * while a press, a layout or a scroll is still being dealt with. act() picks its targets with
 * any() and its new controls with anything(), and all of them draw from one generator with a fixed
 * seed, so a run draws the same numbers as long as the calls come in the same order.
 */
#include "fixture.h"

#include <random>

namespace engine {
namespace {

// Does anything at any moment: in the middle of a press, of a layout, of entering and leaving.
class Mischief : public UiTest {
protected:
    ~Mischief() override {
        // Beyond the limit in act(), so the handlers that fire while the tree is cleared change
        // nothing.
        _depth = 100;
        Tree::main().clear();
        // The handlers hold this, so they are cut off while the members still exist.
        life.end();
    }
    // Gives 0 to sides - 1; sides has to be above zero. The unsigned cast keeps the remainder from
    // going negative.
    int roll(int sides) { return int(_dice() % unsigned(sides)); }

    // Goes down up to five levels, by a random child each time, and stops early where there are
    // none. With a roll of 0 it returns root itself, which is why act() guards some of its
    // actions.
    Control& any() {
        Control* at = &root;
        for (int depth = roll(6); depth > 0 && !at->children().empty(); --depth) {
            at = static_cast<Control*>(at->children()[size_t(roll(int(at->children().size())))]);
        }
        return *at;
    }
    Own<Control> anything() {
        switch (roll(8)) {
            case 0:
                return make<Row>(float(roll(9) - 2));
            case 1:
                return make<Column>(4.f);
            case 2:
                return make<Grid>(1 + roll(4), 2.f);
            case 3:
                return make<WrappingRow>(3.f);
            case 4:
                return named(make<ScrollArea>(ScrollArea::Ways(roll(2))));
            case 5:
                return make<Panel>(StyleBox{.margins = Margins::all(3)});
            // Takes 6 and 7, so one in four is a knob. Three names for all of them make equal
            // names common.
            default: {
                Own<Knob> knob = make<Knob>("k" + std::to_string(roll(3)), float(roll(200)), float(roll(100)));
                knob->pointed.connect(life, [this](PointerEvent&) { act(3); });
                knob->resized.connect(life, [this] { act(10); });
                return knob;
            }
        }
    }
    Own<Control> named(Own<ScrollArea> area) {
        area->name = "s" + std::to_string(roll(2));
        area->scrolled.connect(life, [this] { act(10); });
        return area;
    }

    // One time in so many.
    void act(int rarely) {
        // A roll of one side is 0, so act(1) acts unless it is nested too deep. The depth ends the
        // chain of handlers that set each other off: at most four calls are at work at a time.
        if (roll(rarely) != 0 || _depth > 3) {
            return;
        }
        ++_depth;
        Control& target = any();
        Control& other = any();
        // Nine of the 40 numbers change or use what is there, the other 31 add something, so the
        // tree grows quickly.
        switch (roll(40)) {
            case 0:
            case 1:
                if (&target != &root) {
                    target.free();
                }
                break;
            case 2:
                // Keeps the tree a tree: nothing goes under itself or under one of its own
                // descendants, and root stays where it is.
                if (&target != &root && &target != &other && !other.below(target)) {
                    target.move_under(other);
                }
                break;
            case 3:
                // Root is shown whatever the roll says, since hidden it would take the whole tree
                // out of play.
                target.set_visible(roll(2) != 0 || &target == &root);
                break;
            case 4:
                target.set_share(float(roll(3)));
                break;
            case 5:
                target.set_scale(0.5f + float(roll(3)));
                break;
            case 6:
                target.grab_focus();
                break;
            case 7:
                defer([this] { act(1); });
                break;
            case 8:
                ui.lay_out();
                break;
            default:
                target.add(anything());
        }
        --_depth;
    }

    std::mt19937 _dice{7};
    int _depth = 0;
};

TEST_F(Mischief, does_no_harm) {
    constexpr int BUTTONS = 7;
    for (int step = 0; step < 5000; ++step) {
        act(1);
        Vec2 place{float(roll(1000)), float(roll(500))};
        int finger = roll(3);
        // Nothing makes these fit together: a finger may press twice, or be dragged or released
        // without a press. A frame comes in one step of six, so several events often meet the same
        // unsettled tree.
        switch (roll(6)) {
            case 0:
                press(place, finger);
                break;
            case 1:
                drag(place, finger);
                break;
            case 2:
                release(finger);
                break;
            case 3:
                input(MouseMotion{place, {}});
                break;
            case 4:
                input(MouseClick{MouseButton(roll(BUTTONS)), roll(2) != 0, place});
                break;
            default:
                frame();
        }
        // More is added than freed, so the tree is emptied beyond 300 controls to keep the steps
        // quick.
        if (root.all<Control>().size() > 300) {
            root.free_children();
        }
    }
    // For whoever comes next.
    for (int i = 0; i < BUTTONS; ++i) {
        input(MouseClick{MouseButton(i), false, {}});
        release(i);
    }
}

}  // namespace
}  // namespace engine
