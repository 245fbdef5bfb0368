#include "items/vkh.h"

#include "engine/base/prof.h"
#include "engine/files/json_files.h"
#include "engine/ui/button.h"
#include "engine/ui/ui.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::string_view FILE_NAME = "vkh.json";
constexpr std::string_view NODE_NAME = "Vkh";
constexpr float GAP = 3, BETWEEN_HANDLES = 8;
constexpr float LEAST_SEEN = 30;  // of a panel that was moved
constexpr int SIZES = 3;

// By the panels' keys: "x" and "y" as parts of the room around a panel, "hide", and "z" for the size.
Record& places() {
    static Record all = as_record(read_json_file(user_files(), FILE_NAME));
    return all;
}

const Value& place_of(std::string_view key, std::string_view what) { return at(at(places(), key), what); }

void change(std::string_view key, std::string_view what, Value value) {
    Record place = as_record(at(places(), key));
    set(place, what, std::move(value));
    set(places(), key, std::move(place));
}

void save() { write_json_file(user_files(), FILE_NAME, places()); }

const SharedLook<ButtonLook>& handle_look() {
    static const SharedLook<ButtonLook> LOOK = [] {
        StyleBox box{.margins = {3, 1, 3, 1}};
        box.fill = {0.043f, 0.059f, 0.094f, 0.85f};
        box.set_border({0.79f, 0.64f, 0.29f, 0.6f}, 1);
        box.radius = 5;
        ButtonLook look(box, "#ffe7a8"_color);
        look.pressed.box.fill = "#3a2a10"_color;
        return look;
    }();
    return LOOK;
}

const SharedLook<ButtonLook>& tag_look() {
    static const SharedLook<ButtonLook> LOOK = [] {
        StyleBox box{.margins = {10, 2, 10, 2}};
        box.fill = {0.2f, 0.15f, 0.06f, 0.93f};
        box.set_border("#c9a24a"_color, 1);
        box.radius = 12;
        return ButtonLook(box, "#ffe7a8"_color);
    }();
    return LOOK;
}

// Small to the eye, but not to the thumb: it reaches half way to the next one, and further where there is none.
class Handle final : public Button {
public:
    explicit Handle(const char* sign) : Button(sign, 11) {
        set_look(handle_look());
        set_least_size({22, 20});
    }

protected:
    bool covers(Vec2 point) const override {
        constexpr float FREE = 10, BETWEEN = BETWEEN_HANDLES / 2;
        Vec2 bar = static_cast<const Control*>(parent())->size();
        float above = position().y <= 0 ? FREE : BETWEEN, below = position().y + size().y >= bar.y ? FREE : BETWEEN;
        return Rect{-FREE, -above, size().x + 2 * FREE, size().y + above + below}.contains(point);
    }
};

class Tag final : public Button {
public:
    Tag() : Button("", 11) { set_look(tag_look()); }

protected:
    bool covers(Vec2 point) const override { return Rect{0, 0, size().x, size().y}.grown(10).contains(point); }
};

}  // namespace

Vkh& Vkh::attach(Control& panel, std::string_view key, std::string tag) {
    Vkh* handle = of(panel);
    if (!handle) {
        handle = &panel.add<Vkh>(panel, key);
    }
    handle->set_mini(std::move(tag));
    return *handle;
}

Vkh* Vkh::of(const Control& panel) { return static_cast<Vkh*>(panel.child(NODE_NAME)); }

int Vkh::size_of(std::string_view key) {
    return int(std::clamp<int64_t>(as_integer(place_of(key, "z"), 1), 0, SIZES - 1));
}

Vkh::Vkh(Control& panel, std::string_view panel_key) : key(panel_key), _panel(panel) {
    name = NODE_NAME;
    _bar = &around().add<Column>(BETWEEN_HANDLES);
    _bar->set_opacity(0.85f);
    add_grip();
    _put_back = &add_handle("↺", 1, &Vkh::put_back);
    add_handle("–", 2, &Vkh::collapse);

    _tag = &around().add<Tag>();
    _tag->pressed.connect(life, [this] { unfold(); });
    set_updating(true);
}

// Its parts stand beside the panel, not in it.
void Vkh::leaving() {
    if (_bar) {
        _bar->free();
    }
    if (_tag) {
        _tag->free();
    }
    free();
}

void Vkh::set_mini(std::string text) { _tag->set_text(std::move(text)); }

// ---- handles

Button& Vkh::add_handle(const char* sign, size_t at, void (Vkh::*press)()) {
    auto& handle = _bar->insert(at, make<Handle>(sign));
    handle.pressed.connect(life, [this, press] { (this->*press)(); });
    return handle;
}

void Vkh::add_grip() {
    auto& grip = _bar->add<Handle>("✥");
    grip.pointed.connect(life, [this](const PointerEvent& event) { drag(event); });
}

void Vkh::drag(const PointerEvent& event) {
    Vec2 room = around().size();
    Vec2 finger = around().to_screen().inverse() * event.screen_position;
    if (event.left_press()) {
        if (Ui::main().taps_twice()) {
            return put_back();
        }
        _grabbed = finger - _panel.position();
        handles_right = _bar->position().x > _panel.position().x;  // there they stay while the finger is on them
        _dragging = true;
    } else if (event.kind == PointerKind::MOTION && _dragging) {
        Vec2 to = finger - _grabbed;
        to.x = std::clamp(to.x, 0.f, std::max(0.f, room.x - panel_size().x));
        to.y = std::clamp(to.y, 0.f, std::max(0.f, room.y - LEAST_SEEN));
        change(key, "x", to.x / std::max(1.f, room.x));
        change(key, "y", to.y / std::max(1.f, room.y));
        place();
    } else if (event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL) {
        if (std::exchange(_dragging, false)) {
            save();
        }
    }
}

void Vkh::put_back() {
    _dragging = false;
    change(key, "x", nullptr);
    change(key, "y", nullptr);
    set_hidden(false);
}

void Vkh::collapse() {
    _open_anyhow = false;
    set_hidden(true);
}

void Vkh::unfold() {
    _open_anyhow = true;
    _crowded = false;
    set_hidden(false);
}

void Vkh::set_hidden(bool hidden) {
    change(key, "hide", hidden);
    save();
    place();
}

void Vkh::with_sizes(std::function<void(int)> changed) {
    if (!_size_changed) {
        _size_changed = std::move(changed);
        add_handle("Aa", 2, &Vkh::next_size);
    }
}

void Vkh::next_size() {
    int step = (size_of(key) + 1) % SIZES;
    change(key, "z", step);
    save();
    _size_changed(step);
}

// ---- places

bool Vkh::moved() const { return place_of(key, "x").is_number(); }

bool Vkh::folded() const { return _crowded || as_truth(place_of(key, "hide")); }

std::vector<Rect> Vkh::areas(Vec2 position) const {
    auto area = [](Vec2 corner, Vec2 size) { return Rect{corner.x, corner.y, size.x, size.y}; };
    if (folded()) {
        return {area(tag_place(position), _tag->least_size())};
    }
    return {area(position, panel_size()), area(bar_place(position), _bar->least_size())};
}

void Vkh::place() {
    Prof::Span span("vkh");
    const Value &x = place_of(key, "x"), &y = place_of(key, "y");
    Vec2 room = around().size();
    // The file may be damaged, and a handle must stay within reach.
    auto along = [](const Value& part, float all) {
        return std::clamp(float(as_real(part)) * all, 0.f, std::max(0.f, all - LEAST_SEEN));
    };
    Vec2 position = moved() ? Vec2{along(x, room.x), along(y, room.y)} : def_pos;
    bool open = want && !folded();
    _panel.set_visible(open);
    _panel.set_position(position);
    _bar->set_visible(open);
    _put_back->set_visible(moved());
    _bar->set_position(bar_place(position));
    _tag->set_visible(want && !open);
    _tag->set_position(tag_place(position));
}

// One that was just written anew gets its size when the frame is laid out.
Vec2 Vkh::panel_size() const { return _panel.size() == Vec2{} ? _panel.least_size() : _panel.size(); }

Vec2 Vkh::bar_place(Vec2 position) const {
    float left = position.x - _bar->least_width() - GAP;
    return {(left >= 0 || _dragging) && !handles_right ? left : position.x + panel_size().x + GAP, position.y};
}

Vec2 Vkh::tag_place(Vec2 position) const {
    float width = _tag->least_width(), middle = position.x + panel_size().x / 2;
    return {std::clamp(middle - width / 2, 0.f, std::max(0.f, around().size().x - width)), position.y};
}

}  // namespace velkor
