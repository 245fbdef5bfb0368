/*
 * Cuts a text into paragraphs at line breaks, shapes each one and writes the resulting lines
 * straight into the layout. `make` drives it: `add_paragraph` puts a paragraph into the layout
 * before `add_line` reads it from the end of that list. Lines are ranges of signs, and their
 * widths are differences of places. `arrange` must come last, since alignment needs the widest
 * line and the final number of lines.
 */
#include "engine/text/line_maker.h"

#include "engine/text/shaped_text.h"

#include <algorithm>
#include <ranges>

namespace engine {

namespace {

// What nobody could read anyway is left out.
constexpr size_t MOST_BYTES = 1 << 18;
// A text must fit into the width that it was measured with.
constexpr float ROUNDING = 1.f / 64;

// The cut moves back over UTF-8 continuation bytes (10xxxxxx), so a code point that straddles the
// limit is dropped whole.
std::string_view readable_part(std::string_view text) {
    if (text.size() <= MOST_BYTES) {
        return text;
    }
    size_t end = MOST_BYTES;
    while (end > 0 && (text[end] & 0xC0) == 0x80) {
        --end;
    }
    return text.substr(0, end);
}

}  // namespace

void LineMaker::make(std::string_view text) {
    std::string_view rest = readable_part(text);
    _out._cut = rest.size() < text.size();
    // Runs at least once, so an empty text still gets one empty line, and "a\n" gets two.
    for (bool more = true; more;) {
        size_t end = rest.find('\n');
        more = end != rest.npos;
        add_paragraph(rest.substr(0, end));
        // One line too many is made on purpose: it proves that something is left over. With 3
        // allowed, the fourth is thrown away and the third shortened.
        if (_options.max_lines > 0 && int(_out._lines.size()) > _options.max_lines) {
            _out._lines.resize(size_t(_options.max_lines));
            shorten(_out._lines.back());
            break;
        }
        rest.remove_prefix(more ? end + 1 : 0);
    }
    arrange();
}

void LineMaker::add_paragraph(std::string_view text) {
    Paragraph& paragraph = _out._paragraphs.emplace_back(_out._font->shape(text), _begin);
    // The 1 is the line break, which belongs to no paragraph but counts as a position in the text.
    _begin += paragraph.text->code_points() + 1;
    if (std::ranges::any_of(_out._parts, [](const RichText::Part& part) { return part.look.bold; })) {
        measure_parts(paragraph);
    }
    uint32_t count = uint32_t(paragraph.text->count());
    uint32_t first = 0;
    // The test comes last so that an empty paragraph gets its line too.
    do {
        uint32_t last = _options.wrap && _options.width > 0 ? wrap(paragraph, first) : count;
        add_line(first, last);
        first = last;
    } while (first < count && (_options.max_lines <= 0 || int(_out._lines.size()) <= _options.max_lines));
}

// Adds up the advances, each scaled by the look of its own sign. Signs at 0, 0.5 and 1.1 with
// sizes 10 and 20 and no spread get the places 0, 5 and 17. The last entry is the paragraph's end
// mark and has no advance.
void LineMaker::measure_parts(Paragraph& paragraph) const {
    const std::vector<ShapedSign>& signs = paragraph.text->signs;
    paragraph.places.resize(signs.size());
    float x = 0;
    for (size_t i = 0; i + 1 < signs.size(); ++i) {
        const RichText::Part& part = _out._parts[_out.part_at(paragraph.begin + signs[i].begin)];
        paragraph.places[i] = x;
        x += (signs[i + 1].x - signs[i].x) * _out.size_of(part.look) + _out.spread_of(part.look);
    }
    paragraph.places.back() = x;
}

uint32_t LineMaker::wrap(const Paragraph& paragraph, uint32_t first) const {
    const std::vector<ShapedSign>& signs = paragraph.text->signs;
    uint32_t count = uint32_t(paragraph.text->count());
    float room = _out.place(paragraph, first) + _options.width + ROUNDING;
    auto fits = [&](uint32_t sign) { return _out.place(paragraph, sign) <= room; };
    // A sign's place is also the end of the one before it, so the last place within the room is
    // where the line must end.
    uint32_t last = *std::ranges::partition_point(std::views::iota(first, count + 1), fits) - 1;
    while (last < count && signs[last].blank) {
        ++last;  // blanks may stand out
    }
    if (last == count) {
        return count;
    }
    // A word that is too long for any line is parted between syllables, and a syllable between signs.
    for (bool ShapedSign::* may_begin : {&ShapedSign::breaks, &ShapedSign::syllable}) {
        // Stops short of `first`, as a break there would give an empty line.
        for (uint32_t end = last; end > first; --end) {
            if (signs[end].*may_begin) {
                return end;
            }
        }
    }
    // Takes at least one sign even if it is wider than the line; otherwise `add_paragraph` would
    // never get ahead.
    return std::max(last, first + 1);
}

void LineMaker::add_line(uint32_t first, uint32_t last) {
    const Paragraph& paragraph = _out._paragraphs.back();
    const std::vector<ShapedSign>& signs = paragraph.text->signs;
    TextLine line;
    line.begin = paragraph.begin + signs[first].begin;
    line.end = paragraph.begin + signs[last].begin;
    line.paragraph = uint32_t(_out._paragraphs.size() - 1);
    line.first = first;
    line.last = last;
    line.width = _out.place(paragraph, last) - _out.place(paragraph, first);
    // Blanks at a wrap stand out, and so do those at the very end when they have no room.
    bool no_room = _options.wrap && _options.width > 0 && line.width > _options.width;
    // Only the width shrinks; the blanks stay in the line's range. If letters end at 28 and a
    // blank at 33, the width is 28.
    for (uint32_t end = last; (no_room || last < paragraph.text->count()) && end > first && signs[end - 1].blank;) {
        line.width = _out.place(paragraph, --end) - _out.place(paragraph, first);
    }
    if (_options.overflow != Overflow::SHOW && _options.width > 0 && line.width > _options.width + ROUNDING) {
        shorten(line);
    }
    _out._lines.push_back(line);
}

void LineMaker::shorten(TextLine& line) {
    _out._cut = true;
    if (_options.overflow == Overflow::SHOW) {
        return;
    }
    const Paragraph& paragraph = _out._paragraphs[line.paragraph];
    const std::vector<ShapedSign>& signs = paragraph.text->signs;
    float start = _out.place(paragraph, line.first);
    float dots = 0;
    if (_options.overflow == Overflow::ELLIPSIS) {
        line.ellipsis = true;
        dots = _out._font->shape("…")->width() * _options.size;
    }
    float room = _options.width > 0 ? _options.width + ROUNDING - dots : std::numeric_limits<float>::max();
    // Blanks go as well, so that the dots follow a letter. With a width of 100 and dots of 12, the
    // signs must end by 88. `end` stays as it was; only `last` tells what is shown.
    while (line.last > line.first && (_out.place(paragraph, line.last) - start > room || signs[line.last - 1].blank)) {
        --line.last;
    }
    line.width = _out.place(paragraph, line.last) - start + dots;
}

// Gives each line its place.
void LineMaker::arrange() {
    float widest = 0;
    for (const TextLine& line : _out._lines) {
        widest = std::max(widest, line.width);
    }
    float room = _options.width > 0 ? _options.width : widest;
    float step = _out._line_height + _options.line_spacing;
    float baseline = _out._line_height * (LINE_UP / LINE_HEIGHT);
    for (TextLine& line : _out._lines) {
        bool centred = !_out._parts.empty() && _out._parts[_out.part_at(line.begin)].look.centred;
        TextAlign align = centred ? TextAlign::CENTRE : _options.align;
        // In a room of 100, a line of 60 starts at 20 when centred and at 40 on the right.
        line.x = align == TextAlign::LEFT ? 0 : (room - line.width) / (align == TextAlign::CENTRE ? 2 : 1);
        line.baseline = baseline;
        baseline += step;
    }
    // Spacing lies only between lines: three lines of 20 with 5 between them are 20 + 2 * 25 = 70
    // high. The limit at 0 is for strongly negative spacing.
    _out._size = {widest, std::max(0.f, _out._line_height + step * float(_out._lines.size() - 1))};
}

}  // namespace engine
