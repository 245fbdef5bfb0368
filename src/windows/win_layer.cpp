#include "windows/win_layer.h"

#include "engine/base/time.h"
#include "engine/os/device.h"
#include "engine/tree/tree.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"
#include "service/net.h"
#include "windows/hud_below.h"
#include "windows/window_frame.h"

#include <ranges>

namespace velkor {

void WinLayer::build(Control& root, HudBelow& hud) {
    _hud = &hud;
    auto add_layer = [&root](std::string name) {
        auto& layer = root.add<Control>();
        layer.name = std::move(name);
        layer.set_pointer_mode(PointerMode::IGNORE);
        layer.set_pivot({0, 0});
        return &layer;
    };
    _layer = add_layer("windows");
    _veil = &root.add<ColorBox>(Color{0, 0, 0, 0.5f});
    _veil->set_anchors(Anchors::fill());
    _veil->hide();
    _above = add_layer("requests");
    _requests.build(*_above);
    Ui::main().resized.connect(_life, [this](Vec2) {
        fit();
        redraw();
        place_dialogs();
    });
    fit();
}

void WinLayer::raise_requests() { _above->move_to(_above->parent()->children().size() - 1); }

// Over the whole screen. What it holds keeps clear of a notch, as the HUD does.
void WinLayer::fit() {
    Vec2 screen = Ui::main().root().size();
    for (Control* layer : {_layer, _above}) {
        layer->set_scale(_hud->unit());
        layer->set_rect({0, 0, screen.x / _hud->unit(), screen.y / _hud->unit()});
    }
}

Rect WinLayer::room() const {
    Rect all = _hud->room();
    all.h -= _keyboard / _hud->unit();
    return all;
}

// Nobody writes below it, and a keyboard would cover what lies above.
void WinLayer::draw_veil() {
    bool is_covered = is_open() && is_hud_covered();
    if (is_covered && !_veil->visible()) {
        Ui::main().set_focus(nullptr);
    }
    _veil->set_visible(is_covered);
}

void WinLayer::tick() {
    if (net().has_just_sent()) {
        Ui::main().has_done_it();
    }
    // The HUD makes way for a keyboard, and takes only the windows with it.
    if (Vec2 place{0, -static_cast<Control*>(_above->parent())->screen_rect().y}; _above->position() != place) {
        _above->set_position(place);
    }
    if (_next && has_room()) {
        open(*_next);
    }
    draw_veil();
    Ui::main().lay_out();  // all may have been built anew, and what jumps for a frame can't be pressed
    Dialog* dialog = top_dialog();
    bool writes = dialog && Ui::main().typing();
    float keyboard = writes ? float(Device::main().keyboard_height()) : 0;
    if (std::exchange(_keyboard, keyboard) != keyboard) {
        place_dialogs();
    }
    _requests.place(*_hud, room(), title_end());
}

std::optional<float> WinLayer::title_end() const {
    if (!is_open() && !is_hud_covered()) {
        return std::nullopt;
    }
    return _frame ? _frame->title_end() / _hud->unit() : room().right();
}

float WinLayer::below_request() const {
    const RequestCard* card = _requests.card();
    return card ? card->rect().bottom() + _above->position().y / _hud->unit() : 0;
}

void WinLayer::place_dialogs() {
    for (Dialog* dialog : _layer->all<Dialog>()) {
        dialog->place(room());
    }
}

bool WinLayer::is_open() const { return _cur || top_dialog(); }
bool WinLayer::asks() const { return top_dialog() || _requests.card(); }
float WinLayer::left_edge() const { return _cur && _frame ? _frame->box().screen_rect().x : 0; }

void WinLayer::close() {
    if (_cur) {
        std::exchange(_cur, nullptr)->closed();
    }
    _layer->free_children();
    _hud->come_back();
}

bool WinLayer::go_back() {
    if (_requests.leave()) {
        return true;
    }
    bool was_open = is_open();
    if (Dialog* dialog = top_dialog()) {
        dialog->leave();
    } else if (was_open) {
        close();
    }
    return was_open;
}

void WinLayer::leave_world() {
    _next = nullptr;
    _requests.leave_world();
    close();
}

void WinLayer::leave_map() {
    _requests.leave_map();
    for (Dialog* dialog : _layer->all<Dialog>()) {
        if (dialog->is_here()) {
            dialog->close();
        }
    }
}

// ---- windows

void WinLayer::open(GameWindow& window) {
    GameWindow* before = _cur.get();
    _layer->free_children();
    _places.clear();
    _cur = &window;
    _next = nullptr;
    if (before && before != &window) {
        before->left_for(window);
    }
    _hud->make_way();
    window.opened();
    if (_cur == &window) {
        show_window();
    }
}

// ---- those that come by themselves

bool WinLayer::has_room() const { return !top_dialog() && !Ui::main().typing() && !is_hud_covered(); }

void WinLayer::open_when_free(GameWindow& window) {
    _next = &window;
    if (has_room()) {
        open(window);
    }
}

void WinLayer::leave(GameWindow& window) {
    _next = _next == &window ? nullptr : _next;
    if (_cur == &window) {
        close();
    }
}

void WinLayer::show_window() {
    std::map<std::string, Vec2> before;
    if (_frame) {
        for (const ScrollArea* list : _frame->all<ScrollArea>()) {
            before[list->name] = list->offset();
        }
        _frame->free();
    }
    auto& frame = _layer->insert(0, make<WindowFrame>(_cur->heading()));
    frame.name = std::string(_cur->name()) + " frame";
    frame.place(room(), _cur->most_width());
    frame.left.connect([this] { close(); });
    _frame = &frame;
    Column& body = frame.body();
    body.name = _cur->name();
    _cur->build(body);
    // Those that were there a moment ago go on by themselves.
    for (ScrollArea* list : frame.all<ScrollArea>()) {
        auto place = _places.find(list->name);
        if (place != _places.end() && !before.contains(list->name) && list->name.ends_with(" body")) {
            list->set_offset(place->second);
        }
    }
    before.merge(_places);
    _places = std::move(before);
}

void WinLayer::redraw() {
    if (_cur) {
        show_window();
    }
}

void WinLayer::redraw_soon() { ask_for_redraw("", 0); }

void WinLayer::soon(GameWindow& window, double delay) {
    if (delay > 0 || &window == _cur.get()) {
        ask_for_redraw(std::string(window.name()), delay);
    }
}

// One for later holds up none that is wanted now.
void WinLayer::ask_for_redraw(const std::string& name, double delay) {
    if (delay > 0) {
        _life.start(redraw_later(name, delay));
    } else if (_pending.insert(name).second) {
        defer(_life, [this, name] { redraw_now(name); });
    }
}

Task<> WinLayer::redraw_later(std::string name, double delay) {
    co_await seconds(delay);
    ask_for_redraw(name, 0);
}

void WinLayer::redraw_now(const std::string& name) {
    _pending.erase(name);
    if (name.empty() || (_cur && _cur->name() == name)) {
        redraw();
    }
}

void WinLayer::follow() {
    if (!std::exchange(_is_behind, true)) {
        _life.start(catch_up());
    }
}

Task<> WinLayer::catch_up() {
    constexpr double PAUSE = 0.5;
    do {
        co_await next_frame();
    } while (now() < _caught_up + PAUSE || Ui::main().touched());
    _is_behind = false;
    _caught_up = now();
    redraw();
    for (Dialog* dialog : _layer->all<Dialog>()) {
        dialog->rebuild();
    }
}

// ---- dialogs

Dialog* WinLayer::top_dialog() const {
    for (Node* child : _layer->children() | std::views::reverse) {
        if (auto* dialog = dynamic_cast<Dialog*>(child)) {
            return dialog;
        }
    }
    return nullptr;
}

Dialog& WinLayer::dialog(DialogForm form) {
    bool is_asked_for = Ui::main().player_acts();
    for (Dialog* open : _layer->all<Dialog>()) {
        if (open->name == form.name && (is_asked_for || form.name != QUESTION)) {
            open->close();
        }
    }
    Ui::main().set_focus(nullptr);  // nobody writes below it
    return _layer->add<Dialog>(std::move(form), room());
}

void WinLayer::request(Request request) { _requests.add(std::move(request)); }
void WinLayer::take_back(std::string_view kind) { _requests.take_back(kind); }
void WinLayer::take_back(std::string_view kind, const Asker& asker) { _requests.take_back(kind, &asker); }

}  // namespace velkor
