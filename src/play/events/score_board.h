// The one small board on the HUD that tells how the competition stands in which the player is, and what to do next.
// Each competition adds its own; the first that has something to say shows.
//
//     const Scores SCORES{Scores::DUNGEON, "pve", "🏯 ด่าน", write_scores, open_dungeons};
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "engine/base/text.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor {

struct Scores : Listed<Scores> {
    // What the player is in comes before what others do.
    enum Order : uint8_t { SCHOOL_WAR, FLAG, ARENA, DUNGEON, ARENA_NEWS, CLUB_WAR };
    // Markup. None lets the next one speak; an empty text shows nothing, and nobody else either.
    using Write = std::optional<std::string> (*)(GameHost&);
    using Tap = void (*)(GameHost&);

    Scores(Order o, std::string_view k, std::string_view p, Write w, Tap t)
        : order(o), key(k), pill(p), write(w), tapped(t) {}

    const Order order;
    const std::string_view key;   // its place on the screen is remembered by it
    const std::string_view pill;  // what is left of it while the player has put it away
    const Write write;
    const Tap tapped;
};

// ---- what boards are written with, as markup
inline std::string colored(std::string_view color, std::string_view markup) {
    return engine::format("[color=%s]%s[/color]", color, markup);
}
inline std::string board_title(std::string_view title) { return "[b]" + colored("#ffd75a", title) + "[/b]"; }

}  // namespace velkor
