// A rectangle of the user interface: it has a place, a look, and takes the finger.
//
//     class Gauge : public Control {
//     public:
//         void set_value(float v) { _value = v; redraw(); }
//     protected:
//         float content_width() override { return 80; }
//         float content_height(float) override { return 12; }
//         void draw(Canvas& c) override { c.fill({0, 0, size().x * _value, size().y}, GREEN); }
//     };
//
// Layout goes once from the top down. A container asks each child how wide it must be, gives out the widths, and
// asks how high each is at its width; so everything is right in the frame of the change. Containers are in
// containers.h; a plain Control places each child by the child's own anchors.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/os/device.h"
#include "engine/render/canvas.h"
#include "engine/render/sheet.h"
#include "engine/tree/node.h"
#include "engine/ui/pointer.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a control does with more room than it needs: takes it all, or keeps its least size somewhere in it.
enum class Fit : uint8_t { FILL, START, CENTRE, END };

// Edges as fractions of the parent plus units: {0, 0, 1, 1} fills it, {0.5, 0, 0.5, 0, -320, 0, 320, 70} is a
// strip of 640 x 70 at its top centre.
struct Anchors {
    float left = 0, top = 0, right = 0, bottom = 0;
    float from_left = 0, from_top = 0, from_right = 0, from_bottom = 0;

    static constexpr Anchors fill(float margin = 0) { return {0, 0, 1, 1, margin, margin, -margin, -margin}; }
    static constexpr Anchors at(Rect r) { return {0, 0, 0, 0, r.x, r.y, r.right(), r.bottom()}; }
    constexpr Rect within(Vec2 parent) const {
        float x = left * parent.x + from_left, y = top * parent.y + from_top;
        return {x, y, right * parent.x + from_right - x, bottom * parent.y + from_bottom - y};
    }
    constexpr bool operator==(const Anchors&) const = default;
};

// The upright rectangle around one that was moved, scaled and turned.
Rect around(const Placement2& placement, Rect rect);

// What happens to a press on the control.
enum class PointerMode : uint8_t {
    STOP,    // the control takes it, and nobody else
    PASS,    // the control takes it, and then those around it do, so that a list under a button still scrolls
    IGNORE,  // as if the control weren't there; its children may still take it
};

class Control : public Node {
public:
    Control();

    // ---- where it is, in units of the parent
    Rect rect() const { return _rect; }
    Vec2 position() const { return _rect.position(); }
    Vec2 size() const { return _rect.size(); }

    // ---- free placement, under a plain Control; containers place their children themselves. It counts at once, and
    // the next layout makes the control larger where its content needs it. Without a size it has its least size.
    void set_rect(Rect rect) { set_anchors(Anchors::at(rect)); }
    void set_position(Vec2 position);
    void set_size(Vec2 size);
    void set_anchors(const Anchors& anchors);
    // Back to its least size, now: `size` tells it.
    void shrink_to_content();

    // ---- what containers read
    void set_least_size(Vec2 size);
    Vec2 own_least_size() const { return _least; }
    void set_fit(Fit across, Fit down);
    Fit fit_across() const { return _fit_across; }
    Fit fit_down() const { return _fit_down; }
    // Its part of what a row, column or grid has left over, in relation to the others; 0 takes none.
    void set_share(float share);
    float share() const { return _share; }

    // Content and own least size together; the height depends on the width, as text wraps.
    float least_width();
    float least_height(float width);
    Vec2 least_size();
    // When the parent has so much room across for it, and its fit says how much of that it takes.
    float least_height_within(float room);

    // ---- look; none of this lays anything out again
    void set_tint(Color tint);  // for the whole branch; factors above 1 brighten
    Color tint() const { return _tint; }
    void set_own_tint(Color tint);  // for this control alone
    Color own_tint() const { return _own_tint; }
    void set_opacity(float opacity) { set_tint(_tint.with_alpha(opacity)); }
    void set_scale(Vec2 scale);
    void set_scale(float scale) { set_scale(Vec2{scale, scale}); }
    Vec2 scale() const { return _scale; }
    // The point about which it is scaled, as a fraction of its size; the centre by default.
    void set_pivot(Vec2 fraction);
    Vec2 pivot() const { return _pivot; }
    // Nothing of its children shows or takes the finger outside its rectangle.
    void set_clips(bool clips);
    bool clips() const { return _clips; }

    // ---- on the screen
    // From own units to pixels, with all scales and pivots above.
    Placement2 to_screen() const;
    Rect screen_rect() const;
    // What the lists around it leave of that.
    Rect seen_rect() const;
    float screen_scale() const;

    // ---- input
    void set_pointer_mode(PointerMode mode) { _pointer_mode = mode; }
    PointerMode pointer_mode() const { return _pointer_mode; }
    // Shown after a mouse rested here.
    void set_hint(std::string hint) { _hint = std::move(hint); }
    const std::string& hint() const { return _hint; }

    // Keys and text go to the one control that has the focus.
    bool focused() const;
    void grab_focus();
    void release_focus();

    // What a reader sees written on it, if anything.
    virtual std::string_view shown_text() const { return {}; }

    // ---- whether a press is meant, see afterimage.h
    // It does something when it is tapped, so the player has to have seen it first.
    virtual bool acts() const { return pointed.heard(); }
    // In its own units, for one that does something else in each place, such as the cells of a grid.
    struct Part {
        Rect place;
        size_t meaning;
    };
    virtual std::vector<Part> parts() const { return {}; }

    // ---- a window may free all that it holds and build it anew under the player's finger. A control that was held
    // down, focused, or that `keeps_state`, is then matched with a new one of the same class and key.
    virtual std::string_view key() const { return name.empty() ? shown_text() : std::string_view(name); }

    // ---- events, for those outside; classes override the functions below
    Event<PointerEvent&> pointed;
    Event<Canvas&> painted;  // after the control's own drawing, under its children
    Event<> resized;         // after the layout

    // Asks to be painted, or laid out, anew before the next picture.
    void redraw();
    void relayout();

protected:
    // ---- size and children
    // The least size of the content.
    virtual float content_width() { return 0; }
    virtual float content_height(float /*width*/) { return 0; }
    // Gives every visible child its place. `size` is final by now.
    virtual void arrange();
    // The child gets exactly this, or what its fit makes of the room.
    void place_child(Control& child, Rect rect);
    void fit_child(Control& child, Rect room);

    // ---- look
    virtual void draw(Canvas&) {}
    // For controls without a look of their own, as there are many: `draw` isn't called.
    void set_blank(bool blank) { _blank = blank; }
    // Puts what was drawn on the sheet. For what is no drawing, such as a view of the 3D scene.
    virtual void show_on(Sheet& sheet, const Placement2& to_pixels, Color tint, int clip);
    // The same above the children.
    virtual void show_above(Sheet&, const Placement2& /*to_pixels*/, Color /*tint*/, int /*clip*/) {}

    // ---- input; see pointer.h
    virtual void pointer(PointerEvent&) {}
    // Whether a point of its own units belongs to it, for controls that are not rectangles.
    virtual bool covers(Vec2 point) const { return Rect{0, 0, _rect.w, _rect.h}.contains(point); }
    // A press on something below this control comes here first; true takes the finger away from all others.
    virtual bool intercepts(const PointerEvent&) { return false; }

    // ---- keyboard, while it has the focus
    // The keyboard that a phone raises for it; none for controls that nothing can be typed into.
    virtual std::optional<Keyboard> keyboard() const { return std::nullopt; }
    virtual void focus_changed(bool /*has_it*/) {}
    // True when the key was of use; otherwise the parent is asked.
    virtual bool key_pressed(const KeyPress&) { return false; }
    virtual void text_typed(std::string_view) {}
    virtual void text_composed(const ComposedText&) {}

    // ---- surviving a rebuild
    // This control took the place of `old`, which was freed and is of the same class: copy what the player did to it
    // (typed text, caret, a held button). Its memory is still there, its children and listeners are not.
    virtual void take_over(Control& /*old*/) {}
    // Matched by class and key wherever it stands, also when no finger is on it. Not without a key.
    void keep_state() { _keeps_state = true; }

    // ---- for containers
    // The container's own size depends on what it holds.
    void size_by_children() { _sized_by_children = true; }
    bool layout_pending() const { return _needs_layout; }
    // The visible children: `for (Control& child : shown())`.
    class Shown;
    Shown shown() const;

    // Who overrides these calls them too.
    void children_changed() override;
    void visibility_changed() override;
    void in_tree_changed() final;

private:
    friend class Ui;
    friend class Afterimage;
    friend class Painter;
    friend class Pointers;
    friend class Heirs;

    Control* parent_control() const;
    // From own units to those of the parent.
    Placement2 placement() const;
    Rect fitted(Rect room);
    void place_freely();
    bool take_place(Rect rect);
    void rearrange();
    void lay_out_branch();
    void picture_changed();
    void place_changed();

    Rect _rect;
    Anchors _anchors;
    Vec2 _least;
    Vec2 _scale{1, 1};
    Vec2 _pivot{0.5f, 0.5f};
    Color _tint, _own_tint;
    Drawing _drawing;
    std::string _hint;
    uint64_t _entered_in = 0;  // frame
    float _share = 0;
    // Sizes that were asked for since the last change; negative ones are not known.
    float _known_width = -1, _known_height = -1, _known_for = -1;
    float _drawn_scale = 0;  // on the screen, when it was painted...
    float _seen_scale = 0;   // ... and in the last picture
    Fit _fit_across = Fit::FILL, _fit_down = Fit::FILL;
    PointerMode _pointer_mode = PointerMode::PASS;
    bool _clips = false;
    bool _keeps_state = false;
    bool _sized_by_children = false;
    bool _blank = false;
    bool _needs_layout = true;
    bool _needs_layout_below = false;
    bool _needs_paint = true;
    static inline bool _picture_is_old = true;
    static inline bool _places_are_old = true;  // since the Ui looked who lies where
};

// Skips what is hidden and what is no control.
class Control::Shown {
public:
    explicit Shown(std::span<Node* const> nodes) : _nodes(nodes) {}

    class Step {
    public:
        Step(Node* const* at, Node* const* end) : _at(at), _end(end) { skip(); }
        Control& operator*() const { return static_cast<Control&>(**_at); }
        Step& operator++() {
            ++_at;
            skip();
            return *this;
        }
        bool operator==(const Step& o) const { return _at == o._at; }

    private:
        void skip() {
            while (_at != _end && !((*_at)->kind() == Kind::CONTROL && (*_at)->visible())) {
                ++_at;
            }
        }
        Node* const* _at;
        Node* const* _end;
    };
    Step begin() const { return {_nodes.data(), _nodes.data() + _nodes.size()}; }
    Step end() const { return {_nodes.data() + _nodes.size(), _nodes.data() + _nodes.size()}; }

private:
    std::span<Node* const> _nodes;
};

inline Control::Shown Control::shown() const { return Shown(children()); }

}  // namespace engine
