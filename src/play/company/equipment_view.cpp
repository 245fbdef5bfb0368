#include "play/company/equipment_view.h"

#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "items/item_db.h"
#include "models/model_view.h"
#include "play/clubs/club_actions.h"
#include "play/clubs/club_talk.h"
#include "play/company/about_player.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <array>
#include <cmath>

namespace velkor {
namespace {

const GamePart<EquipmentView> MADE;
const MemberAction EQUIPMENT{MemberAction::EQUIPMENT, "อุปกรณ์", [](GameHost& game, const Value& member) {
                                 game.part<EquipmentView>().refer(std::string(text(member, "name")));
                             }};

struct Place {
    Slot slot;
    std::string_view name;
};
constexpr Place PLACES[] = {
    {Slot::HAT, "หมวก"},
    {Slot::TOP, "เสื้อ"},
    {Slot::BELT, "เข็มขัด"},
    {Slot::TROUSERS, "กางเกง"},
    {Slot::GLOVES, "ถุงมือ"},
    {Slot::SHOES, "รองเท้า"},
    {Slot::RIGHT_HAND, "อาวุธขวา"},
    {Slot::LEFT_HAND, "อาวุธซ้าย"},
    {Slot::SECOND_RIGHT_HAND, "อาวุธขวา (สำรอง)"},
    {Slot::SECOND_LEFT_HAND, "อาวุธซ้าย (สำรอง)"},
    {Slot::NECKLACE, "สร้อยคอ"},
    {Slot::BRACELET, "กำไล"},
    {Slot::RIGHT_RING, "แหวนขวา"},
    {Slot::LEFT_RING, "แหวนซ้าย"},
    {Slot::RIGHT_EARRING, "ต่างหูขวา"},
    {Slot::LEFT_EARRING, "ต่างหูซ้าย"},
    {Slot::RIGHT_CHARM, "เครื่องประดับขวา"},
    {Slot::LEFT_CHARM, "เครื่องประดับซ้าย"},
    {Slot::VEHICLE, "พาหนะ"},
};

constexpr double PATIENCE = 6;

bool is_worn_in_view(int64_t slot) {
    Slot place = slot_of(slot);
    return place != Slot::NONE && place != Slot::SECOND_RIGHT_HAND && place != Slot::SECOND_LEFT_HAND &&
           place != Slot::VEHICLE;
}

}  // namespace

EquipmentView::EquipmentView(GameHost& game) : _game(game) {
    game.replies.x43.on(_life, "referFb", this, &EquipmentView::take_refusal);
    game.replies.x43.on(_life, "referPuton", this, &EquipmentView::take_items);
    game.replies.x43.on(_life, "referInfo", this, &EquipmentView::take_info);
    game.players.deeds.push_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
        menu.push_back(
            {PlayerDeed::EQUIPMENT, "ดูอุปกรณ์", [this, name = player.name, gaea = player.gaea] { refer(name, gaea); }});
    });
    game.own_character.replaced.connect(_life, [this] {
        _name.clear();
        _before.clear();
        _items.clear();
        _info = nullptr;
    });
}

void EquipmentView::refer(const std::string& name, int64_t gaea) {
    constexpr double A_LITTLE_LATER = 0.5;
    if (name.empty()) {
        return;
    }
    if (!_name.empty()) {
        _before.insert(_name);
    }
    _before.erase(name);
    _name = name;
    _items.clear();
    _info = nullptr;
    _refusal = Refusal::NONE;
    _asked = now();
    send_x43("refer", {{"name", name}, {"gaea", gaea}});
    after(_life, PATIENCE + A_LITTLE_LATER, [this] {
        if (_info.is_null()) {
            redraw();
        }
    });
    if (_dialog) {
        return redraw();
    }
    constexpr float WIDTH = 640;
    _dialog = &_game.winl.dialog({.name = "equipment view",
                                  .title = "🛡 อุปกรณ์ตัวละคร",
                                  .build = [this](Column& body) { build(body); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}},
                                  .width = WIDTH});
}

// ---- what the server says

bool EquipmentView::is_for_it(const Value& m) const {
    std::string name(text(m, "name"));
    if (_name.empty()) {
        return false;
    }
    bool is_about_me = !name.empty() && name == _game.own_character.name();
    return name.empty() || name == _name || (!is_about_me && !_before.contains(name));
}

void EquipmentView::take_refusal(const Value& m) {
    if (is_for_it(m) && !at(m, "res").is_null()) {
        _refusal = Refusal(integer(m, "res"));
        redraw();
    }
}

void EquipmentView::take_items(const Value& m) {
    if (!is_for_it(m)) {
        return;
    }
    for (const Value& one : list(m, "list")) {
        if (OwnedItem item = OwnedItem::from(one); item.id) {
            _items[integer(one, "slot")] = {item.id, item.grade()};
        }
    }
    redraw();
}

void EquipmentView::take_info(const Value& m) {
    if (!is_for_it(m)) {
        return;
    }
    _info = keep(m);
    if (std::string_view name = text(m, "name"); !name.empty()) {
        _name = name;
    }
    redraw();
}

void EquipmentView::redraw() {
    if (_dialog) {
        _dialog->soon();
    }
}

// ---- how it looks

void EquipmentView::build(Column& body) {
    if (_refusal == Refusal::OFFLINE) {
        return add_nothing(body, _name + " ออฟไลน์อยู่");
    }
    if (_refusal == Refusal::HIDDEN) {
        return add_hero(body, format("🔒 %s ปิดการให้ผู้อื่นดูข้อมูล", _name));
    }
    if (_info.is_null()) {
        bool waits = now() - _asked <= PATIENCE;
        return add_nothing(body,
                           waits ? format("กำลังโหลดข้อมูล %s…", _name) : "ไม่ได้รับข้อมูล — ตัวละครอาจออฟไลน์หรือปิดการดูข้อมูล");
    }
    auto& row = body.add<Row>(12);
    auto& figure = row.add<ModelView>();
    figure.name = "figure of " + _name;
    figure.show_char(Look::from(look()));
    auto& texts = row.add<Column>(6);
    texts.set_share(1);
    add_strength(texts);
    add_items(body);
}

Value EquipmentView::look() const {
    Record worn, grades;
    for (const auto& [slot, item] : _items) {
        if (is_worn_in_view(slot)) {
            worn[std::to_string(slot)] = item.id.pair();
            grades[std::to_string(slot)] = item.g;
        }
    }
    return {{"cls", integer(_info, "cls", 1)}, {"hair", integer(_info, "hair")},
            {"face", integer(_info, "face")},  {"hairColor", integer(_info, "hairColor")},
            {"puton", std::move(worn)},        {"grade", std::move(grades)}};
}

void EquipmentView::add_strength(Column& to) {
    constexpr float LARGE = 18;
    constexpr std::array<std::array<std::string_view, 2>, 5> NUMBERS{
        {{"พลังโจมตี", "atk"}, {"พลังป้องกัน", "def"}, {"HP", "hp"}, {"MP", "mp"}, {"SP", "sp"}}};
    constexpr std::array STATS{"พลัง", "แข็งแรง", "จิต", "คล่องแคล่ว", "ปัญญา", "อดทน"};
    to.add(UiKit::label(_name, LARGE, {1, 1, 1}, true)).set_overflow(Overflow::ELLIPSIS);
    std::string_view title = text(_info, "title");
    add_text(to, about_player(_info) + (title.empty() ? "" : format(" · %s", title)), Sizes::SMALL);
    auto& grid = to.add<Grid>(3, 10, 4);
    for (const auto& [label, key] : NUMBERS) {
        grid.add(UiKit::label(format("%s  %s", label, with_commas(integer(_info, key))), Sizes::SMALL, UiKit::GOLD))
            .set_share(1);
    }
    std::string all;
    for (size_t i = 0; i < STATS.size(); ++i) {
        all += format("%s%s %d", i > 0 ? " · " : "", STATS[i], as_integer(at(list(_info, "stats"), i)));
    }
    auto percent = [this](std::string_view key) { return as_integer(std::round(real(_info, key) * 100)); };
    add_text(to, all + format(" · คริ %d%% · ความเร็ว %d%%", percent("crit"), percent("move")), Sizes::NOTE);
}

void EquipmentView::add_items(Column& to) {
    if (_items.empty()) {
        return add_nothing(to, "ไม่ได้สวมใส่อุปกรณ์");
    }
    auto& grid = to.add<Grid>(2, 6);
    auto add = [this, &grid](ItemCell item, std::string place) {
        item.cls = uint32_t(integer(_info, "cls", 1));
        std::string name(item_db().name_of(item.id));
        grid.add(item_btn(item, item.g != 0 ? name + format(" +%d", item.g) : name, std::move(place), false, [] {}));
    };
    for (const Place& place : PLACES) {
        if (auto found = _items.find(int64_t(place.slot)); found != _items.end()) {
            add(found->second, std::string(place.name));
        }
    }
    for (const auto& [slot, item] : _items) {
        if (slot_of(slot) == Slot::NONE) {
            add(item, format("ช่อง %d", slot));
        }
    }
}

}  // namespace velkor
