#include "play/chat/chat_macros.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/files/json_files.h"
#include "engine/ui/text_field.h"
#include "hud/chat.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

namespace velkor {
namespace {

const MenuEntry MACRO{"MACRO", [](GameHost& game) { game.part<ChatMacros>().open(); }};

constexpr std::string_view FILE_NAME = "macro.json";
constexpr uint32_t LONGEST_LINE = 100;

// As the keys on a keyboard: 1 to 9, then 0.
size_t label_of(size_t place) { return (place + 1) % 10; }

}  // namespace

ChatMacros::ChatMacros(GameHost& game) : _game(game) {
    Value kept = read_json_file(user_files(), FILE_NAME);
    for (size_t place = 0; place < _lines.size(); ++place) {
        _lines[place] = text_cut(as_text(at(kept, place)), LONGEST_LINE);
    }
}

void ChatMacros::save() const { write_json_file(user_files(), FILE_NAME, List(_lines.begin(), _lines.end())); }

void ChatMacros::open() {
    auto build = [this](Column& body) {
        add_text(body, "ตั้งข้อความด่วน 10 ช่อง แตะ \"ส่ง\" เพื่อพิมพ์ในแชททันที (บันทึกในเครื่องนี้)", Sizes::NOTE, UiKit::DIM);
        for (size_t place = 0; place < _lines.size(); ++place) {
            add_row(body, place);
        }
    };
    _game.winl.dialog(
        {.name = "macros", .title = "💬 แชทมาโคร", .build = build, .buttons = {{"ปิด", {}, BoxKind::BTN}}});
}

void ChatMacros::add_row(Column& to, size_t place) {
    constexpr float LABEL_WIDTH = 14;
    auto& row = to.add<Row>(8);
    auto& label = row.add(UiKit::label(std::to_string(label_of(place)), Sizes::TEXT, UiKit::GOLD, true));
    label.set_least_size({LABEL_WIDTH, 0});
    label.set_fit(Fit::FILL, Fit::CENTRE);
    auto write = [this, place](const std::string& text) {
        _lines[place] = text;
        save();
    };
    auto& field = add_input(row, "ข้อความมาโคร", format("macro %d", place), _lines[place], LONGEST_LINE, write);
    field.set_least_size({0, Sizes::BUTTON});
    field.set_share(1);
    constexpr float WIDTH = 64;
    auto& button = row.add(UiKit::btn("ส่ง", [this, place] { send(place); }, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
    button.name = format("send macro %d", place);
    button.set_least_size({WIDTH, Sizes::BUTTON});
}

void ChatMacros::send(size_t place) {
    std::string line = trimmed(_lines[place]);
    if (line.empty()) {
        return _game.notices.toast(format("มาโคร %d ยังว่าง — ตั้งได้ที่เมนูแชทมาโคร", label_of(place)));
    }
    _game.chat.chat_send(line);
}

}  // namespace velkor
