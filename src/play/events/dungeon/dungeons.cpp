#include "play/events/dungeon/dungeons.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "play/attention/called_away.h"
#include "play/attention/free_moment.h"
#include "play/events/event_banner.h"
#include "play/events/on_this_map.h"
#include "play/events/relayed.h"
#include "service/net.h"
#include "style/sizes.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Dungeons> MADE;

constexpr char OFFER[] = "dungeon offer";
constexpr size_t ROW_SIZE = 7;

bool is_row(const List& list) { return list.size() == ROW_SIZE && at(list, 2).is_number() && at(list, 4).is_number(); }

// Rows of how often somebody was where, at any depth up to a few lists within each other.
void add_rows(const Value& value, int depth, std::vector<const List*>& to) {
    constexpr int DEEPEST = 5;
    const List& all = as_list(value);
    if (depth > DEEPEST) {
        return;
    }
    if (is_row(all)) {
        to.push_back(&all);
        return;
    }
    for (const Value& part : all) {
        add_rows(part, depth + 1, to);
    }
}

}  // namespace

Dungeons::Dungeons(GameHost& game) : _game(game) {
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, "NET_MSG_PVE_MAPTABLE_ACK_AC", this, &Dungeons::take_table);
    relayed.on(_life, "NET_MSG_PVE_ENTRANCE_ACK_AC", this, &Dungeons::take_offer);
    relayed.on(_life, "NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC", this, &Dungeons::take_refusal);
    relayed.on(_life, "NET_MSG_PVE_ENTRANCE_STATE_FC", this, &Dungeons::take_state);
    relayed.on(_life, "NET_MSG_PVE_MSG_START_STAGE_FC", this, &Dungeons::begin_stage);
    relayed.on(_life, "NET_MSG_PVE_STAGE_RESULT_FC", this, &Dungeons::tell_result);
    relayed.on(_life, "NET_MSG_PVE_REMOVE_INDUN_AC", this, &Dungeons::end);
    net().ended.connect(_life, [this] { _leads_into = nullptr; });
    game.own_character.replaced.connect(_life, [this] {
        _table.reset();
        _instance = 0;
    });
}

// As unsigned numbers of 32 bits, like all that packets hold.
int64_t Dungeons::own_id() const { return uint32_t(_game.own_character.cha()); }

const Dungeons::Inside* Dungeons::inside() const {
    return _inside && _game.part<OnThisMap>().holds(_first) ? &*_inside : nullptr;
}

const Dungeon& Dungeons::here() const {
    const World* world = _game.now.shown();
    int64_t map = world ? integer(world->tables.map_info, "mid") : 0;
    auto found = std::ranges::find(DUNGEONS, map, &Dungeon::map);
    return found == DUNGEONS.end() ? DUNGEONS.front() : *found;
}

// ---- how often

void Dungeons::ask_how_often() const {
    constexpr int ASK = 1887;
    _game.part<Relayed>().send(ASK, {uint32_t(_game.own_character.gaea())}, "a");
}

void Dungeons::take_table(const Packet& p) { _table = keep(p.body); }

std::optional<int64_t> Dungeons::used(const Dungeon& dungeon) const {
    constexpr size_t WHO = 1, MAP = 2, TIMES = 4, LEVEL = 5, IS_INSIDE = 6;
    if (!_table) {
        return {};
    }
    std::vector<const List*> rows;
    add_rows(*_table, 0, rows);
    for (const List* row : rows) {
        if (as_integer(at(*row, MAP)) == dungeon.map && uint32_t(as_integer(at(*row, WHO))) == own_id() &&
            as_integer(at(*row, LEVEL)) == 0) {
            return as_integer(at(*row, TIMES)) - (as_integer(at(*row, IS_INSIDE)) > 0 ? 1 : 0);
        }
    }
    return 0;
}

// ---- in and out

std::string Dungeons::why_not(const Dungeon& dungeon) const {
    if (!_game.party.joined()) {
        return "ต้องตั้งปาร์ตี้ก่อน (หัวหน้าปาร์ตี้เป็นผู้กดเข้า)";
    }
    if (!_game.party.leads()) {
        return "เฉพาะหัวหน้าปาร์ตี้เท่านั้นที่กดเข้าดันเจี้ยนได้";
    }
    bool is_ready = _game.own_character.level() >= dungeon.level;
    return is_ready ? "" : format("ต้องเลเวล %d ขึ้นไป", dungeon.level);
}

Task<> Dungeons::lead_in(const Dungeon& dungeon) {
    constexpr double FOR_THE_TABLE = 0.6;
    if (std::string problem = why_not(dungeon); !problem.empty()) {
        _game.notices.say_sys(problem);
        co_return;
    }
    ask_how_often();
    co_await seconds(FOR_THE_TABLE);
    co_await free_screen(_game);
    _game.winl.confirm(format("🏯 %s\nพาปาร์ตี้เข้า %s? สมาชิกทุกคนจะได้รับหน้าต่างยืนยัน", dungeon.name, dungeon.name),
                       {{"เข้าดันเจี้ยน", [this, &dungeon] { enter(dungeon); }}});
}

void Dungeons::enter(const Dungeon& dungeon) {
    _leads_into = &dungeon;
    net().send({{"c", "x44"},
                {"op", "pveEnter"},
                {"map", dungeon.map},
                {"gate", dungeon.gate},
                {"level", 0},
                {"num", used(dungeon).value_or(0)}});
}

Task<> Dungeons::leave() const {
    constexpr int LEAVE = 1916;
    bool sure = co_await _game.winl.sure("ออกจากดันเจี้ยน?", "ออก",
                                         [](Column& body) { add_text(body, "ความคืบหน้าในด่านนี้จะหายไป"); });
    if (sure && _instance != 0) {
        _game.part<Relayed>().send(LEAVE, {own_id(), _instance}, "f");
    }
}

// ---- what the server tells

void Dungeons::take_offer(const Packet& p) {
    if (!p.body.is_array()) {
        return;
    }
    _instance = as_integer(at(p.values, size_t(0)));
    if (as_integer(at(p.values, 1)) != 0) {
        _leads_into = nullptr;
        if (p.news) {
            _game.notices.say_sys("เข้าดันเจี้ยนไม่ได้ (เลเวล / จำนวนครั้งต่อวัน / สถานะปาร์ตี้)");
        }
    } else if (p.live) {
        ask_player();
    }
}

// Only who leads the party knows where to.
void Dungeons::ask_player() {
    constexpr int ANSWER = 1891;
    const Dungeon* wanted = std::exchange(_leads_into, nullptr);
    const Dungeon* which = _game.party.leads() ? wanted : nullptr;
    std::string about = format("ปาร์ตี้ของคุณกำลังจะเข้า %s — ยืนยันเข้าดันเจี้ยน?", which ? which->name : "ดันเจี้ยน");
    auto answer = [this, instance = _instance](int agrees) {
        return [this, instance, agrees] { _game.part<Relayed>().send(ANSWER, {own_id(), agrees, instance}, "f"); };
    };
    _game.winl.request({.question = {OFFER, {Asker::GAME, ""}, Question::TO_THINK},
                        .title = "🏯 ยืนยันเข้าดันเจี้ยน",
                        .accept = {"เข้าดันเจี้ยน", answer(1)},
                        .refuse = {"ไม่เข้า", answer(0)},
                        .about = std::move(about),
                        .too_late = [] {}});  // that is for the server to say
}

// Whoever still has to answer may do so until it is called off.
void Dungeons::take_refusal(const Packet& p) {
    constexpr int64_t TOO_LATE = 1, REFUSED = 2;
    int64_t code = as_integer(at(p.values, size_t(0)));
    if (code != TOO_LATE && code != REFUSED) {
        return;
    }
    if (p.live) {
        _game.winl.take_back(OFFER);
    }
    if (p.news) {
        _game.notices.say_sys(code == REFUSED ? "มีสมาชิกปาร์ตี้ยกเลิกการเข้าดันเจี้ยน" : "หมดเวลายืนยันเข้าดันเจี้ยน");
    }
}

void Dungeons::take_state(const Packet& p) {
    constexpr size_t SIZE = 4;
    if (p.values.size() < SIZE) {
        return;
    }
    _inside = Inside{.present = packet_text(p.values[0]),
                     .all = packet_text(p.values[1]),
                     .stage = packet_text(p.values[3]),
                     .left = TimeLeft(as_real(p.values[2]), p.heard)};
    if (_game.part<OnThisMap>().begins(_first, p) && p.live) {
        _game.part<CalledAway>().to_fight();
    }
}

void Dungeons::begin_stage(const Packet& p) {
    if (p.news) {
        std::string stage = packet_text(at(p.values, size_t(0)));
        _game.notices.sys_line(format("🏯 ด่านที่ %s เริ่ม!", stage));
        event_banner(_game, "STAGE " + stage, "เริ่มด่าน!", "#ffd75a"_color);
    }
}

void Dungeons::tell_result(const Packet& p) {
    if (p.news) {
        _game.notices.sys_line("🏯 ผลการผ่านด่านมาแล้ว");
    }
}

void Dungeons::end(const Packet& p) {
    _inside.reset();
    _first = OnThisMap::NEVER;
    if (p.live) {
        _game.winl.take_back(OFFER);
    }
}

}  // namespace velkor
