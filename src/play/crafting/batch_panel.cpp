#include "play/crafting/batch_panel.h"

#include "engine/base/text.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/dialog.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float WIDTH = 250;

ProgressBar& add_bar(Control& to, float height, Color color) {
    auto& bar = to.add<ProgressBar>();
    bar.set_pointer_mode(PointerMode::IGNORE);
    bar.set_least_size({0, height});
    bar.set_boxes(UiKit::flat("#1a1a1a"_color, {0, 0, 0, 0}, 0, Sizes::SHARP), {.fill = color, .radius = Sizes::SHARP});
    return bar;
}

}  // namespace

BatchPanel::BatchPanel(GameHost& game, Batch& batch) : _game(game), _batch(batch) {
    name = "batch";
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
    set_pivot({0, 0});
    set_updating(true);

    StyleBox frame = UiKit::flat(Color{0.06f, 0.06f, 0.07f, 0.88f}, UiKit::GOLD2, 1, Sizes::ROUNDER);
    frame.margins = {10, 3, 3, 3};
    _box = &add<Panel>(frame);
    _box->set_pointer_mode(PointerMode::IGNORE);
    auto& row = _box->add<Row>(6);
    auto& column = row.add<Column>(4);
    column.set_share(1);
    column.set_fit(Fit::FILL, Fit::CENTRE);
    auto& texts = column.add<Row>(4);
    _name = &texts.add(UiKit::label("", Sizes::NOTE, UiKit::INK, true));
    _name->set_overflow(Overflow::ELLIPSIS);
    _name->set_share(1);
    _count = &texts.add(UiKit::label("", Sizes::LEAST));
    _one = &add_bar(column, 6, "#ffcf5a"_color);
    _all = &add_bar(column, 3, "#5ac8ff"_color);
    auto& stop = row.add(UiKit::btn("✕", [&batch] { batch.cancel(); }, BoxKind::WARN, Sizes::TEXT, Sizes::LOW_BUTTON));
    stop.name = "stop batch";
    stop.set_least_size({Sizes::LOW_BUTTON, Sizes::LOW_BUTTON});
    refresh();
}

void BatchPanel::place() {
    constexpr float DOWN = 0.62f;
    const Phone& phone = *_game.phone;
    Vec2 screen = Ui::main().root().size();
    set_scale(phone.k);
    set_rect({0, 0, screen.x / phone.k, screen.y / phone.k});
    _box->set_rect({phone.position().x / phone.k + (phone.css.x - WIDTH) / 2, DOWN * phone.css.y, WIDTH, 0});
}

// What asks something lies above it, and is soon answered.
bool BatchPanel::dialog_is_open() const {
    const Node* windows = _game.screens.hud->child("windows");
    return windows && std::ranges::any_of(windows->children(),
                                          [](const Node* one) { return dynamic_cast<const Dialog*>(one) != nullptr; });
}

void BatchPanel::refresh() {
    const std::optional<Batch::Run>& run = _batch.run();
    if (!run) {
        return;
    }
    place();
    _box->set_visible(!dialog_is_open());
    std::string failed = run->fail > 0 ? format(" (ล้มเหลว %d)", run->fail) : "";
    _name->set_text(run->name);
    _count->set_text(format("กำลังผลิต %d / %d%s", std::min(run->n, run->done() + 1), run->n, failed));
    _one->set_value(run->part());
    _all->set_value(std::min(1.0, (double(run->done()) + run->part()) / double(run->n)));
}

}  // namespace velkor
