#include "updates/update_box.h"

#include "engine/ui/containers.h"
#include "engine/ui/picture_box.h"
#include "style/scaled_page.h"
#include "style/ui_kit.h"

namespace velkor {
namespace {

void add_text(Column& column, const std::string& text, float size, Color color, bool bold) {
    auto& label = column.add(UiKit::label(text, size, color, bold));
    label.set_align(TextAlign::CENTRE);
    label.set_wrap(true);
}

void add_button(Row& row, const std::string& text, std::function<void()> pressed, BoxKind kind) {
    row.add(UiKit::btn(text, std::move(pressed), kind, 22, 64)).set_share(1);
}

}  // namespace

UpdateBox::UpdateBox(const UpdateQuestion& question) {
    set_anchors(Anchors::fill());
    add<ColorBox>(Color{0, 0, 0, 0.7f}).set_anchors(Anchors::fill());
    auto& centre = add<ScaledPage>().content.add<Centre>();
    centre.set_anchors(Anchors::fill());
    auto& panel = centre.add<Panel>(UiKit::flat(VkTheme::map("#232323"_color), UiKit::GOLD2, 2, 12));
    panel.set_margins(Margins::all(26));
    panel.set_least_size({620, 0});
    auto& column = panel.add<Column>(14);
    if (!question.icon.empty()) {
        constexpr int SIZE = 96;
        auto& icon = column.add<PictureBox>(UiKit::icon(question.icon, UiKit::GOLD, SIZE), Vec2{SIZE, SIZE});
        icon.set_fit(Fit::CENTRE, Fit::CENTRE);
    }
    add_text(column, question.title, 30, UiKit::GOLD, true);
    add_text(column, question.text, 20, UiKit::INK, false);
    auto& buttons = column.add<Row>(14);
    add_button(buttons, question.action, question.act, question.kind);
    if (question.can_wait) {
        add_button(buttons, question.otherwise, [this] { free(); }, BoxKind::BTN);
    }
}

}  // namespace velkor
