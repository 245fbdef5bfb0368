#include "play/company/friend_groups.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "play/clubs/club_talk.h"
#include "play/company/friend_actions.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <memory>

namespace velkor {
namespace {

const GamePart<FriendGroups> MADE;
const FriendAction MOVE{FriendAction::GROUP, "กลุ่ม", false,
                        [](GameHost& game, const Value& record) { game.part<FriendGroups>().ask_where(record); }};
const FriendFilter FILTER{[](GameHost& game, Column& to) { game.part<FriendGroups>().add_bar(to); },
                          [](GameHost& game, const Value& record) { return game.part<FriendGroups>().shows(record); }};

void create(const std::string& name) { send_x43("fgNew", {{"name", name}}); }

}  // namespace

FriendGroups::FriendGroups(GameHost& game) : _game(game) {
    game.replies.x43.on(_life, "fg", this, &FriendGroups::take_group);
    game.replies.x43.on(_life, "fgDel", this, &FriendGroups::take_end);
    game.replies.x43.on(_life, "fgSet", this, &FriendGroups::take_move);
    game.own_character.anew.connect(_life, [this] { _groups.clear(); });
    game.own_character.replaced.connect(_life, [this] { _shown = ALL; });
}

// ---- what the server says

void FriendGroups::take_group(const Value& m) {
    if (at(m, "name").is_string()) {
        _groups[integer(m, "n")] = text(m, "name");
    }
    if (text(m, "ev") == "new") {
        _game.notices.toast(format("สร้างกลุ่ม %s แล้ว", text(m, "name")));
    }
    _game.players.changed();
}

void FriendGroups::take_end(const Value& m) {
    int64_t group = integer(m, "n");
    _groups.erase(group);
    for (auto& [name, record] : _game.players.friends) {
        if (record.is_object() && integer(record, "group") == group) {
            set(record.as_object(), "group", NONE);
        }
    }
    if (_shown == group) {
        _shown = ALL;
    }
    _game.players.changed();
}

void FriendGroups::take_move(const Value& m) {
    int64_t character = integer(m, "db");
    for (auto& [name, record] : _game.players.friends) {
        if (record.is_object() && character != 0 && integer(record, "db") == character) {
            set(record.as_object(), "group", integer(m, "n"));
        }
    }
    _game.players.changed();
}

// ---- which ones show

bool FriendGroups::shows(const Value& record) const { return _shown == ALL || integer(record, "group") == _shown; }

int FriendGroups::count(int64_t group) const {
    return int(std::ranges::count_if(_game.players.friends, [group](const auto& one) {
        const Value& record = one.value();
        return integer(record, "flag") != -1 && (group == ALL || integer(record, "group") == group);
    }));
}

void FriendGroups::show(int64_t group) {
    _shown = group;
    _game.players.changed();
}

void FriendGroups::add_bar(Column& to) {
    auto& row = to.add<WrappingRow>(6);
    auto add = [&row](std::string label, std::string key, BoxKind kind, std::function<void()> pressed) {
        auto& button = row.add(UiKit::btn(std::move(label), std::move(pressed), kind, Sizes::NOTE, Sizes::LOW_BUTTON));
        button.name = std::move(key);
        button.set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
    };
    auto add_group = [&](int64_t group, const std::string& name) {
        add(format("%s %d", name, count(group)), format("group %d", group),
            group == _shown ? BoxKind::ON : BoxKind::BTN, [this, group] { show(group); });
    };
    add_group(ALL, "ทั้งหมด");
    for (const auto& [group, name] : _groups) {
        add_group(group, name);
    }
    add("＋ กลุ่ม", "new group", BoxKind::BTN, [this] { ask_for_new("สร้างกลุ่มเพื่อน"); });
    if (_shown > NONE) {
        add("✎ เปลี่ยนชื่อ", "rename group", BoxKind::BTN, [this, group = _shown] {
            ask_name("เปลี่ยนชื่อกลุ่ม", _groups[group],
                     [group](const std::string& name) { send_x43("fgRen", {{"n", group}, {"name", name}}); });
        });
        add("ลบกลุ่ม", "remove group", BoxKind::WARN, [this, group = _shown] { ask_to_remove(group); });
    }
}

// ---- changing them

void FriendGroups::ask_to_remove(int64_t group) {
    _game.winl.confirm(format("ลบกลุ่ม %s? (เพื่อนในกลุ่มจะย้ายไปกลุ่มทั่วไป)", _groups[group]),
                       {{"ลบกลุ่ม", [group] { send_x43("fgDel", {{"n", group}}); }, true}});
}

void FriendGroups::ask_for_new(std::string title) { ask_name(std::move(title), "", create); }

void FriendGroups::ask_name(std::string title, const std::string& name, std::function<void(const std::string&)> tell) {
    constexpr uint32_t MOST_LETTERS = 16;
    auto written = std::make_shared<std::string>(name);
    auto build = [written](Column& body) {
        add_input(body, "ชื่อกลุ่ม เช่น เพื่อนกิลด์", "group name", *written, MOST_LETTERS, [written](const std::string& text) {
            *written = text;
        }).set_least_size({0, Sizes::BUTTON});
    };
    auto save = [this, written, tell = std::move(tell)] {
        std::string chosen = trimmed(*written);
        if (chosen.empty()) {
            _game.notices.toast("พิมพ์ชื่อกลุ่ม");
            return true;
        }
        tell(chosen);
        return false;
    };
    _game.winl.dialog({.name = "friend group", .title = std::move(title), .build = build, .buttons = {{"บันทึก", save}}});
}

void FriendGroups::ask_where(const Value& record) {
    int64_t character = integer(record, "db"), now = integer(record, "group");
    if (character == 0) {
        return _game.notices.toast("ยังโหลดข้อมูลตัวละครไม่ครบ");
    }
    std::vector<Prompts::Choice> choices;
    auto add = [&](int64_t group, const std::string& name) {
        if (group != now) {
            choices.push_back({name, [character, group] { send_x43("fgSet", {{"db", character}, {"n", group}}); }});
        }
    };
    add(NONE, "ทั่วไป");
    bool has_groups = false;
    for (const auto& [group, name] : _groups) {
        if (group > NONE) {
            has_groups = true;
            add(group, name);
        }
    }
    if (!has_groups) {
        return ask_for_new("สร้างกลุ่มเพื่อนก่อน");
    }
    _game.winl.confirm(format("ย้าย %s ไปกลุ่ม", text(record, "name")), std::move(choices));
}

}  // namespace velkor
