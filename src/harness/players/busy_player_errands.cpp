// What the busy player does with all that it owns.
#include "core/bag.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/http_request.h"
#include "engine/ui/ui.h"
#include "harness/fresh_hand.h"
#include "harness/players/busy_player.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "items/item_grid.h"
#include "play/bag/locker.h"
#include "play/bag/parting.h"
#include "play/clubs/club.h"
#include "play/pets/pet_care.h"
#include "play/trade/trade.h"
#include "service/net.h"
#include "service/service.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

using Lying = Bag::Lying;

constexpr Id POTION{1, 18};

// Windows are built at the end of a frame.
Task<> tap_cell(std::string grid, int cell) {
    co_await frames(2);
    auto* found = dynamic_cast<ItemGrid*>(Ui::main().root().find(grid));
    if (found && cell >= 0 && cell < int(found->cells().size())) {
        found->tapped(cell);
        co_await frames(2);
    }
}

// Which cell of a grid holds the smallest pile that fits, when the grid shows the whole bag. -1 without one.
template <class Fits>
int smallest_in(const Bag& bag, Fits fits) {
    std::vector<Lying> items = bag.in_order();
    int smallest = -1;
    for (int i = 0; i < int(items.size()); ++i) {
        const OwnedItem& item = items[size_t(i)].item;
        if (fits(item) && (smallest < 0 || item.n < items[size_t(smallest)].item.n)) {
            smallest = i;
        }
    }
    return smallest;
}

// A pet is fed with its card in the bag, for as long as there is food.
bool is_spare(const OwnedItem& item) {
    int64_t type = item_db().get_def(item.id).type;
    return type != Item::PET_CARD && type != Item::PET_FOOD;
}

std::string described(const OwnedItem& item) { return item.id ? format("%s x%d", item.id.key(), item.n) : "nothing"; }

}  // namespace

// ---- the character

Task<> BusyPlayer::learn(World&) {
    FreshHand hand(_app);
    auto points = [this](const char* kind) { return integer(_app.own_character.me, kind); };
    if (int64_t before = points("statPoint"); before > 0) {
        _app.hud_actions.open("MENU_CHARACTER_BUTTON");
        co_await hand.press("POW +");
        co_await hand.press("ยืนยัน (1)");
        _feats["lessons"] += co_await until([=] { return points("statPoint") < before; });
    }
    _app.hud_actions.open("MENU_SKILL_BUTTON");
    co_await frames(2);
    int64_t before = points("skillPoint");
    if (std::string more = button_named("+ "); !more.empty()) {
        co_await hand.press(more);
        co_await hand.press("ยืนยันเพิ่มสกิล (1)");
        _feats["lessons"] += co_await until([=] { return points("skillPoint") < before; });
    }
}

// Takes the shirt off, and puts on one from the bag.
Task<> BusyPlayer::change_clothes(World&) {
    FreshHand hand(_app);
    auto shirt = [this] { return _app.own_character.worn()[Slot::TOP]; };
    if (shirt()) {
        co_await press("char");
        co_await hand.press("slot 1");
        co_await hand.press("ถอด");
        co_await until([shirt] { return !shirt(); });
    }
    auto is_shirt = [this](const OwnedItem& item) { return use_of(_app, item).slot == Slot::TOP; };
    int cell = -1;
    co_await until([&cell, this, is_shirt] { return (cell = smallest_in(_app.bag, is_shirt)) >= 0; }, 2);
    if (cell < 0) {
        co_return;
    }
    OwnedItem item = _app.bag.in_order()[size_t(cell)].item;
    _app.winl.close();
    _app.hud_actions.open("MENU_INVENTORY_BUTTON");
    co_await tap_cell("bag all", cell);
    co_await hand.press(format("%s %s", use_of(_app, item).label, item.id.key()));
    _feats["clothes"] += co_await until([shirt, item] { return shirt() == item.id; });
}

// Makes two piles of one, and puts everything in order again.
Task<> BusyPlayer::tidy_bag(World&) {
    FreshHand hand(_app);
    int pile = smallest_in(_app.bag, [](const OwnedItem& item) { return item.n > 1; });
    if (pile < 0) {
        co_return;
    }
    Id kind = _app.bag.in_order()[size_t(pile)].item.id;
    auto piles = [this, kind] {
        return std::ranges::count(_app.bag.in_order(), kind, [](const Lying& lying) { return lying.item.id; });
    };
    auto before = piles();
    _app.hud_actions.open("MENU_INVENTORY_BUTTON");
    co_await tap_cell("bag all", pile);
    co_await hand.press("แยกกอง " + kind.key());
    co_await hand.press("แยกกอง");
    _feats["splits"] += co_await until([=] { return piles() > before; });
    uint64_t sorts = _app.bag.sorts();
    co_await hand.press("sort");
    _feats["sorts"] += co_await until([this, sorts] { return _app.bag.sorts() > sorts; });
}

// ---- in the village

// Walks up to a villager of this sort, until he answers. From afar none is in sight.
Task<bool> BusyPlayer::talk_with(World& world, std::string kind) {
    constexpr double LONGEST_WAY = 40, PATIENCE = 3;
    auto talks = [this] { return _app.winl.is_open(); };
    for (int attempt = 0; attempt < 3 && !world.actors.dead(); ++attempt) {
        auto everybody = world.actors.crows.all();
        auto villager = std::ranges::find(everybody, kind, &Actor::cid);
        if (villager == everybody.end()) {
            co_await walk(world, SQUARE);
            continue;
        }
        world.talk.talk_npc(**villager);
        co_await frames(2);
        co_await until([&world, talks] { return talks() || world.movement.path().empty(); }, LONGEST_WAY);
        if (co_await until(talks, PATIENCE)) {
            co_return true;
        }
    }
    co_return false;
}

Task<> BusyPlayer::go_shopping(World& world) {
    FreshHand hand(_app);
    if (!co_await talk_with(world, "8,4")) {
        co_return;
    }
    int64_t before = _app.bag.money();
    auto money = [this] { return _app.bag.money(); };
    co_await hand.press("▸ ซื้อยา");
    co_await tap_cell("goods 0", 0);
    constexpr int64_t ENOUGH_FOR_FIVE = 100;
    co_await hand.press(format("buy %d of %s", before < ENOUGH_FOR_FIVE ? 1 : 5, POTION.key()));
    co_await hand.press("ซื้อ");
    _feats["purchases"] += co_await until([=] { return money() < before; });

    co_await hand.press("ขายของ");
    before = money();
    auto can_go = [](const OwnedItem& item) {
        return item_db().get_def(item.id).sell > 0 && item_db().sale_ok(item) && !is_dear(item) && is_spare(item);
    };
    co_await tap_cell("belongings", smallest_in(_app.bag, can_go));
    co_await hand.press(button_named("sell "));
    _feats["sales"] += co_await until([=] { return money() > before; });
}

// What lies there comes out, and something else goes in, with half of the money.
Task<> BusyPlayer::visit_locker(World& world) {
    FreshHand hand(_app);
    const auto& locker = _app.part<Locker>();
    if (!co_await talk_with(world, "8,10")) {
        co_return;
    }
    co_await hand.press("▸ เปิดล็อกเกอร์");
    // It still shows what lay there the last time.
    auto is_open = [this] { return _app.winl.cur() && _app.winl.cur()->name() == "locker"; };
    if (!co_await until([&locker, is_open] { return is_open() && locker.channel(0).has_come; })) {
        co_return;
    }
    size_t held = locker.channel(0).items.size();
    if (held > 0) {
        auto [cell, item] = *locker.channel(0).items.begin();
        co_await tap_cell("in locker 0", cell.index());
        if (item.n > 1) {
            co_await hand.press("ถอนเข้ากระเป๋า");
        }
        co_await until([&locker, held] { return locker.channel(0).items.size() < held; });
        co_await hand.press("ถอนเงิน");
        co_await hand.press(format("ทั้งหมด (%s)", with_commas(locker.money())));
        co_await hand.press("ตกลง");
        co_await until([&locker] { return locker.money() == 0; });
    }
    held = locker.channel(0).items.size();
    co_await tap_cell("locker bag", smallest_in(_app.bag, is_spare));
    bool is_in = co_await until([&locker, held] { return locker.channel(0).items.size() > held; });
    int64_t saved = locker.money();
    co_await hand.press("ฝากเงิน");
    co_await hand.press(format("ครึ่ง (%s)", with_commas(_app.bag.money() / 2)));
    co_await hand.press("ตกลง");
    _feats["savings"] += co_await until([&locker, saved] { return locker.money() > saved; }) && is_in;
}

// With whoever's menu is open.
Task<> BusyPlayer::trade() {
    constexpr double TIME_TO_LOOK = 2.5;
    FreshHand hand(_app);
    const auto& trade = _app.part<Trade>();
    co_await hand.press("ขอเทรด");
    if (!co_await until([&trade] { return trade.is_open(); })) {
        co_return;
    }
    co_await tap_cell("trade bag",
                      smallest_in(_app.bag, [](const OwnedItem& item) { return !is_dear(item) && is_spare(item); }));
    co_await until([&trade] { return !trade.mine().pieces.empty() && !trade.theirs().pieces.empty(); });
    co_await hand.press("ล็อก");
    co_await until([&trade] { return trade.mine().is_locked && trade.theirs().is_locked; });
    co_await seconds(TIME_TO_LOOK);
    co_await hand.press("ตกลงเทรด");
    if (!co_await until([&trade] { return !trade.is_open(); })) {
        FreshHand other_hand(_app);
        co_await other_hand.press("ยกเลิก");
    }
}

// ---- whether nothing got lost

Task<std::string> BusyPlayer::run_errands() {
    constexpr double LONGEST = 30;  // on a busy machine the server may be far behind
    HttpRequest request;
    co_await request.get(game_address("/practice/trouble?delay=0.3&who=" + net().user));
    for (const Deed& deed : {Deed{"forest", &BusyPlayer::go_through_gate}, Deed{"village", &BusyPlayer::meet_somebody},
                             Deed{"village", &BusyPlayer::go_shopping}, Deed{"village", &BusyPlayer::visit_locker},
                             Deed{"village", &BusyPlayer::craft}, Deed{"village", &BusyPlayer::sell_at_stall},
                             Deed{"village", &BusyPlayer::write_letter}, Deed{"", &BusyPlayer::feed_pet},
                             Deed{"", &BusyPlayer::change_clothes}, Deed{"", &BusyPlayer::tidy_bag}}) {
        co_await be_there();
        if (_app.now.shown()) {
            co_await live(deed);
        }
    }
    std::string differences = co_await compare_belongings();
    for (double end = now() + LONGEST; !differences.empty() && now() < end;) {
        co_await seconds(1);
        differences = co_await compare_belongings();
    }
    co_return differences;
}

Task<std::string> BusyPlayer::compare_belongings() {
    HttpRequest request;
    HttpAnswer answer = co_await request.get(game_address("/practice/belongings?who=" + net().user));
    std::optional<Value> told = answer.ok() ? parse_json(answer.body) : std::nullopt;
    if (!told) {
        co_return format("the server says nothing of them: %d", answer.status);
    }
    std::string differences;
    auto compare = [&](std::string_view what, int64_t here, int64_t there) {
        if (here != there) {
            differences += format("%s is %d, and should be %d; ", what, here, there);
        }
    };
    compare("money", _app.bag.money(), integer(*told, "money"));
    compare("money in the locker", _app.part<Locker>().money(), integer(*told, "saved"));
    compare("club", _app.part<Club>().id(), Club::real_id(integer(*told, "club")));
    std::map<BagCell, OwnedItem> left;
    for (const Value& item : list(*told, "bag")) {
        left[BagCell::from(item).value_or(BagCell())] = OwnedItem::from(item);
    }
    for (const Lying& lying : _app.bag.in_order()) {
        OwnedItem there = std::exchange(left[lying.cell], {});
        if (!lying.item.is_piece(there) || lying.item.n != there.n) {
            differences +=
                format("%s holds %s, and should hold %s; ", lying.cell.key(), described(lying.item), described(there));
        }
    }
    for (const auto& [cell, item] : left) {
        if (item.id) {
            differences += format("%s is empty, and should hold %s; ", cell.key(), described(item));
        }
    }
    co_return differences;
}

}  // namespace velkor
