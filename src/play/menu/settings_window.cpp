#include "play/menu/settings_window.h"

#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/render/graphics.h"
#include "hud/diagnostics.h"
#include "models/gfx.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace velkor {
namespace {

const WindowEntry<SettingsWindow> SETTINGS{"SETTINGS"};

constexpr std::array<const char*, Gfx::TIERS> ABOUT_TIERS{
    "ภาพเรียบ ประหยัดแบต · ระยะมองสั้น", "ท้องฟ้า + ปรับสี · ระยะมองกลาง",
    "ลบรอยหยัก 2x · แสงละเอียดรายพิกเซล · เรืองแสง · ต้นไม้/ฉากไกลขึ้น",
    "ลบรอยหยัก 4x · พื้นผิวคมสุด 16x · แสงเงาบนตัวละคร + เงาบนพื้น · มองไกลสุด (เครื่องแรง)"};

void add_note(Control& to, std::string text, Color color = UiKit::DIM) {
    add_text(to, std::move(text), Sizes::LEAST, color);
}

}  // namespace

void SettingsWindow::build(Column& body) {
    Column& list = add_scroll_body(body);
    add_graphics(add_card(list, "กราฟิก", "🖥️"));
    add_sound(add_card(list, "เสียง", "🔊"));
    add_display(add_card(list, "การแสดงผล", "✨"));
    add_toggle(add_card(list, "ดาวน์โหลด", "⬇"), "โหลดชุดตัวละครทั้งหมดล่วงหน้า", "prefetch",
               "ประมาณ 680 MB (แนะนำ Wi-Fi) · ปิด = โหลดเฉพาะชุดที่ตัวละครรอบตัวใส่อยู่ ประหยัดเน็ตมือถือ");
    add_note(add_card(list, "ข้อมูลแอป", "ℹ"), _game.diagnostics.fx_diag());
}

void SettingsWindow::add_graphics(Column& card) {
    auto tier = int(std::clamp<int64_t>(integer(_game.settings.stg, "gq"), 0, Gfx::TIERS - 1));
    add_choice(card, "คุณภาพกราฟิก", {Gfx::NAMES, Gfx::NAMES + Gfx::TIERS}, tier, [this](int chosen) {
        set(_game.settings.stg, "scale", Gfx::SCALE[chosen]);
        apply("gq", chosen);
        _game.winl.soon(*this);
    });
    add_note(card, ABOUT_TIERS[size_t(tier)]);
    add_note(card, recommendation(), UiKit::GOLD);
    add_options(card, "ความละเอียดภาพ 3D", "scale", {{"60%", 0.6}, {"70%", 0.7}, {"85%", 0.85}, {"100%", 1.0}});
    add_options(card, "จำกัดเฟรมเรต (ประหยัดแบต / ลดความร้อน)", "fps",
                {{"30", 30}, {"45", 45}, {"60", 60}, {"ไม่จำกัด", 0}});
    add_toggle(card, "ปรับคุณภาพอัตโนมัติ (โหมดลื่น)", "auto_q",
               "เฟรมเรตตกนาน ๆ: ลดกราฟิก/ความละเอียดชั่วคราวในรอบที่เล่นนี้ แล้วค่อยคืนเมื่อเครื่องว่าง (ค่าที่ตั้งไว้ไม่เปลี่ยน)");
    add_toggle(card, "แสดง FPS และข้อมูลระบบ", "fps_show");
}

std::string SettingsWindow::recommendation() const {
    std::string text = format("แนะนำสำหรับเครื่องนี้ (%s): \"%s\"", graphics_card(), Gfx::NAMES[Gfx::device_tier()]);
    int in_force = _game.settings.gq_eff();
    if (in_force < integer(_game.settings.stg, "gq")) {
        text += format(" · ตอนนี้ลดเป็น \"%s\" ชั่วคราวเพราะเฟรมเรตตก", Gfx::NAMES[in_force]);
    }
    return text;
}

void SettingsWindow::add_sound(Column& card) {
    add_volume(card, "เสียงเอฟเฟกต์", "sfx", false);
    add_volume(card, "เพลงพื้นหลัง", "bgm", true);
}

void SettingsWindow::add_display(Column& card) {
    std::vector<std::string> names;
    int current = 0;
    for (const Theme& theme : VkTheme::all()) {
        current = theme.id == VkTheme::t().id ? int(names.size()) : current;
        names.emplace_back(theme.name);
    }
    add_choice(card, "ธีมหน้าตา", names, current, [this](int chosen) {
        set(_game.settings.stg, "theme", Value(VkTheme::all()[size_t(chosen)].id));
        _game.settings.cfg_save();
        _game.settings.theme_apply();
    });
    add_options(card, "เอฟเฟกต์สกิล (ความหนาแน่น)", "fxd", {{"อัตโนมัติ", 0}, {"เต็ม", 1}, {"ปานกลาง", 2}, {"น้อย", 3}});
    add_note(card, "น้อย = อนุภาคน้อยลง เล่นพร้อมกันน้อยลง เอฟเฟกต์ไกล ๆ ไม่แสดง · ช่วยมากตอนฟาร์ม/คนเยอะ");
    add_toggle(card, "เอฟเฟกต์สกิลของผู้เล่นอื่น", "fx_others", "ปิดเพื่อให้ลื่นขึ้นในที่คนเยอะ");
    add_toggle(card, "เอฟเฟกต์สกิลของตัวเอง", "fxs",
               "ปิดแล้วไม่แสดงเอฟเฟกต์ตอนร่าย/โดนเป้าของสกิลที่เราใช้ (ท่าทาง ตัวเลขดาเมจยังแสดง) ช่วยให้ลื่นตอนฟาร์ม/เปิดบอท");
    add_toggle(card, "ตัวเลขดาเมจของผู้เล่นอื่น", "dmg_num");
    add_toggle(card, "ชื่อเหนือหัวผู้เล่นอื่น", "names");
    add_toggle(card, "สภาพอากาศ (ฝน หิมะ ใบไม้)", "weather");
    add_options(card, "ระยะแสดงตัวละคร/มอนสเตอร์", "dist", {{"ใกล้", 160}, {"ปกติ", 260}, {"ไกล", 360}, {"ไกลสุด", 480}});
    add_options(card, "ตัวละครที่ขยับท่าเต็ม (ใกล้สุด)", "full", {{"6", 6}, {"10", 10}, {"16", 16}, {"30", 30}});
    add_note(card, "คนที่ไกลกว่านี้ขยับท่าถี่น้อยลง · ยิ่งน้อยยิ่งลื่น (มือถือแนะนำ 10–16)");
    add_toggle(card, "ไอคอนอุปกรณ์ข้างชื่อผู้เล่น", "devv", "มือถือ / เบราว์เซอร์คอม / โปรแกรม PC");
    add_toggle(card, "ซ่อนอุปกรณ์ของฉันจากผู้อื่น", "devhide");
}

// ---- one setting

void SettingsWindow::apply(std::string_view key, const Value& value) {
    set(_game.settings.stg, key, value);
    _game.settings.cfg_save();
    _game.settings.cfg_apply();
}

// What was set elsewhere may lie between them, and numbers come back a little different: the nearest one shows as
// chosen.
void SettingsWindow::add_options(Control& to, std::string text, std::string_view key, std::vector<Option> options) {
    double now = real(_game.settings.stg, key);
    auto nearest = std::ranges::min_element(
        options, {}, [now](const Option& option) { return std::abs(as_real(option.value) - now); });
    int chosen = int(nearest - options.begin());
    std::vector<std::string> labels;
    labels.reserve(options.size());
    for (const Option& option : options) {
        labels.push_back(option.label);
    }
    add_choice(to, std::move(text), labels, chosen,
               [this, key, options](int index) { apply(key, options[size_t(index)].value); });
}

void SettingsWindow::add_toggle(Control& to, std::string text, std::string_view key, std::string about) {
    add_switch(
        to, std::move(text), truth(_game.settings.stg, key), [this, key](bool on) { apply(key, on); },
        std::move(about));
}

void SettingsWindow::add_volume(Control& to, std::string text, std::string_view key, bool has_off) {
    auto written = [has_off](double value) { return has_off && value <= 0 ? "ปิด" : format("%d%%", int(value)); };
    add_slider(to, std::move(text), {0, 100, 5}, double(integer(_game.settings.stg, key)), written,
               [this, key](double value) { apply(key, int64_t(value)); });
}

}  // namespace velkor
