#include "engine/ui/hand.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

// Calls a function with every control that can be seen, in the order of drawing, until it returns true.
template <class Use>
bool any_on_screen(Control& control, const Rect& window, Use use) {
    if (!control.visible()) {
        return false;
    }
    Rect seen = control.screen_rect().cut(window);
    if (seen.w > 0 && seen.h > 0 && use(control)) {
        return true;
    }
    for (Node* child : control.children()) {
        bool is_control = child->kind() == Node::Kind::CONTROL;
        if (is_control && any_on_screen(static_cast<Control&>(*child), control.clips() ? seen : window, use)) {
            return true;
        }
    }
    return false;
}

template <class Use>
bool any_on_screen(Use use) {
    Control& root = Ui::main().root();
    Ui::main().lay_out();
    return any_on_screen(root, {0, 0, root.size().x, root.size().y}, use);
}

bool called(const Control& control, std::string_view what) {
    return control.shown_text() == what || control.name == what;
}

// What a finger would meet in its middle instead of it.
Control* cover_of(Control& control) {
    Control* met = Ui::main().at(control.screen_rect().centre());
    bool reached = met == &control || !met || met->below(control) || control.below(*met);
    return reached ? nullptr : met;
}

Control* find_in_lists(std::string_view what) {
    for (ScrollArea* list : Ui::main().root().all<ScrollArea>()) {
        for (Control* control : list->all<Control>()) {
            if (called(*control, what) && control->visible_in_tree()) {
                return control;
            }
        }
    }
    return nullptr;
}

// Moves the lists around a thing until its middle can be seen.
void bring_into_view(Control& control) {
    for (Node* above = control.parent(); above; above = above->parent()) {
        auto* list = dynamic_cast<ScrollArea*>(above);
        if (list && !list->screen_rect().contains(control.screen_rect().centre())) {
            list->reveal(control);
        }
    }
}

bool is_disabled(const Control* control) {
    const auto* button = dynamic_cast<const Button*>(control);
    return button && button->disabled();
}

std::string described(const Control& control) {
    std::string_view sign = control.name.empty() ? control.shown_text() : std::string_view(control.name);
    return std::string(control.class_name()) + " \"" + std::string(sign) + "\"";
}

}  // namespace

Control* Hand::find(std::string_view what) {
    Control* found = nullptr;
    any_on_screen([&](Control& control) {
        if (!called(control, what)) {
            return false;
        }
        found = &control;
        return !cover_of(control);
    });
    return found;
}

std::string Hand::screen_text() {
    std::string all;
    any_on_screen([&](Control& control) {
        if (std::string_view text = control.shown_text(); !text.empty()) {
            all.append(text).append("\n");
        }
        return false;
    });
    return all;
}

void Hand::fail(const std::string& why) {
    _has_failed = true;
    log_warn("hand: " + why + "; on the screen:\n" + screen_text());
    failed(why);
}

// The middle of a thing, as soon as it stays in one place, nothing covers it and it can be pressed.
Task<Vec2> Hand::reach(std::string what) {
    Rect before;
    for (double start = now(); !_has_failed; co_await next_frame()) {
        Control* control = find(what);
        if (Control* wanted = control ? control : find_in_lists(what)) {
            bring_into_view(*wanted);
        }
        Control* cover = control ? cover_of(*control) : nullptr;
        Rect place = control ? control->screen_rect() : Rect{};
        bool takes_press = control && !cover && !is_disabled(control) && Ui::main().is_meant(place.centre(), now());
        if (takes_press && place == before) {
            co_return place.centre();
        }
        before = place;
        if (now() - start > patience) {
            std::string trouble = !control               ? "is nowhere"
                                  : cover                ? "is covered by " + described(*cover)
                                  : is_disabled(control) ? "can't be pressed"
                                                         : "never rests";
            fail("\"" + what + "\" " + trouble);
        }
    }
    co_return Vec2{};
}

Task<> Hand::press(std::string what) {
    Vec2 at = co_await reach(std::move(what));
    if (_has_failed) {
        co_return;
    }
    _finger.press(at);
    co_await frames(2);
    _finger.lift();
    co_await frames(2);
}

Task<> Hand::type(std::string field, std::string text) {
    co_await press(field);
    if (!_has_failed && !Ui::main().typing()) {
        fail("nothing can be typed into \"" + field + "\"");
    }
    if (!_has_failed) {
        _push(TypedText{std::move(text)});
        co_await frames(2);
    }
}

Task<> Hand::press_key(Key key) {
    if (!_has_failed) {
        _push(KeyPress{key, true});
        _push(KeyPress{key, false});
        co_await frames(2);
    }
}

Task<> Hand::drag(std::string what, Vec2 by, double seconds) {
    Vec2 start = co_await reach(std::move(what));
    if (_has_failed) {
        co_return;
    }
    _finger.press(start);
    double part = 0;
    for (double began = now(); part < 1;) {
        co_await next_frame();
        part = seconds > 0 ? std::min(1.0, (now() - began) / seconds) : 1;
        _finger.move(start + by * float(part) - _finger.place());
    }
    co_await next_frame();
    _finger.lift();
    co_await frames(2);
}

Task<> Hand::see(std::string what) {
    auto there = [&](Control& control) {
        return control.name == what || control.shown_text().find(what) != std::string_view::npos;
    };
    for (double start = now(); !_has_failed && !any_on_screen(there); co_await next_frame()) {
        if (now() - start > patience) {
            fail("\"" + what + "\" never came");
        }
    }
}

}  // namespace engine
