#include "world/npc_talk.h"

#include "app_core/net.h"
#include "engine/base/time.h"
#include "ui_toolkit/id.h"

namespace velkor {
namespace {

// They have a window of their own.
constexpr std::string_view MAILBOX = "86,1", CERTIFIER = "9,54";

}  // namespace

bool NpcTalk::near_enough(const Actor& npc) const {
    constexpr float EARSHOT = 30;
    return flat(_actors.player->position(), npc.position()) <= EARSHOT;
}

void NpcTalk::talk_npc(Actor& npc) {
    if (!_actors.player) {
        return;
    }
    _talk_to = &npc;
    _targeting.auto_attack = false;
    if (near_enough(npc)) {
        ask(npc);
        return;
    }
    constexpr float BEFORE_IT = 18;
    _movement.walk_near(npc.position(), BEFORE_IT);
    _base.life.start(ask_on_arrival(&npc));
}

// Also where the way ends too early: perhaps the server has better ears. Not when the player has gone elsewhere.
Task<> NpcTalk::ask_on_arrival(Ref<Actor> npc) {
    constexpr double PATIENCE = 15;
    double began = now();
    std::vector<Vec3> way = _movement.path();
    while (now() - began < PATIENCE) {
        co_await seconds(0.2);
        if (!npc || _talk_to != npc || !_actors.player || _actors.dead()) {
            co_return;
        }
        if (!_movement.path().empty() && !way.empty() && _movement.path().back() != way.back()) {
            co_return;
        }
        if (near_enough(*npc) || _movement.path().empty()) {
            ask(*npc);
            co_return;
        }
    }
}

void NpcTalk::ask(Actor& npc) {
    _talk_to = nullptr;
    _movement.stop_here();
    if (npc.cid == MAILBOX) {
        _base.signals.postbox(npc);
        return;
    }
    _actors.player->face(npc.position());
    if (npc.cid == CERTIFIER) {
        _base.host.cd_open(npc);
        return;
    }
    Id kind = npc.cid.empty() ? Id{0, 0} : Id::from_key(npc.cid);
    net().send({{"c", "npc"}, {"crow", int(Actor::NPC)}, {"mid", kind.main}, {"sid", kind.sub}, {"id", npc.id}});
    _base.signals.npc_talk(npc);
}

}  // namespace velkor
