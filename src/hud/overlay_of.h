// Where boxes over the world hang. Null before there is a HUD.
//
//     if (HudOverlay* overlay = overlay_of(game)) overlay->add<Panel>(look);
#pragma once

#include "core/game_host.h"
#include "hud/hud_overlay.h"
#include "hud/phone.h"

namespace velkor {

inline HudOverlay* overlay_of(const GameHost& game) { return game.phone ? game.phone->first<HudOverlay>() : nullptr; }

}  // namespace velkor
