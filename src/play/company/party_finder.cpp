#include "play/company/party_finder.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "core/players.h"
#include "core/prompts.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/ui/text_field.h"
#include "service/net.h"
#include "service/thai_hex.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<PartyFinder> MADE;
const MenuEntry ENTRY{"PARTYFIND", [](GameHost& game) { game.part<PartyFinder>().open(); }};

constexpr double PAUSE = 20;  // as long as nobody said how busy it is

}  // namespace

PartyFinder::PartyFinder(GameHost& game) : _game(game), _until_next(PAUSE) {
    game.dispatcher.on(_life, "feed", this, &PartyFinder::take);
    net().ended.connect(_life, [this] {
        _pressed = false;
        redraw();
    });
    game.own_character.replaced.connect(_life, [this] {
        _lines.clear();
        _typed.clear();
    });
    _life.start(keep_asking());
}

// ---- asking

Task<> PartyFinder::keep_asking() {
    constexpr double STEP = 0.5, ASKED_JUST_NOW = 8.5, SLOW = 120, SLOW_BUT_OPEN = 30, BUSY = 10;
    while (true) {
        co_await seconds(STEP);
        if (!_game.now.shown()) {
            continue;
        }
        _until_next -= STEP;
        if (_until_next > 0) {
            continue;
        }
        if (now() - _asked >= ASKED_JUST_NOW) {
            ask();
        }
        _until_next = _mode == 2 ? BUSY : _mode == 1 ? PAUSE : _dialog ? SLOW_BUT_OPEN : SLOW;
    }
}

void PartyFinder::ask() { send({}); }

void PartyFinder::press(const std::string& command) {
    bool has_input = last_of(_lines, 'I');
    send({{"t", command}, {"v", has_input ? thai_hex(trimmed(_typed)) : ""}});
    _pressed = true;
    redraw();
}

void PartyFinder::send(const Record& more) {
    const Party& party = _game.party;
    _asked = now();
    Record command{{"c", "feed"},
                   {"kind", "party"},
                   {"p", party.joined() ? list(party.party, "members").size() : 0},
                   {"m", !party.joined() || party.leads() ? 1 : 0}};
    net().send(with(std::move(command), more));
}

// ---- what the server says

void PartyFinder::take(const Value& m) {
    if (text(m, "kind") != "party") {
        return;  // others have feeds of their own
    }
    std::vector<FeedLine> come = read_feed(text(m, "text"));
    if (!is_whole_page(come)) {
        return;
    }
    _lines = std::move(come);
    bool by_finger = std::exchange(_pressed, false);
    for (const FeedLine& line : _lines) {
        read(line, by_finger);
    }
    redraw();
}

void PartyFinder::read(const FeedLine& line, bool by_finger) {
    constexpr int64_t BUSIEST = 2;
    if (line.is('A')) {
        int64_t mode = std::clamp<int64_t>(whole_number(line.field(1)), 0, BUSIEST);
        if (std::exchange(_mode, mode) != mode) {
            _until_next = PAUSE;
        }
    } else if (line.is('J')) {
        invite(whole_number(line.field(1)), by_finger);
    }
    bool is_new = line.is('N') && !line.field(1).empty() && _seen.insert(line.field(1)).second;
    if (is_new || (line.is('R') && !line.rest(2).empty())) {
        tell(line.rest(2));
    }
}

// Who asks again while he is still invited is no news.
void PartyFinder::invite(int64_t character, bool by_finger) {
    const Asker who{Asker::PLAYER, _game.players.name_of(character), character};
    bool is_blocked = _game.players.has_blocked(who);
    auto last = _invited.find(character);
    bool is_invited = last != _invited.end() && now() < last->second + Question::SOON;
    if (character == 0 || (!by_finger && (is_blocked || is_invited))) {
        return;
    }
    _invited[character] = now();
    net().send({{"c", "partyInvite"}, {"cha", character}, {"opt", _game.party.rules()}});
    tell("ส่งคำเชิญเข้าปาร์ตี้แล้ว" + (who.has_name() ? " · " + who.name : ""));
}

void PartyFinder::tell(const std::string& news) const { _game.notices.sys_line("[ค้นหาปาร์ตี้] " + news); }

void PartyFinder::redraw() {
    if (_dialog) {
        _dialog->soon();
    }
}

// ---- the page

void PartyFinder::open() {
    ask();
    _dialog = &_game.winl.dialog({.name = "party finder",
                                  .title = "🤝 ค้นหาปาร์ตี้",
                                  .build = [this](Column& body) { build(body); },
                                  .head = [this](Column& head) { add_head(head); },
                                  .foot = [this](Column& foot) { add_foot(foot); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN},
                                              {"⟳ รีเฟรช",
                                               [this] {
                                                   ask();
                                                   return true;
                                               },
                                               BoxKind::BTN}}});
}

void PartyFinder::add_head(Column& to) {
    const FeedLine* status = last_of(_lines, 'S');
    add_text(to, status ? status->rest(2) : "กำลังโหลด…", Sizes::SMALL, feed_color(status ? status->field(1) : ""))
        .set_bold(true);
    Control* tabs = nullptr;
    for (const FeedLine& line : _lines) {
        if (line.is('G')) {
            tabs = tabs ? tabs : &to.add<WrappingRow>(6);
            add_button(*tabs, line.field(1), line.field(2), line.field(3) == "1" ? BoxKind::ON : BoxKind::BTN);
        }
    }
}

void PartyFinder::build(Column& body) {
    bool any = false;
    for (const FeedLine& line : _lines) {
        if (line.is('W')) {
            add_notice(body, line);
            any = true;
        }
    }
    if (!any) {
        add_nothing(body, "ยังไม่มีประกาศหาปาร์ตี้");
    }
    if (const FeedLine* pager = last_of(_lines, 'P')) {
        add_pager(body, *pager);
    }
    for (const FeedLine& line : _lines) {
        if (line.is('M')) {
            add_text(body, line.rest(2), Sizes::NOTE, feed_color(line.field(1)));
        }
    }
    size_t members = std::max<size_t>(list(_game.party.party, "members").size(), 1);
    add_text(body, format("ปาร์ตี้ %d คน · ระบบเชิญอัตโนมัติเมื่อมีผู้ขอเข้าร่วม", members), Sizes::LEAST, UiKit::DIM);
}

void PartyFinder::add_notice(Column& to, const FeedLine& line) {
    constexpr float WIDE = 4;
    Color color = feed_color(line.field(1));
    std::string key = "notice " + line.field(2) + line.field(5);
    ListRow row = add_list_row(to, key, {.title = line.field(2), .about = line.field(3), .title_color = color});
    row.row().insert(0, make<Panel>(UiKit::flat(color))).set_least_size({WIDE, 0});
    for (size_t label : {4, 6}) {
        if (!line.field(label).empty() && !line.field(label + 1).empty()) {
            row.add(button(line.field(label), line.field(label + 1), label == 4 ? BoxKind::MAIN : BoxKind::BTN));
        }
    }
}

void PartyFinder::add_pager(Column& to, const FeedLine& pager) {
    auto& row = to.add<Row>(8);
    add_button(row, "‹ ก่อนหน้า", pager.field(2), BoxKind::BTN);
    auto& page = row.add(UiKit::label(pager.field(1), Sizes::NOTE, UiKit::DIM));
    page.set_align(TextAlign::CENTRE);
    page.set_share(1);
    add_button(row, "ถัดไป ›", pager.field(3), BoxKind::BTN);
}

// What one writes and the buttons that send it stay together, above a phone's keyboard too.
void PartyFinder::add_foot(Column& to) {
    constexpr ptrdiff_t BESIDE_THE_INPUT = 2;
    if (const FeedLine* result = last_of(_lines, 'R')) {
        add_text(to, result->rest(2), Sizes::SMALL, feed_color(result->field(1))).set_bold(true);
    }
    ptrdiff_t buttons = std::ranges::count_if(_lines, [](const FeedLine& line) { return line.is('B'); });
    const FeedLine* input = last_of(_lines, 'I');
    Row* row = input || buttons > 0 ? &to.add<Row>(8) : nullptr;
    if (input) {
        // Its name keeps what is typed when the next page comes.
        add_input(*row, "ข้อความ / ชื่อปาร์ตี้", "party finder input", _typed, feed_input_length(*input),
                  [this](const std::string& typed) { _typed = typed; })
            .set_share(2);
        row = buttons > BESIDE_THE_INPUT ? &to.add<Row>(8) : row;
    }
    for (const FeedLine& line : _lines) {
        if (line.is('B')) {
            add_button(*row, line.field(1), line.field(2), BoxKind::MAIN);
        }
    }
}

Own<KitButton> PartyFinder::button(const std::string& label, const std::string& command, BoxKind kind) {
    Own<KitButton> made = UiKit::btn(label, [this, command] { press(command); }, kind, Sizes::SMALL, Sizes::LOW_BUTTON);
    made->set_disabled(_pressed);
    return made;
}

void PartyFinder::add_button(Control& to, const std::string& label, const std::string& command, BoxKind kind) {
    if (!label.empty() && !command.empty()) {
        to.add(button(label, command, kind)).set_share(1);
    }
}

}  // namespace velkor
