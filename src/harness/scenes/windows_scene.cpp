#include "app/app.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/gate_card.h"
#include "hud/hud_actions.h"
#include "style/vk_theme.h"
#include "windows/form.h"
#include "windows/item_card.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

// One of each control that windows are made of.
class FormWindow final : public GameWindow {
    std::string_view name() const override { return "form"; }
    Heading heading() const override { return {"หน้าต่างตัวอย่าง", "42 / 60", 1250300}; }
    void build(Column& body) override {
        add_tabs(body, {{"a", "ทั่วไป"}, {"b", "การล่า"}, {"c", "สัตว์เลี้ยง"}}, "b", [](auto&) {});
        Column& list = add_scroll_body(body);
        Column& card = add_card(list, "เสียงและภาพ", "🔊");
        add_switch(card, "แสดงชื่อผู้เล่นอื่น", true, [](bool) {}, "ชื่อที่อยู่ไกลจะถูกซ่อนไว้เพื่อความลื่น");
        add_switch(card, "ลดภาพอัตโนมัติ", false, [](bool) {});
        add_slider(card, "เสียงเพลง", {0, 100, 5}, 60, [](double n) { return format("%d%%", int(n)); }, [](double) {});
        add_line(card);
        add_choice(card, "ธีมสี", {"คลาสสิก", "กรมท่า", "ไพลิน"}, 1, [](int) {});
    }
};

void ask_many(App& app) {
    std::vector<Prompts::Choice> choices;
    for (const char* label : {"กระซิบ", "ชวนเข้าปาร์ตี้", "เพิ่มเพื่อน", "ขอเทรด", "ขอประลอง", "ดูอุปกรณ์", "ติดตาม", "บล็อก"}) {
        choices.push_back({label, [] {}});
    }
    app.winl.confirm("นักดาบผู้ยิ่งใหญ่ที่สุดแห่งหมู่บ้านลมทอง [b]ชื่อยาว[/b] Lv.50", std::move(choices));
}

}  // namespace

Task<> show_windows(App& app) {
    FormWindow form;
    for (const Theme& theme : VkTheme::all()) {
        set(app.settings.stg, "theme", Value(theme.id));
        app.settings.theme_apply();
        std::string end = "_" + std::string(theme.id);
        app.gate_card.show({{"id", 1}, {"dests", {{{"mid", 2}, {"sid", 0}}}}});
        co_await snap(app.program, "win_gate" + end);
        app.hud_actions.act("menu_sheet", nullptr);
        co_await snap(app.program, "win_menu" + end);
        app.winl.open(form);
        co_await snap(app.program, "win_form" + end);
        app.winl.num_ask("ฝากเงินเข้าล็อกเกอร์", 1234567, [](int64_t) {});
        co_await snap(app.program, "win_number" + end);
        app.winl.close();
        ask_many(app);
        co_await snap(app.program, "win_question" + end);
        app.winl.close();
        item_card(app, {.id = {0, 14}, .dmg = 7, .dis = {30, 3}}, "ปลาทอง");
        co_await snap(app.program, "win_card" + end);
        app.winl.close();
    }
}

}  // namespace velkor
