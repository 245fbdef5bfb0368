#include "play/villagers/bus_window.h"

#include "core/bag.h"
#include "core/bag_spot.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/errands.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<BusWindow> MADE;
const VillagerService SERVICE{6, [](GameHost& game, const Asked& asked) { game.part<BusWindow>().bus_open(asked); }};

constexpr float NEAR = 30;
constexpr char TICKET[] = "บัตรขึ้นรถเก๋ง";

bool is_far(const World& world, const Actor& stop) {
    return world.actors.player && flat(world.actors.player->position(), stop.position()) > NEAR;
}

}  // namespace

BusWindow::BusWindow(GameHost& game) : _game(game) {
    game.now.left.connect(_life, [this] { _game.winl.leave(*this); });
}

void BusWindow::bus_open(const Asked& asked) {
    constexpr char MAIN_ROUTE[] = "busmain.ini";
    const Record& routes = record(tables().record("data/bus.json"), "routes");
    const Value& named = at(routes, lower_case(text(asked.answer, "bus", MAIN_ROUTE)));
    _route.clear();
    for (const Value& station : as_list(named.is_array() ? named : at(routes, MAIN_ROUTE))) {
        _route.push_back({integer(station, "id"), std::string(text(station, "name")),
                          Id::from(List{at(station, "mid"), at(station, "sid")}), std::string(text(station, "map"))});
    }
    _stop = asked.villager.actor;
    _game.winl.open(*this);
}

std::vector<BagSpot> BusWindow::tickets() const {
    std::vector<BagSpot> for_buses, others;
    for (const Bag::Lying& lying : _game.bag.in_order()) {
        const Item& item = item_db().get_def(lying.item.id);
        if (item.type == Item::BUS_TICKET) {
            (contains(item.name, "รถประจำทาง") ? for_buses : others).emplace_back(_game.bag, lying.cell);
        }
    }
    for_buses.insert(for_buses.end(), others.begin(), others.end());
    return for_buses;
}

// ---- how it looks

GameWindow::Heading BusWindow::heading() const {
    int64_t count = 0;
    for (const BagSpot& ticket : tickets()) {
        count += std::max<int64_t>(1, ticket.item().n);
    }
    return {
        "รถประจำทาง", count > 0 ? format("ตั๋วรถ %d ใบ", count) : format("ไม่มีตั๋วรถ — ซื้อ \"%s\" ที่ร้านค้า (ETC)", TICKET), {}};
}

std::string BusWindow::name_of_map(const Station& first) const {
    bool is_known = _game.tables.map_for(first.map).is_object();
    return is_known || first.map_name.empty() ? _game.tables.map_name(first.map) : first.map_name;
}

void BusWindow::build(Column& body) {
    constexpr float LEAST_WIDTH = 96;
    Column& all = add_scroll_body(body);
    std::vector<std::pair<Id, WrappingRow*>> cards;
    for (const Station& station : _route) {
        auto card = std::ranges::find(cards, station.map, &std::pair<Id, WrappingRow*>::first);
        if (card == cards.end()) {
            cards.emplace_back(station.map, &add_card(all, name_of_map(station), "🚌").add<WrappingRow>(8.f));
            card = cards.end() - 1;
        }
        std::string label = station.name.empty() ? format("จุดที่ %d", station.id) : station.name;
        auto& button = card->second->add(UiKit::btn(
            std::move(label), [this, station] { board(station); }, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
        button.name = "station " + std::to_string(station.id);
        button.set_least_size({LEAST_WIDTH, Sizes::BUTTON});
    }
}

// ---- boarding

void BusWindow::say_no_ticket() { _game.notices.toast(format("ไม่มีตั๋วรถในกระเป๋า (ซื้อ \"%s\" ได้ที่ร้านค้า แท็บ ETC)", TICKET)); }

void BusWindow::board(const Station& station) {
    World* world = _game.now.shown();
    if (tickets().empty()) {
        say_no_ticket();
    } else if (world && _stop && is_far(*world, *_stop)) {
        walk_and_ride(station);
    } else {
        ride(station);
    }
}

// The window's button, which knows the station, goes with the window.
void BusWindow::walk_and_ride(const Station& station) {
    World& world = *_game.now.shown();
    _game.winl.close();
    _game.notices.toast("กำลังเดินไปที่ป้ายรถเมล์…");
    world.errands.go(*_stop, NEAR, [this, station](Actor&) { ride(station); }, [this] { say_too_far(); });
}

void BusWindow::say_too_far() { _game.notices.toast("เดินไปถึงป้ายรถเมล์ไม่ได้ ลองเดินเข้าไปใกล้ ๆ แล้วกดใหม่"); }

// The ticket may lie elsewhere by now, or be gone. A way that ends too early costs none.
void BusWindow::ride(const Station& station) {
    World* world = _game.now.shown();
    if (world && _stop && is_far(*world, *_stop)) {
        return say_too_far();
    }
    std::vector<BagSpot> all = tickets();
    if (all.empty()) {
        return say_no_ticket();
    }
    std::string said = format("กำลังขึ้นรถไป %s ... (ใช้ %s)", station.name, item_db().name_of(all.front().item().id));
    BagCell cell = *all.front().cell();
    Record command{{"c", "bus"}, {"x", cell.x}, {"y", cell.y}, {"npc", _stop ? _stop->id : 0}, {"station", station.id}};
    if (!spend(_game, all.front(), std::move(command), "busFb")) {
        return;
    }
    if (_game.winl.cur() == this) {
        _game.winl.close();
    }
    _game.notices.say_sys(said);
}

}  // namespace velkor
