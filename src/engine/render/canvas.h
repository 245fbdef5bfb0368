// What a control paints with. Everything is in the control's own units; corners, lines and letters come out sharp
// at whatever scale the control stands on the screen.
//
//     void Bar::draw(Canvas& c) {
//         c.box(back, {0, 0, size().x, size().y});
//         c.box(fill, {2, 2, (size().x - 4) * value, size().y - 4});
//     }
//
// A drawing is kept and shown again every frame until the control asks to be drawn anew.
#pragma once

#include "engine/base/math.h"
#include "engine/render/picture_effect.h"
#include "engine/render/texture.h"
#include "engine/text/text_align.h"

#include <initializer_list>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

class Drawing;
struct DrawingData;
struct DrawnBox;
struct DrawnStep;
struct DrawnText;
class Font;
class TextLayout;

// A rectangle with everything that a panel or button needs. Zero widths draw nothing. A shadow without offset is a
// glow: it stays outside, while others lie under the whole box.
struct FlatBox {
    Color fill{0, 0, 0, 0};
    Color border{0, 0, 0, 0};
    float border_left = 0, border_top = 0, border_right = 0, border_bottom = 0;
    float radius = 0;
    Color shadow{0, 0, 0, 0};  // or glow
    float shadow_size = 0;
    Vec2 shadow_offset;

    bool operator==(const FlatBox&) const = default;
    void set_border(Color color, float width) {
        border = color;
        border_left = border_top = border_right = border_bottom = width;
    }
};

// A colour at a part of the way, from 0 to 1.
struct ColorStop {
    float at = 0;
    Color color;
};

struct TextPaint {
    Color color;
    float outline = 0;  // how far it reaches beyond the letters
    Color outline_color{0, 0, 0, 1};
    bool bold = false;
    Vec2 shadow;  // offset; none when zero
    Color shadow_color{0, 0, 0, 1};

    bool operator==(const TextPaint&) const = default;
};

enum class PictureFit : uint8_t { STRETCH, CONTAIN, COVER };

class Canvas {
public:
    // Paints into `drawing`, for a place where one unit is `scale` pixels wide.
    Canvas(Drawing& drawing, float scale);
    ~Canvas();

    float scale() const;

    // ---- shapes; edges are smoothed
    void fill(Rect rect, Color color);
    void frame(Rect rect, Color color, float width = 1);
    void box(const FlatBox& box, Rect rect);
    // From `left` on the left edge to `right` on the right one.
    void gradient(Rect rect, Color left, Color right);
    // From the top down, with round corners: painted buttons and headers. `stops` in order.
    void gradient(Rect rect, std::span<const ColorStop> stops, float radius = 0);
    void line(Vec2 from, Vec2 to, Color color, float width = 1);
    void path(std::span<const Vec2> points, Color color, float width = 1, bool closed = false);
    void disc(Vec2 centre, float radius, Color color);
    void ring(Vec2 centre, float radius, Color color, float width);
    // Angles in radians, clockwise from three o'clock. Large ones get more segments by themselves.
    void arc(Vec2 centre, float radius, float from, float to, Color color, float width, int segments = 40);
    void sector(Vec2 centre, float radius, float from, float to, Color color, int segments = 24);
    // Any simple outline in one colour, also a hollow one.
    void polygon(std::span<const Vec2> points, Color color);
    // Convex, with a colour per corner...
    void polygon(std::span<const Vec2> points, std::span<const Color> colors);
    // ... or with a picture: `places` are positions in it from 0 to 1.
    void polygon(std::span<const Vec2> points, std::span<const Vec2> places, const Picture& picture, Color tint = {});

    // ---- pictures
    void picture(const Picture& picture, Rect to, Color tint = {}, PictureFit fit = PictureFit::STRETCH);
    // Cut to the circle that fits into `to`.
    void round_picture(const Picture& picture, Rect to, Color tint = {});
    // Through a shader; the values are for its uniforms.
    void picture(const PictureEffect& effect, const Picture& picture, Rect to,
                 std::initializer_list<EffectValue> values = {});

    // ---- text
    // A laid-out text with its top left corner at `at`.
    void text(const TextLayout& layout, Vec2 at, const TextPaint& paint);
    // One line on a baseline, aligned within `width` when that is given.
    void text(const Font& font, float size, std::string_view text, Vec2 baseline, const TextPaint& paint,
              TextAlign align = TextAlign::LEFT, float width = 0);

    // ---- for what follows, until the matching `pop`
    void push(const Placement2& placement);
    void pop();
    // Colours are added to what lies below instead of covering it.
    void set_additive(bool on);

private:
    // Where things are drawn at the moment, and how large.
    struct Pen {
        float grain = 1;  // pixels a unit
        Vec2 offset;      // in pixels
        uint16_t placement = 0;
    };

    Pen pen_for(const Placement2& placement);
    Pen coarser(const Pen& pen, float factor);
    Vec2 pixels(Vec2 point) const { return point * _pen.grain + _pen.offset; }
    Rect pixels(Rect rect) const;
    std::vector<Vec2> pixels(std::span<const Vec2> points) const;
    float line_width(float width) const;
    std::vector<Vec2> arc_points(Vec2 centre, float radius, float from, float to, int segments) const;

    void add(DrawnStep step);
    void add_box(const DrawnBox& box);
    void add_quads(size_t first, uint16_t picture = 0, uint16_t effect = 0);
    uint16_t add_picture(const Picture& picture, PictureFit fit);
    void add_picture_quad(Rect to, Color tint);
    void area(std::span<const Vec2> points, std::span<const Color> colors, std::span<const Vec2> places,
              uint16_t picture);
    void add_text(const DrawnText& text);
    uint32_t add_letters(const TextLayout& layout, Vec2 origin, const TextPaint& paint, float outline);

    DrawingData& _data;
    Pen _pen;
    std::vector<Placement2> _placements;
    bool _additive = false;
};

}  // namespace engine
