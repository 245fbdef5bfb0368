// Which piece of the bag a card is used on. Those that it can't be used on may be listed too, with the reason.
//
//     choose_target(game, {.title = "🔋 ชาร์จแบตเตอรี่พาหนะ",
//                          .card = card,
//                          .about = "เลือกพาหนะในกระเป๋าที่จะเติมแบต",
//                          .fits = [](const Value&, const Item& kind) { return kind.type == VEHICLE; },
//                          .if_none = "ไม่มีพาหนะในกระเป๋า",
//                          .use = [&game, card](BagSpot piece) { return charge(game, card, piece); }});
//
// It stays open while the player is asked more about the piece, and he is back in it when he leaves that.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"

#include <functional>
#include <optional>
#include <string>

namespace velkor {

struct TargetForm {
    // With the bag's record of it.
    template <class T>
    using Says = std::function<T(const Value& record, const Item& kind)>;
    struct Reason {
        std::string brief, whole;
    };

    std::string title;
    BagSpot card;  // it is shown, and is never its own target
    std::string about;
    Says<bool> fits;
    std::string if_none;
    // Whether that was all; else he may choose another piece.
    std::function<Task<bool>(BagSpot)> use;
    Says<std::optional<Reason>> why_not = {};  // none for what nobody would think of
    Says<std::string> caption = {};
};

void choose_target(GameHost& game, TargetForm form);

}  // namespace velkor
