/*
 * Draws the game master's window: tabs of controls over the same GameMaster that the chat commands
 * use. build lays out the chosen tab from the members, and a change in GameMaster or Visibility
 * asks for a redraw. Fields write what is typed straight into members, so the input outlives the
 * controls. Most buttons send an operation and then log what was asked for; the server's answer
 * follows as a line of its own through GameMaster. Beginning an event, fetching a player and
 * kicking one are confirmed in a dialog first.
 */
#include "play/game_masters/gm_window.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/number_box.h"
#include "engine/ui/text_field.h"
#include "items/item_db.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<GmWindow> MADE;
const MenuEntry GM{"GM", [](GameHost& game) { game.part<GmWindow>().gm_open(); }};

GmNames monsters(const GameHost& game) {
    GmNames all;
    for (const auto& [key, monster] : game.tables.crow_tab()) {
        // A monster without a name goes by its key, so it can still be listed and chosen.
        all.emplace_back(Id::from_key(key), text(monster, "n", key));
    }
    return all;
}

// The parameter is there only to fit the function pointer that add_search takes; the items come
// from item_db().
GmNames items(const GameHost&) {
    GmNames all;
    for (const Item& item : item_db().all()) {
        all.emplace_back(item.id, item.name);
    }
    return all;
}

// "12 3", "12,3" and "12/3"; nothing for any other text.
std::optional<Id> id_in(std::string_view query) {
    std::string spaced(query);
    std::ranges::replace_if(spaced, [](char c) { return c == ',' || c == '/'; }, ' ');
    bool is_plain = std::ranges::all_of(spaced, [](char c) { return c == ' ' || is_digit(char32_t(c)); });
    // Splitting drops empty parts, so "12,,3" would pass as two numbers; the limit of one sign
    // refuses it. "12, 3" is fine.
    bool has_one_sign = std::ranges::count_if(query, [](char c) { return c == ',' || c == '/'; }) <= 1;
    std::vector<std::string> numbers = split_filled(spaced, " ");
    if (!is_plain || !has_one_sign || numbers.size() != 2) {
        return std::nullopt;
    }
    // Whichever sign was typed, the key is put together with a comma: "12/3" becomes "12,3".
    return Id::from_key(numbers[0] + "," + numbers[1]);
}

std::string titled(const std::pair<Id, std::string>& one) { return format("%s [%s]", one.second, one.first.key()); }

Row& add_row(Control& to) { return to.add<Row>(8); }

Own<KitButton> button(std::string text, std::function<void()> pressed, BoxKind kind = BoxKind::BTN) {
    constexpr float LEAST_WIDTH = 76;
    auto made = UiKit::btn(std::move(text), std::move(pressed), kind, Sizes::SMALL, Sizes::LOW_BUTTON);
    made->set_least_size({LEAST_WIDTH, Sizes::LOW_BUTTON});
    return made;
}

Label& add_text_to(Row& row, std::string text, Color color = UiKit::INK) {
    auto& label = row.add(UiKit::label(std::move(text), Sizes::SMALL, color));
    label.set_fit(Fit::FILL, Fit::CENTRE);
    return label;
}

// The callback holds `value` by reference and runs long after this returns, so it must be a member
// of the window and not a local of the caller.
TextField& add_words(Row& row, const std::string& hint, std::string& value) {
    constexpr uint32_t LONGEST = 60;
    auto& field = add_input(row, hint, hint, value, LONGEST, [&value](const std::string& typed) { value = typed; });
    field.set_share(1);
    return field;
}

// The box counts in doubles, and each change is cast back to the type of `value`, so a whole
// number stays one. As with add_words, `value` has to outlive the box.
template <class Number>
void add_number(Row& row, const std::string& text, const ValueRange& range, Number& value) {
    constexpr float WIDTH = 150;
    add_text_to(row, text);
    auto& box = row.add<NumberBox>(range, double(value));
    box.name = text;
    box.set_least_size({WIDTH, Sizes::LOW_BUTTON});
    box.changed.connect([&value](double now) { value = Number(now); });
}

}  // namespace

// An empty query finds nothing rather than the whole table. One that reads as an id is compared by
// id alone, so "12 3" doesn't find a name with these digits in it; any other text is looked for
// within the names. At most 30 hits are kept, in the order of the table.
GmNames gm_find(std::string_view query, const GmNames& table) {
    constexpr size_t MOST = 30;
    std::string wanted = trimmed(query);
    GmNames found;
    if (wanted.empty()) {
        return found;
    }
    std::optional<Id> id = id_in(wanted);
    for (const auto& one : table) {
        // The limit is tested first, so once it is reached the rest of the table is passed over
        // without comparing names.
        if (found.size() < MOST && (id ? one.first == *id : contains_letters(one.second, wanted))) {
            found.push_back(one);
        }
    }
    return found;
}

GmWindow::GmWindow(GameHost& game) : _game(game), _gm(game.part<GameMaster>()), _visibility(game.part<Visibility>()) {
    // The log, the answers and the warp switch come from GameMaster and the lit mode button from
    // Visibility, so either of them must lead to a redraw.
    _gm.changed.connect(_life, [this] { redraw(); });
    _visibility.changed.connect(_life, [this] { redraw(); });
}

void GmWindow::redraw() { _game.winl.soon(*this); }

void GmWindow::gm_open() {
    // The menu entry calls this without a check of its own, so others are turned away here.
    if (!_gm.is_gm()) {
        _game.notices.toast("หน้าต่าง GM ใช้ได้เฉพาะบัญชี GM");
        return;
    }
    // Each opening sets the target of the warp to where he stands and overwrites what was typed
    // before. If the cell isn't known, the old numbers stay.
    if (std::optional<GameMaster::Spot> here = _gm.gm_cell()) {
        _x = here->x;
        _y = here->y;
    }
    // Asked apart from the cell, because on a map without cells the map itself is still known.
    if (_game.now.shown()) {
        _map = _game.own_character.map();
    }
    _game.winl.open(*this);
}

GameWindow::Heading GmWindow::heading() const {
    return {"🛠 เครื่องมือ GM", format("GM Lv.%d · ทุกคำสั่งถูกบันทึกลง LogGmCommand · พิมพ์ /gm ในแชทดูคำสั่ง", _gm.level())};
}

void GmWindow::build(Column& body) {
    add_tabs(body, {{"st", "สถานะ / อีเวนต์"}, {"mob", "มอนสเตอร์"}, {"item", "ไอเทม"}, {"pl", "ผู้เล่น"}, {"warp", "วาร์ป"}},
             _tab, [this](const std::string& tab) {
                 _tab = tab;
                 redraw();
             });
    // The tab's content goes into `list`, which scrolls; the line and the log go into `body` and
    // stay in view below it.
    Column& list = add_scroll_body(body);
    // The keys must match those given to add_tabs; whatever isn't named here shows the status tab.
    if (_tab == "mob") {
        add_monsters(list);
    } else if (_tab == "item") {
        add_items(list);
    } else if (_tab == "pl") {
        add_players(list);
    } else if (_tab == "warp") {
        add_places(list);
        add_notes(list);
    } else {
        add_status(list);
        add_events(list);
    }
    add_line(body);
    add_log(body);
}

// The newest lines, where they are seen on every tab.
void GmWindow::add_log(Column& body) const {
    constexpr size_t SHOWN = 3;
    auto& lines = body.add<Padding>(12.f, 4.f, 12.f, 6.f).add<Column>(0);
    if (_gm.log().empty()) {
        lines.add(UiKit::label("พร้อมใช้งาน", Sizes::NOTE, UiKit::DIM));
    }
    // The log has its newest line at index 0, so that one gets the mark and the gold. The bound
    // also covers a log shorter than three lines.
    for (size_t i = 0; i < std::min(SHOWN, _gm.log().size()); ++i) {
        auto& line = lines.add(
            UiKit::label((i == 0 ? "› " : "  ") + _gm.log()[i], Sizes::NOTE, i == 0 ? UiKit::GOLD : UiKit::DIM));
        line.set_overflow(Overflow::ELLIPSIS);
    }
}

// ---- status and events

void GmWindow::add_status(Column& list) {
    Column& card = add_card(list, "สถานะ GM");
    Row& looks = add_row(card);
    add_text_to(looks, "การมองเห็น").set_share(1);
    // These are the same three words that /visible accepts. `mode` points to a literal, so the
    // callback may keep it after the loop.
    for (auto [mode, label] : {std::pair{"on", "ปกติ"}, {"off", "ล่องหน"}, {"none", "ซ่อนสนิท"}}) {
        looks.add(button(
            label, [this, mode] { _visibility.gm_vis_set(mode); },
            _visibility.mode() == mode ? BoxKind::ON : BoxKind::BTN));
    }
    Row& whispers = add_row(card);
    add_text_to(whispers, "รับกระซิบ").set_share(1);
    // Nothing here remembers whether whispers are on, so neither button is drawn as chosen.
    for (bool on : {true, false}) {
        whispers.add(button(on ? "เปิด" : "ปิด", [this, on] {
            _gm.gm_send("whisper", {{"on", on}});
            _gm.gm_say(on ? "เปิดรับกระซิบ" : "ปิดรับกระซิบ");
        }));
    }
    add_text(card, "ล่องหน = มอนไม่เลือกเป็นเป้า ผู้เล่นทั่วไปไม่เห็น ตัวเราจะจางลง · ซ่อนสนิท = ไม่แสดงตัวเลย (ตามเวอร์ชัน PC)",
             Sizes::NOTE, UiKit::DIM);
}

void GmWindow::add_events(Column& list) {
    Column& card = add_card(list, "อีเวนต์ทั้งเซิร์ฟเวอร์");
    // One rate serves all three events; begin_event reads it when a button is pressed.
    add_number(add_row(card), "อัตรา ×", {1, 10, 0.1}, _rate);
    // Both members refer to literals, so the copies in the callbacks stay valid once the loop is
    // over.
    struct Event {
        std::string_view operation;
        const char* called;
    };
    for (const Event& event : {Event{"eventExp", "EXP"}, {"eventItem", "ดรอปไอเทม"}, {"eventMoney", "เงิน"}}) {
        Row& row = add_row(card);
        add_text_to(row, event.called).set_share(1);
        auto& begin = row.add(button("▶ เริ่ม", [this, event] { begin_event(event.operation, event.called); }));
        // The captions are the same in all three rows; the name tells the buttons apart, as in
        // "begin eventExp".
        begin.name = format("begin %s", event.operation);
        auto& end = row.add(button(
            "■ จบ",
            [this, event] {
                // Ending an event is sent at once, without the question that comes before
                // beginning one.
                _gm.gm_send(event.operation, {{"end", true}});
                _gm.gm_say(format("จบอีเวนต์%s", event.called));
            },
            BoxKind::WARN));
        end.name = format("end %s", event.operation);
    }
}

void GmWindow::begin_event(std::string_view operation, const std::string& called) {
    // The rate is fixed before the question is put and copied into the callback, so what is sent
    // is what the dialog showed, even if the field has changed in the meantime.
    double rate = std::clamp(_rate, 1.0, 10.0);
    std::string what = format("เริ่มอีเวนต์%s ×%s", called, short_number(rate));
    make_sure(what + " ?", "มีผลกับผู้เล่นทั้งเซิร์ฟเวอร์ทันที", "เริ่มอีเวนต์", [this, operation, rate, what] {
        _gm.gm_send(operation, {{"rate", rate}});
        _gm.gm_say(what);
    });
}

// The texts and the deed are moved into the dialog, because it is still open after this has
// returned. `act` belongs to the confirming button, so anything it needs must be captured by value
// or live in the window.
void GmWindow::make_sure(std::string title, std::string about, std::string yes, std::function<void()> act) {
    _game.winl.dialog({.name = "gm sure",
                       .title = std::move(title),
                       .build = [about = std::move(about)](Column& body) { add_text(body, about, Sizes::SMALL); },
                       .buttons = {{std::move(yes), std::move(act), BoxKind::WARN}}});
}

// ---- monsters and items

void GmWindow::add_search(Column& card, const std::string& hint, Search& search, GmNames (*table)(const GameHost&)) {
    // `search` is held by reference and must be one of the window's members. The table comes as a
    // function, so the full list of names is built only when a search is run and not at every
    // redraw.
    auto find = [this, &search, table] {
        search.found = gm_find(search.query, table(_game));
        redraw();
    };
    Row& row = add_row(card);
    add_words(row, hint, search.query).submitted.connect(find);
    row.add(button("🔍 ค้นหา", find));
    // The list is empty before the first search as well, so the text also says how to search.
    if (search.found.empty()) {
        return add_nothing(card, "ไม่พบ (พิมพ์ชื่อหรือรหัสแล้วกดค้นหา)");
    }
    auto& grid = card.add<Grid>(2, Sizes::GAP);
    for (const auto& one : search.found) {
        // `one` is copied, since the next search replaces the list that it comes from.
        auto choose = [this, &search, one] {
            search.chosen = one;
            redraw();
        };
        bool on = search.chosen.first == one.first;
        std::string key = one.first.key();
        // The address tells which search this is: items get their own kind of button, monsters a
        // plain one with name and key. A copy of _items would be drawn as monsters.
        Button& choice =
            &search == &_items
                ? grid.add(item_btn({one.first}, one.second, key, on, choose))
                : grid.add(button(format("%s  [%s]", one.second, key), choose, on ? BoxKind::ON : BoxKind::BTN));
        choice.name = "choose " + key;
        choice.set_share(1);
    }
}

void GmWindow::add_choice_and_count(Column& card, const Search& search, int& count, int most) const {
    Row& row = add_row(card);
    // The choice is kept apart from the hits, so it stays in force, and is still named here, after
    // a search that doesn't contain it.
    auto& chosen =
        add_text_to(row, "เลือก: " + (search.chosen.first ? titled(search.chosen) : "ยังไม่ได้เลือก"), UiKit::GOLD);
    chosen.set_share(1);
    chosen.set_overflow(Overflow::ELLIPSIS);
    add_number(row, "จำนวน", {1, double(most), 1}, count);
}

void GmWindow::add_monsters(Column& list) {
    Column& card = add_card(list, "เสก / ลบมอนสเตอร์");
    add_search(card, "ชื่อมอน หรือ รหัส เช่น 12 3", _monsters, monsters);
    // The same limit to which GameMaster::spawn clamps, so the count in the log is the count that
    // is asked for.
    add_choice_and_count(card, _monsters, _monster_count, GameMaster::MOST_MONSTERS);
    auto& row = card.add<WrappingRow>(8);
    row.add(button("✨ เสกตรงนี้", [this] { spawn(); }, BoxKind::MAIN));
    row.add(button("👁 ตัวอย่าง 10 วิ", [this] { preview(); }));
    row.add(button("ลบมอนนี้ทั้งแมพ", [this] { remove_chosen(); }, BoxKind::WARN));
    row.add(button(
        "ลบที่ GM เสกทั้งหมด",
        [this] {
            // Without fields the message names no kind, just like a bare /mob_del.
            _gm.gm_send("mobDel");
            _gm.gm_say("ลบมอนที่ GM เสกในแมพนี้");
        },
        BoxKind::WARN));
}

void GmWindow::spawn() {
    // The cell is read when the button is pressed, as he may have walked on since the tab was
    // drawn.
    std::optional<GameMaster::Spot> here = _gm.gm_cell();
    if (!here || !_monsters.chosen.first) {
        // If both the cell and the choice are missing, the line speaks of the cell.
        return _gm.gm_say(here ? "เลือกมอนก่อน" : "ยังไม่รู้ตำแหน่งตัวละคร", true);
    }
    _gm.spawn(_monsters.chosen.first, *here, _monster_count);
    _gm.gm_say(format("เสก %s %d ตัว", _monsters.chosen.second, _monster_count));
}

void GmWindow::preview() {
    std::optional<GameMaster::Spot> here = _gm.gm_cell();
    if (!here || !_monsters.chosen.first) {
        return _gm.gm_say(here ? "เลือกมอนก่อน" : "ยังไม่รู้ตำแหน่งตัวละคร", true);
    }
    // Always a single monster; the count set in the tab plays no part.
    _gm.preview(_monsters.chosen.first, *here);
    // The ten seconds are written out here and on the button, while the wait itself is SHOWN in
    // GameMaster::take_away. Change them together.
    _gm.gm_say(format("ดูตัวอย่าง %s — ลบใน 10 วิ", _monsters.chosen.second));
}

void GmWindow::remove_chosen() {
    Id monster = _monsters.chosen.first;
    // Only the choice is needed: the removal covers the map, so it works without a known cell.
    if (!monster) {
        return _gm.gm_say("เลือกมอนก่อน", true);
    }
    _gm.gm_send("mobDel", {{"mid", monster.main}, {"sid", monster.sub}});
    _gm.gm_say(format("ลบ %s ทั้งแมพ", monster.key()));
}

void GmWindow::add_items(Column& list) {
    constexpr int MOST = 100;
    Column& card = add_card(list, "สร้างไอเทม");
    add_search(card, "ชื่อไอเทม หรือ รหัส เช่น 1 0", _items, items);
    add_choice_and_count(card, _items, _item_count, MOST);
    Row& row = add_row(card);
    add_words(row, "ให้ใคร (ว่าง = ตัวเอง)", _recipient);
    row.add(button("🎁 สร้างไอเทม", [this] { make_item(); }, BoxKind::MAIN));
}

void GmWindow::make_item() {
    const auto& [item, called] = _items.chosen;
    if (!item) {
        return _gm.gm_say("เลือกไอเทมก่อน", true);
    }
    Record fields{{"mid", item.main}, {"sid", item.sub}, {"n", _item_count}};
    std::string to = trimmed(_recipient);
    // A recipient of blanks is trimmed to nothing, and "to" is left out, which by the field's hint
    // means himself.
    if (!to.empty()) {
        fields["to"] = to;
    }
    _gm.gm_send("makeItem", fields);
    _gm.gm_say(format("สร้าง %s x%d%s", called, _item_count, to.empty() ? "" : " ให้ " + to));
}

// ---- players

void GmWindow::with_player(const std::function<void(const std::string&)>& act) {
    // The name is read at the press, not when the tab was drawn, and an act is never called with
    // an empty one.
    std::string player = trimmed(_player);
    player.empty() ? _gm.gm_say("พิมพ์ชื่อตัวละคร", true) : act(player);
}

void GmWindow::add_players(Column& list) {
    Column& card = add_card(list, "ผู้เล่น");
    // What is done with whom, and what the log says of it.
    auto add = [this](Control& to, const std::string& label, std::function<void(const std::string&)> act,
                      BoxKind kind = BoxKind::BTN) {
        // The act is moved into the button's callback, since the lambdas in this method are gone
        // once the tab is built.
        to.add(button(label, [this, act = std::move(act)] { with_player(act); }, kind));
    };
    auto ask = [this](const std::string& player) {
        _gm.ask_about(player);
        _gm.gm_say("ขอข้อมูล " + player);
    };
    Row& row = add_row(card);
    // Submitting the field does the same as the button beside it.
    add_words(row, "ชื่อตัวละคร", _player).submitted.connect([this, ask] { with_player(ask); });
    add(row, "ข้อมูล", ask);
    if (std::string info = _gm.info_text(); !info.empty()) {
        add_text(add_card(card), info, Sizes::SMALL);
    }
    auto& deeds = card.add<WrappingRow>(8);
    // Zero minutes lifts the silence, so one loop makes two buttons that close the chat and one
    // that opens it.
    for (int minutes : {10, 60, 0}) {
        add(deeds, minutes > 0 ? format("ปิดแชท %d น.", minutes) : "เปิดแชท", [this, minutes](const std::string& player) {
            _gm.gm_send("chatBlock", {{"name", player}, {"min", minutes}});
            _gm.gm_say(minutes > 0 ? format("ปิดแชท %s %d นาที", player, minutes) : "เปิดแชท " + player);
        });
    }
    add(deeds, "🧭 วาร์ปไปหา", [this](const std::string& player) {
        _gm.gm_send("move2char", {{"name", player}});
        _gm.gm_say("วาร์ปไปหา " + player);
    });
    add(deeds, "🧲 ดึงมาหาฉัน", [this](const std::string& player) {
        // The player's name is copied into the callback, so the one named in the question is the
        // one fetched, whatever is typed while the dialog is open.
        make_sure(format("ดึง %s มาหาตัวเอง?", player), "ผู้เล่นจะถูกย้ายมาที่ตำแหน่งของคุณทันที", "ดึงมา", [this, player] {
            _gm.gm_send("genchar", {{"name", player}});
            _gm.gm_say(format("ดึง %s มาหา", player));
        });
    });
    add(
        deeds, "⛔ เตะออก",
        [this](const std::string& player) {
            make_sure(format("เตะ %s ออกจากเกม?", player),
                      "ถ้าเล่นบน PC เซิร์ฟเวอร์อาจไม่ตัดการเชื่อมต่อให้ — ใช้ปิดแชท / แบนบนเว็บแทน", "เตะออก", [this, player] {
                          _gm.gm_send("kick", {{"name", player}});
                          _gm.gm_say(format("เตะ %s…", player));
                      });
        },
        BoxKind::WARN);
}

// ---- places

void GmWindow::add_places(Column& list) {
    constexpr double FARTHEST = 9999, MOST_GATES = 255;
    Column& card = add_card(list, "วาร์ปไปพิกัดแผนที่");
    // The two lists run side by side: the drop-down knows only the names and reports an index,
    // which is looked up in `ids`. Each map must add to both.
    std::vector<std::string> names;
    std::vector<Id> ids;
    for (const Value& map : _game.tables.maps()) {
        ids.push_back(Id::of_map(map));
        std::string key = ids.back().key();
        names.push_back(format("%s (%s)", text(map, "name", key), key));
    }
    // A map that isn't in the table, or none at all, gives -1 instead of an index past the end.
    auto chosen = std::ranges::find(ids, _map);
    auto& maps = card.add<DropDown>(std::move(names), chosen == ids.end() ? -1 : int(chosen - ids.begin()));
    maps.name = "map";
    maps.set_font_size(Sizes::SMALL);
    maps.set_least_size({0, Sizes::LOW_BUTTON});
    // `ids` is copied into the callback because the local list ends with this method. The index is
    // used as it comes, so it must be a place in that list.
    maps.chosen.connect([this, ids](int index) { _map = ids[size_t(index)]; });

    Row& cell = add_row(card);
    add_number(cell, "X", {0, FARTHEST, 1}, _x);
    add_number(cell, "Y", {0, FARTHEST, 1}, _y);
    cell.add(button(
        "🚀 วาร์ป",
        [this] {
            // Without a map there is nowhere to go, and the press is ignored.
            if (_map) {
                _gm.gm_send("move2pos", {{"mid", _map.main}, {"sid", _map.sub}, {"x", _x}, {"y", _y}});
                _gm.gm_say(format("วาร์ปไป %s (%d, %d)", _map.key(), _x, _y));
            }
        },
        BoxKind::MAIN));
    Row& gate = add_row(card);
    add_number(gate, "ประตู", {0, MOST_GATES, 1}, _gate);
    gate.add(button("วาร์ปไปประตู (แมพนี้)", [this] {
        // No map is sent with the gate: as the caption says, it is one of the map he is on.
        _gm.gm_send("move2gate", {{"gate", _gate}});
        _gm.gm_say(format("วาร์ปไปประตู %d", _gate));
    }));
    card.add(button((_gm.warp_tap ? "✓ " : "") + std::string("แตะแผนที่ใหญ่เพื่อวาร์ป"),
                    [this] {
                        // The switch lies in GameMaster, whose take_tap reads it. It is turned
                        // before gm_say, since that line depends on the new value and also brings
                        // the redraw that shows it on the button.
                        _gm.warp_tap = !_gm.warp_tap;
                        _gm.gm_say(_gm.warp_tap ? "แตะแผนที่ใหญ่ = วาร์ปทันที" : "แตะแผนที่ใหญ่ = เดินไป");
                    },
                    _gm.warp_tap ? BoxKind::ON : BoxKind::BTN));
}

void GmWindow::add_notes(Column& list) {
    Column& card = add_card(list, "ตำแหน่ง / จดพิกัด");
    Row& row = add_row(card);
    row.add(button("📍 ตำแหน่งฉัน", [this] { say_where(); }));
    add_words(row, "โน้ต (ไม่บังคับ)", _note);
    row.add(button("จดตำแหน่งนี้", [this] { mark(); }));
}

void GmWindow::say_where() {
    std::optional<GameMaster::Spot> here = _gm.gm_cell();
    if (!here) {
        return _gm.gm_say("ยังไม่รู้ตำแหน่งตัวละคร", true);
    }
    // The map, the cell and then the server's position, of which place[1] is left out. It is
    // rounded here, while GameMaster::mark cuts it: 99.6 reads 100 in this line and 99 in a mark.
    _gm.gm_say(format("%s [%d,%d] · แผนที่ %d/%d · โลก %d, %d", text(_game.tables.map_for(here->map), "name", "แผนที่"),
                      here->map.main, here->map.sub, here->x, here->y, std::llround(here->place[0]),
                      std::llround(here->place[2])));
}

void GmWindow::mark() {
    constexpr size_t LONGEST = 40;
    // The blanks are replaced before the cut, so the 40 count for the note in the form in which it
    // is sent. GameMaster::mark joins the words again, which changes nothing in a text without
    // blanks.
    if (_gm.mark(text_cut(join(split_filled(_note, " "), "_"), LONGEST))) {
        _gm.gm_say("จดตำแหน่งแล้ว → /admin/studio/marks");
    }
}

}  // namespace velkor
