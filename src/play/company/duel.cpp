#include "play/company/duel.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "play/attention/called_away.h"
#include "service/net.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/ground_ring.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Duel> MADE;

constexpr char QUESTION[] = "duel";
constexpr Color NUMBER = "#ffd27a"_color, FIGHT = "#ff6a4a"_color;

// How far from its middle a duel may go, by its type.
constexpr float radius_of(int64_t type) { return type == 2 ? 250 : type == 3 ? 350 : 140; }

using enum Answer::Way;
constexpr Answer ENDS[] = {
    {0, LINE, "ประลองจบลง"},      {1, LINE, "คุณชนะการประลอง!"}, {2, LINE, "คุณแพ้การประลอง"}, {3, LINE, "เสมอ"},
    {4, LINE, "ออกนอกเขตประลอง"}, {5, LINE, "ประลองถูกยกเลิก"},   {LINE, "การประลองจบลง"},
};

}  // namespace

Duel::Duel(GameHost& game) : _game(game) {
    Dispatcher& dispatcher = game.dispatcher;
    dispatcher.on(_life, "conftAsk", this, &Duel::ask_player);
    dispatcher.on(_life, "conftStart", this, &Duel::start);
    dispatcher.on(_life, "conftFight", [this](const Value&) { fight(); });
    dispatcher.on(_life, "conftEnd", this, &Duel::end);
    _game.players.deeds.push_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
        menu.push_back(
            {PlayerDeed::DUEL, "ขอประลอง", [this, id = player.gaea, name = player.name] { challenge(id, name); }});
    });
    _game.now.left.connect(_life, [this] { forget(); });  // nobody says so once he is away
}

void Duel::challenge(int64_t gaea, const std::string& name) const {
    net().send({{"c", "confront"}, {"id", gaea}, {"opt", {{"bound", true}, {"hp", 1}, {"thp", 1}}}});
    _game.notices.toast("ส่งคำขอประลองไปที่ " + name);
}

void Duel::ask_player(const Value& m) {
    auto answer = [](bool ok) { return [ok] { net().send({{"c", "confrontAns"}, {"ok", ok}}); }; };
    Asker asker{Asker::PLAYER, std::string(text(m, "name"))};
    _game.winl.request({.question = {QUESTION, asker, Question::SOON},
                        .title = format("⚔ %s ขอประลองกับคุณ", asker.called()),
                        .accept = {"รับคำท้า", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)},
                        .is_to_the_last = true,
                        .is_here = true});
}

void Duel::start(const Value& m) {
    _game.winl.take_back(QUESTION);
    _game.notices.say_sys(format("เริ่มประลองกับ %s", text(m, "name")));
    _opponent = integer(m, "tar", -1);
    _game.part<CalledAway>().to_fight();
    draw_ring(m);
    _counting.cut();
    _counting.start(count_down());
}

Task<> Duel::count_down() {
    constexpr int FROM = 5;
    for (int left = FROM; left > 0 && _game.now.world; --left) {
        _game.notices.banner(std::to_string(left), NUMBER);
        co_await seconds(1);
    }
}

void Duel::fight() {
    _counting.cut();
    if (World* world = _game.now.world.get(); world && _opponent) {
        world->targeting.duel_tar = *_opponent;
        world->targeting.set_target(world->actors.pcs.find(*_opponent));  // and not what he struck before
    }
    _game.notices.banner("FIGHT!", FIGHT);
}

void Duel::end(const Value& m) {
    forget();
    say(_game.notices, ENDS, integer(m, "why", integer(m, "fb", -1)));
}

void Duel::forget() {
    _counting.cut();
    if (_ring) {
        _ring->free();
    }
    if (World* world = _game.now.world.get()) {
        Targeting& targeting = world->targeting;
        bool at_opponent = targeting.target && targeting.target->kind == Actor::PC && targeting.target->id == _opponent;
        if (at_opponent && !targeting.pk_on) {
            targeting.auto_attack = false;
        }
        targeting.duel_tar = -1;
    }
    _opponent.reset();
}

void Duel::draw_ring(const Value& m) {
    if (_ring) {
        _ring->free();
    }
    World* world = _game.now.world.get();
    if (!world || !world->actors.player) {
        return;
    }
    Vec3 player = world->actors.player->position();
    Vec3 middle = list(m, "pos").size() >= 3 ? WorldMap::g2v(at(m, "pos")) : player;
    _ring = &add_ground_ring(*world, world->map, middle, radius_of(integer(m, "type", 1)), player.y);
}

}  // namespace velkor
