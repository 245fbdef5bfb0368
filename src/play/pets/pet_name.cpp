#include "play/pets/pet_name.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "style/sizes.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

// In bytes.
constexpr size_t SHORTEST = 4, LONGEST = 12;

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
        bool is_right = name->empty() || problem_of(*name).empty();
        counter.set_color(is_right ? UiKit::DIM : "#ff8a7a"_color);
    };
    count(*name);
    field.changed.connect(count);
}

}  // namespace

Task<std::optional<std::string>> choose_pet_name(GameHost& game, BagSpot card, std::string current) {
    auto name = std::make_shared<std::string>();
    auto is_chosen = std::make_shared<bool>(false);
    auto build = [card, now = current.empty() ? "-" : std::move(current)](Column& body) {
        add_item_head(body, card.item(), "ชื่อปัจจุบัน: " + now);
        add_text(body, "ภาษาอังกฤษ/ตัวเลข 4–12 ตัว · ภาษาไทยได้ประมาณ 2–4 ตัวอักษร (สระและวรรณยุกต์นับด้วย) · ห้ามเว้นวรรค",
                 Sizes::LEAST, UiKit::DIM);
    };
    auto confirm = [&game, name, is_chosen] {
        std::string_view problem = problem_of(*name);
        *is_chosen = problem.empty();
        if (!*is_chosen) {
            game.notices.toast(std::string(problem));
        }
        return !*is_chosen;
    };
    Ref<Dialog> dialog = &game.winl.dialog({.name = "rename pet",
                                            .title = "🐾 เปลี่ยนชื่อสัตว์เลี้ยง",
                                            .build = build,
                                            .head = [name](Column& head) { add_name_field(head, name); },
                                            .buttons = {{"เปลี่ยนชื่อ", confirm}}});
    co_await until_gone(dialog);
    co_return *is_chosen ? std::optional(*name) : std::nullopt;
}

}  // namespace velkor
