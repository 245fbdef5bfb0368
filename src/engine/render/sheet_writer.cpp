#include "engine/render/sheet_writer.h"

#include "engine/render/card_texture.h"

namespace engine {
namespace {

float round_half_up(float x) { return std::floor(x + 0.5f); }

// Both edges of a wide box go to their nearest pixels, so that neighbours touch; a thin one keeps its thickness.
void sharpen(float& at, float& size) {
    constexpr float THIN = 4;
    float end = round_half_up(at + size);
    at = round_half_up(at);
    size = size < THIN ? std::max(1.f, round_half_up(size)) : end - at;
}

bool nearly_one(Vec2 x, Vec2 y) {
    constexpr float SMALL = 0.0005f;
    return std::abs(x.x - 1) < SMALL && std::abs(y.y - 1) < SMALL && std::abs(x.y) < SMALL && std::abs(y.x) < SMALL;
}

uint16_t in_texture(float place) { return uint16_t(std::clamp(place * 65536 + 0.5f, 0.f, 65535.f)); }

// A picture in its rectangle, not a corner of an area that is filled with one.
bool is_whole(const DrawnQuad& area) { return area.place[0] == Vec2{} && area.place[2] == Vec2{1, 1}; }

// Calls `draw` with four parts that together are all of `outer` but the hole.
template <class Draw>
void around(const Rect& outer, const Rect& hole, Draw draw) {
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
    Placement2 all{to_pixels.x / drawing.scale, to_pixels.y / drawing.scale, to_pixels.origin};
    for (const DrawnStep& step : drawing.steps) {
        _to_pixels = step.placement ? all * drawing.placements[step.placement - 1u] : all;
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

SheetWriter::Paint SheetWriter::paint(Color color) const {
    Color c = color * _tint;
    float most = std::max({1.f, c.r, c.g, c.b});
    Paint paint;
    paint.gain = uint8_t(std::min(255.f, std::ceil(most * 32)));
    float scale = 255 * 32 / float(paint.gain);
    auto channel = [](float value) { return uint8_t(std::clamp(value + 0.5f, 0.f, 255.f)); };
    paint.r = channel(c.r * scale);
    paint.g = channel(c.g * scale);
    paint.b = channel(c.b * scale);
    paint.a = channel(c.a * 255);
    return paint;
}

void SheetWriter::write_corner(SheetCorner& corner, Vec2 at, const Paint& paint, uint8_t ink) const {
    corner.x = at.x;
    corner.y = at.y;
    corner.r = paint.r;
    corner.g = paint.g;
    corner.b = paint.b;
    corner.a = paint.a;
    corner.gain = paint.gain;
    corner.ink = ink;
    corner.covers = _additive ? 0 : 255;
    corner.unused = 0;
}

// ---- text

void SheetWriter::write_text(const DrawnText& text) {
    Paint plain = paint(text.color), colored = paint(text.emoji);
    Vec2 origin = _resting ? _to_pixels.origin : Vec2{};
    float left = round_half_up(origin.x) + text.moved.x;
    // Letters that can't be seen need no place in the atlas.
    Rect seen = _clip.grown(text.reach);
    const DrawnLetter* letters = &_drawing->letters[text.first];
    for (uint32_t i = 0; i < text.count; ++i) {
        Vec2 pen{left + float(letters[i].x),
                 round_half_up(origin.y + letters[i].baseline) + text.moved.y - float(letters[i].raised)};
        if (!seen.contains(_resting ? pen : _to_pixels * pen)) {
            continue;
        }
        const LetterSpot* spot = atlas().spot(letters[i].number);
        if (!spot) {
            continue;
        }
        uint8_t ink = _stream.ink_for({.page = spot->page});
        const Paint& p = spot->colored ? colored : plain;
        float x = pen.x + spot->x, y = pen.y + spot->y, right = x + spot->width, bottom = y + spot->height;
        Vec2 corners[4] = {{x, y}, {right, y}, {right, bottom}, {x, bottom}};
        const PageArea& area = spot->area;
        const uint16_t u[4] = {area.left, area.right, area.right, area.left};
        const uint16_t v[4] = {area.top, area.top, area.bottom, area.bottom};
        SheetCorner* quad = _stream.add_quad();
        for (int c = 0; c < 4; ++c) {
            write_corner(quad[c], _resting ? corners[c] : _to_pixels * corners[c], p, ink);
            quad[c].u = u[c];
            quad[c].v = v[c];
            quad[c].shape = {0, 0, 65535, 65535};
        }
        emit();
    }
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
    float soft = soft_edge(box);
    Rect part = shape.grown(soft);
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
        top = std::min(middle, shape.y + std::max(box.radius, box.top) + soft);
        write_part(box, shape, {outer.x, outer.y, outer.w, top - outer.y}, RING_INK, box.top);
    }
    if (box.bottom > 0) {
        bottom = std::max(middle, shape.bottom() - std::max(box.radius, box.bottom) - soft);
        write_part(box, shape, {outer.x, bottom, outer.w, outer.bottom() - bottom}, RING_INK, box.bottom);
    }
    if (bottom <= top) {
        return;
    }
    if (box.left > 0) {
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
    around(outer, hole, [&](const Rect& part) { write_part(box, shape, part, GLOW_INK, box.reach); });
}

void SheetWriter::write_part(const DrawnBox& box, const Rect& shape, const Rect& part, Ink ink, float width) {
    if (part.w <= 0 || part.h <= 0) {
        return;
    }
    float from = box.sideways ? shape.x : shape.y + shape.h * box.begin;
    float length = box.sideways ? shape.w : shape.h * (box.end - box.begin);
    auto color_at = [&](Vec2 p) {
        float way = length > 0 ? ((box.sideways ? p.x : p.y) - from) / length : 0;
        return mix(box.first, box.last, std::clamp(way, 0.f, 1.f));
    };
    bool one_color = box.first == box.last;
    Paint same = paint(box.first);
    Vec2 middle = shape.centre();
    Vec2 corners[4] = {{part.x, part.y}, {part.right(), part.y}, {part.right(), part.bottom()}, {part.x, part.bottom()}};
    SheetCorner* quad = _stream.add_quad();
    for (int c = 0; c < 4; ++c) {
        Vec2 at = corners[c];
        write_corner(quad[c], _resting ? at : _to_pixels * at, one_color ? same : paint(color_at(at)), ink);
        quad[c].u = eighths_from_middle((at.x - middle.x) * _size);
        quad[c].v = eighths_from_middle((at.y - middle.y) * _size);
        quad[c].shape = {eighths(shape.w / 2 * _size), eighths(shape.h / 2 * _size), eighths(box.radius * _size),
                         eighths(width * _size)};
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
    if (!find(picture, step.effect != 0, source)) {
        return;
    }
    if (step.effect) {
        const DrawnEffect& effect = _drawing->effects[step.effect - 1u];
        Vec2 area = (quads->at[2] - quads->at[0]) * _size;
        _stream.begin_effect({effect.effect, effect.values, source.region, source.pixels, area}, source.ink);
        source.region = {0, 0, 1, 1};
        write_picture(*quads, picture, source);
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
    uint16_t half = eighths(area.half_width * _size);
    SheetCorner* quad = _stream.add_quad();
    for (int c = 0; c < 4; ++c) {
        write_corner(quad[c], _to_pixels * area.at[c], paint(area.color[c]), line ? FILL_INK : PLAIN_INK);
        quad[c].u = uint16_t(EIGHTHS_MIDDLE);
        quad[c].v = eighths_from_middle(area.place[c].y * _size);
        quad[c].shape = {ENDLESS, half, 0, 0};
    }
    emit();
}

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
    source.region = {whole.x + region.x / size.x * whole.w, whole.y + region.y / size.y * whole.h,
                     region.w / size.x * whole.w, region.h / size.y * whole.h};
    return size.x > 0 && size.y > 0 && region.w > 0 && region.h > 0;
}

void SheetWriter::write_picture(DrawnQuad area, const DrawnPicture& picture, const Source& source) {
    if (is_whole(area)) {
        fit(area, picture.fit, source.pixels);
    }
    uint8_t ink = _stream.ink_for(source.ink);
    // Never more than the picture itself: its neighbours on the same texture are none of our business.
    const Rect& r = source.region;
    Vec2 half_pixel = r.size() / source.pixels / 2;
    std::array<uint16_t, 4> limits = {in_texture(r.x + half_pixel.x), in_texture(r.y + half_pixel.y),
                                      in_texture(r.right() - half_pixel.x), in_texture(r.bottom() - half_pixel.y)};
    SheetCorner* quad = _stream.add_quad();
    for (int c = 0; c < 4; ++c) {
        write_corner(quad[c], _to_pixels * area.at[c], paint(area.color[c]), ink);
        quad[c].u = in_texture(r.x + area.place[c].x * r.w);
        quad[c].v = in_texture(r.y + area.place[c].y * r.h);
        quad[c].shape = limits;
    }
    emit();
}

void SheetWriter::fit(DrawnQuad& area, PictureFit fit, Vec2 pixels) const {
    Vec2 size = area.at[2] - area.at[0];
    Vec2 scale = size / pixels;
    if (fit == PictureFit::CONTAIN) {
        Vec2 middle = (area.at[0] + area.at[2]) / 2;
        Vec2 part = Vec2{1, 1} * std::min(scale.x, scale.y) / scale;
        for (Vec2& at : area.at) {
            at = middle + (at - middle) * part;
        }
        size = size * part;
    } else if (fit == PictureFit::COVER) {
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
        corner = Vec2{round_half_up(corner.x), round_half_up(corner.y)} - _to_pixels.origin;
        for (int i = 0; i < 4; ++i) {
            area.at[i] = corner + area.place[i] * pixels;
        }
    }
}

}  // namespace engine
