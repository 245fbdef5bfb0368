// Handles beside a floating panel: the player moves it, puts it back, changes its size and hides it behind a small
// tag. Where panels stand is kept for the next time.
//
//     Vkh& handle = Vkh::attach(panel, "qhelp", "ภารกิจ");
//     handle.def_pos = {12, 160};
//     handle.want = !quests.empty();                                 // nothing to show, nothing on the screen
//     handle.with_sizes([this](int step) { draw_at(step); });        // 0, 1 or 2
#pragma once

#include "engine/ui/control.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Button;
class Column;
}  // namespace engine

namespace velkor {

using namespace engine;

class Vkh : public Node {
public:
    // For a panel that hangs below a plain Control. One that has handles keeps them.
    static Vkh& attach(Control& panel, std::string_view key, std::string tag);
    // Null for a panel without handles.
    static Vkh* of(const Control& panel);
    // The step that the player chose for a panel.
    static int size_of(std::string_view key);

    Vkh(Control& panel, std::string_view key);

    bool want = true;
    Vec2 def_pos;
    bool handles_right = false;  // of the panel, when there is no room at its left
    bool is_read = false;        // right now, so it stays open also where there is no room, see `set_crowded`
    // Whose place it has: a panel may show different things, each with a place of its own.
    std::string key;

    void set_mini(std::string text);
    void with_sizes(std::function<void(int)> changed);
    // There is no room for the panel, only for its tag. False when it stays: who opens it then wants it there anyhow.
    bool set_crowded(bool crowded) { return _crowded = crowded && !_open_anyhow && !is_read; }
    bool crowded() const { return _crowded; }
    // There is room for it again, and the next time it waits like the others.
    void fits() { _open_anyhow = false; }

    // The player wants it elsewhere than at `def_pos`.
    bool moved() const;
    // At this moment, with a finger on its grip.
    bool dragged() const { return _dragging; }
    // What the panel and its handles take when it stands there, or its tag when it is hidden.
    std::vector<Rect> areas(Vec2 position) const;

    // Puts everything where it belongs. Happens in every frame, too.
    void place();

protected:
    void leaving() override;
    void update(double) override { place(); }

private:
    Control& around() const { return static_cast<Control&>(*_panel.parent()); }
    void add_grip();
    Button& add_handle(const char* sign, size_t at, void (Vkh::*press)());
    void drag(const PointerEvent& event);
    void put_back();
    void collapse();
    void unfold();
    void set_hidden(bool hidden);
    void next_size();
    bool folded() const;
    Vec2 panel_size() const;
    Vec2 bar_place(Vec2 position) const;
    Vec2 tag_place(Vec2 position) const;

    Control& _panel;
    Ref<Column> _bar;
    Ref<Button> _tag;
    Button* _put_back = nullptr;
    std::function<void(int)> _size_changed;
    Vec2 _grabbed;  // from the panel's corner to the finger
    bool _dragging = false;
    bool _crowded = false, _open_anyhow = false;
};

}  // namespace velkor
