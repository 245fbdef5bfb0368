#include "play/pets/pet_cards.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "play/pets/pet_care.h"
#include "play/pets/pet_colors.h"
#include "play/pets/pet_name.h"
#include "service/replies.h"
#include "windows/choose_item.h"
#include "windows/game_deed.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"
#include "world/pets.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<PetCards> MADE;

using enum Answer::Way;

constexpr Answer STYLED[] = {{1, CHAT, "เปลี่ยนลวดลายสัตว์เลี้ยงแล้ว"}, {TOAST, "เปลี่ยนลวดลายไม่สำเร็จ (%d)"}};
constexpr Answer COLORED[] = {{2, CHAT, "เปลี่ยนสีสัตว์เลี้ยงแล้ว"}, {TOAST, "เปลี่ยนสีไม่สำเร็จ (%d)"}};
constexpr Answer TWO_SLOTS[] = {{1, CHAT, "สัตว์เลี้ยงใช้สกิลคู่ได้แล้ว"}, {TOAST, "ใช้บัตรสกิลคู่ไม่สำเร็จ (%d)"}};

constexpr Answer NEW_SKIN[] = {
    {0, TOAST, "เปลี่ยนโฉมสัตว์เลี้ยงไม่สำเร็จ"}, {1, TOAST, "ต้องเรียกสัตว์เลี้ยงตัวนี้ออกมาก่อน"}, {2, LINE, "เปลี่ยนโฉมสัตว์เลี้ยงแล้ว 🐾"},
    {3, LINE, "หมดเวลาเปลี่ยนโฉมสัตว์เลี้ยง"},  {TOAST, "เปลี่ยนโฉมสัตว์เลี้ยงไม่สำเร็จ (%d)"},
};

constexpr Answer RENAMED[] = {
    {0, TOAST, "เปลี่ยนชื่อไม่สำเร็จ"},
    {1, LINE, "เปลี่ยนชื่อสัตว์เลี้ยงแล้ว"},
    {2, TOAST, "ไม่พบบัตรเปลี่ยนชื่อ"},
    {3, TOAST, "บัตรนี้ใช้เปลี่ยนชื่อสัตว์เลี้ยงไม่ได้"},
    {4, TOAST, "ชื่อสั้นเกินไปหรือมีช่องว่าง"},
    {5, LINE, "เปลี่ยนชื่อสัตว์เลี้ยงแล้ว"},
    {6, TOAST, "ชื่อนี้ถูกใช้แล้ว ลองชื่ออื่น"},
    {7, TOAST, "ตัวอักษรไทยไม่ถูกต้อง (สระ/วรรณยุกต์วางผิดตำแหน่ง)"},
    {9, TOAST, "ชื่อนี้ใช้ไม่ได้ (คำต้องห้าม/อักขระพิเศษ)"},
    {TOAST, "เปลี่ยนชื่อไม่สำเร็จ (%d)"},
};

std::string_view missing(int type) {
    switch (type) {
        case Item::PET_TWO_SKILLS:
            return "ไม่มีบัตรสกิลคู่สัตว์เลี้ยงในกระเป๋า";
        case Item::PET_PATTERN:
            return "ไม่มีบัตรเปลี่ยนลวดลายสัตว์เลี้ยงในกระเป๋า";
        default:
            return "ไม่มีบัตรเปลี่ยนสีสัตว์เลี้ยงในกระเป๋า";
    }
}

}  // namespace

PetCards::PetCards(GameHost& game) : _game(game), _care(game.part<PetCare>()) {
    hear("petStyle", STYLED, {1});
    hear("petColor", COLORED, {2});
    hear("petDual", TWO_SLOTS, {1}, {{"maxSlot", 2}});
    hear("petSkin", NEW_SKIN, {2, 3});
    hear("petRename", RENAMED, {1, 5});
}

void PetCards::hear(const char* op, Answers answers, std::vector<int64_t> successes, Record change) {
    _game.replies.x44.on(_life, op, [=, this](const Value& m) {
        int64_t code = integer(m, "fb");
        say(_game.notices, answers, code);
        World* world = _game.now.shown();
        if (world && std::ranges::count(successes, code) > 0) {
            world->pets.change_look(with(as_record(m), change));
        }
    });
}

Task<> PetCards::decorate(int type) {
    if (!_care.is_out_or_say()) {
        co_return;
    }
    if (spots_of(_game.bag, type).empty()) {
        _game.notices.toast(std::string(missing(type)));
    } else if (type == Item::PET_TWO_SKILLS) {
        allow_two_skills();
    } else if (type == Item::PET_PATTERN) {
        co_await choose_pattern();
    } else if (std::optional<int> color = co_await choose_pet_color(_game, integer(*_care.pet(), "color", -1))) {
        co_await paint(*color);
    }
}

void PetCards::allow_two_skills() {
    if (PetCare::slots_of(*_care.pet()) > 1) {
        return _game.notices.toast("สัตว์เลี้ยงใช้สกิลคู่ได้อยู่แล้ว");
    }
    std::string_view name = text(*_care.pet(), "name");
    std::string title =
        format("ใช้บัตรสกิลคู่กับ %s? (ใช้สกิลได้พร้อมกัน 2 ช่อง)", name.empty() ? std::string_view("สัตว์เลี้ยง") : name);
    _game.winl.confirm(std::move(title),
                       {{"ใช้บัตร", [this] { start_flow(_game, use_one(Item::PET_TWO_SKILLS, "petDual")); }}});
}

Task<> PetCards::choose_pattern() {
    const Value& all = at(tables().record("data/petpart.json"), "sty");
    size_t count = list(all, std::to_string(integer(*_care.pet(), "type"))).size();
    if (count == 0) {
        _game.notices.toast("สัตว์เลี้ยงนี้เปลี่ยนลวดลายไม่ได้");
        co_return;
    }
    auto current = size_t(integer(*_care.pet(), "style"));
    std::vector<WinLayer::PickRow> rows;
    rows.reserve(count);
    for (size_t i = 0; i < count; ++i) {
        rows.push_back({format("แบบ %s%s", std::string(1, char('A' + i)), i == current ? " (ปัจจุบัน)" : "")});
    }
    std::optional<size_t> chosen = co_await _game.winl.pick("เลือกลวดลาย", std::move(rows));
    if (chosen && *chosen != current) {
        co_await use_one(Item::PET_PATTERN, "petStyle", {{"style", *chosen}});
    }
}

Task<> PetCards::paint(int color) {
    const Record* pet = _care.pet();
    if (pet && integer(*pet, "color", -1) == color) {
        _game.notices.toast("สัตว์เลี้ยงเป็นสีนี้อยู่แล้ว");
        co_return;
    }
    co_await use_one(Item::PET_PAINT, "petColor", {{"color", color}});
}

Task<> PetCards::change_skin(BagSpot card) {
    constexpr char CALL_IT[] = "ต้องเรียกสัตว์เลี้ยงออกมาก่อน";
    if (!_care.pet()) {
        _game.notices.toast(CALL_IT);
        co_return;
    }
    std::optional<BagSpot> pet = co_await _care.choose_card("เปลี่ยนโฉมสัตว์เลี้ยงตัวไหน", CALL_IT);
    std::optional<BagCell> from = card.cell(), to = pet ? pet->cell(BagSpot::Same::KIND) : std::nullopt;
    if (from && to) {
        Id kind = card.item().id;
        co_await use(
            card, "petSkin",
            {{"x", to->x}, {"y", to->y}, {"mid", kind.main}, {"sid", kind.sub}, {"hx", from->x}, {"hy", from->y}});
    }
}

Task<> PetCards::rename(BagSpot card) {
    constexpr char CALL_IT[] = "ต้องเรียกสัตว์เลี้ยงตัวที่จะเปลี่ยนชื่อออกมาก่อน";
    const Record* pet = _care.pet();
    if (!pet) {
        _game.notices.toast(CALL_IT);
        co_return;
    }
    int64_t whose = integer(*pet, "guid");
    std::optional<std::string> name = co_await choose_pet_name(_game, card, std::string(text(*pet, "name")));
    if (!name) {
        co_return;
    }
    // Another one may have come out meanwhile.
    pet = _care.pet();
    if (pet && integer(*pet, "guid") == whose) {
        co_await use(card, "petRename", {{"name", *name}});
    } else {
        _game.notices.toast(CALL_IT);
    }
}

// ---- commands

Task<> PetCards::use_one(int type, std::string op, Record more) {
    std::vector<BagSpot> cards = spots_of(_game.bag, type);
    if (cards.empty()) {
        co_return;
    }
    if (std::optional<BagSpot> card = co_await choose_if_several(_game, "เลือกบัตร", std::move(cards))) {
        co_await use(*card, std::move(op), std::move(more));
    }
}

Task<> PetCards::use(BagSpot card, std::string op, Record more) {
    std::optional<BagCell> cell = card.cell();
    if (!cell) {
        say_card_is_gone(_game);
        co_return;
    }
    Record command = with({{"c", "x44"}, {"op", op}, {"x", cell->x}, {"y", cell->y}}, more);
    co_await spend_and_hear(_game, card, std::move(command), "x44/" + op);
}

}  // namespace velkor
