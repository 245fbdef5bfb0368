#include "play/company/player_search.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/ui/check_box.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "hud/chat.h"
#include "play/clubs/club_talk.h"
#include "play/company/about_player.h"
#include "play/company/equipment_view.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<PlayerSearch> MADE;
const MenuEntry ENTRY{"MSEARCH", [](GameHost& game) { game.part<PlayerSearch>().open(); }};

void ask_about(const std::string& name) { send_x43("msInfo", {{"name", name}}); }

// Messages have it in one number or as a pair.
Id place_of(const Value& map) { return map.is_array() ? Id::from(map) : Id::from_packed(uint32_t(as_integer(map))); }

}  // namespace

PlayerSearch::PlayerSearch(GameHost& game) : _game(game) {
    game.replies.x43.on(_life, "msCount", this, &PlayerSearch::take_count);
    game.replies.x43.on(_life, "msRow", this, &PlayerSearch::take_row);
    game.replies.x43.on(_life, "msInfo", this, &PlayerSearch::take_info);
    game.replies.x43.on(_life, "msPos", this, &PlayerSearch::take_place);
    game.players.changed.connect(_life, [this] { redraw(); });
    game.own_character.replaced.connect(_life, [this] {
        _written.clear();
        forget();
    });
}

void PlayerSearch::forget() {
    _searched = _busy = false;
    _rows.clear();
    _info = nullptr;
    _placed.clear();
}

void PlayerSearch::open() {
    constexpr float WIDTH = 660;
    _dialog = &_game.winl.dialog({.name = "player search",
                                  .title = "🧭 ค้นหาผู้เล่น",
                                  .build = [this](Column& body) { build(body); },
                                  .head = [this](Column& head) { build_head(head); },
                                  .foot =
                                      [this](Column& foot) {
                                          if (!_busy && !_rows.empty() && !_info.is_null()) {
                                              add_detail(foot);
                                          }
                                      },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}},
                                  .width = WIDTH});
}

void PlayerSearch::redraw() {
    if (_dialog) {
        _dialog->soon();
    }
}

void PlayerSearch::search() {
    constexpr size_t LEAST_LETTERS = 3;
    constexpr double UNTIL_DETAIL = 0.4, PATIENCE = 4;
    std::string name = trimmed(_written);
    if (text_length(name) < LEAST_LETTERS) {
        return _game.notices.toast("พิมพ์ชื่ออย่างน้อย 3 ตัวอักษร");
    }
    Ui::main().uncover();
    forget();
    _searched = _busy = true;
    Value map;
    if (_only_here && _game.now.shown()) {
        map = _game.own_character.map().packed();
    }
    send_x43("msName", {{"name", name}, {"map", map}});
    redraw();
    // So the one who is called just so shows without a tap.
    int search = ++_searches;
    after(_life, UNTIL_DETAIL, [this, search, name] {
        if (search == _searches) {
            ask_about(name);
        }
    });
    after(_life, PATIENCE, [this, search] {
        if (search == _searches && std::exchange(_busy, false)) {
            redraw();
        }
    });
}

// ---- what the server says

void PlayerSearch::take_count(const Value& m) {
    if (integer(m, "n") == 0 || !_rows.empty()) {
        _busy = false;
    }
    redraw();
}

void PlayerSearch::add_found(const Value& m) {
    std::string name(text(m, "name"));
    _busy = false;
    if (std::ranges::find(_rows, name, &Row::name) == _rows.end()) {
        const Value& level = at(m, "lv");
        _rows.push_back({name, level.is_null() ? "" : value_text(level)});
    }
    redraw();
}

void PlayerSearch::take_row(const Value& m) { add_found(m); }

void PlayerSearch::take_info(const Value& m) {
    _info = keep(m);
    add_found(m);
}

void PlayerSearch::take_place(const Value& m) {
    _placed = text(m, "name");
    _place = place_of(at(m, "map"));
    _game.notices.toast(format("%s อยู่ที่ %s", _placed, _game.tables.map_name(_place)));
    redraw();
}

// ---- how it looks

void PlayerSearch::build_head(Column& head) {
    constexpr uint32_t MOST_LETTERS = 32;
    auto& row = head.add<engine::Row>(8);
    auto& field = add_input(row, "พิมพ์ชื่อตัวละคร (อย่างน้อย 3 ตัวอักษร)", "player name", _written, MOST_LETTERS,
                            [this](const std::string& written) { _written = written; });
    field.set_share(1);
    field.submitted.connect([this] { search(); });
    row.add(UiKit::btn("ค้นหา", [this] { search(); }, BoxKind::MAIN, Sizes::SMALL, Sizes::LOW_BUTTON));
    auto& only_here = row.add<CheckBox>("เฉพาะแผนที่นี้", _only_here);
    only_here.set_font_size(Sizes::SMALL);
    only_here.set_least_size({0, Sizes::LOW_BUTTON});
    only_here.changed.connect([this](bool on) { _only_here = on; });
}

void PlayerSearch::build(Column& body) {
    if (_busy) {
        return add_nothing(body, "กำลังค้นหา…");
    }
    if (_rows.empty()) {
        if (_searched) {
            add_nothing(body, "ไม่พบผู้เล่นที่ออนไลน์ชื่อนี้");
        }
        return;
    }
    // What is known of the chosen one stays below them, however far they are scrolled.
    add_rows(body);
}

void PlayerSearch::add_rows(Column& to) {
    constexpr int COLUMNS = 3;
    auto& grid = to.add<Grid>(COLUMNS, Sizes::GAP);
    for (const Row& row : _rows) {
        auto choose = [this, name = row.name] {
            _info = Value{{"name", name}};
            ask_about(name);
            redraw();
        };
        bool on = row.name == text(_info, "name");
        auto& button = grid.add(UiKit::btn(format("%s  Lv.%s", row.name, row.level), choose,
                                           on ? BoxKind::ON : BoxKind::BTN, Sizes::NOTE, Sizes::LOW_BUTTON));
        button.set_share(1);
        button.set_overflow(Overflow::ELLIPSIS);
        button.name = "found " + row.name;
    }
}

std::string PlayerSearch::about(const Value& player) const {
    std::string all = about_player(player);
    if (std::string_view club = text(player, "club"); !club.empty()) {
        all += format(" · คลับ %s", club);
    }
    if (std::string_view title = text(player, "title"); !title.empty()) {
        all += format(" · ฉายา %s", title);
    }
    if (truth(player, "party")) {
        all += " · อยู่ในปาร์ตี้";
    }
    if (!_placed.empty() && _placed == text(player, "name")) {
        all += "\n📍 " + _game.tables.map_name(_place);
    }
    return all;
}

void PlayerSearch::add_detail(Column& to) {
    std::string name(text(_info, "name"));
    add_hero(to, name, about(_info));
    auto& grid = to.add<Grid>(4, 6);
    auto add = [&grid](std::string label, std::function<void()> pressed) {
        grid.add(UiKit::btn(std::move(label), std::move(pressed), BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON))
            .set_share(1);
    };
    add("📍 ดูตำแหน่ง", [name] { send_x43("msPos", {{"name", name}}); });
    add("🛡 ดูอุปกรณ์", [this, name, gaea = integer(_info, "gaea")] { _game.part<EquipmentView>().refer(name, gaea); });
    add("✉ กระซิบ", [this, name] {
        _game.winl.close();
        _game.chat.whisper_to(name);
    });
    if (!_game.players.friends.contains(name) && name != _game.own_character.name()) {
        add("＋ เพื่อน", [this, name] {
            _game.players.add_friend(name);
            _game.notices.toast("ส่งคำขอเป็นเพื่อนแล้ว");
        });
    }
}

}  // namespace velkor
