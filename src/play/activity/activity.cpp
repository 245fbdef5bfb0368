#include "play/activity/activity.h"

#include "core/ask.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "service/net.h"
#include "service/service.h"
#include "service/thai_hex.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<Activity> MADE;

// Others have feeds of their own.
bool is_own(const Value& m) { return text(m, "kind").empty(); }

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

Task<> Activity::press(std::string command, std::string typed) {
    _last = now();
    if (!co_await velkor::ask({{"c", "feed"}, {"t", command}, {"v", thai_hex(trimmed(typed))}}, "feed", is_own)) {
        say_no_answer(_game, "กด รีเฟรช เพื่อดูผลก่อนลองอีกครั้ง");
    }
}

// ---- what the server says

void Activity::take(const Value& m) {
    if (!is_own(m)) {
        return;
    }
    std::vector<FeedLine> come = read_feed(text(m, "text"));
    if (!is_whole_page(come)) {
        return;
    }
    lines = std::move(come);
    for (const FeedLine& line : lines) {
        read(line);
    }
}

void Activity::read(const FeedLine& line) {
    if (line.is('U') && line.field(1).starts_with("http")) {
        url = line.field(1);
    } else if (line.is('A')) {
        on = line.field(1) == "1";
    } else if (line.is('N')) {
        tell(line.field(1), line.rest(2));
    } else if (line.is('R')) {
        _game.notices.sys_line("[กิจกรรม] " + line.rest(2));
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
