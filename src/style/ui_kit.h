// What windows are made of, in the colours of the theme.
//
//     auto& window = layer.add<PcBox>(BoxKind::BG2);
//     auto& column = window.add<Column>(8);
//     column.add(UiKit::label("ร้านค้า", 16, UiKit::GOLD, true));
//     column.add(UiKit::btn("ซื้อ", [this] { buy(); }));
//     column.add(UiKit::btn("ขายทั้งหมด", BoxKind::WARN)).pressed.connect(life, [this] { ask_first(); });
//
// Colours are written as they are in the classic theme and go through `VkTheme::map`; those of this class are right in
// every theme.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "style/pc_box.h"

#include <functional>
#include <string>
#include <string_view>

namespace velkor {

// A painted button.
class KitButton : public Button {
public:
    KitButton(std::string text, BoxKind kind, float font_size, float min_height);

    // As one of several that is chosen, or not.
    void set_on(bool on) { set_kind(on ? BoxKind::ON : BoxKind::BTN); }
    void set_kind(BoxKind kind);
    BoxKind kind() const { return _paint.kind; }

protected:
    void draw(Canvas& canvas) override;
    void state_changed() override;

private:
    BoxPaint _paint;
};

class UiKit {
    struct Colors {
        Color ink, dim, gold, gold2, line;
    };
    static Colors _colors;
    friend class VkTheme;

public:
    // ---- the theme's own colours
    static const Color& INK;
    static const Color& DIM;
    static const Color& GOLD;   // whatever accent the theme has...
    static const Color& GOLD2;  // ... and the darker one
    static const Color& LINE;
    // On what is switched on.
    static Color on_ink() { return VkTheme::t().on_ink; }

    // ---- controls, to be added somewhere
    static Own<Label> label(std::string text, float font_size = 13, Color color = INK, bool bold = false);
    static Own<KitButton> btn(std::string text, std::function<void()> pressed, BoxKind kind = BoxKind::BTN,
                              float font_size = 13, float min_height = 38);
    static Own<KitButton> btn(std::string text, BoxKind kind = BoxKind::BTN, float font_size = 13,
                              float min_height = 38) {
        return btn(std::move(text), nullptr, kind, font_size, min_height);
    }

    // ---- looks
    // Paints a box under whatever the control shows. For arrangements; controls with a look of their own paint it
    // themselves.
    static void back(Control& control, const BoxPaint& paint);
    static StyleBox flat(Color fill, Color border = {0, 0, 0, 0}, float border_width = 0, float radius = 2);
    // A line drawing. Unknown names show a little grid; none when it can't be drawn.
    static Picture icon(std::string_view name, Color color = GOLD, int pixels = 48);
};

}  // namespace velkor
