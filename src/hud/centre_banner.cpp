#include "hud/centre_banner.h"

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/tree/tween.h"
#include "hud/overlay_of.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr Color DARK{0, 0, 0, 0.85f};

// One that is too long for the screen gets a second row.
void add_line(Column& to, std::string text, float size, Color color, float most_width) {
    constexpr float OUTLINE = 4;
    auto& line = to.add(UiKit::label(std::move(text), size, color, true));
    line.set_align(TextAlign::CENTRE);
    line.set_outline(OUTLINE, DARK);
    if (line.least_width() > most_width) {
        line.set_wrap(true);
        line.set_least_size({most_width, 0});
    }
}

// Other boxes, questions and targets come and go meanwhile. What has once made room stays there.
Task<> stay_beside_all(GameHost& game, Ref<Control> banner) {
    constexpr float DOWN = 0.24f;
    const Phone& phone = *game.phone;
    Vec2 size = banner->least_size(), at{(phone.css.x - size.x) / 2, DOWN * phone.css.y};
    for (; banner; co_await next_frame()) {
        std::vector<Rect> others{{0, 0, phone.css.x, game.winl.below_request()}};
        if (const Control& target = phone.target; target.visible()) {
            Vec2 plate = target.size() * target.scale();
            others.push_back({target.position().x, target.position().y, plate.x, plate.y});
        }
        at = phone.edge.beside_all({at.x, at.y, size.x, size.y}, std::move(others));
        banner->set_rect({at.x, at.y, size.x, size.y});
    }
}

constexpr double COMES = 0.25, GOES = 0.5;

Task<> come_and_go(Ref<Control> banner, bool at_once, double length) {
    if (!at_once) {
        co_await tween(COMES, ease::linear, [banner](float t) { banner->set_opacity(t); });
    }
    co_await seconds(length);
    co_await tween(GOES, ease::linear, [banner](float t) { banner->set_opacity(1 - t); });
    banner->free();
}

}  // namespace

void CentreBanner::show(std::string title, std::string about, Color color, double length) {
    constexpr double TOO_LATE = 10;
    _waiting.push_back({std::move(title), std::move(about), color, length, false, now() + TOO_LATE});
    if (!_busy) {
        _turns.start(take_turns());
    }
}

void CentreBanner::show_now(std::string title, std::string about, Color color, double length) {
    constexpr double TOO_LATE = 1;
    _turns.cut();
    if (_shown) {
        _shown->free();
    }
    _waiting.push_front({std::move(title), std::move(about), color, length, true, now() + TOO_LATE});
    _turns.start(take_turns());
}

Task<> CentreBanner::take_turns() {
    _busy = true;
    while (!_waiting.empty()) {
        co_await next_frame();  // boxes may come with it, and it lies above them
        Words words = std::move(_waiting.front());
        _waiting.pop_front();
        if (now() <= words.until) {
            double length = COMES + words.length + GOES;
            write(std::move(words));
            co_await seconds(length);
        }
    }
    _busy = false;
}

void CentreBanner::write(Words words) {
    constexpr float LARGE = 30, SMALL = 14, BESIDE = 18, CLOSE = -7;
    HudOverlay* overlay = overlay_of(_game);
    if (!overlay) {
        return;
    }
    auto& banner = overlay->add<Column>(CLOSE);
    _shown = &banner;
    banner.set_pointer_mode(PointerMode::IGNORE);
    banner.set_opacity(words.at_once ? 1 : 0);
    float most_width = _game.phone->css.x - 2 * BESIDE;
    add_line(banner, std::move(words.title), LARGE, words.color, most_width);
    if (!words.about.empty()) {
        add_line(banner, std::move(words.about), SMALL, {1, 1, 1}, most_width);
    }
    banner.life.start(stay_beside_all(_game, &banner));
    banner.life.start(come_and_go(&banner, words.at_once, words.length));
}

}  // namespace velkor
