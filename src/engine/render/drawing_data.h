// What a Canvas leaves in a Drawing: shapes, letters and pictures in the order in which they were painted. Lengths
// are pixels of the place for which it was painted, from the control's corner. Nothing here depends on where
// letters and pictures are on the card, so a drawing stays good for as long as the control looks the same.
#pragma once

#include "engine/render/canvas.h"

#include <cstdint>
#include <vector>

namespace engine {

struct DrawnLetter {
    uint32_t number = 0;  // in the atlas
    float baseline = 0;
    int16_t x = 0;
    int16_t raised = 0;
};

// Letters in one colour. Shadows show the same letters once more.
struct DrawnText {
    uint32_t first = 0, count = 0;  // in `letters`
    Vec2 moved;
    Rect area;  // no letter goes beyond it
    Color color;
    Color emoji;  // for those that bring their own colours
};

enum class BoxLook : uint8_t {
    FILL,
    RING,    // along the inner side of the edge
    GLOW,    // around the box
    SHADOW,  // around and under it
};

struct DrawnBox {
    Rect rect;
    float radius = 0;
    float left = 0, top = 0, right = 0, bottom = 0;  // RING: how wide
    float reach = 0;                                 // GLOW, SHADOW
    Color first, last;                               // from the top down, or from left to right
    float begin = 0, end = 1;                        // the part of the height that is filled
    BoxLook look = BoxLook::FILL;
    bool sideways = false;
    bool sharp = true;  // its edges go to whole pixels
};

struct DrawnQuad {
    Vec2 at[4];
    Vec2 place[4];  // in the picture from 0 to 1, or across the line
    Color color[4];
    float half_width = 0;  // of a line; 0 for filled areas
    bool fits = false;     // a whole picture in an upright rectangle, where its fit counts
};

struct DrawnPicture {
    Picture picture;
    PictureFit fit = PictureFit::STRETCH;

    bool operator==(const DrawnPicture&) const = default;
};

struct DrawnEffect {
    const PictureEffect* effect = nullptr;
    std::vector<EffectValue> values;
};

// So many things of one kind that follow each other.
struct DrawnStep {
    enum class Kind : uint8_t { TEXTS, BOXES, QUADS };

    Kind kind = Kind::BOXES;
    bool additive = false;
    uint16_t placement = 0;  // in `placements`, 0 for none
    uint16_t picture = 0;    // for QUADS, in `pictures`, 0 for none
    uint16_t effect = 0;     // for QUADS, in `effects`, 0 for none
    uint32_t first = 0, count = 0;

    bool goes_on_with(const DrawnStep& next) const {
        return kind == next.kind && additive == next.additive && placement == next.placement &&
               picture == next.picture && effect == next.effect && first + count == next.first;
    }
};

struct DrawingData {
    float scale = 1;
    std::vector<DrawnStep> steps;
    std::vector<DrawnLetter> letters;
    std::vector<DrawnText> texts;
    std::vector<DrawnBox> boxes;
    std::vector<DrawnQuad> quads;
    std::vector<DrawnPicture> pictures;
    std::vector<DrawnEffect> effects;
    std::vector<Placement2> placements;

    void clear();
};

}  // namespace engine
