/*
 * Turns drawing calls into lists of boxes, quads, letters and pictures, and into steps that say in
 * which order to draw them. Each call converts its coordinates to pixels with the current pen,
 * appends to a list and then adds a step that names the new entries. `push` and `pop` choose the
 * pen from a stack of placements. Nothing is sent to the card here: all of it goes into the data
 * of the Drawing, which has to outlive the canvas. What is added later lies on top.
 */
#include "engine/render/canvas.h"

#include "engine/render/atlas.h"
#include "engine/render/drawing_data.h"
#include "engine/render/outlines.h"
#include "engine/render/sheet.h"
#include "engine/text/layout.h"
#include "engine/text/rasterizer.h"

namespace engine {
namespace {

// A fill that lies under the whole edge would shine through at its outer corners, one that ends where the border
// begins would leave a gap in the curve. So it goes a little further than that in the corners only.
constexpr float TUCKED_IN = 1.2f;

bool visible(Color color) { return color.a > 0; }

}  // namespace

Canvas::Canvas(Drawing& drawing, float scale) : _data(drawing.fresh_data()) {
    // What is shrunk to nothing may be painted, too.
    _data.scale = scale > 0 ? scale : 1;
    _pen.grain = _data.scale;
}

Canvas::~Canvas() = default;

float Canvas::scale() const { return _data.scale; }

// ---- where things are drawn

void Canvas::push(const Placement2& placement) {
    // Each placement is relative to the one below it, so the stack holds finished products and
    // `pop` needs no division to get back.
    _placements.push_back(_placements.empty() ? placement : _placements.back() * placement);
    _pen = pen_for(_placements.back());
}

void Canvas::pop() {
    // A `pop` too many is harmless: the stack stays empty and the pen goes back to the plain one.
    if (!_placements.empty()) {
        _placements.pop_back();
    }
    _pen = pen_for(_placements.empty() ? Placement2{} : _placements.back());
}

void Canvas::set_additive(bool on) { _additive = on; }

// What is only moved and evenly scaled is drawn at its final size. Everything else is drawn at about that size, and
// turned and stretched afterwards.
Canvas::Pen Canvas::pen_for(const Placement2& p) {
    // The root of the area that a unit square gets, whichever way it is turned or mirrored.
    // Stretched by 2 across and 8 down, at scale 1, that is 4: things are drawn at 4 times their
    // size, and the placement stored below then halves their width and doubles their height.
    float size = std::sqrt(std::abs(cross(p.x, p.y)));
    // With no area there is nothing to see, and dividing by the size below would fail. `add` drops
    // every step while the grain is 0.
    if (size == 0) {
        return {0, {}, 0};
    }
    Vec2 origin = p.origin * _data.scale;
    float grain = _data.scale * size;
    if (p.upright() && p.x.x == p.y.y) {
        return {grain, origin, 0};
    }
    _data.placements.push_back({p.x / size, p.y / size, origin});
    // Placements are numbered from 1, so that 0 can mean none. The offset is empty because the
    // stored placement already contains the origin.
    return {grain, {}, uint16_t(_data.placements.size())};
}

// For letters that are larger than any that can be made: fewer pixels, stretched.
Canvas::Pen Canvas::coarser(const Pen& pen, float factor) {
    // Copied, not referred to, because the push_back may move the list. A pen without a placement
    // gets one that does the work of its offset.
    Placement2 placement = pen.placement ? _data.placements[pen.placement - 1u] : Placement2::moved(pen.offset);
    _data.placements.push_back(placement * Placement2::sized({factor, factor}));
    // The two changes cancel out: with a factor of 2 everything is made at half the size and then
    // stretched to double, so it lands where it would have been.
    return {pen.grain / factor, {}, uint16_t(_data.placements.size())};
}

Rect Canvas::pixels(Rect r) const {
    Vec2 at = pixels(r.position());
    return {at.x, at.y, r.w * _pen.grain, r.h * _pen.grain};
}

// Upright edges are sharp only when they are as wide as some whole pixels.
float Canvas::line_width(float width) const {
    float pixels = width * _pen.grain;
    // 1.4 pixels become 1, 2.5 become 3, and a hairline of 0.2 still gets 1 instead of vanishing.
    // A width of 0 stays 0, which `box` needs to tell that a side has no border. Under a placement
    // rounding would be of no use, as the pixels are moved again afterwards.
    return width <= 0 || _pen.placement ? pixels : std::max(1.f, std::round(pixels));
}

void Canvas::add(DrawnStep step) {
    // These are set here for all kinds of steps, so callers leave them out.
    step.additive = _additive;
    step.placement = _pen.placement;
    if (step.count == 0 || _pen.grain == 0) {
        return;
    }
    // Only the last step can be extended. Joining an earlier one would draw the new things beneath
    // what came in between.
    if (!_data.steps.empty() && _data.steps.back().goes_on_with(step)) {
        _data.steps.back().count += step.count;
    } else {
        _data.steps.push_back(step);
    }
}

// ---- boxes

void Canvas::add_box(const DrawnBox& box) {
    // The one gate for all boxes: callers may pass rectangles that shrank to nothing or colours
    // that can't be seen. A gradient is kept if either of its ends shows.
    if (box.rect.w <= 0 || box.rect.h <= 0 || (!visible(box.first) && !visible(box.last))) {
        return;
    }
    _data.boxes.push_back(box);
    add({.kind = DrawnStep::Kind::BOXES, .first = uint32_t(_data.boxes.size() - 1), .count = 1});
}

void Canvas::fill(Rect rect, Color color) { add_box({.rect = pixels(rect), .first = color, .last = color}); }

void Canvas::frame(Rect rect, Color color, float width) {
    FlatBox look;
    look.set_border(color, width);
    box(look, rect);
}

void Canvas::box(const FlatBox& look, Rect rect) {
    Rect r = pixels(rect);
    // Corners can't take more than half the shorter side: in a box of 100 by 40 a radius of 30
    // becomes 20.
    float radius = std::min(look.radius * _pen.grain, std::min(r.w, r.h) / 2);
    if (look.shadow_size > 0 && look.shadow_offset == Vec2{}) {
        // Where the edge of the box is solid, the glow begins a little under it, so that no gap shows in the curves.
        float thinnest = std::min({look.border_left, look.border_top, look.border_right, look.border_bottom});
        // The rectangle shrinks by this and the reach grows by it, so the glow still ends at the
        // same distance: a size of 8 pixels becomes a reach of 9 that starts one pixel further in.
        // Under a see-through edge that pixel would show, so there it is 0.
        float under = look.fill.a >= 1 || (look.border.a >= 1 && thinnest > 0) ? 1 : 0;
        add_box({.rect = r.grown(-under),
                 .radius = std::max(0.f, radius - under),
                 .reach = look.shadow_size * _pen.grain + under,
                 .first = look.shadow,
                 .last = look.shadow,
                 .look = BoxLook::GLOW});
    } else if (look.shadow_size > 0) {
        add_box({.rect = r.moved(look.shadow_offset * _pen.grain),
                 .radius = radius,
                 .reach = look.shadow_size * _pen.grain,
                 .first = look.shadow,
                 .last = look.shadow,
                 .look = BoxLook::SHADOW});
    }
    float left = line_width(look.border_left), top = line_width(look.border_top);
    float right = line_width(look.border_right), bottom = line_width(look.border_bottom);
    // The sum is enough, as a border on a single side counts as well.
    bool bordered = visible(look.border) && left + top + right + bottom > 0;
    if (!bordered) {
        add_box({.rect = r, .radius = radius, .first = look.fill, .last = look.fill});
        return;
    }
    // An even border covers its own strip, so the fill only needs the inside. This matters when
    // the border is see-through, as the fill would otherwise shine through it.
    if (left == top && left == right && left == bottom) {
        // With a radius of 10 and a border of 2, the fill gets 6.8 instead of 8. A smaller radius
        // reaches further into the corner, here by about half a pixel along the diagonal, while
        // the straight sides stay where they are.
        float tucked = look.border.a >= 1 ? TUCKED_IN : 0;
        add_box({.rect = r.grown(-left),
                 .radius = std::max(0.f, radius - left - tucked),
                 .first = look.fill,
                 .last = look.fill});
    } else {
        // Its corners are round where there is no border, too.
        add_box({.rect = r, .radius = radius, .first = look.fill, .last = look.fill});
    }
    // Added after the fill, so that it covers the fill's edge.
    add_box({.rect = r,
             .radius = radius,
             .left = left,
             .top = top,
             .right = right,
             .bottom = bottom,
             .first = look.border,
             .last = look.border,
             .look = BoxLook::RING});
}

void Canvas::gradient(Rect rect, Color left, Color right) {
    add_box({.rect = pixels(rect), .first = left, .last = right, .sideways = true});
}

void Canvas::gradient(Rect rect, std::span<const ColorStop> stops, float radius) {
    DrawnBox band{.rect = pixels(rect)};
    band.radius = std::min(radius * _pen.grain, std::min(band.rect.w, band.rect.h) / 2);
    // There is one band more than there are stops, because the colour before the first stop and
    // after the last one stays even. Stops at 0.25 and 0.75 give bands from 0 to 0.25, from there
    // to 0.75, and on to 1. Every band has the whole rectangle, so that the round corners are the
    // same for all.
    for (size_t i = 0; i <= stops.size() && !stops.empty(); ++i) {
        band.begin = i == 0 ? 0 : stops[i - 1].at;
        band.end = i == stops.size() ? 1 : stops[i].at;
        band.first = stops[i == 0 ? 0 : i - 1].color;
        band.last = stops[i == stops.size() ? i - 1 : i].color;
        // Stops at 0 and 1 leave the outer bands empty. Two stops at the same place give no band
        // between them, which makes a hard edge. Stops have to be in rising order.
        if (band.end > band.begin) {
            add_box(band);
        }
    }
}

void Canvas::disc(Vec2 centre, float radius, Color color) {
    Rect r = pixels(Rect{centre.x - radius, centre.y - radius, 2 * radius, 2 * radius});
    // A square whose corners take half its side is a circle.
    add_box({.rect = r, .radius = r.w / 2, .first = color, .last = color, .sharp = false});
}

void Canvas::ring(Vec2 centre, float radius, Color color, float width) {
    // The line runs along the middle of its width.
    float outer = radius + width / 2;
    // A radius of 10 and a width of 4 give an outer radius of 12, and the ring covers what lies
    // between 8 and 12.
    Rect r = pixels(Rect{centre.x - outer, centre.y - outer, 2 * outer, 2 * outer});
    float w = width * _pen.grain;
    add_box({.rect = r,
             .radius = r.w / 2,
             .left = w,
             .top = w,
             .right = w,
             .bottom = w,
             .first = color,
             .last = color,
             .look = BoxLook::RING,
             .sharp = false});
}

// ---- lines and areas

void Canvas::add_quads(size_t first, uint16_t picture, uint16_t effect) {
    // Takes all quads from `first` to the end of the list, so callers note the list's size before
    // they append, and call this before anything else adds quads. A picture or effect of 0 means
    // none, as both are numbered from 1.
    add({.kind = DrawnStep::Kind::QUADS,
         .picture = picture,
         .effect = effect,
         .first = uint32_t(first),
         .count = uint32_t(_data.quads.size() - first)});
}

void Canvas::line(Vec2 from, Vec2 to, Color color, float width) {
    bool upright = from.x == to.x || from.y == to.y;
    // Slanted lines, and all lines under a placement, go as quads. The others become boxes, whose
    // width can be fitted to whole pixels.
    if (!upright || _pen.placement) {
        path(std::array{from, to}, color, width);
        return;
    }
    // Rounded in pixels, then taken back to the canvas's units, because `fill` multiplies by the
    // grain again.
    float wide = line_width(width) / _pen.grain;
    Vec2 half = from.x == to.x ? Vec2{wide / 2, 0} : Vec2{0, wide / 2};
    Vec2 low{std::min(from.x, to.x), std::min(from.y, to.y)}, high{std::max(from.x, to.x), std::max(from.y, to.y)};
    // Only the thickness is added, not the length: a line from (5, 0) to (5, 10) that is 2 wide
    // fills 2 by 10 from (4, 0).
    Vec2 size = high - low + half * 2;
    fill({low.x - half.x, low.y - half.y, size.x, size.y}, color);
}

void Canvas::path(std::span<const Vec2> points, Color color, float width, bool closed) {
    std::vector<Vec2> in_pixels = pixels(points);
    size_t first = _data.quads.size();
    draw_line(in_pixels, closed, width * _pen.grain, color, _data.quads);
    add_quads(first);
}

std::vector<Vec2> Canvas::arc_points(Vec2 centre, float radius, float from, float to, int segments) const {
    // A straight piece may miss the circle by a tenth of a pixel.
    float pixels = std::max(1.f, radius * _pen.grain);
    // The middle of a chord lies radius * (1 - cos(step / 2)) inside the circle, and this solves
    // that for 0.1. At 50 pixels the step is about 0.127, so a full circle takes 50 pieces.
    float step = 2 * std::acos(1 - 0.1f / pixels);
    // `segments` is the least number of pieces, not the exact one. At least one is needed, as the
    // loop divides by the count.
    int count = std::clamp(int(std::ceil(std::abs(to - from) / step)), std::max(1, segments), 1000);
    std::vector<Vec2> points;
    // One point more than there are pieces, and one spare for the centre that `sector` appends.
    points.reserve(size_t(count) + 2);
    for (int i = 0; i <= count; ++i) {
        float angle = mix(from, to, float(i) / float(count));
        points.push_back(centre + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    return points;
}

void Canvas::arc(Vec2 centre, float radius, float from, float to, Color color, float width, int segments) {
    // From a full turn on, the ends would meet or overlap, and a ring has no seam.
    if (std::abs(to - from) >= TAU) {
        ring(centre, radius, color, width);
        return;
    }
    path(arc_points(centre, radius, from, to, segments), color, width);
}

void Canvas::sector(Vec2 centre, float radius, float from, float to, Color color, int segments) {
    if (std::abs(to - from) >= TAU) {
        disc(centre, radius, color);
        return;
    }
    std::vector<Vec2> points = arc_points(centre, radius, from, to, segments);
    // Joins both ends of the arc to the centre, which makes the outline a slice.
    points.push_back(centre);
    polygon(points, color);
}

void Canvas::polygon(std::span<const Vec2> points, Color color) { area(points, {&color, 1}, {}, 0); }
void Canvas::polygon(std::span<const Vec2> points, std::span<const Color> colors) { area(points, colors, {}, 0); }

void Canvas::polygon(std::span<const Vec2> points, std::span<const Vec2> places, const Picture& picture, Color tint) {
    if (picture) {
        // One colour serves for all points. The picture's number goes to the step, the places to
        // the quads.
        area(points, {&tint, 1}, places, add_picture(picture, PictureFit::STRETCH));
    }
}

void Canvas::area(std::span<const Vec2> points, std::span<const Color> colors, std::span<const Vec2> places,
                  uint16_t picture) {
    if (colors.empty()) {
        return;
    }
    std::vector<Vec2> in_pixels = pixels(points);
    size_t first = _data.quads.size();
    fill_area({in_pixels, colors, places}, _data.quads);
    add_quads(first, picture);
}

std::vector<Vec2> Canvas::pixels(std::span<const Vec2> points) const {
    std::vector<Vec2> result(points.begin(), points.end());
    for (Vec2& p : result) {
        p = pixels(p);
    }
    return result;
}

// ---- pictures

uint16_t Canvas::add_picture(const Picture& picture, PictureFit fit) {
    DrawnPicture wanted{picture, fit};
    // Sprites of one sheet follow each other.
    if (_data.pictures.empty() || !(_data.pictures.back() == wanted)) {
        _data.pictures.push_back(std::move(wanted));
    }
    // The number is the index plus 1. It stays right when the last entry is used again, since that
    // one is at the end, too.
    return uint16_t(_data.pictures.size());
}

void Canvas::add_picture_quad(Rect to, Color tint) {
    Rect r = pixels(to);
    // Corners go round from the top left, and the places in the picture follow in the same order;
    // if one list changes, so must the other.
    _data.quads.push_back({.at = {{r.x, r.y}, {r.right(), r.y}, {r.right(), r.bottom()}, {r.x, r.bottom()}},
                           .place = {{0, 0}, {1, 0}, {1, 1}, {0, 1}},
                           .color = {tint, tint, tint, tint},
                           .fits = true});
}

void Canvas::picture(const Picture& picture, Rect to, Color tint, PictureFit fit) {
    if (picture && to.w > 0 && to.h > 0 && visible(tint)) {
        uint16_t number = add_picture(picture, fit);
        add_picture_quad(to, tint);
        // Only the quad that was just appended.
        add_quads(_data.quads.size() - 1, number);
    }
}

void Canvas::round_picture(const Picture& picture, Rect to, Color tint) {
    // The circle fits the shorter side, so in an oblong rectangle it stands in the middle and the
    // rest stays empty.
    float radius = std::min(to.w, to.h) / 2;
    std::vector<Vec2> points = arc_points(to.centre(), radius, 0, TAU, 28);
    // After a full turn the last point is the first one again.
    points.pop_back();
    std::vector<Vec2> places = points;
    for (Vec2& place : places) {
        // From the circle's square to the picture's 0 to 1: the centre becomes (0.5, 0.5) and the
        // rightmost point (1, 0.5).
        place = (place - to.centre()) / (2 * radius) + Vec2{0.5f, 0.5f};
    }
    polygon(points, places, picture, tint);
}

void Canvas::picture(const PictureEffect& effect, const Picture& picture, Rect to,
                     std::initializer_list<EffectValue> values) {
    if (picture && to.w > 0 && to.h > 0) {
        uint16_t number = add_picture(picture, PictureFit::STRETCH);
        // The effect is kept by its address, so it has to live until the drawing is done with.
        // Every call gets an entry of its own, as the values may differ.
        _data.effects.push_back({&effect, values});
        add_picture_quad(to, {});
        add_quads(_data.quads.size() - 1, number, uint16_t(_data.effects.size()));
    }
}

// ---- text

void Canvas::text(const Font& font, float size, std::string_view text, Vec2 baseline, const TextPaint& paint,
                  TextAlign align, float width) {
    TextLayout layout(font.shared_from_this(), text, {.size = size, .bold = paint.bold});
    if (layout.lines().empty()) {
        return;
    }
    float room = width - layout.size().x;
    // With a width of 200 and a text of 120, centred text starts at 40 and text on the right at
    // 80. Without a width there is nothing to align to, so it starts on the left. Text wider than
    // the room gets a negative start and sticks out.
    float x = align == TextAlign::LEFT || width <= 0 ? 0 : align == TextAlign::CENTRE ? room / 2 : room;
    // The layout is placed by its top, the caller gives the first baseline, so the distance
    // between them is taken off.
    this->text(layout, {baseline.x + x, baseline.y - layout.lines()[0].baseline}, paint);
}

void Canvas::text(const TextLayout& layout, Vec2 at, const TextPaint& paint) {
    Pen pen = _pen;
    float largest = 0;
    for (const GlyphRun& run : layout.runs()) {
        largest = std::max(largest, run.size * _pen.grain);
    }
    // The largest run decides for the whole text, so that all runs share one pen. It is put back
    // at the end, which an early return in between would skip.
    if (largest > float(MAX_GLYPH_PIXELS)) {
        _pen = coarser(_pen, largest / float(MAX_GLYPH_PIXELS));
    }
    Vec2 origin = pixels(at), size = layout.size() * _pen.grain;
    Rect area{origin.x, origin.y, size.x, size.y};
    // Letters may reach beyond the box of the layout, and outlines do so by their width.
    area = area.grown(largest / 2 + paint.outline * _pen.grain);
    // First all that lies under letters, so that none is covered by its neighbour's outline.
    uint32_t letters = add_letters(layout, origin, paint, 0);
    if (paint.shadow != Vec2{}) {
        // Whole pixels, since the shadow uses the same letters as the text itself and these were
        // placed to fit the pixels.
        Vec2 moved{std::round(paint.shadow.x * _pen.grain), std::round(paint.shadow.y * _pen.grain)};
        add_text({letters, uint32_t(layout.glyphs().size()), moved, area, paint.shadow_color, paint.shadow_color});
    }
    if (paint.outline > 0) {
        uint32_t outlines = add_letters(layout, origin, paint, paint.outline * _pen.grain);
        add_text({outlines, uint32_t(layout.glyphs().size()), {}, area, paint.outline_color, paint.outline_color});
    }
    for (const GlyphRun& run : layout.runs()) {
        // A run's own colour replaces that of the paint but still fades with it, so a text can be
        // faded out as a whole.
        Color color = run.look.has_color ? run.look.color.faded(paint.color.a) : paint.color;
        add_text({letters + run.first, run.count, {}, area, color, {1, 1, 1, color.a}});
    }
    _pen = pen;
}

void Canvas::add_text(const DrawnText& text) {
    // Letters stay in their list even if no text names them; without a step they are not drawn.
    if (text.count > 0 && visible(text.color)) {
        _data.texts.push_back(text);
        add({.kind = DrawnStep::Kind::TEXTS, .first = uint32_t(_data.texts.size() - 1), .count = 1});
    }
}

// One for each glyph of the layout, in its order; gives the place of the first.
uint32_t Canvas::add_letters(const TextLayout& layout, Vec2 origin, const TextPaint& paint, float outline) {
    size_t first = _data.letters.size();
    std::span<const PlacedGlyph> glyphs = layout.glyphs();
    // Every glyph gets an entry, even one that is skipped below. Otherwise `letters + run.first`
    // would no longer find the start of a run.
    _data.letters.resize(first + glyphs.size());
    for (const GlyphRun& run : layout.runs()) {
        float size = run.size * _pen.grain;
        // Bold letters are made by an outline that grows with the size. It is added to the real
        // outline, so that a bold text's outline still shows around the thicker letters.
        float bold = paint.bold || run.look.bold ? size * BOLD_REACH : 0;
        uint64_t style = atlas().letter_style(*layout.font(), quarters(size), quarters(outline + bold));
        // Letters with colours of their own are pictures: there is none of their outline, and they are never bold.
        uint64_t emoji_style = atlas().letter_style(*layout.font(), quarters(size), 0);
        for (uint32_t i = run.first; i < run.first + run.count; ++i) {
            const PlacedGlyph& glyph = glyphs[i];
            DrawnLetter& drawn = _data.letters[first + i];
            if (glyph.colored && outline > 0) {
                continue;
            }
            // The height is left out here and goes into the baseline below, so only the position
            // along the line is split into a whole pixel and a shift.
            PixelPlace place = pixel_place(glyph, run.size, {origin.x, 0}, _pen.grain);
            // The number is good for ever, so it can be stored. The place on a page is not, and is
            // left to whoever draws the letters.
            drawn.number = atlas().letter(glyph.colored ? emoji_style : style, glyph.face, glyph.glyph, place.shift);
            drawn.baseline = origin.y + glyph.y * _pen.grain;
            // Text far outside the screen is held at the limit; a plain cast could wrap round and
            // bring it back into view.
            drawn.x = int16_t(std::clamp(place.x, -32768, 32767));
            // Halves always go up, for negative values too: 2.5 becomes 3 and -2.5 becomes -2.
            drawn.raised = int16_t(std::floor(glyph.raised * _pen.grain + 0.5f));
        }
    }
    return uint32_t(first);
}

}  // namespace engine
