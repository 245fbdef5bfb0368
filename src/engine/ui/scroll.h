// Shows a part of something larger, moved by the finger as phones do it.
//
//     auto& list = window.add<ScrollArea>();              // up and down; wheel and mouse work too
//     list.name = "bag";                                  // keeps its place when the window is built anew
//     auto& rows = list.add<Column>(6);
//
// A drag counts from 8 units on and goes to the innermost area that can move its way. A flick glides on and slows
// down; a press stops it, and clicks nothing if the list was still fast.
#pragma once

#include "engine/ui/containers.h"

#include <memory>

namespace engine {

class ScrollArea : public Container {
public:
    enum Ways : uint8_t { DOWN, ACROSS };
    explicit ScrollArea(Ways ways = DOWN);
    ~ScrollArea() override;

    // How far the content was moved away, and the most that is possible. It may be set right after the content was
    // changed: the next layout keeps it within its limits.
    Vec2 offset() const { return _offset; }
    void set_offset(Vec2 offset);
    Vec2 most_offset() const { return _most_offset; }
    void scroll_to_end();
    // Stays at the end while content is added there, until the player moves away from it.
    void set_follows_end(bool follows) { _follows_end = follows; }
    // Just far enough that something inside it can be seen.
    void reveal(const Control& inside);

    // It is as high as its content up to this; without it, its least height is its own wish alone.
    void set_most_height(float height);

    // In units a second. A glide below 48 doesn't begin, and none is faster than 7000.
    Vec2 velocity() const { return _velocity; }
    void fling(Vec2 velocity);
    void stop();

    Event<> began;     // the finger took hold of the content
    Event<> ended;     // and let go of it
    Event<> scrolled;  // the offset changed, by whatever

protected:
    float inner_width() override;
    float inner_height(float width) override;
    void arrange_inside(Rect room) override;
    bool intercepts(const PointerEvent& event) override;
    void pointer(PointerEvent& event) override;
    void update(double seconds) override;
    void take_over(Control& old) override;
    void show_above(Sheet& sheet, const Placement2& to_pixels, Color tint, int clip) override;

private:
    struct Gesture;
    enum class Way : uint8_t { NONE, DOWN, ACROSS };

    // The mark at the right edge: where it begins, and how long it is.
    Vec2 bar_at(float room, float offset, float most) const;
    bool is_on_bar(const PointerEvent& event) const;
    Way way() const;
    bool fast() const;
    void take_offset(Vec2 offset);
    void move(Vec2 offset);
    Vec2 on_whole_pixels(Vec2 offset) const;
    ScrollArea* mover(int above);
    void begin(const PointerEvent& event);
    void drag(PointerEvent& event);
    void take_hold(PointerEvent& event);
    void let_go(const PointerEvent& event);
    void turn_wheel(PointerEvent& event);

    Vec2 _offset, _most_offset, _velocity;
    Vec2 _shown_offset;
    std::unique_ptr<Gesture> _gesture;  // while a finger is down inside
    Drawing _marks;
    float _most_height = 0;
    Ways _ways;
    bool _follows_end = false;
    bool _bar_held = false;    // by the mouse
    bool _offset_set = false;  // by the program, since it was made
};

}  // namespace engine
