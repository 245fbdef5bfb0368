// Who leads the player to the goals of his quests. Without one there is no button for it.
//
//     const QuestGuide GUIDE{[](GameHost& game) { return game.part<Guide>().quest(); },
//                            [](GameHost& game, int64_t quest) { return game.part<Guide>().toggle(quest); }};
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"

#include <cstdint>
#include <optional>

namespace velkor {

class QuestGuide : public Listed<QuestGuide> {
public:
    // The quest to whose goal the player is being led.
    using Leads = std::optional<int64_t> (*)(GameHost&);
    // Begins or ends it, or tells why that can't be. True when it has begun, also where he stands at the goal already.
    using Toggle = bool (*)(GameHost&, int64_t quest);
    QuestGuide(Leads l, Toggle t) : leads(l), toggle(t) {}

    const Leads leads;
    const Toggle toggle;
};

}  // namespace velkor
