// Divides the text of a layout into lines. For the files of this room only.
#pragma once

#include "engine/text/layout.h"

#include <string_view>

namespace engine {

class LineMaker {
public:
    explicit LineMaker(TextLayout& out) : _out(out), _options(out._options) {}

    void make(std::string_view text);

private:
    using Paragraph = TextLayout::Paragraph;

    void add_paragraph(std::string_view text);
    void measure_parts(Paragraph& paragraph) const;
    void add_line(uint32_t first, uint32_t last);
    // The sign that begins the next line.
    uint32_t wrap(const Paragraph& paragraph, uint32_t first) const;
    void shorten(TextLine& line);
    void arrange();

    TextLayout& _out;
    const TextOptions& _options;
    uint32_t _begin = 0;  // code points before the next paragraph
};

}  // namespace engine
