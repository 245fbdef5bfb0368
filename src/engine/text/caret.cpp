// The part of TextLayout that text fields need: from places in the text to places on the screen and back.
#include "engine/text/layout.h"

#include "engine/text/shaped_text.h"

#include <algorithm>

namespace engine {

namespace {

// The number of the sign that holds a code point of its paragraph; of the end when it lies behind.
uint32_t sign_at(const ShapedText& text, uint32_t code_point) {
    auto after = std::ranges::upper_bound(text.signs, code_point, {}, &ShapedSign::begin);
    return uint32_t(after - text.signs.begin()) - 1;
}

}  // namespace

size_t TextLayout::line_at(uint32_t index) const {
    auto after = std::ranges::upper_bound(_lines, index, {}, &TextLine::begin);
    return after == _lines.begin() ? 0 : size_t(after - _lines.begin()) - 1;
}

float TextLayout::caret_x(const TextLine& line, uint32_t index) const {
    const Paragraph& paragraph = _paragraphs[line.paragraph];
    uint32_t sign = sign_at(*paragraph.text, std::min(index, line.end) - paragraph.begin);
    float x = edge(line, std::min(sign, line.last));
    // Blanks that stand out at a wrap leave the caret at the edge.
    return _options.wrap && _options.width > 0 ? std::min(x, std::max(_options.width, line.x + line.width)) : x;
}

Caret TextLayout::caret(uint32_t index) const {
    if (_lines.empty()) {
        return {0, 0, _line_height, 0};
    }
    size_t number = line_at(index);
    const TextLine& line = _lines[number];
    return {caret_x(line, index), top(line), _line_height, int(number)};
}

uint32_t TextLayout::index_at(Vec2 point) const {
    if (_lines.empty()) {
        return 0;
    }
    auto below = std::ranges::find_if(_lines, [&](const TextLine& line) { return point.y < top(line) + _line_height; });
    const TextLine& line = below == _lines.end() ? _lines.back() : *below;
    const Paragraph& paragraph = _paragraphs[line.paragraph];
    const std::vector<ShapedSign>& signs = paragraph.text->signs;
    uint32_t sign = line.first;
    while (sign < line.last && point.x > (edge(line, sign) + edge(line, sign + 1)) / 2) {
        ++sign;
    }
    // Behind the blank at which the line was wrapped the caret would stand on the next line.
    bool wrapped = sign == line.last && sign < paragraph.text->count();
    if (wrapped && sign > line.first && signs[sign - 1].blank) {
        --sign;
    }
    return paragraph.begin + signs[sign].begin;
}

uint32_t TextLayout::after(uint32_t index) const {
    if (_lines.empty()) {
        return 0;
    }
    const Paragraph& paragraph = _paragraphs[_lines[line_at(index)].paragraph];
    uint32_t count = uint32_t(paragraph.text->count());
    uint32_t sign = sign_at(*paragraph.text, std::max(index, paragraph.begin) - paragraph.begin);
    if (sign < count) {
        return paragraph.begin + paragraph.text->signs[sign + 1].begin;
    }
    bool last = &paragraph == &_paragraphs.back();
    return paragraph.begin + paragraph.text->code_points() + (last ? 0 : 1);
}

uint32_t TextLayout::before(uint32_t index) const {
    if (_lines.empty() || index == 0) {
        return 0;
    }
    const Paragraph& paragraph = _paragraphs[_lines[line_at(index - 1)].paragraph];
    return paragraph.begin + paragraph.text->signs[sign_at(*paragraph.text, index - 1 - paragraph.begin)].begin;
}

std::vector<Rect> TextLayout::selection(uint32_t begin, uint32_t end) const {
    std::vector<Rect> out;
    for (const TextLine& line : _lines) {
        // A selected line break shows as a narrow strip.
        bool with_break = line.last == _paragraphs[line.paragraph].text->count() && begin <= line.end && end > line.end;
        float left = caret_x(line, std::clamp(begin, line.begin, line.end));
        float right = caret_x(line, std::clamp(end, line.begin, line.end)) + (with_break ? _options.size / 4 : 0);
        if (right > left) {
            out.push_back({left, top(line), right - left, _line_height});
        }
    }
    return out;
}

}  // namespace engine
