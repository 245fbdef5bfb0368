#include "play/company/friend_window.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/chat.h"
#include "play/company/friend_actions.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

const WindowEntry<FriendWindow> FRIENDS{"MENU_FRIEND_BUTTON"};

bool is_blocked(const Value& record) { return integer(record, "flag") == -1; }

void remove_friend(const std::string& name) { net().send({{"c", "friendDel"}, {"name", name}}); }

const FriendAction ACTIONS[] = {
    {FriendAction::WHISPER, "กระซิบ", true,
     [](GameHost& game, const Value& record) {
         std::string name(text(record, "name"));
         game.winl.close();
         game.chat.whisper_to(name);
     }},
    {FriendAction::INVITE, "ปาร์ตี้", true,
     [](GameHost& game, const Value& record) {
         game.players.invite(integer(record, "db"), std::string(text(record, "name")));
     }},
    {FriendAction::REMOVE, "ลบ", false,
     [](GameHost& game, const Value& record) {
         std::string name(text(record, "name"));
         game.winl.confirm(format("ลบ %s ออกจากรายชื่อเพื่อน?", name), {{"ลบ", [name] { remove_friend(name); }}});
     }},
};

std::vector<const FriendAction*> actions_for(const Value& record) {
    std::vector<const FriendAction*> actions = FriendAction::all();
    std::erase_if(actions,
                  [&](const FriendAction* action) { return action->needs_online && !truth(record, "online"); });
    std::ranges::sort(actions, {}, &FriendAction::place);
    return actions;
}

}  // namespace

FriendWindow::FriendWindow(GameHost& game) : _game(game) {
    game.players.changed.connect(_life, [this] { _game.winl.soon(*this); });
    game.own_character.replaced.connect(_life, [this] { _written.clear(); });
}

void FriendWindow::opened() { net().send({{"c", "friendList"}}); }

GameWindow::Heading FriendWindow::heading() const {
    int all = 0, online = 0;
    for (const auto& [name, record] : _game.players.friends) {
        if (!is_blocked(record)) {
            ++all;
            online += truth(record, "online") ? 1 : 0;
        }
    }
    return {"เพื่อน", format("%d/%d ออนไลน์", online, all), {}};
}

void FriendWindow::build(Column& body) {
    constexpr float ROW_HEIGHT = 52;
    add_tabs(body, {{"friend", "เพื่อน"}, {"block", "บล็อก"}}, _tab, [this](const std::string& key) {
        _tab = key;
        _game.winl.redraw();
    });
    add_name_field(body);
    Column& rows = add_scroll_body(body);
    if (_tab == "friend") {
        for (const FriendFilter* filter : FriendFilter::all()) {
            filter->build(_game, rows);
        }
    }
    std::vector<std::string> names = listed();
    if (names.empty()) {
        bool has_friends =
            std::ranges::any_of(_game.players.friends, [](auto& one) { return !is_blocked(one.value()); });
        return add_nothing(rows, _tab == "block" ? "ไม่มีรายชื่อที่บล็อก"
                                 : has_friends   ? "ยังไม่มีเพื่อนในกลุ่มนี้"
                                                 : "ยังไม่มีเพื่อน — พิมพ์ชื่อด้านบนเพื่อเพิ่ม");
    }
    auto count = int(names.size());
    add_long_list(rows, "friends", count, ROW_HEIGHT,
                  [this, names = std::move(names)](Column& to, int i) { add_one(to, names[size_t(i)]); });
}

void FriendWindow::add_name_field(Column& to) {
    constexpr uint32_t MOST_LETTERS = 32;
    auto& row = to.add<Padding>(10.f, 6.f, 10.f, 0.f).add<Row>(6);
    auto& field = add_input(row, "ชื่อตัวละคร", "friend name", _written, MOST_LETTERS,
                            [this](const std::string& written) { _written = written; });
    field.set_share(1);
    auto add_deed = [&](std::string label, std::function<void(const std::string&)> act) -> Button& {
        auto& button = row.add(UiKit::btn(label, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = label + " name";
        button.pressed.connect([this, &field, act = std::move(act)] {
            std::string name(trimmed(_written));
            if (name.empty()) {
                return _game.notices.toast("พิมพ์ชื่อตัวละครก่อน");
            }
            act(name);
            _written.clear();
            field.set_text("");
        });
        return button;
    };
    auto& add = add_deed("เพิ่มเพื่อน", [this](const std::string& name) { _game.players.add_friend(name); });
    field.submitted.connect([&add] { add.pressed(); });
    add_deed("บล็อก", [](const std::string& name) { net().send({{"c", "friendBlock"}, {"name", name}}); });
}

std::vector<std::string> FriendWindow::listed() const {
    std::vector<std::pair<bool, std::string>> found;
    for (const auto& [name, record] : _game.players.friends) {
        bool blocked = is_blocked(record);
        bool shows =
            _tab == "block" ? blocked : !blocked && std::ranges::all_of(FriendFilter::all(), [&](auto* filter) {
                return filter->shows(_game, record);
            });
        if (shows) {
            found.emplace_back(!truth(record, "online"), name);
        }
    }
    std::ranges::sort(found);
    std::vector<std::string> names;
    std::ranges::transform(found, std::back_inserter(names), &std::pair<bool, std::string>::second);
    return names;
}

std::string FriendWindow::about(const Value& record) const {
    int64_t level = integer(record, "lv");
    std::string written = level != 0 ? format("Lv.%d ", level) : "";
    if (!truth(record, "online")) {
        return written + "ออฟไลน์";
    }
    Id map = Id::from(at(record, "map"));
    return map ? written + _game.tables.map_name(map) : written;
}

void FriendWindow::add_one(Column& to, const std::string& name) {
    const Value& record = at(_game.players.friends, name);
    bool online = truth(record, "online");
    ListRow row = add_list_row(to, "friend " + name,
                               {.title = (online ? "● " : "○ ") + name,
                                .about = about(record),
                                .title_color = online ? "#7dff8a"_color : UiKit::INK,
                                .lit = online});
    if (_tab == "block") {
        row.add(UiKit::btn("ปลดบล็อก", [name] { remove_friend(name); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        return;
    }
    for (const FriendAction* action : actions_for(record)) {
        BoxKind kind = action->place == FriendAction::REMOVE ? BoxKind::WARN : BoxKind::BTN;
        auto act = [this, action, record = keep(record)] { action->act(_game, record); };
        row.add(UiKit::btn(std::string(action->label), act, kind, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
}

}  // namespace velkor
