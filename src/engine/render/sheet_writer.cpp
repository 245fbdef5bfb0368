/*
 * Turns a drawing, step by step and in its own order, into quads in the stream. `write` settles
 * for each step how its units become pixels, and the functions below read that from the members.
 * In a resting step units already are pixels but for a shift, so texts and boxes add the origin
 * early and can be put on whole pixels; otherwise they stay in their own units until each corner
 * is transformed. Pictures need a texture first: `find` looks it up and notes in `_textures` what
 * is used or still missing.
 */
#include "engine/render/sheet_writer.h"

#include "engine/render/card_texture.h"

namespace engine {
namespace {

// Without a call, unlike std::floor on older processors. Places on the screen are never that large.
float round_half_up(float x) {
    // The shift makes the sum positive, so that cutting off the fraction rounds down on both sides
    // of zero: -2.5 becomes 1048574 and then -2. It is added as a double, because a float of that
    // size holds fractions only coarsely.
    constexpr int FAR = 1 << 20;
    return float(int(double(x) + (FAR + 0.5)) - FAR);
}

// Both edges of a wide box go to their nearest pixels, so that neighbours touch; a thin one keeps its thickness.
void sharpen(float& at, float& size) {
    // A box from 10.4 to 30.7 becomes one from 10 to 31. A line of 1.2 would get two pixels that
    // way at 10.4 but one at 10, so its size is rounded by itself, to no less than one.
    constexpr float THIN = 4;
    float end = round_half_up(at + size);
    at = round_half_up(at);
    size = size < THIN ? std::max(1.f, round_half_up(size)) : end - at;
}

bool nearly_one(Vec2 x, Vec2 y) {
    constexpr float SMALL = 0.0005f;
    return std::abs(x.x - 1) < SMALL && std::abs(y.y - 1) < SMALL && std::abs(x.y) < SMALL && std::abs(y.x) < SMALL;
}

uint32_t in_texture(Vec2 place) {
    // The far edge, 1, would be 65536 and not fit into 16 bits, so it ends at 65535.
    auto one = [](float p) { return uint16_t(std::clamp(p * 65536 + 0.5f, 0.f, 65535.f)); };
    return pair(one(place.x), one(place.y));
}

// Calls `draw` with four parts that together are all of `outer` but the hole.
template <class Draw>
void around(const Rect& outer, const Rect& hole, Draw draw) {
    // The parts don't overlap, so that half-transparent colours are laid on only once. The hole
    // has to lie within `outer`; an empty one leaves a single part.
    if (hole.w <= 0 || hole.h <= 0) {
        draw(outer);
        return;
    }
    draw(Rect{outer.x, outer.y, outer.w, hole.y - outer.y});
    draw(Rect{outer.x, hole.y, hole.x - outer.x, hole.h});
    draw(Rect{hole.right(), hole.y, outer.right() - hole.right(), hole.h});
    draw(Rect{outer.x, hole.bottom(), outer.w, outer.bottom() - hole.bottom()});
}

}  // namespace

// `write` doesn't do this itself: the lists grow over all drawings written until it is called.
void SheetTextures::clear() {
    shown.clear();
    missing.clear();
    copied.clear();
}

void SheetWriter::write(const DrawingData& drawing, const Placement2& to_pixels, Color tint, const Rect& clip,
                        bool cuts) {
    _drawing = &drawing;
    _tint = tint;
    _clip = clip;
    _cuts = cuts;
    // A drawing painted at scale 2 and shown at 2 pixels per unit comes out at 1, and so can rest.
    Placement2 all{to_pixels.x / drawing.scale, to_pixels.y / drawing.scale, to_pixels.origin};
    for (const DrawnStep& step : drawing.steps) {
        // Numbers of placements start at 1; 0 means that the step has none of its own.
        _to_pixels = step.placement ? all * drawing.placements[step.placement - 1u] : all;
        // The mean scale, from the area that a unit square covers: upright axes of 2 and 8 pixels
        // give 4.
        _size = std::sqrt(std::abs(cross(_to_pixels.x, _to_pixels.y)));
        _resting = nearly_one(_to_pixels.x, _to_pixels.y);
        _additive = step.additive;
        switch (step.kind) {
            case DrawnStep::Kind::TEXTS:
                for (uint32_t i = 0; i < step.count; ++i) {
                    write_text(drawing.texts[step.first + i]);
                }
                break;
            case DrawnStep::Kind::BOXES:
                for (uint32_t i = 0; i < step.count; ++i) {
                    write_box(drawing.boxes[step.first + i]);
                }
                break;
            case DrawnStep::Kind::QUADS:
                write_quads(step);
                break;
        }
    }
}

// Colours brighter than 1 are scaled down to fit into bytes, and a factor in 32nds makes up for
// it. A red of 2 gives the factor 64 and the byte 255, and a green of 0.5 beside it the byte 64.
// Ordinary colours get the factor 32, which is 1. It ends at 255, just under 8, and what is
// brighter is cut off. The lowest byte of `how` stays free for the ink.
SheetWriter::Paint SheetWriter::paint(Color color) const {
    Color c = color * _tint;
    float most = std::max({1.f, c.r, c.g, c.b});
    float gain = std::min(255.f, std::ceil(most * 32));
    float scale = 255 * 32 / gain;
    auto byte = [](float value, int shift) { return uint32_t(std::clamp(value + 0.5f, 0.f, 255.f)) << shift; };
    uint32_t covers = _additive ? 0 : 255;
    return {byte(c.r * scale, 0) | byte(c.g * scale, 8) | byte(c.b * scale, 16) | byte(c.a * 255, 24),
            uint32_t(gain) << 8 | covers << 16};
}

// ---- text

void SheetWriter::write_text(const DrawnText& text) {
    // Unless the step rests, letters are laid out in the drawing's own units and `write_letter`
    // transforms them.
    Vec2 origin = _resting ? _to_pixels.origin : Vec2{};
    // The origin is rounded once for the whole text, so that a shift by a fraction doesn't change
    // the gaps between letters.
    Vec2 moved = Vec2{round_half_up(origin.x), 0} + text.moved;
    Rect area = text.area.moved(origin + text.moved);
    // Only in a resting step are the area and the clip both in pixels. In any other nothing can be
    // said about the text as a whole, and each letter goes through `emit`.
    bool all_seen = _resting && area.cut(_clip) == area;
    if (_resting && !area.overlaps(_clip)) {
        return;
    }
    Paint plain = paint(text.color), colored = paint(text.emoji);
    const DrawnLetter* letter = &_drawing->letters[text.first];
    for (const DrawnLetter* end = letter + text.count; letter != end; ++letter) {
        const LetterSpot* spot = atlas().spot(letter->number);
        if (!spot) {
            continue;
        }
        float baseline = round_half_up(origin.y + letter->baseline);
        Vec2 pen{moved.x + float(letter->x), baseline + moved.y - float(letter->raised)};
        write_letter(*spot, pen, spot->colored ? colored : plain);
        Rect seen{pen.x + spot->x, pen.y + spot->y, float(spot->width), float(spot->height)};
        if (!all_seen && !(_resting && seen.cut(_clip) == seen)) {
            emit();
        }
    }
}

void SheetWriter::write_letter(const LetterSpot& spot, Vec2 pen, const Paint& paint) {
    // Has to come before `add_quad`, since a new source may close the call and the quad would stay
    // behind in the old one.
    uint32_t how = paint.how | _stream.ink_for({.page = spot.page});
    float left = pen.x + spot.x, top = pen.y + spot.y, right = left + spot.width, bottom = top + spot.height;
    SheetCorner* quad = _stream.add_quad();
    auto corner = [&](float x, float y, uint16_t u, uint16_t v) -> SheetCorner {
        Vec2 at = _resting ? Vec2{x, y} : _to_pixels * Vec2{x, y};
        // The limits run from 0 to 65535 both ways, so they shut out no part of the page.
        return {at.x, at.y, pair(u, v), paint.color, how, {0, ~0u}};
    };
    const PageArea& area = spot.area;
    quad[0] = corner(left, top, area.left, area.top);
    quad[1] = corner(right, top, area.right, area.top);
    quad[2] = corner(right, bottom, area.right, area.bottom);
    quad[3] = corner(left, bottom, area.left, area.bottom);
}

// ---- boxes

void SheetWriter::write_box(const DrawnBox& box) {
    Rect shape = box.rect;
    if (_resting) {
        shape = shape.moved(_to_pixels.origin);
    }
    if (_resting && box.sharp) {
        sharpen(shape.x, shape.w);
        sharpen(shape.y, shape.h);
    }
    switch (box.look) {
        case BoxLook::RING:
            write_ring(box, shape);
            return;
        case BoxLook::GLOW:
        case BoxLook::SHADOW:
            write_glow(box, shape);
            return;
        case BoxLook::FILL:
            break;
    }
    // One pixel in units of the drawing: 2 units when it is shown at half size, and 0 when the
    // edges are on whole pixels.
    float soft = soft_edge(box);
    Rect part = shape.grown(soft);
    // With `begin` 0.25 and `end` 0.5, a box 100 high is drawn from 25 to 50. Such cuts get no
    // soft edge, and `shape` stays whole, so that round corners remain where they were.
    if (box.begin > 0) {
        part.y = shape.y + shape.h * box.begin;
    }
    float bottom = box.end < 1 ? shape.y + shape.h * box.end : shape.bottom() + soft;
    part.h = bottom - part.y;
    write_part(box, shape, part, soft == 0 && box.radius == 0 ? PLAIN_INK : FILL_INK, 0);
}

// Room for the half-covered pixels around edges that don't fall on whole ones.
float SheetWriter::soft_edge(const DrawnBox& box) const { return _resting && box.sharp ? 0 : 1 / _size; }

// Only the border itself is drawn, not the emptiness within. Round corners belong to the upper and lower side, or
// where there is none, to the others.
void SheetWriter::write_ring(const DrawnBox& box, const Rect& shape) {
    float soft = soft_edge(box);
    Rect outer = shape.grown(soft);
    float middle = shape.centre().y;
    float top = outer.y, bottom = outer.bottom();
    if (box.top > 0) {
        // High enough for the round corners, but not past the middle, where the lower strip may
        // begin: strips that overlap would be blended twice.
        top = std::min(middle, shape.y + std::max(box.radius, box.top) + soft);
        write_part(box, shape, {outer.x, outer.y, outer.w, top - outer.y}, RING_INK, box.top);
    }
    if (box.bottom > 0) {
        bottom = std::max(middle, shape.bottom() - std::max(box.radius, box.bottom) - soft);
        write_part(box, shape, {outer.x, bottom, outer.w, outer.bottom() - bottom}, RING_INK, box.bottom);
    }
    // The upper and lower strips met in the middle and leave no room for sides.
    if (bottom <= top) {
        return;
    }
    if (box.left > 0) {
        // Reaches from one soft edge outside the box to one inside the border: 5 wide for a border
        // of 3 and a soft edge of 1.
        write_part(box, shape, {outer.x, top, box.left + 2 * soft, bottom - top}, RING_INK, box.left);
    }
    if (box.right > 0) {
        float x = shape.right() - box.right - soft;
        write_part(box, shape, {x, top, outer.right() - x, bottom - top}, RING_INK, box.right);
    }
}

void SheetWriter::write_glow(const DrawnBox& box, const Rect& shape) {
    Rect outer = shape.grown(box.reach + 1);
    if (box.look == BoxLook::SHADOW) {
        write_part(box, shape, outer, SHADOW_INK, box.reach);
        return;
    }
    // The largest rectangle that fits into the round corners, less the soft edge.
    Rect hole = shape.grown(-0.3f * box.radius - 2);
    // On the diagonal a round corner comes in by about 0.29 of its radius on each axis, so 0.3
    // clears it. At radius 20 the hole begins 8 from each side.
    around(outer, hole, [&](const Rect& part) { write_part(box, shape, part, GLOW_INK, box.reach); });
}

void SheetWriter::write_part(const DrawnBox& box, const Rect& shape, const Rect& part, Ink ink, float width) {
    if (part.w <= 0 || part.h <= 0) {
        return;
    }
    // Downwards, the colours run only over the stretch from `begin` to `end`. What lies beyond,
    // such as a soft edge, keeps the colour of the nearer end.
    float from = box.sideways ? shape.x : shape.y + shape.h * box.begin;
    float length = box.sideways ? shape.w : shape.h * (box.end - box.begin);
    auto color_at = [&](Vec2 p) {
        float way = length > 0 ? ((box.sideways ? p.x : p.y) - from) / length : 0;
        return mix(box.first, box.last, std::clamp(way, 0.f, 1.f));
    };
    bool one_color = box.first == box.last;
    Paint same = paint(box.first);
    Vec2 middle = shape.centre();
    Vec2 corners[4] = {
        {part.x, part.y}, {part.right(), part.y}, {part.right(), part.bottom()}, {part.x, part.bottom()}};
    // Units times `_size` are pixels: a box 100 wide at double size has a half width of 100
    // pixels, held as 800.
    uint32_t half_size = pair(eighths(shape.w / 2 * _size), eighths(shape.h / 2 * _size));
    uint32_t edge = pair(eighths(box.radius * _size), eighths(width * _size));
    SheetCorner* quad = _stream.add_quad();
    for (int c = 0; c < 4; ++c) {
        Vec2 at = _resting ? corners[c] : _to_pixels * corners[c];
        Paint p = one_color ? same : paint(color_at(corners[c]));
        // Measured from the middle of the whole box, not of the part, so that the strips of a ring
        // or glow fit together.
        uint32_t place = eighths_from_middle((corners[c] - middle) * _size);
        quad[c] = {at.x, at.y, place, p.color, p.how | ink, {half_size, edge}};
    }
    emit();
}

// ---- lines, areas and pictures

void SheetWriter::write_quads(const DrawnStep& step) {
    const DrawnQuad* quads = &_drawing->quads[step.first];
    if (!step.picture) {
        for (uint32_t i = 0; i < step.count; ++i) {
            write_area(quads[i]);
        }
        return;
    }
    const DrawnPicture& picture = _drawing->pictures[step.picture - 1u];
    Source source;
    // Without a texture the whole step draws nothing.
    if (!find(picture, step.effect != 0, source)) {
        return;
    }
    if (step.effect) {
        const DrawnEffect& effect = _drawing->effects[step.effect - 1u];
        // An effect is drawn over the first quad only, and its size is taken before `fit` changes
        // the area.
        Vec2 area = (quads->at[2] - quads->at[0]) * _size;
        _stream.begin_effect({effect.effect, effect.values, source.region, source.pixels, area}, source.ink);
        // The effect has already received the real region. With the whole one here, places in the
        // quad run from 0 to 1 over the picture.
        source.region = {0, 0, 1, 1};
        write_picture(*quads, picture, source);
        // Closed at once, or the quads that follow would be drawn by the effect too.
        _stream.end_call();
        return;
    }
    for (uint32_t i = 0; i < step.count; ++i) {
        write_picture(quads[i], picture, source);
    }
}

void SheetWriter::write_area(const DrawnQuad& area) {
    // A line is a box without ends: only the way across it counts.
    constexpr uint16_t ENDLESS = 32767;
    bool line = area.half_width > 0;
    // Half the length is 32767 eighths, about 4096 pixels, and every corner is placed at the
    // middle of it, so no end comes near.
    uint32_t half_size = pair(ENDLESS, eighths(area.half_width * _size));
    SheetCorner* quad = _stream.add_quad();
    for (int c = 0; c < 4; ++c) {
        Vec2 at = _to_pixels * area.at[c];
        Paint p = paint(area.color[c]);
        uint32_t place = eighths_from_middle({0, area.place[c].y * _size});
        quad[c] = {at.x, at.y, place, p.color, p.how | (line ? FILL_INK : PLAIN_INK), {half_size, 0}};
    }
    emit();
}

// A texture that hasn't failed is noted in one of three lists: copied to the atlas, shown from its
// own texture, or missing. False means that there is nothing to draw, and `source` is then not to
// be used.
bool SheetWriter::find(const DrawnPicture& wanted, bool own_texture, Source& source) {
    const TexturePtr& texture = wanted.picture.texture;
    if (texture->failed()) {
        return false;
    }
    Rect whole{0, 0, 1, 1};
    const PictureSpot* spot = own_texture || !Atlas::takes(*texture) ? nullptr : atlas().spot(texture);
    if (spot) {
        _textures.copied.push_back({texture, static_cast<CardTexture&>(*texture).revision()});
        source.ink.page = spot->page;
        auto part = [](uint16_t edge) { return float(edge) / 65536; };
        whole = {part(spot->area.left), part(spot->area.top), part(uint16_t(spot->area.right - spot->area.left)),
                 part(uint16_t(spot->area.bottom - spot->area.top))};
    } else if (card_name(*texture)) {
        _textures.shown.push_back(texture);
        source.ink.texture = texture.get();
    } else {
        _textures.missing.push_back(texture);
        return false;
    }
    Vec2 size = texture->size();
    Rect region = wanted.picture.region.w > 0 ? wanted.picture.region : Rect{0, 0, size.x, size.y};
    source.pixels = region.size();
    // If the texture covers 0.25 to 0.75 of a page and is 200 wide, a region from 50 to 150 begins
    // at 0.25 + 50 / 200 * 0.5 = 0.375 and is 0.25 wide.
    source.region = {whole.x + region.x / size.x * whole.w, whole.y + region.y / size.y * whole.h,
                     region.w / size.x * whole.w, region.h / size.y * whole.h};
    // An empty texture has led to divisions by zero above; the false keeps those numbers out of
    // use.
    return size.x > 0 && size.y > 0 && region.w > 0 && region.h > 0;
}

void SheetWriter::write_picture(DrawnQuad area, const DrawnPicture& picture, const Source& source) {
    if (area.fits) {
        fit(area, picture.fit, source.pixels);
    }
    uint8_t ink = _stream.ink_for(source.ink);
    // Never more than the picture itself: its neighbours on the same texture are none of our business.
    const Rect& r = source.region;
    // Smoothing also reads the pixels next to a place, so the limits are the centres of the
    // outermost pixels, not their edges.
    Vec2 half_pixel = r.size() / source.pixels / 2;
    uint32_t least = in_texture(r.position() + half_pixel), most = in_texture(r.position() + r.size() - half_pixel);
    SheetCorner* quad = _stream.add_quad();
    for (int c = 0; c < 4; ++c) {
        Vec2 at = _to_pixels * area.at[c];
        Paint p = paint(area.color[c]);
        quad[c] = {at.x,    at.y,        in_texture(r.position() + area.place[c] * r.size()),
                   p.color, p.how | ink, {least, most}};
    }
    emit();
}

void SheetWriter::fit(DrawnQuad& area, PictureFit fit, Vec2 pixels) const {
    Vec2 size = area.at[2] - area.at[0];
    Vec2 scale = size / pixels;
    if (fit == PictureFit::CONTAIN) {
        Vec2 middle = (area.at[0] + area.at[2]) / 2;
        // A square picture of 100 in an area of 200 by 100 has the scales 2 and 1, so the area
        // shrinks to half its width around its middle.
        Vec2 part = Vec2{1, 1} * std::min(scale.x, scale.y) / scale;
        for (Vec2& at : area.at) {
            at = middle + (at - middle) * part;
        }
        size = size * part;
    } else if (fit == PictureFit::COVER) {
        // Here the area stays and the places shrink: the same square picture in 200 by 100 gives 1
        // and 0.5, so that only its height from 0.25 to 0.75 is seen.
        Vec2 part = scale / std::max(scale.x, scale.y);
        for (Vec2& place : area.place) {
            place = Vec2{0.5f, 0.5f} + (place - Vec2{0.5f, 0.5f}) * part;
        }
        return;
    }
    // A picture that was made for this size is shown pixel for pixel.
    Vec2 off = size - pixels;
    if (_resting && std::abs(off.x) < 1 && std::abs(off.y) < 1) {
        Vec2 corner = _to_pixels * area.at[0];
        // Rounded on the screen, then taken back by the origin, which `write_picture` adds again.
        // A picture of 100 pixels from 10.4 to 110.9 ends up from 10 to 110.
        corner = Vec2{round_half_up(corner.x), round_half_up(corner.y)} - _to_pixels.origin;
        for (int i = 0; i < 4; ++i) {
            area.at[i] = corner + area.place[i] * pixels;
        }
    }
}

}  // namespace engine
