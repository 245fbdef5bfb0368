// Large words across the middle of the screen about an event, for as long as is usual for events. They take the place
// of those that show: what is said there is true only now.
//
//     event_banner(_game, "STAGE 3", "เริ่มด่าน!", GOLD);
//     event_banner(_game, p, "VICTORY", "ทีมของเราชนะ!", GOLD);          // only if the packet came live
#pragma once

#include "hud/centre_banner.h"
#include "service/packet.h"

#include <string>
#include <utility>

namespace velkor {

inline void event_banner(GameHost& game, std::string title, std::string about, Color color) {
    constexpr double LENGTH = 3;
    game.part<CentreBanner>().show_now(std::move(title), std::move(about), color, LENGTH);
}

inline void event_banner(GameHost& game, const Packet& p, std::string title, std::string about, Color color) {
    if (p.live) {
        event_banner(game, std::move(title), std::move(about), color);
    }
}

}  // namespace velkor
