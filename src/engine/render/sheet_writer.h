// Puts drawings on the screen: decides which edges fall on whole pixels, looks up where letters and pictures are on the
// card, and writes their corners into the stream.
#pragma once

#include "engine/render/atlas.h"
#include "engine/render/sheet_stream.h"

#include <vector>

namespace engine {

// The textures behind what was written.
struct SheetTextures {
    struct Copy {
        TexturePtr texture;
        uint32_t revision = 0;
    };

    std::vector<TexturePtr> shown;
    std::vector<TexturePtr> missing;  // not there yet
    std::vector<Copy> copied;         // into the atlas

    void clear();
};

class SheetWriter {
public:
    SheetWriter(SheetStream& stream, SheetTextures& textures) : _stream(stream), _textures(textures) {}

    void write(const DrawingData& drawing, const Placement2& to_pixels, Color tint, const Rect& clip, bool cuts);

private:
    // Two words of a corner; the ink is still missing.
    struct Paint {
        uint32_t color = 0, how = 0;
    };
    // Where a picture is, and the part of that texture that belongs to it, from 0 to 1.
    struct Source {
        InkSource ink;
        Rect region;
        Vec2 pixels;
    };

    Paint paint(Color color) const;
    bool find(const DrawnPicture& picture, bool own_texture, Source& source);
    void emit() {
        if (_cuts) {
            _stream.cut_last(_clip);
        }
    }

    void write_text(const DrawnText& text);
    void write_letter(const LetterSpot& spot, Vec2 pen, const Paint& paint);
    void write_box(const DrawnBox& box);
    void write_ring(const DrawnBox& box, const Rect& shape);
    void write_glow(const DrawnBox& box, const Rect& shape);
    void write_part(const DrawnBox& box, const Rect& shape, const Rect& part, Ink ink, float width);
    void write_area(const DrawnQuad& quad);
    void write_picture(DrawnQuad quad, const DrawnPicture& picture, const Source& source);
    void write_quads(const DrawnStep& step);
    float soft_edge(const DrawnBox& box) const;
    void fit(DrawnQuad& area, PictureFit fit, Vec2 pixels) const;

    SheetStream& _stream;
    SheetTextures& _textures;
    const DrawingData* _drawing = nullptr;
    Placement2 _to_pixels;  // from the drawing's pixels to those of the screen
    float _size = 1;        // of one of the drawing's pixels
    bool _resting = true;   // nothing is turned or stretched
    bool _additive = false;
    Color _tint;
    Rect _clip;
    bool _cuts = false;
};

}  // namespace engine
