// The whole 2D picture of a frame: the drawings of all visible controls, in order, as one stream for the card.
// Only the ui room uses it.
//
//     sheet.begin(window_size);
//     int clip = sheet.clip({0, 0, 400, 300}, Sheet::NO_CLIP);
//     sheet.add(control.drawing, placement, tint, clip);
//     sheet.draw();        // alone, in a frame in which nothing changed
#pragma once

#include "engine/base/math.h"

#include <functional>
#include <memory>

namespace engine {

struct DrawingData;

// What one control looks like. Empty until a Canvas painted into it.
class Drawing {
public:
    Drawing();
    ~Drawing();
    Drawing(Drawing&&) noexcept;
    Drawing& operator=(Drawing&&) noexcept;

    bool empty() const;
    void clear();

private:
    friend class Canvas;
    friend class Sheet;
    DrawingData& fresh_data();

    // Shared with the sheet, which may have to look at it again when a picture arrives.
    std::shared_ptr<DrawingData> _data;
};

class Sheet {
public:
    static constexpr int NO_CLIP = 0;

    Sheet();
    ~Sheet();

    void begin(Vec2 size_in_pixels);
    // A rectangle in pixels within another clip; gives its number.
    int clip(Rect rect, int inside);
    // `to_pixels` takes the units in which the drawing was painted to the screen. Drawings that only moved since
    // they were painted stay sharp: edges and baselines are put on whole pixels. So that they don't tremble against
    // each other, scroll by whole pixels.
    void add(const Drawing& drawing, const Placement2& to_pixels, Color tint, int clip);
    // Something that is not a drawing: called in its turn, with GL free to use.
    void add(std::function<void()> draw);
    // Pictures that were still loading appear by themselves, without a new `begin`.
    void draw();

    int draw_calls() const;

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
