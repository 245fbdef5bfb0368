#include "engine/ui/pointers.h"

#include "engine/ui/ui.h"

#include <algorithm>
#include <ranges>

namespace engine {
namespace {

Vec2 wheel_step(MouseButton button) {
    switch (button) {
        case MouseButton::WHEEL_UP:
            return {0, -1};
        case MouseButton::WHEEL_DOWN:
            return {0, 1};
        case MouseButton::WHEEL_LEFT:
            return {-1, 0};
        case MouseButton::WHEEL_RIGHT:
            return {1, 0};
        default:
            return {};
    }
}

}  // namespace

// ---- what came from the window becomes pointer events

void Pointers::take(const Touch& touch, double time) {
    PointerEvent event;
    switch (touch.phase) {
        case Touch::PRESS:
            event.kind = PointerKind::PRESS;
            break;
        case Touch::DRAG:
            event.kind = PointerKind::MOTION;
            break;
        case Touch::RELEASE:
            event.kind = touch.cancelled ? PointerKind::CANCEL : PointerKind::RELEASE;
            break;
    }
    event.finger = touch.finger;
    event.screen_position = touch.position;
    event.screen_movement = touch.moved;
    event.time = time;
    take(event);
}

void Pointers::take(const MouseClick& click, double time) {
    PointerEvent event;
    event.device = PointerDevice::MOUSE;
    event.button = click.button;
    event.finger = int(click.button);
    event.wheel = wheel_step(click.button);
    event.screen_position = click.position;
    event.time = time;
    if (event.wheel != Vec2{}) {
        event.kind = PointerKind::WHEEL;
        if (click.pressed) {
            take(event);
        }
        return;
    }
    event.kind = click.pressed ? PointerKind::PRESS : PointerKind::RELEASE;
    take(event);
    _mouse = event;
    _has_mouse = true;
}

void Pointers::take(const MouseMotion& motion, double time) {
    PointerEvent event;
    event.kind = mouse_is_down() ? PointerKind::MOTION : PointerKind::HOVER;
    event.device = PointerDevice::MOUSE;
    event.screen_position = motion.position;
    event.screen_movement = motion.moved;
    event.time = time;
    for (MouseButton button : {MouseButton::LEFT, MouseButton::MIDDLE, MouseButton::RIGHT}) {
        PointerEvent own = event;
        own.button = button;
        own.finger = int(button);
        if (stream_of(own)) {
            take(own);
        }
    }
    if (event.kind == PointerKind::HOVER) {
        take(event);
    }
    _mouse = event;
    _has_mouse = true;
}

void Pointers::take(PointerEvent event) {
    event.position = event.screen_position;
    event.movement = event.screen_movement;
    switch (event.kind) {
        case PointerKind::PRESS:
            press(event);
            break;
        case PointerKind::WHEEL:
            turn_wheel(event);
            break;
        case PointerKind::HOVER:
            if (!consumed(event)) {
                hover(event, Ui::main().at(event.screen_position));
            }
            break;
        default:
            go_on(event);
    }
}

// ---- hooks

void Pointers::hook(Life& life, std::function<bool(const PointerEvent&)> sees) {
    _hooks.connect(life, [sees = std::move(sees)](Hooked& hooked) {
        if (!hooked.consumed) {
            hooked.consumed = sees(hooked.event);
        }
    });
}

bool Pointers::consumed(const PointerEvent& event) {
    Hooked hooked{event};
    _hooks(hooked);
    return hooked.consumed;
}

// ---- from press to release

Pointers::Stream* Pointers::stream_of(const PointerEvent& event) {
    auto found = std::ranges::find_if(_streams, [&](const Stream& stream) {
        return stream.press.device == event.device && stream.press.finger == event.finger;
    });
    return found == _streams.end() ? nullptr : &*found;
}

bool Pointers::mouse_is_down() const {
    return std::ranges::any_of(_streams, [](const Stream& s) { return s.press.device == PointerDevice::MOUSE; });
}

void Pointers::press(const PointerEvent& event) {
    if (stream_of(event)) {
        // Its release got lost.
        PointerEvent over = event;
        over.kind = PointerKind::CANCEL;
        go_on(over);
    }
    _streams.push_back({event, {}});
    _hints.hide();
    bool is_meant = Ui::main().is_meant(event.screen_position, event.time);
    count(event, is_meant);
    if (!consumed(event)) {
        offer(Ui::main().at(event.screen_position), event, is_meant);
    }
}

// From the outside in, somebody may take the finger away from those below; then it goes from the inside out.
void Pointers::offer(Control* target, PointerEvent event, bool is_meant) {
    Control* taker = interceptor(target, event);
    for (Ref<Control> at = taker ? taker : target; at;) {
        Ref<Control> above = at->parent_control();
        PointerMode mode = at->pointer_mode();
        bool comes_too_early = !is_meant && at->acts();
        if (comes_too_early && mode == PointerMode::STOP) {
            return;
        }
        if (!comes_too_early && mode != PointerMode::IGNORE) {
            Stream* stream = stream_of(event);
            if (!stream || hold(*at)) {
                return;
            }
            stream->hearers.push_back({at, at->id()});
            if (taker) {
                return;
            }
            send(*at, event);
            if (event.captured && at) {
                capture(event, *at);
            }
            if (event.captured || event.handled || mode == PointerMode::STOP) {
                return;
            }
        }
        at = above;
    }
}

// A double tap begins after a rest. Who hammers on while a list closes up under his finger would sell what moves there.
void Pointers::count(const PointerEvent& press, bool is_meant) {
    constexpr double QUICK = 0.45;
    bool goes_on = press.time < _last_press.time + QUICK && press.button == _last_press.button &&
                   is_one_place(press.screen_position, _last_press.screen_position);
    _is_second = is_meant && goes_on && _is_first;
    _is_first = is_meant && !goes_on;
    _last_press = press;
}

bool Pointers::is_one_place(Vec2 a, Vec2 b) { return distance(a, b) < 0.06f * Ui::main().root().size().y; }

Control* Pointers::interceptor(Control* at, const PointerEvent& event) {
    if (!at) {
        return nullptr;
    }
    Control* outer = interceptor(at->parent_control(), event);
    return outer ? outer : at->intercepts(event) ? at : nullptr;
}

void Pointers::go_on(const PointerEvent& event) {
    bool kept = consumed(event);
    bool last = event.kind != PointerKind::MOTION;
    Ui::main().lay_out();  // who was freed may have an heir
    Stream* stream = stream_of(event);
    if (!stream || (kept && !last)) {
        return;
    }
    std::vector<Hearer> hearers = stream->hearers;
    bool tapped = event.kind == PointerKind::RELEASE && !kept && !stream->captured;
    if (last) {
        _streams.erase(_streams.begin() + (stream - _streams.data()));
    }
    if (tapped) {
        leave_text(event.screen_position);
    }
    for (const Hearer& hearer : hearers) {
        Control* control = hearer.control.get();
        if (!control) {
            continue;
        }
        PointerEvent own = event;
        if (kept || !control->visible_in_tree()) {
            own.kind = PointerKind::CANCEL;
        }
        send(*control, own);
        if (last) {
            continue;
        }
        if (own.kind == PointerKind::CANCEL) {
            leave(event, hearer.id);
        } else if (own.captured) {
            capture(event, *control);
            return;
        }
    }
}

// The taker alone hears the rest of this finger, and nothing below the taker hears any other.
void Pointers::capture(const PointerEvent& event, const Control& taker) {
    struct Loser {
        Ref<Control> control;
        PointerEvent over;
    };
    std::vector<Loser> losers;
    for (Stream& stream : _streams) {
        bool taken = &stream == stream_of(event);
        stream.captured |= taken;
        std::erase_if(stream.hearers, [&](const Hearer& hearer) {
            bool loses = hearer.control && hearer.control != &taker && (taken || hearer.control->below(taker));
            if (loses) {
                losers.push_back({hearer.control, stream.press});
            }
            return loses;
        });
    }
    for (Loser& loser : losers) {
        if (loser.control) {
            loser.over.kind = PointerKind::CANCEL;
            loser.over.time = event.time;
            send(*loser.control, loser.over);
        }
    }
}

void Pointers::leave(const PointerEvent& event, uint64_t id) {
    if (Stream* stream = stream_of(event)) {
        std::erase_if(stream->hearers, [=](const Hearer& hearer) { return hearer.id == id; });
    }
}

// Who taps the ground beside a text writes no longer. What a button does may be about that text.
void Pointers::leave_text(Vec2 tapped) {
    for (const Control* at = Ui::main().at(tapped); at; at = at->parent_control()) {
        if (at->acts() || at->keyboard()) {
            return;
        }
    }
    Ui::main().set_focus(nullptr);
}

void Pointers::send(Control& control, PointerEvent& event) {
    Placement2 to_own = control.to_screen().inverse();
    event.position = to_own * event.screen_position;
    event.movement = to_own.direction(event.screen_movement);
    control.pointer(event);
    if (!control.freed()) {
        control.pointed(event);
    }
}

// ---- wheel and hovering mouse

void Pointers::turn_wheel(PointerEvent event) {
    if (consumed(event)) {
        return;
    }
    for (Ref<Control> at = Ui::main().at(event.screen_position); at && !event.handled;) {
        Ref<Control> above = at->parent_control();
        send(*at, event);
        at = above;
    }
}

void Pointers::hover(PointerEvent event, Control* now) {
    Control* before = _hovered.get();
    _hovered = now;
    _hints.follow(now, event.screen_position);
    if (before && before != now) {
        PointerEvent gone = event;
        gone.kind = PointerKind::LEAVE;
        send(*before, gone);
    }
    if (_hovered) {
        send(*_hovered, event);
    }
}

void Pointers::update_hover() {
    if (!_has_mouse || mouse_is_down()) {
        return;
    }
    Control* now = topmost(Ui::main().root(), _mouse.screen_position);
    if (now != _hovered.get()) {
        PointerEvent event = _mouse;
        event.kind = PointerKind::HOVER;
        event.screen_movement = {};
        hover(event, now);
    }
}

// ---- what is where

Control* Pointers::topmost(Control& branch, Vec2 point) {
    Vec2 own = branch.placement().inverse() * point;
    if (branch._clips && !Rect{0, 0, branch._rect.w, branch._rect.h}.contains(own)) {
        return nullptr;
    }
    for (Node* node : branch.children() | std::views::reverse) {
        bool is_shown = node->kind() == Node::Kind::CONTROL && node->visible();
        if (Control* found = is_shown ? topmost(static_cast<Control&>(*node), own) : nullptr) {
            return found;
        }
    }
    return branch._pointer_mode != PointerMode::IGNORE && branch.covers(own) ? &branch : nullptr;
}

// ---- surviving a rebuild

bool Pointers::hold(const Control& control) const {
    return std::ranges::any_of(_streams, [&](const Stream& stream) {
        return std::ranges::any_of(stream.hearers, [&](const Hearer& h) { return h.id == control.id(); });
    });
}

void Pointers::replace(uint64_t old_id, Control& heir) {
    for (Stream& stream : _streams) {
        for (Hearer& hearer : stream.hearers) {
            if (hearer.id == old_id) {
                hearer = {&heir, heir.id()};
            }
        }
    }
}

}  // namespace engine
