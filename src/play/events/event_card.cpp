#include "play/events/event_card.h"

#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

namespace velkor {
namespace {

void add_pill(Control& to, std::string text, Color color) {
    constexpr float TINT = 0.22f, EDGE = 0.7f;
    StyleBox box = UiKit::flat(color.faded(TINT), color.faded(EDGE), 1, Sizes::ROUNDER);
    box.margins = {8, 2, 8, 2};
    auto& pill = to.add<Panel>(box);
    pill.set_fit(Fit::START, Fit::CENTRE);
    pill.add(UiKit::label(std::move(text), Sizes::LEAST, color, true));
}

}  // namespace

Column& add_event_card(Control& to, const Badge& badge, std::string title, std::string about) {
    Column& card = add_card(to);
    auto& head = card.add<Row>(8);
    auto& words = add_text(head, std::move(title), Sizes::TITLE, UiKit::GOLD);
    words.set_bold(true);
    words.set_share(1);
    add_pill(head, badge.text, badge.color);
    if (!about.empty()) {
        add_text(card, std::move(about));
    }
    return card;
}

void add_needs(Control& to, const std::vector<Need>& needs) {
    auto& row = to.add<WrappingRow>(6);
    for (const Need& need : needs) {
        if (!need.met) {
            add_pill(row, "• " + need.text, UiKit::DIM);
        } else if (*need.met) {
            add_pill(row, "✓ " + need.text, EventColor::GOOD);
        } else {
            add_pill(row, "✗ " + need.text, EventColor::BAD);
        }
    }
}

}  // namespace velkor
