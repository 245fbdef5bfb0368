// Cards for the pet that is out: another skin, which goes on at once, and another name.
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "looks/sizes.h"
#include "play/cards/card_orders.h"
#include "play/pets/pet_care.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

Task<> change_skin(GameHost& game, BagSpot skin) {
    constexpr char CALL_IT[] = "ต้องเรียกสัตว์เลี้ยงออกมาก่อน";
    auto& care = game.part<PetCare>();
    if (!care.pet()) {
        game.notices.toast(CALL_IT);
        co_return;
    }
    std::optional<BagSpot> pet = co_await care.choose_card("เปลี่ยนโฉมสัตว์เลี้ยงตัวไหน", CALL_IT);
    std::optional<BagCell> from = skin.cell(), to = pet ? pet->cell(BagSpot::Same::KIND) : std::nullopt;
    if (from && to) {
        Id kind = skin.item().id;
        game.part<CardOrders>().send(
            "petSkin", skin,
            {{"x", to->x}, {"y", to->y}, {"mid", kind.main}, {"sid", kind.sub}, {"hx", from->x}, {"hy", from->y}});
    }
}

const ItemUse SKIN{"petskin", change_skin};

// ---- its name, whose length counts in bytes

constexpr size_t SHORTEST = 4, LONGEST = 12;

bool is_right(const std::string& name) {
    return name.empty() || (name.size() >= SHORTEST && name.size() <= LONGEST && !contains(name, " "));
}

// Empty for one that the server may accept.
std::string_view problem_of(const std::string& name) {
    return name.empty()             ? "พิมพ์ชื่อก่อน"
           : contains(name, " ")    ? "ชื่อสัตว์เลี้ยงห้ามมีช่องว่าง"
           : name.size() < SHORTEST ? "ชื่อสั้นเกินไป (ภาษาอังกฤษอย่างน้อย 4 ตัว / ภาษาไทยอย่างน้อย 2 ตัว)"
           : name.size() > LONGEST  ? "ชื่อยาวเกินไป (ภาษาไทยได้ไม่เกินประมาณ 4 ตัวอักษร)"
                                    : "";
}

void add_name_field(Column& body, const std::shared_ptr<std::string>& name) {
    auto& row = body.add<Row>(10);
    auto& field = row.add<TextField>("ชื่อใหม่");
    field.name = "pet name";
    field.set_max_length(uint32_t(LONGEST));
    field.set_font_size(Sizes::TITLE);
    field.set_least_size({0, Sizes::BUTTON});
    field.set_share(1);
    auto& counter = row.add(UiKit::label("", Sizes::NOTE, UiKit::DIM));
    auto count = [name, &counter](const std::string& text) {
        *name = trimmed(text);
        counter.set_text(format("%d / %d", name->size(), LONGEST));
        counter.set_color(is_right(*name) ? UiKit::DIM : "#ff8a7a"_color);
    };
    count(*name);
    field.changed.connect(count);
}

void rename(GameHost& game, const BagSpot& card) {
    const Record* pet = game.part<PetCare>().pet();
    if (!pet) {
        return game.notices.toast("ต้องเรียกสัตว์เลี้ยงตัวที่จะเปลี่ยนชื่อออกมาก่อน");
    }
    auto name = std::make_shared<std::string>();
    auto build = [card, name, now = std::string(text(*pet, "name", "-"))](Column& body) {
        add_item_head(body, card.item(), "ชื่อปัจจุบัน: " + (now.empty() ? "-" : now));
        add_text(body, "ภาษาอังกฤษ/ตัวเลข 4–12 ตัว · ภาษาไทยได้ประมาณ 2–4 ตัวอักษร (สระและวรรณยุกต์นับด้วย) · ห้ามเว้นวรรค",
                 Sizes::LEAST, UiKit::DIM);
    };
    auto confirm = [&game, card, name, whose = integer(*pet, "guid")] {
        if (std::string_view problem = problem_of(*name); !problem.empty()) {
            game.notices.toast(std::string(problem));
            return true;
        }
        // Another one may have come out meanwhile.
        const Record* out = game.part<PetCare>().pet();
        if (out && integer(*out, "guid") == whose) {
            game.part<CardOrders>().use("petRename", card, {{"name", *name}});
        } else {
            game.notices.toast("ต้องเรียกสัตว์เลี้ยงตัวที่จะเปลี่ยนชื่อออกมาก่อน");
        }
        return false;
    };
    game.winl.dialog({.name = "rename pet",
                      .title = "🐾 เปลี่ยนชื่อสัตว์เลี้ยง",
                      .build = build,
                      .head = [name](Column& head) { add_name_field(head, name); },
                      .buttons = {{"เปลี่ยนชื่อ", confirm}}});
}

const ItemUse RENAME{"x44:petname", rename};

}  // namespace
}  // namespace velkor
