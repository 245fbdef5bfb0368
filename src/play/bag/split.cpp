#include "play/bag/split.h"

#include "core/ask.h"
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/ui/slider.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/item_actions.h"
#include "windows/kept_cell.h"
#include "windows/paying.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <memory>

namespace velkor {
namespace {

void build_split(Column& body, int64_t total, const std::shared_ptr<int64_t>& taken) {
    constexpr float SLIDER_HEIGHT = 40;
    auto written = [total](int64_t n) { return format("กองเดิม %d   ⇄   กองใหม่ %d", total - n, n); };
    auto& text = body.add(UiKit::label(written(*taken), Sizes::TEXT, UiKit::GOLD, true));
    text.set_align(TextAlign::CENTRE);
    auto& slider = body.add<Slider>(ValueRange{1, double(total - 1), 1}, double(*taken));
    slider.set_least_size({0, SLIDER_HEIGHT});
    auto take = [&text, taken, written](int64_t n) {
        *taken = n;
        text.set_text(written(n));
    };
    slider.changed.connect([take](double n) { take(int64_t(n)); });
    auto& row = body.add<Row>(6);
    for (int step : {-10, -1, 1, 10}) {
        auto& button = row.add(UiKit::btn(format("%+d", step), BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.set_share(1);
        button.pressed.connect([&slider, taken, total, take, step] {
            take(std::clamp<int64_t>(*taken + step, 1, total - 1));
            slider.set_value(double(*taken));
        });
    }
}

// It is said when it has happened, as there is no other answer.
Task<> split_stack(GameHost& game, BagSpot spot) {
    constexpr double PATIENCE = 8;
    if (!spot || spot.item().n < 2) {
        game.notices.say_sys("ไอเทมกองนี้มีชิ้นเดียว แยกไม่ได้");
        co_return;
    }
    if (!may_move(game, spot)) {
        co_return;
    }
    std::optional<int64_t> taken = co_await ask_split(game.winl, spot.item());
    std::optional<BagCell> cell = spot.cell();
    int64_t left = cell && taken ? game.bag.item(*cell).n - *taken : 0;
    if (left < 1) {
        co_return;
    }
    NeedsLine line;
    net().send({{"c", "x42"}, {"op", "split"}, {"x", cell->x}, {"y", cell->y}, {"n", *taken}});
    for (double end = awake_time() + PATIENCE; awake_time() < end;) {
        co_await within(game.bag.changed, end - awake_time());
        cell = spot.cell();
        if (!cell) {
            co_return;
        }
        if (game.bag.item(*cell).n <= left) {
            game.notices.say_sys(format("แยก %s %d ชิ้น", item_db().name_of(spot.item().id), *taken));
            co_return;
        }
    }
    say_no_answer(game);
}

const ItemAction SPLIT{
    ItemAction::SPLIT, "แยกกอง",
    [](GameHost&, const OwnedItem& item) { return item.n > 1 && item_db().get_def(item.id).stacks(); }, split_stack};

}  // namespace

Task<std::optional<int64_t>> ask_split(WinLayer& winl, OwnedItem stack) {
    auto taken = std::make_shared<int64_t>(stack.n / 2);
    auto told = std::make_shared<std::optional<int64_t>>();
    std::string title = format("✂ แยกกอง %s (มี %d ชิ้น)", item_db().name_of(stack.id), stack.n);
    Ref<Dialog> dialog =
        &winl.dialog({.name = "split",
                      .title = std::move(title),
                      .build = [taken, total = stack.n](Column& body) { build_split(body, total, taken); },
                      .buttons = {{"แยกกอง", [taken, told] { *told = *taken; }}},
                      .width = 380});
    co_await until_gone(dialog);
    co_return *told;
}

}  // namespace velkor
