// A text laid out in lines, measured in design units from its top left corner.
//
//     TextLayout text(font, "ร้านค้าของฉัน", {.size = 13.5f, .width = 150, .wrap = true, .max_lines = 3});
//     resize(text.size());
//     canvas.text(text, {0, 0}, {.color = gold});
//
// Building one from a text that was seen before takes about a microsecond, so nobody needs to keep them for speed.
// Positions in the text are counted in code points. The caret only ever stands between whole signs: a Thai vowel or
// tone mark belongs to the letter that carries it, an emoji to all its parts.
#pragma once

#include "engine/base/math.h"
#include "engine/text/font.h"
#include "engine/text/rich.h"
#include "engine/text/text_align.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

// How far bold letters reach beyond plain ones on each side, in parts of the font size. They stand that much further
// apart, too: Thai letters are full of small loops, and clog when they get thicker only.
constexpr float BOLD_REACH = 0.03f;

// What happens to text that has no room: nothing, it ends at the last whole sign, or it ends in "…".
enum class Overflow : uint8_t { SHOW, CLIP, ELLIPSIS };

struct TextOptions {
    float size = 16;
    float width = 0;  // room to align, wrap and cut in; 0 takes what the text needs
    bool wrap = false;
    TextAlign align = TextAlign::LEFT;
    Overflow overflow = Overflow::SHOW;
    float line_spacing = 0;  // added between lines; may be negative
    int max_lines = 0;       // 0: all
    float bold_size = 0;     // of bold parts of a rich text; 0: like the rest
    bool bold = false;       // all of it; bold parts of a rich text are known by themselves

    bool operator==(const TextOptions&) const = default;
};

// A glyph with the place of its pen. `raised` lifts it above the baseline (Thai marks); it is apart from `y` so that
// baselines can be rounded to whole pixels: see `pixel_place` in rasterizer.h.
struct PlacedGlyph {
    float x = 0, y = 0;
    float raised = 0;
    uint16_t glyph = 0;
    uint8_t face = 0;
    bool colored = false;  // an emoji with colours of its own: takes only opacity from the text's colour
};

// Neighbouring glyphs of one size and look. A plain text has one run.
struct GlyphRun {
    uint32_t first = 0, count = 0;  // in `glyphs()`
    float size = 0;
    TextLook look;
};

struct TextLine {
    uint32_t begin = 0, end = 0;  // in code points, without the line break
    float x = 0, width = 0;       // blanks at a wrap don't count
    float baseline = 0;

    // For the layout itself: the signs that it shows, of which paragraph, and whether "…" follows.
    uint32_t paragraph = 0, first = 0, last = 0;
    bool ellipsis = false;
};

// The part of a link that lies on one line.
struct LinkArea {
    Rect area;
    float baseline = 0;  // for the line under it
    int link = 0;
};

struct Caret {
    float x = 0, top = 0, height = 0;
    int line = 0;
};

class TextLayout {
public:
    TextLayout() = default;
    // Without a font it stays empty.
    TextLayout(FontPtr font, std::string_view text, const TextOptions& options);
    TextLayout(FontPtr font, const RichText& text, const TextOptions& options);

    const FontPtr& font() const { return _font; }
    const TextOptions& options() const { return _options; }
    // As wide as the longest line, whatever `width` is, and as high as all lines.
    Vec2 size() const { return _size; }
    float line_height() const { return _line_height; }
    std::span<const TextLine> lines() const { return _lines; }
    // Something was left out for lack of room.
    bool cut() const { return _cut; }

    // Made when first asked for.
    std::span<const PlacedGlyph> glyphs() const;
    std::span<const GlyphRun> runs() const;

    // ---- links of a rich text
    std::vector<LinkArea> links() const;

    // ---- for text fields
    Caret caret(uint32_t index) const;
    uint32_t index_at(Vec2 point) const;
    // The next place for the caret in that direction.
    uint32_t after(uint32_t index) const;
    uint32_t before(uint32_t index) const;
    // One rectangle a line.
    std::vector<Rect> selection(uint32_t begin, uint32_t end) const;

private:
    friend class LineMaker;

    struct Paragraph {
        std::shared_ptr<const ShapedText> text;
        uint32_t begin = 0;
        std::vector<float> places;  // of its signs, when they don't all have the same size
    };
    // Neighbouring signs of a line with the same look.
    struct Stretch {
        uint32_t first = 0, last = 0;
        float size = 0;
        TextLook look;
    };

    float size_of(const TextLook& look) const;
    // Between two signs, beyond what the font wants.
    float spread_of(const TextLook& look) const;
    float place(const Paragraph& paragraph, uint32_t sign) const;
    // Where a sign of a line begins, from the layout's left edge.
    float edge(const TextLine& line, uint32_t sign) const;
    float top(const TextLine& line) const { return line.baseline - _line_height * (LINE_UP / LINE_HEIGHT); }
    size_t part_at(uint32_t code_point) const;
    Stretch stretch(const TextLine& line, uint32_t first) const;
    size_t line_at(uint32_t index) const;
    float caret_x(const TextLine& line, uint32_t index) const;
    void make_glyphs() const;
    void add_glyphs(const ShapedText& text, uint32_t first, uint32_t last, float x, float baseline,
                    const Stretch& look) const;

    FontPtr _font;
    TextOptions _options;
    Vec2 _size;
    float _line_height = 0;
    bool _cut = false;
    std::vector<RichText::Part> _parts;
    std::vector<Paragraph> _paragraphs;
    std::vector<TextLine> _lines;
    mutable std::vector<PlacedGlyph> _glyphs;
    mutable std::vector<GlyphRun> _runs;
};

}  // namespace engine
