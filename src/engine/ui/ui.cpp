#include "engine/ui/ui.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/tree/tree.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/heirs.h"
#include "engine/ui/painter.h"
#include "engine/ui/pointers.h"

#include <optional>
#include <utility>
#include <vector>

namespace engine {
namespace {

struct HookedInput {
    const InputEvent& event;
    bool consumed = false;
};

// Where the player does something with it; none for what only moves, or comes by itself.
std::optional<Vec2> acted_at(const InputEvent& event) {
    constexpr Vec2 ELSEWHERE{-1e6f, -1e6f};
    if (const auto* touch = event.as<Touch>()) {
        return touch->phase == Touch::DRAG ? std::nullopt : std::optional(touch->position);
    }
    if (const auto* click = event.as<MouseClick>()) {
        return click->position;
    }
    const auto* key = event.as<KeyPress>();
    return event.as<Signal>() || (key && key->pressed) ? std::optional(ELSEWHERE) : std::nullopt;
}

}  // namespace

struct Ui::Data {
    Ref<Control> root;
    Vec2 size;
    Event<HookedInput&> hooks;
    Pointers pointers;
    Heirs heirs;
    Afterimage seen;
    uint64_t acted_in = 0;  // the frame in which the player did something...
    Vec2 acted_at;          // ... and where, or elsewhere
    Painter painter;
    Ref<Control> focus;
    uint64_t focus_id = 0;
    std::optional<Keyboard> keyboard;  // shown now...
    uint64_t keyboard_for = 0;         // ... for this control
    std::vector<Ref<Control>> resized;
    Life life;
};

Ui& Ui::main() {
    // Never destroyed: controls may be freed later than any static.
    static auto* ui = new Ui;
    return *ui;
}

Ui::Ui() : _data(*new Data) {
    Tree::main().letting_go.connect(_data.life, [this] { finish_frame(); });
}

Control& Ui::root() {
    if (!_data.root) {
        auto& made = Tree::main().root().add<Control>();
        made.name = "ui";
        made.set_pointer_mode(PointerMode::IGNORE);
        made.set_rect({0, 0, _data.size.x, _data.size.y});
        _data.root = &made;
        _data.seen.forget();
    }
    return *_data.root;
}

void Ui::resize(Vec2 pixels) {
    if (_data.size != pixels) {
        _data.size = pixels;
        root().set_rect({0, 0, pixels.x, pixels.y});
        resized(pixels);
    }
}

// ---- input

void Ui::hook(Life& life, std::function<bool(const InputEvent&)> sees) {
    _data.hooks.connect(life, [sees = std::move(sees)](HookedInput& hooked) {
        if (!hooked.consumed) {
            hooked.consumed = sees(hooked.event);
        }
    });
}

void Ui::hook_pointer(Life& life, std::function<bool(const PointerEvent&)> sees) {
    _data.pointers.hook(life, std::move(sees));
}

void Ui::take_input(const InputEvent& event) {
    HookedInput hooked{event};
    _data.hooks(hooked);
    if (std::optional<Vec2> place = acted_at(event)) {
        _data.acted_in = frame_number();
        _data.acted_at = *place;
    }
    if (auto* touch = event.as<Touch>()) {
        _data.pointers.take(*touch, event.time);
    } else if (auto* click = event.as<MouseClick>()) {
        _data.pointers.take(*click, event.time);
    } else if (auto* motion = event.as<MouseMotion>()) {
        _data.pointers.take(*motion, event.time);
    } else if (auto* size = event.as<Resized>()) {
        resize(size->size);
    } else if (!hooked.consumed) {
        take_keyboard(event);
    }
}

void Ui::take_keyboard(const InputEvent& event) {
    Ref<Control> at = focus();
    if (!at) {
        return;
    }
    if (auto* text = event.as<TypedText>()) {
        at->text_typed(text->text);
    } else if (auto* composed = event.as<ComposedText>()) {
        at->text_composed(*composed);
    } else if (auto* key = event.as<KeyPress>(); key && key->pressed) {
        while (at && !at->key_pressed(*key)) {
            at = at ? at->parent_control() : nullptr;
        }
    }
}

Control* Ui::at(Vec2 pixel) {
    lay_out();
    return Pointers::topmost(root(), pixel);
}

bool Ui::is_meant(Vec2 pixel, double pressed_at) {
    look();
    return _data.seen.holds(pixel, pressed_at);
}

void Ui::look() {
    lay_out();
    if (std::exchange(Control::_places_are_old, false)) {
        _data.seen.look(root(), player_acts() ? std::optional(_data.acted_at) : std::nullopt);
    }
}

void Ui::follows() {
    _data.seen.forget();
    Control::_places_are_old = true;
}

void Ui::has_done_it() {
    if (player_acts() && at(_data.acted_at)) {
        _data.seen.has_done(_data.acted_at);
    }
}

// Some things open, or are sent, at the end of a frame.
bool Ui::player_acts() const { return _data.acted_in > 0 && frame_number() <= _data.acted_in + 2; }

bool Ui::taps_twice() const { return _data.pointers.press_is_second(); }

Control* Ui::hovered() const { return _data.pointers.hovered(); }

bool Ui::holds(const Control& control) const { return _data.pointers.hold(control); }

bool Ui::touched() const { return _data.pointers.any_down(); }

// ---- focus

Control* Ui::focus() const { return _data.focus.get(); }

bool Ui::typing() const { return focus() && focus()->keyboard(); }

void Ui::uncover() {
    if (Device::main().is_phone()) {
        set_focus(nullptr);
    }
}

void Ui::set_focus(Control* control) {
    Ref<Control> before = std::exchange(_data.focus, control);
    _data.focus_id = control ? control->id() : 0;
    if (before == control) {
        return;
    }
    if (before) {
        before->focus_changed(false);
    }
    if (control && control == focus()) {
        control->focus_changed(true);
    }
}

// Phones raise and lower their keyboard as the focus goes.
void Ui::update_keyboard() {
    Control* at = focus();
    std::optional<Keyboard> wanted = at ? at->keyboard() : std::nullopt;
    if (wanted == _data.keyboard && (!wanted || _data.keyboard_for == at->id())) {
        return;
    }
    _data.keyboard = wanted;
    if (wanted) {
        _data.keyboard_for = at->id();
        Device::main().show_keyboard(*wanted, at->screen_rect());
    } else {
        Device::main().hide_keyboard();
    }
}

// ---- layout

void Ui::lay_out() {
    if (_data.size.y <= 0 || !_data.root) {
        return;
    }
    settle_layout();
    if (_data.heirs.waiting()) {
        _data.heirs.settle(root(), [this](Control& old, Control& heir) { hand_over(old, heir); });
        settle_layout();
    }
    if (Control::_places_are_old) {
        _data.pointers.update_hover();
    }
}

void Ui::settle_layout() {
    constexpr int MOST_ROUNDS = 8;
    for (int round = 0; root()._needs_layout || root()._needs_layout_below; ++round) {
        if (round == MOST_ROUNDS) {
            log_warn("ui: the layout never comes to rest, because it is changed each time that it was done");
            return;
        }
        root().lay_out_branch();
        // Listeners may change anything; then it goes round once more.
        for (Ref<Control>& control : std::exchange(_data.resized, {})) {
            if (control) {
                control->resized();
            }
        }
    }
}

void Ui::tell_resized(Control& control) { _data.resized.push_back(&control); }

void Ui::departed(Control& control) {
    bool kept = control._keeps_state && !control.key().empty();
    if (kept || control.id() == _data.focus_id || _data.pointers.hold(control)) {
        _data.heirs.leave(control);
    }
}

void Ui::hand_over(Control& old, Control& heir) {
    _data.pointers.replace(old.id(), heir);
    bool had_focus = old.id() == _data.focus_id;
    if (had_focus) {
        _data.focus = &heir;
        _data.focus_id = _data.keyboard_for = heir.id();
    }
    heir.take_over(old);
    if (had_focus) {
        heir.focus_changed(true);
    }
}

// The memory of freed controls goes next.
void Ui::finish_frame() {
    if (_data.heirs.waiting()) {
        lay_out();
        _data.heirs.forget();
    }
    if (focus() && !focus()->visible_in_tree()) {
        set_focus(nullptr);
    }
    update_keyboard();
    if (_data.root && Control::_places_are_old) {
        look();
    }
}

// ---- drawing

void Ui::draw() {
    if (std::exchange(Control::_picture_is_old, false)) {
        _data.painter.compose(root(), _data.size);
    }
    _data.painter.show();
}

int Ui::draw_calls() const { return _data.painter.draw_calls(); }

}  // namespace engine
