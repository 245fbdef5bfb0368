#include "play/rides/ride_together.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "play/attention/called_away.h"
#include "service/net.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

using enum Answer::Way;

const GamePart<RideTogether> MADE;

constexpr char INVITATION[] = "ride";

constexpr Answer INVITED[] = {
    {0, LINE, "อีกฝ่ายตอบรับ นั่งรถด้วยกันแล้ว"}, {1, TOAST, "อีกฝ่ายปฏิเสธ"},      {2, TOAST, "ที่นั่งเต็ม"},
    {3, TOAST, "อีกฝ่ายอยู่ไกลเกินไป"},        {4, TOAST, "อีกฝ่ายกำลังขับรถอยู่"}, {TOAST, "ชวนนั่งรถไม่สำเร็จ (%d)"},
};

}  // namespace

RideTogether::RideTogether(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "rideAsk", this, &RideTogether::ask_player);
    game.dispatcher.on(_life, "rideActive", this, &RideTogether::take_seat);
    game.dispatcher.on(_life, "rideFb", [this](const Value& m) { say(_game.notices, INVITED, integer(m, "ans", -1)); });
    // A ride ends with the map, and nobody says so.
    game.now.left.connect(_life, [this] { get_off(); });
    // Who wants to go elsewhere gets off.
    game.now.created.connect(_life,
                             [this](World& world) { world.movement.steered.connect(_life, [this] { get_off(); }); });
    game.players.deeds.push_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
        if (drives()) {
            menu.push_back(
                {PlayerDeed::RIDE, "ชวนนั่งรถ", [this, id = player.gaea, name = player.name] { ride_invite(id, name); }});
        }
    });
}

bool RideTogether::drives() const {
    const World* world = _game.now.shown();
    return world && world->actors.riding() && ride_driver == 0;
}

void RideTogether::ride_invite(int64_t id, const std::string& name) {
    net().send({{"c", "x42"}, {"op", "rideInvite"}, {"id", id}});
    _game.notices.toast(format("ชวน %s นั่งรถ", name));
}

void RideTogether::ask_player(const Value& m) {
    auto answer = [master = keep(at(m, "master"))](bool ok) {
        return [master, ok] { net().send({{"c", "x42"}, {"op", "rideAns"}, {"master", master}, {"ok", ok}}); };
    };
    Asker driver = player(integer(m, "master"));
    _game.winl.request({.question = {INVITATION, driver, Question::SOON},
                        .title = format("%s ชวนคุณนั่งรถด้วยกัน", driver.called()),
                        .accept = {"ตกลง", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)},
                        .is_here = true});
}

// The driver comes first, and may hear it as well when somebody gets on or off behind him.
void RideTogether::take_seat(const Value& m) {
    auto is_taken = [](const Value& seat) {
        constexpr int64_t NOBODY = 4294967295;
        return as_integer(seat) != 0 && as_integer(seat) != NOBODY;
    };
    const List& seats = list(m, "ids");
    auto first = std::ranges::find_if(seats, is_taken);
    if (drives() && (first == seats.end() || as_integer(*first) == _game.own_character.gaea())) {
        return;
    }
    get_off();
    if (!truth(m, "on")) {
        _game.notices.say_sys("ลงจากรถแล้ว");
        return;
    }
    for (const Value& seat : seats) {
        int64_t id = as_integer(seat);
        if (is_taken(seat) && id != _game.own_character.gaea()) {
            _game.part<CalledAway>().to_come_along();
            ride_driver = id;
            _ride.start(sit_behind(id));
            _game.winl.take_back(INVITATION);
            _game.notices.say_sys(format("นั่งรถของ %s แล้ว", player(id).called()));
            return;
        }
    }
}

// The server knows of no seats, and moves whoever rides along after the driver now and then. Who had his thumb on the
// stick when he agreed gets off only by another push.
Task<> RideTogether::sit_behind(int64_t driver) const {
    constexpr double THIS_PICTURE = 0.01;
    bool still_pushes = true;
    for (Ref<World> world = _game.now.world; world; co_await next_frame()) {
        still_pushes &= world->movement.steers();
        if (still_pushes) {
            world->movement.hold(THIS_PICTURE);
        }
        Actor *own = world->actors.player.get(), *other = world->actors.pcs.find(driver);
        if (own && other) {
            world->looks.ride_along(*own, other);
            own->set_placement(other->placement());
        }
    }
}

void RideTogether::get_off() {
    if (std::exchange(ride_driver, 0) == 0) {
        return;
    }
    _ride.cut();
    if (World* world = _game.now.world.get(); world && world->actors.player) {
        world->looks.ride_along(*world->actors.player, nullptr);
    }
}

Asker RideTogether::player(int64_t id) const {
    const World* world = _game.now.world.get();
    const Actor* other = world ? world->actors.pcs.find(id) : nullptr;
    return {Asker::PLAYER, std::string(other ? other->known_as() : "")};
}

}  // namespace velkor
