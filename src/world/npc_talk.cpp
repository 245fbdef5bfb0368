#include "world/npc_talk.h"

#include "items/id.h"
#include "service/net.h"

namespace velkor {
namespace {

// They have a window of their own.
constexpr std::string_view MAILBOX = "86,1", CERTIFIER = "9,54";

}  // namespace

void NpcTalk::talk_npc(Actor& npc) {
    constexpr float EARSHOT = 30;
    _errands.go(npc, EARSHOT, [this](Actor& reached) { ask(reached); });
}

bool NpcTalk::has_window(const Actor& npc) { return npc.cid == MAILBOX || npc.cid == CERTIFIER; }

void NpcTalk::ask(Actor& npc) {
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
