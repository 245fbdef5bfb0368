// How the rooms look: what was said and the line to write in one dialog, who is there and who could be in another.
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "play/attention/free_moment.h"
#include "play/clubs/club_talk.h"
#include "play/company/group_chat.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float WIDTH = 620;

constexpr int NAMES_IN_A_ROW = 3;

// Their columns are as wide when there are fewer.
void fill_row(Grid& grid) {
    while (int(grid.children().size()) < NAMES_IN_A_ROW) {
        grid.add<Space>();
    }
}

std::string dialog_name(int64_t room) { return format("group chat %d", room); }

}  // namespace

bool GroupChat::shows(int64_t key) const { return _dialog && _dialog->name == dialog_name(key); }

void GroupChat::open(int64_t key) {
    if (key != 0) {
        _shown = key;
    }
    if (!find(_shown)) {
        _shown = _rooms.empty() ? 0 : _rooms.front().key;
    }
    if (shows(_shown)) {
        return _dialog->soon();
    }
    // Each room has a dialog of its own, which begins at its newest line.
    if (_dialog) {
        _dialog->close();
    }
    bool has_room = _shown != 0;
    DialogForm form{.name = dialog_name(_shown),
                    .title = has_room ? "" : "💬 แชทกลุ่ม",
                    .build = [this](Column& body) { build_lines(body); },
                    .way_out = "",
                    .width = WIDTH,
                    .newest_last = has_room};
    if (has_room) {
        // A phone's keyboard leaves little room: all that isn't said stands in one row.
        form.head = [this](Column& head) { build_head(head); };
        form.foot = [this](Column& foot) { build_field(foot); };
    } else {
        form.buttons = {{"ปิด", {}, BoxKind::BTN}};
    }
    _dialog = &_game.winl.dialog(std::move(form));
}

void GroupChat::open_by_itself(int64_t key) {
    const Room* current = _dialog ? find(_shown) : nullptr;
    if (current && !current->written.empty()) {
        return changed();
    }
    open(key);
}

void GroupChat::open_at_leisure(int64_t key) {
    if (_dialog) {
        return open_by_itself(key);
    }
    _waiting.cut();
    _waiting.start(wait_for_leisure(key));
}

Task<> GroupChat::wait_for_leisure(int64_t key) {
    co_await free_moment(_game);
    if (!_dialog && find(key)) {
        open_by_itself(key);
    }
}

void GroupChat::changed() {
    if (_people) {
        _people->soon();
    }
    if (_dialog) {
        open();
    }
}

void GroupChat::build_head(Column& head) {
    auto& row = head.add<Row>(8);
    auto& title = row.add(UiKit::label("💬 แชทกลุ่ม", Sizes::TEXT, UiKit::GOLD, true));
    title.set_fit(Fit::START, Fit::CENTRE);
    auto& tabs = row.add<Column>();
    tabs.name = "group chat rooms";
    tabs.set_share(1);
    std::vector<FormTab> rooms;
    for (const Room& room : _rooms) {
        std::string label = room.owner.empty() ? "ห้อง" : room.owner;
        rooms.push_back({std::to_string(room.key),
                         room.unread > 0 && room.key != _shown ? format("%s (%d)", label, room.unread) : label});
    }
    add_tabs(tabs, rooms, std::to_string(_shown), [this](const std::string& key) { open(whole_number(key)); });
    auto add_button = [&row](std::string text, std::function<void()> pressed) {
        auto& button =
            row.add(UiKit::btn(std::move(text), std::move(pressed), BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.set_fit(Fit::FILL, Fit::CENTRE);
        button.set_least_size({56, Sizes::LOW_BUTTON});
    };
    const Room* room = find(_shown);
    add_button(format("สมาชิก %d", room ? room->members.size() : 0), [this] { show_people(); });
    add_button("ปิด", [this] { _dialog->close(); });
}

void GroupChat::build_lines(Column& body) {
    constexpr size_t SHOWN = 40;
    Room* room = find(_shown);
    if (!room) {
        add_hero(body, "ยังไม่มีห้องแชทกลุ่ม", "เชิญเพื่อนเข้าแชทเพื่อสร้างห้อง — คุยกันได้หลายคนพร้อมกัน แม้อยู่คนละแผนที่");
        return add_friends(body, nullptr);
    }
    room->unread = 0;
    StyleBox box = UiKit::flat("#141414"_color, "#333333"_color, 1, Sizes::ROUND);
    box.margins = {8, 6, 8, 6};
    auto& log = body.add<Panel>(box).add<Column>(2);
    if (room->lines.empty()) {
        add_text(log, "เริ่มคุยกันได้เลย", Sizes::SMALL, UiKit::DIM);
    }
    for (size_t i = room->lines.size() - std::min(room->lines.size(), SHOWN); i < room->lines.size(); ++i) {
        const Line& line = room->lines[i];
        if (line.from == 0) {
            add_text(log, "· " + line.text, Sizes::SMALL, UiKit::DIM);
        } else {
            add_text(log, format("%s: %s", name_of(*room, line.from), line.text), Sizes::SMALL,
                     line.from == me() ? "#bfe0ff"_color : UiKit::INK);
        }
    }
}

void GroupChat::build_field(Column& foot) {
    constexpr uint32_t MOST_LETTERS = 200;
    auto written = [this] {
        const Room* room = find(_shown);
        return room ? room->written : std::string();
    };
    auto& row = foot.add<Row>(6);
    auto write = [this](const std::string& text) {
        if (Room* room = find(_shown)) {
            room->written = text;
        }
    };
    auto& field = add_input(row, "พิมพ์ข้อความถึงทุกคนในห้อง", "group message", written(), MOST_LETTERS, write);
    field.set_share(1);
    auto say_it = [this, &field, written] {
        send();
        field.set_text(written());
    };
    field.submitted.connect(say_it);
    row.add(UiKit::btn("ส่ง", say_it, BoxKind::MAIN, Sizes::SMALL, Sizes::LOW_BUTTON))
        .set_least_size({64, Sizes::LOW_BUTTON});
}

// ---- who is there, and who could be

void GroupChat::show_people() {
    _people = &_game.winl.dialog({.name = "group chat people",
                                  .title = "💬 แชทกลุ่ม",
                                  .build = [this](Column& body) { build_people(body); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}},
                                  .width = WIDTH});
}

void GroupChat::build_people(Column& body) {
    const Room* room = find(_shown);
    if (room) {
        auto& row = body.add<Row>(8);
        auto& title = row.add(UiKit::label(format("สมาชิก %d", room->members.size()), Sizes::SMALL, UiKit::GOLD, true));
        title.set_share(1);
        title.set_fit(Fit::FILL, Fit::CENTRE);
        auto part = [this, key = room->key] { leave(key); };
        row.add(UiKit::btn("ออกจากห้อง", part, BoxKind::WARN, Sizes::SMALL, Sizes::LOW_BUTTON));
        add_members(body, *room);
    }
    add_friends(body, room);
}

void GroupChat::add_members(Column& to, const Room& room) {
    auto& grid = to.add<Grid>(NAMES_IN_A_ROW, 6);
    for (const auto& [id, name] : room.members) {
        if (room.key != me() || id == me()) {
            auto& label = grid.add(UiKit::label(id == me() ? name + " (ฉัน)" : name, Sizes::SMALL));
            label.set_overflow(Overflow::ELLIPSIS);
            label.set_least_size({0, Sizes::LOW_BUTTON});
            label.set_share(1);
            continue;
        }
        auto ask = [this, id, name] {
            _game.winl.confirm(format("เตะ %s ออกจากห้องแชท?", name),
                               {{"เตะออก", [id] { send_x43("gcKick", {{"db", id}}); }, true}});
        };
        auto& button = grid.add(UiKit::btn(name + "  ✕", ask, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = format("kick %d", id);
        button.set_share(1);
    }
    fill_row(grid);
}

void GroupChat::add_friends(Column& to, const Room* room) {
    to.add(UiKit::label("เชิญเพื่อนที่ออนไลน์", Sizes::SMALL, UiKit::GOLD, true));
    std::vector<std::pair<std::string, int64_t>> found;
    for (const auto& [name, record] : _game.players.friends) {
        int64_t id = integer(record, "db");
        if (truth(record, "online") && integer(record, "flag") != -1 && !(room && room->has(id))) {
            found.emplace_back(name, id);
        }
    }
    if (found.empty()) {
        add_text(to, "ไม่มีเพื่อนออนไลน์ — แตะตัวละครแล้วเลือก \"เชิญแชทกลุ่ม\" ก็ได้", Sizes::NOTE, UiKit::DIM);
        return;
    }
    auto& grid = to.add<Grid>(NAMES_IN_A_ROW, 6);
    for (const auto& [name, id] : found) {
        auto press = [this, name, id] { invite(id, name); };
        auto& button = grid.add(UiKit::btn("＋ " + name, press, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = format("invite %d", id);
        button.set_share(1);
    }
    fill_row(grid);
}

}  // namespace velkor
