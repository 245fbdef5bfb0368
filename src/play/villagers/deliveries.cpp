#include "play/villagers/deliveries.h"

#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "items/item_db.h"
#include "service/net.h"

#include <algorithm>

namespace velkor {

Deliveries::Deliveries(GameHost& game) : _game(game) {
    game.bag.changed.connect(_life, [this] { look(); });
    net().ended.connect(_life, [this] { _orders.clear(); });
}

void Deliveries::expect(Id item, int64_t pieces, std::string said) {
    constexpr double PATIENCE = 8;
    if (std::ranges::find(_orders, item, &Order::item) == _orders.end()) {
        _counted[item] = _game.bag.count_of(item);
    }
    _orders.push_back({item, pieces, std::move(said), awake_time() + PATIENCE});
    _life.start(look_later(PATIENCE + 0.1));
}

Task<> Deliveries::look_later(double seconds_later) {
    co_await awake_seconds(seconds_later);
    look();
}

// What is used up meanwhile takes nothing away from what has come.
void Deliveries::look() {
    std::map<Id, int64_t> come;
    for (auto& [item, counted] : _counted) {
        int64_t count = _game.bag.count_of(item);
        come[item] = std::max<int64_t>(0, count - std::exchange(counted, count));
    }
    std::vector<std::string> told;
    std::erase_if(_orders, [&](Order& order) {
        int64_t part = std::min(order.missing, come[order.item]);
        come[order.item] -= part;
        order.missing -= part;
        if (order.missing <= 0) {
            told.push_back(order.said);
        } else if (awake_time() >= order.until) {
            told.push_back(format("ร้านค้ายังไม่ตอบเรื่อง %s ดูในกระเป๋าก่อนซื้ออีกครั้ง", item_db().name_of(order.item)));
        }
        return order.missing <= 0 || awake_time() >= order.until;
    });
    std::erase_if(_counted, [this](const auto& entry) {
        return std::ranges::find(_orders, entry.first, &Order::item) == _orders.end();
    });
    for (const std::string& line : told) {
        _game.notices.say_sys(line);
    }
}

}  // namespace velkor
