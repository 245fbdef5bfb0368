#include "play/events/event_rates.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/net/dispatcher.h"
#include "hud/centre_banner.h"
#include "hud/overlay_of.h"
#include "items/vkh.h"
#include "style/sizes.h"
#include "style/ui_kit.h"

#include <array>
#include <cmath>

namespace velkor {
namespace {

const GamePart<EventRates> MADE;

struct Kind {
    std::string_view key, sign, name;
};
constexpr std::array KINDS{Kind{"exp", "✨", "EXP"}, Kind{"item", "🎁", "ดรอปไอเทม"}, Kind{"money", "💰", "เงินดรอป"}};

std::string rate_of(const Record& rates, const Kind& kind) {
    constexpr double TENTHS = 10;
    return number_text(std::round(real(at(rates, kind.key), "r", 1) * TENTHS) / TENTHS);
}

}  // namespace

EventRates::EventRates(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "gmEvent", this, &EventRates::take);
    game.own_character.anew.connect(_life, [this] {
        _rates.clear();
        draw();
    });
    game.settings.themed.connect(_life, [this] { draw(); });
}

void EventRates::take(const Value& m) {
    Record before = std::exchange(_rates, as_record(keep(at(m, "ev"))));
    if (truth(m, "live")) {
        announce(before);
    }
    draw();
}

void EventRates::announce(const Record& before) const {
    constexpr double SHORT = 2.5;
    auto& banner = _game.part<CentreBanner>();
    for (const Kind& kind : KINDS) {
        bool runs = _rates.contains(kind.key), ran = before.contains(kind.key);
        std::string rate = rate_of(_rates, kind);
        if (runs && (!ran || real(at(_rates, kind.key), "r", 1) != real(at(before, kind.key), "r", 1))) {
            banner.show(format("%s อีเวนต์ %s x%s เริ่มแล้ว!", kind.sign, kind.name, rate), "ทั้งเซิร์ฟเวอร์ · ทุกแชแนล",
                        "#ffd75a"_color);
            _game.notices.sys_line(format("🎉 อีเวนต์ %s x%s เริ่มแล้ว (ทั้งเซิร์ฟเวอร์)", kind.name, rate));
        } else if (ran && !runs) {
            banner.show(format("อีเวนต์ %s จบแล้ว", kind.name), "ขอบคุณที่ร่วมสนุก", "#cfd8e8"_color, SHORT);
        }
    }
}

void EventRates::draw() {
    if (_strip) {
        _strip->free();
    }
    std::vector<std::string> written, in_short;
    for (const Kind& kind : KINDS) {
        if (_rates.contains(kind.key)) {
            std::string rate = rate_of(_rates, kind);
            written.push_back(format("%s %s x%s", kind.sign, kind.name, rate));
            in_short.push_back(format("%sx%s", kind.name, rate));
        }
    }
    HudOverlay* overlay = overlay_of(_game);
    if (written.empty() || !overlay) {
        return;
    }
    StyleBox look = UiKit::flat(Color{0.16f, 0.1f, 0.04f, 0.85f}, "#c8962c"_color, 1, Sizes::ROUND);
    look.margins = {8, 3, 8, 3};
    auto& strip = overlay->add<Panel>(look);
    strip.name = "event rates";
    strip.set_pointer_mode(PointerMode::IGNORE);
    auto& row = strip.add<Row>(8);
    row.add(UiKit::label("🎉", Sizes::NOTE));
    for (std::string& one : written) {
        row.add(UiKit::label(std::move(one), Sizes::LEAST, "#fff0b8"_color, true));
    }
    strip.shrink_to_content();
    _strip = &strip;
    Vkh::attach(strip, "gmev", "🎉 " + join(in_short, " "));
    overlay->edge().add(UpperEdge::RATES, strip, [](Vec2 screen, Vec2 size) {
        constexpr float DOWN = 46;
        return Vec2{(screen.x - size.x) / 2, DOWN};
    });
}

}  // namespace velkor
