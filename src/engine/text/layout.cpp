#include "engine/text/layout.h"

#include "engine/text/line_maker.h"
#include "engine/text/shaped_text.h"

#include <algorithm>

namespace engine {

TextLayout::TextLayout(FontPtr font, std::string_view text, const TextOptions& options)
    : _font(std::move(font)), _options(options), _line_height(LINE_HEIGHT * options.size) {
    if (_font) {
        LineMaker(*this).make(text);
    }
}

TextLayout::TextLayout(FontPtr font, const RichText& text, const TextOptions& options)
    : _font(std::move(font)),
      _options(options),
      _line_height(LINE_HEIGHT * std::max(options.size, options.bold_size)),
      _parts(text.parts) {
    if (_font) {
        LineMaker(*this).make(text.text);
    }
}

float TextLayout::size_of(const TextLook& look) const {
    return look.bold && _options.bold_size > 0 ? _options.bold_size : _options.size;
}

float TextLayout::spread_of(const TextLook& look) const {
    return _options.bold || look.bold ? 2 * BOLD_REACH * size_of(look) : 0;
}

float TextLayout::place(const Paragraph& paragraph, uint32_t sign) const {
    if (!paragraph.places.empty()) {
        return paragraph.places[sign];
    }
    return paragraph.text->signs[sign].x * _options.size + float(sign) * spread_of({});
}

float TextLayout::edge(const TextLine& line, uint32_t sign) const {
    const Paragraph& paragraph = _paragraphs[line.paragraph];
    return line.x + place(paragraph, sign) - place(paragraph, line.first);
}

size_t TextLayout::part_at(uint32_t code_point) const {
    auto after = std::ranges::upper_bound(_parts, code_point, {}, &RichText::Part::begin);
    return after == _parts.begin() ? 0 : size_t(after - _parts.begin()) - 1;
}

TextLayout::Stretch TextLayout::stretch(const TextLine& line, uint32_t first) const {
    if (_parts.empty()) {
        return {first, line.last, _options.size, {}};
    }
    const Paragraph& paragraph = _paragraphs[line.paragraph];
    const std::vector<ShapedSign>& signs = paragraph.text->signs;
    size_t part = part_at(paragraph.begin + signs[first].begin);
    uint32_t last = line.last;
    if (part + 1 < _parts.size()) {
        uint32_t end = _parts[part + 1].begin;
        while (last > first + 1 && paragraph.begin + signs[last - 1].begin >= end) {
            --last;
        }
    }
    return {first, last, size_of(_parts[part].look), _parts[part].look};
}

std::span<const PlacedGlyph> TextLayout::glyphs() const {
    if (_glyphs.empty()) {
        make_glyphs();
    }
    return _glyphs;
}

std::span<const GlyphRun> TextLayout::runs() const {
    if (_glyphs.empty()) {
        make_glyphs();
    }
    return _runs;
}

void TextLayout::make_glyphs() const {
    for (const TextLine& line : _lines) {
        const ShapedText& text = *_paragraphs[line.paragraph].text;
        Stretch part = stretch(line, line.first);
        for (uint32_t first = line.first; first < line.last; first = part.last) {
            part = stretch(line, first);
            add_glyphs(text, first, part.last, edge(line, first), line.baseline, part);
        }
        if (line.ellipsis) {
            std::shared_ptr<const ShapedText> dots = _font->shape("…");
            part.size = _options.size;
            add_glyphs(*dots, 0, uint32_t(dots->count()), edge(line, line.last), line.baseline, part);
        }
    }
}

void TextLayout::add_glyphs(const ShapedText& text, uint32_t first, uint32_t last, float x, float baseline,
                            const Stretch& look) const {
    uint32_t begin = text.signs[first].glyph;
    uint32_t end = text.signs[last].glyph;
    if (begin == end) {
        return;
    }
    if (_runs.empty() || _runs.back().size != look.size || _runs.back().look != look.look) {
        _runs.push_back({uint32_t(_glyphs.size()), 0, look.size, look.look});
    }
    _runs.back().count += end - begin;
    float start = text.signs[first].x, spread = spread_of(look.look);
    uint32_t sign = first;
    for (uint32_t i = begin; i < end; ++i) {
        while (text.signs[sign + 1].glyph <= i) {
            ++sign;
        }
        const ShapedGlyph& g = text.glyphs[i];
        float along = (g.x - start) * look.size + float(sign - first) * spread;
        _glyphs.push_back({x + along, baseline, g.raised * look.size, g.glyph, g.face, g.colored});
    }
}

std::vector<LinkArea> TextLayout::links() const {
    std::vector<LinkArea> out;
    for (const TextLine& line : _lines) {
        size_t before = out.size();
        Stretch part;
        for (uint32_t first = line.first; first < line.last; first = part.last) {
            part = stretch(line, first);
            if (part.look.link < 0) {
                continue;
            }
            float left = edge(line, first);
            float right = edge(line, part.last);
            if (out.size() > before && out.back().link == part.look.link) {
                out.back().area.w = right - out.back().area.x;
            } else {
                out.push_back({{left, top(line), right - left, _line_height}, line.baseline, part.look.link});
            }
        }
    }
    return out;
}

Vec2 measure(const Font& font, std::string_view text, float size) {
    Vec2 out;
    for (bool more = true; more;) {
        size_t end = text.find('\n');
        more = end != text.npos;
        out.x = std::max(out.x, font.shape(text.substr(0, end))->width() * size);
        out.y += LINE_HEIGHT * size;
        text.remove_prefix(more ? end + 1 : 0);
    }
    return out;
}

}  // namespace engine
