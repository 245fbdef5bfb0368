#include "play/events/records/titles.h"

#include "core/current_world.h"
#include "core/game_texts.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/files/ini_file.h"
#include "engine/files/tables.h"
#include "play/clubs/player_plates.h"
#include "play/events/relayed.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Titles> MADE;

// ---- the choice on the device
constexpr char FILE_NAME[] = "titles.cfg", SECTION[] = "t", NO_TITLE[] = "-";

void remember(std::string_view character, std::string_view key) {
    IniFile file(user_files(), FILE_NAME);
    file.set(SECTION, character, key.empty() ? NO_TITLE : key);
    file.save();
}

std::string remembered(std::string_view character) { return IniFile(user_files(), FILE_NAME).text(SECTION, character); }

}  // namespace

Titles::Titles(GameHost& game) : _game(game) {
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, "NET_MSG_ACTIVITY_REWARD_BADGE_SYNC", this, &Titles::take_owned);
    relayed.on(_life, "NET_MSG_ACTIVITY_CHANGE_BADGE_FB", this, &Titles::take_answer);
    relayed.on(_life, "NET_MSG_TITLE_NOTIFY_CHANGE", this, &Titles::take_other);
    game.own_character.replaced.connect(_life, [this] {
        _owned.clear();
        _change.reset();
    });
    // An answer that was on its way when the connection broke never comes. The server will be asked again for what the
    // player chose.
    net().ended.connect(_life, [this] {
        if (std::optional<Change> lost = std::exchange(_change, std::nullopt)) {
            remember(own_name(), lost->key);
        }
    });
    game.players.renamed.connect(_life, [this](const std::string& before, const std::string& name) {
        if (std::string key = remembered(before); name == own_name() && !key.empty()) {
            remember(name, key);
        }
    });
    // The new record may lack the title.
    game.own_character.arrived.connect(_life, [this] {
        if (!_owned.empty()) {
            show();
        }
    });
}

std::string Titles::own_name() const { return std::string(_game.own_character.name()); }

std::string Titles::name_of(std::string_view key) {
    if (key.empty()) {
        return "";
    }
    const Value& known = at(record(tables().record("data/activity.json"), "titles"), key);
    return known.is_string() ? std::string(as_text(known)) : game_text(key, 0, key);
}

std::vector<Titles::Title> Titles::owned() const {
    if (!_owned.empty()) {
        return _owned;
    }
    std::vector<Title> all;
    const List& answered = list(_game.sys_info.info("act"), "b");
    for (size_t i = 0; i < answered.size(); ++i) {
        const List& row = as_list(answered[i]);
        if (row.size() >= 3) {
            bool chosen = as_truth(row[2]) || as_integer(row[2]) != 0;
            all.push_back({int64_t(i), as_integer(row[1]), chosen, std::string(as_text(row[0]))});
        }
    }
    return all;
}

std::optional<Titles::Title> Titles::current() const {
    std::vector<Title> all = owned();
    auto chosen = std::ranges::find_if(all, &Title::chosen);
    return chosen == all.end() ? std::nullopt : std::optional(*chosen);
}

// ---- choosing one

void Titles::change(const Title* title, Way way) {
    constexpr int CHOOSE = 1411;
    _change = Change{title ? title->index : NONE, title ? title->key : "", way};
    _game.part<Relayed>().send(CHOOSE, u32_bytes(uint32_t(_change->index)));
}

void Titles::take_answer(const Packet& p) {
    constexpr size_t RESULT = 8;
    bool done = u32_at(p.bytes, RESULT) != 0;
    std::optional<Change> asked = p.live ? std::exchange(_change, std::nullopt) : std::nullopt;
    if (asked && done) {
        settle(*asked);
    }
    if (p.news && !(asked && asked->way == QUIET)) {
        if (done) {
            _game.notices.sys_line("เปลี่ยนฉายาแล้ว");
        } else {
            _game.notices.say_sys("เปลี่ยนฉายาไม่สำเร็จ");
        }
    }
    if (done && p.live) {
        _game.sys_info.ask("act");
    }
    changed();
}

void Titles::settle(const Change& change) {
    _owned = owned();
    for (Title& title : _owned) {
        title.chosen = title.index == change.index;
    }
    remember(own_name(), change.key);
    show();
}

// ---- what the server tells

void Titles::take_owned(const Packet& p) {
    constexpr size_t SEQUENCE = 8, LAST = 10, COUNT = 12, FIRST = 20, KEY = 12;
    if (!p.live && !p.news) {
        return;  // another title may have been chosen since
    }
    uint16_t sequence = u16_at(p.bytes, SEQUENCE);
    if (sequence <= 1) {
        _owned.clear();
    }
    size_t count = p.bytes.size() > FIRST ? u32_at(p.bytes, COUNT) : 0;
    size_t width = count > 0 ? (p.bytes.size() - FIRST) / count : 0;
    if (width >= KEY) {
        for (std::string_view row : records(p.bytes, FIRST, width, count, count)) {
            _owned.push_back({u32_at(row, 0), u32_at(row, 4), u32_at(row, 8) != 0, text_at(row, KEY)});
        }
    }
    if (sequence >= u16_at(p.bytes, LAST)) {
        choose_again();
        show();
        changed();
    }
}

// What was chosen on this device, unless something else is being chosen right now.
void Titles::choose_again() {
    std::string wanted = remembered(own_name());
    if (wanted.empty() || _change) {
        return;
    }
    if (wanted == NO_TITLE) {
        if (current()) {
            change(nullptr, QUIET);
        }
        return;
    }
    auto title = std::ranges::find(_owned, wanted, &Title::key);
    if (title != _owned.end() && !title->chosen) {
        change(&*title, QUIET);
    }
}

void Titles::take_other(const Packet& p) {
    constexpr size_t WHO = 8, KEY = 12, WIDTH = 36;
    World* world = _game.now.shown();
    int64_t who = u32_at(p.bytes, WHO);
    Actor* other = world && who != _game.own_character.gaea() ? world->actors.pcs.find(who) : nullptr;
    if (other) {
        set(other->info, "title", Value(name_of(text_at(p.bytes, KEY, WIDTH))));
        _game.part<PlayerPlates>().plate(*other);
    }
}

// ---- before the own name

void Titles::show() {
    std::optional<Title> title = current();
    _game.own_character.write({{"title", Value(title ? name_of(title->key) : "")}});
}

}  // namespace velkor
