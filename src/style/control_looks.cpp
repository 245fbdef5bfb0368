/*
 * Builds the default looks of the engine's controls from one set of theme colours.
 * `style_controls` reads the colours once and hands them to a function for each group, which fills
 * a look and passes it to `make_default`. The colours are copied at that moment, so a later change
 * of theme reaches these defaults only when `style_controls` runs again.
 */
#include "style/control_looks.h"

#include "engine/ui/check_box.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/field_look.h"
#include "engine/ui/slider.h"
#include "engine/ui/switch.h"
#include "style/vk_theme.h"

namespace velkor {
namespace {

struct Colors {
    Color hollow = VkTheme::map("#141414"_color);
    Color edge = VkTheme::map("#5c5c5c"_color);
    Color ink = VkTheme::t().ink;
    Color faint = VkTheme::t().dim.faded(0.7f);
    Color accent = VkTheme::t().acc;
    Color on_accent = VkTheme::is_pc() ? "#2b1d05"_color : VkTheme::t().on_ink;
};

// Steppers and drop-downs stand beside the kit's buttons, and look like them.
void style_buttons(const Colors& c) {
    // A kit button is painted as a gradient; here its second stop serves as the one flat colour,
    // so the gradient for BTN needs at least two stops.
    ButtonLook look(VkTheme::stops(BoxKind::BTN)[1].color, c.ink);
    for (ButtonLook::State* state : {&look.normal, &look.hover, &look.pressed, &look.disabled}) {
        state->box.border = VkTheme::t().line;
        state->box.radius = VkTheme::radius(BoxKind::BTN, 3);
    }
    make_default(look);
}

void style_fields(const Colors& c) {
    FieldLook look;
    look.normal.fill = c.hollow;
    look.normal.set_border(c.edge, 1);
    look.normal.radius = VkTheme::radius(BoxKind::BTN, 4);
    // Copied only now that `normal` has its fill, edge and corners: what is set on `normal` after
    // this wouldn't reach the focused or read-only box.
    look.focused = look.normal;
    look.focused.set_border(c.accent, 1.5f);
    look.read_only = look.normal;
    look.read_only.fill = c.hollow.faded(0.4f);
    look.text.paint.color = c.ink;
    look.placeholder = c.faint;
    look.caret = c.accent;
    look.selection = c.accent.faded(0.35f);
    make_default(look);
}

void style_toggles(const Colors& c) {
    CheckLook check;
    check.off.fill = c.hollow;
    check.off.set_border(c.edge, 1.5f);
    check.on.fill = c.accent;
    check.on.set_border(c.accent, 1.5f);
    check.tick = c.on_accent;
    make_default(check);

    SwitchLook lever;
    lever.off.fill = c.hollow;
    lever.off.set_border(c.edge, 1.5f);
    lever.on.fill = c.accent;
    lever.on.set_border(c.accent, 1.5f);
    lever.knob.fill = c.ink;
    make_default(lever);
}

void style_slider(const Colors& c) {
    SliderLook look;
    look.line.fill = c.hollow;
    look.line.set_border(c.edge, 1);
    look.filled.fill = c.accent;
    look.knob.fill = c.ink;
    make_default(look);
}

void style_lists(const Colors& c) {
    DropDownLook look;
    look.box.fill = VkTheme::map("#2a2a2a"_color);
    look.box.set_border(c.edge, 1);
    ButtonLook row = *look.row;
    row.normal.text = row.hover.text = row.pressed.text = c.ink;
    // Stored before `row` is changed further: plain rows keep the ink, and the same variable then
    // becomes the accented row for what is selected.
    look.row = row;
    row.normal.text = row.hover.text = row.pressed.text = c.accent;
    row.normal.box.fill = c.accent.faded(0.16f);
    look.selected_row = row;
    make_default(look);
}

}  // namespace

void style_controls() {
    const Colors colors;
    style_buttons(colors);
    style_fields(colors);
    style_toggles(colors);
    style_slider(colors);
    style_lists(colors);
}

}  // namespace velkor
