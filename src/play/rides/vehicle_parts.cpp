#include "play/rides/vehicle_parts.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "items/worn.h"
#include "play/trade/trade.h"
#include "service/net.h"
#include "service/replies.h"
#include "windows/item_actions.h"
#include "windows/kept_cell.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

using enum Answer::Way;

const GamePart<VehicleParts> MADE;
const ItemAction PUT{ItemAction::VEHICLE, "🏍 ใส่ให้ยานพาหนะ",
                     [](GameHost&, const OwnedItem& item) { return VehicleParts::place_of(item.id).has_value(); },
                     [](GameHost& game, const BagSpot& spot) { game.part<VehicleParts>().vpart_put(spot); }};

constexpr int FIRST_SUIT = 12;
constexpr Answer REFUSALS[] = {
    {0, TOAST, "ใส่ชิ้นส่วนไม่สำเร็จ — ต้องสวมยานพาหนะไว้ และยานพาหนะต้องโหลดข้อมูลแล้ว"},
    {2, TOAST, "ชนิดชิ้นส่วนไม่ตรงกับช่องของยานพาหนะ"},
    {3, TOAST, "ไอเทมนี้ไม่ใช่ชิ้นส่วนยานพาหนะ"},
    {TOAST, "ใส่ชิ้นส่วนไม่สำเร็จ (%d)"},
};

const List& facts(std::string_view group, Id item) {
    return list(record(tables().record("data/vehparts.json"), group), item.key());
}

std::string name_of_type(const Value& type) {
    constexpr std::array<const char*, 4> VTYPE{"โฮเวอร์บอร์ด", "มอเตอร์ไซค์", "รถยนต์", "รถลาก"};
    return VTYPE[size_t(std::clamp<int64_t>(as_integer(type), 0, VTYPE.size() - 1))];
}

std::string name_of_item(Id item) { return std::string(item_db().name_of(item)); }

}  // namespace

VehicleParts::VehicleParts(GameHost& game) : _game(game) {
    game.dispatcher.watch(_life, "vehicleInfo", this, &VehicleParts::take_info);
    game.dispatcher.on(_life, "vehicleUnget", this, &VehicleParts::take_off);
    game.replies.x44.on(_life, "vehPartBrd", this, &VehicleParts::take_part);
    game.replies.x44.on(_life, "vehPartDel", this, &VehicleParts::expire);
    game.replies.x44.on(_life, "vehPart", this, &VehicleParts::take_answer);
    game.own_character.replaced.connect(_life, [this] { _parts.clear(); });
    net().ended.connect(_life, [this] {
        _pending.reset();
        _asking.cut();
    });
    game.now.created.connect(_life, [this](World& world) {
        world.host.veh_acc = [this](const Actor& rider) -> const Record& {
            auto found = _parts.find(rider.own ? OWN : rider.id);
            return found == _parts.end() ? as_record(nullptr) : found->second;
        };
    });
}

// ---- what fits

std::optional<int> VehicleParts::place_of(Id item) {
    const Item& known = item_db().get_def(item);
    int place = known.suit - FIRST_SUIT;
    bool is_part = known && known.type == Item::GEAR && place >= 0 && place < int(VPART.size());
    return is_part ? std::optional(place) : std::nullopt;
}

Id VehicleParts::worn_vehicle() const { return _game.own_character.worn()[Slot::VEHICLE]; }

void VehicleParts::announce() const {
    if (Id vehicle = worn_vehicle()) {
        net().send({{"c", "getVehicle"}, {"mid", vehicle.main}, {"sid", vehicle.sub}});
    }
}

std::string VehicleParts::type_name(Id vehicle) {
    const List& known = facts("veh", vehicle);
    return known.empty() ? "" : name_of_type(known[0]);
}

bool VehicleParts::takes_parts(Id vehicle) { return !as_truth(at(facts("veh", vehicle), 2)); }

Id VehicleParts::part_at(int place) const {
    auto own = _parts.find(OWN);
    return own == _parts.end() ? Id() : Id::from(at(own->second, std::to_string(place)));
}

std::string VehicleParts::vpart_why(Id part) const {
    const Item& item = item_db().get_def(part);
    const Record& me = _game.own_character.me;
    Id vehicle = worn_vehicle();
    if (!place_of(part)) {
        return "ไอเทมนี้ไม่ใช่ชิ้นส่วนยานพาหนะ";
    }
    if (_game.part<Trade>().is_open()) {
        return "ใส่ชิ้นส่วนระหว่างแลกเปลี่ยนไอเทมไม่ได้";
    }
    if (!vehicle) {
        return "ต้องสวมยานพาหนะที่ช่องยานพาหนะก่อน แล้วจึงใส่ชิ้นส่วน";
    }
    if (!takes_parts(vehicle)) {
        return format("%s ใส่ชิ้นส่วนไม่ได้ (ใส่ได้เฉพาะมอเตอร์ไซค์บางรุ่นและโฮเวอร์บอร์ดบางรุ่น)", name_of_item(vehicle));
    }
    const List &for_type = facts("part", part), &type = facts("veh", vehicle);
    if (!for_type.empty() && !type.empty() && as_integer(for_type[0]) != as_integer(type[0])) {
        return format("ชิ้นส่วนนี้ใช้กับ%s — ใส่กับ %s (%s) ไม่ได้", name_of_type(for_type[0]), name_of_item(vehicle),
                      name_of_type(type[0]));
    }
    if (integer(me, "level", 1) < item.level) {
        return format("ต้องมีเลเวล %d ขึ้นไป", item.level);
    }
    return item.fits(uint32_t(integer(me, "cls"))) ? "" : "อาชีพของคุณใช้ชิ้นส่วนนี้ไม่ได้";
}

// ---- putting in and taking out

void VehicleParts::vpart_put(const BagSpot& spot) {
    if (!spot || !may_move(_game, spot)) {
        return;
    }
    Id part = spot.item().id;
    if (std::string why = vpart_why(part); !why.empty()) {
        _game.notices.toast(why);
        return;
    }
    if (waits_for_last()) {
        return;
    }
    _asking.start(put(spot, {part, *place_of(part)}));
}

bool VehicleParts::waits_for_last() const {
    if (_pending) {
        _game.notices.toast("รอให้ชิ้นส่วนก่อนหน้าเสร็จก่อน");
    }
    return _pending.has_value();
}

Task<> VehicleParts::put(BagSpot spot, Pending what) {
    constexpr double TO_GET_READY = 0.5;
    _pending = what;
    announce();
    co_await seconds(TO_GET_READY);
    std::optional<BagCell> cell = spot.cell();
    if (!cell) {
        _pending.reset();
        co_return;
    }
    net().send({{"c", "x44"},
                {"op", part_at(what.place) ? "vehSlotIn" : "vehSlotTo"},
                {"suit", what.place + FIRST_SUIT},
                {"x", cell->x},
                {"y", cell->y}});
    co_await wait_for_answer(
        format("ใส่ %s ไม่สำเร็จ — เซิร์ฟเวอร์ไม่รับ (ลองขึ้น/ลงรถ 1 ครั้งแล้วลองใหม่)", name_of_item(what.part)));
}

void VehicleParts::vpart_off(int place) {
    Id part = part_at(place);
    if (!part || waits_for_last()) {
        return;
    }
    if (_game.part<Trade>().is_open()) {
        _game.notices.toast("ถอดชิ้นส่วนระหว่างแลกเปลี่ยนไอเทมไม่ได้");
        return;
    }
    _pending = {part, place};
    net().send({{"c", "x44"}, {"op", "vehSlotRm"}, {"suit", place + FIRST_SUIT}});
    _asking.start(wait_for_answer("ถอดชิ้นส่วนไม่สำเร็จ — ลองใหม่อีกครั้ง"));
}

// An answer ends it.
Task<> VehicleParts::wait_for_answer(std::string otherwise) {
    constexpr double PATIENCE = 4;
    co_await seconds(PATIENCE);
    _pending.reset();
    _game.notices.toast(otherwise);
}

void VehicleParts::take_answer(const Value& m) {
    constexpr int64_t DONE = 1;
    bool removed = text(m, "op") == "rm";
    int64_t answer = integer(m, "fb"), suit = integer(m, "suit");
    if (!_pending && !removed && answer != DONE) {
        return;
    }
    Pending asked = _pending.value_or(Pending{{}, -1});
    _pending.reset();
    _asking.cut();
    int64_t place = suit >= FIRST_SUIT ? suit - FIRST_SUIT : asked.place;
    const char* where = VPART[size_t(std::clamp<int64_t>(place, 0, VPART.size() - 1))];
    if (removed) {
        Id old = part_at(int(place));
        set_part(OWN, place, {});
        _game.notices.sys_line(format("ถอด%s %s ใส่กระเป๋าแล้ว", where, name_of_item(old ? old : asked.part)));
    } else if (answer == DONE) {
        Id told = Id::from(at(m, "id")), part = told ? told : asked.part;
        if (part) {
            set_part(OWN, place, part);
        }
        _game.notices.sys_line(format("ใส่%s %s ให้ยานพาหนะแล้ว", where, name_of_item(part)));
    } else {
        say(_game.notices, REFUSALS, answer);
    }
}

// ---- what the server says of anybody's

void VehicleParts::take_info(const Value& m) {
    if (!at(m, "acc").is_array() || at(m, "idx").is_null()) {
        return;
    }
    int64_t rider = truth(m, "self") ? OWN : integer(m, "gaea"), place = integer(m, "idx");
    set_part(rider, place, place == 0 ? Id() : Id::from(at(m, "acc")));
    mount_anew(rider);
}

void VehicleParts::take_part(const Value& m) {
    set_part(integer(m, "gaea"), integer(m, "suit") - FIRST_SUIT, Id::from(at(m, "id")));
}

void VehicleParts::expire(const Value& m) {
    int64_t rider = integer(m, "gaea"), place = integer(m, "idx");
    Id old = rider == OWN ? part_at(int(place)) : Id();
    set_part(rider, place, {});
    if (old) {
        _game.notices.sys_line(format("ชิ้นส่วนยานพาหนะ %s หมดอายุแล้ว", name_of_item(old)));
    }
}

void VehicleParts::take_off(const Value& m) {
    World* world = _game.now.world.get();
    if (!world) {
        return;
    }
    int64_t rider = truth(m, "self") ? OWN : integer(m, "gaea");
    if (Actor* actor = actor_of(rider); actor && actor->riding) {
        world->actors.ride(*actor, false);
        world->movement.update_speed();
    }
    _parts.erase(rider);
}

void VehicleParts::set_part(int64_t rider, int64_t place, Id part) {
    if (place < 0 || place >= int64_t(VPART.size())) {
        return;
    }
    std::string key = std::to_string(place);
    if (part) {
        set(_parts[rider], key, part.pair());
    } else {
        remove(_parts[rider], key);
    }
}

Actor* VehicleParts::actor_of(int64_t rider) const {
    World* world = _game.now.world.get();
    return !world ? nullptr : rider == OWN ? world->actors.player.get() : world->actors.pcs.find(rider);
}

void VehicleParts::mount_anew(int64_t rider) {
    if (Actor* actor = actor_of(rider); actor && actor->riding) {
        for (bool rides : {false, true}) {
            actor->riding = rides;
            _game.now.world->looks.show_ride(*actor);
        }
    }
}

}  // namespace velkor
