/*
 * Turns a game master's deeds into "gm" messages to the server and keeps what comes back. Commands
 * leave through gm_send, except the warp by a tap on the map, which take_tap sends itself. Answers
 * arrive as "gmFb", and take_feedback sorts them into the log, the account record or the state
 * record; `changed` tells whoever shows these. gm_cell works out where he stands, and mark builds
 * on it. Spawning and previewing run as tasks on _life that go on only while the world they began
 * in is still shown.
 */
#include "play/game_masters/game_master.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/net/dispatcher.h"
#include "play/guide/map_window.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace velkor {
namespace {

const GamePart<GameMaster> MADE;

constexpr double CELL = 50;

std::string map_name(const Tables& tables, Id map) { return std::string(text(tables.map_for(map), "name", "แผนที่")); }

// Cells are counted from the lower end of the range. With a range from -1000, place 130.7 gives
// (130 + 1000) / 50 = 22.6, so cell 22. The cast cuts towards zero: up to a cell before the range
// still gives 0, farther out the result is negative.
int cell_of(double place, const Value& range) {
    return int((std::floor(place) - as_real(at(range, size_t(0)))) / CELL);
}

std::string now_of_most(const Value& pair) {
    return with_commas(as_integer(at(pair, size_t(0)))) + "/" + with_commas(as_integer(at(pair, 1)));
}

// The code is the index into the table, so the order of the texts must follow the server's
// numbers: 1 is success, 0 and 2 to 5 are refusals. A code outside 0 to 5 is shown as its digits.
std::string result_of_warp(int64_t code) {
    constexpr std::array M2C_FB{"ไม่สำเร็จ (ไม่พบตัวละคร / ออฟไลน์)", "สำเร็จ",
                                "ไม่สำเร็จ: เงื่อนไขของเป้าหมาย",     "ไม่สำเร็จ: เงื่อนไขของเรา",
                                "ไม่สำเร็จ: อยู่คนละแชนแนล",         "ไม่สำเร็จ: เป้าหมายอยู่ในดันเจี้ยน"};
    return code >= 0 && code < int64_t(M2C_FB.size()) ? M2C_FB[size_t(code)] : std::to_string(code);
}

// Zero minutes means that the chat has been opened again, so it gets the other text.
std::string result_of_silence(const Value& m) {
    std::string name(text(m, "name"));
    int64_t minutes = integer(m, "min");
    return minutes != 0 ? format("ปิดแชท %s (%s) %d นาทีแล้ว", name, text(m, "acc"), minutes)
                        : format("เปิดแชท %s (%s) แล้ว", name, text(m, "acc"));
}

}  // namespace

GameMaster::GameMaster(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "gmFb", this, &GameMaster::take_feedback);
    game.part<MapWindow>().tapped.connect(_life, [this](MapTap& tap) { take_tap(tap); });
    // The log, the answers and the warp switch belong to the former character. They are reset
    // before `changed` is raised, so that listeners draw the empty state.
    game.own_character.replaced.connect(_life, [this] {
        _log.clear();
        _account.clear();
        _state.clear();
        warp_tap = false;
        changed();
    });
}

int64_t GameMaster::level() const { return _game.own_character.user_level(); }

// The level is read anew at each call, so nothing has to be updated here when the character is
// replaced.
bool GameMaster::is_gm() const {
    constexpr int64_t USER_GM = 11;
    return level() >= USER_GM;
}

void GameMaster::gm_send(std::string_view operation, const Record& fields) {
    net().send(with({{"c", "gm"}, {"op", operation}}, fields));
}

void GameMaster::gm_say(std::string line, bool bad) {
    // The toast has to come first: the line is moved into the log below and has no dependable
    // content after that.
    if (bad) {
        _game.notices.toast(line);
    }
    _log.push_front(std::move(line));
    // Each call adds a single line, so dropping one from the back is enough to hold the limit.
    if (_log.size() > MOST_LINES) {
        _log.pop_back();
    }
    changed();
}

// ---- what the server says

void GameMaster::take_feedback(const Value& m) {
    constexpr std::string_view PREFIX = "NET_MSG_GM_";
    std::string_view kind = text(m, "k"), name = text(m, "name");
    // A kind that isn't listed falls through to the last branch, which logs its "msg" or, without
    // one, lets it pass in silence.
    if (kind == "deny") {
        gm_say(std::string(text(m, "msg", "ไม่มีสิทธิ์")), true);
    } else if (kind == "infoAgt") {
        // The answer about a player comes in two halves, "infoAgt" and "infoFld". Each replaces
        // its own record, so info_text can show the one that is there without the other.
        _account = as_record(keep(m));
        gm_say(format("ข้อมูล %s", name));
    } else if (kind == "infoFld") {
        _state = as_record(keep(m));
        // This half writes no log line, so `changed`, which gm_say raises for the others, has to
        // be raised here.
        changed();
    } else if (kind == "webKick") {
        gm_say(format("เตะ %s (เล่นผ่านเว็บ) ออกจากเกมแล้ว", name));
    } else if (kind == "chatBlock") {
        gm_say(result_of_silence(m));
    } else if (kind == "m2c") {
        gm_say("วาร์ปไปหาผู้เล่น: " + result_of_warp(integer(m, "fb")));
    } else if (kind == "raw") {
        // "NET_MSG_GM_ABC" is logged as "ABC"; a name without the prefix stays whole.
        gm_say(format("ตอบกลับ %s", name.starts_with(PREFIX) ? name.substr(PREFIX.size()) : name));
    } else if (!text(m, "msg").empty()) {
        gm_say(std::string(text(m, "msg")));
    }
}

// ---- where he stands

std::optional<GameMaster::Spot> GameMaster::gm_cell() const {
    const World* world = _game.now.shown();
    Id map = _game.own_character.map();
    const Value& land = at(_game.tables.map_for(map), "minimap");
    // Without the x and z ranges of the minimap there is no origin to count cells from.
    if (!world || !world->actors.player || list(land, "x").empty() || list(land, "z").empty()) {
        return std::nullopt;
    }
    List place = world->map.v2g(world->actors.player->position());
    double x = as_real(place[0]), z = as_real(place[2]);
    // The cells lie on the x and z axes, so Spot::y comes from place[2], not from place[1].
    return Spot{map, cell_of(x, at(land, "x")), cell_of(z, at(land, "z")), {x, as_real(place[1]), z}};
}

bool GameMaster::mark(std::string_view note) {
    std::optional<Spot> spot = gm_cell();
    if (!spot) {
        return false;
    }
    std::string written = format("%d %d %d %d %d %d %d", spot->map.main, spot->map.sub, spot->x, spot->y,
                                 int64_t(spot->place[0]), int64_t(spot->place[1]), int64_t(spot->place[2]));
    // The note becomes the eighth word after seven numbers. Joining its parts with "_" keeps it a
    // single word: "by  the well" becomes "by_the_well", and a note of blanks adds nothing.
    if (std::string words = join(split_filled(note, " "), "_"); !words.empty()) {
        written += " " + words;
    }
    gm_send("mark", {{"p", written}});
    _game.notices.sys_line("[VK] mark " + written);
    return true;
}

void GameMaster::take_tap(MapTap& tap) const {
    Id map = _game.own_character.map();
    const Value& land = at(_game.tables.map_for(map), "minimap");
    // A tap that another listener has taken is left alone; setting `taken` at the end tells the
    // same to those that come after.
    if (tap.taken || !is_gm() || !warp_tap || list(land, "x").empty() || !_game.now.shown()) {
        return;
    }
    // A tap before the start of a range counts as cell 0.
    int x = std::max(0, cell_of(tap.x, at(land, "x"))), y = std::max(0, cell_of(tap.z, at(land, "z")));
    net().send({{"c", "gm"}, {"op", "move2pos"}, {"mid", map.main}, {"sid", map.sub}, {"x", x}, {"y", y}});
    _game.notices.say_sys(format("[GM] วาร์ปไป %d/%d", x, y));
    tap.taken = true;
}

// ---- another player

void GameMaster::ask_about(const std::string& name) {
    // Both old answers go before the question is sent, so that the former player's state doesn't
    // stand beside the new one's account while half of the answer is outstanding.
    _account.clear();
    _state.clear();
    gm_send("charInfo", {{"name", name}});
    changed();
}

std::string GameMaster::info_text() const {
    // Offline is -1, which may also arrive as the same 32 bits without a sign, 4294967295. In 64
    // bits these are two different numbers, so both are tested.
    constexpr int64_t NOBODY = 0xffffffff;
    std::vector<std::string> lines;
    if (!_account.empty()) {
        int64_t gaea = integer(_account, "gaea");
        lines.push_back(format("%s · บัญชี %s · ChaNum %s · ช่อง %s · %s", text(_account, "name"), text(_account, "acc"),
                               value_text(at(_account, "cha")), value_text(at(_account, "ch")),
                               gaea == NOBODY || gaea == -1 ? "ออฟไลน์" : "ออนไลน์"));
    }
    if (!_state.empty()) {
        Id map = Id::from(at(_state, "map"));
        std::string_view club = text(_state, "club");
        lines.push_back(format("Lv.%d · %s [%d,%d] %s/%s · HP %s · EXP %s%s", integer(_state, "level"),
                               map_name(_game.tables, map), map.main, map.sub, value_text(at(_state, "x")),
                               value_text(at(_state, "y")), now_of_most(at(_state, "hp")),
                               now_of_most(at(_state, "exp")), club.empty() ? "" : format(" · คลับ %s", club)));
    }
    return join(lines, "\n");
}

// ---- monsters

void GameMaster::spawn(Id monster, Spot where, int count) {
    _life.start(spawn_one_by_one(monster, where, std::clamp(count, 1, MOST_MONSTERS)));
}

void GameMaster::preview(Id monster, Spot where) {
    spawn(monster, where, 1);
    _life.start(take_away(monster));
}

// Spread out, and only as long as he stays: the cell means another place on the next map.
Task<> GameMaster::spawn_one_by_one(Id monster, Spot where, int count) {
    // One message every 0.18 seconds: the twentieth monster follows about 3.4 seconds after the
    // first.
    constexpr double PAUSE = 0.18;
    Ref<World> world = _game.now.shown();
    for (int i = 0; i < count && world && _game.now.shown() == world.get(); ++i) {
        gm_send("mobGen", {{"mid", monster.main}, {"sid", monster.sub}, {"x", where.x}, {"y", where.y}});
        co_await seconds(PAUSE);
    }
}

Task<> GameMaster::take_away(Id monster) {
    constexpr double SHOWN = 10;
    Ref<World> world = _game.now.shown();
    co_await seconds(SHOWN);
    if (world && _game.now.shown() == world.get()) {
        gm_send("mobDel", {{"mid", monster.main}, {"sid", monster.sub}});
    }
}

}  // namespace velkor
