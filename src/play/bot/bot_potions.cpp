#include "play/bot/bot_potions.h"

#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "service/net.h"
#include "windows/kept_cell.h"

namespace velkor {
namespace {

constexpr std::string_view KEYS[] = {"hp", "mp", "sp"};
constexpr std::string_view NAMES[] = {"HP", "MP", "SP"};

}  // namespace

void BotPotions::drink() {
    for (size_t gauge = 0; gauge < _gauges.size(); ++gauge) {
        drink(gauge);
    }
}

void BotPotions::drink(size_t which) {
    constexpr double PAUSE = 0.3, TO_WORK = 0.6;
    const BotSettings::Potion& rule = _s.pot[which];
    const List& points = list(_game.own_character.me, KEYS[which]);
    if (!rule.on || points.size() < 2) {
        return;
    }
    int64_t value = as_integer(points[0]), most = as_integer(points[1]);
    if (most <= 0 || double(value) / double(most) * 100 >= rule.pct) {
        return;
    }
    Gauge& gauge = _gauges[which];
    if (now() < gauge.wait || (value == gauge.last_value && now() - gauge.last_at < TO_WORK)) {
        return;
    }
    gauge.wait = now() + PAUSE;
    gauge.last_at = now();
    gauge.last_value = value;

    Id potion = Id::from(at(at(list(_game.own_character.me, "actionQuick"), size_t(rule.slot)), "item"));
    std::optional<BagCell> first = potion ? _game.bag.find(potion) : std::nullopt;
    std::optional<BagCell> cell = first ? free_one(_game, BagSpot(_game.bag, *first)).cell() : std::nullopt;
    if (cell) {
        gauge.empty = false;
        net().send({{"c", "drug"}, {"x", cell->x}, {"y", cell->y}});
    } else if (!std::exchange(gauge.empty, true)) {
        _game.notices.say_sys(format("ยา%s ช่องที่ %d หมดแล้ว", NAMES[which], rule.slot + 1));
    }
}

}  // namespace velkor
