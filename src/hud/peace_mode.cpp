#include "hud/peace_mode.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "hud/phone.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/holsters.h"
#include "world/map_flags.h"
#include "world/movement.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

const GamePart<PeaceMode> MADE;

}  // namespace

PeaceMode::PeaceMode(GameHost& game) : _game(game) {
    net().pre_send = [this](const Value& command) { return let_out(command); };
    game.dispatcher.watch(_life, "vehicleFb", this, &PeaceMode::take_dismount);
    game.own_character.replaced.connect(_life, [this] { forget(); });
    game.now.created.connect(_life, [this](World& world) { world.holsters.set_own(_game.own_character.peace); });
    _life.start(keep_watch());
}

// The connection outlives the game.
PeaceMode::~PeaceMode() { net().pre_send = nullptr; }

void PeaceMode::forget() {
    _told.reset();
    _map = {};
    _held.reset();
    _asked_to_dismount = -1e9;
}

// ---- what goes out

bool PeaceMode::let_out(const Value& command) {
    _fought = now();
    World* world = _game.now.shown();
    if (world && world->actors.riding()) {
        hold(*world, command);
        return false;
    }
    if (_game.own_character.peace && !is_peace_zone(_game.own_character.map())) {
        set(false);
    }
    return true;
}

void PeaceMode::hold(World& world, const Value& command) {
    constexpr double PAUSE = 2.5;
    bool is_skill = text(command, "c") == "skill";
    Actor* target = world.actors.actor_of(integer(command, is_skill ? "tcrow" : "crow", -1),
                                          integer(command, is_skill ? "tid" : "id", -1));
    _held = Held{keep(command), &world, target != nullptr, target, now()};
    if (now() - _asked_to_dismount > PAUSE) {
        _asked_to_dismount = now();
        net().send({{"c", "vehicle"}, {"on", false}});
        _game.notices.sys_line("ลงจากยานพาหนะเพื่อต่อสู้ (ขี่รถโจมตีไม่ได้เหมือนตัว PC)");
    }
}

// Nobody wants to strike minutes later, whenever he happens to get off.
bool PeaceMode::Held::still_wanted() const {
    constexpr double PATIENCE = 10;
    bool has_gone = has_target && (!target || target->dead);
    return world && !has_gone && now() - since <= PATIENCE;
}

void PeaceMode::take_dismount(const Value& m) {
    constexpr int64_t DONE = 1;
    constexpr double TO_STAND = 0.15;
    if (integer(m, "fb") != DONE || truth(m, "on")) {
        return;
    }
    _asked_to_dismount = -1e9;
    after(_life, TO_STAND, [this] {
        std::optional<Held> held = std::exchange(_held, std::nullopt);
        if (held && held->still_wanted()) {
            net().send(held->command);
        }
    });
}

// ---- peace and war

void PeaceMode::set(bool at_peace, bool tell_again) {
    constexpr int64_t FIGHTS = 0, AT_PEACE = 4;
    _game.own_character.peace = at_peace;
    int64_t act = at_peace ? AT_PEACE : FIGHTS;
    if (tell_again || _told != act) {
        _told = act;
        net().send({{"c", "actState"}, {"act", act}});
    }
    _game.phone->toggles.set_flag("peace", !at_peace);
    if (World* world = _game.now.shown()) {
        world->holsters.set_own(at_peace);
    }
}

void PeaceMode::toggle() {
    const World* world = _game.now.shown();
    bool fights = _game.own_character.peace && !(world && world->actors.riding());
    _fought = now();
    set(!fights);
    _game.notices.toast(fights ? "โหมดต่อสู้" : "โหมดสงบ (เก็บอาวุธ)");
}

Task<> PeaceMode::keep_watch() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        if (World* world = _game.now.shown()) {
            look_after(*world);
        }
    }
}

void PeaceMode::look_after(World& world) {
    constexpr double TO_CALM_DOWN = 20;
    if (Id map = _game.own_character.map(); std::exchange(_map, map) != map) {
        _fought = now();
        set(true, true);
    }
    const Actor* player = world.actors.player.get();
    if (world.targeting.auto_attack || (player && player->attack_until > now())) {
        _fought = now();
    }
    bool stands = player && !player->moving() && world.movement.path().empty();
    if (!_game.own_character.peace && stands && now() - _fought > TO_CALM_DOWN) {
        set(true);
    }
}

}  // namespace velkor
