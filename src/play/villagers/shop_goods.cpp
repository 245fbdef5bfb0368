#include "play/villagers/shop_goods.h"

#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "items/item_tips.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::pair<std::string_view, std::string_view> SALE_TAB[] = {
    {"arms", "อาวุธ"},      {"weapon", "อาวุธ"},    {"armor", "ชุดเกราะ"}, {"clothes", "ชุด"},
    {"cloth", "ชุด"},       {"cloths", "ชุด"},      {"costume", "แฟชั่น"},  {"etc", "ทั่วไป"},
    {"material", "วัตถุดิบ"}, {"trade", "แลกเปลี่ยน"}, {"enchant", "ตีบวก"},  {"premium", "พรีเมียม"},
    {"cnt", "พิเศษ"},       {"food", "อาหาร"},     {"potion", "ยา"},     {"drug", "ยา"},
};

std::string label_of(std::string_view type, size_t number) {
    if (type.empty()) {
        return format("หน้า %d", number);
    }
    auto known = std::ranges::find(SALE_TAB, lower_case(type), &std::pair<std::string_view, std::string_view>::first);
    return std::string(known == std::end(SALE_TAB) ? type : known->second);
}

int64_t bundle_of(Id item) {
    return std::max<int64_t>(1, integer(tables().record("data/applynum.json"), item.key(), 1));
}

Offer offer_of(const Value& row) {
    constexpr int64_t MOST = 1'000'000'000'000;
    return {
        .x = as_integer(at(row, size_t(0))),
        .y = as_integer(at(row, 1)),
        .item = Id::from(List{at(row, 2), at(row, 3)}),
        .listed = std::clamp<int64_t>(as_integer(at(row, 4)), 0, MOST),
        .shown = std::max<int64_t>(1, as_integer(at(row, 5))),
    };
}

}  // namespace

int64_t Offer::price() const { return buy_price(item, listed); }

Offer::Way Offer::way() const {
    if (!item_db().get_def(item).stacks()) {
        return SINGLE;
    }
    return bundle_of(item) > 1 ? BUNDLES : PIECES;
}

int64_t Offer::pieces(int64_t times) const { return way() == BUNDLES ? times * bundle_of(item) : times; }

std::vector<SalePage> sale_pages(Id merchant) {
    std::vector<SalePage> pages;
    for (const Value& page : list(tables().record("data/crowsale.json"), merchant.key())) {
        SalePage& made = pages.emplace_back(label_of(text(page, "type"), pages.size() + 1));
        for (const Value& row : list(page, "items")) {
            made.offers.push_back(offer_of(row));
        }
        std::ranges::sort(made.offers, {}, [](const Offer& offer) { return std::pair(offer.y, offer.x); });
    }
    bool empty = std::ranges::all_of(pages, [](const SalePage& page) { return page.offers.empty(); });
    return empty ? std::vector<SalePage>() : pages;
}

int64_t room_for(const Bag& bag, Id item) {
    int64_t free = std::max<int64_t>(0, int64_t(bag.rows()) * BagCell::COLUMNS - int64_t(bag.inv.size()));
    int64_t pile = std::max(1, item_db().get_def(item).pile);
    int64_t room = free * pile;
    for (const Bag::Lying& lying : bag.in_order()) {
        if (pile > 1 && lying.item.id == item) {
            room += std::max<int64_t>(0, pile - std::max<int64_t>(1, lying.item.n));
        }
    }
    return room;
}

}  // namespace velkor
