// A painted panel: a gradient from the top down with light on its upper edge, as the theme has it.
//
//     auto& window = layer.add<PcBox>(BoxKind::BG2, 6.f);
//     window.set_margins(Margins::all(10));
//     window.add<Column>(8);
//
// What has a look of its own can be painted the same way: see `paint` here, and UiKit::back.
#pragma once

#include "engine/ui/containers.h"
#include "style/vk_theme.h"

namespace velkor {

struct BoxPaint {
    BoxKind kind = BoxKind::BG2;
    float radius = 3;
    Color flat{0, 0, 0, 0.6f};  // fills boxes of the kind FLAT
    Color border = "#0e0e0e"_color;
    bool bevel = true;
};

class PcBox : public Container {
public:
    explicit PcBox(BoxKind kind = BoxKind::BG2, float radius = 3) : PcBox(BoxPaint{.kind = kind, .radius = radius}) {}
    explicit PcBox(const BoxPaint& paint) : _paint(paint) {}

    void set_kind(BoxKind kind);
    // A press on it, by whoever takes the finger for it.
    void flash();

    static void paint(Canvas& canvas, Rect rect, const BoxPaint& paint);
    // For boxes whose content reaches to their edge: once more above it.
    static void draw_border(Canvas& canvas, Rect rect, const BoxPaint& paint);

protected:
    void draw(Canvas& canvas) override { paint(canvas, {0, 0, size().x, size().y}, _paint); }

private:
    BoxPaint _paint;
};

}  // namespace velkor
