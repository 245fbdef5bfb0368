#include "extensions/boxes/centre_banner.h"

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/tree/tween.h"
#include "extensions/boxes/overlay_of.h"
#include "ui_toolkit/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr Color DARK{0, 0, 0, 0.85f};

void add_line(Column& to, std::string text, float size, Color color) {
    constexpr float OUTLINE = 4;
    auto& line = to.add(UiKit::label(std::move(text), size, color, true));
    line.set_align(TextAlign::CENTRE);
    line.set_outline(OUTLINE, DARK);
    line.set_wrap(true);
}

constexpr double COMES = 0.25, GOES = 0.5;

Task<> come_and_go(Ref<Control> banner, double length) {
    co_await tween(COMES, ease::linear, [banner](float t) { banner->set_opacity(t); });
    co_await seconds(length);
    co_await tween(GOES, ease::linear, [banner](float t) { banner->set_opacity(1 - t); });
    banner->free();
}

}  // namespace

void CentreBanner::show(std::string title, std::string about, Color color, double length) {
    constexpr double TOO_LATE = 10;
    double begins = std::max(now(), _free_from);
    if (begins > now() + TOO_LATE) {
        return;  // by then it would no longer be true
    }
    _free_from = begins + COMES + length + GOES;
    Words words{std::move(title), std::move(about), color, length};
    if (begins > now()) {
        _life.start(show_later(begins - now(), std::move(words)));
    } else {
        show_now(std::move(words));
    }
}

Task<> CentreBanner::show_later(double pause, Words words) {
    co_await seconds(pause);
    show_now(std::move(words));
}

void CentreBanner::show_now(Words words) {
    constexpr float DOWN = 0.24f, LARGE = 30, SMALL = 14;
    HudOverlay* overlay = overlay_of(_game);
    if (!overlay) {
        return;
    }
    auto& banner = overlay->add<Panel>(UiKit::flat(Color{0, 0, 0, 0.55f}));
    banner.set_pointer_mode(PointerMode::IGNORE);
    banner.set_anchors({0, DOWN, 1, DOWN});
    banner.set_opacity(0);
    auto& column = banner.add<Column>();
    add_line(column, std::move(words.title), LARGE, words.color);
    if (!words.about.empty()) {
        add_line(column, std::move(words.about), SMALL, {1, 1, 1});
    }
    banner.life.start(come_and_go(&banner, words.length));
}

}  // namespace velkor
