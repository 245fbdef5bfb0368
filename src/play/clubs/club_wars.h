// The wars of the own club.
//
//     const auto& wars = game.part<ClubWars>();
//     if (const ClubWars::Battle* war = wars.battle(club)) ...       // its members are foes
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

struct OtherPlayer;
struct PlayerDeed;

class ClubWars {
public:
    explicit ClubWars(GameHost& game);

    struct Battle {
        uint32_t club = 0;  // the enemy
        std::string name;
        std::optional<int64_t> start, end, kill, death;  // as far as they are known
        int64_t ally = 0;                                // 1 when the whole alliance fights
    };
    // In the order in which the enemies became known.
    std::vector<Battle> battles;
    const Battle* battle(int64_t club) const;

private:
    void take_battles(const Value& m);
    void ask_to_fight(const Value& m);
    void announce(const Value& m);
    void begin(const Value& m);
    void take_score(const Value& m);
    void count(const Value& m);
    void end(const Value& m);
    void ask_for_peace(const Value& m);

    void add_deeds(const OtherPlayer& player, std::vector<PlayerDeed>& menu);
    void war_ask(int64_t character, const std::string& name, int ally);

    Battle* find(const Value& m);

    GameHost& _game;
    Life _life;
};

}  // namespace velkor
