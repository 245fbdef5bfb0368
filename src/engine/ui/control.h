// A rectangle of the user interface: it has a place, a look, and takes the finger.
//
//     class Gauge : public Control {
//     public:
//         void set_value(float v) { _value = v; redraw(); }
//     protected:
//         Vec2 content_size(float) override { return {80, 12}; }
//         void draw(Canvas& c) override { c.fill({0, 0, size().x * _value, size().y}, GREEN); }
//     };
//
// Layout goes once from the top down. A container asks each child how wide it must be, gives out the widths, and
// asks how high each is at its width; so everything is right in the frame of the change. A plain Control places
// its children by their anchors.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/render/canvas.h"
#include "engine/render/sheet.h"
#include "engine/tree/node.h"
#include "engine/ui/pointer.h"

#include <string>

namespace engine {

// What a control does with the room that it is given beyond its least size.
enum class Fit : uint8_t { FILL, START, CENTRE, END };

// Edges as fractions of the parent plus units: {0, 0, 1, 1} fills it, {0.5, 0, 0.5, 0, -320, 0, 320, 70} is a
// strip of 640 x 70 at its top centre.
struct Anchors {
    float left = 0, top = 0, right = 0, bottom = 0;
    float from_left = 0, from_top = 0, from_right = 0, from_bottom = 0;

    static constexpr Anchors fill(float margin = 0) { return {0, 0, 1, 1, margin, margin, -margin, -margin}; }
    bool operator==(const Anchors&) const = default;
};

// What happens to a press on the control.
enum class PointerMode : uint8_t {
    STOP,    // the control takes it, nothing below gets it
    PASS,    // the control takes it, and its parent sees it too
    IGNORE,  // as if the control weren't there; its children may still take it
};

class Control : public Node {
public:
    Control();

    // ---- where it is, in units of the parent
    Rect rect() const { return _rect; }
    Vec2 position() const { return _rect.position(); }
    Vec2 size() const { return _rect.size(); }
    // Free placement: by hand, or by anchors that follow the parent. Containers place their children themselves.
    void set_rect(Rect rect);
    void set_position(Vec2 position);
    void set_size(Vec2 size);
    void set_anchors(const Anchors& anchors);
    // Takes its least size now, where it stands.
    void shrink_to_content();

    // ---- what containers read
    void set_least_size(Vec2 size);
    Vec2 own_least_size() const { return _least; }
    void set_fit(Fit across, Fit down);
    Fit fit_across() const { return _fit_x; }
    Fit fit_down() const { return _fit_y; }
    // A share of the room that is left over; 0 takes none.
    void set_share(float across, float down);
    float share_across() const { return _share_x; }
    float share_down() const { return _share_y; }

    // The least size, content and own wish together; the height for a given width, as text wraps.
    float least_width();
    float least_height(float width);
    Vec2 least_size();

    // ---- look; none of this lays anything out again
    void set_tint(Color tint);  // for the whole branch; factors above 1 brighten
    Color tint() const { return _tint; }
    void set_own_tint(Color tint);  // for this control alone
    Color own_tint() const { return _own_tint; }
    void set_opacity(float opacity) { set_tint(_tint.with_alpha(opacity)); }
    void set_scale(Vec2 scale);
    void set_scale(float scale) { set_scale(Vec2{scale, scale}); }
    Vec2 scale() const { return _scale; }
    void set_turn(float radians);
    float turn() const { return _turn; }
    // The point about which it is scaled and turned, as a fraction of its size; the centre by default.
    void set_pivot(Vec2 fraction);
    void set_clips(bool clips);
    bool clips() const { return _clips; }
    // Drawn before its parent instead of after it.
    void set_behind_parent(bool behind);

    // ---- on the screen
    // From own units to pixels, with all scales and pivots above.
    Placement2 to_screen() const;
    Rect screen_rect() const;
    float screen_scale() const;

    // ---- input
    void set_pointer_mode(PointerMode mode) { _pointer_mode = mode; }
    PointerMode pointer_mode() const { return _pointer_mode; }
    // A hint shown after a mouse rested here.
    void set_hint(std::string hint) { _hint = std::move(hint); }
    const std::string& hint() const { return _hint; }
    // A finger that is down here keeps what it does when a rebuild puts a control of the same class, key (or text)
    // and place where this one was.
    virtual std::string_view key() const { return name; }

    void set_focusable(bool focusable) { _focusable = focusable; }
    bool focusable() const { return _focusable; }
    bool focused() const;
    void grab_focus();
    void release_focus();

    // ---- events, for those outside; classes override the functions below
    Event<PointerEvent&> pointed;
    Event<Canvas&> painted;  // after the control's own drawing, under its children
    Event<> resized;

    // Asks to be painted, or laid out, anew before the next picture.
    void redraw();
    void relayout();

protected:
    // Least size of the content at a width; the width part of the answer must not depend on `width`.
    // `width` is negative when only the least width is asked.
    virtual Vec2 content_size(float width);
    // Gives every child its place, with `place_child`. `size()` is final.
    virtual void arrange();
    virtual void draw(Canvas&) {}
    // A press that is not ignored, and then all motion and the release of that finger, also outside.
    // Mark the event handled to keep it from the parents.
    virtual void pointer(PointerEvent&) {}
    virtual void key_pressed(KeyEvent&) {}
    virtual void text_typed(std::string_view) {}
    virtual void focus_changed(bool /*has_it*/) {}
    // A scroll area above took the gesture: a pending press must not click.
    virtual void scroll_began() {}

    void place_child(Control& child, Rect rect);
    // The visible children that are controls, in order.
    void children_changed() override;
    void visibility_changed() override;
    void entered() override;
    void leaving() override;

private:
    friend class Ui;

    Rect _rect;
    Anchors _anchors;
    Vec2 _least;
    Vec2 _scale{1, 1};
    Vec2 _pivot{0.5f, 0.5f};
    Color _tint, _own_tint;
    Drawing _drawing;
    std::string _hint;
    float _turn = 0;
    float _share_x = 0, _share_y = 0;
    float _known_width = -1, _known_height = -1, _known_for = -1;
    Fit _fit_x = Fit::FILL, _fit_y = Fit::FILL;
    PointerMode _pointer_mode = PointerMode::STOP;
    bool _anchored = false;
    bool _clips = false;
    bool _behind_parent = false;
    bool _focusable = false;
    bool _needs_layout = true;
    bool _needs_paint = true;
};

}  // namespace engine
