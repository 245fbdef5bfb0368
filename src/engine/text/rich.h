// Text with colours, bold parts and links, from markup.
//
//     RichText line = parse_markup("[color=#ffcc00]" + escape_markup(name) + "[/color]: [url=shop:7]ร้าน[/url]");
//     TextLayout layout(font, line, {.size = 13, .width = 250, .wrap = true, .bold_size = 13});
//
// [color=#rrggbb], [b], [center] (whole lines), [url=meta] and their closing tags; [lb] is a "[". What isn't one of
// these stays in the text as it was written. Texts from players go through `escape_markup`, always.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextLook {
    Color color;
    bool has_color = false;  // otherwise the text's own
    bool bold = false;
    bool centred = false;
    int link = -1;  // in `RichText::links`

    bool operator==(const TextLook&) const = default;
};

struct RichText {
    // A look holds from its code point to the next one's.
    struct Part {
        uint32_t begin = 0;
        TextLook look;

        bool operator==(const Part&) const = default;
    };

    std::string text;
    std::vector<Part> parts;
    std::vector<std::string> links;
};

RichText parse_markup(std::string_view markup);
std::string escape_markup(std::string_view text);

}  // namespace engine
