#include "gateway/world/bag.h"

#include "gateway/characters.h"

#include <algorithm>

namespace gateway {

int64_t Bag::lines() const {
    constexpr int64_t USUAL = 7, MOST = 50, MOST_BOUGHT = 42;
    int64_t bought = std::clamp<int64_t>(integer(_hero.character, "invLine"), 0, MOST_BOUGHT);
    int64_t lent = has_premium(_hero.character) ? 1 : 0;
    return std::min(MOST, USUAL + bought + lent);
}

List& Bag::items() { return list_in(_hero.character, "bag"); }

void Bag::earn(int64_t more) {
    constexpr int64_t MOST = 2'000'000'000'000;
    _hero.character["money"] = std::clamp<int64_t>(money() + std::clamp(more, -MOST, MOST), 0, MOST);
    _hero.say({{"t", "money"}, {"money", money()}});
}

bool Bag::pay(int64_t price) {
    if (price < 0 || price > money()) {
        return false;
    }
    if (price > 0) {
        earn(-price);
    }
    return true;
}

void Bag::tell_item(const Record& item, bool is_news) {
    Record message{{"t", "invadd"}, {"item", item}};
    if (is_news) {
        message["isNew"] = true;
    }
    _hero.say(message);
}

void Bag::tell_count(Cell cell, int64_t n) { _hero.say({{"t", "invnum"}, {"x", cell.x}, {"y", cell.y}, {"n", n}}); }

void Bag::tell_empty(Cell cell) { _hero.say({{"t", "invdel"}, {"x", cell.x}, {"y", cell.y}}); }

}  // namespace gateway
