#include "core/bag_sort.h"

#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/ui/ui.h"
#include "items/item_db.h"
#include "service/net.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

namespace velkor {
namespace {

using Lying = Bag::Lying;

constexpr const char* SORTING = "กำลังจัดเรียงกระเป๋า…";

// ---- the order

int class_of(const Item& item) {
    constexpr int NOT_LISTED = 6;
    if (!item) {
        return NOT_LISTED;
    }
    switch (item.type) {
        case Item::POTION:
        case 88:
        case 89:
            return 0;
        case Item::GEAR:
            return 1;
        case Item::ARROWS:
            return 2;
        case Item::PELLETS:
            return 3;
        case Item::CHARMS:
            return 4;
        case Item::STONE:
            return 5;
        default:
            return NOT_LISTED;
    }
}

// The rarest first, weapons before all else that is worn, and equal ones as they lie.
auto sort_key(const Lying& lying) {
    constexpr int WORN = 1, WEAPON = 5, RAREST = 5;
    const Item& item = item_db().get_def(lying.item.id);
    int kind = class_of(item);
    bool after_weapons = kind == WORN && item.suit != WEAPON;
    bool known_rank = item.grade >= 0 && item.grade <= RAREST;
    return std::tuple(kind, after_weapons, known_rank ? RAREST - item.grade : RAREST + 1, lying.item.id.packed(),
                      lying.cell);
}

// ---- stacks

int64_t most_in(const Lying& lying) { return item_db().get_def(lying.item.id).pile; }

bool can_join(const Lying& lying) {
    int64_t most = most_in(lying);
    return most > 1 && lying.item.n <= most;
}

bool has_loose_stacks(const std::vector<Lying>& items) {
    std::set<Id> not_full;
    for (const Lying& lying : items) {
        if (!can_join(lying)) {
            continue;
        }
        if (not_full.contains(lying.item.id)) {
            return true;
        }
        if (lying.item.n < most_in(lying)) {
            not_full.insert(lying.item.id);
        }
    }
    return false;
}

// Fills the stacks of each kind from the first on, and closes the gaps.
void join_stacks(std::vector<Bag::Move>& moves, const std::map<BagCell, Lying>& items) {
    std::map<Id, int64_t> left;
    for (const auto& [cell, lying] : items) {
        if (can_join(lying)) {
            left[lying.item.id] += lying.item.n;
        }
    }
    int next = 0;
    moves.clear();
    for (const auto& [cell, lying] : items) {
        int64_t n = lying.item.n;
        if (can_join(lying)) {
            int64_t& rest = left[lying.item.id];
            n = std::min(rest, most_in(lying));
            rest -= n;
        }
        // What doesn't stack may come with a count of 0.
        if (n > 0 || !can_join(lying)) {
            moves.push_back({lying.cell, BagCell::at_index(next++), n});
        }
    }
}

// Where everything lies after the moves. What came after they were planned keeps its cell, unless that was a goal: then
// only the server knows where it is, and it shows when the bag is told anew.
std::map<BagCell, Lying> moved(const std::vector<Lying>& items, const BagSort::Moves& moves) {
    std::map<int, int> ways(moves.begin(), moves.end());
    std::map<BagCell, Lying> places;
    for (const Lying& lying : items) {
        if (auto way = ways.find(lying.cell.index()); way != ways.end()) {
            places.insert_or_assign(BagCell::at_index(way->second), lying);
        } else {
            places.emplace(lying.cell, lying);
        }
    }
    return places;
}

// ---- commands

// Only cells have an x and a y of their own; where somebody walks is a list. One of the bag that is meant together with
// another place is called hx and hy, and a letter holds that of its thing. Game masters name squares of a map.
bool names_cell(const Value& command) {
    if (text(command, "c") == "gm") {
        return false;
    }
    return at(command, "x").is_number() || at(command, "hx").is_number() || at(at(command, "item"), "x").is_number();
}

}  // namespace

BagSort::BagSort(Dispatcher& dispatcher, Bag& bag, Notices& notices) : _bag(bag), _notices(notices) {
    dispatcher.on(_life, "invSortEnd", this, &BagSort::finish);
    dispatcher.on(_life, "invSortFail", [this](const Value&) {
        stop_waiting();
        _notices.say_sys("เรียงไอเทมไม่สำเร็จ — รอสักครู่แล้วลองใหม่");
    });
    // The whole bag is told anew.
    dispatcher.on(_life, "inven", [this](const Value&) { stop_waiting(); });
    net().ended.connect(_life, [this] { stop_waiting(); });
    net().holds_back = [this](const Value& command) { return holds_back(command); };
}

BagSort::~BagSort() { net().holds_back = nullptr; }

BagSort::Plan BagSort::plan() const {
    std::vector<Lying> items = _bag.in_order();
    std::ranges::sort(items, {}, sort_key);
    Plan plan{.pile = has_loose_stacks(items)};
    for (int i = 0; i < int(items.size()); ++i) {
        if (int from = items[size_t(i)].cell.index(); from != i) {
            plan.moves.emplace_back(from, i);
        }
    }
    return plan;
}

void BagSort::sort() {
    if (_moves) {
        return _notices.toast(SORTING);
    }
    if (_bag.inv.empty()) {
        return _notices.say_sys("ไม่มีไอเทมให้เรียง");
    }
    Plan wanted = plan();
    if (wanted.moves.empty() && !wanted.pile) {
        return _notices.say_sys("ไอเทมเรียงอยู่แล้ว");
    }
    List moves;
    for (auto [from, to] : wanted.moves) {
        moves.push_back({from, to});
    }
    net().send({{"c", "invSort"}, {"moves", std::move(moves)}, {"pile", wanted.pile}});
    _moves = std::move(wanted.moves);
    _waiting.start(wait_for_answer());
}

Task<> BagSort::wait_for_answer() {
    constexpr double USUAL = 0.7;  // by then it is done on most lines
    constexpr double PATIENCE = 6, PAUSE = 0.5;
    double sent = net().now_ms();
    co_await seconds(USUAL);
    _notices.toast(SORTING);
    co_await awake_seconds(PATIENCE - USUAL);
    while (!net().has_heard(sent)) {
        co_await awake_seconds(PAUSE);
    }
    _moves.reset();
    _notices.say_sys("เรียงไอเทมไม่สำเร็จ (เซิร์ฟเวอร์ไม่ตอบ)");
}

std::optional<BagSort::Moves> BagSort::stop_waiting() {
    _waiting.cut();
    return std::exchange(_moves, std::nullopt);
}

bool BagSort::holds_back(const Value& command) const {
    if (!_moves || !names_cell(command)) {
        return false;
    }
    if (Ui::main().player_acts()) {
        _notices.toast("กำลังจัดเรียงกระเป๋า รอสักครู่แล้วลองใหม่");
    }
    return true;
}

void BagSort::finish(const Value& m) {
    std::optional<Moves> planned = stop_waiting();
    if (!planned) {
        return;
    }
    std::map<BagCell, Lying> places = moved(_bag.in_order(), *planned);
    std::vector<Bag::Move> moves;
    moves.reserve(places.size());
    for (const auto& [cell, lying] : places) {
        moves.push_back({lying.cell, cell, lying.item.n});
    }
    if (truth(m, "pile")) {
        join_stacks(moves, places);
    }
    _bag.rearrange(moves);
    _notices.say_sys("เรียงไอเทมเสร็จแล้ว");
}

}  // namespace velkor
