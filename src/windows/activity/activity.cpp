#include "windows/activity/activity.h"

#include "app_core/net.h"
#include "app_core/own_character.h"
#include "app_core/service.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/notices.h"
#include "windows/activity/thai_hex.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Activity> MADE;

// What stands behind the second "|" may hold further ones.
Activity::Line line_of(std::string_view written) {
    Activity::Line line{written.front(), "", ""};
    size_t value = written.find('|');
    if (value != 1) {
        return {' ', "", ""};
    }
    size_t text = written.find('|', value + 1);
    line.value = written.substr(value + 1, text == std::string_view::npos ? text : text - value - 1);
    if (text != std::string_view::npos) {
        line.text = written.substr(text + 1);
    }
    return line;
}

}  // namespace

Activity::Activity(GameHost& game) : url(web_address("/activity")), _game(game) {
    game.dispatcher.on(_life, "feed", this, &Activity::take);
    game.own_character.replaced.connect(_life, [this] {
        lines.clear();
        on = unread = false;
        _last = -1e9;
    });
}

// ---- asking

void Activity::ask() {
    constexpr double PAUSE = 10;
    if (now() - _last >= PAUSE) {
        refresh();
    }
}

void Activity::refresh() {
    _last = now();
    net().send({{"c", "feed"}});
}

void Activity::press(const std::string& command, std::string_view typed) {
    _last = now();
    net().send({{"c", "feed"}, {"t", command}, {"v", thai_hex(trimmed(typed))}});
}

// ---- what the server says

void Activity::take(const Value& m) {
    if (!text(m, "kind").empty()) {
        return;  // others have feeds of their own
    }
    std::vector<Line> come;
    for (const std::string& written : split_filled(replaced(text(m, "text"), "\r", ""), "\n")) {
        come.push_back(line_of(written));
    }
    if (std::ranges::find(come, 'E', &Line::type) == come.end()) {
        return;  // a part of one
    }
    lines = std::move(come);
    for (const Line& line : lines) {
        read(line);
    }
    changed();
}

void Activity::read(const Line& line) {
    switch (line.type) {
        case 'U':
            if (line.value.starts_with("http")) {
                url = line.value;
            }
            return;
        case 'A':
            on = line.value == "1";
            return;
        case 'N':
            return tell(line.value, line.text);
        case 'R':
            return _game.notices.sys_line("[กิจกรรม] " + line.text);
        default:
            return;
    }
}

void Activity::tell(const std::string& id, const std::string& notice) {
    if (id.empty() || !_seen.insert(id).second) {
        return;
    }
    _game.notices.sys_line("[กิจกรรม] " + notice);
    const GameWindow* open = _game.winl.cur();
    unread = unread || !open || open->name() != "act";
}

}  // namespace velkor
