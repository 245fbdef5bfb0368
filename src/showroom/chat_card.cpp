/*
 * Builds a chat that keeps its whole state in its widgets. Sample lines, typed lines and the
 * answers to pressed links all go through say(), which also limits the length of the log. say()
 * takes markup, so text that isn't markup has to be escaped by the caller.
 */
#include "showroom/chat_card.h"

#include "engine/base/text.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "showroom/style.h"

namespace showroom {

using namespace engine;

namespace {

constexpr size_t MOST_LINES = 200;

StyleBox log_box() {
    StyleBox box;
    box.fill = neutral::HOLLOW;
    box.radius = 8;
    box.margins = {10, 6, 10, 6};
    return box;
}

// The handler of a link holds a reference to the log, which therefore has to outlive its lines;
// they are its children.
void say(Column& log, const std::string& markup) {
    auto& line = log.add<RichLabel>(markup, 13.f);
    line.link_pressed.connect(
        [&log](const std::string& item) { say(log, "[color=#ffd76a]เปิดดู " + escape_markup(item) + "[/color]"); });
    // One call adds one line, so removing one is enough: the 201st pushes out the first.
    if (log.children().size() > MOST_LINES) {
        log.children().front()->free();
    }
}

}  // namespace

void build_chat_card(Control& into) {
    Column& chat = card(into, "💬 แชท");
    auto& frame = chat.add<Panel>(log_box());
    frame.set_share(1);
    auto& scroll = frame.add<ScrollArea>();
    scroll.set_least_size({0, 132});
    scroll.set_follows_end(true);
    auto& log = scroll.add<Column>(2);
    say(log, "[center][color=#7f8db4]— วันนี้ —[/color][/center]");
    say(log, "[color=#8ff0b0]ปุ๊กกี้: ใครไปหมู่บ้านน้ำใสบ้าง รอที่สะพานนะ[/color]");
    say(log,
        "[color=#eef2fb]ผู้กล้าเหนือ: ขาย [/color][url=ดาบเหล็กกล้า][b][color=#9fd0ff]<ดาบเหล็กกล้า +7>[/color]"
        "[/b][/url][color=#eef2fb] 1,250,000 สนใจทักได้เลย[/color]");
    say(log, "[color=#ff9fe0]กระซิบจาก มะลิ: พรุ่งนี้เจอกัน 🌙[/color]");

    auto& row = chat.add<Row>(6);
    auto& channel = row.add<DropDown>(std::vector<std::string>{"ทั่วไป", "ปาร์ตี้", "คลับ", "พันธมิตร", "พื้นที่", "ตะโกน"}, 0);
    channel.set_font_size(13);
    auto& field = row.add<TextField>("พิมพ์ข้อความ…");
    field.set_font_size(14);
    field.name = "chat";
    field.set_max_length(100);
    field.set_share(1);
    // The names captured here refer to widgets that the tree owns, not to locals that end with
    // this function.
    field.submitted.connect([&] {
        // Read before the field is emptied. Blanks alone clear the field but add no line.
        std::string text = trimmed(field.text());
        field.set_text("");
        if (!text.empty()) {
            say(log, format("[%s] ", channel.text()) + escape_markup(text));
        }
    });
}

}  // namespace showroom
