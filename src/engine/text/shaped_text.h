// A paragraph as the fonts would write it on one endless line, measured in parts of the font size, so that it serves
// every size. For the files of this room only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

struct FontFaces;

struct ShapedGlyph {
    float x = 0;
    float raised = 0;
    uint16_t glyph = 0;
    uint8_t face = 0;
    bool colored = false;
};

// What a reader takes for one sign: a letter with its marks, an emoji with all its parts. The caret and the ends of
// lines stand between them.
struct ShapedSign {
    float x = 0;
    uint32_t begin = 0;     // first code point
    uint32_t glyph = 0;     // first glyph
    bool blank = false;     // takes no room at the end of a line
    bool breaks = false;    // a line may begin here
    bool syllable = false;  // ... if the word is too long for any line
};

struct ShapedText {
    std::vector<ShapedGlyph> glyphs;
    std::vector<ShapedSign> signs;  // and one more for the end

    size_t count() const { return signs.size() - 1; }
    float width() const { return signs.back().x; }
    uint32_t code_points() const { return signs.back().begin; }
};

ShapedText shape_text(const FontFaces& faces, std::string_view paragraph);

// The texts of the last while. They are kept in two halves: when the younger one is full, the older one goes, and
// whatever is asked for moves over to the younger one.
class ShapedTexts {
public:
    using Text = std::shared_ptr<const ShapedText>;

    Text find(std::string_view paragraph);
    void add(std::string_view paragraph, Text text);

private:
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view s) const { return std::hash<std::string_view>()(s); }
    };
    using Half = std::unordered_map<std::string, Text, Hash, std::equal_to<>>;

    Half _young, _old;
    size_t _young_bytes = 0;
};

}  // namespace engine
