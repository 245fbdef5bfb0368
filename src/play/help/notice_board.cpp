#include "play/help/notice_board.h"

#include "core/current_world.h"
#include "engine/base/bytes.h"
#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "engine/files/json_files.h"
#include "engine/net/http_request.h"
#include "engine/ui/check_box.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/rich_label.h"
#include "hud/phone.h"
#include "lobby/session.h"
#include "play/attention/free_moment.h"
#include "service/server_time.h"
#include "service/service.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "updates/store_rules.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr std::string_view FILE_NAME = "notices.json", SEEN = "seen:", HIDDEN = "hide:";

const GamePart<NoticeBoard> MADE;
const MenuEntry NOTICES{"NOTICE", [](GameHost& game) { game.part<NoticeBoard>().open(true); }};

// A new revision is a new notice.
std::string key_of(const Value& notice) {
    return value_text(at(notice, "id")) + ":" + std::to_string(integer(notice, "rev"));
}

// Times come in seconds or in milliseconds.
double seconds_of(double time) {
    constexpr double NO_SECONDS = 1e11;
    return time > NO_SECONDS ? time / 1000 : time;
}

Color accent_of(const Value& notice) {
    constexpr std::array<std::pair<std::string_view, Color>, 4> THEMES{
        {{"red", "#ff6b5a"_color}, {"blue", "#5aa0ff"_color}, {"green", "#6be08f"_color}, {"purple", "#c08bff"_color}}};
    auto found = std::ranges::find(THEMES, text(notice, "theme"), &std::pair<std::string_view, Color>::first);
    return found == THEMES.end() ? "#f0c850"_color : found->second;
}

bool speaks_of_paying(const Value& notice) {
    std::array words{text(notice, "title"), text(notice, "body"), text(notice, "tag"), text(at(notice, "btn"), "text")};
    return pay_text(join(words, " "));
}

std::string time_left(double left) {
    constexpr int64_t DAY = 86'400;
    auto whole = int64_t(std::clamp(left, 0.0, 1e9));
    std::string days = whole >= DAY ? format("%d วัน ", whole / DAY) : "";
    return format("⏳ เหลือเวลา %s%02d:%02d:%02d", days, whole % DAY / 3600, whole / 60 % 60, whole % 60);
}

}  // namespace

NoticeBoard::NoticeBoard(GameHost& game) : _game(game) {
    game.now.entered.connect(_life, [this](double) { open(false); });
}

// ---- which there are

void NoticeBoard::open(bool all) {
    if (!std::exchange(asked, true) || all) {
        _asking.cut();
        _asking.start(ask(all));
    }
}

Task<> NoticeBoard::ask(bool all) {
    HttpRequest request;
    std::string address = game_address("/play-api/notices?u=" + percent_encoded(_game.session.acc_name()));
    HttpAnswer answer = co_await request.get(std::move(address), {{"User-Agent", user_agent()}});
    Value reply = answer.ok() ? parse_json(answer.body).value_or(nullptr) : Value();
    if (truth(reply, "ok")) {
        co_await (all ? free_screen(_game) : free_moment(_game));
    }
    if (!_game.now.shown()) {
        asked = false;  // he has gone through a gate, and is asked for them behind it
        co_return;
    }
    if (!truth(reply, "ok")) {
        co_return;
    }
    _known = as_record(read_json_file(user_files(), FILE_NAME));
    List wanted;
    for (const Value& notice : list(reply, "list")) {
        if (all || is_wanted(notice)) {
            wanted.push_back(notice);
        }
    }
    show(std::move(wanted), seconds_of(real(reply, "now")));
}

bool NoticeBoard::is_wanted(const Value& notice) const {
    if (truth(notice, "test")) {
        return true;
    }
    std::string key = key_of(notice);
    std::string_view seen = text(_known, std::string(SEEN) + key), often = text(notice, "freq");
    bool is_old = (often == "once" && !seen.empty()) || (often == "daily" && seen == device_day());
    return !is_old && text(_known, std::string(HIDDEN) + key) != device_day();
}

void NoticeBoard::remember(std::string_view what, const Value& notice) {
    set(_known, std::string(what) + key_of(notice), Value(device_day()));
    write_json_file(user_files(), FILE_NAME, _known);
}

// ---- on the screen

void NoticeBoard::show(List notices, double server_says) {
    hear_server_time(server_says);
    List allowed;
    for (Value& notice : notices) {
        if (!is_play() || !speaks_of_paying(notice)) {
            allowed.push_back(std::move(notice));
        }
    }
    if (allowed.empty()) {
        return;
    }
    _notices = std::move(allowed);
    _at = 0;
    _not_today = false;
    _viewed.clear();
    _pictures.clear();
    _dialog = &_game.winl.dialog({.name = "notices",
                                  .title = "📢 ประกาศ",
                                  .build = [this](Column& body) { build(body); },
                                  .foot = [this](Column& foot) { build_foot(foot); },
                                  .buttons = {{"ปิด", [this] { leave(); }, BoxKind::BTN}}});
    _dialog->left.connect(_life, [this] { leave(); });
}

void NoticeBoard::build(Column& body) {
    const Value& notice = _notices[_at];
    see(notice);
    Color accent = accent_of(notice);
    if (std::string_view tag = text(notice, "tag"); !tag.empty()) {
        add_text(body, "◆ " + std::string(tag), Sizes::NOTE, accent);
    }
    if (std::string address(text(notice, "img")); !address.empty()) {
        add_picture(body, address);
    }
    constexpr float LARGE = 18;
    add_text(body, std::string(text(notice, "title")), LARGE, accent).set_bold(true);
    if (double end = seconds_of(real(notice, "end")); truth(notice, "cd") && end > 0) {
        add_text(body, time_left(end - server_time()), Sizes::SMALL, "#ffe08a"_color);
    }
    body.add<RichLabel>(markup_of(text(notice, "body")), Sizes::SMALL, Sizes::SMALL).set_color(UiKit::INK);
}

// It stays in sight below a long notice, and so does what the notice is about.
void NoticeBoard::build_foot(Column& foot) {
    auto& row = foot.add<Row>(8);
    auto& check = row.add<CheckBox>("ไม่ต้องแสดงอีกวันนี้", _not_today);
    check.set_font_size(Sizes::SMALL);
    check.set_least_size({0, Sizes::BUTTON});
    check.changed.connect([this](bool on) { _not_today = on; });
    row.add<Space>();
    if (_notices.size() > 1) {
        add_turning(row);
    }
    add_link(foot, _notices[_at]);
}

void NoticeBoard::see(const Value& notice) {
    const Value& id = at(notice, "id");
    if (std::ranges::none_of(_viewed, [&](const Value& other) { return same(other, id); })) {
        _viewed.push_back(id);
        remember(SEEN, notice);
    }
}

std::string NoticeBoard::markup_of(std::string_view body) {
    constexpr size_t LONGEST = 200;
    constexpr std::string_view MARK = "**";
    std::string plain = replaced(body, "[", "［"), out;
    std::string_view rest = plain;
    for (size_t begin = rest.find(MARK); begin != std::string_view::npos; begin = rest.find(MARK)) {
        std::string_view inside = rest.substr(begin + MARK.size());
        size_t end = inside.find_first_of("*\n");
        bool closes = end != std::string_view::npos && end > 0 && inside.substr(end).starts_with(MARK);
        if (closes && text_length(inside.substr(0, end)) <= LONGEST) {
            out += rest.substr(0, begin);
            out += "[b][color=#ffe08a]" + std::string(inside.substr(0, end)) + "[/color][/b]";
            rest = inside.substr(end + MARK.size());
        } else {
            out += rest.substr(0, begin + 1);
            rest.remove_prefix(begin + 1);
        }
    }
    return out + std::string(rest);
}

void NoticeBoard::add_picture(Column& to, const std::string& address) {
    constexpr float MOST = 170, OF_SCREEN = 0.2f;  // so that one sees on a phone that there is something to read
    float height = std::min(MOST, OF_SCREEN * _game.phone->size().y);
    auto [found, is_new] = _pictures.try_emplace(address);
    to.add<PictureBox>(Picture{found->second}, Vec2{height, height});
    if (is_new) {
        _life.start(fetch_picture(address));
    }
}

Task<> NoticeBoard::fetch_picture(std::string address) {
    HttpRequest request;
    HttpAnswer answer = co_await request.get(address);
    auto waiting = _pictures.find(address);
    if (answer.ok() && waiting != _pictures.end() && _dialog) {
        waiting->second = load_texture("notice " + address, [body = answer.body] { return std::optional(body); });
        _dialog->soon();
    }
}

void NoticeBoard::add_turning(Row& row) {
    constexpr float WIDTH = 60;
    auto add_arrow = [&](const char* sign, int by) {
        row.add(UiKit::btn(
                    sign, [this, by] { turn(by); }, BoxKind::BTN, Sizes::TITLE, Sizes::BUTTON))
            .set_least_size({WIDTH, Sizes::BUTTON});
    };
    add_arrow("‹", -1);
    row.add(UiKit::label(format("  %d / %d  ", _at + 1, _notices.size()), Sizes::SMALL));
    add_arrow("›", 1);
}

void NoticeBoard::turn(int by) {
    _at = (_at + _notices.size() + size_t(by)) % _notices.size();
    _dialog->soon();
}

void NoticeBoard::add_link(Column& to, const Value& notice) {
    const Value& button = at(notice, "btn");
    std::string label(text(button, "text"));
    if (label.empty()) {
        return;
    }
    std::string address(text(button, "url", text(button, "href")));
    auto follow = [this, address, id = at(notice, "id")] {
        if (address.starts_with("http")) {
            open_url(address);
        }
        _life.start(report("click", {id}));
    };
    to.add(UiKit::btn(std::move(label), follow, BoxKind::MAIN, Sizes::TEXT, Sizes::BUTTON));
}

void NoticeBoard::leave() {
    if (_not_today) {
        for (const Value& notice : _notices) {
            remember(HIDDEN, notice);
        }
    }
    _life.start(report("view", std::move(_viewed)));
    _viewed.clear();
}

Task<> NoticeBoard::report(std::string kind, List ids) {
    HttpRequest request;
    std::string body = write_json({{"kind", kind}, {"ids", std::move(ids)}});
    co_await request.post(game_address("/play-api/notices/seen"), std::move(body),
                          {{"Content-Type", "application/json"}, {"User-Agent", user_agent()}});
}

}  // namespace velkor
