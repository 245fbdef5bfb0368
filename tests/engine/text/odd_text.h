// Lays out any bytes as markup in many ways. For the fuzzer, and for the tests that replay what it found.
#pragma once

#include "engine/base/text.h"
#include "text_fixture.h"

#include <cmath>

// What is wrong with one layout; nothing is an empty text.
inline std::string fault_of(const engine::TextLayout& layout, uint32_t length) {
    using namespace engine;
    uint32_t begin = 0;
    for (const TextLine& line : layout.lines()) {
        // Lines may not overlap or run backwards. The sum is finite only if both numbers are.
        if (line.begin < begin || line.end < line.begin || line.end > length || !std::isfinite(line.x + line.width)) {
            return "lines out of order";
        }
        begin = line.end;
    }
    const TextOptions& options = layout.options();
    // Narrower layouts are exempt, because a single sign can be wider than they are and is never
    // split.
    if (options.wrap && options.width > 60 && layout.size().x > options.width + 0.1f) {
        return "a line is too long";
    }
    size_t glyphs = 0;
    for (const GlyphRun& run : layout.runs()) {
        // Runs must follow each other directly and hold something; the sum below then shows that
        // they reach the last glyph.
        if (run.first != glyphs || run.count == 0) {
            return "runs with gaps";
        }
        glyphs += run.count;
    }
    if (glyphs != layout.glyphs().size()) {
        return "glyphs without a run";
    }
    for (uint32_t at = 0, next = layout.after(0); next != at; at = next, next = layout.after(at)) {
        Caret caret = layout.caret(next);
        // Each step must go forward and stay within the text, which also guarantees that the walk
        // ends. before() has to undo it exactly.
        if (next < at || next > length || layout.before(next) != at || !std::isfinite(caret.x + caret.top)) {
            return "the caret is lost";
        }
        if (layout.index_at({caret.x, caret.top + 1}) > length) {
            return "a place outside the text";
        }
    }
    return layout.selection(0, length).size() <= layout.lines().size() ? "" : "too much is selected";
}

// The first two bytes choose the layout, the rest is markup.
inline std::string fault_of(std::string_view bytes) {
    using namespace engine;
    if (bytes.size() < 2) {
        return "";
    }
    uint8_t first = uint8_t(bytes[0]);
    TextOptions options;
    options.width = float(uint8_t(bytes[1]));
    options.wrap = first & 1;
    options.align = TextAlign(first >> 1 & 1);
    // Two bits give 0 to 3, and the remainder turns 3 into 0, as there are three kinds of
    // overflow. For example, a first byte of 0x51 wraps, allows one line and sets bold text at 20.
    options.overflow = Overflow((first >> 2 & 3) % 3);
    options.max_lines = first >> 4 & 3;
    options.bold_size = first & 64 ? 20 : 0;
    std::string_view markup = bytes.substr(2);
    RichText rich = parse_markup(markup);
    // Escaping must give back the same text, apart from broken UTF-8, which parsing repairs.
    if (parse_markup(escape_markup(markup)).text != repaired_utf8(markup)) {
        return "an escaped text acts as markup";
    }
    // Positions count code points, so the size in bytes would be too generous a limit.
    uint32_t length = uint32_t(text_length(rich.text));
    std::string fault = fault_of(TextLayout(font(), rich, options), length);
    // The same text is also laid out without its looks. The first fault found is the one reported.
    return fault.empty() ? fault_of(TextLayout(font(), rich.text, options), length) : fault;
}
