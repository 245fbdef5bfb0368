#include "hud/chat_sheet.h"

#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/text/rich.h"
#include "engine/tree/tree.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "hud/typed_line.h"
#include "style/fit_text.h"
#include "style/ui_kit.h"

#include <algorithm>
#include <array>
#include <utility>

namespace velkor {
namespace {

struct ChatKind {
    std::string_view key;
    const char* tab;  // none for what has no tab of its own
    Color color;
};
constexpr std::array<ChatKind, 5> KINDS{{{"all", "ทั้งหมด", "#eef2fb"_color},
                                         {"party", "ปาร์ตี้", "#8ff0b0"_color},
                                         {"club", "คลับ", "#9fd0ff"_color},
                                         {"whisper", "กระซิบ", "#ff9fe0"_color},
                                         {"sys", "ระบบ", "#ffd76a"_color}}};

struct Channel {
    const char* title;
    const char* prefix;
    std::string_view tab;  // that chooses it
};
constexpr std::array<Channel, 7> CHANNELS{{{"ทั่วไป", "", ""},
                                           {"ปาร์ตี้", "/p ", "party"},
                                           {"คลับ", "/c ", "club"},
                                           {"พันธมิตร", "/u ", ""},
                                           {"พื้นที่", "/1 ", ""},
                                           {"ตะโกน", "/y ", ""},
                                           {"กระซิบ", "/r ", "whisper"}}};

// The first one for a tab without a channel of its own.
size_t channel_of(std::string_view tab) {
    auto found = std::ranges::find(CHANNELS, tab, &Channel::tab);
    return found == CHANNELS.end() ? 0 : size_t(found - CHANNELS.begin());
}

// It says by itself who shall hear it.
bool names_its_listeners(std::string_view written) {
    return written.starts_with('/') || read_typed_line(written).type == ChatType::WHISPER;
}

constexpr const char* NOTHING = "nothing_said";  // stands there until there is a line

constexpr Color HOLLOW = "#141414"_color, EDGE = "#0e0e0e"_color;

SharedLook<FieldLook> field_look() {
    FieldLook look;
    look.normal.fill = VkTheme::map(HOLLOW);
    look.normal.set_border(VkTheme::map(EDGE), 1);
    look.normal.radius = 2;
    look.normal.margins = {8, 5, 8, 5};
    look.focused = look.normal;
    look.focused.set_border(UiKit::GOLD2, 1);
    look.text.paint.color = UiKit::INK;
    look.placeholder = UiKit::DIM;
    look.caret = UiKit::GOLD;
    return look;
}

SharedLook<ButtonLook> channel_look(Color ink) {
    StyleBox box{.margins = {7, 5, 5, 5}};
    box.fill = VkTheme::map("#3a3a3a"_color);
    box.set_border(VkTheme::map(EDGE), 1);
    box.radius = 3;
    return ButtonLook(box, ink);
}

}  // namespace

Color color_of_chat(std::string_view kind) {
    auto found = std::ranges::find(KINDS, kind, &ChatKind::key);
    return found == KINDS.end() ? KINDS[0].color : found->color;
}

ChatSheet::ChatSheet(HudFrame& frame, ChatLog& log) : HudPart(frame, "chat"), _log(log) {
    hide();
    set_updating(true);
    log.added.connect(life, [this] { take_last_line(); });
    log.cleared.connect(life, [this] { forget(); });
}

void ChatSheet::open() {
    if (is_open()) {
        return;
    }
    show();
    if (!_input) {
        build_anew();
        return _input->set_text(_left);
    }
    show_lines();
    _scroll->scroll_to_end();
}

void ChatSheet::close() {
    _left = written();
    if (_left.empty() && _usual) {
        _channel = *std::exchange(_usual, std::nullopt);
        show_listener();
    }
    _is_chosen = false;
    if (_input) {
        _input->release_focus();
    }
    hide();
}

void ChatSheet::build() {
    float width = std::min(440.f, frame().css.x * 0.64f), height = frame().css.y;
    stand({0, 0, width, height});
    if (!is_open()) {
        return;
    }
    PcBox& sheet = add_box(*this, {0, 0, width, height}, BoxKind::BG2);
    sheet.set_pointer_mode(PointerMode::STOP);
    Control& room = add_room(sheet);
    add_header(room, width);
    add_writing_line(room, width);
    add_log(room);
    show_lines();
}

void ChatSheet::add_header(Control& sheet, float width) {
    Control& header = add_room(add_box(sheet, {0, 0, width, 40}, BoxKind::HD, 2));
    add_text(header, {8, 6, 60, 30}, "💬 แชท", 13, {});

    auto& tabs = header.add<Row>(4);
    tabs.set_rect({70, 9, width - 42 - 70, 24});
    for (const ChatKind& kind : KINDS) {
        auto& tab = tabs.add(UiKit::btn(kind.tab, kind.key == _tab ? BoxKind::ON : BoxKind::BTN, 12, 24));
        tab.set_overflow(Overflow::ELLIPSIS);
        tab.set_share(16 + 8.5f * float(text_length(kind.tab)));
        tab.pressed.connect(life, [this, key = kind.key] { frame().act("chat_tab", Value(key)); });
    }
    auto& close = header.add(UiKit::btn("✕", BoxKind::BTN, 14, 30));
    close.set_rect({width - 38, 5, 30, 30});
    close.pressed.connect(life, [this] { frame().act("chat_close", {}); });
}

// An answer goes to somebody, and he is named there.
std::vector<std::string> ChatSheet::channels() const {
    std::vector<std::string> titles;
    titles.reserve(CHANNELS.size());
    for (const Channel& channel : CHANNELS) {
        bool answers = channel.tab == "whisper" && !_answered.with.empty();
        titles.push_back(answers ? "ถึง " + _answered.with : channel.title);
    }
    if (!_answered.with.empty() && !_latest.from.empty() && _latest.from != _answered.with) {
        titles.push_back("ถึง " + _latest.from);  // who has whispered meanwhile
    }
    return titles;
}

void ChatSheet::add_writing_line(Control& sheet, float width) {
    _to = &sheet.add<DropDown>(channels(), int(_channel));
    _to->set_look(channel_look(UiKit::INK));
    _to->set_font_size(13);
    _to->set_overflow(Overflow::ELLIPSIS);
    _to->set_rect({8, 42, 84, 34});
    _to->chosen.connect(life, [this](int channel) {
        if (size_t(channel) >= CHANNELS.size()) {
            talk_with(_latest.from);
        } else {
            _channel = size_t(channel);
            _usual.reset();
            show_listener();
        }
    });

    _input = &sheet.add<TextField>("พิมพ์ข้อความ…");
    _input->name = "chat_line";
    _input->set_look(field_look());
    _input->set_font_size(14);
    _input->set_max_length(100);
    bool with_macros = frame().can("menu", "MACRO");
    _input->set_rect({97, 42, width - (with_macros ? 205 : 161), 34});
    place_input();
    _input->submitted.connect(life, [this] { send(); });
    _input->changed.connect(life, [this](const std::string&) { choose_listener(); });

    if (with_macros) {
        auto& macros = sheet.add(UiKit::btn("⚡", BoxKind::BTN, 15, 34));
        macros.set_rect({width - 104, 42, 40, 34});
        macros.pressed.connect(life, [this] { frame().act("menu", "MACRO"); });
    }
    auto& send = sheet.add(UiKit::btn("ส่ง", BoxKind::MAIN, 13, 34));
    send.set_rect({width - 60, 42, 52, 34});
    send.pressed.connect(life, [this] { frame().act("chat_send", {}); });
    defer(life, [this] { show_listener(); });  // what stood in the last one is taken over by then
}

void ChatSheet::place_input() {
    constexpr float GAP = 5;
    Rect place = _input->rect();
    float left = _to->rect().x + std::max(84.f, _to->least_width()) + GAP;
    _input->set_rect({left, place.y, place.right() - left, place.h});
}

void ChatSheet::update(double) {
    if (is_open() && _log_box) {
        _log_box->set_rect(log_rect());
    }
}

Rect ChatSheet::log_rect() const {
    constexpr float MARGIN = 8, BELOW_LINE = 82;
    float covered = Device::main().keyboard_height() / frame().k;
    return {MARGIN, BELOW_LINE, size().x - 2 * MARGIN, std::max(0.f, size().y - covered - MARGIN - BELOW_LINE)};
}

void ChatSheet::add_log(Control& sheet) {
    StyleBox style;
    style.fill = VkTheme::map("#2c2c2c"_color);
    style.set_border(VkTheme::map("#0e0e0e"_color), 1);
    style.radius = 3;
    style.margins = {8, 6, 4, 6};
    auto& panel = sheet.add<Panel>(style);
    panel.set_rect(log_rect());
    _log_box = &panel;
    auto& scroll = panel.add<ScrollArea>();
    scroll.name = "chat_log";
    scroll.set_follows_end(true);
    scroll.scroll_to_end();  // wherever the last one stood
    _scroll = &scroll;
    constexpr float BAR = 6;  // it lies over what scrolls
    _rows = &scroll.add<Padding>(0.f, 0.f, BAR, 0.f).add<Column>();
}

void ChatSheet::show_tab(std::string_view tab) {
    size_t channel = channel_of(tab);
    // One that the player chose by hand stays for tabs that show everybody.
    if (channel > 0 || _channel == channel_of(_tab)) {
        _channel = channel;
    }
    _tab = tab;
    if (is_open()) {
        build_anew();
    }
}

void ChatSheet::show_whispers() {
    if (_tab != "all" && _tab != "whisper") {
        show_tab("whisper");
    }
}

void ChatSheet::whispered(std::string_view name) {
    _latest.from = name;
    if (!_is_chosen || _latest.with.empty()) {
        _latest.with = name;
    }
    choose_listener();
}

// The first one counts at once: nobody else can be meant by what is written already.
void ChatSheet::choose_listener() {
    bool is_begun = !written().empty();
    if (!is_begun || _answered.from.empty()) {
        _answered.from = _latest.from;
    }
    if (!is_begun || _answered.with.empty()) {
        _answered.with = _latest.with;
    }
    show_listener();
}

void ChatSheet::answer(std::string_view name) {
    _usual = _usual.value_or(_channel);
    open();
    show_whispers();
    talk_with(std::string(name));
}

void ChatSheet::talk_with(const std::string& name) {
    _channel = channel_of("whisper");
    _latest.with = _answered.with = name;
    _is_chosen = true;
    show_listener();
}

void ChatSheet::show_listener() {
    if (!_to) {
        return;
    }
    if (_to->entries() != channels()) {
        _to->set_entries(channels(), int(_channel));
        place_input();
    }
    std::string line = written(), prefix = names_its_listeners(line) ? "" : CHANNELS[_channel].prefix;
    TypedLine typed = read_typed_line(prefix + line);
    bool is_as_chosen = prefix == CHANNELS[_channel].prefix && typed.type == read_typed_line(prefix).type;
    const std::string& name = typed.is_reply ? _answered.from : typed.to;
    _to->set_placeholder(!name.empty()                  ? "ถึง " + name
                         : typed.type == ChatType::NEAR ? CHANNELS[0].title
                                                        : trimmed(look_of(typed.type).tag));
    _to->select(is_as_chosen ? int(_channel) : -1);
    _to->set_look(channel_look(color_of_chat(look_of(typed.type).kind)));
}

bool ChatSheet::shows(const ChatLine& line) const { return _tab == "all" || line.kind == _tab; }

void ChatSheet::show_lines() {
    _rows->free_children();
    for (const ChatLine& line : _log.lines()) {
        if (shows(line)) {
            add_line(line);
        }
    }
    if (_rows->children().empty()) {
        _rows->add<RichLabel>("[center][color=#7f8db4]ยังไม่มีข้อความ[/color][/center]", 13.f).name = NOTHING;
    }
}

void ChatSheet::add_line(const ChatLine& line) {
    Color color = color_of_chat(line.kind);
    bool linked = !line.links.empty() && link_fmt;
    auto& row = _rows->add<RichLabel>(linked ? link_fmt(line, color) : escape_markup(line.text), 13.f);
    row.set_color(color);
    row.link_pressed.connect(life, [this](const std::string& meta) { frame().act("chat_link", Value(meta)); });
}

void ChatSheet::take_last_line() {
    if (!is_open() || !_rows || !shows(_log.lines().back())) {
        return;
    }
    Node& first = *_rows->children().front();
    if (first.name == NOTHING || _rows->children().size() >= ChatLog::MOST_LINES) {
        first.free();
    }
    add_line(_log.lines().back());
}

// Whoever plays now has written nothing yet.
void ChatSheet::forget() {
    close();
    _channel = 0;
    _usual.reset();
    _tab = "all";
    _left.clear();
    _latest = _answered = {};
    if (_input) {
        _input->set_text("");
    }
    build_anew();
}

void ChatSheet::send() {
    if (!_input) {
        return;
    }
    std::string written = trimmed(_input->text());
    if (written.empty()) {
        _input->set_text("");
        return choose_listener();
    }
    // Nothing stands behind "@ฝน " yet: without its blank it would be told to everybody.
    if (written.starts_with('@') && !contains(written, " ") && _input->text().ends_with(' ')) {
        written += ' ';
    }
    bool is_named = names_its_listeners(written);
    std::string line = (is_named ? "" : CHANNELS[_channel].prefix) + written;
    const std::string& listener = is_named ? _answered.from : _answered.with;
    if (TypedLine typed = read_typed_line(line); typed.is_reply && !listener.empty()) {
        line = "@" + listener + " " + typed.text;
    }
    frame().act("chat_send_text", Value(line));
}

void ChatSheet::sent(std::string_view line) {
    TypedLine typed = read_typed_line(line);
    if (!typed.to.empty()) {
        _latest.with = typed.to;  // who goes on talks with the same one, whoever has whispered meanwhile
    }
    if (_input) {
        _input->set_text("");
        choose_listener();
    }
    if (typed.type == ChatType::WHISPER) {
        show_whispers();
    }
}

void ChatSheet::write_to(std::string_view text) {
    open();
    _input->set_text(text);
    _input->grab_focus();
    choose_listener();
}

void ChatSheet::insert(std::string_view text) {
    open();
    _input->insert(text);
}

std::string ChatSheet::written() const { return _input ? _input->text() : _left; }

}  // namespace velkor
