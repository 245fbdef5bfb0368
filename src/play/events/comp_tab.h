// A tab of the competitions' window. Whoever runs a competition adds its own:
//
//     const CompTab WAR{CompTab::CLUB_WAR, "war", "🏰 สงครามคลับ", ask_for_war, add_war};
//     open_competitions(game, "war");
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "engine/ui/containers.h"

#include <string>
#include <string_view>

namespace velkor {

struct CompTab : Listed<CompTab> {
    enum Order : uint8_t { SCHOOL_WAR, CLUB_WAR, ARENA, FLAG };
    using Ask = void (*)(GameHost&);
    using Build = void (*)(GameHost&, engine::Column& body);

    CompTab(Order o, std::string_view k, std::string t, Ask a, Build b, Build f = nullptr)
        : order(o), key(k), title(std::move(t)), ask(a), build(b), foot(f) {}

    const Order order;
    const std::string_view key;
    const std::string title;
    const Ask ask;  // for its news, when it is chosen
    const Build build;
    const Build foot;  // stays in view below it; null without one
};

// With the tab that was open last, or with this one.
void open_competitions(GameHost& game, std::string_view tab = {});

}  // namespace velkor
