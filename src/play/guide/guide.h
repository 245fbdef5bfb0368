// Leads the own character to a goal, through as many gates as it takes, and says on the HUD how far it is. A player who
// steers, with stick, key or finger, has it back at once.
//
//     guide.lead_to({.label = "จุดเดิม", .places = {{map, {{120, -40}}}}, .near = 40});
//     while (guide.leads()) co_await seconds(1);
//     guide.stop();
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "play/guide/goal.h"
#include "play/guide/route.h"

#include <optional>
#include <string>

namespace velkor {

class Bot;
class World;

class Guide {
public:
    explicit Guide(GameHost& game);
    ~Guide();

    // In place of the goal that there was, and of the bot: only one can have the character.
    void lead_to(Goal goal, std::optional<int64_t> quest = {});
    // Begins or ends the way to what a quest asks for next, or tells why there is none. True when it has begun.
    bool toggle_quest(int64_t quest);
    // Without a word it ends silently.
    void stop(const std::string& why = "");

    // Also while a map loads, and while the character fights on its way.
    bool leads() const { return _goal.has_value(); }
    // The quest to whose goal it leads.
    std::optional<int64_t> quest() const { return _quest; }

private:
    void work_with(Bot& bot);
    void begin(Goal goal, std::optional<int64_t> quest);
    void listen_to(World& world);
    Task<> keep_walking();
    void look(World& world);
    void act(World& world);
    void walk_to_goal(World& world);
    void arrive(World& world);
    void walk_to_gate(World& world);
    // Sends it there, unless it is on its way. False when it got no closer so often that nothing will come of it.
    bool walk(World& world, Vec2 place, int tries);
    void say(std::string status);

    GameHost& _game;
    std::optional<Goal> _goal;
    std::optional<int64_t> _quest;
    Id _map;               // in which these hold:
    int _way = 0;          // the last one, 0 when something else came first
    int _failed = 0;       // how many ways ended too early, without coming closer...
    float _failed_at = 0;  // ... than this
    double _through;       // when it last asked to pass the gate
    double _acted = 0;
    bool _walked = false;
    Life _life, _farewell;
};

}  // namespace velkor
