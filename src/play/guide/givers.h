// Who has quests for this character now: to begin, to go on with, or to hand in. What they show is what their dialogue
// offers.
//
//     for (const Giver& giver : game.part<Givers>().on_map(map)) ...
//     bool waits = can_report(game, villager);
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "play/guide/goal.h"

#include <optional>
#include <vector>

namespace velkor {

struct QuestBusiness {
    std::vector<int64_t> begin, go_on, hand_in;

    bool any() const { return !begin.empty() || !go_on.empty() || !hand_in.empty(); }
};
// What a villager says first.
QuestBusiness quest_business(GameHost& game, Id villager);
// Whether a word with him settles a step, wherever in his dialogues it is.
bool can_report(GameHost& game, Id villager);

struct Giver {
    Id villager;
    std::string name;
    Vec2 place;                 // in the server's coordinates
    std::optional<int> metres;  // from the player, on his map
    QuestBusiness business;

    // "?" he waits for something, "!" he has something new, "…" there is still something to do.
    std::string_view sign() const;
    Color color() const;
};

class Givers {
public:
    explicit Givers(GameHost& game);

    // First those to whom one can hand something in, then those with the most that is new, then the nearest. Known for
    // two seconds, unless a quest changes.
    const std::vector<Giver>& on_map(Id map);

private:
    std::vector<Giver> find(Id map) const;

    GameHost& _game;
    Id _map;
    double _found;
    std::vector<Giver> _givers;
    Life _life;
};

}  // namespace velkor
